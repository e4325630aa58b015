#pragma once

#include "game/net/schema/EventListeners.h"

// Lets go of the menus when a match begins, and wakes the lobby's screen after a change of scenes.
class LobbyGlobalEventListener final : public GlobalEventListener
{
public:
	void SceneLoadLocalBegin(const std::string& inScene) override;
	void SceneLoadLocalDone(const std::string& inScene) override;

private:
	engine::Task WaitAndActivate();
};
