#pragma once

#include "game/net/schema/EventListeners.h"

// Holds the server to 30 frames a second, whatever a level or the settings of its first seconds say.
class ServerTimeManager final : public GlobalEventListener
{
public:
	static void SetTimers();

	void SceneLoadLocalBegin(const std::string&) override { SetTimers(); }
	void SceneLoadLocalDone(const std::string&) override { SetTimers(); }
	void HandleUpdate() override;
};
