#include "game/ai/nodes/objectives/SafeNodes.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/ai/framework/RepeatableRandomNumberGenerator.h"
#include "game/ai/nodes/objectives/AISafeHelper.h"
#include "game/ai/nodes/tutorial/AITutorialUtils.h"
#include "game/defs/match/GameMode.h"

#include <algorithm>
#include <cmath>

using namespace AISafeHelper;
using DrillState = Drill::DrillState;
using engine::Vector3;
using MultiplayerDefs::Side;

namespace
{

constexpr float ROOKIE_WORK = 2.5f; // percent

} // namespace

// --- Work at a drill ---

bool DesireDrillSafe::ShouldDrill(Side inSide, const Drill& inDrill)
{
	return !inDrill.IsOutOfPlay() &&
	       IsForSide(inSide, inDrill.State(), {DrillState::Waiting, DrillState::Jammed, DrillState::Placing},
	                 {DrillState::Drilling, DrillState::Jamming});
}

void DesireDrillSafe::OnDesireWin()
{
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->IsDrilling, true);
		AIUtils::MoveToStop(m_HumanMemory, *this, STEP_TO_STOP);
	}
}

void DesireDrillSafe::OnDesireLost()
{
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->IsDrilling, false);
	}
}

void DesireDrillSafe::OnTick(float)
{
	constexpr float DISTANCE_FOR_DRILLING = 1.8f; // metres
	const Drill* const drill = RecommendedDrillOf(m_HumanMemory);
	if (drill == nullptr)
	{
		m_ActualDesirability = 0;
		return;
	}
	if (Resources() == nullptr)
	{
		return;
	}
	m_ActualDesirability = 0;
	if (!m_RookieThrottle.MustGiveUp(ROOKIE_WORK) && ShouldDrill(SideOf(m_HumanMemory), *drill))
	{
		if (Resources()->IsDrilling.GetValue())
		{
			m_ActualDesirability = m_DesirabilityDrilling;
		}
		else if (DistanceTo(m_HumanMemory, *drill) < DISTANCE_FOR_DRILLING)
		{
			m_ActualDesirability = m_Desirability;
		}
	}
}

void BehaviorDrillSafe::OnTick(float)
{
	constexpr float DISTANCE_TO_STOP2 = 2.5f; // squared metres
	constexpr float TOO_CLOSE_TO_FACE_IT = 0.6f;
	constexpr float STEP_BACK = 1.3f;
	const Drill* const drill = RecommendedDrillOf(m_HumanMemory);
	if (drill == nullptr || Resources() == nullptr)
	{
		return;
	}
	const float distance = DistanceTo(m_HumanMemory, *drill);
	if (distance < TOO_CLOSE_TO_FACE_IT)
	{
		// For example after replacing a player who stood there.
		TryWrite(Resources()->MovePosition, drill->Holder().Position() - drill->Holder().Forward() * STEP_BACK);
		return;
	}
	// Stops looking at an enemy, in order to face the drill.
	TryWrite(Resources()->LookTransform, nullptr);
	TryWrite(Resources()->Aim, false);
	TryWrite(Resources()->LookDirection, DirectionTo(m_HumanMemory, *drill));
	if (distance * distance > DISTANCE_TO_STOP2 &&
	    !AIUtils::IsAnyOfBrainsFromAllSidesNearSafe(m_HumanMemory, *drill, AT_SAFE))
	{
		TryWrite(Resources()->MovePosition, drill->Holder().Position());
		return;
	}
	AIUtils::MoveToStop(m_HumanMemory, *this, STEP_TO_STOP);
}

void DesireIsInRookieMode::OnTick(float)
{
	m_ActualDesirability = GameDefs::GameMode::IsRookieGame() ? m_Desirability : 0;
}

// --- Guarding a safe ---

bool DesireGuardSafe::IsDrillInteresting(const Drill& inDrill, Side inSide)
{
	return !inDrill.IsOutOfPlay() &&
	       IsForSide(inSide, inDrill.State(), {DrillState::Waiting, DrillState::Jammed, DrillState::Jamming},
	                 {DrillState::Drilling, DrillState::Placing, DrillState::Waiting});
}

void DesireGuardSafe::OnDesireWin()
{
	if (Resources() != nullptr)
	{
		AIUtils::SetNextTimeStamp(Resources()->NextMoveToSafeTimeStamp, *this, 3, 5);
	}
}

