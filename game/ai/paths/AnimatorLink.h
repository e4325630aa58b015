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

// What a link tells the path agent that crosses it, each frame; the agent may ask it to stop.
struct TraversingInfoClient
{
	bool m_CanMove = true;
	engine::Vector3 m_Velocity;
	engine::Vector3 m_Direction;
	bool m_WantToRun = true;
};

// One body's crossing of a link.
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

// A link that bodies cross by an animation: they step into the trigger at one of its ends, and the link leads them
// over. Each kind of link has a routine of its own for that.
class AnimatorLink : public engine::NavigationLink
{
public:
	using InfoHandle = std::shared_ptr<TraversingInfo>;

	// Begins at the end whose object is given. None when the agent is crossing already.
	std::shared_ptr<TraversingInfoClient> Traverse(engine::SceneObject& inStartTransform, AIAgentPath& inAgent,
	                                               TraversingInfo::FinishedCallback inFinishedCallback);
	void StopTraverse(AIAgentPath& inAgent);
	void RegisterAgentInTransitionDetectors(AIAgentPath& inAgent);
	void UnregisterAgentInTransitionDetectors(AIAgentPath& inAgent);

	void Apply(bool inForceNewCheck) override;

	static void Describe(engine::TypeDescription& outType);

	void SetDetectors(TransitionDetector* inStart, TransitionDetector* inEnd);

protected:
	virtual InfoHandle CreateTraversingInfo() { return std::make_shared<TraversingInfo>(); }
	// Leads the body over, frame by frame.
	virtual engine::Task Traverse(InfoHandle inInfo) = 0;
	// Somebody wants it to stop, or the body can't go on.
	static bool HasToEnd(const TraversingInfo& inInfo);
	// On the ground, and turned that way.
	static bool CanStartTraverse(const TraversingInfo& inInfo, const engine::Vector3& inStartDirection,
	                             float inAngleTolerance);

private:
	engine::Task RunTraverse(InfoHandle inInfo);

	engine::Ref<TransitionDetector> m_StartTransitionDetector;
	engine::Ref<TransitionDetector> m_EndTransitionDetector; // may be missing
	std::vector<InfoHandle> m_TraversingInfos;
};

// A link that a body crosses in steps, one leap after the other. Others find it dear while somebody keeps using it, and
// nobody starts right behind another.
class AnimationLink : public AnimatorLink
{
public:
	float GetConnectionCostMultiplier(int inOwnerID) override;

	static void Describe(engine::TypeDescription& outType);

protected:
	engine::Task Traverse(InfoHandle inInfo) override;

	virtual void HandleSetup(TraversingInfo&) {}
	// The others tell whether their step is done.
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

// A railing or a low wall, to be vaulted.
class BarAnimationLink final : public AnimationLink
{
public:
	// Who only hears where bodies are sees by himself that one is on its way over a bar: what its animator should know
	// then, else 0.
	static int GetVaultObstacleAt(const engine::Vector3& inPosition);
	// Metres until that one is over the bar, if it moves like that; 0 where none is in its way.
	static float GetRemainingVaultDistance(const engine::Vector3& inPosition, const engine::Vector3& inMove);

	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override;
	void SetBarID(int inBarID) { m_BarID = inBarID; }

protected:
	InfoHandle CreateTraversingInfo() override;
	bool HandlePreparing(TraversingInfo& ioInfo) override;
	bool HandleStartBar(TraversingInfo& ioInfo) override;
	bool HandleBar(TraversingInfo& ioInfo) override;
	void Release(TraversingInfo& ioInfo) override;

private:
	static const BarAnimationLink* FindAt(const engine::Vector3& inPosition);

	int m_BarID = 1; // the animator's name for its height
	float m_AngleTolerance = 0.15707964f;
};

// A ledge, to be stepped off.
class FallLink final : public AnimatorLink
{
public:
	void HandleCreated() override { m_Forward = Holder().Forward(); }

protected:
	engine::Task Traverse(InfoHandle inInfo) override;

private:
	engine::Vector3 m_Forward;
};
