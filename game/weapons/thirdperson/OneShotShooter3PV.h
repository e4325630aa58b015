#pragma once

#include "game/core/scene/TimedObject.h"
#include "game/weapons/thirdperson/ShooterBase3PV.h"

// A gun that fires single shots, with one bullet or several pellets each.
class OneShotShooter3PV : public ShooterBase3PV
{
public:
	void SetOnShotFired(engine::Callback<void()> inCallback) { m_OnShotFired = std::move(inCallback); }

	using ShooterBase3PV::BeginFire;
	void BeginFire(const Position& inTarget, FireMode inMode) override;
	void StopFire(FireMode inMode) override;
	void BeginReload() override;
	void BulletLoaded() override;
	void StopReload() override;

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

protected:
	int GetStartingPoolSize() const override { return 3; }
	virtual void Fire();

private:
	engine::Task FireWhileHeld(int inTaskID);

	std::shared_ptr<engine::AudioClip> m_ReloadBullet; // played for each shell
	std::shared_ptr<engine::AudioClip> m_ReloadOut;
	float m_ForceOverrideFireRate = 0.1f; // seconds between shots; 0 or less: single shots

	engine::Callback<void()> m_OnShotFired;
	int m_TaskID = 0;
	TimeManipulation::TimedObjectNotCompensate m_NextAlloweFireTime;
};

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
