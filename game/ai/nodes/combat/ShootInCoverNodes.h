#pragma once

#include "game/ai/cover/Cover.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/ai/nodes/HumanNodes.h"

#include <memory>

// Wants to shoot while it sits in a cover from which an enemy can be hit.
class DesireSoldierAttackShootInCover final : public HumanDesire
{
public:
	DesireSoldierAttackShootInCover(int inDesireValue, int inDesireValueWhileAttacking, BaseMemory& inMemory)
	    : HumanDesire(inMemory), m_Desirability(inDesireValue), m_DesirabilityAttacking(inDesireValueWhileAttacking)
	{
	}

	void OnTick(float inBrainDeltaTime) override;

private:
	bool CanAttack() const;

	int m_Desirability;
	int m_DesirabilityAttacking;
	TeamAIManager::DistanceList m_CachedResult;
};

// Leans out of its cover, or stands up behind it, and fires in bursts.
class BehaviorSoldierAttackShootInCover final : public HumanBehavior
{
public:
	explicit BehaviorSoldierAttackShootInCover(BaseMemory& inMemory) : HumanBehavior(inMemory) {}

	void OnActivate() override;
	void OnDeactivate() override;
	void OnTick(float inBrainDeltaTime) override;

	// Whether no teammate is in the line of fire.
	static bool HasClearSight(TeamAIManager::DistanceList& ioCachedList, const HumanMemory& inHumanMemory,
	                          const engine::Vector3& inForward, const BasicBrain& inEnemy);
	// Calls out an enemy if the squad had lost all enemies before.
	static void HandleTargetSpotted(const HumanMemory& inHumanMemory);
	// Poses are flags of `CoverDefs::CoverPose`.
	static int GetBestCoverPose(const CoverData& inCoverData, const engine::Vector3& inForward,
	                            const engine::Vector3& inCoverForward);
	static EnemyDefs::LeanPose GetLeanPoseFromCoverPose(int inPose, const engine::Vector3& inTargetDirection,
	                                                    const engine::Vector3& inCoverForward);

private:
	using CoverDataList = std::shared_ptr<Cover::CoverDataList>;

	bool ObtainLock();
	const CoverData* GetTarget(bool& outIsNear);
	const CoverData* FindFlankingEnemy(const Cover::CoverDataList& inList) const;
	const CoverData* FindMostValidTarget(const Cover::CoverDataList& inList) const;
	void HandleNoValidCoverData();
	bool TurnAtTarget(const BasicBrain& inTarget, const engine::Vector3& inForward, bool inIsNear,
	                  engine::Vector3& outShootDirection);
	bool SelectBestShootPosition(const engine::Vector3& inForward, const engine::Vector3& inTargetDirection);
	bool HandleSelectedTarget();
	void SetAttackResource(bool inShoot, bool inBlind);

	CoverData m_TargetCoverData; // no target if its brain is null
	double m_NextChangeAllowedTimestamp = 0.0;
	int m_ActualCoverPose = 0;
	double m_PoseTransitionFinishedTimeStamp = 0.0;
	bool m_DoBlindFire = false;
	engine::Ref<BasicBrain> m_SelectedTarget; // of this burst
	double m_EndOfShootingTimeStamp = 0.0;
	double m_NextShootingTimeStamp = 0.0;
	TeamAIManager::DistanceList m_CachedBrains;
};