void DesireGuardSafe::OnDesireLost()
{
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->IsMovingToCover, false);
	}
}

void DesireGuardSafe::OnTick(float)
{
	m_ActualDesirability = 0;
	const Drill* const drill = RecommendedDrillOf(m_HumanMemory);
	if (Resources() == nullptr || drill == nullptr)
	{
		return;
	}
	const Side side = SideOf(m_HumanMemory);
	if (drill->IsOutOfPlay() || IsSomeOtherDrillMoreInteresting(m_HumanMemory, *drill))
	{
		TryWrite(Resources()->IsGuardingSafe, false);
		TryWrite(Resources()->IsAfterGuardingSafe, true);
		// The beginning of the guard has set this. Otherwise the character would stay here although it is needed
		// elsewhere.
		TryWrite(Resources()->NextMoveToSafeTimeStamp, NO_TIME_STAMP);
	}
	else if (Resources()->IsAfterGuardingSafe.GetValue())
	{
		return;
	}
	else if (Resources()->IsGuardingSafe.GetValue())
	{
		m_ActualDesirability = IsDrillInteresting(*drill, side) ? m_DesirabilityGuarding : 0;
	}
	else if (Resources()->IsNearSafe.GetValue() && DistanceTo(m_HumanMemory, *drill) < AT_SAFE)
	{
		// The distance matters, too: a fight may have led the character away since it arrived.
		m_ActualDesirability = m_Desirability;
	}
}

void BehaviorGuardSafe::OnTick(float)
{
	constexpr int GUARD_SAFE_TIME_MIN = 15; // seconds
	constexpr int GUARD_SAFE_TIME_MAX = 25;
	if (Resources() == nullptr)
	{
		return;
	}
	if (m_GuardingStopTimeStamp < 0.0)
	{
		m_GuardingStopTimeStamp = engine::Time::Now() + RepeatableRandomNumberGenerator::RandomRange(
		                                                    GUARD_SAFE_TIME_MIN, GUARD_SAFE_TIME_MAX);
		TryWrite(Resources()->IsGuardingSafe, true);
		TryWrite(Resources()->IsMovingToTarget, false);
	}
	else if (engine::Time::Now() >= m_GuardingStopTimeStamp)
	{
		EndGuard();
		return;
	}
	LookRound();
}

// Looks in another direction every few seconds, preferably one with a long view.
void BehaviorGuardSafe::LookRound()
{
	constexpr float WALKS = 0.5f; // metres a second
	constexpr float FARTHEST = 15.0f;
	constexpr int WAYS = 8;
	if (m_HumanMemory.Movement.m_ControllerVelocity.Length() > WALKS)
	{
		return;
	}
	if (engine::Time::Now() >= m_NextLookTimeStamp)
	{
		m_NextLookTimeStamp = engine::Time::Now() + engine::Random::Range(2.0f, 4.0f);
		float best = 0.0f;
		for (int way = 0; way < WAYS; ++way)
		{
			const Vector3 direction =
			    engine::Quaternion::FromEuler(0.0f, 360.0f / WAYS * static_cast<float>(way), 0.0f) * Vector3::Forward();
			const auto wall = engine::PhysicsWorld::Raycast({ChestPositionOf(m_HumanMemory), direction}, FARTHEST,
			                                                STATIC_SIGHT_LAYERS);
			const float value = (wall ? wall->Distance : FARTHEST) * engine::Random::Range(0.5f, 1.0f);
			m_Look = value > best ? direction : m_Look;
			best = std::max(best, value);
		}
	}
	LockAndSet(Resources()->LookDirection, m_Look);
}

void BehaviorGuardSafe::OnDeactivate()
{
	if (Resources() != nullptr)
	{
		EndGuard();
	}
}

void BehaviorGuardSafe::EndGuard()
{
	m_GuardingStopTimeStamp = -1.0;
	TryWrite(Resources()->IsGuardingSafe, false);
	TryWrite(Resources()->IsAfterGuardingSafe, true);
}

// --- Safes on the way ---

void DesireMoveToNearSafe::OnDesireWin()
{
	if (Resources() != nullptr)
	{
		AIUtils::SetNextTimeStamp(Resources()->NextBattleTimeStamp, *this, 3, 6);
	}
}

void DesireMoveToNearSafe::OnDesireLost()
{
	AIUtils::MoveToStop(m_HumanMemory, *this, 1.0f);
}

