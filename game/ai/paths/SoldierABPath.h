#pragma once

#include "engine/core/SceneObject.h"
#include "engine/navigation/NavigationPath.h"

#include <cstdint>

class BasicBrain;

// A soldier's path, which knows the enemies there were when it was asked for. It can tell how dangerous each step of it
// is; the searches of this engine do not ask.
class SoldierABPath final : public engine::NavigationPath
{
public:
	SoldierABPath(int inOwnerID, const engine::Vector3& inStart, const engine::Vector3& inEnd,
	              const std::vector<BasicBrain*>& inEnemies, float inEnemyRange, bool inComputeDistanceCost);

	std::uint32_t PostProcessCost(const engine::Vector3& inFrom, const engine::Vector3& inTo,
	                              std::uint32_t inCost) const;

	// Dear for a step straight away from somebody, and for one straight towards him; free across his sight.
	static float TransformDot(float inDot);

private:
	struct Enemy
	{
		engine::Ref<BasicBrain> Brain;
		float TriangleSize; // of start, end and enemy; signed by the side on which he stands
	};

	std::vector<Enemy> m_Enemies;
	float m_EnemyIdealRange2;
	bool m_ComputeDistanceCost;
};
