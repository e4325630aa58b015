#include "game/ai/nodes/reactions/ThrowGrenadeNodes.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/physics/CharacterController.h"
#include "game/abilities/deployables/TripMineProjectile.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/ai/nodes/abilities/AbilityWrapper.h"
#include "game/ai/nodes/combat/ShootNodes.h"
#include "game/ai/nodes/objectives/AIUtils.h"
#include "game/ai/nodes/reactions/AIThrowableHelper.h"
#include "game/ai/nodes/tutorial/AITutorialUtils.h"
#include "game/weapons/bullets/ThrowingKnifeBullet.h"
#include "game/weapons/thirdperson/ObjectThrower3PV.h"

#include <algorithm>

using engine::Vector3;
using WeaponDefs::WeaponID;

namespace
{
constexpr double NO_SHOOTING_AFTER_THROWING = 0.7; // seconds, until the weapon is up again
} // namespace

void DesireThrowGrenade::OnActivate()
{
	HumanDesire::OnActivate();
	m_HoldInActionDesirabilityTimeStamp = -1.0;
	m_AvailableTimeStamp = -1.0;
}

void DesireThrowGrenade::OnDesireWin()
{
	constexpr double UNTIL_IT_HAS_GONE_OFF = 2.4; // seconds
	const double now = engine::Time::Now();
	m_HoldInActionDesirabilityTimeStamp = now + (HasGrenade() ? 0.8 : 0.6);
	if (Resources() != nullptr)
	{
		// Shared cooldown: several nodes of the brain may throw.
		TryWrite(Resources()->NextThrowTimeStamp, now + (HasGrenade() ? 10.0 : 15.0));
		// Set now, not when this desire loses: by then, the other desires of that tick have been evaluated.
		TryWrite(Resources()->NextAllowedShootingAfterGrenadeThrowTimestamp,
		         m_HoldInActionDesirabilityTimeStamp + NO_SHOOTING_AFTER_THROWING);
		TryWrite(Resources()->MoveSpeed, EnemyDefs::ActualHumanMoveSpeed::ReallySlow);
		// Keeps the thrower out of its own flash or blast.
		TryWrite(Resources()->MoveSlowAfterThrowingGrenadeUntilTimestamp,
		         HasGrenade() ? now + UNTIL_IT_HAS_GONE_OFF : NO_TIME_STAMP);
	}
}

void DesireThrowGrenade::OnDesireLost()
{
	constexpr double NEXT_ATTEMPT = 1.0; // seconds
	m_HoldInActionDesirabilityTimeStamp = -1.0;
	m_AvailableTimeStamp = -1.0;
	if (Resources() == nullptr)
	{
		return;
	}
	if (Resources()->IsThrowingGrenade.GetValue())
	{
		TryWrite(Resources()->NextAllowedShootingAfterGrenadeThrowTimestamp,
		         engine::Time::Now() + NO_SHOOTING_AFTER_THROWING);
		return;
	}
	// Interrupted before the arm moved, so nothing is thrown.
	TryWrite(Resources()->NextThrowTimeStamp, engine::Time::Now() + NEXT_ATTEMPT);
	TryWrite(Resources()->NextAllowedShootingAfterGrenadeThrowTimestamp, NO_TIME_STAMP);
	TryWrite(Resources()->MoveSlowAfterThrowingGrenadeUntilTimestamp, NO_TIME_STAMP);
}

void DesireThrowGrenade::FindThrowable()
{
	if (!m_Thrower && m_HumanMemory.RootTransform)
	{
		m_Thrower = m_HumanMemory.RootTransform->GetComponentInChildren<ObjectThrower3PV>();
	}
	if (m_WeaponID == WeaponID{} && m_Thrower)
	{
		m_WeaponID = m_Thrower->ThrowableId();
	}
}

bool DesireThrowGrenade::HasGrenade() const
{
	return ObjectThrower3PV::IsGrenade(m_WeaponID);
}

void DesireThrowGrenade::OnTick(float)
{
	FindThrowable();
	m_ActualDesirability = Resources() != nullptr ? Evaluate() : 0;
}

