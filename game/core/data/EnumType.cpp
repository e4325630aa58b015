#include "game/core/data/EnumType.h"

#include "game/core/text/TextValues.h"

#include <algorithm>

namespace DataParsing
{

std::string EnumType::ToText(int inValue) const
{
	const std::string_view name = m_NameOf(inValue);
	return name.empty() ? std::to_string(inValue) : std::string(name);
}

std::optional<int> EnumType::Parse(std::string_view inText) const
{
	int number = 0;
	if (ParseInt(inText, number))
	{
		return number;
	}
	number = 0;
	for (std::size_t start = 0; start <= inText.size();)
	{
		const std::size_t end = std::min(inText.find(',', start), inText.size());
		const std::optional<int> member = m_ValueOf(Trim(inText.substr(start, end - start)));
		if (!member)
		{
			return std::nullopt;
		}
		number |= *member;
		start = end + 1;
	}
	return number;
}

} // namespace DataParsing
