/*
 * Drives a chainsaw with tasks that run side by side: one fires a bullet per blade at a fixed
 * interval, another plays a hit sound while a recent bullet has struck something, and others fade
 * between the idle and cutting loops. Pressing, releasing, enabling, disabling and the owner's
 * death change the shared m_TaskID, and the firing and hit tasks end once their number is out of
 * date. Bullets report through OnBulletHit, which records the material and time that the hit task
 * reads.
 */
#include "unused/weapons/thirdperson/ChainsawShooter3PV.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/characters/records/BasicBrain.h"
#include "game/weapons/bullets/BulletWithEffect.h"
#include "unused/fx/audio/ChainsawSounds.h"

using engine::Quaternion;
using engine::Vector3;

namespace
{

const engine::Registration<ChainsawShooter3PV> CHAINSAW_REGISTRATION("ChainsawShooter3PV");

constexpr float STARTING_SECONDS = 0.6f;
constexpr float FADE_TO_IDLE_AT_START = 0.2f;
constexpr float FADE_SECONDS = 0.5f;
constexpr float HIT_SOUND_SECONDS = 0.3f;
constexpr float SECONDS_AFTER_DEATH = 1.0f;

} // namespace

void ChainsawShooter3PV::Describe(engine::TypeDescription& outType)
{
	ShooterBase3PV::Describe(outType);
	outType.Field("m_IdleLoopSound", &ChainsawShooter3PV::m_IdleLoopSound);
	outType.Field("m_StartingSound", &ChainsawShooter3PV::m_StartingSound);
	outType.Field("m_StoppingSound", &ChainsawShooter3PV::m_StoppingSound);
	outType.Field("m_DefaultMaterialSound", &ChainsawShooter3PV::m_DefaultMaterialSound);
	outType.Field("m_FleshMaterialSound", &ChainsawShooter3PV::m_FleshMaterialSound);
	outType.Field("m_BaseFireRate", &ChainsawShooter3PV::m_BaseFireRate);
	outType.Field("m_ChainsawAxis", &ChainsawShooter3PV::m_ChainsawAxis);
}

// --- Lifetime ---

void ChainsawShooter3PV::HandleCreated()
{
	ShooterBase3PV::HandleCreated();
	m_AudioSourceIdleLoop = ChainsawSounds::MakeLoop(*m_MainAudioSource, m_IdleLoopSound);
	m_AudioSourceShootingLoop = ChainsawSounds::MakeLoop(*m_MainAudioSource, m_ShootSound);
	// Starts without a clip, because the sound depends on the material that WatchHits passes to
	// PlayHit.
	m_AudioSourceHitLoop = ChainsawSounds::MakeLoop(*m_MainAudioSource, nullptr);
}

void ChainsawShooter3PV::HandleEnabled()
{
	// Does nothing until there is an owner with a status, which is why SetupShooter registers too.
	RegisterDestructionEvent();
	// Drops the waiting time that the last Fire set before the weapon was disabled.
	m_NextAlloweFireTime = {};
	StartTask(StartSound(++m_TaskID));
	ShooterBase3PV::HandleEnabled();
}

void ChainsawShooter3PV::HandleDisabled()
{
	ShooterBase3PV::HandleDisabled();
	// Ends the firing and hit loops, and keeps a pending start sound from fading to the idle loop.
	++m_TaskID;
	UnregisterDestructionEvent();
	m_AudioSourceHitLoop->Stop();
}

void ChainsawShooter3PV::SetupShooter(BasicBrain& inBrain, engine::CharacterController* inBody)
{
	ShooterBase3PV::SetupShooter(inBrain, inBody);
	RegisterDestructionEvent();
}

void ChainsawShooter3PV::RegisterDestructionEvent()
{
	// m_WatchedStatus doubles as the mark of an active subscription, so a second call doesn't
	// subscribe twice. It also remembers which status to unsubscribe from, even if the owner's
	// memory changes.
	if (!m_WatchedStatus && m_OwnerBrain && m_OwnerBrain->Memory().ObjectStatus)
	{
		m_WatchedStatus = m_OwnerBrain->Memory().ObjectStatus;
		m_WatchedStatus->OnDestruction.Add(this, &ChainsawShooter3PV::StatusOnDestruction);
	}
}

void ChainsawShooter3PV::UnregisterDestructionEvent()
{
	if (m_WatchedStatus)
	{
		m_WatchedStatus->OnDestruction.Remove(this, &ChainsawShooter3PV::StatusOnDestruction);
		m_WatchedStatus = nullptr;
	}
}

void ChainsawShooter3PV::StatusOnDestruction(float, DestructionDefs::DamageType, const HitInfo*)
{
	StartTask(StopAfterDeath());
}

engine::Task ChainsawShooter3PV::StopAfterDeath()
{
	co_await engine::Seconds(SECONDS_AFTER_DEATH);
	// The motor runs on for a second after death. The new number then ends a cut that is still
	// going on.
	++m_TaskID;
	ChainsawSounds::PlayFromStart(*m_MainAudioSource, m_StoppingSound);
	m_AudioSourceIdleLoop->Stop();
	m_AudioSourceShootingLoop->Stop();
}

