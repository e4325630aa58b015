#pragma once

#include "engine/core/Component.h"
#include "game/defs/weapons/WeaponDefs.h"

class PlayerStatus;
class WeaponSelector;

// Puts the thing of an ability into the player's hands for its use, and gives him his weapon back. Meanwhile his
// buttons change nothing; whatever cuts the use short gives them back as well.
class HeldItemSwap
{
public:
	// The owner has this as a member.
	HeldItemSwap(engine::Component& inOwner, WeaponDefs::WeaponID inItem) : m_Owner(inOwner), m_Item(inItem) {}

	// When the ability is switched on. Its item is loaded then.
	void Begin(WeaponSelector* inSelector);
	void End();

	engine::Task SwitchToItem();
	// A dead player keeps what his next life gives him. His buttons come back so many seconds after his weapon.
	engine::Task SwitchToRegular(engine::Ref<PlayerStatus> inStatus, float inWaitAfter);

	// A throw that has begun is not disturbed. Gives what to go back to; `Error`: the big weapon.
	static engine::Task WaitForThrow(engine::Ref<WeaponSelector> inSelector);
	static WeaponDefs::WeaponID WeaponToRemember(const WeaponSelector& inSelector);
	static void SelectOriginalWeapon(WeaponSelector& outSelector, WeaponDefs::WeaponID inWeapon);
	// Not in the poses at the end of a round.
	static bool ShouldSelectWeapon(const WeaponSelector& inSelector);

private:
	void Block(bool inBlock);

	engine::Component& m_Owner;
	WeaponDefs::WeaponID m_Item;
	WeaponDefs::WeaponID m_ActualWeapon = WeaponDefs::WeaponID::Error;
	engine::Ref<WeaponSelector> m_WeaponSelector;
};
