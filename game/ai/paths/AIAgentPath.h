#pragma once

#include "engine/core/Event.h"
#include "game/ai/paths/IAIPath.h"
#include "game/ai/paths/PathFollower.h"

class AnimatorLink;
struct TraversingInfoClient;

// Finds the way of a computer-controlled body, from an object below it, and tells each frame how it should move. While
// the body crosses a link, the link says so instead.
class AIAgentPath : public PathFollower, public IAIPath
{
public:
	engine::Event<float> OnMaxSpeedChanged;
	// After the third search in a row that failed, and after each further one: how many.
	engine::Event<int> OnPathFailed;
	engine::Event<const engine::Vector3&, const engine::Vector3&, const std::vector<engine::Vector3>&> OnPathCompleted;

	const engine::Vector3& Target() const override { return m_Target; }
	void SetTarget(const engine::Vector3& inTarget) override;
	// For the same target, from where the body is now.
	void SearchAgain();
	bool UsePathFinding() const override { return m_UsePathFinding; }
	void SetUsePathFinding(bool inUsePathFinding) override { m_UsePathFinding = inUsePathFinding; }
	const engine::Vector3& AgentDirection() const override { return m_AgentDirection; }
	const engine::Vector3& AgentVelocity() const override { return m_AgentVelocity; }

	float MaxSpeed() const { return m_Speed; }
	void SetMaxSpeed(float inSpeed);
	// Whether the body slows down while it does not face its way.
	void SetLimitSpeedByDirection(bool inLimitSpeed) { m_LimitSpeedByDirection = inLimitSpeed; }
	bool IsTraversing() const { return m_TraversingInfo != nullptr; }

	// The link's orders, or none: the crossing is over.
	void SetTraversingInfo(std::shared_ptr<TraversingInfoClient> inClient);
	// Passes the next point when it is within that range.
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

// A soldier's: his paths know his enemies.
class SoldierAIAgentPath final : public AIAgentPath
{
public:
	static void Describe(engine::TypeDescription& outType);

protected:
	PathHandle ConstructPath(const engine::Vector3& inStart, const engine::Vector3& inEnd) override;

private:
	float m_IdealEnemyDistance = 5.0f;
};
