#include "service/functions/Function.h"

#include "service/calls/Errors.h"

#include <nlohmann/json.hpp>

#include <unordered_map>

namespace service
{

const Document& Parameters::Member(const char* inKey) const
{
	const auto found = m_Value.is_object() ? m_Value.find(inKey) : m_Value.end();
	if (!m_Value.is_object() || found == m_Value.end())
	{
		throw ScriptError(std::string("the parameter ") + inKey + " is missing");
	}
	return *found;
}

int Parameters::Number(const char* inKey) const
{
	const Document& value = Member(inKey);
	const bool isFitting = value.is_number_integer() && value >= INT32_MIN && value <= INT32_MAX;
	if (!isFitting)
	{
		throw ScriptError(std::string("the parameter ") + inKey + " is a whole number");
	}
	return value.get<int>();
}

std::string Parameters::Text(const char* inKey) const
{
	const Document& value = Member(inKey);
	if (!value.is_string())
	{
		throw ScriptError(std::string("the parameter ") + inKey + " is a text");
	}
	return value.get<std::string>();
}

bool Parameters::Flag(const char* inKey) const
{
	const Document& value = Member(inKey);
	if (!value.is_boolean())
	{
		throw ScriptError(std::string("the parameter ") + inKey + " is true or false");
	}
	return value.get<bool>();
}

std::vector<Function> AllFunctions()
{
	std::vector<Function> functions;
	for (const auto& part : {SafeFunctions(), ProgressFunctions(), LoadoutFunctions(), MatchFunctions(),
	                         FriendFunctions(), PartyFunctions()})
	{
		functions.insert(functions.end(), part.begin(), part.end());
	}
	return functions;
}

const Function* FindFunction(std::string_view inName)
{
	static const auto functions = [] {
		std::unordered_map<std::string_view, Function> table;
		for (const Function& function : AllFunctions())
		{
			table.emplace(function.Name, function);
		}
		return table;
	}();
	const auto found = functions.find(inName);
	return found != functions.end() ? &found->second : nullptr;
}

} // namespace service
