#include "game/player/shooters/FirearmShooters.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/physics/CharacterController.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/perception/HearEngine.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/fx/audio/AudioUtilities.h"
#include "game/fx/weapons/MuzzleFlash.h"
#include "game/fx/weapons/SimpleObjectEmitter.h"
#include "game/player/camera/AimPointUpdater.h"
#include "game/player/viewmodel/WeaponAnimators.h"
#include "game/weapons/bullets/BulletWithEffect.h"

#include <algorithm>
#include <cmath>

namespace
{

const engine::Registration<QuickShotShooter> QUICK_SHOT_SHOOTER_REGISTRATION("QuickShotShooter");
const engine::Registration<OneShotShooter> ONE_SHOT_SHOOTER_REGISTRATION("OneShotShooter");
const engine::Registration<NoShotShooter> NO_SHOT_SHOOTER_REGISTRATION("NoShotShooter");

// Closer targets are shot from the camera, because the muzzle would aim past them.
constexpr float CAMERA_DISTANCE = 2.0f;
constexpr float PREDICTION_FACTOR = 1.2f;
constexpr float MIN_ROUND = 0.05f; // seconds
constexpr float ONE_SHOT_LOCK = 0.9f;
constexpr double ONE_SHOT_SECONDS = 0.1;
constexpr int MULTI_HIT_REFLECTIONS = 2;
// The maximum of the replicated property WeaponShootHandling.
constexpr float FASTEST_HANDLING = 10.0f;

} // namespace

// --- All firearms ---

void FirearmShooter::Describe(engine::TypeDescription& outType)
{
	ShooterBase::Describe(outType);
	outType.Field("m_BulletSpeed", &FirearmShooter::m_BulletSpeed);
}

void FirearmShooter::HandleCreated()
{
	ShooterBaseTemplate::HandleCreated();
	if (m_MainAudioSource)
	{
		m_MainAudioSource->SetVolume(1.0f);
	}
}

void FirearmShooter::HandleEnabled()
{
	ShooterBase::HandleEnabled();
	if (m_WeaponAnimator)
	{
		m_WeaponAnimator->SetWeaponHandling(1.0f);
	}
}

void FirearmShooter::BeginFireDry()
{
	if (m_DryShotSound != nullptr && engine::Time::Now() >= m_NextDrySoundTimeStamp)
	{
		m_NextDrySoundTimeStamp = engine::Time::Now() + m_DryShotSound->Length();
		PlayDryShotSound();
	}
}

float FirearmShooter::SecondsPerRound() const
{
	const float rounds = m_WeaponItem != nullptr ? m_WeaponItem->RoundsPerMinute : 0.0f;
	return rounds > 0.0f ? std::max(60.0f / rounds, MIN_ROUND) : 1.0f;
}

void FirearmShooter::CreateBullets(bool inUseAutoAim, int inCount)
{
	AimPointUpdater* aim = PlayerGameData()->AimPointUpdater();
	if (aim == nullptr || !m_MuzzleFlash || aim->Distance() <= CAMERA_DISTANCE || PlayerGameData()->IsAiming())
	{
		CreateBulletsFromPlayerCamera(inUseAutoAim, inCount);
		return;
	}
	const engine::Vector3 muzzle = aim->ConvertWeaponPositionToScenePosition(m_MuzzleFlash->Holder().Position());
	const engine::Vector3 target =
	    aim->HitPosition() + (WantUseMovePrediction() ? PredictedMovement() : engine::Vector3::Zero());
	CreateBulletsFromPositionAndDirection(muzzle, (target - muzzle).Normalized(), inUseAutoAim, inCount);
}

engine::Vector3 FirearmShooter::PredictedMovement() const
{
	const AimPointUpdater& aim = *PlayerGameData()->AimPointUpdater();
	const BasicBrain* enemy = aim.EnemyInCrosshair();
	const engine::SceneObject* root = enemy != nullptr ? enemy->Memory().RootTransform.Get() : nullptr;
	const auto* body = root != nullptr ? root->GetComponent<engine::CharacterController>() : nullptr;
	return body != nullptr ? body->Velocity() * (aim.Distance() / m_Projectile.Speed * PREDICTION_FACTOR)
	                       : engine::Vector3::Zero();
}

void FirearmShooter::FlashMuzzle()
{
	if (m_MuzzleFlash)
	{
		m_MuzzleFlash->Flash();
	}
}

