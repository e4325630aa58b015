/*
 * Drives the melee parameters of the animator and turns its state callbacks into attack events. A
 * table pairs each attack state with a condition and with the side and power to report; when the
 * callbacks are configured, the rows that fit this human are registered. The first attack state
 * that begins marks an attack as running, further ones report just their side and power, and the
 * return to locomotion or the stop state ends it. Hits arrive separately from animation clips and
 * are passed on if the human is still able to deliver them. A spring moves the random attack
 * parameter towards a new target after an attack has finished.
 */
#include "game/characters/moves/PartAttackMelee.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "game/characters/animation/HumanAnimator.h"
#include "game/defs/characters/EnemyAnimationDefs.h"

#include <algorithm>

using EnemyDefs::AttackPower;
using EnemyDefs::AttackSide;
using ReactionDefs::AnimatorStateProgress;
namespace ParametersID = EnemyDefs::ParametersID;
namespace StatesID = EnemyDefs::StatesID;

namespace
{

constexpr float RANDOM_ATTACK_MIN = 0.05f;
constexpr float RANDOM_ATTACK_MAX = 0.99f;

// Conditions for the attacks: what the human can do, and the weapons in its hands.
struct MeleeAbilities
{
	// True if the human can shoot and also has at least one weapon category; with an empty
	// category list it fights like an unarmed one.
	bool IsShooter;
	bool HasBig;
	bool HasSmall;
	bool HasBlade;
	bool CanStand;
	bool CanLieProne;
	// Refers to the part's own data, so this struct is meant to live no longer than the call that
	// builds it.
	const PartAttackMelee::AttackMeleeData& Data;
};

// One row of the table: when the attack is available, which animator state plays it, and what is
// reported when that state begins. The condition is a plain function pointer, so a lambda used
// here can't capture anything.
struct MeleeAttack
{
	bool (*IsPossible)(const MeleeAbilities&);
	int State;
	AttackSide Side;
	AttackPower Power;
};

bool CanHitStanding(const MeleeAbilities& inBody)
{
	return !inBody.IsShooter && inBody.Data.m_CanAttack && inBody.CanStand;
}
bool CanHitProne(const MeleeAbilities& inBody)
{
	return !inBody.IsShooter && inBody.Data.m_CanAttack && inBody.CanLieProne;
}
// Needs both flags. m_CanAttackDown is false by default, so this attack has to be switched on in
// the data.
bool CanHitDown(const MeleeAbilities& inBody)
{
	return !inBody.IsShooter && inBody.Data.m_CanAttack && inBody.Data.m_CanAttackDown;
}
// The three weapon conditions don't exclude each other: a shooter with a rifle and a pistol gets
// the rows for big and for small weapons.
bool CanHitWithBig(const MeleeAbilities& inBody)
{
	return inBody.IsShooter && inBody.Data.m_CanAttack && inBody.HasBig;
}
bool CanHitWithSmall(const MeleeAbilities& inBody)
{
	return inBody.IsShooter && inBody.Data.m_CanAttack && inBody.HasSmall;
}
bool CanHitWithBlade(const MeleeAbilities& inBody)
{
	return inBody.IsShooter && inBody.Data.m_CanAttack && inBody.HasBlade;
}

// Rows are independent, and a human gets every row whose condition holds. With default data, no
// weapon categories and a body that can stand but not lie prone, these are the four standing
// attacks and ID_ATTACK_KICK, five in total. Callbacks keep references to the rows, so the table
// needs static storage.
constexpr MeleeAttack MELEE_ATTACKS[] = {
    {CanHitStanding, StatesID::ID_ATTACK_LEFT_LIGHT, AttackSide::Left, AttackPower::Light},
    {CanHitStanding, StatesID::ID_ATTACK_LEFT_HEAVY, AttackSide::Left, AttackPower::Heavy},
    {CanHitStanding, StatesID::ID_ATTACK_RIGHT_LIGHT, AttackSide::Right, AttackPower::Light},
    {CanHitStanding, StatesID::ID_ATTACK_RIGHT_HEAVY, AttackSide::Right, AttackPower::Heavy},
    {CanHitProne, StatesID::ID_ATTACK_PRONE_LEFT, AttackSide::Left, AttackPower::Light},
    {CanHitProne, StatesID::ID_ATTACK_PRONE_RIGHT, AttackSide::Left, AttackPower::Light},
    {CanHitDown, StatesID::ID_ATTACK_DOWN, AttackSide::Center, AttackPower::AttackDown},
    {CanHitWithBig, StatesID::ID_ATTACK_CLOSE_WEAPON_BIG, AttackSide::Center, AttackPower::SoldierWeapon},
    {CanHitWithBig, StatesID::ID_ATTACK_CLOSE_DOWN_WEAPON_BIG, AttackSide::Center, AttackPower::SoldierDown},
    {CanHitWithSmall, StatesID::ID_ATTACK_CLOSE_WEAPON_SMALL, AttackSide::Center, AttackPower::SoldierWeapon},
    {CanHitWithSmall, StatesID::ID_ATTACK_CLOSE_DOWN_WEAPON_SMALL, AttackSide::Center, AttackPower::SoldierDown},
    {CanHitWithBlade, StatesID::KEY_ATTACK_CLOSE_WEAPON_MELEE_R1, AttackSide::Right, AttackPower::Light},
    {CanHitWithBlade, StatesID::KEY_ATTACK_CLOSE_WEAPON_MELEE_R2, AttackSide::Right, AttackPower::Heavy},
    {CanHitWithBlade, StatesID::KEY_ATTACK_CLOSE_WEAPON_MELEE_L1, AttackSide::Left, AttackPower::Light},
    {CanHitWithBlade, StatesID::KEY_ATTACK_CLOSE_WEAPON_MELEE_L2, AttackSide::Left, AttackPower::Heavy},
    {CanHitWithBlade, StatesID::KEY_ATTACK_CLOSE_WEAPON_MELEE_C1, AttackSide::Center, AttackPower::Heavy},
    {[](const MeleeAbilities& inBody) { return CanHitWithBlade(inBody) && inBody.Data.m_CanAttackDown; },
     StatesID::KEY_ATTACK_CLOSE_DOWN_WEAPON_MELEE, AttackSide::Center, AttackPower::SoldierDown},
    {[](const MeleeAbilities& inBody) { return inBody.Data.m_CanKick && !inBody.IsShooter; }, StatesID::ID_ATTACK_KICK,
     AttackSide::Center, AttackPower::Kick},
    {[](const MeleeAbilities& inBody) { return inBody.Data.m_CanKick && inBody.HasBig; },
     StatesID::ID_ATTACK_CLOSE_KICK_WEAPON_BIG, AttackSide::Center, AttackPower::SoldierKick},
    {[](const MeleeAbilities& inBody) { return inBody.Data.m_CanKick && inBody.HasSmall; },
     StatesID::ID_ATTACK_CLOSE_KICK_WEAPON_SMALL, AttackSide::Center, AttackPower::SoldierKick},
    {[](const MeleeAbilities& inBody) { return inBody.Data.m_CanKick && inBody.HasBlade; },
     StatesID::KEY_ATTACK_CLOSE_KICK_WEAPON_MELEE, AttackSide::Center, AttackPower::SoldierKick},
    {[](const MeleeAbilities& inBody) { return inBody.Data.m_CanVomit; }, StatesID::ID_ATTACK_VOMIT, AttackSide::Center,
     AttackPower::Vomit},
};

} // namespace

