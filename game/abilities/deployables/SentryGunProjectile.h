#pragma once

#include "game/abilities/deployables/ProjectileBase.h"

namespace engine
{
class CharacterController;
}

class QuickShotShooter3PV;

// A gun on three legs. It fires until its magazine is empty, smokes, and blows up.
class SentryGunProjectile final : public ProjectileBase
{
public:
	// A step before whoever puts it up, or nearer where there is a wall.
	static engine::Vector3 PlaceAhead(const engine::Vector3& inFrom, const engine::Vector3& inForward);
	// After its owner: its hits count as his.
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
