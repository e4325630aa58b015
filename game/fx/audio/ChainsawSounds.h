#pragma once

#include "engine/core/Task.h"
#include "engine/core/Trackable.h"
#include "game/fx/impacts/ImpactMaterial.h"

#include <memory>

namespace engine
{
class AudioClip;
class AudioSource;
} // namespace engine

// The voices of a chainsaw, in the own hands and in those of others: its engine idles and works, each in a loop of its
// own, and a third one sounds of what it cuts.
namespace ChainsawSounds
{

using Source = engine::Ref<engine::AudioSource>;

engine::AudioSource& MakeLoop(const engine::AudioSource& inMain, const std::shared_ptr<engine::AudioClip>& inClip);

void PlayFromStart(engine::AudioSource& outSource, const std::shared_ptr<engine::AudioClip>& inClip);

// The first slows down while the second comes up to speed. For a task of whoever has the counter; as soon as that has
// gone on, all jumps to its end.
engine::Task CrossFade(Source inFrom, Source inTo, float inDuration, const int& inCounter);

void PlayHit(engine::AudioSource& outLoop, SoundParticleTable::Material inMaterial,
             const std::shared_ptr<engine::AudioClip>& inInFlesh,
             const std::shared_ptr<engine::AudioClip>& inElsewhere);

} // namespace ChainsawSounds
