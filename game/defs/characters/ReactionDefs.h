#pragma once

#include "engine/core/Event.h"

// Progress of an animation, as animators report it to their listeners.
namespace ReactionDefs
{

enum class AnimatorStateProgress
{
	Unknown,
	Began,
	InProgress,
	Ended,
	Interrupted // cut off by another controller
};

enum class GrenadeThrowStateProgress
{
	Unknown,
	Began,
	SpawnInHand,
	Throw,
	Ended,
	Interrupted
};

using OnAnimatorStateChangedDelegate = engine::Callback<void(AnimatorStateProgress)>;

} // namespace ReactionDefs
