/*
 * Carries out the bots' abilities that need no deployed object. Ammo drop and jammer act at once
 * through the code of the players' abilities. The others run over several frames: they wait for a
 * gesture, change the weapon in use, apply the effect and change back. SetupAbility must run
 * before any of them, because it finds the character and its weapons.
 */
#include "game/weapons/bots/AIAbilities.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "game/abilities/effects/AbilityAmmoDrop.h"
#include "game/abilities/effects/AbilityJammer.h"
#include "game/abilities/effects/HeavyArmorBuff.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/HumanGameData.h"
#include "game/weapons/holders/Weapon3PVManipulatorWithLoader.h"

#include <algorithm>

using WeaponDefs::WeaponID;

namespace
{

const engine::Registration<AIAbilityAmmoDrop> AI_AMMO_DROP_REGISTRATION("AIAbilityAmmoDrop");
const engine::Registration<AIAbilityJammer> AI_JAMMER_REGISTRATION("AIAbilityJammer");
const engine::Registration<AIAbilityMediShot> AI_MEDI_SHOT_REGISTRATION("AIAbilityMediShot");
const engine::Registration<AIAbilityBulldozer> AI_BULLDOZER_REGISTRATION("AIAbilityBulldozer");
const engine::Registration<AIAbilityGravebreaker> AI_GRAVEBREAKER_REGISTRATION("AIAbilityGravebreaker");

// These match the durations of the gestures.
constexpr float SECONDS_BEFORE_SHOT = 0.8f;
constexpr float SECONDS_AFTER_SHOT = 1.0f;
constexpr float SECONDS_OF_CHANGE = 0.5f;

} // namespace

engine::Task AIAbilityAmmoDrop::ExecuteInternal()
{
	AbilityAmmoDrop::FillAllClients(*HumanGameData(), m_Amount);
	co_return;
}

engine::Task AIAbilityJammer::ExecuteInternal()
{
	AbilityJammer::JammAllEnemyClients(*HumanGameData(), m_Duration);
	co_return;
}

// --- With an item in the hands ---

void AIAbilityWithItem::SetupAbility(::AbilityType inType)
{
	AIAbilityBase::SetupAbility(inType);
	// The base call has to come first, because it finds the character's data used here. If there
	// is none, TakeItem and RestoreWeapon do nothing.
	m_Weapons = HumanGameData() != nullptr ? HumanGameData()->GetComponent<Weapons>() : nullptr;
}

void AIAbilityWithItem::TakeItem(WeaponID inItem)
{
	if (m_Weapons)
	{
		// Only one weapon is remembered, so a second TakeItem before RestoreWeapon would lose the
		// original one.
		m_LastWeapon = m_Weapons->WeaponToUse();
		m_Weapons->SetWeaponToUse(inItem);
	}
}

void AIAbilityWithItem::RestoreWeapon()
{
	if (m_Weapons)
	{
		m_Weapons->SetWeaponToUse(m_LastWeapon);
	}
}

engine::Task AIAbilityMediShot::ExecuteInternal()
{
	co_await engine::Seconds(SECONDS_BEFORE_SHOT);
	// Checked before TakeItem, so there is no weapon to restore on this way out. It also covers a
	// missing status, which is dereferenced below.
	if (IsInterrupted())
	{
		co_return;
	}
	TakeItem(WeaponID::MediShot);
	HumanStatus& status = *OwnStatus();
	// Healing stops at the maximum: with 80 of 100 HP and an amount of 50, the result is 100.
	status.SetActualHP(std::min(status.ActualHP() + m_Amount, status.MaximumHP()));
	co_await engine::Seconds(SECONDS_AFTER_SHOT);
	RestoreWeapon();
}

void AIAbilityBulldozer::SetupAbility(::AbilityType inType)
{
	AIAbilityWithItem::SetupAbility(inType);
	if (m_Weapons)
	{
		// The weapon must be chosen before the loading is forced. This happens at setup, ahead of
		// the first use.
		m_Weapons->m_SpecialWeaponToUse = m_BulldozerWeaponID;
		m_Weapons->ForceLoadSpecialWeapons();
	}
}

void AIAbilityBulldozer::SetupAbilityValues(const AbilityCustomData& inData)
{
	AIAbilityWithItem::SetupAbilityValues(inData);
	// Needs the amount that the base call has just taken from the data.
	HeavyArmorBuff::UpdateMaximumShield(m_Amount);
}

engine::Task AIAbilityBulldozer::ExecuteInternal()
{
	co_await engine::Seconds(SECONDS_OF_CHANGE);
	if (IsInterrupted())
	{
		co_return;
	}
	TakeItem(m_BulldozerWeaponID);
	if (m_Weapons)
	{
		m_Weapons->SwitchToSpecialWeapon();
	}
	{
		// The buff exists for this block only. It ends after the duration or when the bot dies,
		// before the wait for the change back. The end of the round does not shorten it, as only
		// IsDead is checked.
		const HeavyArmorBuff buff(OwnStatus(), HumanGameData(), m_Amount);
		const double end = engine::Time::Now() + m_Duration;
		while (engine::Time::Now() < end && !IsDead())
		{
			co_await engine::NextFrame();
		}
	}
	// Also reached after the bot's death, so the remembered weapon is put back in that case too.
	co_await engine::Seconds(SECONDS_OF_CHANGE);
	if (m_Weapons)
	{
		m_Weapons->SwitchToPrimaryWeapon();
	}
	RestoreWeapon();
}
