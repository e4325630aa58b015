/*
 * Lets a soldier use covers: change to a linked one, flee to one, throw grenades from one, wait in
 * one, and stand up after lying prone. The desires rate themselves in OnTick through
 * m_ActualDesirability, largely from time stamps, with 0 for no wish. The behaviours act through
 * Resources(), which may be null, and through locks on its values. Both sides share
 * m_HumanMemory.Targets: a winning desire stores the chosen cover there, and the grenade desire
 * stores a target position, for the behaviour to read when it is activated.
 */
#include "unused/ai/nodes/combat/CoverCombatNodes.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/physics/CharacterController.h"
#include "game/ai/cover/GroundCover.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/nodes/combat/ShootInCoverNodes.h"
#include "game/fx/audio/SoldierAudioManager.h"

#include <algorithm>

using EnemyDefs::GrenadeAttackType;
using engine::Vector3;

// --- Linked covers ---

void DesireMoveToLinkedCover::OnDeactivate()
{
	m_SelectedBetterCover = nullptr;
	m_HoldDesirabilityTimeStamp = 0.0;
	m_ZeroDesirabilityTimeStamp = 0.0;
}

void DesireMoveToLinkedCover::OnDesireWin()
{
	const double now = engine::Time::Now();
	// After a win at second 10, the wish is held until 12, stays at 0 until 13, and only then may
	// a new search begin.
	m_HoldDesirabilityTimeStamp = now + 2.0;
	m_ZeroDesirabilityTimeStamp = now + 3.0;
	// The results are copied because OnTick clears m_CachedResults before its next search, which
	// reads this shared list as its input.
	m_HumanMemory.Targets.RecommendedCoverData = std::make_shared<Cover::CoverDataList>(m_CachedResults);
	m_HumanMemory.Targets.RecommendedCover.SetValue(m_SelectedBetterCover);
}

void DesireMoveToLinkedCover::OnTick(float)
{
	const double now = engine::Time::Now();
	const auto& targets = m_HumanMemory.Targets;
	m_ActualDesirability = now < m_HoldDesirabilityTimeStamp ? m_Desirability : 0;
	const GroundCover* const cover = targets.RecommendedCover.Value().Get();
	// No search is made while the wish is held, during the pause after a win, outside a cover, or
	// without a linked cover and known cover data.
	if (m_ActualDesirability != 0 || now < m_ZeroDesirabilityTimeStamp || Resources() == nullptr ||
	    !Resources()->IsInCover.GetValue() || cover == nullptr || cover->LinkedCover() == nullptr ||
	    targets.RecommendedCoverData == nullptr || targets.RecommendedCoverData->empty())
	{
		return;
	}
	m_CachedResults.clear();
	Cover* const better = Cover::SelectBetterLinkedCoverForShooting(*targets.RecommendedCoverData, m_CachedResults);
	if (better != nullptr && better != cover)
	{
		m_SelectedBetterCover = dynamic_cast<GroundCover*>(better);
		// Holds the wish for a second, during which no further search can replace the selected
		// cover.
		m_HoldDesirabilityTimeStamp = now + 1.0;
		m_ActualDesirability = m_Desirability;
	}
}

void BehaviorMoveToLinkedCover::OnActivate()
{
	const GroundCover* const cover = m_HumanMemory.Targets.RecommendedCover.Value().Get();
	// Without a recommended cover the body's own position is the goal, so it stays where it is.
	m_CoverPosition = cover != nullptr ? cover->Position() : RootPositionOf(m_HumanMemory);
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->IsInCover, false);
		TryWrite(Resources()->UsePathFinding, false); // only a step away
	}
}

void BehaviorMoveToLinkedCover::OnTick(float)
{
	// Corresponds to a distance of about 0.32 metres.
	constexpr float IN_COVER2 = 0.1f; // squared metres
	if (Resources() != nullptr && Resources()->MovePosition.TryToLock(this))
	{
		Resources()->MovePosition.SetValue(m_CoverPosition, this);
		LockAndSet(Resources()->IsInCover,
		           (m_CoverPosition - RootPositionOf(m_HumanMemory)).SquaredLength() < IN_COVER2);
		TryWrite(Resources()->LeanPose, EnemyDefs::LeanPose::None);
	}
}

