#pragma once

#include <string>

// The game's data folder as a host might have it, who has changed some of its content.
class ChangedContent
{
public:
	ChangedContent();

	const std::string& Folder() const { return m_Folder; }
	// In a file of data/Backend, where the text first stands.
	ChangedContent& Replace(const std::string& inFile, const std::string& inOld, const std::string& inNew);

private:
	std::string m_Folder;
};
