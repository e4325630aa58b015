/*
 * Runs the engine of the saw as a series of tasks: after the starting sound it idles, BeginFire
 * blends into the cutting sound and speeds up the chain before the first cut, and StopFire returns
 * to idling. m_TaskID stands for the current engine state. A change of state raises it, and tasks
 * of the former state end when they next compare their id.
 */
#include "unused/player/shooters/ChainsawShooter.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/player/viewmodel/WeaponAnimators.h"
#include "unused/fx/audio/ChainsawSounds.h"

#include <algorithm>
#include <cctype>

using Progress = ReactionDefs::AnimatorStateProgress;

namespace
{

const engine::Registration<ChainsawShooter> CHAINSAW_REGISTRATION("ChainsawShooter");

constexpr const char* SCROLL_SPEED = "_ScrollSpeed";
constexpr double STARTING_SECONDS = 0.6;
constexpr float STARTING_FADE = 0.2f;
constexpr float FADE = 0.5f;
constexpr float CHAIN_SPEED = 3.0f;

} // namespace

void ChainsawShooter::Describe(engine::TypeDescription& outType)
{
	FirearmShooter::Describe(outType);
	outType.Field("m_IdleLoopSound", &ChainsawShooter::m_IdleLoopSound);
	outType.Field("m_StartingSound", &ChainsawShooter::m_StartingSound);
	outType.Field("m_StoppingSound", &ChainsawShooter::m_StoppingSound);
	outType.Field("m_DefaultMaterialSound", &ChainsawShooter::m_DefaultMaterialSound);
	outType.Field("m_FleshMaterialSound", &ChainsawShooter::m_FleshMaterialSound);
	outType.Field("m_BaseFireRate", &ChainsawShooter::m_BaseFireRate);
}

// --- The engine ---

void ChainsawShooter::HandleCreated()
{
	FirearmShooter::HandleCreated();
	m_AudioSourceIdleLoop = ChainsawSounds::MakeLoop(*m_MainAudioSource, m_IdleLoopSound);
	m_AudioSourceShootingLoop = ChainsawSounds::MakeLoop(*m_MainAudioSource, m_ShootSound);
	m_AudioSourceHitLoop = ChainsawSounds::MakeLoop(*m_MainAudioSource, nullptr);
}

void ChainsawShooter::HandleEnabled()
{
	m_NextAlloweFireTime = {};
	Listen(m_WeaponAnimator->OnHolsterStateChanged, &ChainsawShooter::HandleHolsterState);
	ChainsawSounds::PlayFromStart(*m_MainAudioSource, m_StartingSound);
	StartTask(Idle(++m_TaskID));
	FirearmShooter::HandleEnabled();
}

void ChainsawShooter::HandleDisabled()
{
	++m_TaskID;
	FirearmShooter::HandleDisabled();
	// Stopped here directly, as WatchHitSound would do it only on its next resumption.
	m_AudioSourceHitLoop->Stop();
}

engine::Task ChainsawShooter::Idle(int inId)
{
	co_await engine::Seconds(STARTING_SECONDS);
	if (inId == m_TaskID)
	{
		// Has to come before RampChain, which gives up if no material has been found.
		FindScrollingMaterial();
		StartTask(ChainsawSounds::CrossFade(m_MainAudioSource, m_AudioSourceIdleLoop, STARTING_FADE, m_TaskID));
		StartTask(RampChain(0.0f, FADE, inId));
	}
}

void ChainsawShooter::HandleHolsterState(Progress inProgress)
{
	if (inProgress == Progress::Began)
	{
		// Keeps a pending Idle from starting its loop after the saw is put away, and ends a
		// running cut.
		++m_TaskID;
		ChainsawSounds::PlayFromStart(*m_MainAudioSource, m_StoppingSound);
		m_AudioSourceIdleLoop->Stop();
		m_AudioSourceShootingLoop->Stop();
	}
}

// --- The chain ---

