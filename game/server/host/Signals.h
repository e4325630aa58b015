#pragma once

#include "engine/core/Event.h"

#include <cstdint>
#include <exception>
#include <string>

class PF_ChannelCreateRequestEvent;
class PF_ChannelJoinRequestEvent;
class PF_ChannelLeaveEvent;
class PF_ChatMessageEvent;
class PF_RequestAuthorizationEvent;
class ServerSettingsData;

namespace engine
{
class Connection;
}

enum class LoggerTypes
{
	Info = 0,
	Warning = 1,
	Error = 2
};

// Must not contain secrets.
struct LogMessage
{
	LogMessage(std::string inText) : Text(std::move(inText)) {}
	LogMessage(const char* inText) : Text(inText) {}
	LogMessage(const std::exception& inError) : Text(inError.what()), Origin(typeid(inError).name()) {}

	std::string Text;
	std::string Origin{}; // type of an exception
};

struct LogSignal : engine::Event<LoggerTypes, const LogMessage&>
{
};

// --- Start and end of the server ---
struct PlayFabServerStartupSignal : engine::Event<>
{
};
struct PlayFabServerStartupCompleteSignal : engine::Event<ServerSettingsData&>
{
};
struct PlayFabServerShutdownSignal : engine::Event<>
{
};
struct SetupNetSessioningSignal : engine::Event<>
{
};
struct SetupNetSessioningCompleteSignal : engine::Event<>
{
};
struct StartGameServerSignal : engine::Event<>
{
};
// The network runs.
struct DedicatedServerStartSignal : engine::Event<>
{
};

// --- Players ---
struct ClientDisconnectedSignal : engine::Event<std::uint32_t, const std::string&>
{
};
struct RequestAuthorizationEventSignal : engine::Event<PF_RequestAuthorizationEvent&>
{
};
struct NetClientConnectedSignal : engine::Event<engine::Connection&>
{
};
struct NetClientDisconnectedSignal : engine::Event<engine::Connection&>
{
};

// --- Chat ---
struct ChannelCreateRequestEventSignal : engine::Event<PF_ChannelCreateRequestEvent&>
{
};
struct ChannelJoinRequestEventSignal : engine::Event<PF_ChannelJoinRequestEvent&>
{
};
struct ChannelLeaveEventSignal : engine::Event<PF_ChannelLeaveEvent&>
{
};
struct ChatMessageEventSignal : engine::Event<PF_ChatMessageEvent&>
{
};
