#include "game/ai/nodes/reactions/TripMineNodes.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "game/abilities/deployables/TripMineProjectile.h"
#include "game/ai/nodes/combat/ShootNodes.h"
#include "game/ai/nodes/objectives/AIUtils.h"
#include "game/characters/records/BasicBrain.h"

#include <algorithm>

using engine::Vector3;

namespace
{

constexpr float FARTHEST_MINE = 10.0f;
constexpr float BLAST_REACH = 2.0f;
constexpr float SIGHT_CONE = 0.5f;
constexpr float ABOVE_GROUND = 0.01f;
constexpr int NOTICED_PERCENT = 40;
constexpr float LAST_STEP = 0.5f;
// Metres beyond the blast radius: the character leaves if it is closer than TOO_CLOSE, and waits at SAFE.
constexpr float TOO_CLOSE = 0.4f;
constexpr float SAFE = 1.2f;

} // namespace

void DesireAttackTripMine::OnTick(float)
{
	m_ActualDesirability = 0;
	// During a throw, the new target would get the grenade.
	if (Resources() == nullptr || !m_HumanMemory.RootTransform || Resources()->IsReloading.GetValue() ||
	    engine::Time::Now() < Resources()->NextAllowedShootingAfterGrenadeThrowTimestamp.GetValue() ||
	    !DesireSoldierAttackShoot::GameStateAllowsShooting())
	{
		return;
	}
	BasicBrain* mine = GetTarget();
	if (mine != nullptr && engine::Random::Range(0, 100) < NOTICED_PERCENT && IsSeen(*mine) && !IsAnyFriendClose(*mine))
	{
		m_HumanMemory.Targets.RecommendedTarget = mine;
		m_ActualDesirability = m_Desirability;
	}
}

BasicBrain* DesireAttackTripMine::GetTarget()
{
	const TeamAIManager* manager = TeamAIManager_Component::Instance();
	m_CachedResult.clear();
	if (manager != nullptr)
	{
		manager->GetMyEnemiesInRange(m_HumanMemory.AI_ID.Side, *m_HumanMemory.RootTransform, FARTHEST_MINE,
		                             m_CachedResult);
	}
	std::erase_if(m_CachedResult, [](const DistanceInfo& inEntry) {
		return inEntry.Brain()->Type != GameDefs::EnemyType::TripMine || !inEntry.Brain()->IsAlive();
	});
	const auto nearest =
	    std::min_element(m_CachedResult.begin(), m_CachedResult.end(),
	                     [](DistanceInfo& inA, DistanceInfo& inB) { return inA.Distance2() < inB.Distance2(); });
	return nearest != m_CachedResult.end() ? nearest->Brain() : nullptr;
}

bool DesireAttackTripMine::IsSeen(const BasicBrain& inMine) const
{
	const Vector3 chest = ChestPositionOf(m_HumanMemory);
	const Vector3 mine = RootPositionOf(inMine.Memory());
	const Vector3 ahead =
	    m_HumanMemory.HeadTransform ? m_HumanMemory.HeadTransform->Forward() : m_HumanMemory.RootTransform->Forward();
	return engine::Dot(ahead, (mine - chest).Normalized()) >= SIGHT_CONE &&
	       HasLineOfSight(chest, mine + Vector3::Up() * ABOVE_GROUND, STATIC_SIGHT_LAYERS);
}

// The character itself counts, too.
bool DesireAttackTripMine::IsAnyFriendClose(const BasicBrain& inMine)
{
	m_CachedResult.clear();
	TeamAIManager_Component::Instance()->GetMyFriendliesInRange(
	    m_HumanMemory.AI_ID.Side, *inMine.Memory().RootTransform, BLAST_REACH, m_CachedResult);
	return !m_CachedResult.empty();
}

void DesireLeaveTripMine::OnTick(float)
{
	constexpr float PAST_IT = 4.0f;  // metres beyond the blast
	constexpr double MAX_WAIT = 6.0; // seconds
	const float margin = m_ActualDesirability > 0 ? SAFE : TOO_CLOSE;
	m_ActualDesirability = 0;
	const Vector3 me = RootPositionOf(m_HumanMemory);
	const TripMineProjectile* const mine = TripMineProjectile::FindFriendlyMine(m_HumanMemory.AI_ID.Side, me, PAST_IT);
	if (Resources() == nullptr || mine == nullptr || !IsEnemyComing(*mine))
	{
		m_WaitsSince = -1.0;
		return;
	}
	if (engine::Distance(me, mine->Holder().Position()) < mine->Range() + margin)
	{
		// An enemy may stay behind a wall for good. After a while, the character goes on, even right past the mine.
		const double now = engine::Time::Now();
		m_WaitsSince = m_WaitsSince < 0.0 ? now : m_WaitsSince;
		const bool mustWait = now - m_WaitsSince < MAX_WAIT || IsEnemyAtHand(*mine);
		m_ActualDesirability = mustWait ? m_Desirability : 0;
	}
}