void ChainsawShooter::FindScrollingMaterial()
{
	if (m_ScrollingMaterial != nullptr)
	{
		return;
	}
	for (const engine::Renderer* renderer : Holder().GetComponentsInChildren<engine::Renderer>())
	{
		for (const std::shared_ptr<engine::Material>& material : renderer->SharedMaterials())
		{
			std::string shader = material != nullptr ? material->Shader() : "";
			// Lower case makes the search accept a name such as FX/ScrollUV. The letter is
			// unsigned because std::tolower is undefined for negative values other than EOF.
			std::transform(shader.begin(), shader.end(), shader.begin(),
			               [](unsigned char inLetter) { return static_cast<char>(std::tolower(inLetter)); });
			if (shader.find("scroll") != std::string::npos)
			{
				m_ScrollingMaterial = material;
				return;
			}
		}
	}
}

engine::Task ChainsawShooter::RampChain(float inTarget, float inDuration, int inId)
{
	const std::shared_ptr<engine::Material> chain = m_ScrollingMaterial;
	if (chain == nullptr)
	{
		co_return;
	}
	// Starts from the present speed, so that a chain still speeding up can slow down from where it
	// is: a ramp from 1.5 to 0 passes 1.125 after a quarter of its time.
	const float start = chain->GetFloat(SCROLL_SPEED);
	const TimeManipulation::TimedObjectNotCompensate ramp(inDuration);
	while (ramp > engine::Time::Now() && inId == m_TaskID)
	{
		chain->SetFloat(SCROLL_SPEED, engine::Lerp(start, inTarget, ramp.Normalized01()));
		co_await engine::NextFrame();
	}
	chain->SetFloat(SCROLL_SPEED, inTarget);
}

// --- Cutting ---

void ChainsawShooter::BeginFire(FireMode inMode)
{
	// A call repeated while firing must not raise the id, or the chain would start over and the
	// first cut would be put off again.
	if (!m_IsFiring)
	{
		ShooterBase::BeginFire(inMode);
		StartTask(Cut(++m_TaskID));
	}
}

void ChainsawShooter::StopFire(FireMode inMode)
{
	ShooterBase::StopFire(inMode);
	++m_TaskID;
	StartTask(ChainsawSounds::CrossFade(m_AudioSourceShootingLoop, m_AudioSourceIdleLoop, FADE, m_TaskID));
	StartTask(RampChain(0.0f, FADE, m_TaskID));
}

engine::Task ChainsawShooter::Cut(int inId)
{
	// Keeps the pause after the last cut even if the trigger is released and pressed again.
	while (m_NextAlloweFireTime > engine::Time::Now())
	{
		co_await engine::NextFrame();
	}
	if (inId != m_TaskID)
	{
		co_return;
	}
	StartTask(ChainsawSounds::CrossFade(m_AudioSourceIdleLoop, m_AudioSourceShootingLoop, FADE, m_TaskID));
	StartTask(RampChain(CHAIN_SPEED, FADE, inId));
	StartTask(WatchHitSound(inId));
	co_await engine::Seconds(FADE);
	if (inId != m_TaskID)
	{
		co_return; // released before reaching full speed
	}
	while (inId == m_TaskID)
	{
		if (engine::Time::Now() >= m_NextFireTimeStamp)
		{
			// m_BaseFireRate is an interval: 0.1 gives at most ten cuts a second, each on the
			// first frame after the pause.
			m_NextFireTimeStamp = engine::Time::Now() + m_BaseFireRate;
			ApplyForcesToCameraAndWeapon();
			CreateBulletsFromPlayerCamera(false, 1);
			m_NextAlloweFireTime.RestartTime(m_BaseFireRate);
		}
		co_await engine::NextFrame();
	}
	// Reached just by a saw that got to full speed; an earlier release returns above without the
	// event.
	FireOnShootingStoppedEvent();
}

engine::Task ChainsawShooter::WatchHitSound(int inId)
{
	// Runs beside Cut, so that the sound ends with the state even if Cut returns early.
	while (inId == m_TaskID)
	{
		co_await engine::NextFrame();
	}
	m_AudioSourceHitLoop->Stop();
}

void ChainsawShooter::StartHitSound(Material inMaterial)
{
	ChainsawSounds::PlayHit(*m_AudioSourceHitLoop, inMaterial, m_FleshMaterialSound, m_DefaultMaterialSound);
}
