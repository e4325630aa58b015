#include "game/fx/audio/AudioUtilities.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/SceneObject.h"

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
