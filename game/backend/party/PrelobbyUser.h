#pragma once

#include <optional>
#include <string>
#include <string_view>

// A party member. The backend stores the fields in this order, separated by commas.
struct PrelobbyUser
{
	std::string UserId; // backend ID
	std::string Name;
	int IconId = 0;
	int RankdId = 0;
	int ElitePos = 0;

	// Returns nullopt for an invalid text. Missing rank fields are 0; extra fields are ignored.
	static std::optional<PrelobbyUser> Parse(std::string_view inText);
	std::string ToString() const;

	// Ignores ranks, because they change.
	bool operator==(const PrelobbyUser& inOther) const
	{
		return UserId == inOther.UserId && Name == inOther.Name && IconId == inOther.IconId;
	}

	// --- Not called yet ---
	int GetHashCode() const;
};
