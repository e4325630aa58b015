/*
 * Starts a randomly chosen clip whenever the component is enabled, on the audio source found at
 * creation; without a source or clips it stays silent.
 */
#include "unused/fx/audio/PlayRandomClip.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Random.h"

namespace SoundParticleTable
{

namespace
{
const engine::Registration<PlayRandomClip> PLAY_RANDOM_CLIP_REGISTRATION("PlayRandomClip");
} // namespace

void PlayRandomClip::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_AudioClips", &PlayRandomClip::m_AudioClips);
}

void PlayRandomClip::HandleCreated()
{
	m_Source = GetComponent<engine::AudioSource>();
	if (m_Source)
	{
		// Otherwise the source could also start by itself on waking.
		m_Source->SetPlaysOnWake(false);
	}
}

void PlayRandomClip::HandleEnabled()
{
	if (m_Source && !m_AudioClips.empty())
	{
		// The upper bound is exclusive: three clips give 0 to 2.
		const int index = engine::Random::Range(0, static_cast<int>(m_AudioClips.size()));
		m_Source->SetClip(m_AudioClips[static_cast<std::size_t>(index)]);
		m_Source->Play();
	}
}

} // namespace SoundParticleTable
