#include "game/ai/nodes/combat/ShootInCoverNodes.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "game/ai/cover/GroundCover.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/nodes/combat/ShootNodes.h"
#include "game/fx/audio/SoldierAudioManager.h"

#include <algorithm>
#include <cmath>

using engine::Vector3;
using namespace CoverDefs; // the poses

namespace
{

constexpr double WAIT_WITHOUT_SHOT = 0.25; // seconds
constexpr int LEFT_SHOTS = StandartPose_Shoot_Left | StandingPose_Shoot_Left;
constexpr int RIGHT_SHOTS = StandartPose_Shoot_Right | StandingPose_Shoot_Right;
constexpr int STANDING_SHOTS = StandingPose_Shoot_Center | StandingPose_Shoot_Left | StandingPose_Shoot_Right;
constexpr int SHOT_OVER_LOW_COVER = StandartPose_Cover | StandingPose_Shoot_Center;

bool HasLineOfFireFrom(const Vector3& inFrom, const BasicBrain& inEnemy)
{
	const Vector3 enemy = inEnemy.Memory().GetShootAtTransform()->Position();
	return HasLineOfSight(inFrom, enemy, SIGHT_LAYERS) && !HasBulletOnlyObstacle(inFrom, enemy);
}

// Whether the soldier has a line of fire to the entry's enemy from where it stands or would lean out. The flags alone
// are only an estimate.
bool HasLineOfFire(const HumanMemory& inMemory, const CoverData& inEntry)
{
	const BasicBrain* const enemy = inEntry.m_Brain.Get();
	if (inEntry.m_ShootFlags == 0 || !inEntry.m_Cover || enemy == nullptr ||
	    enemy->Memory().GetShootAtTransform() == nullptr || !enemy->IsAlive() ||
	    enemy->Type == GameDefs::EnemyType::TripMine)
	{
		return false;
	}
	const Vector3 me = RootPositionOf(inMemory);
	const Vector3 chest = ChestPositionOf(inMemory);
	if (HasLineOfFireFrom(chest, *enemy))
	{
		return true;
	}
	const Cover& cover = *inEntry.m_Cover;
	const Vector3 way = BehaviorSoldierAttackShoot::GetShootDirY0(me, *enemy->Memory().GetShootAtTransform());
	const int pose = BehaviorSoldierAttackShootInCover::GetBestCoverPose(inEntry, way, cover.Forward());
	const Vector3 height = Vector3::Up() * (chest.Y - me.Y);
	return ((pose & LEFT_SHOTS) != 0 && HasLineOfFireFrom(cover.PositionLeft() + height, *enemy)) ||
	       ((pose & RIGHT_SHOTS) != 0 && HasLineOfFireFrom(cover.PositionRight() + height, *enemy));
}

} // namespace

bool DesireSoldierAttackShootInCover::CanAttack() const
{
	const auto& targets = m_HumanMemory.Targets;
	return Resources()->CanAttack.GetValue() && targets.RecommendedTarget && targets.RecommendedCover.Value() &&
	       Resources()->IsInCover.GetValue() && targets.RecommendedCoverData != nullptr &&
	       std::any_of(targets.RecommendedCoverData->begin(), targets.RecommendedCoverData->end(),
	                   [this](const CoverData& inEntry) { return HasLineOfFire(m_HumanMemory, inEntry); });
}

void DesireSoldierAttackShootInCover::OnTick(float)
{
	constexpr float ENEMY_NEAR = 4.0f; // metres
	m_ActualDesirability = 0;
	if (Resources() == nullptr || Resources()->IsReloading.GetValue() || Resources()->IsReactingOnFlash.GetValue() ||
	    engine::Time::Now() < Resources()->NextAllowedShootingAfterGrenadeThrowTimestamp.GetValue() ||
	    !DesireSoldierAttackShoot::GameStateAllowsShooting() || !CanAttack())
	{
		return;
	}
	m_ActualDesirability = m_Desirability;
	if (Resources()->IsAttacking.GetValue() == EnemyDefs::AttackType::Shoot &&
	    !HasEnemyInRange(m_HumanMemory, ENEMY_NEAR, m_CachedResult))
	{
		m_ActualDesirability = m_DesirabilityAttacking;
	}
}

void BehaviorSoldierAttackShootInCover::OnActivate()
{
	m_SelectedTarget = nullptr;
	m_ActualCoverPose = 0;
	m_DoBlindFire = false;
	m_NextShootingTimeStamp = engine::Time::Now() + WAIT_WITHOUT_SHOT;
}

