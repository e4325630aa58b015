#pragma once

#include "game/abilities/runtime/AbilityWithHandAnimation.h"

// Places a sentry gun (turret) in front of the user.
class AbilitySentryGun final : public AbilityProjectile
{
protected:
	void SetupAbilityValues(const AbilityCustomData& inData) override;
	void SetupProjectile(ProjectileBase& outProjectile) override;
	void SetupProjectilePositionAndRotation(engine::SceneObject& outProjectile,
	                                        const engine::SceneObject* inHand) override;
};
