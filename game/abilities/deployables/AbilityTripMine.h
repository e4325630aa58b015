#pragma once

#include "game/abilities/runtime/AbilityWithHandAnimation.h"
#include "game/abilities/runtime/HeldItemSwap.h"
#include "game/defs/weapons/WeaponID.h"

// Lays a mine at the user's feet.
class AbilityTripMine final : public AbilityProjectile
{
public:
	static constexpr float WaitBeforeDuration = 0.9f;
	static constexpr float WaitAfterAbility = 0.5f;

	void HandleEnabled() override;

protected:
	void SetupAbilityValues(const AbilityCustomData& inData) override;
	engine::Task GetMainAbilityTask(engine::Ref<engine::SceneObject> inHand, int inTaskID) override;
	void EndUse() override { m_HandItem.End(); }
	void SetupProjectile(ProjectileBase& outProjectile) override;
	void SetupProjectilePositionAndRotation(engine::SceneObject& outProjectile,
	                                        const engine::SceneObject* inHand) override;

private:
	HeldItemSwap m_HandItem{*this, WeaponDefs::WeaponID::Tripmine};
};
