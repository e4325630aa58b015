#include "game/weapons/thirdperson/OneShotShooter3PV.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "game/core/scene/NetworkingUtilities.h"

#include <algorithm>

namespace
{

const engine::Registration<OneShotShooter3PV> ONE_SHOT_REGISTRATION("OneShotShooter3PV");

constexpr float SECONDS_BETWEEN_SHOTS = 0.25f;
// Players can fire pistols faster, and their shots reach other clients at uneven intervals.
constexpr float SECONDS_BETWEEN_SHOTS_ON_CLIENTS = 0.1f;
constexpr float MIN_FIRE_INTERVAL = 0.35f; // how fast a person pulls a trigger

} // namespace

void OneShotShooter3PV::Describe(engine::TypeDescription& outType)
{
	ShooterBase3PV::Describe(outType);
	outType.Field("m_ReloadBullet", &OneShotShooter3PV::m_ReloadBullet);
	outType.Field("m_ReloadOut", &OneShotShooter3PV::m_ReloadOut);
	outType.Field("m_ForceOverrideFireRate", &OneShotShooter3PV::m_ForceOverrideFireRate);
}

void OneShotShooter3PV::HandleCreated()
{
	ShooterBase3PV::HandleCreated();
	if (m_UsesCatalogue)
	{
		m_ForceOverrideFireRate = std::max(CatalogueInterval(), MIN_FIRE_INTERVAL);
	}
}

// --- Firing ---

void OneShotShooter3PV::BeginFire(const Position& inTarget, FireMode inMode)
{
	ShooterBase3PV::BeginFire(inTarget, inMode);
	TakeTarget(inTarget);
	SetIsFiring(true);
	if (Holder().IsActive())
	{
		StartTask(FireWhileHeld(++m_TaskID));
	}
}

void OneShotShooter3PV::StopFire(FireMode inMode)
{
	ShooterBase3PV::StopFire(inMode);
	++m_TaskID;
	SetIsFiring(false);
}

engine::Task OneShotShooter3PV::FireWhileHeld(int inTaskID)
{
	for (double due = 0.0;;)
	{
		while (m_NextAlloweFireTime > engine::Time::Now())
		{
			co_await engine::NextFrame();
		}
		if (inTaskID != m_TaskID)
		{
			co_return;
		}
		Fire();
		if (m_ForceOverrideFireRate <= 0.0f)
		{
			co_return;
		}
		due = NextDue(due, m_ForceOverrideFireRate);
		co_await engine::Seconds(due - engine::Time::Now());
	}
}

void OneShotShooter3PV::Fire()
{
	FireAllMuzzles(m_Pellets);
	if (m_MainAudioSource)
	{
		m_MainAudioSource->SetClip(m_ShootSound);
		m_MainAudioSource->Play();
	}
	ReportShot();
	CreateMuzzleFlash();
	m_NextAlloweFireTime.RestartTime(NetworkingUtilities::HasAuthority() ? SECONDS_BETWEEN_SHOTS
	                                                                     : SECONDS_BETWEEN_SHOTS_ON_CLIENTS);
	m_OnShotFired();
}

// --- Reloading ---

void OneShotShooter3PV::BeginReload()
{
	SetCanReload(false);
	SetCanShoot(false);
	SetIsReloading(true);
	StopFire(FireMode::Alternative2);
	PlayReloadSound();
}

void OneShotShooter3PV::BulletLoaded()
{
	FillMagazine();
	PlayOnce(m_ReloadBullet);
}

void OneShotShooter3PV::StopReload()
{
	FillMagazine();
	SetCanShoot(true);
	SetIsReloading(false);
	PlayOnce(m_ReloadOut);
}
