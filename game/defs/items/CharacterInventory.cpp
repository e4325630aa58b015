/*
 * Keeps a character's weapons in a fixed array of slots and a storage behind them. Equipping moves
 * the weapon out of the storage and the slot's former weapon into it, so that one instance isn't
 * held in both places. Searches look at the slots first.
 */
#include "game/defs/items/CharacterInventory.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItem.h"

WeaponSlot* CharacterInventory::GetWeaponSlot(WeaponDefs::WeaponSlot inSlot)
{
	// Guards the array index below, since an enum can hold values outside the slots.
	const bool isReachable = inSlot >= WeaponDefs::WeaponSlot::None && inSlot <= WeaponDefs::WeaponSlot::Mask;
	return isReachable ? &m_WeaponSlots[static_cast<std::size_t>(inSlot)] : nullptr;
}

std::shared_ptr<WeaponItem> CharacterInventory::GetWeapon(WeaponDefs::WeaponID inWeapon, bool inOnlyEquipped) const
{
	for (const WeaponSlot& slot : m_WeaponSlots)
	{
		if (slot.Weapon() != nullptr && slot.Weapon()->WeaponID == inWeapon)
		{
			return slot.Weapon();
		}
	}
	return inOnlyEquipped ? nullptr : m_WeaponStorage.GetWeapon(inWeapon);
}

void CharacterInventory::AddWeapon(const std::shared_ptr<WeaponItem>& inWeapon, bool inForcePickup)
{
	if (inForcePickup)
	{
		ReplaceWeapon(inWeapon);
	}
	else
	{
		m_WeaponStorage.StoreItem(inWeapon);
	}
}

void CharacterInventory::ReplaceWeapon(const std::shared_ptr<WeaponItem>& inWeapon)
{
	// Compares instances, not IDs: another instance of an equipped weapon still takes its place,
	// and the old one is stored.
	if (inWeapon == nullptr || GetWeapon(inWeapon->WeaponID, true) == inWeapon)
	{
		return;
	}
	m_WeaponStorage.RemoveItem(inWeapon.get());
	WeaponSlot* slot = GetWeaponSlot(inWeapon->Category);
	if (slot == nullptr)
	{
		engine::Log::Error("Wrong slot for weapon " + std::string(engine::EnumName(inWeapon->WeaponID)));
		return;
	}
	if (slot->Weapon() != nullptr)
	{
		m_WeaponStorage.StoreItem(slot->Weapon());
	}
	slot->SetWeapon(inWeapon);
}

void CharacterInventory::FillAmmo()
{
	for (const WeaponSlot& slot : m_WeaponSlots)
	{
		if (slot.Weapon() != nullptr && slot.Weapon()->AmmoType != AmmoBaseType::None)
		{
			// The slot is const, but the weapon it points to can still be changed.
			slot.Weapon()->RefillAmmo();
		}
	}
}

void CharacterInventory::Reset()
{
	for (WeaponSlot& slot : m_WeaponSlots)
	{
		slot.Reset();
	}
	m_WeaponStorage.Reset();
}
