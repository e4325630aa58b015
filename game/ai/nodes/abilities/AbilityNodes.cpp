#include "game/ai/nodes/abilities/AbilityNodes.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/nodes/abilities/AbilityWrapper.h"
#include "game/ai/nodes/abilities/AiAbilityUtils.h"
#include "game/ai/nodes/combat/ShootNodes.h"
#include "game/ai/nodes/objectives/AISafeHelper.h"
#include "game/ai/nodes/objectives/AIUtils.h"
#include "game/ai/nodes/tutorial/AITutorialUtils.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"

#include <algorithm>

namespace
{

constexpr float CLOSE_ENEMY = 5.0f;
constexpr int JAMMER_PERCENT = 5;
constexpr int MAX_AMMO_DELAY = 50; // seconds
constexpr float HINT_REACH = 1.0f;
constexpr float HINT_SEARCH = 10.0f;
constexpr int MINE_PERCENT = 25;
constexpr float MIN_ENEMY_DISTANCE = 14.0f; // metres
constexpr double SECONDS_WITH_ONE_HINT = 10.0;
constexpr double SECONDS_WITHOUT_HINTS = 5.0;
constexpr double SECONDS_UNTIL_MINE = 0.8;
constexpr double SECONDS_WITHOUT_GUN = 1.8; // until the syringe or mine is out of the hands

bool IsDeployable(AbilityType inAbility)
{
	return inAbility == AbilityType::SentryGun || inAbility == AbilityType::TripMine;
}

// Keeps mines away from the drills of this round, where they would kill their own team.
bool IsAwayFromDrills(const AbilityHint& inHint)
{
	constexpr float MIN_DRILL_DISTANCE = 7.0f; // metres
	const auto& drills = AISafeHelper::ChosenDrills();
	return std::none_of(drills.begin(), drills.end(), [&](const engine::Ref<Drill>& inDrill) {
		return inDrill &&
		       engine::Distance(inDrill->Holder().Position(), inHint.Holder().Position()) < MIN_DRILL_DISTANCE;
	});
}

const AbilityHintList* HintsOf(AbilityType inAbility)
{
	return inAbility == AbilityType::TripMine ? static_cast<const AbilityHintList*>(TripMineHintManager::Instance())
	                                          : SentryGunHintManager::Instance();
}

} // namespace

// --- Common conditions ---

AbilityWrapper* DesireUseAbility::Ability() const
{
	return Resources() != nullptr ? Resources()->Ability.GetValue().get() : nullptr;
}

bool DesireUseAbility::IsEnemyClose() const
{
	return !AiAbilityUtils::GetEnemiesInRadius(CLOSE_ENEMY, m_HumanMemory).empty();
}

bool DesireUseAbility::IsAbilityAvailable() const
{
	if (Resources() == nullptr || Resources()->IsReactingOnFlash.GetValue() || AITutorialUtils::IsTutorialActive() ||
	    !DesireSoldierAttackShoot::GameStateAllowsShooting())
	{
		return false;
	}
	m_HumanMemory.RefreshAbilityWrapperIfMissing();
	if (Ability() == nullptr || Ability()->Type() != m_AbilityType || AIUtils::CheckECMJammer(m_HumanMemory))
	{
		return false;
	}
	Ability()->UpdateTimers();
	return Ability()->IsAbilityAvailable() && m_HumanMemory.ObjectStatus &&
	       (m_AbilityType != ::AbilityType::TripMine || !IsEnemyClose());
}

void DesireUseAbility::OnTick(float)
{
	m_ActualDesirability = IsAbilityAvailable() && IsWorthIt() ? m_Desirability : 0;
}

void DesireUseAbility::OnDesireLost()
{
	if (Ability() != nullptr && IsDeployable(Ability()->Type()))
	{
		m_LastHintBasedAbilityLossTimestamp = engine::Time::Now();
	}
}

AbilityHint* DesireUseAbility::FindHint(float inRadius) const
{
	const AbilityHintList* hints = HintsOf(m_AbilityType);
	if (hints == nullptr || !m_HumanMemory.RootTransform)
	{
		return nullptr;
	}
	const bool isMine = m_AbilityType == ::AbilityType::TripMine;
	// Mines are only laid while no enemy is near.
	if (isMine && !AiAbilityUtils::GetEnemiesInRadius(MIN_ENEMY_DISTANCE, m_HumanMemory).empty())
	{
		return nullptr;
	}
	return hints->GetClosestUnlockedHintInGivenRadius(m_HumanMemory.RootTransform->Position(), inRadius,
	                                                  m_HumanMemory.HumanBrain.Get(),
	                                                  isMine ? &IsAwayFromDrills : nullptr);
}

// --- Conditions of each ability ---

bool DesireUseMedishotAbility::IsWorthIt()
{
	return m_HumanMemory.ObjectStatus->ActualHP() != m_HumanMemory.ObjectStatus->MaximumHP();
}

bool DesireUseECMJammerAbility::IsWorthIt()
{
	return IsEnemyClose() && engine::Random::Range(0, 100) < JAMMER_PERCENT && !IsECMJammerAlreadyUsed();
}

