#pragma once

#include "engine/core/Component.h"

#include <memory>
#include <vector>

namespace engine
{
class AudioClip;
class AudioSource;
} // namespace engine

namespace SoundParticleTable
{

// Plays a random clip on the object's audio source each time it is enabled.
class PlayRandomClip final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;

private:
	std::vector<std::shared_ptr<engine::AudioClip>> m_AudioClips;
	engine::Ref<engine::AudioSource> m_Source;
};

} // namespace SoundParticleTable
