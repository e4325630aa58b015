/*
 * Puts a charging phase in front of another weapon's fire. BeginFire stores the target and starts
 * Charge, which plays the charging sound and the muzzle effect, and passes the call on to the
 * weapon when the time is up. Letting go early makes Charge turn to Discharge; once the weapon is
 * firing, its OnShootingStopped event does that instead. Two counters tell the charging and
 * discharging tasks when they are out of date.
 */
#include "unused/weapons/thirdperson/ChargedShooter3PV.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "game/fx/audio/AudioUtilities.h"
#include "unused/fx/weapons/MuzzleFlashWithPreWarm.h"

namespace
{

const engine::Registration<OneShotShooterCharged3PV> CHARGED_ONE_SHOT("OneShotShooterCharged3PV");
const engine::Registration<QuickShotShooterCharged3PV> CHARGED_QUICK_SHOT("QuickShotShooterCharged3PV");

// The end of both sounds overlaps with the next sound.
constexpr float SHARE_OF_CLIP = 0.9f;

} // namespace

void ChargedShooterBase3PV::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ChargeSound", &ChargedShooterBase3PV::m_ChargeSound);
	outType.Field("m_DischargeSound", &ChargedShooterBase3PV::m_DischargeSound);
	outType.Field("m_KeepPrewarmAfterBeginFire", &ChargedShooterBase3PV::m_KeepPrewarmAfterBeginFire);
}

void ChargedShooterBase3PV::HandleCreated()
{
	m_MuzzleFlash = GetComponentInChildren<MuzzleFlashWithPreWarm>(true);
	m_AudioSourceCharge = MakeSource(m_ChargeSound);
	m_AudioSourceDischarge = MakeSource(m_DischargeSound);
}

// Copies the weapon's main audio source, which therefore has to exist when HandleCreated runs. A
// separate source lets the charging sounds overlap with each other and with the shots.
engine::AudioSource& ChargedShooterBase3PV::MakeSource(const std::shared_ptr<engine::AudioClip>& inClip)
{
	engine::AudioSource& source = AudioUtilities::CloneAudioSource(*Shooter().MainAudioSource(), &Holder());
	source.SetPlaysOnWake(false);
	source.SetClip(inClip);
	return source;
}

void ChargedShooterBase3PV::HandleEnabled()
{
	Listen(Shooter().OnShootingStopped, &ChargedShooterBase3PV::HandleShootingStopped);
}

void ChargedShooterBase3PV::BeginFire(engine::SceneObject& inTarget, FireMode inMode)
{
	BeginFire(Position(inTarget), inMode);
}

void ChargedShooterBase3PV::BeginFire(const Position& inTarget, FireMode inMode)
{
	SetIsFiring(true);
	// The target is kept in the weapon itself, and Charge reads it from there when the charging
	// ends.
	SetTarget(inTarget);
	StartTask(Charge(inMode, ++m_ChargingTaskID));
}

void ChargedShooterBase3PV::StopFire(FireMode inMode)
{
	SetIsFiring(false);
	// Cancels a charge in progress. If the weapon is already firing, Charge has ended and this has
	// no effect on it.
	++m_ChargingTaskID;
	Shooter().StopFire(inMode);
	// Otherwise Charge has already stopped the effect, before the first shot or through Discharge.
	if (m_KeepPrewarmAfterBeginFire)
	{
		StopPreWarm();
	}
}

void ChargedShooterBase3PV::StopPreWarm()
{
	if (m_MuzzleFlash)
	{
		m_MuzzleFlash->StopPreWarm();
	}
}

engine::Task ChargedShooterBase3PV::Charge(FireMode inMode, int inTaskID)
{
	m_AudioSourceCharge->SetVolume(1.0f);
	m_AudioSourceCharge->Play();
	if (m_MuzzleFlash)
	{
		m_MuzzleFlash->StartPreWarm();
	}
	const float length = m_ChargeSound != nullptr ? m_ChargeSound->Length() : 0.0f;
	// A sound of 2 seconds gives a charge of 1.8 seconds. Without a sound the length is 0 and the
	// weapon fires without waiting.
	const TimeManipulation::TimedObjectNotCompensate charge(SHARE_OF_CLIP * length);
	while (charge > engine::Time::Now() && inTaskID == m_ChargingTaskID)
	{
		co_await engine::NextFrame();
	}
	// Checked again after the loop, because it also ends when the trigger is released or pressed
	// anew.
	if (inTaskID != m_ChargingTaskID)
	{
		StartTask(Discharge(++m_DischargeTaskID));
		co_return;
	}
	if (!m_KeepPrewarmAfterBeginFire)
	{
		StopPreWarm();
	}
	// A copy, because the weapon may change its target in the call.
	const Position target = *Target();
	Shooter().BeginFire(target, inMode);
}

engine::Task ChargedShooterBase3PV::Discharge(int inTaskID)
{
	// Takes over the volume of the charging sound and starts before that one stops, so that there
	// is no gap between them.
	m_AudioSourceDischarge->SetVolume(m_AudioSourceCharge->Volume());
	m_AudioSourceDischarge->Play();
	m_AudioSourceCharge->Stop();
	StopPreWarm();
	const float length = m_DischargeSound != nullptr ? m_DischargeSound->Length() : 1.0f;
	const TimeManipulation::TimedObjectNotCompensate discharge(SHARE_OF_CLIP * length);
	while (discharge > engine::Time::Now() && inTaskID == m_DischargeTaskID)
	{
		co_await engine::NextFrame();
	}
}
