#pragma once

#include "game/weapons/thirdperson/OneShotShooter3PV.h"

// Shows an arrow on the string, and a new one a second after each shot.
class BowShooter3PV final : public OneShotShooter3PV
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;

protected:
	void Fire() override;

private:
	engine::Task NockNext();

	engine::Ref<engine::SceneObject> m_Projectile;
};

class CrossbowShooter3PV final : public OneShotShooter3PV
{
};

class GrenadeShooter3PV final : public OneShotShooter3PV
{
};

class ThrowingKnifeShooter3PV final : public OneShotShooter3PV
{
};

// Fires explosive bullets. They aren't sent to the other peers.
class GrenadeLauncherShooter3PV final : public OneShotShooter3PV
{
public:
	using OneShotShooter3PV::CreateBullet;
	Bullet* CreateBullet(const engine::Vector3& inPosition, const engine::Quaternion& inRotation,
	                     float inImprecision) override;

	static void Describe(engine::TypeDescription& outType);

private:
	float m_ExplosiveDamageMultiplier = 1.0f;
};
