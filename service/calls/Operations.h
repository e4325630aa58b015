#pragma once

#include "game/backend/protocol/BackendOperations.h"
#include "game/core/data/JsonRecord.h"
#include "service/Json.h"
#include "service/calls/Call.h"

#include <string>

namespace service
{

// What an operation answers: its record, or the same as a text that many share.
template <class Result>
class Reply
{
public:
	Reply(const Result& inResult) : m_Text(JsonRecord::ToText(inResult)) {}
	static Reply Written(std::string inText) { return Reply(std::move(inText)); }

	std::string Take() && { return std::move(m_Text); }

private:
	explicit Reply(std::string inText) : m_Text(std::move(inText)) {}

	std::string m_Text;
};

// One function for each operation that clients know.
namespace calls
{
#define DECLARE_CALL(Line, Who, Name, Request, Result)                                                                 \
	Reply<Result> Name(const CallContext& inCall, const Request& inGiven);
ALL_BACKEND_OPERATIONS(DECLARE_CALL)
#undef DECLARE_CALL

// What a login and a load ask for in one go, but for the title's data.
CombinedInfo CombinedInfoOf(const CallContext& inCall, PlayerId inPlayer, const CombinedInfoParameters& inWanted);
// Adds these to the record's text: they are much, the same for all, and written once.
std::string AddTitleData(const CallContext& inCall, const CombinedInfoParameters& inWanted, std::string inText);
} // namespace calls

// What lies in a record where it may be anything.
Json FromRecord(const ::Json& inValue);
::Json ToRecord(const Json& inValue);

} // namespace service
