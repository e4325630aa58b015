#include "game/ai/nodes/combat/ShootNodes.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/physics/CharacterController.h"
#include "game/ai/cover/GroundCover.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/nodes/combat/ShootInCoverNodes.h"
#include "game/ai/nodes/objectives/AIUtils.h"
#include "game/ai/nodes/reactions/AIThrowableHelper.h"
#include "game/ai/nodes/tutorial/AITutorialUtils.h"
#include "game/fx/impacts/SoundParticleMaterial.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/match/tutorial/GameModeTutorial.h"

#include <algorithm>

using engine::Vector3;
using MoveSpeed = EnemyDefs::ActualHumanMoveSpeed;

namespace
{

// In the tutorial, bots are slow enough to follow with the eyes.
MoveSpeed SpeedFor(MoveSpeed inOtherwise)
{
	return AITutorialUtils::IsTutorialActive() ? MoveSpeed::ReallySlow : inOtherwise;
}

} // namespace

bool DesireSoldierAttackShoot::HasTarget() const
{
	return m_HumanMemory.Targets.RecommendedTarget.Get() != nullptr;
}

bool DesireSoldierAttackShoot::IsAttacking() const
{
	return Resources()->IsAttacking.GetValue() == EnemyDefs::AttackType::Shoot;
}

bool DesireSoldierAttackShoot::TutorialStateAllowsShooting()
{
	const auto* const tutorial = dynamic_cast<const GameModeTutorial*>(GameManager::CurrentGameMode());
	return tutorial != nullptr && tutorial->CanAIShoot();
}

bool DesireSoldierAttackShoot::GameStateAllowsShooting()
{
	return GameModeBase::AllowsShooting();
}

bool DesireSoldierAttackShoot::CanShoot()
{
	// While a character vaults over a bar, its gun points at the ground.
	if (Resources() == nullptr || Resources()->IsReactingOnFlash.GetValue() ||
	    m_HumanMemory.Script.IsBarAnimationRunning)
	{
		return false;
	}
	Resource<double>& nextAllowed = Resources()->NextAllowedShootingAfterGrenadeThrowTimestamp;
	if (nextAllowed.GetValue() != NO_TIME_STAMP && engine::Time::Now() < nextAllowed.GetValue())
	{
		return false;
	}
	TryWrite(nextAllowed, NO_TIME_STAMP);
	return !Resources()->IsReloading.GetValue() &&
	       (!AITutorialUtils::IsTutorialActive() || TutorialStateAllowsShooting()) && GameStateAllowsShooting();
}

void DesireSoldierAttackShoot::OnTick(float)
{
	m_ActualDesirability = 0;
	if (CanShoot())
	{
		m_ActualDesirability = IsAttacking() ? m_DesirabilityAttacking : HasTarget() ? m_Desirability : 0;
	}
}

void BehaviorSoldierAttackShoot::OnActivate()
{
	m_NextShootingTimeStamp = engine::Time::Now();
}

void BehaviorSoldierAttackShoot::OnDeactivate()
{
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->AttackShoot, false);
		if (!m_HumanMemory.Targets.RecommendedTarget)
		{
			TryWrite(Resources()->LookTransform, nullptr);
		}
	}
	m_EndOfShootingTimeStamp = 0.0;
	m_NextShootingTimeStamp = 0.0;
	m_BurstTarget = nullptr;
}

Vector3 BehaviorSoldierAttackShoot::GetShootDirY0(const Vector3& inFrom, const engine::SceneObject& inTarget)
{
	return FlatDirection(inTarget.Position() - inFrom);
}

bool BehaviorSoldierAttackShoot::CanShoot(const Vector3& inForward, const Vector3& inShootForward, bool inIsNear)
{
	return engine::Dot(inForward, inShootForward) > (inIsNear ? 0.8f : 0.92f);
}

