#pragma once

#include "game/ai/nodes/HumanNodes.h"

// Wants to reload when the magazine is empty: for a short time, and again after a tick's pause. Without an enemy in
// sight, it also reloads a magazine that is less than half full.
class DesireReload final : public HumanDesire
{
public:
	DesireReload(int inDesireValue, int inDesireValueWhileReloading, BaseMemory& inMemory)
	    : HumanDesire(inMemory), m_Desirability(inDesireValue), m_DesirabilityReloading(inDesireValueWhileReloading)
	{
	}

	void OnTick(float inBrainDeltaTime) override;

private:
	bool IsWindowOpen();
	bool IsQuiet();
	void WalkSlowly();

	int m_Desirability;
	int m_DesirabilityReloading;
	double m_ReloadEnabledTimestamp = -1.0;
	int m_LastScore = -1;
	std::vector<DistanceInfo> m_CachedDistanceInfo;
};

// Wants to reload in a cover, as long as no enemy is near.
class DesireReloadInCover final : public HumanDesire
{
public:
	DesireReloadInCover(int inDesireValue, int inDesireValueWhileReloading, BaseMemory& inMemory)
	    : HumanDesire(inMemory), m_Desirability(inDesireValue), m_DesirabilityReloading(inDesireValueWhileReloading)
	{
	}

	void OnTick(float inBrainDeltaTime) override;

private:
	int m_Desirability;
	int m_DesirabilityReloading;
	std::vector<DistanceInfo> m_CachedDistanceInfo;
};

// Stops shooting and requests a reload.
class BehaviorReload : public HumanBehavior
{
public:
	explicit BehaviorReload(BaseMemory& inMemory) : HumanBehavior(inMemory) {}

	void OnActivate() override;
	void OnDeactivate() override;
	void OnTick(float inBrainDeltaTime) override;

protected:
	void RequestReload(double inSeconds);

private:
	void KeepEyesOnEnemy();

	double m_StopReloadingTimeStamp = 0.0;
	std::vector<DistanceInfo> m_Enemies;
};
