/*
 * Converts the settings between JSON text and objects, with a DataNode tree as the step between.
 * Reading parses the tree, takes two lists from its root and lets each language fill itself from
 * its record. Writing builds the same two lists, so the key names in both directions must stay
 * equal.
 */
#include "game/core/text/TextBaseSettings.h"

#include "game/core/data/DataNodeJson.h"

#include "engine/core/Log.h"

#include <stdexcept>

namespace TextLocalization
{

using DataParsing::DataNode;

// Adds a record of its own below the holder, so that several languages fit into one list.
// Deserialize, in contrast, expects the record itself.
void TextBaseSettings::LanguageInfo::Serialize(DataNode& outHolder) const
{
	DataNode& record = outHolder.AddNode("LanguageInfo");
	record.AddString("m_LanguageId", m_LanguageId);
	record.AddString("m_LanguageName", m_LanguageName);
}

void TextBaseSettings::LanguageInfo::Deserialize(const DataNode& inHolder)
{
	// A missing field becomes an empty string, and the record still counts as a language.
	m_LanguageId = inHolder.FindValue("m_LanguageId").value_or("");
	m_LanguageName = inHolder.FindValue("m_LanguageName").value_or("");
}

TextBaseSettings TextBaseSettings::DeserializeJson(std::string_view inJson)
{
	const std::optional<DataNode> root = DataParsing::DataNodeJson::FromJson(inJson);
	// Only text without a tree is an error for the caller. A missing list is logged and stays
	// empty.
	if (!root)
	{
		throw std::runtime_error("there are no settings in the text");
	}
	TextBaseSettings settings;
	if (const DataNode* files = root->FindNode("m_StandardTextFiles"))
	{
		for (const DataNode& file : *files)
		{
			settings.m_StandardTextFiles.push_back(file.Content.value_or(""));
		}
	}
	else
	{
		engine::Log::Information("Missing standard files");
	}
	if (const DataNode* languages = root->FindNode("m_AvailableLanguages"))
	{
		for (const DataNode& language : *languages)
		{
			settings.m_AvailableLanguages.emplace_back().Deserialize(language);
		}
	}
	else
	{
		engine::Log::Error("Missing available languages");
	}
	return settings;
}

std::string TextBaseSettings::SerializeJson() const
{
	DataNode root("TextBase");
	// The files are all added before root gets its second child, so this reference is not used
	// after root changes again.
	DataNode& files = root.AddNode(DataNode("m_StandardTextFiles", true));
	for (const std::string& file : m_StandardTextFiles)
	{
		files.AddString("sf", file);
	}
	DataNode& languages = root.AddNode(DataNode("m_AvailableLanguages", true));
	for (const LanguageInfo& language : m_AvailableLanguages)
	{
		language.Serialize(languages);
	}
	return DataParsing::DataNodeJson::ToJson(root);
}

} // namespace TextLocalization
