/*
 * Drives jumping, following a target, bar animations, the pause after a change of sides and weapon
 * fixing. The desires turn memory and timers into m_ActualDesirability; the behaviours write the
 * resources that move and turn the body, and reset some of them on deactivation. Jumping shares
 * its range test between desire and behaviour and borrows the arm check from the melee code.
 * Several desires hold their value for a moment after winning, so that an action isn't dropped as
 * soon as it starts.
 */
#include "unused/ai/nodes/moving/MovementNodes.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/physics/CharacterController.h"
#include "game/ai/framework/HumanBrain.h"
#include "unused/ai/nodes/combat/MeleeNodes.h"

#include <cmath>

using EnemyDefs::AttackSide;
using engine::Vector3;
using MoveSpeed = EnemyDefs::ActualHumanMoveSpeed;

// The distance includes height, and all limits are inclusive. With a height limit of 1, a target
// 1.5 m higher fails in the desire, yet passes in BehaviorJump, which allows 10. Needs
// HumanResources, as the pose is read from it.
bool DesireJump::CanDoSpecialAction(const HumanMemory& inMemory, float inMinimalRange, float inMaximalRange,
                                    float inDotLimit, float inHeightLimit)
{
	const BasicBrain* const target = inMemory.Targets.RecommendedTarget.Get();
	if (target == nullptr || !inMemory.RootTransform ||
	    inMemory.HumanResources->ActualPose.GetValue() != EnemyDefs::ActualHumanPosition::Standing)
	{
		return false;
	}
	const Vector3 way = RootPositionOf(target->Memory()) - RootPositionOf(inMemory);
	const float distance = way.Length();
	return std::abs(way.Y) <= inHeightLimit && distance >= inMinimalRange && distance <= inMaximalRange &&
	       engine::Dot(way.Normalized(), inMemory.RootTransform->Forward()) >= inDotLimit;
}

void DesireJump::OnDesireWin()
{
	m_HoldDesirabilityTimeStamp = engine::Time::Now() + 0.7;
}

void DesireJump::OnTick(float)
{
	m_ActualDesirability = Resources() != nullptr ? Evaluate() : 0;
}

int DesireJump::Evaluate() const
{
	constexpr float FACES_TARGET = 0.9f;
	constexpr float SAME_FLOOR = 1.0f;
	const auto& status = m_HumanMemory.Status;
	// These vetoes come before the hold below, so blocking jumps, or slowing down with
	// OnlyWhenRunning set, drops the value to 0 even during a jump.
	if ((!status.CanJumpStandart && !status.CanJumpToProne) || !m_HumanMemory.Targets.RecommendedTarget ||
	    m_HumanMemory.Script.BlockJumping ||
	    (m_Settings.OnlyWhenRunning && Resources()->MoveSpeed.GetValue() != MoveSpeed::Fast))
	{
		return 0;
	}
	// The 0.7 s hold bridges the time until IsJumping turns true.
	if (engine::Time::Now() < m_HoldDesirabilityTimeStamp || Resources()->IsJumping.GetValue())
	{
		return m_Settings.DesireValueWhileJumping;
	}
	const bool canJump =
	    CanDoSpecialAction(m_HumanMemory, m_Settings.MinimalRange, m_Settings.MaximalRange, FACES_TARGET, SAME_FLOOR);
	// Rolled anew on each evaluation in range, so the chance adds up: a probability of 0.1 gives
	// about 65% within ten ticks.
	return canJump && engine::Random::Value() <= m_Settings.JumpProbability ? m_Settings.DesireValue : 0;
}

void BehaviorJump::OnActivate()
{
	// Taken once, so a change of status during the jump doesn't alter the kind of jump.
	m_ProneAllowed = m_HumanMemory.Status.CanJumpToProne;
	m_OnlyToProne = m_ProneAllowed && !m_HumanMemory.Status.CanJumpStandart;
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->IsInCover, false);
	}
}

