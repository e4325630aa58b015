#pragma once

#include <string>

// A copy of the game's data folder with changed content, as a host might have it.
class ChangedContent
{
public:
	ChangedContent();

	const std::string& Folder() const { return m_Folder; }
	// Replaces the first occurrence in a file of data/Backend.
	ChangedContent& Replace(const std::string& inFile, const std::string& inOld, const std::string& inNew);

private:
	std::string m_Folder;
};
