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

// Adds an audio source with the same spatial settings and group, but without clip, volume, pitch and loop. It is added
// to inTarget, or to the source's own object by default.
engine::AudioSource& CloneAudioSource(const engine::AudioSource& inSource, engine::SceneObject* inTarget = nullptr);
engine::AudioSource& CloneAudioSource(const engine::AudioSource& inSource, engine::AudioSource& outTarget);

// Loops the beginning of a shot's sound, for automatic fire. inFireRate is the time between two shots in seconds.
std::shared_ptr<engine::AudioClip> PrepareLooping(engine::AudioSource& outSource, const engine::AudioClip& inClip,
                                                  float inFireRate, float inPitch);

} // namespace AudioUtilities
