#pragma once

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

namespace engine
{
class PathSeeker;
}

class BasicBrain;
class SoldierABPath;

// Finds the ways from a body to several places at once and tells of them all together.
class MultiTargetPathSearch final : public engine::Trackable
{
public:
	using Paths = std::vector<std::shared_ptr<SoldierABPath>>;

	// In the order of the targets, failed ones too.
	engine::Event<const Paths&> OnPathCompleted;

	// The tags are those that the ways may use; each may cost extra.
	MultiTargetPathSearch(engine::SceneObject& inBrainTransform, int inSeekerCount, float inIdealEnemyDistance,
	                      std::uint32_t inTagMask, const std::array<int, 32>& inTagPenalties = {});

	// False when nothing was begun, as while another search is under way.
	bool SearchPath(const std::vector<engine::Vector3>& inTargets, const std::vector<BasicBrain*>& inEnemies,
	                bool inComputeDistanceCost);
	void SetIdealEnemyDistance(float inDistance) { m_IdealEnemyDistance = inDistance; }
	void Release();

private:
	void HandlePathFinished();

	engine::Ref<engine::SceneObject> m_BrainTransform;
	engine::Ref<engine::SceneObject> m_Container;
	std::vector<engine::Ref<engine::PathSeeker>> m_Seekers;
	Paths m_PathCache;
	float m_IdealEnemyDistance;
	bool m_CanSearchAgain = true;
	int m_PathsToComplete = 0;
};
