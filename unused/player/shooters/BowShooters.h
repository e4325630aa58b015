/*
 * Declares shooters that add a stage to the shot. BowShooter fires like its base and just listens
 * to its animator. A charged shooter doesn't fire itself: it implements the shooter interface
 * around a second component, found once at creation, and hands over to it when the charge is
 * complete.
 */
#pragma once

#include "game/defs/characters/ReactionDefs.h"
#include "game/player/shooters/FirearmShooters.h"

class BowAnimator;
class MuzzleFlashWithPreWarm;

// Bow: plays a sound when it is drawn.
class BowShooter final : public OneShotShooter
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;

private:
	void HandleBowIn(ReactionDefs::AnimatorStateProgress inProgress);

	std::shared_ptr<engine::AudioClip> m_BowInSound;
	engine::Ref<BowAnimator> m_BowAnimator;
};

// Base of weapons that charge before they fire. Another shooter on the same object does the firing.
class ChargedShooterBase : public ShooterComponent
{
public:
	void BeginFire(FireMode inMode) override;
	void BeginFireDry() override;
	void StopFire(FireMode inMode) override;
	bool IsHoldingFire() const override;
	void SetIsHoldingFire(bool inValue) override;
	bool HasStamina() const override;
	bool HasPower() const override;

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;

protected:
	// Has to return a component: the result is used without a check from creation on.
	virtual ShooterBase* FindShooter() const = 0;

private:
	engine::Task Charge(FireMode inMode, int inId);
	engine::Task Discharge(int inId);
	void HandleShootingStopped();

	// Share of the camera's shoot handling that is lost at full charge.
	float m_WeaponHandlingDecreaseWhileCharging = 0.3f;
	std::shared_ptr<engine::AudioClip> m_ChargeSound;
	std::shared_ptr<engine::AudioClip> m_DischargeSound;
	bool m_KeepPrewarmAfterBeginFire = false;

	engine::Ref<ShooterBase> m_ShooterBase;
	engine::Ref<engine::AudioSource> m_AudioSourceCharge;
	engine::Ref<engine::AudioSource> m_AudioSourceDischarge;
	engine::Ref<MuzzleFlashWithPreWarm> m_MuzzleFlash;
	engine::Ref<CameraAnimator> m_CameraAnimator;
	// Raised by each press and each release; a Charge with an older id ends without firing.
	int m_ChargingTaskID = 0;
	int m_DischargeTaskID = 0;
};

// Takes T from the same object, so a weapon needs both components on it.
template <class T>
class ChargedShooter : public ChargedShooterBase
{
protected:
	ShooterBase* FindShooter() const override { return GetComponent<T>(); }
};

// An automatic gun that charges before each burst.
class QuickShotShooterCharged final : public ChargedShooter<QuickShotShooter>
{
public:
	static void Describe(engine::TypeDescription& outType) { ChargedShooterBase::Describe(outType); }
};
