/*
 * Keeps the owned skins in one map for weapons and two lists for armour, and answers lookups from
 * them. Set replaces the whole state and sorts armour skins by the first digit of their ID; the
 * getters return copies, so callers can't change what is stored.
 */
#include "game/backend/player/SkinsManager.h"

#include "engine/core/Log.h"
#include "game/defs/match/GlobalStrings.h"

#include <algorithm>

namespace
{

bool Holds(const SkinsManager::SkinIds& inSkins, int inSkinId)
{
	return std::find(inSkins.begin(), inSkins.end(), inSkinId) != inSkins.end();
}

// 2015 shrinks to 201, 20 and then 2. Zero and negative numbers come back unchanged, so Set
// rejects them as armour IDs.
int FirstDigit(int inNumber)
{
	while (inNumber >= 10)
	{
		inNumber /= 10;
	}
	return inNumber;
}

} // namespace

void SkinsManager::Set(const OrderedMap<SkinIds>& inSkins)
{
	Weapons.Clear();
	// Both lists start with the default skin, so it is owned even if the input has no armour
	// entry.
	HeisterArmors = {0};
	CopArmors = {0};
	for (const auto& [item, skins] : inSkins)
	{
		if (item != GlobalStrings::Armor)
		{
			Weapons.Set(item, skins);
			continue;
		}
		for (const int skin : skins)
		{
			const int header = FirstDigit(skin);
			if (header == 1 || header == 2)
			{
				(header == 1 ? HeisterArmors : CopArmors).push_back(skin);
			}
			else
			{
				engine::Log::Warning("Invalid armor skin ID: " + std::to_string(skin) +
				                     ". The header has to be 1 or 2");
			}
		}
	}
}

SkinsManager::SkinIds SkinsManager::GetWeaponSkins(const std::string& inWeaponId) const
{
	if (const SkinIds* skins = Weapons.Find(inWeaponId))
	{
		return *skins;
	}
	engine::Log::Warning("Weapon " + inWeaponId + " does not contain any skin.");
	return {};
}

SkinsManager::SkinIds SkinsManager::GetArmorSkinList(Group inGroup) const
{
	// Each list belongs to one side, so a request for both gets an empty list.
	if (inGroup == Group::Both)
	{
		engine::Log::Warning("Armor group has to be Heister or Cop.");
		return {};
	}
	return inGroup == Group::Cop ? CopArmors : HeisterArmors;
}

bool SkinsManager::ContainsWeaponSkin(const std::string& inWeaponId, int inSkinId) const
{
	const SkinIds* skins = Weapons.Find(inWeaponId);
	return skins != nullptr && Holds(*skins, inSkinId);
}

bool SkinsManager::ContainsArmorSkin(int inSkinId) const
{
	return Holds(HeisterArmors, inSkinId) || Holds(CopArmors, inSkinId);
}
