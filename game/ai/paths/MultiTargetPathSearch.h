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

// Searches paths from a body to several targets at once, and reports them together.
class MultiTargetPathSearch final : public engine::Trackable
{
public:
	using Paths = std::vector<std::shared_ptr<SoldierABPath>>;

	// In the order of the targets. Includes failed searches.
	engine::Event<const Paths&> OnPathCompleted;

	// inTagMask selects the navigation tags that paths may use; inTagPenalties adds costs to them.
	MultiTargetPathSearch(engine::SceneObject& inBrainTransform, int inSeekerCount, float inIdealEnemyDistance,
	                      std::uint32_t inTagMask, const std::array<int, 32>& inTagPenalties = {});

	// Returns false if no search was started, for example because another one is still running.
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
