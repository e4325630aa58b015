#include "game/ai/nodes/reactions/ReactionNodes.h"

#include "engine/core/Time.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/nodes/abilities/AbilityWrapper.h"
#include "game/ai/nodes/combat/ShootNodes.h"
#include "game/ai/nodes/objectives/AISafeHelper.h"
#include "game/ai/nodes/objectives/AIUtils.h"
#include "game/ai/nodes/reactions/AIThrowableHelper.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/defs/match/GameMode.h"
#include "game/match/modes/BattleManager.h"

#include <algorithm>

using engine::Vector3;

void DesireBattle::OnDesireWin()
{
	m_IsFighting = true;
	if (BattleManager* manager = BattleManager::Instance(); manager != nullptr && m_HumanMemory.OwnerBrain)
	{
		manager->RegisterToBattle(*m_HumanMemory.OwnerBrain);
	}
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->NextBattleTimeStamp, NO_TIME_STAMP);
		if (AIThrowableHelper::CanMoveFastAfterThrowingObject(m_HumanMemory))
		{
			TryWrite(Resources()->MoveSpeed, EnemyDefs::ActualHumanMoveSpeed::Fast);
		}
		AIUtils::SetNextTimeStamp(Resources()->NextMoveToSafeTimeStamp, *this, 2, 3);
	}
}

void DesireBattle::OnDesireLost()
{
	m_IsFighting = false;
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->LookTransform, nullptr);
		TryWrite(Resources()->LookDirection, Vector3::Zero());
	}
}

void DesireBattle::OnTick(float)
{
	m_ActualDesirability = WantsToFight() ? m_Desirability : 0;
}

bool DesireBattle::WantsToFight() const
{
	constexpr float ATTACK_DISTANCE = 10.0f; // metres
	constexpr float ATTACK_DISTANCE_WHILE_DRILLING = 2.5f;
	constexpr float BREAK_OFF_DISTANCE = 14.0f; // larger, so that retreating doesn't end the fight
	const HumanMemory* const enemy = TargetHumanOf(m_HumanMemory);
	if (enemy == nullptr || Resources() == nullptr)
	{
		return false;
	}
	if (AreAllSafesDrilled() || GameDefs::GameMode::IsRookieGame())
	{
		return true;
	}
	const float distance = engine::Distance(RootPositionOf(*enemy), RootPositionOf(m_HumanMemory));
	if (IsUnderFireFrom(distance))
	{
		return true;
	}
	if (m_IsFighting)
	{
		return distance < BREAK_OFF_DISTANCE;
	}
	return engine::Time::Now() >= Resources()->NextBattleTimeStamp.GetValue() &&
	       distance < (Resources()->IsDrilling.GetValue() ? ATTACK_DISTANCE_WHILE_DRILLING : ATTACK_DISTANCE);
}

// Whether the character is under fire and an enemy at that distance is in range to shoot back. False in the last moment
// of its work at a drill.
bool DesireBattle::IsUnderFireFrom(float inDistance) const
{
	constexpr float NEARLY_DONE = 1.0f; // seconds; bots under fire live little longer
	const Drill* const drill = AISafeHelper::RecommendedDrillOf(m_HumanMemory);
	if (drill != nullptr && Resources()->IsDrilling.GetValue() && drill->TargetProgressTime() > 0.0f &&
	    drill->TargetProgressTime() > drill->HoldTime() - NEARLY_DONE)
	{
		return false;
	}
	return AIUtils::IsUnderFire(*Resources()) && inDistance < BehaviorSoldierAttackShoot::RETURN_FIRE_RANGE;
}

bool DesireBattle::AreAllSafesDrilled() const
{
	const auto& drills = AISafeHelper::ChosenDrills();
	const bool isPolice = m_HumanMemory.HumanBrain && m_HumanMemory.HumanBrain->Side == MultiplayerDefs::Side::SideBlue;
	return !drills.empty() && std::all_of(drills.begin(), drills.end(), [&](const engine::Ref<Drill>& inDrill) {
		return inDrill && (inDrill->State() == Drill::DrillState::Finished ||
		                   (isPolice && inDrill->State() == Drill::DrillState::Jammed));
	});
}

