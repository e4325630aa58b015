#include "game/ai/nodes/objectives/SafeNodes.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/framework/RepeatableRandomNumberGenerator.h"
#include "game/ai/nodes/objectives/AISafeHelper.h"
#include "game/ai/nodes/reactions/AIThrowableHelper.h"
#include "game/ai/nodes/tutorial/AITutorialUtils.h"
#include "game/defs/match/GameMode.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace
{

using engine::Vector3;
using DrillState = Drill::DrillState;
using MultiplayerDefs::Side;

// Metres.
constexpr float AT_SAFE = 2.0f;
constexpr float STEP_TO_STOP = 0.5f;

constexpr float ROOKIE_MOVE_TO_SAFE = 5.0f; // percent
constexpr float ROOKIE_WORK = 2.5f;

Vector3 PlaceOf(const Drill& inDrill)
{
	return inDrill.Holder().Position();
}

float DistanceTo(const HumanMemory& inMemory, const Drill& inDrill)
{
	return engine::Distance(RootPositionOf(inMemory), PlaceOf(inDrill));
}

Side SideOf(const HumanMemory& inMemory)
{
	return inMemory.HumanBrain ? inMemory.HumanBrain->Side : Side::NoSide;
}

Drill* RecommendedDrillOf(const HumanMemory& inMemory)
{
	return inMemory.Targets.RecommendedDrill.Value().Get();
}

bool IsOneOf(DrillState inState, std::initializer_list<DrillState> inStates)
{
	return std::find(inStates.begin(), inStates.end(), inState) != inStates.end();
}

// What matters to each side, in one place a call.
bool IsForSide(Side inSide, DrillState inState, std::initializer_list<DrillState> inForCrew,
               std::initializer_list<DrillState> inForPolice)
{
	switch (inSide)
	{
	case Side::NoSide:
		return false;
	case Side::SideRed:
		return IsOneOf(inState, inForCrew);
	case Side::SideBlue:
		return IsOneOf(inState, inForPolice);
	}
	throw std::out_of_range("inSide");
}

// Nobody can place or mend a drill any more.
bool IsLost(const Drill& inDrill)
{
	return inDrill.IsExtraTime() && IsOneOf(inDrill.State(), {DrillState::Waiting, DrillState::Jammed});
}

// None between the rounds.
std::vector<Drill*> ChosenDrillsOfMatch()
{
	std::vector<Drill*> drills;
	for (const engine::Ref<Drill>& drill : AISafeHelper::ChosenDrills())
	{
		if (drill && drill->State() != DrillState::Initialize)
		{
			drills.push_back(drill.Get());
		}
	}
	return drills;
}

} // namespace

// --- Moving to a safe ------------------------------------------------------------------------------------------------

void DesireMoveToSafe::OnDesireWin()
{
	if (Resources() == nullptr)
	{
		return;
	}
	AIUtils::SetNextTimeStamp(Resources()->NextBattleTimeStamp, *this, 6, 8);
	if (AIThrowableHelper::CanMoveFastAfterThrowingObject(m_HumanMemory))
	{
		Offer(Resources()->MoveSpeed, EnemyDefs::ActualHumanMoveSpeed::Fast);
	}
}

void DesireMoveToSafe::OnDesireLost()
{
	AIUtils::MoveToStop(m_HumanMemory, *this, STEP_TO_STOP);
}

void DesireMoveToSafe::OnTick(float)
{
	m_ActualDesirability = 0;
	if (CanMoveToSafe())
	{
		const Drills chosen = ChosenDrillsOfMatch();
		if (!chosen.empty())
		{
			m_ActualDesirability = m_Desirability;
			HandleSafeSelectionAndDesirability(chosen);
		}
	}
}

bool DesireMoveToSafe::CanMoveToSafe()
{
	constexpr float TOO_CLOSE = 1.0f; // to the enemy, in metres
	if (Resources() == nullptr || AITutorialUtils::IsTutorialActive() || Resources()->IsReactingOnFlash.GetValue() ||
	    Resources()->IsGuardingSafe.GetValue() ||
	    !AIUtils::HasTimeStampPassed(Resources()->NextMoveToSafeTimeStamp, *this) ||
	    m_RookieGate.MustGiveUp(ROOKIE_MOVE_TO_SAFE))
	{
		return false;
	}
	const HumanMemory* const enemy = TargetHumanOf(m_HumanMemory);
	return enemy == nullptr || engine::Distance(RootPositionOf(*enemy), RootPositionOf(m_HumanMemory)) >= TOO_CLOSE;
}

