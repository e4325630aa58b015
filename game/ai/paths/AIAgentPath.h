#pragma once

#include "engine/core/Event.h"
#include "game/ai/paths/IAIPath.h"
#include "game/ai/paths/PathFollower.h"

#include <optional>

class AnimatorLink;
struct TraversingInfoClient;

// Path agent of a computer-controlled body; sits on a child of its object. Searches paths and computes each frame how
// the body should move. While the body crosses an off-mesh link, the link decides that.
class AIAgentPath : public PathFollower, public IAIPath
{
public:
	engine::Event<float> OnMaxSpeedChanged;
	// Raised from the third failed search in a row on, with the number of failures.
	engine::Event<int> OnPathFailed;
	engine::Event<const engine::Vector3&, const engine::Vector3&, const std::vector<engine::Vector3>&> OnPathCompleted;

	const engine::Vector3& Target() const override { return m_Target; }
	void SetTarget(const engine::Vector3& inTarget) override;
	// Searches a path to the same target from the current position.
	void SearchAgain();
	bool UsePathFinding() const override { return m_UsePathFinding; }
	void SetUsePathFinding(bool inUsePathFinding) override { m_UsePathFinding = inUsePathFinding; }
	const engine::Vector3& AgentDirection() const override { return m_AgentDirection; }
	const engine::Vector3& AgentVelocity() const override { return m_AgentVelocity; }

	float MaxSpeed() const { return m_Speed; }
	void SetMaxSpeed(float inSpeed);
	// Whether the body slows down while it doesn't face its path.
	void SetLimitSpeedByDirection(bool inLimitSpeed) { m_LimitSpeedByDirection = inLimitSpeed; }
	bool IsTraversing() const { return m_TraversingInfo != nullptr; }
	// Returns the last point of the path that the body follows. A new target only counts once its path is found.
	std::optional<engine::Vector3> PathEnd() const;

	// Puts the agent under the control of a link. Null: the crossing is over.
	void SetTraversingInfo(std::shared_ptr<TraversingInfoClient> inClient);
	// Skips the next waypoint if it is within inRange.
	void ForceValidatePathPoint(float inRange);
	void ForceSetPath(const std::shared_ptr<engine::NavigationPath>& inPath);
	void GeneralStop();

	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleUpdate() override;

protected:
	void SearchPath() override;
	void OnPathComplete(const PathHandle& inPath) override;
	bool ClaimPath(const PathHandle& inPath) override;
	engine::Vector3 GetFeetPosition() const override;
	float GetSpeedMultiplierFromDirection(const engine::Vector3& inDirection,
	                                      const engine::Vector3& inForward) const override;

private:
	void OnTargetPositionChanged(const engine::Vector3& inTarget);
	void RegisterTransitions(const engine::NavigationPath& inPath);

	engine::Vector3 m_AgentDirection;
	engine::Vector3 m_AgentVelocity;
	bool m_LimitSpeedByDirection = false;
	bool m_UsePathFinding = true;
	engine::Vector3 m_LastTargetPosition; // of the last search
	engine::Vector3 m_RequestedTarget;
	std::shared_ptr<TraversingInfoClient> m_TraversingInfo;
	bool m_DiscardNextCompletedPath = false;
	std::vector<engine::Ref<AnimatorLink>> m_RegisteredTransitions;
	int m_FailedSearchCounter = 0;
};

// Path agent of a soldier. Its requests list the enemies, but the path search ignores them.
class SoldierAIAgentPath final : public AIAgentPath
{
public:
	static void Describe(engine::TypeDescription& outType);

protected:
	PathHandle ConstructPath(const engine::Vector3& inStart, const engine::Vector3& inEnd) override;

private:
	float m_IdealEnemyDistance = 5.0f;
};
