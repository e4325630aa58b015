#pragma once

#include "game/defs/items/ArmorDefs.h"
#include "game/defs/items/ItemDescription.h"

// The stats of one armour.
class ArmorItemDescription final : public ItemDescription
{
public:
	ArmorItemDescription() = default;
	explicit ArmorItemDescription(ArmorDefs::ArmorID inID) : m_ID(inID) {}

	ArmorDefs::ArmorID m_ID = ArmorDefs::ArmorID::Error;
	float m_Speed = 0.0f; // factor on the wearer's movement
	float m_ArmorMax = 0.0f;
	float m_LevelUpgradeMultiplier = 0.0f;

private:
	void DeserializeCustom(const DataParsing::DataNode& inNode) override;
};
