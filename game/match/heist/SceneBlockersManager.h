#pragma once

#include "game/core/scene/ComponentSingleton.h"

class NetSceneBlocker;

// Blocks the start areas while the match waits for a round. `Instance` returns nullptr in scenes without one.
class SceneBlockersManager final : public Singletons::ComponentSingleton<SceneBlockersManager>
{
public:
	void TurnSceneBlockersOn(bool inAreOn);

	void HandleCreated() override;
	void HandleStarted() override;

private:
	engine::Ref<NetSceneBlocker> m_NetSceneBlocker;
};
