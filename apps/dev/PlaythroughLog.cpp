/*
 * Keeps notes and one account in two text files in the storage folder, so that a later process can
 * read what an earlier one wrote. Notes are appended one per line and grouped by kind for the
 * summary, while a new account replaces the old one.
 */
#include "apps/dev/PlaythroughLog.h"

#include "engine/core/Storage.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <utility>
#include <vector>

namespace
{

std::string FileOf(const char* inName)
{
	return engine::Storage::Folder() + "/" + inName;
}

constexpr const char* DIARY = "road.txt";
constexpr const char* ACCOUNT = "road-account.txt";

} // namespace

void PlaythroughLog::Note(const std::string& inKind, const std::string& inText)
{
	std::ofstream(FileOf(DIARY), std::ios::app) << inKind << '\t' << inText << '\n';
}

std::string PlaythroughLog::Summary()
{
	std::vector<std::pair<std::string, std::string>> lines;
	std::ifstream diary(FileOf(DIARY));
	for (std::string kind, text; std::getline(diary, kind, '\t') && std::getline(diary, text);)
	{
		// Kinds keep the order of their first appearance: a 1, b 2, a 3 becomes "a: 1, 3" and "b:
		// 2".
		const auto line =
		    std::find_if(lines.begin(), lines.end(), [&](const auto& inLine) { return inLine.first == kind; });
		if (line == lines.end())
		{
			lines.emplace_back(kind, text);
		}
		else
		{
			line->second += ", " + text;
		}
	}
	std::string summary;
	for (const auto& [kind, text] : lines)
	{
		summary += (summary.empty() ? "" : "\n") + kind + ": " + text;
	}
	return summary;
}

void PlaythroughLog::Clear()
{
	// With an error code, a missing file does not throw.
	std::error_code error;
	std::filesystem::remove(FileOf(DIARY), error);
	std::filesystem::remove(FileOf(ACCOUNT), error);
}

void PlaythroughLog::LeaveAccount(const std::string& inText)
{
	std::ofstream(FileOf(ACCOUNT)) << inText;
}

std::string PlaythroughLog::LeftAccount()
{
	std::ostringstream text;
	// A missing file gives an empty text.
	text << std::ifstream(FileOf(ACCOUNT)).rdbuf();
	return text.str();
}
