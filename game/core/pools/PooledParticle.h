#pragma once

#include "game/core/pools/PooledComponent.h"

namespace engine
{
class ParticleSystem;
}
class PseudoObjectLinker;

// An effect of particles. One that does not loop returns by itself.
class PooledParticle : public PooledComponent
{
public:
	engine::ParticleSystem* ParticleSystem() const;
	float RootParticleDuration() const;
	bool IsLooped() const;

	void Activate() override;
	void Deactivate(bool inReturnToPool) override;
	// Emits nothing more and returns when the last particles are gone.
	void DeactivateAfterFinishedPlaying();

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::SceneObject> m_RootParticle; // holds the root particle system
	engine::Ref<PseudoObjectLinker> m_PseudoObjectLinker;
};

class PooledParticle_Wrapper final : public PooledParticle
{
};
