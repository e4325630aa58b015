#pragma once

#include "game/core/pools/PooledComponent.h"

namespace engine
{
class AudioSource;
}

// Pooled one-shot sound. Set the clip before activating it.
class PooledAudioSource final : public PooledComponent
{
public:
	engine::Ref<engine::AudioSource> m_AudioSource;

	// Without a clip it stays inactive, and is not returned to its pool.
	void Activate() override;
	void Deactivate(bool inReturnToPool) override;

	static void Describe(engine::TypeDescription& outType);
};