bool DesireLeaveTripMine::IsEnemyComing(const TripMineProjectile& inMine) const
{
	constexpr float SOON_THERE = 12.0f; // metres beyond the blast
	return !FindEnemies(inMine, SOON_THERE).empty();
}

// Whether an enemy is a few steps from the mine, with no wall in between.
bool DesireLeaveTripMine::IsEnemyAtHand(const TripMineProjectile& inMine) const
{
	constexpr float FEW_STEPS = 6.0f; // metres beyond the blast
	const TeamAIManager::DistanceList enemies = FindEnemies(inMine, FEW_STEPS);
	const Vector3 mine = inMine.Holder().Position() + Vector3::Up() * 0.3f;
	return std::any_of(enemies.begin(), enemies.end(), [&](const DistanceInfo& inEnemy) {
		const engine::SceneObject* const chest = inEnemy.Brain()->Memory().GetShootAtTransform();
		return chest != nullptr && HasLineOfSight(mine, chest->Position(), STATIC_SIGHT_LAYERS);
	});
}

TeamAIManager::DistanceList DesireLeaveTripMine::FindEnemies(const TripMineProjectile& inMine, float inBeyond) const
{
	TeamAIManager::DistanceList enemies;
	if (const TeamAIManager* const manager = TeamAIManager_Component::Instance())
	{
		manager->GetMyEnemiesInRange(m_HumanMemory.AI_ID.Side, inMine.Holder(), inMine.Range() + inBeyond, enemies);
	}
	std::erase_if(enemies, [](const DistanceInfo& inEnemy) {
		return !inEnemy.Brain()->IsAlive() || inEnemy.Brain()->Type == GameDefs::EnemyType::TripMine;
	});
	return enemies;
}

// The next behaviour may leave this value alone, for example work at a drill.
void BehaviorAttackTripMine::OnDeactivate()
{
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->AttackShoot, false);
	}
}

void BehaviorAttackTripMine::OnTick(float)
{
	if (Resources() == nullptr || !LockLookAndShot())
	{
		return;
	}
	HumanResources& resources = *Resources();
	const BasicBrain* mine = m_HumanMemory.Targets.RecommendedTarget.Get();
	if (mine != nullptr)
	{
		AIUtils::MoveToStop(m_HumanMemory, *this, LAST_STEP);
	}
	resources.LookTransform.SetValue(mine != nullptr ? mine->Memory().GetShootAtTransform() : nullptr, this);
	resources.AttackShoot.SetValue(mine != nullptr, this);
}

void BehaviorLeaveTripMine::OnTick(float)
{
	const TripMineProjectile* const mine =
	    TripMineProjectile::FindFriendlyMine(m_HumanMemory.AI_ID.Side, RootPositionOf(m_HumanMemory), SAFE);
	if (mine != nullptr && CanMove())
	{
		TryWrite(Resources()->MoveSpeed, EnemyDefs::ActualHumanMoveSpeed::Fast);
		Resources()->MovePosition.SetValue(FindShelter(mine->Holder().Position(), mine->Range() + SAFE), this);
	}
}

Vector3 BehaviorLeaveTripMine::FindShelter(const Vector3& inMine, float inDistance) const
{
	constexpr float PLACES = 8.0f;                // on half a circle
	constexpr float ENEMY_DISTANCE_WEIGHT = 0.5f; // weight of the distance to the enemy
	const Vector3 me = RootPositionOf(m_HumanMemory);
	const HumanMemory* const enemy = TargetHumanOf(m_HumanMemory);
	const auto priceOf = [&](const Vector3& inPlace) {
		const float gained = enemy != nullptr ? engine::Distance(RootPositionOf(*enemy), inPlace) : 0.0f;
		return engine::Distance(me, inPlace) - gained * ENEMY_DISTANCE_WEIGHT;
	};
	std::vector<Vector3> places = AIUtils::GetPositionsAroundOnNavmesh(inMine, inDistance, PLACES);
	std::erase_if(places,
	              [&](const Vector3& inPlace) { return engine::Distance(inPlace, inMine) < inDistance - LAST_STEP; });
	const auto best = std::min_element(places.begin(), places.end(), [&](const Vector3& inA, const Vector3& inB) {
		return priceOf(inA) < priceOf(inB);
	});
	return best != places.end() ? *best : me;
}
