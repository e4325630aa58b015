#include "game/fx/audio/AudioUtilities.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/SceneObject.h"

#include <cmath>

engine::AudioSource& AudioUtilities::CloneAudioSource(const engine::AudioSource& inSource,
                                                      engine::SceneObject* inTarget)
{
	engine::SceneObject& holder = inTarget != nullptr ? *inTarget : inSource.Holder();
	return CloneAudioSource(inSource, holder.AddComponent<engine::AudioSource>());
}

engine::AudioSource& AudioUtilities::CloneAudioSource(const engine::AudioSource& inSource,
                                                      engine::AudioSource& outTarget)
{
	outTarget.SetPlaysOnWake(inSource.PlaysOnWake());
	outTarget.SetMinDistance(inSource.MinDistance());
	outTarget.SetMaxDistance(inSource.MaxDistance());
	outTarget.SetSpatialBlend(inSource.SpatialBlend());
	outTarget.SetStereoPan(inSource.StereoPan());
	outTarget.SetOutputGroup(inSource.OutputGroup());
	if (inSource.Rolloff() == engine::AudioRolloff::Custom)
	{
		outTarget.SetCustomRolloff(inSource.CustomRolloff());
	}
	outTarget.SetRolloff(inSource.Rolloff());
	return outTarget;
}

std::shared_ptr<engine::AudioClip> AudioUtilities::PrepareLooping(engine::AudioSource& outSource,
                                                                  const engine::AudioClip& inClip, float inFireRate,
                                                                  float inPitch)
{
	const float share = inFireRate / inClip.Length() * inPitch;
	const auto samples = static_cast<int>(std::lrint(share * static_cast<float>(inClip.SampleCount())));
	std::shared_ptr<engine::AudioClip> loop = inClip.FirstSamples("Loop", samples);
	outSource.SetClip(loop);
	outSource.SetLooping(true);
	outSource.SetPitch(inPitch);
	return loop;
}
