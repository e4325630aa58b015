/*
 * Assembles the animation parts of a soldier and picks a random standing death. The movement and
 * shooting parts must be the soldier versions, because the accessors of this class cast to them
 * without a check.
 */
#include "game/characters/moves/SoldierAnimator.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"

namespace
{
const engine::Registration<SoldierAnimator> SOLDIER_ANIMATOR_REGISTRATION("SoldierAnimator");
} // namespace

void SoldierAnimator::Describe(engine::TypeDescription& outType)
{
	HumanAnimator::Describe(outType);
	// Registered by name so that animation clips can call it.
	outType.Operation("OnReloadLoopBegin", &SoldierAnimator::OnReloadLoopBegin);
}

void SoldierAnimator::SetupParts()
{
	m_PartMovement = std::make_unique<SoldierPartMovement>(m_MovementData, *this);
	m_PartAttackMelee = std::make_unique<::PartAttackMelee>(m_AttackMeleeData, *this);
	m_PartAttackShoot = std::make_unique<SoldierPartAttackShoot>(m_AttackShootData, *this);
	m_PartHitReactions = std::make_unique<::PartHitReactions>(m_HitReactionData, *this);
	m_PartGrenade = std::make_unique<::PartGrenade>(m_GrenadeData, *this);
	m_PartScript = std::make_unique<::PartScript>(m_ScriptData, *this);
}

void SoldierAnimator::HandleDeath()
{
	// Deaths are numbered from 1; with four of them the call is Range(1, 5).
	SetRandomDeath(engine::Random::Range(1, STANDING_DEATHS + 1));
}

void SoldierAnimator::OnReloadLoopBegin()
{
	// Adds an InProgress report for each cartridge to what the reload states report themselves.
	// SetupParts must have run, as the part is not checked for null.
	PartAttackShoot()->FireReloadStateChanged(ReactionDefs::AnimatorStateProgress::InProgress);
}
