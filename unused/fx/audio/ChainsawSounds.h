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

// Sounds of a chainsaw, in first and third person: one loop for idling, one for revving and one for cutting.
namespace ChainsawSounds
{

using Source = engine::Ref<engine::AudioSource>;

engine::AudioSource& MakeLoop(const engine::AudioSource& inMain, const std::shared_ptr<engine::AudioClip>& inClip);

void PlayFromStart(engine::AudioSource& outSource, const std::shared_ptr<engine::AudioClip>& inClip);

// Fades from one loop to the other, while the pitch of the first falls and that of the second rises. Run it as a task
// of the component that owns inCounter: when the counter changes, the fade jumps to its end.
engine::Task CrossFade(Source inFrom, Source inTo, float inDuration, const int& inCounter);

void PlayHit(engine::AudioSource& outLoop, SoundParticleTable::Material inMaterial,
             const std::shared_ptr<engine::AudioClip>& inInFlesh,
             const std::shared_ptr<engine::AudioClip>& inElsewhere);

} // namespace ChainsawSounds
