#pragma once

#include "game/defs/items/ItemDescription.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/defs/weapons/WeaponUpgradeTypes.h"

#include <utility>
#include <vector>

// A weapon upgrade (attachment): its slot and its effects.
class WeaponUpgradeDescription final : public ItemDescription
{
public:
	std::string m_ModelName; // default model part, see `WeaponItemDescription::GetUpgradeName`
	WeaponUpgradeSlot m_Slot = WeaponUpgradeSlot::Skin;
	std::vector<std::pair<WeaponUpgradeEffect, float>> m_UpgradeValues; // one per effect, in data order
	std::vector<WeaponDefs::WeaponID> m_WhiteList;
	std::vector<WeaponDefs::WeaponID> m_BlackList;

private:
	void DeserializeCustom(const DataParsing::DataNode& inNode) override;
};