void BehaviorMoveToLinkedCover::OnDeactivate()
{
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->UsePathFinding, true);
		// If the behaviour ends before the cover is reached, the body stands between covers and
		// its position is marked as not valid.
		if (!Resources()->IsInCover.GetValue())
		{
			m_HumanMemory.Targets.IsInValidPosition.SetValue(false);
		}
	}
}

// --- Escape from an enemy who takes aim ---

void DesireMoveToCoverWhenAttacked::SearchCover(Cover* inOldCover, bool inIgnoreEnemy, bool)
{
	constexpr int RESULT_COUNT = 3;
	// Asks for ground covers only. The last parameter of this method isn't used.
	m_CoverSearch->Search(m_HumanMemory.AI_ID.Side, inOldCover, CoverDefs::CoverType::Ground, m_AdditionalIdealDistance,
	                      RESULT_COUNT, m_CachedResults, inIgnoreEnemy);
}

void DesireMoveToCoverWhenAttacked::OnTick(float inBrainDeltaTime)
{
	if (Resources() != nullptr && Resources()->IsInCover.GetValue())
	{
		// Reaching a cover ends the wish and also cancels the recovery time.
		m_ActualDesirability = 0;
		m_RecoverTimeStamp = -1.0;
	}
	// CanRunAway comes last because it starts or resets the aiming timer; it is only asked when
	// neither recovery nor a present wish already calls for the base's tick.
	if (engine::Time::Now() < m_RecoverTimeStamp || m_ActualDesirability != 0 || CanRunAway())
	{
		DesireMoveToCover::OnTick(inBrainDeltaTime);
	}
}

// Returns true once a target within m_MinimalDistanceToRun has been facing this soldier for a full
// second.
bool DesireMoveToCoverWhenAttacked::CanRunAway()
{
	constexpr float FACES_ME = 0.9f;
	constexpr float FACES_ME_NEAR = 0.7f;
	constexpr float NEAR = 2.0f; // metres
	const BasicBrain* const target = m_HumanMemory.Targets.RecommendedTarget.Get();
	if (target == nullptr || !target->Memory().RootTransform)
	{
		return false;
	}
	// Points from the target to this soldier, so the dot product below is 1 when the target faces
	// the soldier directly.
	const Vector3 way = RootPositionOf(m_HumanMemory) - RootPositionOf(target->Memory());
	const float distance = way.Length();
	if (distance > m_MinimalDistanceToRun)
	{
		return false;
	}
	const float dot = engine::Dot(way.Normalized(), target->Memory().RootTransform->Forward());
	// 0.9 allows about 26 degrees of deviation. Closer than two metres, 0.7 allows about 46
	// degrees. Looking away restarts the timer.
	if (dot < (distance < NEAR ? FACES_ME_NEAR : FACES_ME))
	{
		m_LookingAtMeTimeStamp = -1.0;
		return false;
	}
	const double now = engine::Time::Now();
	// The first tick of being faced sets the end time and later ticks keep it: faced from second 5
	// on, the result is true from second 6.
	m_LookingAtMeTimeStamp = m_LookingAtMeTimeStamp <= 0.0 ? now + 1.0 : m_LookingAtMeTimeStamp;
	return now >= m_LookingAtMeTimeStamp;
}

void DesireMoveToCoverWhenAttacked::OnDesireLost()
{
	DesireMoveToCover::OnDesireLost();
	m_LookingAtMeTimeStamp = -1.0;
	if (m_HumanMemory.Script.ScriptOverride)
	{
		// Marks the moment of the loss. OnDeactivate recognises the mark and turns it into a
		// recovery time.
		m_RecoverTimeStamp = engine::Time::Now();
	}
}

void DesireMoveToCoverWhenAttacked::OnDeactivate()
{
	constexpr double RECOVER_TIME = 10.0;
	DesireMoveToCover::OnDeactivate();
	// True only if the desire was lost at this same engine time, so OnDesireLost has to run first,
	// with Time::Now() unchanged in between. A loss at second 20 then gives a recovery until 30.
	if (m_HumanMemory.Script.ScriptOverride && m_RecoverTimeStamp == engine::Time::Now())
	{
		m_RecoverTimeStamp += RECOVER_TIME;
	}
}

// --- Grenades out of a cover ---

namespace
{

// Flags combined into a mask; a single matching pose is enough for a throw.
constexpr int GRENADE_POSES =
    CoverDefs::StandingPose_Shoot_Left | CoverDefs::StandingPose_Shoot_Right | CoverDefs::StandartPose_Shoot_Center;

} // namespace

