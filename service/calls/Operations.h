#pragma once

#include "game/backend/protocol/BackendOperations.h"
#include "game/core/data/JsonRecord.h"
#include "service/Document.h"
#include "service/calls/Call.h"

#include <string>

namespace service
{

// Response of an operation: a record, or serialized text that many clients share.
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

// One function for each operation of the clients' API.
namespace calls
{
#define DECLARE_CALL(Line, Who, Name, Request, Result)                                                                 \
	Reply<Result> Name(const CallContext& inCall, const Request& inGiven);
ALL_BACKEND_OPERATIONS(DECLARE_CALL)
#undef DECLARE_CALL

// Returns what clients request in one go at the login and while loading, except the title data.
CombinedInfo CombinedInfoOf(const CallContext& inCall, PlayerId inPlayer, const CombinedInfoParameters& inWanted);
// Inserts the title data into the response's text. They are large and the same for all, so they are serialized only
// once.
std::string AddTitleData(const CallContext& inCall, const CombinedInfoParameters& inWanted, std::string inText);
} // namespace calls

// Convert record members that can hold any JSON value.
Document FromRecord(const ::Json& inValue);
::Json ToRecord(const Document& inValue);

} // namespace service
