/*
 * Shows a particle effect and, unless it loops, returns it to the pool after its duration plus a
 * margin. The base class handles the activation state and the timer, while this class switches the
 * root object and the linker. A missing particle system counts as not looping with duration 0, so
 * such an item is returned without a real wait.
 */
#include "game/core/pools/PooledParticle.h"

#include "game/core/scene/PseudoObjectLinker.h"

#include "engine/core/Fields.h"
#include "engine/render/ParticleSystem.h"

namespace
{
const engine::Registration<PooledParticle> POOLED_PARTICLE_REGISTRATION("PooledParticle");
const engine::Registration<PooledParticle_Wrapper> POOLED_PARTICLE_WRAPPER_REGISTRATION("PooledParticle_Wrapper");

// The last particles outlive the effect a little.
constexpr float PARTICLE_TIME_FACTOR = 1.1f;
} // namespace

engine::ParticleSystem* PooledParticle::ParticleSystem() const
{
	return m_RootParticle ? m_RootParticle->GetComponent<engine::ParticleSystem>() : nullptr;
}

float PooledParticle::RootParticleDuration() const
{
	const engine::ParticleSystem* system = ParticleSystem();
	return system != nullptr ? system->Duration() : 0.0f;
}

bool PooledParticle::IsLooped() const
{
	const engine::ParticleSystem* system = ParticleSystem();
	return system != nullptr && system->IsLooping();
}

void PooledParticle::Activate()
{
	if (engine::ParticleSystem* system = ParticleSystem())
	{
		m_RootParticle->SetActive(true);
		// A system that plays on activation was already started by SetActive.
		if (!system->PlaysOnActivation())
		{
			system->Play();
		}
	}
	if (m_PseudoObjectLinker)
	{
		m_PseudoObjectLinker->SetEnabled(true);
	}
	PooledComponent::Activate();
	if (!IsLooped())
	{
		// An effect of 2 seconds is returned after 2.2 seconds.
		StartTask(DeactivateAfter(PARTICLE_TIME_FACTOR * RootParticleDuration()));
	}
}

void PooledParticle::Deactivate(bool inReturnToPool)
{
	engine::ParticleSystem* system = ParticleSystem();
	if (system != nullptr && system->IsPlaying())
	{
		system->Stop();
	}
	if (m_PseudoObjectLinker)
	{
		m_PseudoObjectLinker->SetEnabled(false);
	}
	if (m_RootParticle)
	{
		m_RootParticle->SetActive(false);
	}
	// Comes last, so that the effect is stopped and hidden before the pool can hand the item out
	// again.
	PooledComponent::Deactivate(inReturnToPool);
}

void PooledParticle::DeactivateAfterFinishedPlaying()
{
	engine::ParticleSystem* system = ParticleSystem();
	if (system == nullptr || !system->IsPlaying())
	{
		Deactivate(true);
		return;
	}
	system->StopEmitting();
	// This task raises m_TaskID, so the timer from Activate no longer has an effect. A looping
	// effect has no such timer and gets its first one here.
	StartTask(DeactivateAfter(RootParticleDuration()));
}

void PooledParticle::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_RootParticle", &PooledParticle::m_RootParticle);
	outType.Field("m_PseudoObjectLinker", &PooledParticle::m_PseudoObjectLinker);
}