void DesireSoldierCoverFireOrGrenade::OnActivate()
{
	HumanDesire::OnActivate();
	// A negative stamp means not set. Evaluate starts the waiting time when it finds
	// m_AvailableTimeStamp negative.
	m_HoldInActionDesirabilityTimeStamp = -1.0;
	m_AvailableTimeStamp = -1.0;
}

void DesireSoldierCoverFireOrGrenade::OnDesireWin()
{
	const double now = engine::Time::Now();
	m_HoldInActionDesirabilityTimeStamp = now + 3.0;
	if (m_HumanMemory.HumanBrain && m_HumanMemory.HumanBrain->TeamMemory != nullptr)
	{
		// Shared by the team: for 15 seconds Evaluate gives no new wish to any member that reads
		// this memory.
		m_HumanMemory.HumanBrain->TeamMemory->m_GrenadeThrowAvailableTimeStamp = now + 15.0;
	}
}

void DesireSoldierCoverFireOrGrenade::OnDesireLost()
{
	constexpr double NEXT_COVER_ACTION = 20.0;
	m_NextCoverActionTimeStamp = engine::Time::Now() + NEXT_COVER_ACTION;
	m_HoldInActionDesirabilityTimeStamp = -1.0;
	m_AvailableTimeStamp = -1.0;
}

void DesireSoldierCoverFireOrGrenade::OnTick(float)
{
	m_ActualDesirability = Resources() != nullptr ? Evaluate() : 0;
}

// Resources() must not be null; OnTick checks it before calling.
int DesireSoldierCoverFireOrGrenade::Evaluate()
{
	const double now = engine::Time::Now();
	// Has to come before the team's time stamp is checked, or the soldier who just won would be
	// stopped by the block set in OnDesireWin.
	if (now < m_HoldInActionDesirabilityTimeStamp)
	{
		return m_DesirabilityInAction;
	}
	if (now < m_NextCoverActionTimeStamp || !Resources()->IsInCover.GetValue())
	{
		return 0;
	}
	const HumanBrain* const brain = m_HumanMemory.HumanBrain.Get();
	// The first tick that gets this far starts a delay of one second, so a soldier doesn't throw
	// immediately on reaching a cover.
	m_AvailableTimeStamp = m_AvailableTimeStamp < 0.0 ? now + 1.0 : m_AvailableTimeStamp;
	if (now < m_AvailableTimeStamp ||
	    (brain != nullptr && brain->TeamMemory != nullptr && now < brain->TeamMemory->m_GrenadeThrowAvailableTimeStamp))
	{
		return 0;
	}
	// A zero position stands for no known target position.
	const bool hasPosition = !(m_HumanMemory.Targets.RecommendedTargetPosition == Vector3::Zero());
	if ((hasPosition && Resources()->IsAttacking.GetValue() == EnemyDefs::AttackType::Shoot) ||
	    Resources()->IsThrowingGrenade.GetValue())
	{
		return m_DesirabilityInAction;
	}
	// The search for an enemy runs only without a known position. On success it stores one, which
	// the behaviour uses later.
	return hasPosition || TryThrowAtTargetDirectly() ? m_Desirability : 0;
}

// Sets the target position to where a slow enemy will be when the grenade lands. Returns false without such an enemy.
bool DesireSoldierCoverFireOrGrenade::TryThrowAtTargetDirectly()
{
	constexpr float NEAREST = 7.0f; // metres
	constexpr float FARTHEST = 15.0f;
	constexpr float FASTEST = 1.0f; // metres a second
	constexpr float FLIGHT = 4.0f;  // seconds
	const std::shared_ptr<std::vector<CoverData>> list = m_HumanMemory.Targets.RecommendedCoverData;
	// The conditional makes a temporary copy of the list, which lives as long as the loop. A null
	// list gives an empty one, so the loop is skipped.
	for (const CoverData& entry : list != nullptr ? *list : std::vector<CoverData>())
	{
		const BasicBrain* const enemy = entry.m_Brain.Get();
		// Skips enemies that are gone or dead, and entries whose cover offers none of the grenade
		// poses.
		if (enemy == nullptr || (entry.m_ShootFlags & GRENADE_POSES) == 0 || !enemy->IsAlive())
		{
			continue;
		}
		const engine::CharacterController* const body = enemy->Memory().CharacterController.Get();
		const Vector3 velocity = body != nullptr ? body->Velocity() : Vector3::Zero();
		const Vector3 place = RootPositionOf(enemy->Memory());
		const float distance = engine::Distance(place, RootPositionOf(m_HumanMemory));
		// An enemy walking at 0.5 metres a second is expected two metres further on.
		const Vector3 predicted = place + velocity * FLIGHT;
		// The distance limits apply to where the enemy is now, while the line of fire is tested
		// for the predicted place.
		if (velocity.Length() <= FASTEST && distance >= NEAREST && distance <= FARTHEST &&
		    (Cover::CanShootAt(entry.m_Cover.Get(), predicted) & GRENADE_POSES) != 0)
		{
			m_HumanMemory.Targets.RecommendedTargetPosition = predicted;
			return true;
		}
	}
	return false;
}