void DesireMoveToSafe::HandleSafeSelectionAndDesirability(const Drills& inChosen)
{
	constexpr float FAR_FROM_SAFE = 4.0f; // metres
	if (inChosen.size() == 1)
	{
		Choose(*inChosen.front());
		return;
	}
	const Side side = SideOf(m_HumanMemory);
	const bool isNear = Resources()->IsNearSafe.GetValue();
	const bool isAfterGuard = Resources()->IsAfterGuardingSafe.GetValue();
	const Drill* const drill = RecommendedDrillOf(m_HumanMemory);
	const bool isSet = m_PreviouslyChosenDrill && drill != nullptr;
	const auto isSomebodyThere = [&](bool inFriendlies) {
		return AIUtils::IsAnyOfBrainsNearSafe(m_HumanMemory, AT_SAFE, *drill, inFriendlies);
	};

	if (isSet && !isNear && DistanceTo(m_HumanMemory, *drill) > FAR_FROM_SAFE && isSomebodyThere(true))
	{
		HandleNormalCase(inChosen);
	}
	else if (isSet && DistanceTo(m_HumanMemory, *drill) < FAR_FROM_SAFE && isSomebodyThere(false))
	{
		m_ActualDesirability = 0;
	}
	else if (!isNear && !isSet)
	{
		HandleInitialCase(inChosen);
	}
	else if (isAfterGuard && (isSet || !isNear))
	{
		HandleNormalCase(inChosen);
	}
	else if (!isAfterGuard && isSet)
	{
		const bool isOthersWork =
		    IsForSide(side, drill->State(), {DrillState::Drilling}, {DrillState::Waiting, DrillState::Jammed});
		if (drill->State() == DrillState::Finished ||
		    (isOthersWork && AISafeHelper::IsSomeOtherDrillMoreInteresting(*drill, side)))
		{
			HandleNormalCase(inChosen);
		}
	}
	else
	{
		const auto nameOf = [](const Drill* inDrill) { return inDrill != nullptr ? inDrill->Holder().Name() : "none"; };
		engine::Log::Information("Unexpected state in DesireMoveToSafe: inIsNearSafe: " + std::to_string(isNear) +
		                         ", m_PreviouslyChosenDrill: " + nameOf(m_PreviouslyChosenDrill.Get()) +
		                         ", inRecommendedDrill.Value: " + nameOf(drill) +
		                         ", inIsAfterGuardingSafe: " + std::to_string(isAfterGuard));
	}
}

DesireMoveToSafe::Drills DesireMoveToSafe::GetPreferredDrills(const Drills& inChosen) const
{
	Drills preferred;
	for (Drill* const drill : inChosen)
	{
		if (IsOneOf(drill->State(), {DrillState::Initialize, DrillState::Disabled}))
		{
			engine::Log::Information(std::string("Unexpected drill state in DesireMoveToSafe!!! (") +
			                         (drill->State() == DrillState::Disabled ? "Disabled)" : "Initialize)"));
		}
		if (IsForSide(SideOf(m_HumanMemory), drill->State(), {DrillState::Waiting, DrillState::Jammed},
		              {DrillState::Drilling, DrillState::Placing}) &&
		    !AIUtils::IsAnyOfBrainsNearSafe(m_HumanMemory, AT_SAFE, *drill, true))
		{
			preferred.push_back(drill);
		}
	}
	return preferred;
}

DesireMoveToSafe::Drills DesireMoveToSafe::FilterDrillsByDirectionToEnemy(const Drills& inDrills) const
{
	constexpr float NEXT_TO_ME = 3.0f; // metres
	if (inDrills.size() < 2)
	{
		return inDrills;
	}
	Drills kept;
	std::copy_if(inDrills.begin(), inDrills.end(), std::back_inserter(kept), [&](const Drill* inDrill) {
		return DistanceTo(m_HumanMemory, *inDrill) > NEXT_TO_ME || !AIUtils::IsEnemyAtDrill(m_HumanMemory, *inDrill);
	});
	return kept.empty() ? inDrills : kept;
}

void DesireMoveToSafe::HandleInitialCase(const Drills& inChosen)
{
	const bool isPolice = SideOf(m_HumanMemory) == Side::SideBlue;
	AISafeHelper::Init(static_cast<int>(inChosen.size()));
	Choose(*inChosen.front());
	const Drills preferred = GetPreferredDrills(inChosen);
	if (preferred.size() == 1)
	{
		Choose(*preferred.front());
	}
	else if (!preferred.empty() || isPolice)
	{
		const Drills& drills = preferred.empty() ? inChosen : preferred;
		const auto index = static_cast<std::size_t>(AISafeHelper::GetNonRepeatingRandomSafeIndex(isPolice));
		Choose(*drills[index % drills.size()]);
	}
	else
	{
		m_ActualDesirability = 0;
	}
}

