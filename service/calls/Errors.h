#pragma once

#include <stdexcept>
#include <string>

namespace service
{

// Clients test these numbers. The first three block them for good: never for what may pass.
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

// A call is refused. The text is for whoever writes clients: nothing secret, nothing of others.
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

// An answer like any other, but whatever the request has changed is taken back.
class ReplyWithRollback : public std::runtime_error
{
	using std::runtime_error::runtime_error;
};

// For the many rules that read as a sentence.
inline void Enforce(bool inHolds)
{
	if (!inHolds)
	{
		throw RuleViolation();
	}
}

} // namespace service
