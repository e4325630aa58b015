#pragma once

namespace engine
{
class AudioSource;
class SceneObject;
} // namespace engine

namespace AudioUtilities
{

// One more source that sounds from the same place in the same way: everything but clip, volume, pitch and loop. It
// stands on the source's own object unless another one is given.
engine::AudioSource& CloneAudioSource(const engine::AudioSource& inSource, engine::SceneObject* inTarget = nullptr);
engine::AudioSource& CloneAudioSource(const engine::AudioSource& inSource, engine::AudioSource& outTarget);

} // namespace AudioUtilities
