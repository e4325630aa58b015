#pragma once

#include <memory>

namespace engine
{
class AudioClip;
class AudioSource;
class SceneObject;
} // namespace engine

namespace AudioUtilities
{

// One more source that sounds from the same place in the same way: everything but clip, volume, pitch and loop. It
// stands on the source's own object unless another one is given.
engine::AudioSource& CloneAudioSource(const engine::AudioSource& inSource, engine::SceneObject* inTarget = nullptr);
engine::AudioSource& CloneAudioSource(const engine::AudioSource& inSource, engine::AudioSource& outTarget);

// Makes the source repeat the beginning of a shot's sound, once every so many seconds.
std::shared_ptr<engine::AudioClip> PrepareLooping(engine::AudioSource& outSource, const engine::AudioClip& inClip,
                                                  float inFireRate, float inPitch);

} // namespace AudioUtilities
