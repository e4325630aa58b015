/*
 * Plays a clip and starts a timed task that returns the item to its pool. Deactivate silences the
 * source before the base class hands the item back, so it is quiet when reused.
 */
#include "game/core/pools/PooledAudioSource.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"

namespace
{
const engine::Registration<PooledAudioSource> POOLED_AUDIO_SOURCE_REGISTRATION("PooledAudioSource");

// Allows for a source that plays a little slower.
constexpr float PLAYING_TIME_FACTOR = 1.1f;
} // namespace

void PooledAudioSource::Activate()
{
	if (!m_AudioSource || m_AudioSource->Clip() == nullptr)
	{
		Deactivate(true);
		return;
	}
	m_AudioSource->Play();
	PooledComponent::Activate();
	// A clip of 2 seconds gives 2.2 seconds.
	StartTask(DeactivateAfter(PLAYING_TIME_FACTOR * m_AudioSource->Clip()->Length()));
}

void PooledAudioSource::Deactivate(bool inReturnToPool)
{
	if (m_AudioSource)
	{
		m_AudioSource->Stop();
	}
	PooledComponent::Deactivate(inReturnToPool);
}

void PooledAudioSource::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_AudioSource", &PooledAudioSource::m_AudioSource);
}