void BehaviorJump::OnTick(float)
{
	constexpr float FACES_TARGET = 0.9f;
	constexpr float ANY_HEIGHT = 10.0f;
	if (Resources() == nullptr || !m_HumanMemory.RootTransform)
	{
		return;
	}
	HumanResources& resources = *Resources();
	if (LockAll(resources.MovePosition, resources.LookDirection, resources.Jump))
	{
		// Runs each tick, so the side may change for as long as this behaviour ticks.
		RandomizeAttack();
		resources.Jump.SetValue(
		    DesireJump::CanDoSpecialAction(m_HumanMemory, m_MinimalRange, m_MaximalRange, FACES_TARGET, ANY_HEIGHT),
		    this);
		StopMoving();
		resources.LookDirection.SetValue(m_HumanMemory.RootTransform->Forward(), this);
	}
}

// To the left or right, or down to the ground (centre).
void BehaviorJump::RandomizeAttack()
{
	constexpr float PRONE_SHARE = 0.1f;
	constexpr float TOO_NEAR2 = 4.0f; // squared metres
	Resource<AttackSide>& side = Resources()->AttackSide;
	if (!side.TryToLock(this))
	{
		return;
	}
	const std::shared_ptr<DistanceInfo2>& distance = m_HumanMemory.Targets.RecommendedMovePositionDistance;
	const bool isNear = distance != nullptr && distance->IsValid() && distance->Distance2Value() < TOO_NEAR2;
	// Without prone the roll is fixed at 1, which always passes the 0.1 limit and leads to a side
	// jump. With both kinds allowed, a roll of 0.05 gives a prone jump, but within 2 m of the
	// recommended position it still becomes a side jump.
	const float chance = m_ProneAllowed ? engine::Random::Value() : 1.0f;
	AttackSide chosen = AttackSide::Center;
	if (!m_OnlyToProne && (chance > PRONE_SHARE || isNear))
	{
		chosen = engine::Random::Value() > 0.5f ? AttackSide::Right : AttackSide::Left;
	}
	side.SetValue(BehaviorAttackMelee::ValidateSide(*Resources(), chosen), this);
	side.Unlock(this);
}

void BehaviorJump::OnDeactivate()
{
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->Jump, false);
		TryWrite(Resources()->LookDirection, Vector3::Zero());
	}
}

void DesireMoveFollow::OnTick(float)
{
	constexpr float ARRIVED2 = 0.1f; // squared metres
	// Cleared first, so that the early returns don't leave an old value behind.
	m_ActualDesirability = 0;
	if (!m_HumanMemory.Targets.RecommendedTarget)
	{
		return;
	}
	const std::shared_ptr<DistanceInfo2>& distance = m_HumanMemory.Targets.RecommendedMovePositionDistance;
	if (distance == nullptr || !distance->IsValid())
	{
		engine::Log::Warning("Distance is null");
		return;
	}
	// 0.1 squared metres is a radius of about 0.32 m.
	m_ActualDesirability = distance->Distance2Value() < ARRIVED2 ? 0 : m_Desirability;
}

void BehaviorMoveFollow::OnActivate()
{
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->IsInCover, false);
		TryWrite(Resources()->Aim, false);
		TryWrite(Resources()->Crouch, false);
		TryWrite(Resources()->LeanPose, EnemyDefs::LeanPose::None);
	}
}

void BehaviorMoveFollow::OnTick(float)
{
	constexpr float RADIUS = 1.0f; // metres
	if (Resources() == nullptr || !Resources()->MovePosition.TryToLock(this))
	{
		return;
	}
	const auto& targets = m_HumanMemory.Targets;
	RunWhenFar();
	if (targets.RecommendedTarget)
	{
		// A zero vector counts as no position, so the world origin can't be a destination; the
		// target itself is followed instead.
		const bool hasPosition = !(targets.RecommendedMovePosition() == Vector3::Zero());
		Resources()->MovePosition.SetValue(
		    hasPosition ? targets.RecommendedMovePosition()
		                : GetTargetWithOffser(RootPositionOf(m_HumanMemory), *targets.RecommendedTarget, RADIUS),
		    this);
	}
}

