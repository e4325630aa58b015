#include "game/ai/framework/DistanceInfo.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "game/characters/records/BasicBrain.h"

#include <cmath>

namespace
{
constexpr double DISTANCE_VALIDITY = 0.5;
} // namespace

DistanceInfo::DistanceInfo(BasicBrain& inBrain, const engine::SceneObject& inTarget, float inDistance2)
    : DistanceInfo(inBrain, inTarget.Position(), inDistance2)
{
	m_Target = &inTarget;
}

DistanceInfo::DistanceInfo(BasicBrain& inBrain, const engine::Vector3& inTarget, float inDistance2)
    : m_Brain(inBrain), m_TargetPosition(inTarget), m_Distance2(inDistance2),
      m_ValidUntil(engine::Time::Now() + DISTANCE_VALIDITY)
{
}

float DistanceInfo::Distance2()
{
	const engine::SceneObject* root = m_Brain ? m_Brain->Memory().RootTransform.Get() : nullptr;
	if (engine::Time::Now() > m_ValidUntil && root != nullptr)
	{
		m_TargetPosition = m_Target ? m_Target->Position() : m_TargetPosition;
		m_Distance2 = (root->Position() - m_TargetPosition).SquaredLength();
		m_ValidUntil = engine::Time::Now() + DISTANCE_VALIDITY;
	}
	return m_Distance2;
}

float DistanceInfo::Distance()
{
	return std::sqrt(Distance2());
}
