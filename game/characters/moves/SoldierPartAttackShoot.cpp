/*
 * Passes a soldier's weapon, firing and reloading to the animator as parameters, and turns the
 * animator's shooting and reload states back into events. The setters only write parameters; the
 * events follow when the animator enters or leaves the states listed below. A soldier whose data
 * lacks m_CanShoot gets none of these callbacks.
 */
#include "game/characters/moves/SoldierPartAttackShoot.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "game/defs/characters/EnemyAnimationDefs.h"
#include "game/defs/characters/PlayerAnimationDefs.h"
#include "game/defs/weapons/WeaponID.h"

using ReactionDefs::AnimatorStateProgress;
using WeaponDefs::WeaponTypeCategory;
namespace ParametersID = EnemyDefs::ParametersID;
namespace StatesID = EnemyDefs::StatesID;

namespace
{

// A firing animation has to be listed here, or its start and end raise no shooting event.
constexpr int SHOOTING_STATES[] = {
    StatesID::ID_SHOOT_PISTOLS,        StatesID::ID_SHOOT_PISTOLS_HEAVY,   StatesID::ID_SHOOT_RIFLES,
    StatesID::ID_SHOOT_MACHINE_GUN,    StatesID::ID_SHOOT_SUB_MACHINE_GUN, StatesID::ID_SHOOT_HEAVY_SHOTGUN,
    StatesID::ID_SHOOT_DOUBLE_SHOTGUN, StatesID::ID_SHOOT_SNIPER_RIGLE,
};
constexpr int RELOAD_STATES[] = {
    StatesID::ID_RELOAD_SHOTGUNS_2, StatesID::ID_RELOAD_RIFLES_2,   StatesID::ID_RELOAD_PISTOLS_2,
    StatesID::ID_RELOAD_COLTS_2,    StatesID::ID_RELOAD_DRUMMOND_2, StatesID::ID_RELOAD_KESTREL_2,
    StatesID::ID_RELOAD_VALVERDE_2,
};

} // namespace

void SoldierPartAttackShoot::SetShoot(bool inValue)
{
	SetParameter(ParametersID::ID_SHOOT, inValue);
}

void SoldierPartAttackShoot::SetShootBlind(bool inValue)
{
	SetParameter(ParametersID::ID_SHOOT_BLIND, inValue);
}

void SoldierPartAttackShoot::SetReload(bool inValue)
{
	SetParameter(ParametersID::ID_RELOAD, inValue);
}

void SoldierPartAttackShoot::SetAim(bool)
{
	// Writes false even for a request to aim, so the parameter can't stay set.
	SetParameter(ParametersID::ID_AIM, false);
}

void SoldierPartAttackShoot::SetAmmoFull(bool inValue)
{
	SetParameter(ParametersID::ID_AMMO_FULL, inValue);
}

void SoldierPartAttackShoot::SetWeaponShootHandling(bool inValue)
{
	SetParameter(PlayerAnimationDefs::ParametersID::ID_SHOOT_HANDLING, inValue);
}

void SoldierPartAttackShoot::SetWeaponID(WeaponDefs::WeaponID inValue)
{
	// Both parameters are written together, so that the type always matches the weapon.
	SetParameter(ParametersID::ID_WEAPON_ID, static_cast<int>(inValue));
	SetParameter(ParametersID::ID_WEAPON_TYPE, static_cast<int>(GetWeaponCategory(inValue)));
}

WeaponTypeCategory SoldierPartAttackShoot::GetWeaponCategory(WeaponDefs::WeaponID inWeapon)
{
	const WeaponTypeCategory category = WeaponDefs::GetWeaponTypeCategory(inWeapon);
	if (category == WeaponTypeCategory::None)
	{
		// Falling back to Rifle leaves the animator with a usable way to hold the weapon, and the
		// log names the weapon that needs a category.
		engine::Log::Error("No Weapon category found! [" + std::string(engine::EnumName(inWeapon)) + "]");
		return WeaponTypeCategory::Rifle;
	}
	return category;
}

void SoldierPartAttackShoot::OnPartEnabled()
{
	PartAttackShoot::OnPartEnabled();
	if (m_AttackShootData.m_CanShoot)
	{
		// Comes after the base class has set itself up, and is skipped for soldiers who can't
		// shoot.
		SetAmmoFull(false);
	}
}

void SoldierPartAttackShoot::GetAnimatorCallbackConfiguration(AnimatorCallbacks& outCallbacks)
{
	if (!m_AttackShootData.m_CanShoot)
	{
		return;
	}
	for (const int state : SHOOTING_STATES)
	{
		outCallbacks.Add(state, [this](AnimatorStateProgress inProgress) {
			// Began and Ended are translated into shooting states; any other progress raises
			// nothing, so a shot gives one start and one end.
			if (inProgress == AnimatorStateProgress::Began)
			{
				FireShootStateChanged(ShootingState::StartedInstantly);
			}
			else if (inProgress == AnimatorStateProgress::Ended)
			{
				FireShootStateChanged(ShootingState::None);
			}
		});
	}
	for (const int state : RELOAD_STATES)
	{
		// Reloading passes on each progress unchanged. Clips that load single cartridges add
		// further InProgress reports through SoldierAnimator::OnReloadLoopBegin.
		outCallbacks.Add(state, [this](AnimatorStateProgress inProgress) { FireReloadStateChanged(inProgress); });
	}
}
