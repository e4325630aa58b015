#pragma once

#include "game/defs/items/ItemStorage.h"

#include <array>

// One place of a character's inventory.
class WeaponSlot
{
public:
	const std::shared_ptr<WeaponItem>& Weapon() const { return m_Weapon; }
	void SetWeapon(std::shared_ptr<WeaponItem> inWeapon) { m_Weapon = std::move(inWeapon); }
	void Reset() { m_Weapon = nullptr; }

private:
	std::shared_ptr<WeaponItem> m_Weapon;
};

// The weapons of one character: one at hand in each place, the others in the storage.
class CharacterInventory
{
public:
	// None for a slot that nothing can be put into.
	WeaponSlot* GetWeaponSlot(WeaponDefs::WeaponSlot inSlot);
	std::shared_ptr<WeaponItem> GetWeapon(WeaponDefs::WeaponID inWeapon, bool inOnlyEquipped) const;
	// Into the storage, or to hand.
	void AddWeapon(const std::shared_ptr<WeaponItem>& inWeapon, bool inForcePickup);
	// To hand; what was there goes into the storage.
	void ReplaceWeapon(const std::shared_ptr<WeaponItem>& inWeapon);
	// Of the weapons at hand only.
	void FillAmmo();
	void Reset();

	const WeaponStorage& Storage() const { return m_WeaponStorage; }

private:
	std::array<WeaponSlot, 8> m_WeaponSlots; // by the number of the slot
	WeaponStorage m_WeaponStorage;
};
