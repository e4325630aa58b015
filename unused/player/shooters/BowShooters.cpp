/*
 * Plays the sound of a drawn bow, zooms the camera while the bow is held, and lets a weapon charge
 * before another shooter on its object fires. ChargedShooterBase passes BeginFire on to that
 * shooter once the charging sound has nearly run out; a release before then leads to the discharge
 * instead. Delayed work is cancelled by task ids: a task keeps the id it was started with and
 * gives up when the member has moved on.
 */
#include "unused/player/shooters/BowShooters.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/fx/audio/AudioUtilities.h"
#include "game/player/camera/CameraAnimator.h"
#include "unused/fx/weapons/MuzzleFlashWithPreWarm.h"
#include "unused/player/viewmodel/BowAnimator.h"

using Progress = ReactionDefs::AnimatorStateProgress;
using TimeManipulation::TimedObjectNotCompensate;

namespace
{

// Zooms in some time after a bow is drawn, and zooms out immediately.
class BowAutomaticAim final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType)
	{
		outType.Field("m_AimAfter", &BowAutomaticAim::m_AimAfter);
		outType.Field("m_WeaponAnimator", &BowAutomaticAim::m_WeaponAnimator);
	}

	void HandleCreated() override;
	void HandleEnabled() override { Listen(m_WeaponAnimator->OnAimStateChanged, &BowAutomaticAim::HandleAimState); }

private:
	void HandleAimState(Progress inProgress);
	engine::Task AimLater(int inId);

	float m_AimAfter = 1.0f; // seconds
	engine::Ref<BowAnimator> m_WeaponAnimator;
	engine::Ref<CameraAnimator> m_CameraAnimator;
	int m_TaskID = 0;
};

const engine::Registration<BowShooter> BOW_SHOOTER_REGISTRATION("BowShooter");
const engine::Registration<QuickShotShooterCharged> CHARGED_SHOOTER_REGISTRATION("QuickShotShooterCharged");
const engine::Registration<BowAutomaticAim> BOW_AIM_REGISTRATION("BowAutomaticAim");

constexpr float CLIP_SHARE = 0.9f; // the end of the sound may be silent

} // namespace

// --- The bow ---

void BowShooter::Describe(engine::TypeDescription& outType)
{
	OneShotShooter::Describe(outType);
	outType.Field("m_BowInSound", &BowShooter::m_BowInSound);
}

void BowShooter::HandleCreated()
{
	OneShotShooter::HandleCreated();
	m_BowAnimator = GetComponent<BowAnimator>();
}

void BowShooter::HandleEnabled()
{
	OneShotShooter::HandleEnabled();
	// A weapon without a BowAnimator still shoots, just without this sound.
	if (m_BowAnimator)
	{
		Listen(m_BowAnimator->OnBeginBowInStateChanged, &BowShooter::HandleBowIn);
	}
}

void BowShooter::HandleBowIn(Progress inProgress)
{
	if (inProgress == Progress::Began && m_MainAudioSource)
	{
		m_MainAudioSource->PlayOneShot(m_BowInSound);
	}
}

void BowAutomaticAim::HandleCreated()
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	const engine::SceneObject* human = player != nullptr ? player->HumanTransform() : nullptr;
	m_CameraAnimator = human != nullptr ? human->GetComponentInChildren<CameraAnimator>(true) : nullptr;
}

void BowAutomaticAim::HandleAimState(Progress inProgress)
{
	// Raised on every change, so that a bow released during the wait isn't followed by a zoom from
	// the earlier AimLater.
	++m_TaskID;
	if (inProgress != Progress::Ended)
	{
		StartTask(AimLater(m_TaskID));
	}
	else if (m_CameraAnimator)
	{
		m_CameraAnimator->SetWantAim(false);
	}
}

engine::Task BowAutomaticAim::AimLater(int inId)
{
	co_await engine::Seconds(m_AimAfter);
	if (inId == m_TaskID && m_CameraAnimator)
	{
		m_CameraAnimator->SetWantAim(true);
	}
}

// --- Charging ---

void ChargedShooterBase::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_WeaponHandlingDecreaseWhileCharging", &ChargedShooterBase::m_WeaponHandlingDecreaseWhileCharging);
	outType.Field("m_ChargeSound", &ChargedShooterBase::m_ChargeSound);
	outType.Field("m_DischargeSound", &ChargedShooterBase::m_DischargeSound);
	outType.Field("m_KeepPrewarmAfterBeginFire", &ChargedShooterBase::m_KeepPrewarmAfterBeginFire);
}

