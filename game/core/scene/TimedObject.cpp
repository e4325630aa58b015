/*
 * The finite timer compares its start with the game clock on each query, so it needs no update per
 * frame.
 */
#include "game/core/scene/TimedObject.h"

#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"

#include <limits>

namespace TimeManipulation
{

void TimedObject::RestartTime(float inDuration)
{
	m_StartTime = engine::Time::Now();
	m_Duration = inDuration;
	m_TimeLeft = inDuration;
}

float TimedObjectNotCompensate::ComputeNormalizedTime01() const
{
	return engine::Clamp01(ComputeNormalizedTime());
}

// One second into a timer of two seconds gives 0.5. Once time has passed, a duration of 0 gives
// infinity, which `ComputeNormalizedTime01` limits to 1.
float TimedObjectNotCompensate::ComputeNormalizedBy(float inNormalizedBy) const
{
	const float elapsed = static_cast<float>(engine::Time::Now() - m_StartTime);
	// Avoids NaN: a timer without duration has run out.
	return elapsed == 0.0f && inNormalizedBy == 0.0f ? 1.0f : elapsed / inNormalizedBy;
}

TimedObjectInfinite::TimedObjectInfinite() : TimedObject(std::numeric_limits<float>::max())
{
}

double TimedObjectInfinite::ComputeTime() const
{
	return std::numeric_limits<float>::max();
}

} // namespace TimeManipulation