void BehaviorSoldierAttackShootInCover::OnDeactivate()
{
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->AttackShoot, false);
		TryWrite(Resources()->AttackBlind, false);
		TryWrite(Resources()->Aim, false);
		if (!m_HumanMemory.Targets.RecommendedTarget)
		{
			TryWrite(Resources()->LookTransform, nullptr);
		}
	}
	m_SelectedTarget = nullptr;
	m_EndOfShootingTimeStamp = 0.0;
	m_NextShootingTimeStamp = 0.0;
	m_PoseTransitionFinishedTimeStamp = 0.0;
	m_NextChangeAllowedTimestamp = 0.0;
	m_TargetCoverData = {};
}

bool BehaviorSoldierAttackShootInCover::ObtainLock()
{
	if (Resources() == nullptr || !m_HumanMemory.RootTransform)
	{
		return false;
	}
	HumanResources& resources = *Resources();
	return LockAll(resources.MovePosition, resources.LookTransform, resources.AttackShoot, resources.AttackBlind,
	               resources.Aim);
}

void BehaviorSoldierAttackShootInCover::OnTick(float)
{
	if (!ObtainLock())
	{
		return;
	}
	bool isNear = false;
	const CoverData* const chosen = GetTarget(isNear);
	m_TargetCoverData = chosen != nullptr ? CoverData(*chosen) : CoverData();
	if (!m_TargetCoverData.m_Brain || !m_TargetCoverData.m_Cover)
	{
		HandleNoValidCoverData();
		return;
	}

	const BasicBrain& enemy = *m_TargetCoverData.m_Brain;
	const Vector3 forward = m_HumanMemory.RootTransform->Forward();
	Vector3 direction;
	const bool isTurned = TurnAtTarget(enemy, forward, isNear, direction);
	const bool isInPose = SelectBestShootPosition(forward, direction);
	const bool isClear = HasClearSight(m_CachedBrains, m_HumanMemory, forward, enemy);
	if (isInPose && enemy.Memory().GetShootAtTransform() != nullptr)
	{
		enemy.Memory().LastSeenPosition = enemy.Memory().GetShootAtTransform()->Position();
	}
	// Facing an enemy beside the cover, the soldier stands upright, even if the flags only have poses that lean out.
	if (isInPose && isTurned && isClear &&
	    ((m_TargetCoverData.m_ShootFlags & m_ActualCoverPose) != 0 ||
	     HasLineOfFireFrom(ChestPositionOf(m_HumanMemory), enemy)))
	{
		Resources()->Aim.SetValue(true, this);
		if (HandleSelectedTarget())
		{
			HandleTargetSpotted(m_HumanMemory);
			Resources()->MovePosition.SetValue({}, this);
		}
		return;
	}
	m_EndOfShootingTimeStamp = -1.0;
	m_NextShootingTimeStamp = engine::Time::Now() + WAIT_WITHOUT_SHOT;
	SetAttackResource(false, false);
}

// Keeps a target in the line of fire for a second, then chooses again.
const CoverData* BehaviorSoldierAttackShootInCover::GetTarget(bool& outIsNear)
{
	constexpr double KEEP_TARGET = 1.0; // seconds
	const double now = engine::Time::Now();
	if (now < m_NextChangeAllowedTimestamp && HasLineOfFire(m_HumanMemory, m_TargetCoverData))
	{
		return &m_TargetCoverData;
	}
	m_NextChangeAllowedTimestamp = now + KEEP_TARGET;
	const CoverDataList list = m_HumanMemory.Targets.RecommendedCoverData;
	if (list == nullptr || list->empty())
	{
		return nullptr;
	}
	std::sort(list->begin(), list->end(),
	          [](const CoverData& inA, const CoverData& inB) { return inA.m_Value < inB.m_Value; });
	const CoverData* const near = FindFlankingEnemy(*list);
	outIsNear = near != nullptr;
	return near != nullptr ? near : FindMostValidTarget(*list);
}

// Returns the enemy against whom the cover helps least, if that enemy is in the line of fire and within 2 m. Otherwise
// nullptr.
const CoverData* BehaviorSoldierAttackShootInCover::FindFlankingEnemy(const Cover::CoverDataList& inList) const
{
	constexpr float ENEMY_HERE = 2.0f; // metres
	const CoverData& entry = inList.front();
	const bool isHere =
	    HasLineOfFire(m_HumanMemory, entry) &&
	    engine::Distance(RootPositionOf(entry.m_Brain->Memory()), RootPositionOf(m_HumanMemory)) < ENEMY_HERE;
	return isHere ? &entry : nullptr;
}