void ChargedShooterBase::HandleCreated()
{
	ShooterComponent::HandleCreated();
	m_MuzzleFlash = GetComponentInChildren<MuzzleFlashWithPreWarm>(true);
	const engine::SceneObject* human = PlayerGameData() != nullptr ? PlayerGameData()->HumanTransform() : nullptr;
	m_CameraAnimator = human != nullptr ? human->GetComponentInChildren<CameraAnimator>(true) : nullptr;
	m_ShooterBase = FindShooter();
	// Both sources are copies of the main one of the firing shooter, which therefore has to exist,
	// with its audio source, when this component is created.
	const auto makeSource = [this](const std::shared_ptr<engine::AudioClip>& inClip) -> engine::AudioSource& {
		engine::AudioSource& source = AudioUtilities::CloneAudioSource(*m_ShooterBase->MainAudioSource());
		source.SetPlaysOnWake(false);
		source.SetClip(inClip);
		return source;
	};
	m_AudioSourceCharge = makeSource(m_ChargeSound);
	m_AudioSourceDischarge = makeSource(m_DischargeSound);
}

void ChargedShooterBase::HandleEnabled()
{
	Listen(m_ShooterBase->OnShootingStopped, &ChargedShooterBase::HandleShootingStopped);
}

void ChargedShooterBase::BeginFire(FireMode inMode)
{
	PlayerGameData()->SetIsShooting(true);
	// The new id ends a charge that is still running, so that just the latest can reach the
	// shooter.
	StartTask(Charge(inMode, ++m_ChargingTaskID));
}

engine::Task ChargedShooterBase::Charge(FireMode inMode, int inId)
{
	// Without a charging sound there is nothing to wait for, and the weapon fires at once.
	if (m_ChargeSound != nullptr)
	{
		m_AudioSourceCharge->Play();
		if (m_MuzzleFlash)
		{
			m_MuzzleFlash->StartPreWarm();
		}
		// A higher pitch shortens the sound and so the charge: 2 seconds at pitch 1.5 give 2 * 0.9
		// / 1.5 = 1.2 seconds.
		const TimedObjectNotCompensate charge(m_ChargeSound->Length() * CLIP_SHARE / m_AudioSourceCharge->Pitch());
		while (charge > engine::Time::Now() && inId == m_ChargingTaskID)
		{
			m_ShooterBase->MainAudioSource()->SetVolume(charge.Normalized01());
			if (m_CameraAnimator)
			{
				// Falls from 1 as the charge grows: with the default decrease of 0.3, it is 0.85
				// halfway and close to 0.7 at the end.
				m_CameraAnimator->SetShootHandling(1.0f -
				                                   charge.Normalized01() * m_WeaponHandlingDecreaseWhileCharging);
			}
			co_await engine::NextFrame();
		}
	}
	if (inId != m_ChargingTaskID)
	{
		HandleShootingStopped(); // released too early
		co_return;
	}
	// The muzzle effect ends either here, with the first shot, or in StopFire, depending on
	// m_KeepPrewarmAfterBeginFire.
	if (m_MuzzleFlash && !m_KeepPrewarmAfterBeginFire)
	{
		m_MuzzleFlash->StopPreWarm();
	}
	m_ShooterBase->BeginFire(inMode);
}

void ChargedShooterBase::StopFire(FireMode inMode)
{
	// Makes a charge that is still waiting give up, so that the shooter doesn't begin to fire
	// after the release.
	++m_ChargingTaskID;
	m_ShooterBase->StopFire(inMode);
	if (m_MuzzleFlash && m_KeepPrewarmAfterBeginFire)
	{
		m_MuzzleFlash->StopPreWarm();
	}
	PlayerGameData()->SetIsShooting(false);
}

void ChargedShooterBase::HandleShootingStopped()
{
	// Runs both when the shooter reports its end and when a charge is cut short; the new id leaves
	// just the latest fade running.
	StartTask(Discharge(++m_DischargeTaskID));
}

engine::Task ChargedShooterBase::Discharge(int inId)
{
	const float volume = m_AudioSourceCharge->Volume();
	m_AudioSourceDischarge->Play();
	m_AudioSourceCharge->Stop();
	if (m_MuzzleFlash)
	{
		m_MuzzleFlash->StopPreWarm();
	}
	// Fades from the volume of the charging source to silence: from 0.8, a quarter of the way
	// gives 0.6. With no discharge sound the time is zero and there is nothing to fade.
	const TimedObjectNotCompensate fade(m_DischargeSound != nullptr ? m_DischargeSound->Length() * CLIP_SHARE : 0.0f);
	while (fade > engine::Time::Now() && inId == m_DischargeTaskID)
	{
		m_AudioSourceDischarge->SetVolume((1.0f - fade.Normalized01()) * volume);
		co_await engine::NextFrame();
	}
}

// --- Forwarded to the other shooter ---

void ChargedShooterBase::BeginFireDry()
{
	m_ShooterBase->BeginFireDry();
}
bool ChargedShooterBase::IsHoldingFire() const
{
	return m_ShooterBase->IsHoldingFire();
}
void ChargedShooterBase::SetIsHoldingFire(bool inValue)
{
	m_ShooterBase->SetIsHoldingFire(inValue);
}
bool ChargedShooterBase::HasStamina() const
{
	return m_ShooterBase->HasStamina();
}
bool ChargedShooterBase::HasPower() const
{
	return m_ShooterBase->HasPower();
}