bool DesireUseECMJammerAbility::IsECMJammerAlreadyUsed() const
{
	const GameModeBase* mode = GameManager::CurrentGameMode();
	const auto side = m_HumanMemory.HumanBrain ? m_HumanMemory.HumanBrain->Side : MultiplayerDefs::Side::NoSide;
	return mode != nullptr && ((side == MultiplayerDefs::Side::SideRed && mode->IsBlueJammed()) ||
	                           (side == MultiplayerDefs::Side::SideBlue && mode->IsRedJammed()));
}

bool DesireUseAmmoDropAbility::IsWorthIt()
{
	const double now = engine::Time::Now();
	const double next = Resources()->NextAmmoDropTimeStamp.GetValue();
	if (next == 0.0)
	{
		TryWrite(Resources()->NextAmmoDropTimeStamp, now + engine::Random::Range(0, MAX_AMMO_DELAY));
		return false;
	}
	if (now < next)
	{
		return false;
	}
	TryWrite(Resources()->NextAmmoDropTimeStamp, 0.0);
	Ability()->ResetRechargeTimer();
	return true;
}

bool DesireUseAbilityPassively::IsWorthIt()
{
	AbilityHint* hint = FindHint(HINT_REACH);
	if (hint == nullptr)
	{
		return false;
	}
	if (m_AbilityType == ::AbilityType::TripMine)
	{
		return engine::Random::Range(0, 100) < MINE_PERCENT;
	}
	TryWrite(Resources()->TargetAbilityHint, hint);
	return true;
}

bool DesireUseAbilityActively::IsWorthIt()
{
	if (engine::Time::Now() - m_LastHintBasedAbilityLossTimestamp < SECONDS_WITHOUT_HINTS ||
	    (m_ActualDesirability == 0 && MayBeDisturbed()))
	{
		return false;
	}
	ForgetTakenHint();
	AbilityHint* hint = FindHint(HINT_SEARCH);
	if (hint == nullptr)
	{
		return false;
	}
	const bool isChanged = ChangeHint(*hint);
	const AbilityHint* chosen = Resources()->TargetAbilityHint.GetValue().Get();
	return isChanged || chosen == nullptr || chosen->LockedBy().empty();
}

// Whether enemies could come too close for a mine before the character has reached a hint.
bool DesireUseAbilityActively::MayBeDisturbed() const
{
	constexpr float ENEMY_ON_ITS_WAY = 20.0f; // metres
	return m_AbilityType == ::AbilityType::TripMine &&
	       !AiAbilityUtils::GetEnemiesInRadius(ENEMY_ON_ITS_WAY, m_HumanMemory).empty();
}

// Keeps a chosen hint for some seconds.
bool DesireUseAbilityActively::ChangeHint(AbilityHint& inHint)
{
	const AbilityHint* chosen = Resources()->TargetAbilityHint.GetValue().Get();
	const double now = engine::Time::Now();
	if (chosen != nullptr && chosen != &inHint && m_LastHintChangedTimestamp >= 0.0 &&
	    now - m_LastHintChangedTimestamp < SECONDS_WITH_ONE_HINT)
	{
		return false;
	}
	TryWrite(Resources()->TargetAbilityHint, &inHint);
	m_LastHintChangedTimestamp = now;
	return true;
}

void DesireUseAbilityActively::ForgetTakenHint()
{
	const AbilityHint* chosen = Resources()->TargetAbilityHint.GetValue().Get();
	if (chosen != nullptr && Resources()->MovePosition.GetValue() != engine::Vector3::Zero() &&
	    AiAbilityUtils::IsLocked(*chosen, m_HumanMemory.HumanBrain.Get()))
	{
		TryWrite(Resources()->TargetAbilityHint, nullptr);
		TryWrite(Resources()->MovePosition, engine::Vector3::Zero());
	}
}

// --- Behaviours ---

void BehaviorUseAbility::OnTick(float)
{
	const std::shared_ptr<AbilityWrapper> ability = Resources() != nullptr ? Resources()->Ability.GetValue() : nullptr;
	if (ability == nullptr || ability->Ability() == nullptr || ability->IsDurationTimerStarted())
	{
		return;
	}
	// At a hint, a sentry gun faces the direction that the hint gives.
	AbilityHint* hint = Resources()->TargetAbilityHint.GetValue().Get();
	const bool isThere =
	    hint != nullptr && (hint->Holder().Position() - RootPositionOf(m_HumanMemory)).Length() < HINT_REACH;
	ability->Ability()->m_HintTransform = isThere ? &hint->Holder() : nullptr;
	ability->ExecuteAbilityAndStartDurationTimer();
	if (ability->Type() == AbilityType::HealSelf || ability->Type() == AbilityType::TripMine)
	{
		TryWrite(Resources()->NextAllowedShootingAfterGrenadeThrowTimestamp, engine::Time::Now() + SECONDS_WITHOUT_GUN);
	}
	if (ability->Type() == AbilityType::TripMine)
	{
		// Otherwise the mine would lie metres further on, perhaps at the drill.
		auto& standsUntil = Resources()->MoveSlowAfterThrowingGrenadeUntilTimestamp;
		TryWrite(standsUntil, std::max(standsUntil.GetValue(), engine::Time::Now() + SECONDS_UNTIL_MINE));
	}
}

void BehaviorGoToAbilityHint::OnTick(float)
{
	const AbilityHint* hint = Resources() != nullptr ? Resources()->TargetAbilityHint.GetValue().Get() : nullptr;
	if (hint != nullptr)
	{
		TryWrite(Resources()->MovePosition, hint->Holder().Position());
	}
}
