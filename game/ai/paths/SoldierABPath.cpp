/*
 * Notes the enemies when a path is requested, and rates a step by where they are. The constructor
 * stores on which side of the line from start to end each enemy stood. PostProcessCost combines
 * that stored side with the enemies' current positions, and multiplies the step's cost by the sum.
 */
#include "game/ai/paths/SoldierABPath.h"

#include "game/characters/records/BasicBrain.h"

#include <algorithm>
#include <cmath>

namespace
{

using engine::Vector3;

constexpr float TRIANGLE_SIZE_MULTIPLIER = 0.03f;
// With a range of 10, the squared limit is 60 instead of 100, which is about 7.7 metres.
constexpr float RANGE_OF_OTHER_SIDES = 0.6f; // relative to the squared range for team 1

// Returns twice the triangle's area on the ground. Positive if inC is to the left of the line from inA to inB.
float SignedTriangle(const Vector3& inA, const Vector3& inB, const Vector3& inC)
{
	return (inB.X - inA.X) * (inC.Z - inA.Z) - (inC.X - inA.X) * (inB.Z - inA.Z);
}

bool IsLeft(float inTriangle)
{
	return inTriangle >= 0.0f;
}

} // namespace

SoldierABPath::SoldierABPath(int inOwnerID, const Vector3& inStart, const Vector3& inEnd,
                             const std::vector<BasicBrain*>& inEnemies, float inEnemyRange, bool inComputeDistanceCost)
    : NavigationPath(inOwnerID, inStart, inEnd), m_EnemyIdealRange2(inEnemyRange * inEnemyRange),
      m_ComputeDistanceCost(inComputeDistanceCost)
{
	for (BasicBrain* enemy : inEnemies)
	{
		if (const engine::SceneObject* root = enemy->Memory().RootTransform.Get())
		{
			m_Enemies.push_back({enemy, SignedTriangle(inStart, inEnd, root->Position())});
		}
	}
}

float SoldierABPath::TransformDot(float inDot)
{
	// Negative values lead towards the enemy and cost their amount. Positive ones lead away and
	// rise in stages: 0.5 costs 0.4, 0.8 costs 0.6, and 0.92 costs 1.
	if (inDot <= 0.0f)
	{
		return -inDot;
	}
	if (inDot < 0.7f)
	{
		return inDot < 0.4f ? 0.0f : 0.4f;
	}
	if (inDot < 0.95f)
	{
		return inDot < 0.9f ? 0.6f : 1.0f;
	}
	return 2.0f;
}

std::uint32_t SoldierABPath::PostProcessCost(const Vector3& inFrom, const Vector3& inTo, std::uint32_t inCost) const
{
	float factor = 0.0f;
	for (const Enemy& enemy : m_Enemies)
	{
		const engine::SceneObject* const root = enemy.Brain ? enemy.Brain->Memory().RootTransform.Get() : nullptr;
		if (root == nullptr)
		{
			continue;
		}
		const Vector3 place = root->Position();
		const float distance2 = (place - inTo).SquaredLength();
		const bool isPlayer = enemy.Brain->GetID().Side == TeamAIDefs::Side::Team1;
		const float range2 = m_EnemyIdealRange2 * (isPlayer ? 1.0f : RANGE_OF_OTHER_SIDES);

		factor += TransformDot(engine::Dot((inTo - inFrom).Normalized(), (inTo - place).Normalized()));
		// Steps on the enemy's side of the line add to the factor, those on the other side lower
		// it. On a line of 10 metres, a point 2 metres off gives 20 * 0.03, so plus or minus 0.6.
		factor += SignedTriangle(StartPoint, EndPoint, inTo) * (IsLeft(enemy.TriangleSize) ? 1.0f : -1.0f) *
		          TRIANGLE_SIZE_MULTIPLIER;
		const Vector3 ahead = place + root->Forward() * 5.0f;
		const bool crossesSightLine =
		    IsLeft(SignedTriangle(place, ahead, StartPoint)) != IsLeft(SignedTriangle(place, ahead, inTo));
		factor += distance2 <= range2 && crossesSightLine ? 1.0f : 0.0f;
		factor += m_ComputeDistanceCost && distance2 <= range2 ? range2 - distance2 : 0.0f;
	}
	// The sum can be negative, which an unsigned cost can't hold.
	return static_cast<std::uint32_t>(static_cast<float>(inCost) * std::max(0.0f, factor));
}