void BehaviorSoldierAttackShoot::OnTick(float)
{
	constexpr double ENEMY_MEMORY_SECONDS = 1.5;
	if (Resources() == nullptr || !m_HumanMemory.RootTransform || !LockLookAndShot())
	{
		return;
	}
	HumanResources& resources = *Resources();
	const Target target = GetTarget();
	const engine::SceneObject* const shootAt =
	    target.Brain != nullptr ? target.Brain->Memory().GetShootAtTransform() : nullptr;
	if (shootAt == nullptr)
	{
		resources.LookTransform.SetValue(nullptr, this);
		HoldFire();
		ResumeMoveSpeed();
		return;
	}
	if (!target.IsFar || !target.IsObstructed)
	{
		TurnTo(*shootAt);
	}
	else if (!AIUtils::HasJustSeenEnemy(resources, ENEMY_MEMORY_SECONDS))
	{
		// Lets the legs choose the view. Otherwise the character would run backwards, looking at a distant enemy behind
		// walls.
		resources.LookTransform.TryToUnlock(this);
	}
	if (!target.IsFar && !target.IsObstructed)
	{
		BehaviorSoldierAttackShootInCover::HandleTargetSpotted(m_HumanMemory);
		target.Brain->Memory().LastSeenPosition = shootAt->Position();
	}

	if (target.IsObstructed || !resources.Aim.GetValue())
	{
		HoldFire();
		ResumeMoveSpeed();
		return;
	}
	// Another node may still make the legs run. With an enemy in sight, the body walks and keeps aiming.
	LockAndSet(resources.MoveSpeed, SpeedFor(MoveSpeed::Slow));
	if (!HasReacted())
	{
		HoldFire();
	}
	else if (IsPausing())
	{
		m_EndOfShootingTimeStamp = 0.0;
		HoldFire();
	}
	else
	{
		Fire(target, *shootAt);
	}
}

// Reaction time: a bot doesn't fire at the very moment when an enemy comes round a corner.
bool BehaviorSoldierAttackShoot::HasReacted()
{
	constexpr double ALERT_SECONDS = 2.0; // seconds
	const double now = engine::Time::Now();
	HumanResources& resources = *Resources();
	const double seen = resources.EnemySeenTimeStamp.GetValue();
	if (seen < 0.0 || now - seen > ALERT_SECONDS)
	{
		TryWrite(resources.HasReactedTimeStamp, now + engine::Random::Range(0.1f, 0.35f));
	}
	TryWrite(resources.EnemySeenTimeStamp, now);
	return now >= resources.HasReactedTimeStamp.GetValue();
}

float BehaviorSoldierAttackShoot::SightRange() const
{
	return AIUtils::IsUnderFire(*Resources()) ? RETURN_FIRE_RANGE : FIRE_RANGE;
}

bool BehaviorSoldierAttackShoot::IsPausing()
{
	const double now = engine::Time::Now();
	return m_EndOfShootingTimeStamp < now && now < m_NextShootingTimeStamp;
}

void BehaviorSoldierAttackShoot::TurnTo(const engine::SceneObject& inShootAt)
{
	HumanResources& resources = *Resources();
	if (HasLineOfSight(ChestPositionOf(m_HumanMemory), inShootAt.Position(), STATIC_SIGHT_LAYERS))
	{
		resources.LookTransform.SetValue(const_cast<engine::SceneObject&>(inShootAt), this);
	}
	else if (m_HumanMemory.Targets.RecommendedTarget)
	{
		LookAlongCover();
	}
	TryWrite(resources.Aim, true);
}

// Looks along the cover, to the side where the enemy is.
void BehaviorSoldierAttackShoot::LookAlongCover()
{
	HumanResources& resources = *Resources();
	const GroundCover* cover = m_HumanMemory.Targets.RecommendedCover.Value().Get();
	cover = cover != nullptr ? cover : resources.LatestCover.GetValue().Get();
	const Vector3 right = cover != nullptr ? cover->Holder().Right() : Vector3::Zero();
	const Vector3 enemy = RootPositionOf(m_HumanMemory.Targets.RecommendedTarget->Memory());
	const Vector3 way = (enemy - RootPositionOf(m_HumanMemory)).Normalized();
	resources.LookTransform.SetValue(nullptr, this);
	TryWrite(resources.LookDirection, right * engine::Dot(way, right));
}

