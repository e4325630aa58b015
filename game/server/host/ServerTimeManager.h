#pragma once

#include "game/net/schema/EventListeners.h"

// Tick rate: keeps the server at 30 frames per second, even if a level or the settings change the rate during start-up.
class ServerTimeManager final : public GlobalEventListener
{
public:
	static void SetTimers();

	void SceneLoadLocalBegin(const std::string&) override { SetTimers(); }
	void SceneLoadLocalDone(const std::string&) override { SetTimers(); }
	void HandleUpdate() override;
};
