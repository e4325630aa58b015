#pragma once

#include "game/backend/rules/TokenKinds.h"
#include "game/core/data/OrderedMap.h"

#include <vector>

// Which skins the player owns. 0 is the default skin, which everybody has. Armour skins belong to a side, not to one
// armour: their numbers begin with 1 for heisters and with 2 for the police.
class SkinsManager
{
public:
	using SkinIds = std::vector<int>;

	// By weapon; "Armor" stands for those of both sides.
	static void Set(const OrderedMap<SkinIds>& inSkins);

	// Empty, and a warning, for a weapon without any.
	static SkinIds GetWeaponSkins(const std::string& inWeaponId);
	static SkinIds GetArmorSkinList(Group inGroup);
	static const SkinIds& GetHeisterArmorSkins() { return HeisterArmors; }
	static const SkinIds& GetCopArmorSkins() { return CopArmors; }
	static bool ContainsWeapon(const std::string& inWeaponId) { return Weapons.Contains(inWeaponId); }
	static bool ContainsWeaponSkin(const std::string& inWeaponId, int inSkinId);
	static bool ContainsArmorSkin(int inSkinId);

private:
	static inline OrderedMap<SkinIds> Weapons;
	static inline SkinIds HeisterArmors;
	static inline SkinIds CopArmors;
};
