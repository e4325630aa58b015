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

// Which tables hold the game's texts, and in which languages. Stands in data/TextBaseSettings.json: whoever adds a
// table adds its line there.
class TextBaseSettings
{
public:
	struct LanguageInfo
	{
		std::string m_LanguageId; // heads the language's column in the tables
		std::string m_LanguageName;

		void Serialize(DataParsing::DataNode& outHolder) const;
		void Deserialize(const DataParsing::DataNode& inHolder);
	};

	std::vector<std::string> m_StandardTextFiles;
	std::vector<LanguageInfo> m_AvailableLanguages;

	// Throws when the text makes no sense.
	static TextBaseSettings DeserializeJson(std::string_view inJson);
	std::string SerializeJson() const;
};

} // namespace TextLocalization
