#include "game/weapons/thirdperson/QuickShotShooter3PV.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "game/core/scene/DebugLine.h"
#include "game/fx/audio/AudioUtilities.h"
#include "game/match/bots/Position.h"
#include "game/weapons/thirdperson/WeaponAudioPitchManager.h"

#include <algorithm>
#include <limits>

namespace
{

const engine::Registration<QuickShotShooter3PV> QUICK_SHOT_REGISTRATION("QuickShotShooter3PV");

constexpr float SLOWEST_RATE = 0.1f;
constexpr float MIN_PAUSE = 0.05f;

} // namespace

void QuickShotShooter3PV::Describe(engine::TypeDescription& outType)
{
	ShooterBase3PV::Describe(outType);
	outType.Field("m_FireRateOverride", &QuickShotShooter3PV::m_FireRateOverride);
}

void QuickShotShooter3PV::SetDamageMax(float inDamage)
{
	m_DamageMax = inDamage;
	m_ComputeDamage = false;
}

void QuickShotShooter3PV::SetDamageMin(float inDamage)
{
	m_DamageMin = inDamage;
	m_ComputeDamage = false;
}

// --- Lifetime ---

void QuickShotShooter3PV::HandleCreated()
{
	ShooterBase3PV::HandleCreated();
	MakeLoop();
}

// Also called by `SetUpSounds`, which comes before `HandleCreated` if the weapon is still inactive.
void QuickShotShooter3PV::MakeLoop()
{
	if (m_AudioSourceLoop)
	{
		return;
	}
	m_AudioSourceLoop = AudioUtilities::CloneAudioSource(*m_MainAudioSource);
	m_AudioSourceLoop->SetPlaysOnWake(false);
	const float length = m_ShootSound != nullptr ? m_ShootSound->Length() : SLOWEST_RATE;
	m_BaseFireRate = std::min(SLOWEST_RATE, length);
	if (m_UsesCatalogue)
	{
		m_FireRateOverride = CatalogueInterval();
	}
	m_LoopSeconds = m_FireRateOverride > 0.0f ? std::min(m_FireRateOverride, length) : m_BaseFireRate;
}

void QuickShotShooter3PV::HandleDisabled()
{
	if (WeaponAudioPitchManager* manager = WeaponAudioPitchManager::Instance())
	{
		manager->ReturnPitch(m_WeaponID, m_AudioSourceLoop.Get());
	}
	ShooterBase3PV::HandleDisabled();
}

void QuickShotShooter3PV::SetUpSounds()
{
	ShooterBase3PV::SetUpSounds();
	MakeLoop();
	if (m_ShootSound != nullptr)
	{
		AudioUtilities::PrepareLooping(*m_AudioSourceLoop, *m_ShootSound, m_LoopSeconds, GetPitch());
	}
	m_AudioSourceLoop->SetVolume(GetVolume());
}

// --- Firing ---

void QuickShotShooter3PV::BeginFire(const Position& inTarget, FireMode inMode)
{
	// An exploded sentry gun exists for another second. On the server, its controller still aims at enemies; on a
	// client, the news that it was firing can arrive with the explosion.
	if (!IsEnabled())
	{
		return;
	}
	ShooterBase3PV::BeginFire(inTarget, inMode);
	TakeTarget(inTarget);
	SetIsFiring(true);
	if (Holder().IsActive())
	{
		StartTask(FireWhileHeld(++m_TaskID));
	}
}

void QuickShotShooter3PV::StopFire(FireMode inMode)
{
	ShooterBase3PV::StopFire(inMode);
	++m_TaskID;
	SetIsFiring(false);
	// The task ends a frame later. By then, the loop may have begun again, and a single shot would be heard as two.
	StopFireSound();
}

engine::Task QuickShotShooter3PV::FireWhileHeld(int inTaskID)
{
	while (m_NextAlloweFireTime > engine::Time::Now())
	{
		co_await engine::NextFrame();
	}
	if (inTaskID != m_TaskID)
	{
		co_return;
	}
	StartFireSound();
	ReportShot();
	while (inTaskID == m_TaskID)
	{
		TryFire();
		co_await engine::NextFrame();
	}
	// A shot that is due already is still fired.
	TryFire();
	OnShootingStopped();
	const float pause = m_BaseFireRate - m_AudioSourceLoop->PlaybackTime();
	m_NextAlloweFireTime.RestartTime(std::max(MIN_PAUSE, pause));
	SetIsFiring(false);
}

void QuickShotShooter3PV::TryFire()
{
	if (m_FireRateOverride > 0.0f)
	{
		if (engine::Time::Now() >= m_NextFireTimeStamp)
		{
			m_NextFireTimeStamp = NextDue(m_NextFireTimeStamp, m_FireRateOverride);
			Fire();
		}
		return;
	}
	const float time = m_AudioSourceLoop->PlaybackTime();
	if (time < m_LastClipTime)
	{
		Fire();
	}
	m_LastClipTime = time;
}

void QuickShotShooter3PV::Fire()
{
	FireAllMuzzles(1);
	CreateMuzzleFlash();
	m_NextAlloweFireTime.RestartTime(m_BaseFireRate);
}

void QuickShotShooter3PV::DebugRender(const Position& inTarget) const
{
	constexpr engine::Color RED{1.0f, 0.0f, 0.0f, 1.0f};
	for (const engine::Ref<engine::SceneObject>& muzzle : m_ShootFromTransform)
	{
		DrawDebugLine(muzzle->Position(), inTarget.Point(), RED);
	}
}

void QuickShotShooter3PV::StartFireSound()
{
	m_MainAudioSource->Stop();
	m_MainAudioSource->SetClip(m_ShootSound);
	m_AudioSourceLoop->SetLooping(true);
	m_AudioSourceLoop->Play();
	m_LastClipTime = std::numeric_limits<float>::max();
}

// The last loop plays to its end, and the rest of the shot's sound follows without a gap.
void QuickShotShooter3PV::StopFireSound()
{
	if (!m_AudioSourceLoop || !m_AudioSourceLoop->IsLooping() || !m_AudioSourceLoop->IsPlaying())
	{
		return;
	}
	// The loop lasts m_LoopSeconds at its pitch, so it is a longer or shorter part of the clip.
	const float loopEnd = m_LoopSeconds * m_AudioSourceLoop->Pitch();
	const float passLeft = (loopEnd - m_AudioSourceLoop->PlaybackTime()) / m_AudioSourceLoop->Pitch();
	m_AudioSourceLoop->SetLooping(false);
	m_MainAudioSource->SetPlaybackTime(loopEnd);
	m_MainAudioSource->PlayScheduled(engine::AudioSource::ClockNow() + passLeft);
}

// --- Reloading ---

void QuickShotShooter3PV::BeginReload()
{
	SetCanReload(false);
	SetCanShoot(false);
	SetIsReloading(true);
	FillMagazine();
	PlayReloadSound();
	StopFire(FireMode::Alternative2);
}

void QuickShotShooter3PV::StopReload()
{
	SetIsReloading(false);
	SetCanShoot(true);
}
