#pragma once

#include <string>

// What a player who walks by himself has done, over all his processes. It lies in his folder.
class PlaythroughLog
{
public:
	// "Played", "Harbor Bank (won)".
	static void Note(const std::string& inKind, const std::string& inText);
	// A line for each kind, in the order in which they were first noted.
	static std::string Summary();
	static void Clear();

	// What he left when he quit, to be compared when he comes again. Empty at first.
	static void LeaveAccount(const std::string& inText);
	static std::string LeftAccount();
};
