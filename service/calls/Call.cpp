#include "service/calls/Call.h"

#include "service/calls/Errors.h"
#include "service/calls/Operations.h"

#include <nlohmann/json.hpp>

#include <unordered_map>

namespace service
{

namespace
{

template <class Request>
Request Read(std::string_view inBody)
{
	try
	{
		return inBody.empty() ? Request() : JsonRecord::Parse<Request>(inBody);
	}
	catch (const JsonError&)
	{
		throw ApiError(ErrorCode::BadRequest, "the request does not match the operation's parameters");
	}
}

#define CALL_ROW(Line, Who, Name, Request, Result)                                                                     \
	{#Name, CallFor::Who, [](const CallContext& inCall, std::string_view inBody) {                                     \
		 return calls::Name(inCall, Read<Request>(inBody)).Take();                                                     \
	 }},
constexpr Call CALLS[] = {ALL_BACKEND_OPERATIONS(CALL_ROW)};
#undef CALL_ROW

} // namespace

std::span<const Call> AllCalls()
{
	return CALLS;
}

const Call* FindCall(std::string_view inName)
{
	static const auto calls = [] {
		std::unordered_map<std::string_view, const Call*> table;
		for (const Call& call : CALLS)
		{
			table.emplace(call.Name, &call);
		}
		return table;
	}();
	const auto found = calls.find(inName);
	return found != calls.end() ? found->second : nullptr;
}

Document FromRecord(const ::Json& inValue)
{
	return Document::parse(inValue.Write());
}

::Json ToRecord(const Document& inValue)
{
	return ::Json::Parse(inValue.dump()).value_or(::Json());
}

} // namespace service
