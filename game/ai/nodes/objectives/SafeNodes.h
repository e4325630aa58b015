#pragma once

#include "game/ai/nodes/HumanNodes.h"
#include "game/ai/nodes/objectives/AIUtils.h"
#include "game/ai/nodes/objectives/MoveToSafeNodes.h"
#include "game/match/heist/Drill.h"

// Wants to place, repair or jam a drill.
class DesireDrillSafe final : public HumanDesire
{
public:
	DesireDrillSafe(int inDesireValue, int inDesireValueWhileDrilling, BaseMemory& inMemory)
	    : HumanDesire(inMemory), m_Desirability(inDesireValue), m_DesirabilityDrilling(inDesireValueWhileDrilling)
	{
	}

	static bool ShouldDrill(MultiplayerDefs::Side inSide, const Drill& inDrill);

	void OnDesireWin() override;
	void OnDesireLost() override;
	void OnTick(float inBrainDeltaTime) override;

private:
	int m_Desirability;
	int m_DesirabilityDrilling;
	AIUtils::RookieThrottle m_RookieThrottle;
};

// Stands at the drill and looks at it. The drill itself detects who works there.
class BehaviorDrillSafe final : public HumanBehavior
{
public:
	explicit BehaviorDrillSafe(BaseMemory& inMemory) : HumanBehavior(inMemory) {}

	void OnTick(float inBrainDeltaTime) override;
};

// Enables a branch of the tree in matches of beginners only.
class DesireIsInRookieMode final : public DesireBase
{
public:
	explicit DesireIsInRookieMode(int inDesireValue) : m_Desirability(inDesireValue) {}

	void OnTick(float inBrainDeltaTime) override;

private:
	int m_Desirability;
};

// Wants to stay at its safe for a while.
class DesireGuardSafe final : public HumanDesire
{
public:
	DesireGuardSafe(int inDesireValue, int inDesireValueWhileGuarding, BaseMemory& inMemory)
	    : HumanDesire(inMemory), m_Desirability(inDesireValue), m_DesirabilityGuarding(inDesireValueWhileGuarding)
	{
	}

	static bool IsDrillInteresting(const Drill& inDrill, MultiplayerDefs::Side inSide);

	void OnDesireWin() override;
	void OnDesireLost() override;
	void OnTick(float inBrainDeltaTime) override;

private:
	int m_Desirability;
	int m_DesirabilityGuarding;
};

// Guards a safe for some time, and looks around meanwhile.
class BehaviorGuardSafe final : public HumanBehavior
{
public:
	explicit BehaviorGuardSafe(BaseMemory& inMemory) : HumanBehavior(inMemory) {}

	void OnDeactivate() override;
	void OnTick(float inBrainDeltaTime) override;

private:
	void EndGuard();
	void LookRound();

	double m_GuardingStopTimeStamp = -1.0; // -1: not guarding
	double m_NextLookTimeStamp = 0.0;
	engine::Vector3 m_Look;
};

// Makes a detour to a nearby safe that needs the character.
class DesireMoveToNearSafe final : public HumanDesire
{
public:
	DesireMoveToNearSafe(int inDesireValue, BaseMemory& inMemory) : HumanDesire(inMemory), m_Desirability(inDesireValue)
	{
	}

	void OnDesireWin() override;
	void OnDesireLost() override;
	void OnTick(float inBrainDeltaTime) override;

private:
	bool IsDrillInteresting(const Drill& inDrill) const;
	void StopAtLostSafe();

	int m_Desirability;
	AIUtils::RookieThrottle m_RookieThrottle;
};

class BehaviorMoveNearToSafe final : public BehaviorGoToSafe
{
public:
	using BehaviorGoToSafe::BehaviorGoToSafe;

	void OnTick(float inBrainDeltaTime) override;
};
