#pragma once

#include "game/backend/rules/TokenKinds.h"
#include "game/core/data/OrderedMap.h"

#include <vector>

// The skins that the player owns. 0 is the default skin, which all players have. Armour skins belong to a side, not to
// one armour: their IDs begin with 1 for heisters and with 2 for the police.
class SkinsManager
{
public:
	using SkinIds = std::vector<int>;

	// Skin IDs by weapon; "Armor" contains the armour skins of both sides.
	void Set(const OrderedMap<SkinIds>& inSkins);

	// Returns an empty list and logs a warning if the weapon has no skins.
	SkinIds GetWeaponSkins(const std::string& inWeaponId) const;
	SkinIds GetArmorSkinList(Group inGroup) const;
	bool ContainsWeapon(const std::string& inWeaponId) const { return Weapons.Contains(inWeaponId); }
	bool ContainsWeaponSkin(const std::string& inWeaponId, int inSkinId) const;
	bool ContainsArmorSkin(int inSkinId) const;

	// --- Not called yet ---
	const SkinIds& GetHeisterArmorSkins() const { return HeisterArmors; }
	const SkinIds& GetCopArmorSkins() const { return CopArmors; }

private:
	OrderedMap<SkinIds> Weapons;
	SkinIds HeisterArmors;
	SkinIds CopArmors;
};
