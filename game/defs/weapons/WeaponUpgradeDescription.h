#pragma once

#include "game/defs/items/ItemDescription.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/defs/weapons/WeaponUpgradeTypes.h"

#include <utility>
#include <vector>

// One upgrade: where it sits on a weapon and what it changes there.
class WeaponUpgradeDescription final : public ItemDescription
{
public:
	std::string m_ModelName; // the part of the weapon's model, unless the weapon has a name of its own for it
	WeaponUpgradeSlot m_Slot = WeaponUpgradeSlot::Skin;
	std::vector<std::pair<WeaponUpgradeEffect, float>> m_UpgradeValues; // one each, in the order of the data
	std::vector<WeaponDefs::WeaponID> m_WhiteList;
	std::vector<WeaponDefs::WeaponID> m_BlackList;

private:
	void DeserializeCustom(const DataParsing::DataNode& inNode) override;
};
