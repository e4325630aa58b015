/*
 * Scores and carries out close-range strikes, one desire and behaviour for general two-armed
 * bodies and one pair for soldiers. A desire rates a strike each tick; the behaviour picks its
 * kind, stops the body, turns it to the target and raises AttackMelee. The two meet in shared
 * memory: both read the recommended target, and the behaviours write the resources. Their ticks
 * lock first and write nothing if that fails.
 */
#include "unused/ai/nodes/combat/MeleeNodes.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "game/ai/framework/HumanBrain.h"

using engine::Vector3;
using namespace EnemyDefs; // sides and powers

namespace
{

constexpr float STRAIGHT_AHEAD = 0.95f;
constexpr float SOLDIER_REACH = 1.5f; // metres

// The cast gives null for a brain that isn't a HumanBrain, so such a target counts as not lying.
bool IsLyingProne(const BasicBrain& inBrain)
{
	const auto* const human = dynamic_cast<const HumanBrain*>(&inBrain);
	const HumanResources* const resources = human != nullptr ? human->HumanMemory().HumanResources.get() : nullptr;
	return resources != nullptr && resources->ActualPose.GetValue() == ActualHumanPosition::LieProne;
}

} // namespace

bool DesireAttackMelee::IsAttacking() const
{
	return Resources()->IsAttacking.GetValue() == AttackType::Melee;
}

void DesireAttackMelee::OnTick(float)
{
	m_ActualDesirability = 0;
	if (Resources() != nullptr)
	{
		// A running strike outranks CanAttack, so the value holds even if the target steps out of
		// reach halfway through.
		m_ActualDesirability = IsAttacking() ? m_DesirabilityAttacking : CanAttack() ? m_Desirability : 0;
	}
}

// True within about 0.55 m (the root of 0.3) of the recommended spot, or when the target is near
// enough for both sizes: radii of 0.4 and 0.6 give a reach of 1.5 m. Facing is left to IsFacing.
bool DesireAttackMelee::CanAttack() const
{
	constexpr float ON_SPOT2 = 0.3f; // squared metres
	const BasicBrain* const target = m_HumanMemory.Targets.RecommendedTarget.Get();
	if (target == nullptr || !m_HumanMemory.OwnerBrain)
	{
		return false;
	}
	const Vector3 me = RootPositionOf(m_HumanMemory);
	const float reach = (m_HumanMemory.OwnerBrain->SizeRadius + target->SizeRadius) * 1.5f;
	return (m_HumanMemory.Targets.RecommendedMovePosition() - me).SquaredLength() < ON_SPOT2 ||
	       engine::Distance(RootPositionOf(target->Memory()), me) < reach;
}

void BehaviorAttackMelee::OnActivate()
{
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->AttackSide, AttackSide::Unknown);
		TryWrite(Resources()->AttackPower, AttackPower::Unknown);
	}
}

void BehaviorAttackMelee::OnDeactivate()
{
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->AttackMelee, false);
		TryWrite(Resources()->LookTransform, nullptr);
	}
}

void BehaviorAttackMelee::OnTick(float)
{
	const BasicBrain* const target = m_HumanMemory.Targets.RecommendedTarget.Get();
	if (Resources() == nullptr || target == nullptr || !m_HumanMemory.RootTransform)
	{
		return;
	}
	HumanResources& resources = *Resources();
	if (!LockAll(resources.MovePosition, resources.LookTransform, resources.AttackMelee))
	{
		return;
	}
	// m_LocalCanAttackCenter holds the previous tick's result here, because IsFacing refreshes it
	// at the end of the tick.
	if (m_LocalCanAttackCenter && IsLyingProne(*target))
	{
		TryWrite(resources.AttackSide, AttackSide::Center);
		TryWrite(resources.AttackPower, AttackPower::AttackDown);
	}
	else
	{
		RandomizeAttack();
	}
	StopMoving();
	resources.LookTransform.SetValue(target->Memory().RootTransform, this);
	resources.AttackMelee.SetValue(IsFacing(*target), this);
}

AttackSide BehaviorAttackMelee::ValidateSide(const HumanResources& inResources, AttackSide inSide)
{
	if (inSide == AttackSide::Left && inResources.LeftArmDestroyed.GetValue())
	{
		return AttackSide::Right;
	}
	if (inSide == AttackSide::Right && inResources.RightArmDestroyed.GetValue())
	{
		return AttackSide::Left;
	}
	return inSide;
}

void BehaviorAttackMelee::RandomizeAttack()
{
	constexpr float CENTER_SHARE = 0.3f;
	HumanResources& resources = *Resources();
	const float chance = engine::Random::Range(-1.0f, 1.0f);
	// The roll spans -1 to 1, so the middle band of 0.6 gives a centre strike in 30% of cases and
	// each side gets 35%. When centre isn't allowed, the sign decides: 0.1 becomes right, -0.1
	// left.
	const bool isCenter = chance > -CENTER_SHARE && chance < CENTER_SHARE && m_AttackCenterAllowedFromConfiguration &&
	                      m_LocalCanAttackCenter;
	const AttackSide side = isCenter ? AttackSide::Center : chance > 0.0f ? AttackSide::Right : AttackSide::Left;
	LockAndSet(resources.AttackSide, ValidateSide(resources, side));

	// Reads the side back, since ValidateSide may have swapped it. Centre is always heavy, as is
	// any strike with an arm missing; otherwise about half are, unless m_AttackOnlyHeavy is set.
	const AttackSide chosen = resources.AttackSide.GetValue();
	const bool isHeavy = (chosen != AttackSide::Left && chosen != AttackSide::Right) || m_AttackOnlyHeavy ||
	                     engine::Random::Value() > 0.5f || resources.LeftArmDestroyed.GetValue() ||
	                     resources.RightArmDestroyed.GetValue();
	LockAndSet(resources.AttackPower, isHeavy ? AttackPower::Heavy : AttackPower::Light);
}

