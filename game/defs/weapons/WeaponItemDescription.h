#pragma once

#include "game/defs/items/ItemDescription.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/defs/weapons/WeaponUpgradeTypes.h"

#include <cstdint>
#include <map>

// Base stats of a weapon type, before upgrades and levels.
class WeaponItemDescription final : public ItemDescription
{
public:
	WeaponItemDescription() = default;
	explicit WeaponItemDescription(WeaponDefs::WeaponID inID) : m_ID(inID) {}

	// Returns the part of the model that shows the upgrade on this weapon; empty if none does.
	const std::string& GetUpgradeName(const std::string& inUpgradeGuid, const std::string& inDefaultModelName) const;

	// Default stats of weapons that are missing in the catalogue. Some defaults for keys missing in custom data are
	// different, see `ReadFigures`.
	WeaponDefs::WeaponID m_ID{};
	WeaponDefs::WeaponSlot m_Category = WeaponDefs::WeaponSlot::None;
	AmmoBaseType m_AmmoType = AmmoBaseType::None;
	std::int16_t m_MagazineCapacity = 1;
	std::int16_t m_MaxAmmoCapacity = 10; // in reserve
	float m_ZoomModifier = 1.0f;
	float m_WeaponStabilizer = 1.0f;
	float m_AimStabilizer = 1.0f;
	float m_AccuracyMultiplier = 0.6f;
	float m_Knockback = 0.0f; // chance
	float m_StaminaMod = 1.0f;
	std::int16_t m_Pellets = 1;
	float m_DamageMax = 1.0f; // up to m_FalloffMin metres
	float m_DamageMin = 0.0f; // from m_FalloffMax metres on
	float m_FalloffMax = 60.0f;
	float m_FalloffMin = 10.0f;
	int m_RPM = 1;              // of thrown weapons: the fuse in seconds
	float m_ReloadTime = -1.0f; // seconds for the whole magazine; 0 or less: as long as the animation
	float m_HeadshotMult = 1.5f;
	float m_DamageIncreasePerLevel = 0.05f;
	float m_Spread = 1.0f; // degrees
	float m_SpreadIncrease = 0.0f;
	std::map<std::string, std::string> m_CustomUpgradeNames; // an upgrade's id to a part of the model

private:
	void DeserializeCustom(const DataParsing::DataNode& inNode) override;
	void ReadFigures(const DataParsing::DataNode& inNode);
};