void PartAttackMelee::AttackMeleeData::Describe(engine::RecordDescription<AttackMeleeData>& outRecord)
{
	outRecord.Field("m_CanAttack", &AttackMeleeData::m_CanAttack);
	outRecord.Field("m_CanRandomizeAttacks", &AttackMeleeData::m_CanRandomizeAttacks);
	outRecord.Field("m_CanAttackDown", &AttackMeleeData::m_CanAttackDown);
	outRecord.Field("m_CanKick", &AttackMeleeData::m_CanKick);
	outRecord.Field("m_CanScream", &AttackMeleeData::m_CanScream);
	outRecord.Field("m_CanVomit", &AttackMeleeData::m_CanVomit);
}

// Keeps a reference to the data instead of a copy, so the data must outlive the part.
PartAttackMelee::PartAttackMelee(const AttackMeleeData& inData, HumanAnimator& inHumanAnimator)
    : PartBase(inHumanAnimator), m_AttackMeleeData(inData)
{
}

void PartAttackMelee::SetAttack(bool inValue)
{
	SetParameter(ParametersID::ID_ATTACK, inValue);
	// Starting an attack also clears the distance. Callers that want another distance must call
	// SetTargetDistance after this, or it is overwritten with 0.
	if (inValue)
	{
		SetTargetDistance(0.0f);
	}
}

