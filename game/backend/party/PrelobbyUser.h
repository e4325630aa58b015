#pragma once

#include <optional>
#include <string>
#include <string_view>

// A member of a party, as the backend passes him on: his fields in this order with commas between them.
struct PrelobbyUser
{
	std::string UserId; // of the backend
	std::string Name;
	int IconId = 0;
	int RankdId = 0;
	int ElitePos = 0;

	// None for a text that is no such record. What is missing at its end is 0, and what is too much does not count.
	static std::optional<PrelobbyUser> Parse(std::string_view inText);
	std::string ToString() const;

	// Whether it is the same person with the same face; ranks change.
	bool operator==(const PrelobbyUser& inOther) const
	{
		return UserId == inOther.UserId && Name == inOther.Name && IconId == inOther.IconId;
	}
	int GetHashCode() const;
};
