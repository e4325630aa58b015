/*
 * Turns a party member into one line of comma-separated text and back, and hashes him by the
 * fields that operator== compares.
 */
#include "game/backend/party/PrelobbyUser.h"

#include "game/core/text/TextValues.h"

#include <algorithm>
#include <functional>
#include <vector>

std::optional<PrelobbyUser> PrelobbyUser::Parse(std::string_view inText)
{
	std::vector<std::string_view> fields;
	// The <= lets a trailing comma yield a last empty field, and an empty text yield one field,
	// which the check for three then refuses. "u1,Ann,7" gives three fields, so RankdId and
	// ElitePos stay 0.
	for (std::size_t begin = 0; begin <= inText.size();)
	{
		const std::size_t end = std::min(inText.find(',', begin), inText.size());
		fields.push_back(inText.substr(begin, end - begin));
		begin = end + 1;
	}
	PrelobbyUser user;
	if (fields.size() < 3 || !DataParsing::ParseInt(fields[2], user.IconId) ||
	    (fields.size() > 3 && !DataParsing::ParseInt(fields[3], user.RankdId)) ||
	    (fields.size() > 4 && !DataParsing::ParseInt(fields[4], user.ElitePos)))
	{
		return std::nullopt;
	}
	user.UserId = fields[0];
	user.Name = fields[1];
	return user;
}

std::string PrelobbyUser::ToString() const
{
	return UserId + "," + Name + "," + std::to_string(IconId) + "," + std::to_string(RankdId) + "," +
	       std::to_string(ElitePos);
}

int PrelobbyUser::GetHashCode() const
{
	// Unsigned arithmetic wraps on overflow, where signed would be undefined.
	constexpr unsigned FACTOR = 397;
	const auto hashOf = [](const std::string& inText) {
		return inText.empty() ? 0u : static_cast<unsigned>(std::hash<std::string>()(inText));
	};
	const unsigned names = (hashOf(UserId) * FACTOR) ^ hashOf(Name);
	return static_cast<int>((names * FACTOR) ^ static_cast<unsigned>(IconId));
}
