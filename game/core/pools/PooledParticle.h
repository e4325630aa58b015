#pragma once

#include "game/core/pools/PooledComponent.h"

namespace engine
{
class ParticleSystem;
}
class PseudoObjectLinker;

// Pooled particle effect. Returns to its pool by itself, unless it loops.
class PooledParticle : public PooledComponent
{
public:
	engine::ParticleSystem* ParticleSystem() const;
	float RootParticleDuration() const;
	bool IsLooped() const;

	void Activate() override;
	void Deactivate(bool inReturnToPool) override;
	// Stops emitting, and returns to the pool when the last particles are gone.
	void DeactivateAfterFinishedPlaying();

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::SceneObject> m_RootParticle; // holds the root particle system
	engine::Ref<PseudoObjectLinker> m_PseudoObjectLinker;
};

class PooledParticle_Wrapper final : public PooledParticle
{
};