int DesireThrowGrenade::Evaluate()
{
	constexpr double GRACE = 1.0; // seconds
	const std::shared_ptr<AbilityWrapper>& ability = Resources()->Ability.GetValue();
	const HumanMemory* const enemy = TargetHumanOf(m_HumanMemory);
	if (!DesireSoldierAttackShoot::GameStateAllowsShooting() || (ability != nullptr && ability->IsAbilityRunning()) ||
	    AITutorialUtils::IsTutorialActive() || enemy == nullptr || (HasGrenade() && IsTooCloseForGrenade(*enemy)))
	{
		return 0;
	}
	const double now = engine::Time::Now();
	if (now < m_HoldInActionDesirabilityTimeStamp)
	{
		return m_DesirabilityInAction;
	}
	if (Resources()->IsReloading.GetValue() || now < Resources()->NextThrowTimeStamp.GetValue())
	{
		return 0;
	}
	m_AvailableTimeStamp = m_AvailableTimeStamp < 0.0 ? now + GRACE : m_AvailableTimeStamp;
	if (now < m_AvailableTimeStamp || AIUtils::CheckECMJammer(m_HumanMemory))
	{
		return 0;
	}
	if (Resources()->IsThrowingGrenade.GetValue())
	{
		return m_DesirabilityInAction;
	}
	// To throw, the character stands still: too dangerous in the blast radius of a friendly mine.
	const bool isAtMine =
	    TripMineProjectile::FindFriendlyMine(m_HumanMemory.AI_ID.Side, RootPositionOf(m_HumanMemory), 0.0f) != nullptr;
	return !isAtMine && IsTrajectoryClear(*enemy) ? m_Desirability : 0;
}

bool DesireThrowGrenade::IsTooCloseForGrenade(const HumanMemory& inEnemy)
{
	constexpr float MIN_DISTANCE2 = 36.0f; // squared metres
	constexpr float CLOSING_IN_ADDITION2 = 2.0f;
	const float distance2 = (RootPositionOf(inEnemy) - RootPositionOf(m_HumanMemory)).SquaredLength();
	if (distance2 < MIN_DISTANCE2 + (IsMovementInDirectionOfEnemy(inEnemy) ? CLOSING_IN_ADDITION2 : 0.0f))
	{
		return true;
	}
	return AreFriendliesEndangered(inEnemy);
}

// Checks the teammates near the enemy, and those who will be there when the grenade explodes. The thrower counts, too.
bool DesireThrowGrenade::AreFriendliesEndangered(const HumanMemory& inEnemy)
{
	constexpr float MIN_FRIENDLY_DISTANCE = 10.0f; // metres
	constexpr float RUNS_FARTHEST = 10.0f;
	constexpr float UNTIL_IT_GOES_OFF = 2.0f; // seconds
	m_CloseFriendlies.clear();
	if (const TeamAIManager* manager = TeamAIManager_Component::Instance())
	{
		manager->GetMyFriendliesInRange(m_HumanMemory.AI_ID.Side, *inEnemy.RootTransform,
		                                MIN_FRIENDLY_DISTANCE + RUNS_FARTHEST, m_CloseFriendlies);
	}
	return std::any_of(m_CloseFriendlies.begin(), m_CloseFriendlies.end(), [&](DistanceInfo& inFriend) {
		const BaseMemory& memory = inFriend.Brain()->Memory();
		const Vector3 velocity = memory.CharacterController ? memory.CharacterController->Velocity() : Vector3::Zero();
		const Vector3 then = RootPositionOf(memory) + velocity * UNTIL_IT_GOES_OFF;
		return inFriend.Distance() < MIN_FRIENDLY_DISTANCE ||
		       engine::Distance(then, RootPositionOf(inEnemy)) < MIN_FRIENDLY_DISTANCE;
	});
}

bool DesireThrowGrenade::IsMovementInDirectionOfEnemy(const HumanMemory& inEnemy) const
{
	const Vector3 velocity =
	    m_HumanMemory.CharacterController ? m_HumanMemory.CharacterController->Velocity() : Vector3::Zero();
	const Vector3 way = RootPositionOf(inEnemy) - RootPositionOf(m_HumanMemory);
	return velocity.Length() >= 1.0f && engine::Dot(velocity.Normalized(), way.Normalized()) > 0.7f;
}

