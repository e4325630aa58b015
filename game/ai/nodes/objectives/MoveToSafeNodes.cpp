#include "game/ai/nodes/objectives/MoveToSafeNodes.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/framework/RepeatableRandomNumberGenerator.h"
#include "game/ai/nodes/objectives/AISafeHelper.h"
#include "game/ai/nodes/reactions/AIThrowableHelper.h"
#include "game/ai/nodes/tutorial/AITutorialUtils.h"
#include "game/defs/match/MultiplayerDefs.h"

#include <algorithm>
#include <iterator>

using namespace AISafeHelper;
using DrillState = Drill::DrillState;
using engine::Vector3;
using MultiplayerDefs::Side;

void DesireMoveToSafe::OnDesireWin()
{
	if (Resources() == nullptr)
	{
		return;
	}
	AIUtils::SetNextTimeStamp(Resources()->NextBattleTimeStamp, *this, 6, 8);
	if (AIThrowableHelper::CanMoveFastAfterThrowingObject(m_HumanMemory))
	{
		TryWrite(Resources()->MoveSpeed, EnemyDefs::ActualHumanMoveSpeed::Fast);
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
		const Drills chosen = DrillsInUse();
		if (!chosen.empty())
		{
			m_ActualDesirability = m_Desirability;
			HandleSafeSelectionAndDesirability(chosen);
		}
	}
}

bool DesireMoveToSafe::CanMoveToSafe()
{
	constexpr float TOO_CLOSE = 1.0f;           // to the enemy, in metres
	constexpr float ROOKIE_MOVE_TO_SAFE = 5.0f; // percent
	if (Resources() == nullptr || AITutorialUtils::IsTutorialActive() || Resources()->IsReactingOnFlash.GetValue() ||
	    Resources()->IsGuardingSafe.GetValue() || !AIThrowableHelper::CanMoveFastAfterThrowingObject(m_HumanMemory) ||
	    !AIUtils::HasTimeStampPassed(Resources()->NextMoveToSafeTimeStamp, *this) ||
	    m_RookieThrottle.MustGiveUp(ROOKIE_MOVE_TO_SAFE))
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
		if (drill->State() == DrillState::Finished || drill->IsOutOfPlay() ||
		    (isOthersWork && IsSomeOtherDrillMoreInteresting(m_HumanMemory, *drill)))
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
		if (drill->State() == DrillState::Initialize || drill->State() == DrillState::Disabled)
		{
			engine::Log::Information(std::string("Unexpected drill state in DesireMoveToSafe!!! (") +
			                         (drill->State() == DrillState::Disabled ? "Disabled)" : "Initialize)"));
		}
		if (IsUnattended(m_HumanMemory, *drill))
		{
			preferred.push_back(drill);
		}
	}
	return preferred;
}

// Whether a teammate is on the way there and closer.
bool DesireMoveToSafe::IsTeammateCloser(const Drill& inDrill) const
{
	const std::vector<HumanBrain*> mates = AIUtils::GetBrains(SideOf(m_HumanMemory), true);
	return std::any_of(mates.begin(), mates.end(), [&](const HumanBrain* inMate) {
		const HumanMemory& mate = inMate->HumanMemory();
		return inMate->IsAlive() && !AIUtils::IsItMe(m_HumanMemory, *inMate) && RecommendedDrillOf(mate) == &inDrill &&
		       DistanceTo(mate, inDrill) < DistanceTo(m_HumanMemory, inDrill);
	});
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
	Init(static_cast<int>(inChosen.size()));
	Choose(*inChosen.front());
	const Drills preferred = GetPreferredDrills(inChosen);
	if (preferred.size() == 1)
	{
		Choose(*preferred.front());
	}
	else if (!preferred.empty() || isPolice)
	{
		const Drills& drills = preferred.empty() ? inChosen : preferred;
		const auto index = static_cast<std::size_t>(GetNonRepeatingRandomSafeIndex(isPolice));
		Choose(*drills[index % drills.size()]);
	}
	else
	{
		m_ActualDesirability = 0;
	}
}

