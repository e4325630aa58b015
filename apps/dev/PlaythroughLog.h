#pragma once

#include <string>

// What a scripted player has done in a playthrough, across its processes. Saved in the player's folder.
class PlaythroughLog
{
public:
	// For example "Played", "Harbor Bank (won)".
	static void Note(const std::string& inKind, const std::string& inText);
	// Returns a line for each kind, in the order of their first entries.
	static std::string Summary();
	static void Clear();

	// Saves the account's state before the game quits, to compare it after the next start. It is empty at first.
	static void LeaveAccount(const std::string& inText);
	static std::string LeftAccount();
};