// Returns the target assigned by the squad if it can be shot at, otherwise the enemy against whom the cover helps most.
// Returns nullptr if no enemy in the list can be shot at.
const CoverData* BehaviorSoldierAttackShootInCover::FindMostValidTarget(const Cover::CoverDataList& inList) const
{
	const CoverData* candidate = nullptr;
	for (auto entry = inList.rbegin(); entry != inList.rend(); ++entry)
	{
		if (!HasLineOfFire(m_HumanMemory, *entry))
		{
			continue;
		}
		if (entry->m_Brain == m_HumanMemory.Targets.RecommendedTarget)
		{
			return &*entry;
		}
		candidate = candidate != nullptr ? candidate : &*entry;
	}
	return candidate;
}

void BehaviorSoldierAttackShootInCover::HandleNoValidCoverData()
{
	if (const BasicBrain* const target = m_HumanMemory.Targets.RecommendedTarget.Get())
	{
		Resources()->LookTransform.SetValue(target->Memory().GetShootAtTransform(), this);
	}
	Resources()->AttackShoot.SetValue(false, this);
	m_SelectedTarget = nullptr;
}

bool BehaviorSoldierAttackShootInCover::TurnAtTarget(const BasicBrain& inTarget, const Vector3& inForward,
                                                     bool inIsNear, Vector3& outShootDirection)
{
	engine::SceneObject* const shootAt = inTarget.Memory().GetShootAtTransform();
	Resources()->LookTransform.SetValue(shootAt, this);
	if (shootAt == nullptr || !inTarget.IsAlive())
	{
		return false;
	}
	outShootDirection = BehaviorSoldierAttackShoot::GetShootDirY0(RootPositionOf(m_HumanMemory), *shootAt);
	return BehaviorSoldierAttackShoot::CanShoot(inForward, outShootDirection, inIsNear);
}

// Returns false until the body is in the right pose.
bool BehaviorSoldierAttackShootInCover::SelectBestShootPosition(const Vector3& inForward,
                                                                const Vector3& inTargetDirection)
{
	constexpr double POSE_TRANSITION = 0.5; // seconds
	if (engine::Time::Now() < m_PoseTransitionFinishedTimeStamp)
	{
		return false;
	}
	const Vector3 coverForward = m_TargetCoverData.m_Cover->Forward();
	const int pose = GetBestCoverPose(m_TargetCoverData, inForward, coverForward);
	if (pose == m_ActualCoverPose)
	{
		return true;
	}
	m_ActualCoverPose = pose;
	m_DoBlindFire = pose == SHOT_OVER_LOW_COVER && engine::Random::Value() > 0.5f;
	m_PoseTransitionFinishedTimeStamp = engine::Time::Now() + POSE_TRANSITION;
	LockAndSet(Resources()->Crouch, false);
	LockAndSet(Resources()->LeanPose, GetLeanPoseFromCoverPose(pose, inTargetDirection, coverForward));
	return false;
}

EnemyDefs::LeanPose BehaviorSoldierAttackShootInCover::GetLeanPoseFromCoverPose(int inPose,
                                                                                const Vector3& inTargetDirection,
                                                                                const Vector3& inCoverForward)
{
	// With its back to the cover, left and right are swapped.
	const bool isTurnedAway = engine::Dot(inTargetDirection, inCoverForward) < 0.0f;
	if ((inPose & LEFT_SHOTS) != 0)
	{
		return isTurnedAway ? EnemyDefs::LeanPose::Right : EnemyDefs::LeanPose::Left;
	}
	if ((inPose & RIGHT_SHOTS) != 0)
	{
		return isTurnedAway ? EnemyDefs::LeanPose::Left : EnemyDefs::LeanPose::Right;
	}
	return EnemyDefs::LeanPose::None;
}

