#pragma once

#include "game/core/pools/PooledComponent.h"

namespace engine
{
class AudioSource;
}

// A sound that is played once. Whoever takes it from its pool sets the clip first.
class PooledAudioSource final : public PooledComponent
{
public:
	engine::Ref<engine::AudioSource> m_AudioSource;

	// Without a clip it stays inactive, and out of its pool.
	void Activate() override;
	void Deactivate(bool inReturnToPool) override;

	static void Describe(engine::TypeDescription& outType);
};
