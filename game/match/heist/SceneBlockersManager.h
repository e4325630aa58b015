#pragma once

#include "game/core/scene/ComponentSingleton.h"

class NetSceneBlocker;

// Closes the start areas off while the match waits for a round. A scene may be without one.
class SceneBlockersManager final : public Singletons::ComponentSingleton<SceneBlockersManager>
{
public:
	void TurnSceneBlockersOn(bool inAreOn);

	void HandleCreated() override;
	void HandleStarted() override;

private:
	engine::Ref<NetSceneBlocker> m_NetSceneBlocker;
};
