// Abilities of a single local player: costs, cooldowns and use by button.

#include "tests/game/player/FirstPersonScene.h"
#include "tests/support/Processes.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "game/abilities/deployables/ProjectileBase.h"
#include "game/abilities/deployables/SentryGunProjectile.h"
#include "game/abilities/deployables/TripMineProjectile.h"
#include "game/abilities/effects/HealingObject.h"
#include "game/abilities/runtime/AbilityBase.h"
#include "game/abilities/runtime/AbilityManager.h"
#include "game/ai/framework/BaseBrain_Component.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/player/viewmodel/WeaponAnimatorBase.h"
#include "game/weapons/bullets/BulletHitManager.h"

#include <gtest/gtest.h>

using WeaponDefs::WeaponID;

namespace
{

class AbilityTest : public testing::Test
{
protected:
	AbilityTest()
	{
		engine::Template::Load("Server/Minds").Instantiate();
		engine::Template::Load("Server/Fighting").Instantiate();
	}

	void Spawn(AbilityType inAbility)
	{
		m_Scene.Ability = inAbility;
		m_Scene.Spawn(WeaponID::M16);
		RunFramesUntil([this] { return Ability() != nullptr; }, 5.0);
		ASSERT_NE(Ability(), nullptr);
		Status().SetPower(100.0f);
	}
	AbilityBase* Ability() const
	{
		return m_Scene.Player->GetComponent<AbilityManager>()->GetAbility(Settings::ActionControlType::SpecialAbility);
	}
	PlayerStatus& Status() const { return *m_Scene.Player->GetComponent<PlayerStatus>(); }
	bool IsBackToNormal() const
	{
		return !Ability()->IsAbilityRunning() && m_Scene.Weapon() != nullptr &&
		       m_Scene.Weapon()->m_WeaponID == WeaponID::M16 && !m_Scene.Selector().IsChangingWeapon();
	}

	FirstPersonScene m_Scene;
};

} // namespace

TEST_F(AbilityTest, SyringeHealsOnceAndThenRecharges)
{
	Spawn(AbilityType::HealSelf);
	EXPECT_FALSE(Ability()->CanBeAbilityUsed()) << "at full health";
	Status().SetActualHP(50.0f);
	ASSERT_TRUE(Ability()->CanBeAbilityUsed());
	const float power = Status().ActualPower();
	ASSERT_TRUE(Ability()->Execute());
	EXPECT_LT(Status().ActualPower(), power);
	EXPECT_FALSE(Ability()->Execute());
	EXPECT_TRUE(RunFramesUntil([&] { return Status().ActualHP() > 50.0f; }, 3.0));
	const float healed = Status().ActualHP();
	EXPECT_LE(healed, Status().MaximumHP());
	EXPECT_TRUE(RunFramesUntil([&] { return !Ability()->IsAbilityRunning(); }, 5.0));
	EXPECT_EQ(Status().ActualHP(), healed);
	EXPECT_GT(Ability()->AvailableIn(), engine::Time::Now());
}

TEST_F(AbilityTest, ThrownCanisterHealsPlayersNearIt)
{
	Spawn(AbilityType::Heal);
	Status().SetActualHP(30.0f);
	ASSERT_TRUE(Ability()->Execute());
	const HealingObject* canister = nullptr;
	EXPECT_TRUE(RunFramesUntil([&] { return (canister = engine::FindComponent<HealingObject>()) != nullptr; }, 5.0));
	ASSERT_NE(canister, nullptr);
	RunSeconds(1.5);
	m_Scene.Player->SetPosition(canister->Holder().Position());
	EXPECT_TRUE(RunFramesUntil([&] { return Status().ActualHP() > 60.0f; }, 6.0));
}

TEST_F(AbilityTest, StickyHealingFollowsItsOwnerUntilTheyDie)
{
	Spawn(AbilityType::HealSelf);
	Status().SetActualHP(30.0f);
	engine::SceneObject& belt = *engine::Template::Load("Entities/HealSticky").Instantiate();
	auto* mind = dynamic_cast<HumanBrain*>(m_Scene.Player->GetComponentInChildren<BaseBrain_Component>()->GetBrain());
	belt.GetComponent<HealSticky>()->SetOwner(mind, m_Scene.Player->GetComponent<PlayerGameData>()->MultiplayerSide());
	m_Scene.Player->SetPosition({30.0f, 0.1f, 0.0f});
	RunSeconds(2.5);
	EXPECT_GE(Status().ActualHP(), 70.0f);
	Status().DoDamage(1000.0f, DestructionDefs::DamageType::Script, nullptr);
	EXPECT_FALSE(belt.GetComponent<HealingObject>()->IsEnabled());
	RunSeconds(5.5);
	EXPECT_FALSE(belt.IsActive());
}