// Keeps the current safe, unless it needs no work and another one does. Choosing again whenever a character stands
// there would make the bot walk to and fro.
void DesireMoveToSafe::HandleNormalCase(const Drills& inChosen)
{
	const bool isAfterGuard = Resources()->IsAfterGuardingSafe.GetValue();
	const Drills preferred = FilterDrillsByDirectionToEnemy(GetPreferredDrills(inChosen));
	// Checks the current drill, not m_PreviouslyChosenDrill: DesireMoveToNearSafe may have replaced it.
	const auto isHeadingForOneOf = [this](const Drills& inDrills) {
		return std::find(inDrills.begin(), inDrills.end(), RecommendedDrillOf(m_HumanMemory)) != inDrills.end();
	};
	if (!preferred.empty())
	{
		if (!isHeadingForOneOf(preferred) || isAfterGuard)
		{
			Drills free = preferred;
			std::erase_if(free, [this](const Drill* inDrill) { return IsTeammateCloser(*inDrill); });
			AssignRandomDrill(free.empty() ? preferred : free);
		}
		return;
	}
	Drills unfinished;
	std::copy_if(inChosen.begin(), inChosen.end(), std::back_inserter(unfinished),
	             [](const Drill* inDrill) { return inDrill->State() != DrillState::Finished; });
	if (!unfinished.empty())
	{
		if (!isHeadingForOneOf(unfinished) || isAfterGuard)
		{
			AssignRandomDrill(unfinished);
		}
		return;
	}
	m_ActualDesirability = 0;
	if (!m_AllSafesDrilledStateReported)
	{
		m_AllSafesDrilledStateReported = true;
		engine::Log::Information("All safes are drilled!!! (this will be reported only once per one bot)");
	}
}

void DesireMoveToSafe::AssignRandomDrill(Drills inDrills)
{
	constexpr double WAIT_UNTIL_NEW_DRILL = 2.5; // seconds
	if (inDrills.size() == 1)
	{
		Choose(*inDrills.front());
		return;
	}
	if (m_DrillAssignedTimestamp >= 0.0 && engine::Time::Now() <= m_DrillAssignedTimestamp + WAIT_UNTIL_NEW_DRILL)
	{
		return;
	}
	std::erase(inDrills, RecommendedDrillOf(m_HumanMemory));
	const int index = RepeatableRandomNumberGenerator::RandomRange(0, static_cast<int>(inDrills.size()));
	Choose(*inDrills[static_cast<std::size_t>(index)]);
	m_DrillAssignedTimestamp = engine::Time::Now();
}

void DesireMoveToSafe::Choose(Drill& inDrill)
{
	m_PreviouslyChosenDrill = inDrill;
	m_HumanMemory.Targets.RecommendedDrill.SetValue(inDrill);
}

void BehaviorGoToSafe::OnActivate()
{
	if (Resources() != nullptr && AIThrowableHelper::CanMoveFastAfterThrowingObject(m_HumanMemory))
	{
		TryWrite(Resources()->MoveSpeed, EnemyDefs::ActualHumanMoveSpeed::Fast);
	}
}

// The path may end beside the drill. Looking along the path would then turn the character away and interrupt the work.
void BehaviorGoToSafe::LookAhead(const Drill& inDrill)
{
	constexpr float LAST_STEPS = 3.0f;           // metres
	constexpr double ENEMY_MEMORY_SECONDS = 1.5; // seconds
	if (AIUtils::HasJustSeenEnemy(*Resources(), ENEMY_MEMORY_SECONDS))
	{
		return; // keeps looking where the enemy took cover
	}
	const bool isNear = DistanceTo(m_HumanMemory, inDrill) < LAST_STEPS;
	TryWrite(Resources()->LookTransform, nullptr);
	TryWrite(Resources()->LookDirection, isNear ? DirectionTo(m_HumanMemory, inDrill) : Vector3::Zero());
}

void BehaviorMoveToSafe::OnTick(float)
{
	constexpr float NEAR_SAFE2 = 3.75f; // squared metres
	if (Resources() == nullptr || !Resources()->MovePosition.TryToLock(this))
	{
		return;
	}
	HumanResources& resources = *Resources();
	TryWrite(resources.MoveSpeed, EnemyDefs::ActualHumanMoveSpeed::Fast);
	if (!MoveToStand())
	{
		return;
	}
	TryWrite(resources.IsAfterGuardingSafe, false);
	TryWrite(resources.IsInCover, false);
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
	resources.MovePosition.SetValue(isTaken || isThere ? AIUtils::GetNewMoveToStopPosition(m_HumanMemory, STEP_TO_STOP)
	                                                   : drill->Holder().Position(),
	                                this);

	LookAhead(*drill);
	TryWrite(resources.IsMovingToCover, false);
}
