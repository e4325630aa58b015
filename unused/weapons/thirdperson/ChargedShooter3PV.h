/*
 * Declares a shooter that owns no target or ammunition and forwards such calls to the weapon
 * returned by Shooter(). It adds its own behaviour to BeginFire and StopFire, where the charge is
 * started and cancelled. The template at the end supplies Shooter() for a given type of weapon.
 */
#pragma once

#include "game/weapons/thirdperson/OneShotShooter3PV.h"
#include "game/weapons/thirdperson/QuickShotShooter3PV.h"

class MuzzleFlashWithPreWarm;

// Spins a weapon up before it fires, like a minigun. A decorator: the weapon itself is another component on the same
// object.
class ChargedShooterBase3PV : public ShooterComponent3PV
{
public:
	void BeginFire(engine::SceneObject& inTarget, FireMode inMode) override;
	void BeginFire(const Position& inTarget, FireMode inMode) override;
	void StopFire(FireMode inMode) override;
	// Points into the weapon, so this class and the weapon share one target.
	Position* Target() override { return Shooter().Target(); }
	void SetTarget(const std::optional<Position>& inTarget) override { Shooter().SetTarget(inTarget); }
	bool CanShoot() const override { return Shooter().CanShoot(); }
	bool CanReload() const override { return Shooter().CanReload(); }
	bool IsReloading() const override { return Shooter().IsReloading(); }
	void BeginReload() override { Shooter().BeginReload(); }
	void BulletLoaded() override { Shooter().BulletLoaded(); }
	void StopReload() override { Shooter().StopReload(); }
	void SetupShooter(BasicBrain& inBrain, engine::CharacterController* inBody) override
	{
		Shooter().SetupShooter(inBrain, inBody);
	}

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;

protected:
	// Used as early as HandleCreated, so an override has to work from then on.
	virtual ShooterBase3PV& Shooter() const = 0;

private:
	engine::AudioSource& MakeSource(const std::shared_ptr<engine::AudioClip>& inClip);
	engine::Task Charge(FireMode inMode, int inTaskID);
	engine::Task Discharge(int inTaskID);
	// The new number ends the wait of an earlier Discharge.
	void HandleShootingStopped() { StartTask(Discharge(++m_DischargeTaskID)); }
	void StopPreWarm();

	std::shared_ptr<engine::AudioClip> m_ChargeSound;
	std::shared_ptr<engine::AudioClip> m_DischargeSound;
	// If true, the muzzle effect lasts until the trigger is released; if false, it ends just
	// before the first shot.
	bool m_KeepPrewarmAfterBeginFire = false;

	engine::Ref<engine::AudioSource> m_AudioSourceCharge;
	engine::Ref<engine::AudioSource> m_AudioSourceDischarge;
	engine::Ref<MuzzleFlashWithPreWarm> m_MuzzleFlash;
	// Raised by both BeginFire and StopFire, so a running Charge notices either.
	int m_ChargingTaskID = 0;
	int m_DischargeTaskID = 0;
};

template <class T>
class ChargedShooter3PV final : public ChargedShooterBase3PV
{
protected:
	ShooterBase3PV& Shooter() const override
	{
		// Looked up at first use and then kept, so it doesn't matter which method asks first. The
		// object must hold a T, because the result is dereferenced.
		if (!m_ShooterBase)
		{
			m_ShooterBase = GetComponent<T>();
		}
		return *m_ShooterBase;
	}

private:
	// Mutable because the const Shooter() fills it in.
	mutable engine::Ref<T> m_ShooterBase;
};

using OneShotShooterCharged3PV = ChargedShooter3PV<OneShotShooter3PV>;
using QuickShotShooterCharged3PV = ChargedShooter3PV<QuickShotShooter3PV>;