// --- Engine sound ---

engine::Task ChainsawShooter3PV::StartSound(int inTaskID)
{
	ChainsawSounds::PlayFromStart(*m_MainAudioSource, m_StartingSound);
	co_await engine::Seconds(STARTING_SECONDS);
	// Skipped if the trigger was pressed during the starting sound, since FireWhileHeld does its
	// own fade.
	if (inTaskID == m_TaskID)
	{
		co_await ChainsawSounds::CrossFade(m_MainAudioSource, m_AudioSourceIdleLoop, FADE_TO_IDLE_AT_START, m_TaskID);
	}
}

// --- Cutting ---

void ChainsawShooter3PV::BeginFire(const Position&, FireMode)
{
	SetIsFiring(true);
	StartTask(FireWhileHeld(++m_TaskID));
}

void ChainsawShooter3PV::StopFire(FireMode)
{
	// The loops in FireWhileHeld and WatchHits compare their number for equality, so they leave at
	// their next check.
	m_TaskID += 2;
	StartTask(ChainsawSounds::CrossFade(m_AudioSourceShootingLoop, m_AudioSourceIdleLoop, FADE_SECONDS, m_TaskID));
	SetIsFiring(false);
}

engine::Task ChainsawShooter3PV::FireWhileHeld(int inTaskID)
{
	// Pressing again quickly can't beat the cutting rate. With a rate of 1 second, a cut at 10.0
	// and a new press at 10.3, the wait lasts until about 11.0, and the fade puts the next cut at
	// about 11.5.
	while (m_NextAlloweFireTime > engine::Time::Now())
	{
		co_await engine::NextFrame();
	}
	// The trigger may have been released or pressed again during the wait.
	if (inTaskID != m_TaskID)
	{
		co_return;
	}
	StartTask(ChainsawSounds::CrossFade(m_AudioSourceIdleLoop, m_AudioSourceShootingLoop, FADE_SECONDS, m_TaskID));
	StartTask(WatchHits(inTaskID));
	co_await engine::Seconds(FADE_SECONDS);
	while (inTaskID == m_TaskID)
	{
		if (engine::Time::Now() >= m_NextFireTimeStamp)
		{
			// Counted from now and not from the time the cut was due, so a long frame delays later
			// cuts instead of causing a burst.
			m_NextFireTimeStamp = engine::Time::Now() + m_BaseFireRate;
			Fire();
		}
		co_await engine::NextFrame();
	}
	OnShootingStopped();
	SetIsFiring(false);
}

void ChainsawShooter3PV::Fire()
{
	for (const engine::Ref<engine::SceneObject>& blade : m_ShootFromTransform)
	{
		StartTask(CreateBullets(blade->Position(), Quaternion::LookRotation(Math::DirectionOf(*blade, m_ChainsawAxis)),
		                        m_Imprecision, 1));
	}
	// Holds back the next press, while m_NextFireTimeStamp paces the cuts as long as the trigger
	// is held.
	m_NextAlloweFireTime.RestartTime(m_BaseFireRate);
}

// --- Hits ---

Bullet* ChainsawShooter3PV::CreateBullet(const Vector3& inPosition, const Quaternion& inRotation, float inImprecision)
{
	Bullet* bullet = PrepareBullet(inPosition, Bullet::GetInaccurateRotation(inRotation, inImprecision));
	if (bullet != nullptr)
	{
		// Subscribed before the launch, so that a hit reported during it isn't missed.
		bullet->OnBulletHit.Add(this, &ChainsawShooter3PV::HandleBulletHit);
		LaunchBullet(*bullet);
	}
	return bullet;
}

void ChainsawShooter3PV::HandleBulletHit(Bullet& inBullet, const DestructionDefs::RaycastHit* inHit, bool)
{
	// CreateBullet subscribes for each shot, so a bullet that is used again would otherwise call
	// this twice. The removal comes before the check because it is needed without a hit too.
	inBullet.OnBulletHit.Remove(this, &ChainsawShooter3PV::HandleBulletHit);
	if (inHit != nullptr && inHit->transform)
	{
		m_LastHitMaterial = BulletWithEffect::GetMaterial(inHit->transform.Get()).Material;
		m_LastHitTimeStamp = engine::Time::Now();
	}
}

engine::Task ChainsawShooter3PV::WatchHits(int inTaskID)
{
	// Matches the delay before the first cut in FireWhileHeld.
	co_await engine::Seconds(FADE_SECONDS);
	while (inTaskID == m_TaskID)
	{
		// A hit at 5.0 counts until 5.3. A newer hit extends the time, and without one the sound
		// stops.
		if (m_LastHitTimeStamp >= engine::Time::Now() - HIT_SOUND_SECONDS)
		{
			ChainsawSounds::PlayHit(*m_AudioSourceHitLoop, m_LastHitMaterial, m_FleshMaterialSound,
			                        m_DefaultMaterialSound);
		}
		else
		{
			m_AudioSourceHitLoop->Stop();
		}
		co_await engine::NextFrame();
	}
	m_AudioSourceHitLoop->Stop();
}
