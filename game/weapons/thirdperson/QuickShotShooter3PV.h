#pragma once

#include "game/core/scene/TimedObject.h"
#include "game/weapons/thirdperson/ShooterBase3PV.h"

// An automatic gun. Its sound loops while it fires, and each loop fires a shot.
class QuickShotShooter3PV : public ShooterBase3PV
{
public:
	// Values that are set here replace those computed from the owner's level.
	float DamageMax() const { return m_DamageMax; }
	void SetDamageMax(float inDamage);
	float DamageMin() const { return m_DamageMin; }
	void SetDamageMin(float inDamage);

	using ShooterBase3PV::BeginFire;
	void BeginFire(const Position& inTarget, FireMode inMode) override;
	void StopFire(FireMode inMode) override;
	void BeginReload() override;
	void BulletLoaded() override {}
	void StopReload() override;
	// Debug aid: draws a line from each muzzle to the target.
	void DebugRender(const Position& inTarget) const;

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleDisabled() override;

protected:
	int GetStartingPoolSize() const override { return 10; }
	void SetUpSounds() override;

private:
	void MakeLoop();
	engine::Task FireWhileHeld(int inTaskID);
	void TryFire();
	void Fire();
	void StartFireSound();
	void StopFireSound();

	float m_FireRateOverride = -1.0f; // seconds; 0 or less: follows the sound loop

	engine::Ref<engine::AudioSource> m_AudioSourceLoop;
	float m_BaseFireRate = 0.1f;
	float m_LoopSeconds = 0.1f; // as long as the time between two shots
	int m_TaskID = 0;
	TimeManipulation::TimedObjectNotCompensate m_NextAlloweFireTime;
	float m_LastClipTime = 0.0f;
	double m_NextFireTimeStamp = 0.0; // game time
};
