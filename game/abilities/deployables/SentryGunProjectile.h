#pragma once

#include "game/abilities/deployables/ProjectileBase.h"

namespace engine
{
class CharacterController;
}

class QuickShotShooter3PV;

// Sentry gun (automatic turret). Explodes some seconds after its magazine is empty, and smokes until then.
class SentryGunProjectile final : public ProjectileBase
{
public:
	// Returns a position one step ahead, or nearer if there is a wall.
	static engine::Vector3 PlaceAhead(const engine::Vector3& inFrom, const engine::Vector3& inForward);
	// Call it after `SetOwner`, so that its hits count for the owner.
	void SetFeatures(float inDamage, int inWeaponLevel);
	void DoSmoke(bool inHasAmmo);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	using ProjectileBase::Explode;
	void Explode(int inTaskID, bool inIsSynchronized) override;

private:
	engine::Task MoveSentryGun(int inTaskID);
	void ShooterOnCanReloadChanged(bool inCanReload);
	void HandleDestruction(float, DestructionDefs::DamageType, const HitInfo*);

	engine::Template m_Smoke;
	engine::Ref<engine::CharacterController> m_CharacterController;

	engine::Ref<engine::SceneObject> m_SmokeInstance;
	engine::Ref<ObjectStatus> m_ObjectStatus;
	engine::Ref<QuickShotShooter3PV> m_Shooter;
	int m_TaskID = 0;
};
