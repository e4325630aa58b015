#pragma once

#include "engine/core/Trackable.h"
#include "game/net/schema/EventListeners.h"

#include <vector>

// The server of a match without a game: whoever has loaded the level chooses a character and walks about. Stands in the
// map.
class BareMatch final : public GlobalEventListener
{
public:
	void HandleStarted() override;
	void SceneLoadRemoteDone(engine::Connection& inClient) override;
	void OnEvent(CHS_SelectionRequestEvent& inEvent) override;

	static void Describe(engine::TypeDescription& outType);

private:
	std::vector<engine::Ref<engine::SceneObject>> m_SpawnPoints;

	std::size_t m_SpawnCount = 0;
};
