#pragma once

#include "service/Json.h"
#include "service/accounts/Account.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace service
{

struct Backend;

// What a function was called with. Reading a member that is missing or of another kind ends the call with a script
// error.
class Parameters
{
public:
	explicit Parameters(const Json& inValue) : m_Value(inValue) {}

	int Number(const char* inKey) const;
	std::string Text(const char* inKey) const;
	bool Flag(const char* inKey) const;
	const Json& Whole() const { return m_Value; }

private:
	const Json& Member(const char* inKey) const;

	const Json& m_Value;
};

// Who calls whom with what.
struct FunctionCall
{
	Backend& Service;
	const RequestContext& Context;
	// The session's own player, whatever the parameters say. For a game server the one that it names.
	Account& Player;
	const Parameters& Params;
	std::string_view Title;
	std::string_view ClientAddress = {}; // his network address; empty for this machine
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
	Json (*Run)(FunctionCall&);
	// Where a server's parameters name the player; none when it speaks for nobody.
	const char* PlayerKey = nullptr;
};

// Each file of rules has its own table.
std::span<const Function> SafeFunctions();
std::span<const Function> ProgressFunctions();
std::span<const Function> LoadoutFunctions();
std::span<const Function> MatchFunctions();
std::span<const Function> FriendFunctions();
std::span<const Function> PartyFunctions();

std::vector<Function> AllFunctions();
const Function* FindFunction(std::string_view inName);

} // namespace service
