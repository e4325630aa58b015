#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace DataParsing
{
class DataNode;
}

namespace TextLocalization
{

// Lists the game's text tables and languages. Stored in data/TextBaseSettings.json, where new tables must be added.
class TextBaseSettings
{
public:
	struct LanguageInfo
	{
		std::string m_LanguageId; // header of the language's column in the tables
		std::string m_LanguageName;

		void Serialize(DataParsing::DataNode& outHolder) const;
		void Deserialize(const DataParsing::DataNode& inHolder);
	};

	std::vector<std::string> m_StandardTextFiles;
	std::vector<LanguageInfo> m_AvailableLanguages;

	// Throws if the text is invalid.
	static TextBaseSettings DeserializeJson(std::string_view inJson);

	// --- Not called yet ---
	std::string SerializeJson() const;
};

} // namespace TextLocalization
