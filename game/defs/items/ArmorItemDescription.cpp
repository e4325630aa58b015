/*
 * Reads the stats of an armour from its custom data, after the fields that it shares with other
 * items.
 */
#include "game/defs/items/ArmorItemDescription.h"

#include "game/defs/items/CatalogueId.h"

void ArmorItemDescription::DeserializeCustom(const DataParsing::DataNode& inNode)
{
	ItemDescription::DeserializeCustom(inNode);
	m_ID = ReadCatalogueId<ArmorDefs::ArmorID>(inNode, "ArmorID", Guid(), "Cannot parse armor id from ");
	// These defaults apply to keys missing from the data. Without any custom data this method
	// doesn't run, and the fields keep their initial 0.
	m_Speed = inNode.FindFloatValue("Speed", 1.0f);
	m_ArmorMax = inNode.FindFloatValue("ArmorMax", 100.0f);
	m_LevelUpgradeMultiplier = inNode.FindFloatValue("LevelUpgradeMultiplier", 1.05f);
}
