#pragma once

#include "game/abilities/effects/AbilityBase3PV.h"
#include "game/defs/weapons/WeaponDefs.h"

// Somebody takes a thing into his hand for a moment: the shot that heals him, or the mine that he lays.
class AbilityItem3PV final : public AbilityWithHandAnimation3PV
{
public:
	void UseAbility(const AbilityUse& inUse) override;

	static void Describe(engine::TypeDescription& outType);

private:
	void HandleItemLoaded(WeaponDefs::WeaponID, engine::SceneObject& inItem);
	engine::Task ShowItem(engine::Ref<engine::SceneObject> inItem);

	WeaponDefs::WeaponID m_Item = WeaponDefs::WeaponID::MediShot;
	std::string m_AnimatorFlag; // of the body, while the item is shown
	float m_ShowAfter = 0.8f;   // seconds
	engine::Ref<engine::SceneObject> m_Source;
};