bool DesireMoveToNearSafe::IsDrillInteresting(const Drill& inDrill) const
{
	constexpr float MAX_CONSIDERED_DISTANCE = 15.0f;
	constexpr float SAME_FLOOR = 2.0f;
	constexpr float CHECK_ENEMY_DISTANCE = 5.0f;
	constexpr float ME_CLOSE_TO_SAFE = 1.5f;
	const Vector3 way = inDrill.Holder().Position() - ChestPositionOf(m_HumanMemory);
	const float distance = way.Length();
	if (distance > MAX_CONSIDERED_DISTANCE || std::abs(way.Y) > SAME_FLOOR ||
	    AIUtils::IsAnyOfBrainsFromAllSidesNearSafe(m_HumanMemory, inDrill, AT_SAFE) ||
	    (distance < CHECK_ENEMY_DISTANCE && AIUtils::IsEnemyAtDrill(m_HumanMemory, inDrill)))
	{
		return false;
	}
	const Side side = SideOf(m_HumanMemory);
	return IsDrillPriority(inDrill, side) ||
	       (DistanceTo(m_HumanMemory, inDrill) < ME_CLOSE_TO_SAFE &&
	        IsForSide(side, inDrill.State(), {DrillState::Placing}, {DrillState::Jamming}));
}

// During a fight, the character still walks to its safe, and would not notice that the safe is lost.
void DesireMoveToNearSafe::StopAtLostSafe()
{
	const Drill* const drill = RecommendedDrillOf(m_HumanMemory);
	if (drill != nullptr && drill->IsOutOfPlay() && Resources()->MovePosition.GetValue() == drill->Holder().Position())
	{
		AIUtils::MoveToStop(m_HumanMemory, *this, STEP_TO_STOP);
	}
}

void DesireMoveToNearSafe::OnTick(float)
{
	constexpr float MAX_ALLOWED_DISTANCE = 7.5f; // metres
	constexpr float REALLY_CLOSE = 2.5f;
	constexpr double ENEMY_MEMORY_SECONDS = 3.0; // seconds
	m_ActualDesirability = 0;
	if (Resources() == nullptr)
	{
		return;
	}
	StopAtLostSafe();
	if (Resources()->IsReactingOnFlash.GetValue() || m_RookieThrottle.MustGiveUp(ROOKIE_WORK) ||
	    AITutorialUtils::IsTutorialActive())
	{
		return;
	}
	if (AIUtils::IsReloadingInOpen(*Resources()) && AIUtils::HasJustSeenEnemy(*Resources(), ENEMY_MEMORY_SECONDS))
	{
		return; // hides until it can shoot again
	}
	std::vector<Drill*> drills = DrillsInUse();
	const bool isAtOne = std::any_of(drills.begin(), drills.end(), [&](const Drill* inDrill) {
		return DistanceTo(m_HumanMemory, *inDrill) < REALLY_CLOSE;
	});
	if (!isAtOne && !AIUtils::HasTimeStampPassed(Resources()->NextMoveToNearSafeTimeStamp, *this))
	{
		return;
	}
	std::erase_if(drills, [&](const Drill* inDrill) { return !IsDrillInteresting(*inDrill); });
	const auto nearest = std::min_element(drills.begin(), drills.end(), [&](const Drill* inA, const Drill* inB) {
		return DistanceTo(m_HumanMemory, *inA) < DistanceTo(m_HumanMemory, *inB);
	});
	if (nearest != drills.end() && DistanceTo(m_HumanMemory, **nearest) < MAX_ALLOWED_DISTANCE)
	{
		m_HumanMemory.Targets.RecommendedDrill.SetValue(**nearest);
		m_ActualDesirability = m_Desirability;
	}
}

void BehaviorMoveNearToSafe::OnTick(float)
{
	constexpr float ARRIVED = 1.0f; // metres
	if (!CanMove())
	{
		return;
	}
	HumanResources& resources = *Resources();
	TryWrite(resources.IsAfterGuardingSafe, false);
	TryWrite(resources.IsInCover, false);
	const Drill* const drill = RecommendedDrillOf(m_HumanMemory);
	if (drill == nullptr)
	{
		return;
	}
	if (DistanceTo(m_HumanMemory, *drill) > ARRIVED)
	{
		resources.MovePosition.SetValue(drill->Holder().Position(), this);
	}
	LookAhead(*drill);
	TryWrite(resources.IsMovingToCover, false);
}