void DesireHitReaction::OnTick(float)
{
	m_ActualDesirability = Resources() != nullptr && Resources()->IsTakingHits.GetValue() ? m_Desirability : 0;
}

void BehaviorHitReaction::OnTick(float)
{
	if (Resources() == nullptr)
	{
		return;
	}
	const bool hasMovement = Resources()->MovePosition.TryToLock(this);
	if (Resources()->LookDirection.TryToLock(this) && hasMovement)
	{
		StopMoving();
		Resources()->LookDirection.SetValue({}, this);
	}
}

void DesireFlashReaction::OnDesireLost()
{
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->IsReactingOnFlash, false);
		TryWrite(Resources()->ReactionTargetSet, false);
	}
}

void DesireFlashReaction::OnTick(float)
{
	m_ActualDesirability = 0;
	if (Resources() == nullptr)
	{
		return;
	}
	const double begin = Resources()->FlashHitTimestamp.GetValue();
	const double duration = Resources()->FlashHitDuration.GetValue();
	if (begin < 0.0 || duration < 0.0 || engine::Time::Now() > begin + duration)
	{
		TryWrite(Resources()->IsReactingOnFlash, false);
	}
	else if (Resources()->IsReactingOnFlash.GetValue())
	{
		m_ActualDesirability = m_DesirabilityWhileActive;
	}
	else
	{
		m_ActualDesirability = m_Desirability;
		TryWrite(Resources()->ReactionTargetSet, false);
		TryWrite(Resources()->IsReactingOnFlash, true);
	}
}

void BehaviorFlashReaction::OnTick(float)
{
	constexpr float HEIGHT = 1.0f; // metres
	constexpr float FORCE_RAYCAST_DISTANCE = 10.0f;
	if (Resources() == nullptr)
	{
		return;
	}
	HumanResources& resources = *Resources();
	const Vector3 flash = resources.FlashPosition.GetValue();
	TryWrite(resources.LookTransform, nullptr); // has priority over the direction
	TryWrite(resources.LookDirection, (RootPositionOf(m_HumanMemory) - flash).Normalized());
	if (resources.ReactionTargetSet.GetValue())
	{
		return;
	}
	const Vector3 place = AIUtils::GetFurthestNonObstructedPoint(m_HumanMemory, flash, HEIGHT, GetPositionsAround(),
	                                                             FORCE_RAYCAST_DISTANCE);
	if (!(place == Vector3::Zero()))
	{
		TryWrite(resources.MovePosition, place);
		TryWrite(resources.MoveSpeed, EnemyDefs::ActualHumanMoveSpeed::ReallySlow);
		TryWrite(resources.ReactionTargetSet, true);
	}
}

std::vector<Vector3> BehaviorFlashReaction::GetPositionsAround() const
{
	constexpr float POINT_COUNT = 4.0f;
	std::vector<Vector3> positions;
	for (const float radius : {1.0f, 2.0f, 3.0f, 4.0f})
	{
		const std::vector<Vector3> circle =
		    AIUtils::GetPositionsAroundOnNavmesh(RootPositionOf(m_HumanMemory), radius, POINT_COUNT);
		positions.insert(positions.end(), circle.begin(), circle.end());
	}
	return positions;
}

void DesireDeath::OnDesireWin()
{
	if (BattleManager* manager = BattleManager::Instance(); manager != nullptr && m_HumanMemory.OwnerBrain)
	{
		manager->Unregister(*m_HumanMemory.OwnerBrain);
	}
}

void DesireDeath::OnTick(float)
{
	const ObjectStatus* const status = m_HumanMemory.ObjectStatus.Get();
	m_ActualDesirability = status != nullptr && status->ActualHP() <= 0.0f ? m_Desirability : 0;
}

void BehaviorDeath::OnTick(float)
{
	if (Resources() == nullptr)
	{
		return;
	}
	const std::shared_ptr<AbilityWrapper>& ability = Resources()->Ability.GetValue();
	if (ability != nullptr && ability->IsAbilityRunning() && ability->Type() == AbilityType::Bulldozer)
	{
		ability->OnDeath();
	}
}
