#pragma once

#include "game/core/scene/TimedObject.h"
#include "game/weapons/thirdperson/ShooterBase3PV.h"

// A gun that fires single shots, with one bullet or several pellets each.
class OneShotShooter3PV : public ShooterBase3PV
{
public:
	using ShooterBase3PV::BeginFire;
	void BeginFire(const Position& inTarget, FireMode inMode) override;
	void StopFire(FireMode inMode) override;
	void BeginReload() override;
	void BulletLoaded() override;
	void StopReload() override;

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

	// --- Not called yet ---
	void SetOnShotFired(engine::Callback<void()> inCallback) { m_OnShotFired = std::move(inCallback); }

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
