#include "service/Document.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace service
{

namespace
{

// The JSON library handles nested values recursively, so deep nesting could overflow the stack.
bool IsTooDeep(std::string_view inText)
{
	int depth = 0;
	bool isInString = false;
	for (std::size_t i = 0; i < inText.size(); ++i)
	{
		const char letter = inText[i];
		if (isInString)
		{
			i += letter == '\\' ? 1 : 0;
			isInString = letter != '"';
		}
		else
		{
			isInString = letter == '"';
			depth += letter == '{' || letter == '[' ? 1 : 0;
			depth -= letter == '}' || letter == ']' ? 1 : 0;
		}
		if (depth > MAX_JSON_DEPTH)
		{
			return true;
		}
	}
	return false;
}

} // namespace

Document ParseUntrusted(std::string_view inText)
{
	return IsTooDeep(inText) ? Document(Document::value_t::discarded) : Document::parse(inText, nullptr, false);
}

} // namespace service
