#pragma once

#include "game/defs/weapons/WeaponDefs.h"

#include <cstdint>
#include <string>

// A carried weapon, as stored in builds and sent in messages.
struct WeaponDataHolder
{
	WeaponDataHolder() = default;
	WeaponDataHolder(WeaponDefs::WeaponID inID, std::int16_t inLevel, std::string inUpgrades,
	                 std::int16_t inMagazineCapacity, std::int16_t inMaxAmmoCapacity, float inAccuracy)
	    : m_ID(inID), m_Upgrades(std::move(inUpgrades)), m_MagazineCapacity(inMagazineCapacity),
	      m_MaxAmmoCapacity(inMaxAmmoCapacity), m_Accuracy(inAccuracy), m_Level(inLevel)
	{
	}

	WeaponDefs::WeaponID m_ID{};
	std::string m_Upgrades; // comma-separated IDs
	std::int16_t m_MagazineCapacity = 0;
	std::int16_t m_MaxAmmoCapacity = 0;
	float m_Accuracy = 0.0f;
	std::int16_t m_Level = 0;
};