void PartAttackMelee::SetAttackSide(AttackSide inValue)
{
	SetParameter(ParametersID::ID_ATTACK_SIDE, static_cast<int>(inValue));
}

void PartAttackMelee::SetAttackPower(AttackPower inValue)
{
	// Soldier powers lie above an offset in the enum but are sent to the animator counted from
	// zero: a power two above the offset is sent as 2. Values below the offset go out unchanged.
	// The events still carry the full enum value.
	const int power = static_cast<int>(inValue);
	SetParameter(ParametersID::ID_ATTACK_POWER, power >= EnemyDefs::SOLDIER_ATTACK_POSER_OFFSET
	                                                ? power - EnemyDefs::SOLDIER_ATTACK_POSER_OFFSET
	                                                : power);
}

void PartAttackMelee::SetTargetDistance(float inValue)
{
	SetParameter(ParametersID::ID_DISTANCE, inValue);
}

void PartAttackMelee::SetRandomAttack(float inValue)
{
	if (m_AttackMeleeData.m_CanRandomizeAttacks)
	{
		SetParameter(ParametersID::ID_RANDOM_ATTACK, std::clamp(inValue, RANDOM_ATTACK_MIN, RANDOM_ATTACK_MAX));
	}
}

void PartAttackMelee::HandleAttackFinished()
{
	// Sets just the target. OnPartUpdate then moves the spring, and its OnValueChanged event leads
	// to SetRandomAttack, so the parameter changes over several frames.
	m_RandomAttackSpring.m_TargetValue = engine::Random::Range(RANDOM_ATTACK_MIN, RANDOM_ATTACK_MAX);
}

void PartAttackMelee::HandleTryChargedHit(float inDamage, AnimatorStateProgress inProgress)
{
	// Always report the end. Otherwise an interrupted attack would stay charged.
	if (inProgress != AnimatorStateProgress::Began || m_HumanAnimator.CanHit())
	{
		OnTryChargedHitChanged(inDamage, inProgress);
	}
}

void PartAttackMelee::HandleTryRegularHit(float inDamage, bool inIsPush, float inHeight)
{
	// Unlike a charged hit, a regular hit has no end to report, so it is dropped entirely if the
	// human can't hit.
	if (m_HumanAnimator.CanHit())
	{
		OnTryRegularHitChanged(inDamage, inIsPush, inHeight);
	}
}

void PartAttackMelee::HandleTryAOEHit(float inDamage, float inRadius, float inForce)
{
	// CanHit isn't asked here; death is the one thing that stops an area hit.
	if (!m_HumanAnimator.IsDeath())
	{
		OnTryAOEHitChanged(inDamage, inRadius, inForce);
	}
}

