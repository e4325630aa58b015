#pragma once

#include "engine/core/Event.h"
#include "engine/navigation/NavigationLink.h"

#include <memory>
#include <vector>

namespace engine
{
class CharacterController;
}

class AIAgentPath;
class HumanAnimator;
class HumanBrain;
class HumanController;
class TransitionDetector;

// How a path agent moves while it crosses a link. Updated by the link each frame; the agent clears m_WantToRun to stop
// the crossing.
struct TraversingInfoClient
{
	bool m_CanMove = true;
	engine::Vector3 m_Velocity;
	engine::Vector3 m_Direction;
	bool m_WantToRun = true;
};

// State of one body's crossing of a link.
struct TraversingInfo : engine::Trackable
{
	using FinishedCallback = engine::Callback<void(AIAgentPath&, bool)>;

	engine::Ref<engine::SceneObject> m_BrainRootTransform;
	engine::Ref<AIAgentPath> m_AIAgentPath;
	bool m_WantToRun = true;
	bool m_WantRestart = false;
	FinishedCallback m_TraverseFinishedCallback;
	engine::Ref<engine::CharacterController> m_CharacterController;
	engine::Ref<HumanAnimator> m_HumanAnimator;
	engine::Ref<HumanController> m_HumanController;
	engine::Ref<HumanBrain> m_HumanBrain;
	std::shared_ptr<TraversingInfoClient> m_TraversingInfoClient;
	engine::Vector3 m_StartPosition;
	engine::Vector3 m_EndPosition;
	engine::Vector3 m_Direction;
	bool m_TraversingOppositeDirection = false;
};

// Off-mesh link that bodies cross with an animation. A crossing starts when a body enters the trigger at one of the
// ends. Each type of link implements its own way across.
class AnimatorLink : public engine::NavigationLink
{
public:
	using InfoHandle = std::shared_ptr<TraversingInfo>;

	// Starts at the end that has inStartTransform. Returns nullptr if the agent is crossing already, or isn't a human.
	std::shared_ptr<TraversingInfoClient> Traverse(engine::SceneObject& inStartTransform, AIAgentPath& inAgent,
	                                               TraversingInfo::FinishedCallback inFinishedCallback);
	void RegisterAgentInTransitionDetectors(AIAgentPath& inAgent);
	void UnregisterAgentInTransitionDetectors(AIAgentPath& inAgent);

	void Apply(bool inForceNewCheck) override;

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	void StopTraverse(AIAgentPath& inAgent);
	void SetDetectors(TransitionDetector* inStart, TransitionDetector* inEnd);

protected:
	virtual InfoHandle CreateTraversingInfo() { return std::make_shared<TraversingInfo>(); }
	// Moves the body across, frame by frame.
	virtual engine::Task Traverse(InfoHandle inInfo) = 0;
	// Whether the crossing was stopped or the body can't go on.
	static bool HasToEnd(const TraversingInfo& inInfo);
	// Whether the body is on the ground and faces that direction.
	static bool CanStartTraverse(const TraversingInfo& inInfo, const engine::Vector3& inStartDirection,
	                             float inAngleTolerance);

private:
	engine::Task RunTraverse(InfoHandle inInfo);

	engine::Ref<TransitionDetector> m_StartTransitionDetector;
	engine::Ref<TransitionDetector> m_EndTransitionDetector; // may be missing
	std::vector<InfoHandle> m_TraversingInfos;
};

// Off-mesh link that is crossed in animated steps. Its path cost rises while it is busy, and crossings start some time
// apart.
class AnimationLink : public AnimatorLink
{
public:
	float GetConnectionCostMultiplier(int inOwnerID) override;

	static void Describe(engine::TypeDescription& outType);

protected:
	engine::Task Traverse(InfoHandle inInfo) override;

	virtual void HandleSetup(TraversingInfo&) {}
	// The following steps return true once they are done.
	virtual bool HandlePreparing(TraversingInfo& ioInfo) = 0;
	virtual bool HandleStartBar(TraversingInfo& ioInfo) = 0;
	virtual bool HandleBar(TraversingInfo& ioInfo) = 0;
	virtual void Release(TraversingInfo& ioInfo) = 0;

	bool IsReadyForStartTraversing() const;

private:
	enum class BarAnimationState
	{
		PreparingBar,
		StartBar,
		BarAnimation,
		BackOnGround
	};

	bool HandleTraversing(TraversingInfo& ioInfo, BarAnimationState& ioState);

	float m_TransitionCostMultiplier = 5.0f;
	float m_TransitionCostIncreaseDuration = 1.0f;
	float m_TransitionBlockDuration = 0.5f;
	float m_ActualTransitionCostMultiplier = 1.0f;
	double m_TransitionCostDecayTimeStamp = 0.0;
	double m_NextTransitionTimeStamp = 0.0;
	int m_LastTransitionerID = 0;
};

// Lets bodies vault over a railing or a low wall.
class BarAnimationLink final : public AnimationLink
{
public:
	// For clients, which only get positions: returns the animator's obstacle value if a character is vaulting there,
	// else 0.
	static int GetVaultObstacleAt(const engine::Vector3& inPosition);
	// Returns how many metres a vaulting character still has to go in that direction, or 0 if there is no bar.
	static float GetRemainingVaultDistance(const engine::Vector3& inPosition, const engine::Vector3& inMove);

	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override;

	// --- Not called yet ---
	void SetBarID(int inBarID) { m_BarID = inBarID; }

protected:
	InfoHandle CreateTraversingInfo() override;
	bool HandlePreparing(TraversingInfo& ioInfo) override;
	bool HandleStartBar(TraversingInfo& ioInfo) override;
	bool HandleBar(TraversingInfo& ioInfo) override;
	void Release(TraversingInfo& ioInfo) override;

private:
	static const BarAnimationLink* FindAt(const engine::Vector3& inPosition);

	int m_BarID = 1; // the animator's ID for its height
	float m_AngleTolerance = 0.15707964f;
};

// Lets bodies step off a ledge.
class FallLink final : public AnimatorLink
{
public:
	void HandleCreated() override { m_Forward = Holder().Forward(); }

	// Whether a character there is more than a metre above the ground. Clients only get positions. Returns false in the
	// sky, where dead bots are kept.
	static bool IsFallingAt(const engine::Vector3& inPosition);

protected:
	engine::Task Traverse(InfoHandle inInfo) override;

private:
	engine::Vector3 m_Forward;
};
