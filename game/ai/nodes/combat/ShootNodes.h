#pragma once

#include "game/ai/framework/TeamAIManager.h"
#include "game/ai/nodes/HumanNodes.h"

#include <functional>

// Wants to shoot whenever there is an enemy and nothing forbids it.
class DesireSoldierAttackShoot : public HumanDesire
{
public:
	DesireSoldierAttackShoot(int inDesireValue, int inDesireValueWhileAttacking, BaseMemory& inMemory)
	    : HumanDesire(inMemory), m_Desirability(inDesireValue), m_DesirabilityAttacking(inDesireValueWhileAttacking)
	{
	}

	void OnTick(float inBrainDeltaTime) override;

	static bool TutorialStateAllowsShooting();
	static bool GameStateAllowsShooting();

protected:
	virtual bool HasTarget() const;
	virtual bool IsAttacking() const;

private:
	bool CanShoot();

	int m_Desirability;
	int m_DesirabilityAttacking;
};

// Fights in the open: turns to the nearest enemy that can be hit, and fires in bursts.
class BehaviorSoldierAttackShoot final : public HumanBehavior
{
public:
	static constexpr float DEFAULT_DELAY_BEFORE_SHOOT = 0.5f; // seconds

	BehaviorSoldierAttackShoot(BaseMemory& inMemory, float inDelayBeforeShoot)
	    : HumanBehavior(inMemory), m_DelayBeforeShoot(inDelayBeforeShoot)
	{
	}

	void OnActivate() override;
	void OnDeactivate() override;
	void OnTick(float inBrainDeltaTime) override;

	// Returns the horizontal direction from inFrom to the target.
	static engine::Vector3 GetShootDirY0(const engine::Vector3& inFrom, const engine::SceneObject& inTarget);
	// Whether the body is turned far enough towards its target.
	static bool CanShoot(const engine::Vector3& inForward, const engine::Vector3& inShootForward, bool inIsNear);
	// Maximum range in metres to open fire, and to return it.
	static constexpr float FIRE_RANGE = 20.0f;
	static constexpr float RETURN_FIRE_RANGE = 45.0f;
	// Returns the first of them who can be hit from inOrigin, or nullptr.
	static BasicBrain* FindInSight(TeamAIManager::DistanceList& inNearestFirst, const engine::Vector3& inOrigin,
	                               float inFarthest = FIRE_RANGE);

	static bool IsMine(const DistanceInfo& inEntry);

	struct Target
	{
		BasicBrain* Brain = nullptr;
		bool IsObstructed = true;
		bool IsNear = false; // within arm's reach
		bool IsFar = true;
	};
	// Chooses among all enemies, and lists them in outNearestFirst: an enemy within arm's reach, otherwise the result
	// of `inFind`, otherwise the nearest enemy, marked as obstructed.
	static Target ChooseTarget(const HumanMemory& inMemory, TeamAIManager::DistanceList& outNearestFirst,
	                           bool (*inIsNoTarget)(const DistanceInfo&), const std::function<BasicBrain*()>& inFind);

private:
	Target GetTarget();
	BasicBrain* KeepBurstTarget();
	BasicBrain* GetNotObstructedBrain();
	engine::Vector3 GetSightOrigin() const;
	void TurnTo(const engine::SceneObject& inShootAt);
	void LookAlongCover();
	void Fire(const Target& inTarget, const engine::SceneObject& inShootAt);
	void HoldFire();
	void ResumeMoveSpeed();
	bool IsPausing();
	bool HasReacted();
	float SightRange() const;
	void HandleTimes(bool inCanShoot);

	TeamAIManager::DistanceList m_CachedResult;
	engine::Ref<BasicBrain> m_BurstTarget;
	double m_LastSightTimeStamp = 0.0;     // of the burst's target
	double m_EndOfShootingTimeStamp = 0.0; // of this burst; 0: no burst
	double m_NextShootingTimeStamp = 0.0;
	float m_DelayBeforeShoot; // after each burst
};
