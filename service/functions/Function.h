#pragma once

#include "service/Document.h"
#include "service/accounts/Account.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace service
{

struct Backend;

// Parameters of a function call. Throws a ScriptError if a member is missing or has the wrong type.
class Parameters
{
public:
	explicit Parameters(const Document& inValue) : m_Value(inValue) {}

	int Number(const char* inKey) const;
	std::string Text(const char* inKey) const;
	bool Flag(const char* inKey) const;
	const Document& Whole() const { return m_Value; }

private:
	const Document& Member(const char* inKey) const;

	const Document& m_Value;
};

// Context of a call from a client or a game server.
struct FunctionCall
{
	Backend& Service;
	const RequestContext& Context;
	// The logged-in player, whatever the parameters say. For a game server, the player that it names.
	Account& Player;
	const Parameters& Params;
	std::string_view Title;
	std::string_view ClientAddress = {}; // the client's subnet; empty for this machine
};

enum class FunctionCaller
{
	Player,
	Server,
	Both
};

struct Function
{
	const char* Name;
	FunctionCaller Caller;
	Document (*Run)(FunctionCall&);
	// The parameter in which a server names the player. nullptr if the function concerns no player.
	const char* PlayerKey = nullptr;
};

// Each file of rules has its own table of functions.
std::span<const Function> SafeFunctions();
std::span<const Function> ProgressFunctions();
std::span<const Function> LoadoutFunctions();
std::span<const Function> MatchFunctions();
std::span<const Function> FriendFunctions();
std::span<const Function> PartyFunctions();

std::vector<Function> AllFunctions();
const Function* FindFunction(std::string_view inName);

} // namespace service
