#pragma once

#include "service/accounts/PlayerId.h"

#include <span>
#include <string>
#include <string_view>

namespace service
{

struct Backend;
struct RequestContext;

// Who sends a request of the clients' interface, and where it arrived.
struct CallContext
{
	Backend& Service;
	const RequestContext& Context;
	PlayerId Player = 0; // 0 for a game server, or somebody who is not logged in
	std::string_view Title;
	std::string_view Host;               // by which the caller knows us
	std::string_view ClientAddress = {}; // his network address; empty for this machine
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
	// From the request's JSON text to the answer's.
	std::string (*Run)(const CallContext& inCall, std::string_view inBody);
};

std::span<const Call> AllCalls();
const Call* FindCall(std::string_view inName);

} // namespace service
