#pragma once

#include "game/abilities/effects/AbilityBase3PV.h"
#include "game/defs/weapons/WeaponDefs.h"

// Somebody takes a thing into his hand for a moment: the shot that heals him, or the mine that he lays.
class AbilityItem3PV : public AbilityWithHandAnimation3PV
{
public:
	void UseAbility(const AbilityUse& inUse) override;

protected:
	// The flag belongs to the body's animator, for as long as the item is shown.
	AbilityItem3PV(WeaponDefs::WeaponID inItem, const char* inAnimatorFlag, float inShowAfter)
	    : m_Item(inItem), m_AnimatorFlag(inAnimatorFlag), m_ShowAfter(inShowAfter)
	{
	}

private:
	void HandleItemLoaded(WeaponDefs::WeaponID, engine::SceneObject& inItem);
	engine::Task ShowItem(engine::Ref<engine::SceneObject> inItem);

	const WeaponDefs::WeaponID m_Item;
	const char* const m_AnimatorFlag;
	const float m_ShowAfter; // seconds
	engine::Ref<engine::SceneObject> m_Source;
};

class AbilityMediShot3PV final : public AbilityItem3PV
{
public:
	AbilityMediShot3PV() : AbilityItem3PV(WeaponDefs::WeaponID::MediShot, "MediShot", 0.8f) {}
};

class AbilityTripMine3PV final : public AbilityItem3PV
{
public:
	AbilityTripMine3PV() : AbilityItem3PV(WeaponDefs::WeaponID::Tripmine, "Tripmine", 0.9f) {}
};
