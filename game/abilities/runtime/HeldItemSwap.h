#pragma once

#include "engine/core/Component.h"
#include "game/defs/weapons/WeaponDefs.h"

class WeaponSelector;

// Puts an ability's item into the player's hands during its use, and restores the weapon afterwards. The weapon input
// is blocked until `End`.
class HeldItemSwap
{
public:
	// The owner must outlive this object, which is meant to be its member.
	HeldItemSwap(engine::Component& inOwner, WeaponDefs::WeaponID inItem) : m_Owner(inOwner), m_Item(inItem) {}

	// Call it when the ability is enabled. Loads the item.
	void Begin(WeaponSelector* inSelector);
	void End();

	engine::Task SwitchToItem();
	// Restores the weapon and waits `inWaitAfter` seconds.
	engine::Task SwitchToRegular(float inWaitAfter);

	// Waits until a throw that has begun is over. `WeaponToRemember` returns the weapon to restore, or `Error` for the
	// big weapon.
	static engine::Task WaitForThrow(engine::Ref<WeaponSelector> inSelector);
	static WeaponDefs::WeaponID WeaponToRemember(const WeaponSelector& inSelector);
	static void SelectOriginalWeapon(WeaponSelector& outSelector, WeaponDefs::WeaponID inWeapon);
	// False at the end of a round, when the characters pose.
	static bool ShouldSelectWeapon(const WeaponSelector& inSelector);

private:
	void Block(bool inBlock);

	engine::Component& m_Owner;
	WeaponDefs::WeaponID m_Item;
	WeaponDefs::WeaponID m_ActualWeapon{};
	engine::Ref<WeaponSelector> m_WeaponSelector;
};
