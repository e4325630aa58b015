#pragma once

#include "game/ai/nodes/HumanNodes.h"

// Wants to retreat from an enemy who is too close, for a few seconds at a time.
class DesireGoBack : public HumanDesire
{
public:
	DesireGoBack(int inDesireValue, int inDesireValueWhileMoving, BaseMemory& inMemory)
	    : HumanDesire(inMemory), m_Desirability(inDesireValue), m_DesirabilityWhileMoving(inDesireValueWhileMoving)
	{
	}

	void OnDesireWin() override;
	void OnDesireLost() override;
	void OnTick(float inBrainDeltaTime) override;

protected:
	int m_Desirability;
	int m_DesirabilityWhileMoving;

private:
	bool IsRunning() const { return m_LastWinTimestamp > m_LastLooseTimestamp; }
	bool IsTimeToRest() const;
	bool IsAtSafe() const;

	double m_LastWinTimestamp = -1.0;
	double m_LastLooseTimestamp = -1.0;
};

// Backs away and keeps looking at the enemy.
class BehaviorGoBack : public HumanBehavior
{
public:
	explicit BehaviorGoBack(BaseMemory& inMemory) : HumanBehavior(inMemory) {}

	void OnActivate() override;
	void OnTick(float inBrainDeltaTime) override;

protected:
	virtual void SetMovementPosition(Resource<engine::Vector3>& ioMovePosition, const engine::Vector3& inTarget);

private:
	void UpdateMovePosition(const HumanMemory& inEnemy);
	engine::Vector3 FindRetreat(const HumanMemory& inEnemy) const;
	engine::Vector3 FindHiddenPlace(const engine::Vector3& inEnemyChest) const;
	std::vector<engine::Vector3> GetPositionsAwayFrom(const HumanMemory& inEnemy) const;

	engine::Vector3 m_LastFurthestPoint; // zero: none
	int m_FrameCounter = 0;
};
