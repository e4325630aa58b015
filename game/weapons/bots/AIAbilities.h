/*
 * Declares the bot abilities that act directly on characters instead of deploying something.
 * AIAbilityWithItem adds the exchange of the held weapon, on which the medi shot and the bulldozer
 * build. Each class supplies its effect in ExecuteInternal, which the base class starts.
 */
#pragma once

#include "game/defs/weapons/WeaponDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/weapons/bots/AIAbilityBase.h"

namespace Fetchwell::AssetLoading::AssetLoaders
{
class Weapon3PVManipulatorWithLoader;
}

// Bot abilities with an immediate effect, the same as that of the players' abilities.

class AIAbilityAmmoDrop final : public AIAbilityBase
{
protected:
	engine::Task ExecuteInternal() override;
};

class AIAbilityJammer final : public AIAbilityBase
{
protected:
	engine::Task ExecuteInternal() override;
};

// Bot ability that changes what the bot holds.
class AIAbilityWithItem : public AIAbilityBase
{
public:
	void SetupAbility(::AbilityType inType) override;

protected:
	using Weapons = Fetchwell::AssetLoading::AssetLoaders::Weapon3PVManipulatorWithLoader;

	// Remembers the current weapon and selects the item. Each call needs a later RestoreWeapon.
	void TakeItem(WeaponDefs::WeaponID inItem);
	void RestoreWeapon();

	// Found in SetupAbility; null if the character's data or the component is missing.
	engine::Ref<Weapons> m_Weapons;

private:
	// Valid only after TakeItem has found weapons.
	WeaponDefs::WeaponID m_LastWeapon = WeaponDefs::WeaponID::Error;
};

class AIAbilityMediShot final : public AIAbilityWithItem
{
protected:
	engine::Task ExecuteInternal() override;
};

class AIAbilityBulldozer : public AIAbilityWithItem
{
public:
	AIAbilityBulldozer() = default;
	void SetupAbility(::AbilityType inType) override;

protected:
	// Lets a subclass use the same sequence with another weapon, which SetupAbility then loads.
	explicit AIAbilityBulldozer(WeaponDefs::WeaponID inWeapon) : m_BulldozerWeaponID(inWeapon) {}
	void SetupAbilityValues(const AbilityCustomData& inData) override;
	engine::Task ExecuteInternal() override;

private:
	WeaponDefs::WeaponID m_BulldozerWeaponID = WeaponDefs::WeaponID::Bulldozer;
};

// Differs from the bulldozer only in its weapon.
class AIAbilityGravebreaker final : public AIAbilityBulldozer
{
public:
	AIAbilityGravebreaker() : AIAbilityBulldozer(WeaponDefs::WeaponID::Gravebreaker) {}
};