bool DesireThrowGrenade::IsTrajectoryClear(const HumanMemory& inEnemy) const
{
	constexpr int SEGMENTS = 10;
	const Vector3 me = RootPositionOf(m_HumanMemory);
	const Vector3 enemy = RootPositionOf(inEnemy);
	const Vector3 chest = ChestPositionOf(inEnemy);
	const float distance = engine::Distance(me, enemy);
	const float nearest = HasGrenade() ? 2.0f : 4.0f;
	const float farthest = HasGrenade() ? 15.0f : 8.0f;
	if (distance < nearest || distance > farthest)
	{
		return false;
	}
	const float impulse =
	    HasGrenade() ? -1.0f : ThrowingKnifeBullet::GetSuggestedImpulseInner(engine::Distance(me, chest));
	const Vector3 target = (HasGrenade() ? enemy : chest) + Vector3::Up() * 0.05f;
	return !AIThrowableHelper::DoesThrowableTrajectoryCollide(me, target, SEGMENTS, impulse) &&
	       HasLineOfSight(ChestPositionOf(m_HumanMemory), chest + Vector3::Up(), SIGHT_LAYERS);
}

void BehaviorThrowGrenade::OnActivate()
{
	const BasicBrain* const target = m_HumanMemory.Targets.RecommendedTarget.Get();
	m_StopActionTimeStamp = engine::Time::Now() + engine::Random::Range(4.0f, 5.0f);
	m_ActionActionPhase = ActionPhase::PhaseTurnAtTarget;
	m_TargetPosition = target != nullptr ? RootPositionOf(target->Memory()) : Vector3::Zero();
	if (Resources() != nullptr)
	{
		LockAndSet(Resources()->LookTransform, target != nullptr ? target->Memory().RootTransform : nullptr);
	}
}

void BehaviorThrowGrenade::OnDeactivate()
{
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->AttackMelee, false);
		TryWrite(Resources()->LookDirection, Vector3::Zero());
		TryWrite(Resources()->ThrowGrenade, EnemyDefs::GrenadeAttackType::None);
		TryWrite(Resources()->LookTransform, nullptr);
	}
	m_HumanMemory.Targets.RecommendedTargetPosition = {};
}

bool BehaviorThrowGrenade::ObtainLock()
{
	if (Resources() == nullptr || !m_HumanMemory.RootTransform || m_HumanMemory.GetShootAtTransform() == nullptr)
	{
		return false;
	}
	return LockAll(Resources()->MovePosition, Resources()->LookDirection, Resources()->AttackMelee,
	               Resources()->AttackShoot);
}

void BehaviorThrowGrenade::OnTick(float)
{
	if (!ObtainLock())
	{
		return;
	}
	switch (m_ActionActionPhase)
	{
	case ActionPhase::PhaseFinished:
	case ActionPhase::PhaseTurnAtTarget:
		m_ActionActionPhase = ActionPhase::PhaseTurnAtTarget;
		TurnAtTarget();
		break;
	case ActionPhase::PhaseThrowAtTarget:
		TryWrite(Resources()->ThrowGrenade, EnemyDefs::GrenadeAttackType::Throw);
		m_ActionActionPhase = ActionPhase::PhaseStopThrowing;
		break;
	case ActionPhase::PhaseStopThrowing:
		if (Resources()->IsThrowingGrenade.GetValue() || engine::Time::Now() >= m_StopActionTimeStamp)
		{
			TryWrite(Resources()->ThrowGrenade, EnemyDefs::GrenadeAttackType::None);
			m_ActionActionPhase = ActionPhase::PhaseFinished;
		}
		break;
	}
}

void BehaviorThrowGrenade::TurnAtTarget()
{
	constexpr float TURNED = 0.9f;
	const Vector3 aim = EnemyDefs::GetAimDirection(*m_HumanMemory.GetShootAtTransform(), m_TargetPosition);
	Resources()->AttackMelee.SetValue(false, this);
	Resources()->LookDirection.SetValue(aim, this);
	StopMoving();
	if (engine::Dot(FlatDirection(aim), m_HumanMemory.RootTransform->Forward()) > TURNED)
	{
		m_ActionActionPhase = ActionPhase::PhaseThrowAtTarget;
	}
}
