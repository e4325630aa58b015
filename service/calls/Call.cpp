#include "service/calls/Call.h"

#include <nlohmann/json.hpp>

#include <unordered_map>

namespace service
{

namespace
{

template <class Value>
Value MemberOr(const Json& inObject, const char* inKey, bool (Json::*inIsFitting)() const noexcept, Value inDefault)
{
	const auto found = inObject.find(inKey);
	return found != inObject.end() && ((*found).*inIsFitting)() ? found->get<Value>() : inDefault;
}

} // namespace

std::string CallRequest::Text(const char* inKey) const
{
	return MemberOr<std::string>(Given, inKey, &Json::is_string, "");
}

int CallRequest::Number(const char* inKey, int inDefault) const
{
	const auto number = MemberOr<std::int64_t>(Given, inKey, &Json::is_number_integer, inDefault);
	return number >= INT32_MIN && number <= INT32_MAX ? static_cast<int>(number) : inDefault;
}

bool CallRequest::Flag(const char* inKey) const
{
	return MemberOr<bool>(Given, inKey, &Json::is_boolean, false);
}

std::vector<std::string> CallRequest::Texts(const char* inKey) const
{
	std::vector<std::string> texts;
	const auto found = Given.find(inKey);
	if (found != Given.end() && found->is_array())
	{
		for (const Json& text : *found)
		{
			texts.push_back(text.is_string() ? text.get<std::string>() : "");
		}
	}
	return texts;
}

const Call* FindCall(std::string_view inName)
{
	static const auto calls = [] {
		std::unordered_map<std::string_view, const Call*> table;
		for (const auto& part : {LoginCalls(), DataCalls(), SocialCalls(), MatchCalls(), FunctionCalls()})
		{
			for (const Call& call : part)
			{
				table.emplace(call.Name, &call);
			}
		}
		return table;
	}();
	const auto found = calls.find(inName);
	return found != calls.end() ? found->second : nullptr;
}

} // namespace service
