#pragma once

#include "game/core/scene/TimedObject.h"
#include "game/player/shooters/ShooterBase.h"

#include <array>

class FirearmWeaponAnimator;

// Base of the firearms. Bullets fly from the muzzle to the point under the crosshair. If that is too near, or while the
// player aims, they start at the camera.
class FirearmShooter : public ShooterBaseTemplate<FirearmWeaponAnimator>
{
public:
	void BeginFireDry() override;

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;

	// Lets the bots hear the shot.
	void ReportShot() const;

protected:
	float ComputeSpeed() const override { return m_BulletSpeed; }
	float ComputeMaximumDistance() const override { return 100.0f; }
	float ComputeDamageMultiplier() const override { return 1.0f; }
	float ComputeForce() const override { return 0.0f; }
	float ComputeSecondaryDamage() const override { return 0.0f; }
	float ComputeSecondaryForce() const override { return 0.0f; }

	// Fires one volley.
	virtual void CreateBullets(bool inUseAutoAim, int inCount);
	virtual bool WantUseMovePrediction() const { return false; }
	// Seconds between two shots, from the item's rate of fire.
	float SecondsPerRound() const;
	void FlashMuzzle();
	void EmitShell();

private:
	engine::Vector3 PredictedMovement() const;

	float m_BulletSpeed = 100.0f;
	double m_NextDrySoundTimeStamp = 0.0;
};

// Automatic gun: fires for as long as the weapon's shoot state lasts. The beginning of the shot's sound is looped, and
// the length of the loop sets the fire rate.
class QuickShotShooter : public FirearmShooter
{
public:
	void BeginFire(FireMode inMode) override;
	void StopFire(FireMode inMode) override;

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

protected:
	int GetStartingPoolSize() const override { return 10; }

private:
	engine::Task Fire(int inId);
	engine::Task EmitShellLater();
	engine::Task PlayDryClick();
	void TryFire();
	void FireOnce();
	void StartFireSound();
	void StopFireSound();

	float m_FireRateOverride = -1.0f; // seconds between shots, in place of the sound's
	engine::Ref<engine::AudioSource> m_AudioSourceLoop;
	std::shared_ptr<engine::AudioClip> m_ShootSoundLoop;
	int m_TaskID = 0;
	TimeManipulation::TimedObjectNotCompensate m_NextAlloweFireTime;
	float m_BaseFireRate = 0.0f; // seconds between shots
	double m_NextFireTimeStamp = 0.0;
	double m_LastFireTimestamp = 0.0;
	bool m_FirstBullet = false;
};

// Semi-automatic gun: fires once per shoot state. The animation plays at the weapon's rate of fire.
class OneShotShooter : public FirearmShooter
{
public:
	void BeginFire(FireMode inMode) override;

	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleLateUpdate() override;

protected:
	int GetStartingPoolSize() const override { return 2; }
	using ShooterBase::CreateBullet;
	Bullet* CreateBullet(const engine::Vector3& inPosition, const engine::Quaternion& inRotation,
	                     float inImprecision) override;

private:
	engine::Task EndShooting();

	bool m_HasMultiHit = false;      // bullets ricochet more often
	float m_BaseShotDuration = 1.0f; // seconds of the shot's clip
	float m_OneShotDuration = 0.0f;
	std::array<float, 2> m_LastFrameTimes{}; // in seconds, latest first
	TimeManipulation::TimedObjectNotCompensate m_NextAlloweFireTime;
};

// Shooter of an item that is only shown and can't fire.
class NoShotShooter final : public ShooterBase
{
public:
	void BeginFire(FireMode) override {}
	void BeginFireDry() override {}
	void StopFire(FireMode) override {}

	static void Describe(engine::TypeDescription& outType) { ShooterBase::Describe(outType); }

protected:
	float ComputeSpeed() const override { return 0.0f; }
	float ComputeMaximumDistance() const override { return 0.0f; }
	float ComputeDamageMultiplier() const override { return 0.0f; }
	float ComputeForce() const override { return 0.0f; }
	float ComputeSecondaryDamage() const override { return 0.0f; }
	float ComputeSecondaryForce() const override { return 0.0f; }
	int GetStartingPoolSize() const override { return 0; }
	bool IsValidShooter() const override { return false; }
	void CreatePool() override {}
};