void FirearmShooter::EmitShell()
{
	if (m_ShellEmitter)
	{
		m_ShellEmitter->Emit();
	}
}

void FirearmShooter::ReportShot() const
{
	if (HearEngine* ears = HearEngine::Instance())
	{
		ears->CreateSoundEvent(OwnerHumanBrain(), HearEngine::EventType::Shot);
	}
}

// --- Automatic guns ---

void QuickShotShooter::Describe(engine::TypeDescription& outType)
{
	FirearmShooter::Describe(outType);
	outType.Field("m_FireRateOverride", &QuickShotShooter::m_FireRateOverride);
}

void QuickShotShooter::HandleCreated()
{
	FirearmShooter::HandleCreated();
	m_BaseFireRate = SecondsPerRound();
	if (!m_MainAudioSource)
	{
		return;
	}
	m_AudioSourceLoop = AudioUtilities::CloneAudioSource(*m_MainAudioSource);
	m_AudioSourceLoop->SetPlaysOnWake(false);
	m_AudioSourceLoop->SetVolume(1.0f);
	if (m_ShootSound != nullptr && m_ShootSound->Length() > 0.0f)
	{
		m_BaseFireRate = std::min(m_BaseFireRate, m_ShootSound->Length());
		m_ShootSoundLoop = AudioUtilities::PrepareLooping(*m_AudioSourceLoop, *m_ShootSound, m_BaseFireRate, 1.0f);
	}
}

void QuickShotShooter::BeginFire(FireMode inMode)
{
	m_LastFireTimestamp = engine::Time::Now();
	ShooterBase::BeginFire(inMode);
	StartTask(Fire(++m_TaskID));
}

void QuickShotShooter::StopFire(FireMode inMode)
{
	++m_TaskID;
	if (m_IsFiring)
	{
		PlayShellDropSound();
	}
	ShooterBase::StopFire(inMode);
}

engine::Task QuickShotShooter::Fire(int inId)
{
	const auto hasRounds = [this] { return m_WeaponItem != nullptr && m_WeaponItem->AmmoCount() > 0; };
	if (!hasRounds())
	{
		co_return;
	}
	while (m_NextAlloweFireTime > engine::Time::Now())
	{
		co_await engine::NextFrame();
	}
	if (inId != m_TaskID)
	{
		co_return;
	}
	m_LastFireTimestamp = engine::Time::Now();
	StartFireSound();
	m_FirstBullet = true;
	ReportShot();
	while (inId == m_TaskID && hasRounds())
	{
		TryFire();
		co_await engine::NextFrame();
	}
	if (hasRounds())
	{
		TryFire(); // a shot that has come due is still fired
	}
	FireOnShootingStoppedEvent();
	StopFireSound();
	const float played = m_AudioSourceLoop ? m_AudioSourceLoop->PlaybackTime() : 0.0f;
	m_NextAlloweFireTime.RestartTime(std::max(MIN_ROUND, m_BaseFireRate - played));
	StartTask(PlayDryClick());
}

void QuickShotShooter::TryFire()
{
	const double now = engine::Time::Now();
	if (m_FireRateOverride > 0.0f)
	{
		if (now >= m_NextFireTimeStamp)
		{
			m_NextFireTimeStamp = now + m_FireRateOverride;
			FireOnce();
		}
		return;
	}
	const double pass = m_ShootSoundLoop != nullptr ? m_ShootSoundLoop->Length() : m_BaseFireRate;
	double due = std::exchange(m_FirstBullet, false) ? 1.0 : (now - m_LastFireTimestamp) / pass;
	if (due < 1.0)
	{
		return;
	}
	for (; due >= 1.0 && m_WeaponItem->AmmoCount() > 0; due -= 1.0)
	{
		FireOnce();
	}
	// The rest of the interval counts towards the next shot.
	m_LastFireTimestamp -= pass * std::min(due, 1.0);
}

void QuickShotShooter::FireOnce()
{
	ApplyForcesToCameraAndWeapon();
	CreateBullets(true, 1);
	if (m_ShellEmitter)
	{
		StartTask(EmitShellLater());
	}
	FlashMuzzle();
	m_NextAlloweFireTime.RestartTime(m_BaseFireRate);
	m_LastFireTimestamp = engine::Time::Now();
}

engine::Task QuickShotShooter::EmitShellLater()
{
	co_await engine::NextFrame();
	co_await engine::NextFrame();
	EmitShell();
}

