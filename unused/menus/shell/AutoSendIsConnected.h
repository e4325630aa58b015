#pragma once

#include "engine/core/Component.h"

// Reports regularly that the player is online, and updates friends and friend requests, while its scene is loaded.
// Unused: `FriendsManager` does this.
class AutoSendIsConnected final : public engine::Component
{
public:
	void HandleStarted() override;

private:
	static engine::Task ReportPresence();
	static engine::Task PollFriendRequests();
};
