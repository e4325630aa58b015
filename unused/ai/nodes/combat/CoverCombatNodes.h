#pragma once

#include "game/ai/cover/MoveToCoverNodes.h"
#include "game/ai/nodes/combat/ReloadNodes.h"

// Behaviour nodes for soldiers in cover, beyond plain shooting. The game's own brain manager doesn't register them.

// Wants to move to the linked cover if that is better for shooting.
class DesireMoveToLinkedCover final : public HumanDesire
{
public:
	DesireMoveToLinkedCover(int inDesireValue, BaseMemory& inMemory)
	    : HumanDesire(inMemory), m_Desirability(inDesireValue)
	{
	}

	void OnDeactivate() override;
	void OnDesireWin() override;
	void OnDesireLost() override { m_HoldDesirabilityTimeStamp = -1.0; }
	void OnTick(float inBrainDeltaTime) override;

private:
	int m_Desirability;
	Cover::CoverDataList m_CachedResults; // of the better cover
	engine::Ref<GroundCover> m_SelectedBetterCover;
	double m_HoldDesirabilityTimeStamp = 0.0;
	double m_ZeroDesirabilityTimeStamp = 0.0;
};

class BehaviorMoveToLinkedCover final : public HumanBehavior
{
public:
	explicit BehaviorMoveToLinkedCover(BaseMemory& inMemory) : HumanBehavior(inMemory) {}

	void OnActivate() override;
	void OnDeactivate() override;
	void OnTick(float inBrainDeltaTime) override;

private:
	engine::Vector3 m_CoverPosition;
};

// Looks for another cover once a close enemy has faced the character for a second.
class DesireMoveToCoverWhenAttacked final : public DesireMoveToCover
{
public:
	DesireMoveToCoverWhenAttacked(const Settings& inSettings, float inMinimalDistanceToRun, BaseMemory& inMemory)
	    : DesireMoveToCover(inSettings, inMemory), m_MinimalDistanceToRun(inMinimalDistanceToRun)
	{
	}

	void OnDeactivate() override;
	void OnDesireLost() override;
	void OnTick(float inBrainDeltaTime) override;

protected:
	void SearchCover(Cover* inOldCover, bool inIgnoreEnemy, bool inIsAfterNearSafe) override;

private:
	bool CanRunAway();

	float m_MinimalDistanceToRun;
	double m_LookingAtMeTimeStamp = -1.0;
	double m_RecoverTimeStamp = -1.0;
};

// Wants to throw a grenade out of its cover. Only one soldier of a squad does so at a time.
class DesireSoldierCoverFireOrGrenade final : public HumanDesire
{
public:
	DesireSoldierCoverFireOrGrenade(int inDesireValue, int inDesireValueInAction, BaseMemory& inMemory)
	    : HumanDesire(inMemory), m_Desirability(inDesireValue), m_DesirabilityInAction(inDesireValueInAction)
	{
	}

	void OnActivate() override;
	void OnDesireWin() override;
	void OnDesireLost() override;
	void OnTick(float inBrainDeltaTime) override;

private:
	int Evaluate();
	bool TryThrowAtTargetDirectly();

	int m_Desirability;
	int m_DesirabilityInAction;
	double m_NextCoverActionTimeStamp = 0.0;
	double m_HoldInActionDesirabilityTimeStamp = -1.0;
	double m_AvailableTimeStamp = -1.0;
};

// Turns, leans out and throws.
class BehaviorSoldierCoverFireOrGrenade final : public HumanBehavior
{
public:
	explicit BehaviorSoldierCoverFireOrGrenade(BaseMemory& inMemory) : HumanBehavior(inMemory) {}

	void OnActivate() override;
	void OnDeactivate() override;
	void OnTick(float inBrainDeltaTime) override;

private:
	enum class ActionPhase
	{
		PhaseTurnAtTarget = 0,
		PhaseLean = 1,
		PhaseShootAtTarget = 2,
		PhaseFinished = 3,
		PhaseStopThrowing = 4
	};

	void TurnAtTarget();
	void Lean();
	int GetPose() const;

	double m_StopActionTimeStamp = 0.0;
	engine::Vector3 m_TargetPosition;
	ActionPhase m_ActionActionPhase = ActionPhase::PhaseTurnAtTarget;
};

class BehaviorSoldierIdleInCover final : public HumanBehavior
{
public:
	BehaviorSoldierIdleInCover(BaseMemory& inMemory, bool inSetupAim) : HumanBehavior(inMemory), m_SetupAim(inSetupAim)
	{
	}

	void OnDeactivate() override;
	void OnTick(float inBrainDeltaTime) override;

private:
	void CallOut();

	bool m_SetupAim;
	double m_NextAudioEventTimeStamp = 0.0;
	std::vector<DistanceInfo> m_CachedDistanceInfo;
};

// Stays up to three seconds in a cover: the longer, the farther away the enemy is.
class DesireStayInCover final : public HumanDesire
{
public:
	DesireStayInCover(int inDesireValue, BaseMemory& inMemory) : HumanDesire(inMemory), m_Desirability(inDesireValue) {}

	void OnDesireWin() override;
	void OnTick(float inBrainDeltaTime) override;

private:
	float DistanceToTarget() const;

	int m_Desirability;
	double m_HoldDesirabilityTimeStamp = 0.0;
	double m_ZeroDesirabilityTimeStamp = 0.0;
};

class BehaviorStayInCover final : public HumanBehavior
{
public:
	explicit BehaviorStayInCover(BaseMemory& inMemory) : HumanBehavior(inMemory) {}

	void OnDeactivate() override;
	void OnTick(float inBrainDeltaTime) override;
};

// Makes a lying character stand up at random, unless its destination is near.
class DesireStandUp final : public HumanDesire
{
public:
	DesireStandUp(int inDesireValue, int inDesireValueWhileStandingUp, BaseMemory& inMemory)
	    : HumanDesire(inMemory), m_Desirability(inDesireValue), m_DesirabilityStandingUp(inDesireValueWhileStandingUp)
	{
	}

	void OnActivate() override;
	void OnTick(float inBrainDeltaTime) override;

private:
	bool WantsToStandUp() const;

	int m_Desirability;
	int m_DesirabilityStandingUp;
	double m_AvailableInTimeStamp = 0.0;
};

// Requests a reload for longer than in the open, and doesn't stop shooting.
class BehaviorReloadInCover final : public BehaviorReload
{
public:
	using BehaviorReload::BehaviorReload;

	void OnActivate() override { RequestReload(1.5); }
};