void QuickShotShooter::StartFireSound()
{
	if (!m_AudioSourceLoop)
	{
		return;
	}
	m_MainAudioSource->Stop();
	m_MainAudioSource->SetClip(m_ShootSound);
	m_AudioSourceLoop->SetVolume(1.0f);
	m_AudioSourceLoop->SetLooping(true);
	m_AudioSourceLoop->Play();
}

// The loop plays to its end, and the rest of the shot's sound follows without a gap.
void QuickShotShooter::StopFireSound()
{
	if (!m_AudioSourceLoop)
	{
		return;
	}
	const float left = m_BaseFireRate - m_AudioSourceLoop->PlaybackTime();
	m_AudioSourceLoop->SetLooping(false);
	m_MainAudioSource->SetPlaybackTime(m_BaseFireRate);
	m_MainAudioSource->PlayScheduled(engine::AudioSource::ClockNow() + left);
}

engine::Task QuickShotShooter::PlayDryClick()
{
	while (m_NextAlloweFireTime > engine::Time::Now())
	{
		co_await engine::NextFrame();
	}
	// With rounds left, the player has pressed the button again, and the next burst begins.
	if (IsHoldingFire() && m_WeaponItem->AmmoCount() == 0)
	{
		PlayDryShotSound();
	}
}

// --- Semi-automatic guns ---

void OneShotShooter::Describe(engine::TypeDescription& outType)
{
	FirearmShooter::Describe(outType);
	outType.Field("m_HasMultiHit", &OneShotShooter::m_HasMultiHit);
	outType.Field("m_BaseShotDuration", &OneShotShooter::m_BaseShotDuration);
}

void OneShotShooter::HandleEnabled()
{
	FirearmShooter::HandleEnabled();
	if (m_WeaponItem == nullptr)
	{
		return;
	}
	m_OneShotDuration = SecondsPerRound();
	float handling = m_BaseShotDuration / m_OneShotDuration;
	if (handling > FASTEST_HANDLING)
	{
		engine::Log::Error("--- WeaponHandling: " + std::to_string(handling) +
		                   " is larger than net_max_compression_for_weapon_handling: " +
		                   std::to_string(static_cast<int>(FASTEST_HANDLING)));
		handling = FASTEST_HANDLING;
	}
	if (m_WeaponAnimator)
	{
		m_WeaponAnimator->SetWeaponHandling(handling);
	}
}

void OneShotShooter::BeginFire(FireMode inMode)
{
	// The animation sets the fire rate. It lags by a frame, whose length it has predicted, so a shot may come early by
	// the longest of the recent frames.
	const float leeway = std::max({engine::Time::Delta(), m_LastFrameTimes[0], m_LastFrameTimes[1]});
	if (m_NextAlloweFireTime > engine::Time::Now() + leeway)
	{
		return;
	}
	m_NextAlloweFireTime.RestartTime(ONE_SHOT_LOCK * m_OneShotDuration - leeway);
	ShooterBase::BeginFire(inMode);
	ApplyForcesToCameraAndWeapon();
	CreateBullets(true, m_WeaponItem != nullptr ? m_WeaponItem->Pellets : 1);
	EmitShell();
	FlashMuzzle();
	if (m_MainAudioSource)
	{
		m_MainAudioSource->SetClip(m_ShootSound);
		m_MainAudioSource->Play();
	}
	ReportShot();
	PlayShellDropSound();
	StartTask(EndShooting());
}

void OneShotShooter::HandleLateUpdate()
{
	m_LastFrameTimes = {engine::Time::Delta(), m_LastFrameTimes[0]};
}

engine::Task OneShotShooter::EndShooting()
{
	co_await engine::Seconds(ONE_SHOT_SECONDS);
	PlayerGameData()->SetIsShooting(false);
}

Bullet* OneShotShooter::CreateBullet(const engine::Vector3& inPosition, const engine::Quaternion& inRotation,
                                     float inImprecision)
{
	Bullet* bullet = ShooterBase::CreateBullet(inPosition, inRotation, inImprecision);
	auto* bouncing = m_HasMultiHit ? dynamic_cast<BulletWithEffect*>(bullet) : nullptr;
	if (bouncing != nullptr)
	{
		bouncing->SetAdditionalReflections(MULTI_HIT_REFLECTIONS);
	}
	return bullet;
}