void BehaviorSoldierCoverFireOrGrenade::OnActivate()
{
	// The limit runs from activation, but it is checked only while waiting for the throw to begin.
	// Turning and leaning aren't cut short by it.
	m_StopActionTimeStamp = engine::Time::Now() + engine::Random::Range(4.0f, 5.0f);
	m_ActionActionPhase = ActionPhase::PhaseTurnAtTarget;
	// Kept as a copy, so later changes to the shared position don't move the aim during the throw.
	m_TargetPosition = m_HumanMemory.Targets.RecommendedTargetPosition;
	SoldierAudioManager::PlaySound(HumanAudioHolder::Category::AttackGrenade, m_HumanMemory.Audio.AudioHolder.Get());
	if (Resources() != nullptr)
	{
		LockAndSet(Resources()->LookTransform, nullptr);
	}
}

void BehaviorSoldierCoverFireOrGrenade::OnDeactivate()
{
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->AttackShoot, false);
		TryWrite(Resources()->LookDirection, Vector3::Zero());
		TryWrite(Resources()->ThrowGrenade, GrenadeAttackType::None);
	}
	m_HumanMemory.Targets.RecommendedTargetPosition = {};
}

void BehaviorSoldierCoverFireOrGrenade::OnTick(float)
{
	if (Resources() == nullptr || m_HumanMemory.GetShootAtTransform() == nullptr)
	{
		return;
	}
	// Without all three locks the tick does nothing, and the phase is kept for the next one.
	if (!LockAll(Resources()->MovePosition, Resources()->LookDirection, Resources()->AttackShoot))
	{
		return;
	}
	// Goes through turning, leaning, requesting the throw, withdrawing the request and being
	// finished, with at most one change of phase per tick.
	switch (m_ActionActionPhase)
	{
	case ActionPhase::PhaseTurnAtTarget:
		TurnAtTarget();
		break;
	case ActionPhase::PhaseLean:
		Lean();
		break;
	case ActionPhase::PhaseShootAtTarget:
		TryWrite(Resources()->ThrowGrenade, GrenadeAttackType::Throw);
		m_ActionActionPhase = ActionPhase::PhaseStopThrowing;
		break;
	case ActionPhase::PhaseStopThrowing:
		// The request is withdrawn once the throw has begun, so that it isn't left standing, or
		// when the time is up without a throw.
		if (Resources()->IsThrowingGrenade.GetValue() || engine::Time::Now() >= m_StopActionTimeStamp)
		{
			TryWrite(Resources()->ThrowGrenade, GrenadeAttackType::None);
			m_ActionActionPhase = ActionPhase::PhaseFinished;
		}
		break;
	case ActionPhase::PhaseFinished:
		break;
	}
}

void BehaviorSoldierCoverFireOrGrenade::TurnAtTarget()
{
	constexpr float TURNED = 0.9f;
	const Vector3 aim = EnemyDefs::GetAimDirection(*m_HumanMemory.GetShootAtTransform(), m_TargetPosition);
	Resources()->AttackShoot.SetValue(false, this);
	Resources()->LookDirection.SetValue(aim, this);
	StopMoving();
	// Above 0.9 the body faces within about 26 degrees of the flattened aim direction.
	if (engine::Dot(FlatDirection(aim), m_HumanMemory.RootTransform->Forward()) > TURNED)
	{
		m_ActionActionPhase = ActionPhase::PhaseLean;
	}
}

