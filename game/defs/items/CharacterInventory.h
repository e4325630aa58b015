#pragma once

#include "game/defs/items/ItemStorage.h"

#include <array>

// One slot of a character's inventory.
class WeaponSlot
{
public:
	const std::shared_ptr<WeaponItem>& Weapon() const { return m_Weapon; }
	void SetWeapon(std::shared_ptr<WeaponItem> inWeapon) { m_Weapon = std::move(inWeapon); }
	void Reset() { m_Weapon = nullptr; }

private:
	std::shared_ptr<WeaponItem> m_Weapon;
};

// The weapons of one character: one equipped in each slot, the others in the storage.
class CharacterInventory
{
public:
	// Returns nullptr for a slot that can't hold a weapon.
	WeaponSlot* GetWeaponSlot(WeaponDefs::WeaponSlot inSlot);
	std::shared_ptr<WeaponItem> GetWeapon(WeaponDefs::WeaponID inWeapon, bool inOnlyEquipped) const;
	// Puts the weapon into the storage or, with `inForcePickup`, equips it.
	void AddWeapon(const std::shared_ptr<WeaponItem>& inWeapon, bool inForcePickup);
	// Equips the weapon. The former one goes into the storage.
	void ReplaceWeapon(const std::shared_ptr<WeaponItem>& inWeapon);
	// Only refills equipped weapons.
	void FillAmmo();
	void Reset();

	const WeaponStorage& Storage() const { return m_WeaponStorage; }

private:
	std::array<WeaponSlot, 8> m_WeaponSlots; // indexed by `WeaponDefs::WeaponSlot`
	WeaponStorage m_WeaponStorage;
};