void BehaviorSoldierAttackShoot::Fire(const Target& inTarget, const engine::SceneObject& inShootAt)
{
	constexpr float MIN_TRACKING_DOT = 0.6f; // cosine: the arms can aim this far sideways
	constexpr float MIN_FIRING_DOT = 0.75f;  // cosine: starts while the feet still turn
	const Vector3 forward = m_HumanMemory.RootTransform->Forward();
	const Vector3 way = GetShootDirY0(RootPositionOf(m_HumanMemory), inShootAt);
	// A burst may follow its target farther to the side than it can start.
	if (engine::Dot(forward, way) < (Resources()->AttackShoot.GetValue() ? MIN_TRACKING_DOT : MIN_FIRING_DOT))
	{
		HoldFire();
		return;
	}
	const bool isClear =
	    BehaviorSoldierAttackShootInCover::HasClearSight(m_CachedResult, m_HumanMemory, forward, *inTarget.Brain);
	HandleTimes(isClear);
	if (!isClear)
	{
		HoldFire();
		return;
	}
	Resources()->AttackShoot.SetValue(true, this);
	if (m_HumanMemory.HumanBrain && m_HumanMemory.HumanBrain->TeamMemory != nullptr)
	{
		m_HumanMemory.HumanBrain->TeamMemory->m_LastShotTimeStamp = engine::Time::Now();
	}
}

void BehaviorSoldierAttackShoot::HoldFire()
{
	Resources()->AttackShoot.SetValue(false, this);
}

void BehaviorSoldierAttackShoot::ResumeMoveSpeed()
{
	const bool mayRun = AIThrowableHelper::CanMoveFastAfterThrowingObject(m_HumanMemory);
	TryWrite(Resources()->MoveSpeed, SpeedFor(mayRun ? MoveSpeed::Fast : MoveSpeed::Slow));
}

void BehaviorSoldierAttackShoot::HandleTimes(bool inCanShoot)
{
	if (inCanShoot && m_EndOfShootingTimeStamp <= 0.0)
	{
		m_EndOfShootingTimeStamp = engine::Time::Now() + engine::Random::Range(2.0f, 3.0f);
		m_NextShootingTimeStamp = m_EndOfShootingTimeStamp + engine::Random::Range(0.1f, 0.5f) + m_DelayBeforeShoot;
	}
}

bool BehaviorSoldierAttackShoot::IsMine(const DistanceInfo& inEntry)
{
	return inEntry.Brain()->Type == GameDefs::EnemyType::TripMine;
}

BehaviorSoldierAttackShoot::Target
BehaviorSoldierAttackShoot::ChooseTarget(const HumanMemory& inMemory, TeamAIManager::DistanceList& outNearestFirst,
                                         bool (*inIsNoTarget)(const DistanceInfo&),
                                         const std::function<BasicBrain*()>& inFind)
{
	constexpr float FAR_ENEMY_RANGE2 = 17.0f * 17.0f;
	constexpr float NEAR_ENEMY_RANGE2 = 2.0f * 2.0f;
	Target target;
	outNearestFirst.clear();
	if (const TeamAIManager* const manager = TeamAIManager_Component::Instance())
	{
		manager->GetMyEnemiesInRange(inMemory.AI_ID.Side, *inMemory.RootTransform, TeamAIManager::NO_LIMIT,
		                             outNearestFirst);
	}
	std::erase_if(outNearestFirst, inIsNoTarget);
	if (outNearestFirst.empty())
	{
		return target;
	}
	std::sort(outNearestFirst.begin(), outNearestFirst.end(),
	          [](DistanceInfo& inA, DistanceInfo& inB) { return inA.Distance2() < inB.Distance2(); });
	DistanceInfo& nearest = outNearestFirst.front();
	target.IsFar = nearest.Distance2() > FAR_ENEMY_RANGE2;
	// A near enemy that isn't behind a wall is the target. Otherwise `inFind` searches for one.
	const engine::SceneObject* const shootAt = nearest.Brain()->Memory().GetShootAtTransform();
	target.IsNear = nearest.Distance2() <= NEAR_ENEMY_RANGE2 && nearest.Brain()->IsAlive() && shootAt != nullptr &&
	                HasLineOfSight(ChestPositionOf(inMemory), shootAt->Position(), STATIC_SIGHT_LAYERS);
	target.Brain = target.IsNear ? nearest.Brain() : inFind();
	target.IsObstructed = target.Brain == nullptr;
	if (target.IsObstructed)
	{
		target.Brain = nearest.Brain();
	}
	return target;
}

