#pragma once

#include "engine/core/SceneObject.h"
#include "engine/navigation/NavigationPath.h"

#include <cstdint>

class BasicBrain;

// A soldier's path request, with the enemies at that time. PostProcessCost rates how dangerous a step is, but this
// engine's path search doesn't call it.
class SoldierABPath final : public engine::NavigationPath
{
public:
	SoldierABPath(int inOwnerID, const engine::Vector3& inStart, const engine::Vector3& inEnd,
	              const std::vector<BasicBrain*>& inEnemies, float inEnemyRange, bool inComputeDistanceCost);

	// Returns the cost of a step by its direction: 2 straight away from an enemy, 1 straight towards them, 0 sideways.
	static float TransformDot(float inDot);

	// --- Not called yet ---
	std::uint32_t PostProcessCost(const engine::Vector3& inFrom, const engine::Vector3& inTo,
	                              std::uint32_t inCost) const;

private:
	struct Enemy
	{
		engine::Ref<BasicBrain> Brain;
		float TriangleSize; // start, end and enemy; sign: the enemy's side
	};

	std::vector<Enemy> m_Enemies;
	float m_EnemyIdealRange2;
	bool m_ComputeDistanceCost;
};