// Switches from slow to fast, and not back. A requested speed other than LetAIDecide is left
// alone.
void BehaviorMoveFollow::RunWhenFar()
{
	const std::shared_ptr<DistanceInfo2>& distance = m_HumanMemory.Targets.RecommendedMovePositionDistance;
	if (Resources()->RequestedMoveSpeed.GetValue() == EnemyDefs::TargetHumanMoveSpeed::LetAIDecide &&
	    Resources()->MoveSpeed.GetValue() == MoveSpeed::Slow && m_HumanMemory.Targets.RecommendedTarget &&
	    distance != nullptr && distance->IsValid() && distance->DistanceValue() > m_RangeToSwitchToRun)
	{
		LockAndSet(Resources()->MoveSpeed, MoveSpeed::Fast);
	}
}

// Aims at a point beside the target on the follower's side, moved on by one second of the target's
// velocity. With the target at the origin, the follower at (5, 0, 0), radius 1 and velocity (0, 0,
// 2), the result is (1, 0, 2). Beyond 10 m the plain target position will do.
Vector3 BehaviorMoveFollow::GetTargetWithOffser(const Vector3& inPosition, const BasicBrain& inTarget, float inRadius)
{
	constexpr float FAR_AWAY = 10.0f; // metres
	const Vector3 target = RootPositionOf(inTarget.Memory());
	const Vector3 way = inPosition - target;
	if (way.Length() > FAR_AWAY)
	{
		return target;
	}
	const engine::CharacterController* const body = inTarget.Memory().CharacterController.Get();
	return target + way.Normalized() * inRadius + (body != nullptr ? body->Velocity() : Vector3::Zero());
}

void BehaviorBarAnimation::OnActivate()
{
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->Crouch, false);
		TryWrite(Resources()->Aim, false);
	}
}

void BehaviorBarAnimation::OnTick(float)
{
	constexpr float ATTACK_DISTANCE = 3.0f; // metres
	if (Resources() == nullptr)
	{
		return;
	}
	const auto& script = m_HumanMemory.Script;
	const BasicBrain* const target = m_HumanMemory.Targets.RecommendedTarget.Get();
	// Measured from the end of the bar, not from the character's present place. A zero end
	// position means no attack.
	const bool canAttack = target != nullptr && !(script.BarEndPosition == Vector3::Zero()) &&
	                       engine::Distance(RootPositionOf(target->Memory()), script.BarEndPosition) < ATTACK_DISTANCE;
	TryWrite(Resources()->LookTransform, nullptr);
	TryWrite(Resources()->LeanPose, EnemyDefs::LeanPose::None);
	TryWrite(Resources()->AttackMelee, canAttack);
	TryWrite(Resources()->AttackBlind, false);
	TryWrite(Resources()->LookDirection, script.LookDirection);
}

void BehaviorBarAnimation::OnDeactivate()
{
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->LookDirection, Vector3::Zero());
		TryWrite(Resources()->AttackMelee, false);
	}
}

// Forgets the target and where it was last seen, since both stem from the old side. SideSwitched
// stays set for 1.5 s, until OnTick clears it.
void BehaviorSideSwitched::OnActivate()
{
	constexpr double PAUSE = 1.5;
	m_HoldTimeStamp = engine::Time::Now() + PAUSE;
	m_HumanMemory.Targets.RecommendedTarget = nullptr;
	m_HumanMemory.LastSeenPosition = {};
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->LookDirection, Vector3::Zero());
	}
}

void BehaviorSideSwitched::OnTick(float)
{
	if (engine::Time::Now() > m_HoldTimeStamp)
	{
		m_HumanMemory.Script.SideSwitched = false;
	}
}

void DesireFixWeapon::OnDesireWin()
{
	m_HoldDesirability = engine::Time::Now() + 1.0;
}

void DesireFixWeapon::OnTick(float)
{
	// Fixing outranks the weapon status, so the value holds for the full second even if the weapon
	// stops being Damaged earlier.
	const bool isFixing = engine::Time::Now() < m_HoldDesirability;
	const bool isDamaged = m_HumanMemory.Script.WeaponStatus.Value() == HumanMemory::Script::WeaponStatuses::Damaged;
	m_ActualDesirability = isFixing ? m_DesirabilityWhileFixing : isDamaged ? m_Desirability : 0;
}