BehaviorSoldierAttackShoot::Target BehaviorSoldierAttackShoot::GetTarget()
{
	const Target target = ChooseTarget(m_HumanMemory, m_CachedResult, &IsMine, [this] {
		BasicBrain* const former = KeepBurstTarget();
		return former != nullptr ? former : GetNotObstructedBrain();
	});
	if (!target.IsObstructed && target.Brain != m_BurstTarget.Get())
	{
		m_BurstTarget = target.Brain;
		m_LastSightTimeStamp = engine::Time::Now();
	}
	return target;
}

// A burst stays on its target, and goes on for a moment after losing sight of it.
BasicBrain* BehaviorSoldierAttackShoot::KeepBurstTarget()
{
	constexpr double LOST_TARGET_SECONDS = 0.6; // seconds
	const auto entry = std::find_if(m_CachedResult.begin(), m_CachedResult.end(), [this](const DistanceInfo& inEntry) {
		return inEntry.Brain() == m_BurstTarget.Get();
	});
	if (!Resources()->AttackShoot.GetValue() || entry == m_CachedResult.end() || !entry->Brain()->IsAlive())
	{
		return nullptr;
	}
	TeamAIManager::DistanceList alone{*entry};
	if (FindInSight(alone, GetSightOrigin(), SightRange()) != nullptr)
	{
		m_LastSightTimeStamp = engine::Time::Now();
	}
	return engine::Time::Now() - m_LastSightTimeStamp < LOST_TARGET_SECONDS ? entry->Brain() : nullptr;
}

// Returns the nearest visible enemy, or nullptr.
BasicBrain* BehaviorSoldierAttackShoot::GetNotObstructedBrain()
{
	return FindInSight(m_CachedResult, GetSightOrigin(), SightRange());
}

Vector3 BehaviorSoldierAttackShoot::GetSightOrigin() const
{
	constexpr float LOOK_AHEAD = 0.2f; // seconds
	Vector3 origin = ChestPositionOf(m_HumanMemory);
	if (m_HumanMemory.CharacterController)
	{
		// While the body moves backwards, tests from where it will be soon.
		const Vector3 step = m_HumanMemory.CharacterController->Velocity() * LOOK_AHEAD;
		origin += engine::Dot(step, m_HumanMemory.RootTransform->Forward()) < 0.0f ? step : Vector3::Zero();
	}
	return origin;
}

BasicBrain* BehaviorSoldierAttackShoot::FindInSight(TeamAIManager::DistanceList& inNearestFirst,
                                                    const Vector3& inOrigin, float inFarthest)
{
	constexpr float RAY_START = 0.2f; // metres, outside the own body
	for (DistanceInfo& entry : inNearestFirst)
	{
		const engine::SceneObject* const shootAt = entry.Brain()->Memory().GetShootAtTransform();
		if (shootAt == nullptr || !entry.Brain()->IsAlive())
		{
			continue;
		}
		const Vector3 way = shootAt->Position() - inOrigin;
		if (way.Length() > inFarthest)
		{
			return nullptr;
		}
		const Vector3 direction = way.Normalized();
		const auto hit = RaycastThroughGlass({inOrigin + direction * RAY_START, direction}, way.Length(), SIGHT_LAYERS);
		if ((!hit || entry.Distance() < hit->Distance + RAY_START) &&
		    !HasBulletOnlyObstacle(inOrigin, shootAt->Position()))
		{
			return entry.Brain();
		}
	}
	return nullptr;
}
