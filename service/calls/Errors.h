#pragma once

#include <stdexcept>
#include <string>

namespace service
{

// Clients check these numbers. InvalidTitleId, APIRequestsDisabledForTitle and TitleDeleted stop them at the login.
enum class ErrorCode : int
{
	InvalidTitleId = 1004,
	LinkedAccountAlreadyClaimed = 1012,
	NameNotAvailable = 1058,
	ProfaneDisplayName = 1234,
	APIRequestsDisabledForTitle = 1295,
	TitleDeleted = 1347,

	BadRequest = 2,
	NotLoggedIn = 3,
	Forbidden = 4,
	NotFound = 5,
	NotEnoughMoney = 6,
	NotConfigured = 7,
	StorageFailed = 8
};

const char* ErrorName(ErrorCode inCode);
int HttpStatusOf(ErrorCode inCode);

// The call is refused. The message is sent to the client, so it must not contain secrets or data of other players.
class ApiError : public std::runtime_error
{
public:
	ApiError(ErrorCode inCode, const std::string& inMessage) : std::runtime_error(inMessage), Code(inCode) {}

	ErrorCode Code;
};

// A function was called wrongly: by the wrong caller, or with parameters that make no sense.
class ScriptError : public std::runtime_error
{
	using std::runtime_error::runtime_error;
};

// A function was called in the right way, but the player may not do that now.
class RuleViolation : public std::exception
{
public:
	const char* what() const noexcept override { return "a rule was broken"; }
};

// Sends a normal response, but rolls back all changes of the request.
class ReplyWithRollback : public std::runtime_error
{
	using std::runtime_error::runtime_error;
};

// Throws a RuleViolation unless the condition holds.
inline void Enforce(bool inHolds)
{
	if (!inHolds)
	{
		throw RuleViolation();
	}
}

} // namespace service