// Allows the strike up to 60 degrees off (dot 0.5), or about 26 (dot 0.9) if the attacker itself
// lies prone, and within 1 m of the recommended move position. Needs RootTransform, which OnTick
// checks first.
bool BehaviorAttackMelee::IsFacing(const BasicBrain& inTarget)
{
	const Vector3 way = RootPositionOf(inTarget.Memory()) - RootPositionOf(m_HumanMemory);
	const float dot = engine::Dot(way.Normalized(), m_HumanMemory.RootTransform->Forward());
	const bool isProne = Resources()->ActualPose.GetValue() == ActualHumanPosition::LieProne;
	const std::shared_ptr<DistanceInfo2>& distance = m_HumanMemory.Targets.RecommendedMovePositionDistance;
	m_LocalCanAttackCenter = dot > STRAIGHT_AHEAD;
	return dot >= 0.5f && (!isProne || dot > 0.9f) && distance != nullptr && distance->IsValid() &&
	       distance->Distance2Value() <= 1.0f;
}

void DesireSoldierAttackMelee::OnDesireWin()
{
	m_HoldDesirabilityTimeStamp = engine::Time::Now() + 1.0;
}

void DesireSoldierAttackMelee::OnTick(float inBrainDeltaTime)
{
	DesireAttackMelee::OnTick(inBrainDeltaTime);
	// The hold replaces whatever the base class computed, even 0 for a lost target: a win at 10.0
	// s keeps the attacking value until 11.0 s.
	if (engine::Time::Now() < m_HoldDesirabilityTimeStamp)
	{
		m_ActualDesirability = m_DesirabilityAttacking;
	}
}

bool DesireSoldierAttackMelee::CanAttack() const
{
	const BasicBrain* const target = m_HumanMemory.Targets.RecommendedTarget.Get();
	const auto* const human = dynamic_cast<const HumanBrain*>(target);
	if (target == nullptr || !m_HumanMemory.RootTransform ||
	    (human != nullptr && human->HumanMemory().Status.IsInRagdoll))
	{
		return false;
	}
	const Vector3 way = RootPositionOf(target->Memory()) - RootPositionOf(m_HumanMemory);
	// The way isn't normalised because only the sign of the dot product counts: the whole front
	// half passes.
	return way.Length() <= SOLDIER_REACH && engine::Dot(way, m_HumanMemory.RootTransform->Forward()) > 0.0f;
}

void BehaviorSoldierAttackMelee::OnActivate()
{
	// Picked once per activation, so the soldier doesn't flip between weapon and kick from tick to
	// tick.
	m_AttackPower = engine::Random::Value() < 0.5f ? AttackPower::SoldierWeapon : AttackPower::SoldierKick;
}

void BehaviorSoldierAttackMelee::OnTick(float)
{
	BasicBrain* const target = m_HumanMemory.Targets.RecommendedTarget.Get();
	if (Resources() == nullptr || target == nullptr || !m_HumanMemory.RootTransform)
	{
		return;
	}
	HumanResources& resources = *Resources();
	if (!LockAll(resources.MovePosition, resources.LookTransform, resources.AttackMelee))
	{
		return;
	}
	StopMoving();
	const AttackPower attack = ChooseAttack(*target);
	LockAndSet(resources.AttackPower, attack);
	LockAndSet(resources.AttackSide, AttackSide::Center);
	resources.LookTransform.SetValue(attack == AttackPower::SoldierDown ? target->Memory().RootTransform.Get()
	                                                                    : target->Memory().GetShootAtTransform(),
	                                 this);
	// With SoldierNone the soldier keeps turning to the target but doesn't strike.
	resources.AttackMelee.SetValue(attack != AttackPower::SoldierNone, this);
	TryWrite(resources.Crouch, false);
	TryWrite(resources.LeanPose, LeanPose::None);
}

// A target that is dead, beyond 1.5 m or 60 degrees or more off gives SoldierNone. The
// activation's own choice needs it within about 18 degrees (dot 0.95): at dot 0.8 a picked kick
// becomes a weapon blow.
AttackPower BehaviorSoldierAttackMelee::ChooseAttack(const BasicBrain& inTarget) const
{
	const Vector3 way = RootPositionOf(inTarget.Memory()) - RootPositionOf(m_HumanMemory);
	const float dot = engine::Dot(way.Normalized(), m_HumanMemory.RootTransform->Forward());
	if (!inTarget.IsAlive() || way.Length() > SOLDIER_REACH || dot <= 0.5f)
	{
		return AttackPower::SoldierNone;
	}
	if (IsLyingProne(inTarget))
	{
		return AttackPower::SoldierDown;
	}
	return dot > STRAIGHT_AHEAD ? m_AttackPower : AttackPower::SoldierWeapon;
}

void BehaviorSoldierAttackMelee::OnDeactivate()
{
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->LookTransform, nullptr);
		TryWrite(Resources()->AttackPower, AttackPower::Light);
		TryWrite(Resources()->AttackMelee, false);
	}
	m_HumanMemory.Targets.IsInValidPosition.SetValue(false);
}
