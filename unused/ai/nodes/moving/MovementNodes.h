#pragma once

#include "game/ai/nodes/HumanNodes.h"

// Behaviour nodes for leaps, pursuit and scripted actions. The game's own brain manager doesn't register them.

// Wants to leap at an enemy a few metres ahead, at random.
class DesireJump final : public HumanDesire
{
public:
	struct Settings
	{
		int DesireValue = 0;
		int DesireValueWhileJumping = 0;
		float MinimalRange = 2.0f; // metres
		float MaximalRange = 4.0f;
		float JumpProbability = 1.0f; // per tick
		bool OnlyWhenRunning = false;
	};

	DesireJump(const Settings& inSettings, BaseMemory& inMemory) : HumanDesire(inMemory), m_Settings(inSettings) {}

	void OnDesireWin() override;
	void OnTick(float inBrainDeltaTime) override;

	// Whether the character stands, faces the target, and is at the right distance and height.
	static bool CanDoSpecialAction(const HumanMemory& inMemory, float inMinimalRange, float inMaximalRange,
	                               float inDotLimit, float inHeightLimit);

private:
	int Evaluate() const;

	Settings m_Settings;
	double m_HoldDesirabilityTimeStamp = 0.0;
};

class BehaviorJump final : public HumanBehavior
{
public:
	BehaviorJump(float inMinimalRange, float inMaximalRange, BaseMemory& inMemory)
	    : HumanBehavior(inMemory), m_MinimalRange(inMinimalRange), m_MaximalRange(inMaximalRange)
	{
	}

	void OnActivate() override;
	void OnDeactivate() override;
	void OnTick(float inBrainDeltaTime) override;

private:
	void RandomizeAttack();

	float m_MinimalRange;
	float m_MaximalRange;
	bool m_ProneAllowed = false;
	bool m_OnlyToProne = false;
};

class DesireMoveFollow final : public HumanDesire
{
public:
	DesireMoveFollow(int inDesireValue, BaseMemory& inMemory) : HumanDesire(inMemory), m_Desirability(inDesireValue) {}

	void OnTick(float inBrainDeltaTime) override;

private:
	int m_Desirability;
};

// Goes to the recommended position, or after the enemy, and runs if that is far.
class BehaviorMoveFollow final : public HumanBehavior
{
public:
	BehaviorMoveFollow(BaseMemory& inMemory, float inRangeToSwitchToRun)
	    : HumanBehavior(inMemory), m_RangeToSwitchToRun(inRangeToSwitchToRun)
	{
	}

	void OnActivate() override;
	void OnTick(float inBrainDeltaTime) override;

	// Returns a point at inRadius from the target, on this side of it, where it will be in a second. Far away, returns
	// the target's position.
	static engine::Vector3 GetTargetWithOffser(const engine::Vector3& inPosition, const BasicBrain& inTarget,
	                                           float inRadius);

private:
	void RunWhenFar();

	float m_RangeToSwitchToRun; // metres
};

// Active while the character vaults over a bar.
class DesireBarAnimation final : public HumanDesire
{
public:
	DesireBarAnimation(int inDesireValue, BaseMemory& inMemory) : HumanDesire(inMemory), m_Desirability(inDesireValue)
	{
	}

	void OnTick(float) override
	{
		m_ActualDesirability = m_HumanMemory.Script.IsBarAnimationRunning ? m_Desirability : 0;
	}

private:
	int m_Desirability;
};

// Strikes at an enemy who is waiting on the far side.
class BehaviorBarAnimation final : public HumanBehavior
{
public:
	explicit BehaviorBarAnimation(BaseMemory& inMemory) : HumanBehavior(inMemory) {}

	void OnActivate() override;
	void OnDeactivate() override;
	void OnTick(float inBrainDeltaTime) override;
};

class DesireSideSwitched final : public HumanDesire
{
public:
	DesireSideSwitched(int inDesireValue, BaseMemory& inMemory) : HumanDesire(inMemory), m_Desirability(inDesireValue)
	{
	}

	void OnTick(float) override { m_ActualDesirability = m_HumanMemory.Script.SideSwitched ? m_Desirability : 0; }

private:
	int m_Desirability;
};

// After a change of sides: forgets the enemy and pauses for a moment.
class BehaviorSideSwitched final : public HumanBehavior
{
public:
	explicit BehaviorSideSwitched(BaseMemory& inMemory) : HumanBehavior(inMemory) {}

	void OnActivate() override;
	void OnTick(float inBrainDeltaTime) override;

private:
	double m_HoldTimeStamp = 0.0;
};

class DesireFixWeapon final : public HumanDesire
{
public:
	DesireFixWeapon(int inDesireValue, int inDesireValueWhileFixing, BaseMemory& inMemory)
	    : HumanDesire(inMemory), m_Desirability(inDesireValue), m_DesirabilityWhileFixing(inDesireValueWhileFixing)
	{
	}

	void OnDesireWin() override;
	void OnTick(float inBrainDeltaTime) override;

private:
	int m_Desirability;
	int m_DesirabilityWhileFixing;
	double m_HoldDesirability = 0.0;
};
