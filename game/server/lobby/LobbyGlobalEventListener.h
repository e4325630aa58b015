#pragma once

#include "game/net/schema/EventListeners.h"

// Destroys the menus when a match begins, and activates the lobby's user interface after a scene load.
class LobbyGlobalEventListener final : public GlobalEventListener
{
public:
	void SceneLoadLocalBegin(const std::string& inScene) override;
	void SceneLoadLocalDone(const std::string& inScene) override;

private:
	engine::Task WaitAndActivate();
};
