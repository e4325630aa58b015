/*
 * Prepares and drives the looping audio sources of a chainsaw. MakeLoop clones a source for a
 * clip, CrossFade moves volume and pitch from one loop to another over several frames, and PlayHit
 * swaps the clip of the cutting loop by material. A fade leaves its first source silent and
 * slowed, which is why PlayFromStart restores volume and pitch before it plays.
 */
#include "unused/fx/audio/ChainsawSounds.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "game/core/scene/TimedObject.h"
#include "game/fx/audio/AudioUtilities.h"

using SoundParticleTable::Material;

engine::AudioSource& ChainsawSounds::MakeLoop(const engine::AudioSource& inMain,
                                              const std::shared_ptr<engine::AudioClip>& inClip)
{
	engine::AudioSource& source = AudioUtilities::CloneAudioSource(inMain);
	source.SetPlaysOnWake(false);
	source.SetLooping(true);
	source.SetClip(inClip);
	return source;
}

void ChainsawSounds::PlayFromStart(engine::AudioSource& outSource, const std::shared_ptr<engine::AudioClip>& inClip)
{
	outSource.Stop();
	outSource.SetVolume(1.0f);
	outSource.SetPitch(1.0f);
	outSource.SetClip(inClip);
	outSource.Play();
}

engine::Task ChainsawSounds::CrossFade(Source inFrom, Source inTo, float inDuration, const int& inCounter)
{
	constexpr float SLOW_PITCH = 0.5f;
	// The copy is compared with the live counter, so that counter must outlive the task.
	const int id = inCounter;
	co_await engine::NextFrame();
	inTo->SetVolume(0.0f);
	inTo->SetPitch(SLOW_PITCH);
	inTo->Play();
	const TimeManipulation::TimedObjectNotCompensate fade(inDuration);
	while (fade > engine::Time::Now() && id == inCounter)
	{
		const float share = fade.Normalized01();
		// A quarter of the way through, the first loop has volume 0.75 and pitch 0.875, the second
		// 0.25 and 0.625.
		inFrom->SetVolume(1.0f - share);
		inFrom->SetPitch(engine::Lerp(1.0f, SLOW_PITCH, share));
		inTo->SetVolume(share);
		inTo->SetPitch(engine::Lerp(SLOW_PITCH, 1.0f, share));
		co_await engine::NextFrame();
	}
	// Reached both when time runs out and when the counter changes.
	inFrom->SetVolume(0.0f);
	inFrom->Stop();
	inTo->SetVolume(1.0f);
	inTo->SetPitch(1.0f);
}

void ChainsawSounds::PlayHit(engine::AudioSource& outLoop, Material inMaterial,
                             const std::shared_ptr<engine::AudioClip>& inInFlesh,
                             const std::shared_ptr<engine::AudioClip>& inElsewhere)
{
	std::shared_ptr<engine::AudioClip> clip;
	switch (inMaterial)
	{
	case Material::Default:
	case Material::Metal:
	case Material::ForceField:
	case Material::Mechanical:
	case Material::Water:
		clip = inElsewhere;
		break;
	case Material::Flesh:
	case Material::BloodSlash:
	case Material::BloodSpray:
	case Material::BloodExplosion:
		clip = inInFlesh;
		break;
	default:
		break;
	}
	// Unlisted materials leave the clip null: the loop then keeps its current one.
	if (clip != nullptr && clip != outLoop.Clip())
	{
		outLoop.SetClip(clip);
	}
	if (!outLoop.IsPlaying())
	{
		outLoop.Play();
	}
}
