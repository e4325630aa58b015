#pragma once

#include "game/abilities/effects/AbilityBase3PV.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/defs/weapons/WeaponID.h"

// Shows an ability's item in the character's hand for a moment: the healing injection, or the mine.
class AbilityItem3PV : public AbilityWithHandAnimation3PV
{
public:
	void UseAbility(const AbilityUse& inUse) override;

protected:
	// `inAnimatorFlag` is a parameter of the body's animator that is true while the item is shown.
	AbilityItem3PV(WeaponDefs::WeaponID inItem, const char* inAnimatorFlag, float inShowAfter, float inShownFor)
	    : m_Item(inItem), m_AnimatorFlag(inAnimatorFlag), m_ShowAfter(inShowAfter), m_ShownFor(inShownFor)
	{
	}

	float Lateness() const override;
	bool IsInterrupted() const override;

private:
	bool IsBot() const;
	void HandleItemLoaded(WeaponDefs::WeaponID, engine::SceneObject& inItem);
	engine::Task ShowItem(engine::Ref<engine::SceneObject> inItem);

	const WeaponDefs::WeaponID m_Item;
	const char* const m_AnimatorFlag;
	const float m_ShowAfter; // seconds
	const float m_ShownFor;
	engine::Ref<engine::SceneObject> m_Source;
};

class AbilityMediShot3PV final : public AbilityItem3PV
{
public:
	AbilityMediShot3PV() : AbilityItem3PV(WeaponDefs::WeaponID::MediShot, "MediShot", 0.8f, 0.5f) {}
};

class AbilityTripMine3PV final : public AbilityItem3PV
{
public:
	// Until a player's mine lies on the ground.
	AbilityTripMine3PV() : AbilityItem3PV(WeaponDefs::WeaponID::Tripmine, "Tripmine", 0.9f, 0.3f) {}
};