int BehaviorSoldierAttackShootInCover::GetBestCoverPose(const CoverData& inCoverData, const Vector3& inForward,
                                                        const Vector3& inCoverForward)
{
	constexpr float FACES_COVER = 0.65f;
	constexpr int COVERED = StandartPose_Cover | StandingPose_Cover;
	const int shots = inCoverData.m_ShootFlags;
	if (shots == 0 || (shots & StandartPose_Shoot_Center) != 0)
	{
		return StandartPose_Cover | StandartPose_Shoot_Center;
	}
	if ((inCoverData.m_CoveredFlags & COVERED) == StandartPose_Cover && (shots & StandingPose_Shoot_Center) != 0)
	{
		return SHOT_OVER_LOW_COVER;
	}
	if ((shots & STANDING_SHOTS) == 0)
	{
		return StandartPose_Cover |
		       ((shots & StandartPose_Shoot_Left) != 0 ? StandartPose_Shoot_Left : StandartPose_Shoot_Right);
	}
	if ((shots & StandingPose_Shoot_Center) != 0 || std::abs(engine::Dot(inForward, inCoverForward)) <= FACES_COVER)
	{
		return StandingPose_Cover | StandingPose_Shoot_Center;
	}
	return StandingPose_Cover |
	       ((shots & StandingPose_Shoot_Left) != 0 ? StandingPose_Shoot_Left : StandingPose_Shoot_Right);
}

// Starts and ends bursts. Returns false while the soldier mustn't shoot.
bool BehaviorSoldierAttackShootInCover::HandleSelectedTarget()
{
	const double now = engine::Time::Now();
	if (now < m_NextShootingTimeStamp)
	{
		return false;
	}
	if (!m_SelectedTarget)
	{
		m_EndOfShootingTimeStamp = now + engine::Random::Range(2.0f, 3.0f);
		m_SelectedTarget = m_TargetCoverData.m_Brain;
		SetAttackResource(true, m_DoBlindFire);
		SoldierAudioManager::PlaySound(HumanAudioHolder::Category::AttackShoot, m_HumanMemory.Audio.AudioHolder.Get());
	}
	else if (now > m_EndOfShootingTimeStamp || m_SelectedTarget != m_TargetCoverData.m_Brain)
	{
		m_NextShootingTimeStamp = now + engine::Random::Range(0.1f, 0.5f);
		SetAttackResource(false, false);
		m_SelectedTarget = nullptr;
		return false;
	}
	return true;
}

void BehaviorSoldierAttackShootInCover::SetAttackResource(bool inShoot, bool inBlind)
{
	Resources()->AttackShoot.SetValue(inShoot, this);
	Resources()->AttackBlind.SetValue(inBlind, this);
	const HumanBrain* const brain = m_HumanMemory.HumanBrain.Get();
	if ((inShoot || inBlind) && brain != nullptr && brain->TeamMemory != nullptr)
	{
		brain->TeamMemory->m_LastShotTimeStamp = engine::Time::Now();
	}
}

bool BehaviorSoldierAttackShootInCover::HasClearSight(TeamAIManager::DistanceList& ioCachedList,
                                                      const HumanMemory& inHumanMemory, const Vector3& inForward,
                                                      const BasicBrain& inEnemy)
{
	constexpr float CLOSE = 2.0f; // metres
	const TeamAIManager* const manager = TeamAIManager_Component::Instance();
	const Vector3 me = RootPositionOf(inHumanMemory);
	const float range = engine::Distance(RootPositionOf(inEnemy.Memory()), me);
	if (range <= CLOSE || manager == nullptr)
	{
		return true;
	}
	ioCachedList.clear();
	manager->GetBrainsInRange(inHumanMemory.AI_ID.Side, *inHumanMemory.RootTransform, range, ioCachedList);
	return std::none_of(ioCachedList.begin(), ioCachedList.end(), [&](DistanceInfo& inEntry) {
		const BasicBrain& brain = *inEntry.Brain();
		if (&brain == inHumanMemory.OwnerBrain.Get() || brain.Type == GameDefs::EnemyType::Drone ||
		    brain.Type == GameDefs::EnemyType::TripMine)
		{
			return false;
		}
		const float dot = engine::Dot((RootPositionOf(brain.Memory()) - me).Normalized(), inForward);
		return dot > (inEntry.Distance() > CLOSE ? 0.99f : 0.75f);
	});
}

void BehaviorSoldierAttackShootInCover::HandleTargetSpotted(const HumanMemory& inHumanMemory)
{
	const HumanBrain* const brain = inHumanMemory.HumanBrain.Get();
	if (brain != nullptr && brain->TeamMemory != nullptr && brain->TeamMemory->m_AllTargetsLost)
	{
		brain->TeamMemory->m_AllTargetsLost = false;
		SoldierAudioManager::PlaySound(HumanAudioHolder::Category::SeeEnemy, inHumanMemory.Audio.AudioHolder.Get());
	}
}
