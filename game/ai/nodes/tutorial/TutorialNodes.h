#pragma once

#include "game/ai/cover/MoveToCoverNodes.h"
#include "game/ai/nodes/moving/MoveToTargetNodes.h"
#include "game/ai/nodes/objectives/GoBackNodes.h"
#include "game/match/tutorial/GameModeTutorial.h"

// Behaviour nodes that keep the tutorial's bots within the circle of their stage, and let them walk about in it.
// Outside the tutorial, they have no effect.

class DesireIsInTutorial : public DesireBase
{
public:
	DesireIsInTutorial(int inDesireValue, BaseMemory&) : m_Desirability(inDesireValue) {}

	void OnTick(float inBrainDeltaTime) override;

private:
	int m_Desirability;
};

// Active during one scene of the tutorial, given by its number from 0 to 4.
class DesireIsSelectedGivenTutorialScene final : public DesireBase
{
public:
	DesireIsSelectedGivenTutorialScene(int inDesireValue, int inScene) : m_Desirability(inDesireValue)
	{
		SetState(inScene);
	}

	void SetState(int inScene);
	std::string ToString() const;
	void OnTick(float inBrainDeltaTime) override;

private:
	int m_Desirability;
	GameModeTutorial::TutorialModeState m_SelectedState = GameModeTutorial::TutorialModeState::Unknown;
};

class DesireMoveBetweenPointsInTutorial final : public HumanDesire
{
public:
	DesireMoveBetweenPointsInTutorial(int inDesireValue, BaseMemory& inMemory)
	    : HumanDesire(inMemory), m_Desirability(inDesireValue)
	{
	}

	void OnDesireWin() override;
	void OnTick(float inBrainDeltaTime) override;

private:
	int m_Desirability;
};

// Wants to return into the circle.
class DesireMoveToTutorialPivot final : public HumanDesire
{
public:
	DesireMoveToTutorialPivot(int inDesireValue, BaseMemory& inMemory)
	    : HumanDesire(inMemory), m_Desirability(inDesireValue)
	{
	}

	void OnTick(float inBrainDeltaTime) override;

private:
	int m_Desirability;
};

// Ignores covers outside the circle.
class DesireMoveToCoverInTutorial final : public DesireMoveToCover
{
public:
	using DesireMoveToCover::DesireMoveToCover;

protected:
	void FilterCovers(Results& ioResults) override;
};

class DesireMoveToTargetInTutorial final : public DesireMoveToTarget
{
public:
	using DesireMoveToTarget::DesireMoveToTarget;

protected:
	void MoveToStop() override;
};

class DesireGoBackInTutorial final : public DesireGoBack
{
public:
	using DesireGoBack::DesireGoBack;
};

// --- Behaviours ---

class BehaviorLookAtEnemy final : public HumanBehavior
{
public:
	explicit BehaviorLookAtEnemy(BaseMemory& inMemory) : HumanBehavior(inMemory) {}
	void OnTick(float inBrainDeltaTime) override;
};

class BehaviorMoveBetweenPointsInTutorial final : public HumanBehavior
{
public:
	explicit BehaviorMoveBetweenPointsInTutorial(BaseMemory& inMemory) : HumanBehavior(inMemory) {}
	void OnTick(float inBrainDeltaTime) override;

private:
	std::vector<engine::Vector3> m_MoveBetweenPoints; // of the stage in which it began
	std::size_t m_IndexOfCurrentTarget = 0;
};

class BehaviorMoveToTutorialPivot final : public HumanBehavior
{
public:
	explicit BehaviorMoveToTutorialPivot(BaseMemory& inMemory) : HumanBehavior(inMemory) {}
	void OnTick(float inBrainDeltaTime) override;
};

// Goes to the pivot of the stage in which it began.
class BehaviorReturnToTutorialOrigin final : public HumanBehavior
{
public:
	explicit BehaviorReturnToTutorialOrigin(BaseMemory& inMemory) : HumanBehavior(inMemory) {}
	void OnTick(float inBrainDeltaTime) override;

private:
	engine::Ref<engine::SceneObject> m_Pivot;
};

class BehaviorStopMovementInTutorial final : public HumanBehavior
{
public:
	explicit BehaviorStopMovementInTutorial(BaseMemory& inMemory) : HumanBehavior(inMemory) {}
	void OnTick(float inBrainDeltaTime) override;
};

class BehaviorGoBackInTutorial final : public BehaviorGoBack
{
public:
	using BehaviorGoBack::BehaviorGoBack;

protected:
	void SetMovementPosition(Resource<engine::Vector3>& ioMovePosition, const engine::Vector3& inTarget) override;
};

class BehaviorMoveToTargetInTutorial final : public BehaviorMoveToTarget
{
public:
	using BehaviorMoveToTarget::BehaviorMoveToTarget;

protected:
	void SetMovePosition(const HumanMemory* inEnemy) override;
};