void DesireMoveToSafe::HandleNormalCase(const Drills& inChosen)
{
	const Drills preferred = FilterDrillsByDirectionToEnemy(GetPreferredDrills(inChosen));
	if (preferred.size() == 1)
	{
		Choose(*preferred.front());
		return;
	}
	const bool isAllDone = std::all_of(inChosen.begin(), inChosen.end(),
	                                   [](const Drill* inDrill) { return inDrill->State() == DrillState::Finished; });
	if (!preferred.empty() || !isAllDone)
	{
		AssignRandomDrill(inChosen);
		return;
	}
	m_ActualDesirability = 0;
	if (!m_AllSafesDrilledStateReported)
	{
		m_AllSafesDrilledStateReported = true;
		engine::Log::Information("All safes are drilled!!! (this will be reported only once per one bot)");
	}
}

void DesireMoveToSafe::AssignRandomDrill(const Drills& inChosen)
{
	constexpr double WAIT_UNTIL_NEW_DRILL = 2.5; // seconds
	if (m_DrillAssignedTimestamp >= 0.0 && engine::Time::Now() <= m_DrillAssignedTimestamp + WAIT_UNTIL_NEW_DRILL)
	{
		return;
	}
	Drills others;
	std::copy_if(inChosen.begin(), inChosen.end(), std::back_inserter(others),
	             [&](const Drill* inDrill) { return inDrill != m_PreviouslyChosenDrill.Get(); });
	const int index = RepeatableRandomNumberGenerator::RandomRange(0, static_cast<int>(others.size()));
	Choose(*others[static_cast<std::size_t>(index)]);
	m_DrillAssignedTimestamp = engine::Time::Now();
}

void DesireMoveToSafe::Choose(Drill& inDrill)
{
	m_PreviouslyChosenDrill = inDrill;
	m_HumanMemory.Targets.RecommendedDrill.SetValue(inDrill);
}

void BehaviorMoveToSafe::OnActivate()
{
	if (Resources() != nullptr && AIThrowableHelper::CanMoveFastAfterThrowingObject(m_HumanMemory))
	{
		Offer(Resources()->MoveSpeed, EnemyDefs::ActualHumanMoveSpeed::Fast);
	}
}

void BehaviorMoveToSafe::OnTick(float)
{
	constexpr float NEAR_SAFE2 = 3.75f; // squared metres
	if (Resources() == nullptr || !Resources()->MovePosition.TryToLock(this))
	{
		return;
	}
	HumanResources& resources = *Resources();
	Offer(resources.MoveSpeed, EnemyDefs::ActualHumanMoveSpeed::Fast);
	if (!MoveToStand())
	{
		return;
	}
	Offer(resources.IsAfterGuardingSafe, false);
	Offer(resources.IsInCover, false);
	const Drill* const drill = RecommendedDrillOf(m_HumanMemory);
	if (drill == nullptr)
	{
		return;
	}

	const float distance = DistanceTo(m_HumanMemory, *drill);
	const bool isTaken =
	    distance < AT_SAFE && AIUtils::IsAnyOfBrainsFromAllSidesNearSafe(m_HumanMemory, *drill, AT_SAFE);
	const bool isThere = distance * distance < NEAR_SAFE2;
	LockAndSet(resources.IsNearSafe, isThere);
	resources.MovePosition.SetValue(
	    isTaken || isThere ? AIUtils::GetNewMoveToStopPosition(m_HumanMemory, STEP_TO_STOP) : PlaceOf(*drill), this);

	Offer(resources.LookTransform, nullptr);
	Offer(resources.LookDirection, Vector3::Zero());
	Offer(resources.IsMovingToCover, false);
}

// --- Working at one --------------------------------------------------------------------------------------------------

bool DesireDrillSafe::ShouldDrill(Side inSide, const Drill& inDrill)
{
	return IsForSide(inSide, inDrill.State(), {DrillState::Waiting, DrillState::Jammed, DrillState::Placing},
	                 {DrillState::Drilling, DrillState::Jamming});
}

void DesireDrillSafe::OnDesireWin()
{
	if (Resources() != nullptr)
	{
		Offer(Resources()->IsDrilling, true);
		AIUtils::MoveToStop(m_HumanMemory, *this, STEP_TO_STOP);
	}
}

void DesireDrillSafe::OnDesireLost()
{
	if (Resources() != nullptr)
	{
		Offer(Resources()->IsDrilling, false);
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
	if (!m_RookieGate.MustGiveUp(ROOKIE_WORK) && ShouldDrill(SideOf(m_HumanMemory), *drill))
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
		// As after taking over the body of somebody who stood there.
		Offer(Resources()->MovePosition, PlaceOf(*drill) - drill->Holder().Forward() * STEP_BACK);
		return;
	}
	if (distance * distance > DISTANCE_TO_STOP2 &&
	    !AIUtils::IsAnyOfBrainsFromAllSidesNearSafe(m_HumanMemory, *drill, AT_SAFE))
	{
		Offer(Resources()->MovePosition, PlaceOf(*drill));
		return;
	}
	AIUtils::MoveToStop(m_HumanMemory, *this, STEP_TO_STOP);
	// Whoever still looks at an enemy does not face the drill.
	Offer(Resources()->LookTransform, nullptr);
	Offer(Resources()->Aim, false);
	Offer(Resources()->LookDirection, (PlaceOf(*drill) - RootPositionOf(m_HumanMemory)).Normalized());
}

