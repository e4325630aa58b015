#pragma once

#include "engine/net/NetObject.h"
#include "game/server/host/ServerPackages.h"

#include <string>
#include <vector>

// Chat channels of a server. Unused: nothing fills or reads them.

struct ChatChannelMember
{
	std::string MemberId;
	std::string MemberName;
};

struct ChatChannelHistoryItem
{
	std::string MemberId;
	std::string Message;
};

struct ChatChannel
{
	engine::Guid ChannelId{};
	std::vector<ChatChannelMember> Members;
	std::vector<ChatChannelHistoryItem> History;
	bool IsInviteOnly = false;
};

class ChatServerData final : public engine::Component, public View
{
public:
	std::vector<ChatChannel> ServerChannels;
};

class ChatServerListenerView final : public engine::Component, public View
{
};

class ChatServerListener
{
};