void PartAttackMelee::OnPartEnabled()
{
	// Humans without melee attacks don't get these animator parameters written.
	if (m_AttackMeleeData.m_CanAttack)
	{
		SetTargetDistance(0.0f);
		SetAttack(false);
	}
	// Cleared without raising OnAttackStateChanged, so enabling the part doesn't report the end of
	// an earlier attack.
	m_IsAttackingMelee = false;
	m_Subscriptions.Add(m_HumanAnimator.PartMovement()->OnLocomotionStateChanged, this,
	                    &PartAttackMelee::HandleLocomotion);
	m_Subscriptions.Add(m_RandomAttackSpring.OnValueChanged, this, &PartAttackMelee::SetRandomAttack);
}

void PartAttackMelee::OnPartDisabled()
{
	// OnPartEnabled subscribes anew each time, so without this the handlers would run twice after
	// the part was enabled again.
	m_Subscriptions.End();
}

void PartAttackMelee::OnPartUpdate()
{
	m_RandomAttackSpring.Update(engine::Time::Delta());
}

void PartAttackMelee::Randomize()
{
	m_RandomAttackSpring.Reset();
	// Written straight to the animator without passing through the spring. The range is wider than
	// the allowed one and gets clamped, so a draw of 0.02 becomes 0.05.
	SetRandomAttack(engine::Random::Range(0.0f, 1.0f));
}

void PartAttackMelee::GetAnimatorCallbackConfiguration(AnimatorCallbacks& outCallbacks)
{
	const PartAttackShoot::AttackShootData& shoot = m_HumanAnimator.AttackShootData();
	const PartMovement::Movement& movement = m_HumanAnimator.MovementData();
	// Filled by position: the order must match the fields of MeleeAbilities, and since six of them
	// are bools, a swap would still compile.
	const MeleeAbilities body{shoot.m_CanShoot && !shoot.m_WeaponCategories.empty(),
	                          shoot.HasBigWeapon(),
	                          shoot.HasSmallWeapon(),
	                          shoot.HasBlade(),
	                          movement.m_CanStand,
	                          movement.m_CanLieProne,
	                          m_AttackMeleeData};
	for (const MeleeAttack& damage : MELEE_ATTACKS)
	{
		if (damage.IsPossible(body))
		{
			outCallbacks.Add(damage.State, [this, &damage](AnimatorStateProgress inProgress) {
				// The end of a state is ignored, because in a combo the next attack may follow;
				// the attack ends in HandleLocomotion instead.
				if (inProgress == AnimatorStateProgress::Began)
				{
					HandleAttackBegan(damage.Side, damage.Power);
				}
			});
		}
	}
	// The stop state ends an attack just as the return to locomotion does, so both share one
	// handler.
	if (m_AttackMeleeData.m_CanAttack || m_AttackMeleeData.m_CanKick)
	{
		outCallbacks.Add(StatesID::ID_ATTACK_CLOSE_STOPPED, {this, &PartAttackMelee::HandleLocomotion});
	}
}

// A light left hit followed by a heavy right one raises OnAttackStateChanged once, with Light and
// Began, but OnAttackTypeChanged twice: Left and Light, then Right and Heavy.
void PartAttackMelee::HandleAttackBegan(AttackSide inSide, AttackPower inPower)
{
	if (!m_IsAttackingMelee)
	{
		m_IsAttackingMelee = true;
		OnAttackStateChanged(inPower, AnimatorStateProgress::Began);
	}
	OnAttackTypeChanged(inSide, inPower);
}

void PartAttackMelee::HandleLocomotion(AnimatorStateProgress inProgress)
{
	// Locomotion also begins when no attack came before it; the flag keeps that from being
	// reported as an end.
	if (inProgress == AnimatorStateProgress::Began && m_IsAttackingMelee)
	{
		m_IsAttackingMelee = false;
		// The flag is already cleared, so a listener that asks Attack() gets false. The power is
		// Unknown because the end belongs to the whole combo, not to one hit.
		OnAttackStateChanged(AttackPower::Unknown, AnimatorStateProgress::Ended);
	}
}