void BehaviorSoldierCoverFireOrGrenade::Lean()
{
	const GroundCover* const cover = m_HumanMemory.Targets.RecommendedCover.Value().Get();
	if (cover == nullptr || !m_HumanMemory.ChestTransform)
	{
		return;
	}
	// Computed anew on each tick, because the chest direction it depends on can change while the
	// body leans.
	const EnemyDefs::LeanPose lean = BehaviorSoldierAttackShootInCover::GetLeanPoseFromCoverPose(
	    GetPose(), m_HumanMemory.ChestTransform->Forward(), cover->Forward());
	LockAndSet(Resources()->Crouch, false);
	LockAndSet(Resources()->LeanPose, lean);
	// The values above are only requests. The throw waits until the body really has the wanted
	// lean and stands upright.
	if (Resources()->ActualLeanPose.GetValue() == lean &&
	    Resources()->IsCrouching.GetValue() == EnemyDefs::ActualCrouch::Standing)
	{
		m_ActionActionPhase = ActionPhase::PhaseShootAtTarget;
	}
}

// Returns the best pose for the target position at the first cover in the list, or 0 if there is
// none.
int BehaviorSoldierCoverFireOrGrenade::GetPose() const
{
	const auto& list = m_HumanMemory.Targets.RecommendedCoverData;
	if (list == nullptr || list->empty() || !list->front().m_Cover)
	{
		return 0;
	}
	// A copy, so that replacing the flags doesn't change the list shared through the memory.
	CoverData data = list->front();
	data.m_ShootFlags = Cover::CanShootAt(data.m_Cover.Get(), m_TargetPosition);
	return data.m_ShootFlags != 0 ? BehaviorSoldierAttackShootInCover::GetBestCoverPose(
	                                    data, m_HumanMemory.RootTransform->Forward(), data.m_Cover->Forward())
	                              : 0;
}

// --- Waiting in a cover ---

void BehaviorSoldierIdleInCover::OnTick(float)
{
	const BasicBrain* const target = m_HumanMemory.Targets.RecommendedTarget.Get();
	if (Resources() == nullptr)
	{
		return;
	}
	HumanResources& resources = *Resources();
	if (m_SetupAim)
	{
		// Happens before the checks below, so the soldier aims even outside a cover or without a
		// target.
		TryWrite(resources.Aim, true);
	}
	if (!resources.IsInCover.GetValue() || target == nullptr)
	{
		return;
	}
	const bool hasMovement = resources.MovePosition.TryToLock(this);
	if (!resources.LookTransform.TryToLock(this) || !hasMovement)
	{
		return;
	}
	LockAndSet(resources.Crouch, false);
	CallOut();
	StopMoving();
	const engine::SceneObject* const look = resources.LookTransform.GetValue().Get();
	// A look target that still exists and is active is kept; otherwise the current enemy takes its
	// place.
	if (look == nullptr || !look->IsActive())
	{
		resources.LookTransform.SetValue(target->Memory().GetShootAtTransform(), this);
	}
	TryWrite(resources.LeanPose, EnemyDefs::LeanPose::None);
}

void BehaviorSoldierIdleInCover::CallOut()
{
	constexpr float RANGE = 10.0f; // metres
	const double now = engine::Time::Now();
	if (now < m_NextAudioEventTimeStamp)
	{
		return;
	}
	HasEnemyInRange(m_HumanMemory, RANGE, m_CachedDistanceInfo);
	// With fewer than two entries in range the soldier reports being in position, and the next
	// check follows after 60 seconds. With more, nothing is played and the check is repeated after
	// 20.
	const bool isQuiet = m_CachedDistanceInfo.size() < 2;
	m_NextAudioEventTimeStamp = now + (isQuiet ? 60.0 : 20.0);
	if (isQuiet)
	{
		SoldierAudioManager::PlaySound(HumanAudioHolder::Category::OnPosition, m_HumanMemory.Audio.AudioHolder.Get());
	}
}

void BehaviorSoldierIdleInCover::OnDeactivate()
{
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->Crouch, false);
		// OnTick keeps its locks from tick to tick, so they have to be released here for others to
		// use the values.
		Resources()->LookTransform.TryToUnlock(this);
		Resources()->MovePosition.TryToUnlock(this);
	}
}

float DesireStayInCover::DistanceToTarget() const
{
	const BasicBrain* const target = m_HumanMemory.Targets.RecommendedTarget.Get();
	// Without a target the distance is 0, which OnTick treats as an enemy too near to stay.
	return target != nullptr ? engine::Distance(RootPositionOf(target->Memory()), RootPositionOf(m_HumanMemory)) : 0.0f;
}

