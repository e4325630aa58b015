#pragma once

#include "service/accounts/PlayerId.h"

#include <span>
#include <string>
#include <string_view>

namespace service
{

struct Backend;
struct RequestContext;

// The sender of an API request, and how it arrived.
struct CallContext
{
	Backend& Service;
	const RequestContext& Context;
	PlayerId Player = 0; // 0 for a game server or without login
	std::string_view Title;
	std::string_view Host;               // host name that the client has used
	std::string_view ClientAddress = {}; // the client's subnet; empty for this machine
	std::string_view NetHash = {};       // the client's network protocol; empty for builds that don't send it
};

enum class CallFor
{
	Anybody,
	Player,
	PlayerOrServer
};

struct Call
{
	const char* Name;
	CallFor Caller;
	// Takes the request's JSON text and returns that of the response.
	std::string (*Run)(const CallContext& inCall, std::string_view inBody);
};

std::span<const Call> AllCalls();
const Call* FindCall(std::string_view inName);

} // namespace service
