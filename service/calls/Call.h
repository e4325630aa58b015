#pragma once

#include "service/Json.h"
#include "service/accounts/PlayerId.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace service
{

struct Backend;
struct World;

// One request of the clients' interface.
struct CallRequest
{
	Backend& Service;
	const World& Now;
	PlayerId Player = 0; // 0 for a game server, or somebody who is not logged in
	std::string_view Title;
	std::string_view Host;        // by which the caller knows us
	const Json& Given;            // an object
	std::string_view Caller = {}; // his network address; empty for this machine

	// Missing members, and those of another kind, are the default.
	std::string Text(const char* inKey) const;
	int Number(const char* inKey, int inDefault = 0) const;
	bool Flag(const char* inKey) const;
	std::vector<std::string> Texts(const char* inKey) const;
};

enum class CallFor
{
	Anybody,
	Player,
	PlayerOrServer
};

// An operation; its result is the answer's JSON text.
struct Call
{
	const char* Name;
	CallFor Caller;
	std::string (*Run)(const CallRequest&);
};

// Each file of operations has its own table.
std::span<const Call> LoginCalls();
std::span<const Call> DataCalls();
std::span<const Call> SocialCalls();
std::span<const Call> MatchCalls();
std::span<const Call> FunctionCalls();

const Call* FindCall(std::string_view inName);

// What a login and a load ask for in one go.
std::string CombinedInfo(const CallRequest& inRequest, PlayerId inPlayer, const Json& inWanted);

} // namespace service
