#pragma once

#include "engine/core/Event.h"

// How far an animation has come, as animators tell their listeners.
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
