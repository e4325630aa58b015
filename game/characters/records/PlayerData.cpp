/*
 * Keeps a player's inventory and character data, and remembers which instance the local player
 * controls. HandleCreated builds both containers before it registers the instance, so they exist
 * by the time CurrentClient returns it. CreateInventory then turns the received values into
 * weapons, ammo and levels, after passing the IDs and levels through the helpers above it. Weapon
 * lookups go through the inventory and give nullptr as long as there is none.
 */
#include "game/characters/records/PlayerData.h"

#include "engine/core/ComponentType.h"
#include "engine/core/EnumNames.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/items/ItemFactory.h"
#include "game/defs/weapons/WeaponDataHolder.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItem.h"

#include <algorithm>

namespace
{

const engine::Registration<PlayerData> PLAYER_DATA_REGISTRATION("PlayerData");
const engine::Registration<PlayerData_Wrapper> PLAYER_DATA_WRAPPER_REGISTRATION("PlayerData_Wrapper");

constexpr int MAX_ITEM_LEVEL = 20;
constexpr int PRIMARY_WEAPON = 4; // indices of the build's items
constexpr int SECONDARY_WEAPON = 5;

engine::Ref<PlayerData>& LocalPlayer()
{
	static engine::Ref<PlayerData> player;
	return player;
}

// Returns the enumeration's zero value if inValue isn't a member.
template <class E>
E MemberOrNone(E inValue)
{
	// A number without an enumerator has an empty name, which is how a bad cast from a received
	// integer is noticed.
	return engine::EnumName(inValue).empty() ? E() : inValue;
}

int LevelInRange(int inLevel)
{
	// A level of 25 becomes 20, and -3 becomes 0.
	return std::clamp(inLevel, 0, MAX_ITEM_LEVEL);
}

} // namespace

PlayerData* PlayerData::CurrentClient()
{
	return LocalPlayer().Get();
}

std::shared_ptr<WeaponItem> PlayerData::FindWeapon(WeaponDefs::WeaponID inWeapon) const
{
	return m_CharacterInventory != nullptr ? m_CharacterInventory->GetWeapon(inWeapon, false) : nullptr;
}

std::shared_ptr<WeaponItem> PlayerData::Throwable() const
{
	const WeaponSlot* slot = m_CharacterInventory != nullptr
	                             ? m_CharacterInventory->GetWeaponSlot(WeaponDefs::WeaponSlot::Explosive)
	                             : nullptr;
	return slot != nullptr ? slot->Weapon() : nullptr;
}

void PlayerData::HandleCreated()
{
	Initialize();
	if (NetworkingUtilities::IsController(*this))
	{
		LocalPlayer() = this;
	}
}

void PlayerData::HandleDestroyed()
{
	// The data of other players is destroyed too and must leave the local player's registration
	// alone.
	if (LocalPlayer() == this)
	{
		LocalPlayer() = nullptr;
	}
}

void PlayerData::Initialize()
{
	if (m_CharacterInventory == nullptr)
	{
		m_CharacterInventory = std::make_unique<::CharacterInventory>();
	}
	if (m_CharacterData == nullptr)
	{
		m_CharacterData = std::make_unique<::CharacterData>();
	}
}

void PlayerData_Wrapper::CreateInventory(PlayerDefs::PlayerCharacter inCharacter,
                                         const std::vector<WeaponDataHolder>& inWeapons, MaskDefs::MaskID inMask,
                                         AbilityType inAbility, const ItemLevels& inItemLevels,
                                         const SkinIDs* inSkinIDs)
{
	Initialize();
	SetCurrentCharacter(MemberOrNone(inCharacter));
	SetCurrentMask(MemberOrNone(inMask));
	for (const WeaponDataHolder& weapon : inWeapons)
	{
		// Skips this weapon only; the rest of the list is still added.
		if (MemberOrNone(weapon.m_ID) != WeaponDefs::WeaponID::Error)
		{
			const bool isBig = WeaponDefs::GetWeaponSlot(weapon.m_ID) == WeaponDefs::WeaponSlot::Big;
			// Weapons of any slot other than Big take the skin at index 5, explosives included.
			const int skin = inSkinIDs != nullptr ? (*inSkinIDs)[isBig ? PRIMARY_WEAPON : SECONDARY_WEAPON] : 0;
			CharacterInventory()->ReplaceWeapon(
			    ItemFactory::Weapons::CreateWeapon(weapon.m_ID, LevelInRange(weapon.m_Level), weapon.m_Upgrades, skin));
		}
	}
	// Comes after the loop so that the new weapons are already in the inventory.
	CharacterInventory()->FillAmmo();
	SetDataLoaded(true);
	SetAbility(MemberOrNone(inAbility));
	ItemLevels levels;
	// Clamps into a copy, as the received levels are const.
	std::transform(inItemLevels.begin(), inItemLevels.end(), levels.begin(), &LevelInRange);
	SetInventoryItemLevels(levels);
}
