/*
 * Fills an item's description from a catalogue entry or from a GUID and custom data. Both ways end
 * in the virtual DeserializeCustom, where subclasses add their own fields. Texts are kept as keys
 * and looked up on each request.
 */
#include "game/defs/items/ItemDescription.h"

#include "engine/core/Log.h"
#include "game/core/data/DataNode.h"
#include "game/core/text/TextBase.h"
#include "game/defs/items/CustomData.h"

using DataParsing::DataNode;

void ItemDescription::Deserialize(const DataNode* inNode)
{
	if (inNode == nullptr)
	{
		engine::Log::Error("Null source node for item description!");
		return;
	}
	m_Guid = inNode->FindValue("ItemId").value_or("");
	if (m_Guid.empty())
	{
		engine::Log::Error("Null guid for item description!");
	}
	// Must come after m_Guid is set, because the default text keys are built from it.
	DeserializeCustom(inNode->FindValue("CustomData").value_or(""));
}

void ItemDescription::DeserializeCustom(const std::string& inCustomData)
{
	// Passing a DataNode selects the virtual overload, so the subclass's version runs.
	ReadCustomData(inCustomData, [this](const DataNode& inNode) { DeserializeCustom(inNode); });
}

void ItemDescription::DeserializeCustom(const DataNode& inNode)
{
	const auto textKey = [&](const char* inName, const char* inPrefix) {
		const std::string key = inNode.FindValue(inName).value_or("");
		// An empty key counts as a missing one: the item AK74 without a Name gets Name_AK74.
		return key.empty() ? inPrefix + m_Guid : key;
	};
	m_NameId = textKey("Name", "Name_");
	m_DescriptionId = textKey("Description", "Desc_");
	m_InventoryIconId = inNode.FindValue("InventoryIcon").value_or("");
}

std::string ItemDescription::LocalizedName() const
{
	return TextLocalization::TextBase::Get(m_NameId);
}

std::string ItemDescription::LocalizedDescription() const
{
	return TextLocalization::TextBase::Get(m_DescriptionId);
}
