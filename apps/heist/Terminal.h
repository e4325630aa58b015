#pragma once

#include <string>

// What somebody reads where he has started the game: a few lines. The log goes to a file.
class Terminal
{
public:
	// The status of a process that has told there why it can't go on: nobody has to look into the log.
	static constexpr int ERROR_SHOWN = 2;

	// From now on the log of this process, and of those that it starts, goes there; the one before is kept beside it.
	// A child stays with its parent's.
	static void KeepLogIn(const std::string& inFile);
	// Stands in the log as well.
	static void Tell(const std::string& inText);
	// Only there, if it is not where the log goes.
	static void Show(const std::string& inText);
	// Whether somebody sits at the standard output.
	static bool IsWatched();
};
