#pragma once

#include <string>

// The terminal in which the user has started the program. It shows a few lines; the log goes to a file.
class Terminal
{
public:
	// Exit status of a process that has already shown its error in the terminal.
	static constexpr int ERROR_SHOWN = 2;

	// Redirects the log of this process and its children to a file, and keeps the previous file beside it. Does nothing
	// in a child process whose parent has done so.
	static void KeepLogIn(const std::string& inFile);
	// Writes to the terminal and the log.
	static void Tell(const std::string& inText);
	// Writes an error to the terminal and the log.
	static void ShowError(const std::string& inText);
	// Writes to the terminal only. Does nothing if the log goes there.
	static void Show(const std::string& inText);
	// Whether the standard output is a terminal.
	static bool IsWatched();
};