void DesireStayInCover::OnDesireWin()
{
	constexpr double PAUSE = 5.0;
	// One second for every ten metres, up to three: 25 metres give 2.5 seconds, 50 metres give 3.
	m_HoldDesirabilityTimeStamp = engine::Time::Now() + std::clamp(DistanceToTarget() / 10.0f, 0.0f, 3.0f);
	m_ZeroDesirabilityTimeStamp = m_HoldDesirabilityTimeStamp + PAUSE;
}

void DesireStayInCover::OnTick(float)
{
	constexpr float ENEMY_NEAR = 4.0f; // metres
	const double now = engine::Time::Now();
	const bool canStay =
	    Resources() != nullptr && Resources()->IsInCover.GetValue() && DistanceToTarget() >= ENEMY_NEAR;
	// After a win at second 10 with 25 metres of distance, the wish lasts until 12.5 even if the
	// cover is lost, is 0 until 17.5, and from then on depends on canStay.
	const bool wants = now < m_HoldDesirabilityTimeStamp || (now >= m_ZeroDesirabilityTimeStamp && canStay);
	m_ActualDesirability = wants ? m_Desirability : 0;
}

void BehaviorStayInCover::OnTick(float)
{
	const BasicBrain* const target = m_HumanMemory.Targets.RecommendedTarget.Get();
	if (Resources() != nullptr && target != nullptr)
	{
		TryWrite(Resources()->LookTransform, target->Memory().RootTransform);
	}
}

void BehaviorStayInCover::OnDeactivate()
{
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->LookTransform, nullptr);
	}
}

void DesireStandUp::OnActivate()
{
	HumanDesire::OnActivate();
	// Keeps the soldier down for the scripted time, counted from activation.
	m_AvailableInTimeStamp = engine::Time::Now() + m_HumanMemory.Script.BlockStandUpAfterSpawn;
}

void DesireStandUp::OnTick(float)
{
	using EnemyDefs::ActualHumanPosition;
	constexpr double REST = 5.0; // seconds after lying down
	m_ActualDesirability = 0;
	if (Resources() == nullptr || !m_HumanMemory.Status.CanStand)
	{
		return;
	}
	const ActualHumanPosition pose = Resources()->ActualPose.GetValue();
	if (pose == ActualHumanPosition::MovingToStand)
	{
		// Standing up that has already begun gets its own rating and no longer depends on the
		// conditions in WantsToStandUp.
		m_ActualDesirability = m_DesirabilityStandingUp;
	}
	else if (WantsToStandUp())
	{
		m_ActualDesirability = m_Desirability;
	}
	if (pose == ActualHumanPosition::MovingToProne)
	{
		// Lying down adds a rest but never shortens a longer wait: with the stamp at 12 and the
		// time at 4, the rest would end at 9, so 12 stays.
		m_AvailableInTimeStamp = std::max(m_AvailableInTimeStamp, engine::Time::Now() + REST);
	}
}

// Resources() must not be null, which OnTick ensures.
bool DesireStandUp::WantsToStandUp() const
{
	using EnemyDefs::TargetHumanPosition;
	// Once all other conditions hold, standing up takes 100 ticks on average. The random number is
	// drawn last, only when the rest is true.
	constexpr float CHANCE = 0.01f;               // each tick
	// The target must be more than four metres away.
	constexpr float MIN_TARGET_DISTANCE2 = 16.0f; // squared metres
	const HumanResources& resources = *Resources();
	const TargetHumanPosition requested = resources.RequestedPose.GetValue();
	const std::shared_ptr<DistanceInfo2>& distance = m_HumanMemory.Targets.RecommendedMovePositionDistance;
	return resources.ActualPose.GetValue() == EnemyDefs::ActualHumanPosition::LieProne &&
	       engine::Time::Now() >= m_AvailableInTimeStamp &&
	       (requested == TargetHumanPosition::LetAIDecideStartStanding ||
	        requested == TargetHumanPosition::LetAIDecideStartLieProne) &&
	       !resources.LeftLegDestroyed.GetValue() && !resources.RightLegDestroyed.GetValue() &&
	       m_HumanMemory.Targets.RecommendedTarget && distance != nullptr &&
	       distance->Distance2Value() > MIN_TARGET_DISTANCE2 && engine::Random::Value() < CHANCE;
}