void DesireIsInRookieMode::OnTick(float)
{
	m_ActualDesirability = GameDefs::GameMode::IsRookieGame() ? m_Desirability : 0;
}

// --- Guarding one ----------------------------------------------------------------------------------------------------

bool DesireGuardSafe::IsDrillInteresting(const Drill& inDrill, Side inSide)
{
	return !IsLost(inDrill) &&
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
		Offer(Resources()->IsMovingToCover, false);
	}
}

void DesireGuardSafe::OnTick(float)
{
	m_ActualDesirability = 0;
	const Drill* const drill = RecommendedDrillOf(m_HumanMemory);
	if (Resources() == nullptr || drill == nullptr || Resources()->IsAfterGuardingSafe.GetValue())
	{
		return;
	}
	const Side side = SideOf(m_HumanMemory);
	if (AISafeHelper::IsSomeOtherDrillMoreInteresting(*drill, side))
	{
		Offer(Resources()->IsGuardingSafe, false);
		Offer(Resources()->IsAfterGuardingSafe, true);
	}
	else if (Resources()->IsGuardingSafe.GetValue())
	{
		m_ActualDesirability = IsDrillInteresting(*drill, side) ? m_DesirabilityGuarding : 0;
	}
	else if (Resources()->IsNearSafe.GetValue())
	{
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
		Offer(Resources()->IsGuardingSafe, true);
		Offer(Resources()->IsMovingToTarget, false);
	}
	else if (engine::Time::Now() >= m_GuardingStopTimeStamp)
	{
		EndGuard();
	}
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
	Offer(Resources()->IsGuardingSafe, false);
	Offer(Resources()->IsAfterGuardingSafe, true);
}

// --- Safes on the way ------------------------------------------------------------------------------------------------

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
	const Vector3 way = PlaceOf(inDrill) - ChestPositionOf(m_HumanMemory);
	const float distance = way.Length();
	if (distance > MAX_CONSIDERED_DISTANCE || std::abs(way.Y) > SAME_FLOOR || IsLost(inDrill) ||
	    AIUtils::IsAnyOfBrainsFromAllSidesNearSafe(m_HumanMemory, inDrill, AT_SAFE) ||
	    (distance < CHECK_ENEMY_DISTANCE && AIUtils::IsEnemyAtDrill(m_HumanMemory, inDrill)))
	{
		return false;
	}
	const Side side = SideOf(m_HumanMemory);
	return IsForSide(side, inDrill.State(), {DrillState::Waiting, DrillState::Jammed, DrillState::Jamming},
	                 {DrillState::Drilling, DrillState::Placing}) ||
	       (DistanceTo(m_HumanMemory, inDrill) < ME_CLOSE_TO_SAFE &&
	        IsForSide(side, inDrill.State(), {DrillState::Placing}, {DrillState::Jamming}));
}

void DesireMoveToNearSafe::OnTick(float)
{
	constexpr float MAX_ALLOWED_DISTANCE = 7.5f; // metres
	constexpr float REALLY_CLOSE = 2.5f;
	m_ActualDesirability = 0;
	if (Resources() == nullptr || Resources()->IsReactingOnFlash.GetValue() || m_RookieGate.MustGiveUp(ROOKIE_WORK) ||
	    AITutorialUtils::IsTutorialActive())
	{
		return;
	}
	std::vector<Drill*> drills = ChosenDrillsOfMatch();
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

void BehaviorMoveNearToSafe::OnActivate()
{
	if (Resources() != nullptr && AIThrowableHelper::CanMoveFastAfterThrowingObject(m_HumanMemory))
	{
		Offer(Resources()->MoveSpeed, EnemyDefs::ActualHumanMoveSpeed::Fast);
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
	Offer(resources.IsAfterGuardingSafe, false);
	Offer(resources.IsInCover, false);
	const Drill* const drill = RecommendedDrillOf(m_HumanMemory);
	if (drill == nullptr)
	{
		return;
	}
	if (DistanceTo(m_HumanMemory, *drill) > ARRIVED)
	{
		resources.MovePosition.SetValue(PlaceOf(*drill), this);
	}
	Offer(resources.LookTransform, nullptr);
	Offer(resources.LookDirection, Vector3::Zero());
	Offer(resources.IsMovingToCover, false);
}
