/*
 * Joins named numbers into one line of text, in the order given.
 */
#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

// Formats statistics for the log.
namespace StatsText
{

struct Entry
{
	std::string_view Name;
	int Value;
};

// "Kills: 3, Deaths: 1"
inline std::string List(std::initializer_list<Entry> inEntries, std::string_view inSeparator = ", ")
{
	std::string text;
	for (const Entry& entry : inEntries)
	{
		// The text is empty only before the first entry, so separators stand only between entries.
		text += text.empty() ? std::string_view() : inSeparator;
		text += std::string(entry.Name) + ": " + std::to_string(entry.Value);
	}
	return text;
}

} // namespace StatsText