TEST_F(AbilityTest, DeathDuringAUseLocksNothing)
{
	m_Scene.Others = {WeaponID::Glock};
	for (const AbilityType ability :
	     {AbilityType::HealSelf, AbilityType::TripMine, AbilityType::Bulldozer, AbilityType::Gravebreaker})
	{
		// Seconds from the start of the ability to the player's death.
		for (const double moment : {engine::Time::SERVER_FRAME, 0.6})
		{
			SCOPED_TRACE(std::string(engine::EnumName(ability)) + " after " + std::to_string(moment));
			Spawn(ability);
			Status().SetActualHP(50.0f);
			ASSERT_TRUE(Ability()->Execute());
			RunSeconds(moment);
			Status().DoDamage(1000.0f, DestructionDefs::DamageType::Script, nullptr);
			RunSeconds(2.0);
			Status().Restart();
			EXPECT_TRUE(RunFramesUntil([&] { return !Ability()->IsAbilityRunning(); }, 5.0));
			EXPECT_TRUE(RunFramesUntil([&] { return IsBackToNormal(); }, 5.0));
			m_Scene.Input.Press(engine::KeyCode::Digit2, 0.1);
			RunSeconds(1.5);
			EXPECT_EQ(m_Scene.Weapon()->m_WeaponID, WeaponID::Glock);
			EXPECT_FALSE(m_Scene.Player->GetComponent<PlayerGameData>()->IsMovementReduced());
		}
	}
}

TEST_F(AbilityTest, DeathCancelsAnAbilityQueuedDuringAThrow)
{
	m_Scene.Others = {WeaponID::FragGrenade};
	for (const AbilityType ability : {AbilityType::HealSelf, AbilityType::TripMine})
	{
		Spawn(ability);
		Status().SetActualHP(50.0f);
		m_Scene.Selector().SelectWeapon(WeaponID::FragGrenade, false); // a server only follows the client
		RunSeconds(0.6);
		ASSERT_TRUE(Ability()->Execute());
		RunSeconds(0.2);
		Status().DoDamage(1000.0f, DestructionDefs::DamageType::Script, nullptr);
		RunSeconds(4.0);
		Status().Restart();
		const auto hasItem = [this] {
			return m_Scene.Weapon() != nullptr &&
			       WeaponDefs::GetWeaponClass(m_Scene.Weapon()->m_WeaponID) == WeaponDefs::WeaponClass::Ability;
		};
		EXPECT_FALSE(RunFramesUntil(hasItem, 4.0)) << engine::EnumName(ability);
	}
}

TEST_F(AbilityTest, HalfHolsteredGunFiresAgainAfterDeathAndRespawn)
{
	m_Scene.Others = {WeaponID::Glock};
	Spawn(AbilityType::AmmoDrop);
	m_Scene.Input.Press(engine::KeyCode::Digit2, 0.1);
	RunSeconds(0.2);
	ASSERT_TRUE(Ability()->Execute());
	RunSeconds(0.1);
	Status().DoDamage(1000.0f, DestructionDefs::DamageType::Script, nullptr);
	RunSeconds(5.0);
	Status().Restart();
	RunSeconds(2.0);
	ASSERT_EQ(m_Scene.Weapon()->m_WeaponID, WeaponID::M16);
	const int rounds = m_Scene.Weapon()->WeaponItem()->AmmoCount();
	m_Scene.Input.Press(engine::KeyCode::MouseLeft, 0.3);
	RunSeconds(0.5);
	EXPECT_LT(m_Scene.Weapon()->WeaponItem()->AmmoCount(), rounds);
}

TEST_F(AbilityTest, EachUsePlaysItsGestureDespiteAWeaponSwitch)
{
	m_Scene.Others = {WeaponID::Glock};
	Spawn(AbilityType::AmmoDrop);
	int gestures = 0;
	for (WeaponAnimatorBase* gun : m_Scene.Player->GetComponentsInChildren<WeaponAnimatorBase>(true))
	{
		gun->OnAbilityusedStateChanged.Add([&](WeaponAnimatorBase::Progress inProgress) {
			gestures += inProgress == WeaponAnimatorBase::Progress::Began ? 1 : 0;
		});
	}
	for (int use = 1; use <= 2; ++use)
	{
		ASSERT_TRUE(RunFramesUntil([&] { return Ability()->Execute(); }, 60.0));
		RunSeconds(0.15);
		m_Scene.Input.Press(use == 1 ? engine::KeyCode::Digit2 : engine::KeyCode::Digit1, 0.1);
		RunSeconds(2.0);
		EXPECT_EQ(gestures, use);
	}
}

TEST_F(AbilityTest, PickingUpABagDuringTheSyringeStillHealsAndDrawsTheSidearm)
{
	m_Scene.Others = {WeaponID::Glock};
	for (const double pause : {0.1, 0.5, 1.5, 2.5})
	{
		SCOPED_TRACE(pause);
		Spawn(AbilityType::HealSelf);
		auto& data = *m_Scene.Player->GetComponent<PlayerGameData>();
		Status().SetActualHP(50.0f);
		ASSERT_TRUE(Ability()->Execute());
		RunSeconds(pause);
		data.SetIsCarryingBag(true);
		EXPECT_TRUE(RunFramesUntil([&] { return !Ability()->IsAbilityRunning(); }, 10.0));
		RunSeconds(2.0);
		EXPECT_GT(Status().ActualHP(), 50.0f);
		EXPECT_EQ(m_Scene.Weapon()->m_WeaponID, WeaponID::Glock);
	}
}
