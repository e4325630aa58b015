#include "engine/animation/Animator.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/physics/Collider.h"
#include "game/characters/appearance/OutlineMesh.h"
#include "game/characters/appearance/Outlines.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/defs/items/ItemFactory.h"
#include "game/defs/items/LevelStats.h"
#include "game/defs/match/TeamAIDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItemDescription.h"
#include "game/net/entities/combat/NetBody.h"
#include "game/net/entities/combat/NetDamage.h"
#include "game/net/entities/combat/ThirdPersonWeapon.h"
#include "game/net/schema/CharacterStates.h"
#include "game/net/schema/MoveCommand.h"
#include "game/net/schema/tokens/PlayerToken.h"
#include "tests/support/Frames.h"

#include <gtest/gtest.h>

#include <algorithm>

using engine::SceneObject;
using PlayerDefs::PlayerCharacter;
using SoundParticleTable::Material;
using WeaponDefs::WeaponID;

TEST(NetStateUtils, HealthFollowsTheServer)
{
	PlayerStatus& status = SceneObject::Create("Body").AddComponent<PlayerStatus>();
	const auto state = engine::Pooled<IB_HumanState>::Take(IB_HumanState::Meta());
	int deaths = 0;
	int resets = 0;
	status.OnDestruction.Add([&](float, DestructionDefs::DamageType, const HitInfo*) { ++deaths; });
	status.OnReset.Add([&] { ++resets; });
	const struct
	{
		float Health;
		bool IsDead;
		float ExpectedHealth;
		int ExpectedDeaths, ExpectedResets;
	} updates[] = {
	    {0.5f, false, 100.0f, 0, 0},   {0.001f, false, 1.0f, 0, 0}, // only the flag kills
	    {0.0f, true, 0.0f, 1, 0},      {0.0f, true, 0.0f, 1, 0},      {1.0f, false, 200.0f, 1, 1},
	    {0.998f, false, 199.6f, 1, 1}, {0.999f, false, 200.0f, 1, 1}, // full health after quantization
	};
	for (const auto& update : updates)
	{
		state->SetHPNormalized(update.Health);
		state->SetIsDeath(update.IsDead);
		state->SetSPMax(50);
		state->SetSPActual(30);
		NetStateUtils::HandleSPHPChange(*state, status, nullptr, PlayerCharacter::Marlow, status.Holder(), false);
		EXPECT_NEAR(status.ActualHP(), update.ExpectedHealth, 0.01f);
		EXPECT_EQ(deaths, update.ExpectedDeaths);
		EXPECT_EQ(resets, update.ExpectedResets);
		EXPECT_EQ(status.ActualSP(), 30.0f);
	}
}

// Damage events and health are replicated separately, and a client may count more damage than there was.
TEST(NetStateUtils, DamageEventsDoNotKillWhileTheServerReportsLife)
{
	PlayerStatus& status = SceneObject::Create("Body").AddComponent<PlayerStatus>();
	const auto state = engine::Pooled<IB_HumanState>::Take(IB_HumanState::Meta());
	float left = 1.0f;
	status.OnDestruction.Add([&](float inLeft, DestructionDefs::DamageType, const HitInfo*) { left = inLeft; });
	const auto follow = [&](float inHealth, bool inIsDead) {
		status.RecordDamageEvent(500.0f, DestructionDefs::DamageType::Script);
		state->SetHPNormalized(inHealth);
		state->SetIsDeath(inIsDead);
		NetStateUtils::HandleSPHPChange(*state, status, nullptr, PlayerCharacter::Marlow, status.Holder(), true);
	};
	follow(0.01f, false);
	EXPECT_FALSE(status.IsDeath());
	EXPECT_GT(status.ActualHP(), 0.0f);
	follow(0.0f, true);
	EXPECT_TRUE(status.IsDeath());
	EXPECT_LT(left, -100.0f) << "a strong hit";
}

TEST(NetStateUtils, MissingAimPointIsRecognizedAfterQuantization)
{
	const auto carry = [](const engine::NetType& inType, std::string_view inName, float inValue) {
		const auto property = std::ranges::find(inType.Properties(), inName, &engine::Property::Name);
		return property->Axes[0].FromWire(property->Axes[0].ToWire(inValue));
	};
	const float onServer = carry(IB_PlayerMoveCommandInput::Meta(), "ShootOffset", 0.0f);
	const float onProxy = carry(IB_PlayerState::Meta(), "ShootOffset", onServer);
	const SceneObject& body = SceneObject::Create("Body");
	for (const float zero : {0.0f, onServer, onProxy})
	{
		EXPECT_EQ(NetStateUtils::GetTarget(body, {zero, zero, zero}, body), engine::Vector3(0.0f, 0.0f, 10.0f)) << zero;
	}
	EXPECT_EQ(NetStateUtils::GetTarget(body, {0.3f, 0.0f, 0.0f}, body), engine::Vector3(0.3f, 0.0f, 0.0f));
}

TEST(NetStateUtils, ArmourAbilityGrowsWithTheLevel)
{
	LevelStats::SetCharData(0.05f, 100.0f, 14);
	LevelStats::SetRarity(1, 3, 8, 14);
	LevelStats::SetArmourData(1.1f);
	LevelStats::SetAbilityMultiplier(1.05f);
	LevelStats::SetPassiveMax(20);
	const auto armourOf = [](PlayerCharacter inCharacter, int inLevel) {
		PlayerToken token;
		token.PlayerCharacter = inCharacter;
		token.Armor = ArmorDefs::ArmorID::FlakJacketCop;
		token.ItemLevels[static_cast<std::size_t>(ClassBuild::LevelIndices::Character)] = inLevel;
		token.ItemLevels[static_cast<std::size_t>(ClassBuild::LevelIndices::Armor)] = 1;
		auto& status = SceneObject::Create("Body").AddComponent<PlayerStatus>();
		NetStateUtils::SetSPByArmor(token, &status);
		return status.MaximumSP();
	};
	const float usual = armourOf(PlayerCharacter::NoraVance, 14);
	EXPECT_EQ(armourOf(PlayerCharacter::NoraVance, 1), usual);
	EXPECT_GT(armourOf(PlayerCharacter::OwenTrask, 14), usual * 1.04f);
	EXPECT_LE(armourOf(PlayerCharacter::OwenTrask, 14), usual * 1.1f);
	EXPECT_LT(armourOf(PlayerCharacter::OwenTrask, 1), usual * 1.03f);
}

TEST(NetStateUtils, ReloadAnimationMatchesTheReloadTime)
{
	const struct
	{
		WeaponID Weapon;
		float ReloadTime;
		float Expected;
	} cases[] = {
	    {WeaponID::M16, 2.0f, 1.8f},         {WeaponID::Kestrel77, 5.933f, 1.0f}, {WeaponID::SPAS12, 1.333f, 2.0f},
	    {WeaponID::Glock, 1.833f, 1.0f},     {WeaponID::Rage, 1.333f, 2.0f},      {WeaponID::M16, 0.0f, 1.0f},
	    {WeaponID::FragGrenade, 2.0f, 1.0f},
	};
	for (const auto& given : cases)
	{
		ItemFactory::Weapons::GetWeaponDescription(given.Weapon)->m_ReloadTime = given.ReloadTime;
		EXPECT_NEAR(NetStateUtils::GetReloadSpeedMultiplier(given.Weapon, PlayerCharacter::Unknown, 1), given.Expected,
		            0.01f)
		    << static_cast<int>(given.Weapon);
	}
}

TEST(NetStateUtils, WideCapsuleHitsAnEdgeThatAThinOnePasses)
{
	SceneObject& wall = SceneObject::Create("Wall");
	wall.SetPosition({0.5f, 1.0f, 2.0f});
	wall.AddComponent<engine::BoxCollider>().SetSize({0.5f, 2.0f, 0.5f});
	const auto cast = [](float inRadius) {
		return NetStateUtils::DoCapsuleCast({}, engine::Vector3::Forward(), 3.0f, inRadius);
	};
	EXPECT_TRUE(cast(0.35f));
	EXPECT_FALSE(cast(0.1f));
	// Small physics objects are ignored.
	wall.SetLayer(25);
	EXPECT_FALSE(cast(0.35f));
}

TEST(NetStateUtils, OnlyOutlinesHiddenByTheJammerAreShownAgain)
{
	SceneObject& body = SceneObject::Create("Body");
	auto& shown = body.AddComponent<OutlineMesh>();
	auto& hidden = SceneObject::Create("Below", &body).AddComponent<OutlineMesh>();
	hidden.SetHandleOutline(false);
	std::vector<engine::Ref<OutlineMesh>> all;
	std::vector<engine::Ref<OutlineMesh>> remembered;
	NetStateUtils::SetUpOutlineMeshes(body, all);
	NetStateUtils::SetUpOutlineMeshes(body, all);
	EXPECT_EQ(all.size(), 2u);
	NetStateUtils::DisableOutline(remembered, all);
	EXPECT_FALSE(shown.HandleOutline());
	NetStateUtils::ActivateOutline(remembered);
	EXPECT_TRUE(shown.HandleOutline());
	EXPECT_FALSE(hidden.HandleOutline());
}

TEST(NetStateUtils, ItemsPutOnWhileJammedAreHiddenAsWell)
{
	SceneObject& body = SceneObject::Create("Body");
	auto& skin = body.AddComponent<OutlineMesh>();
	std::vector<engine::Ref<OutlineMesh>> remembered;
	int run = 0;
	skin.StartTask(NetStateUtils::HideOutlines(body, remembered, 1.0f, run));
	RunSeconds(0.5);
	const auto& armour = SceneObject::Create("Armour", &body).AddComponent<OutlineMesh>();
	RunSeconds(0.1);
	EXPECT_FALSE(skin.HandleOutline());
	EXPECT_FALSE(armour.HandleOutline());
	// A second jammer extends the time.
	skin.StartTask(NetStateUtils::HideOutlines(body, remembered, 1.0f, run));
	RunSeconds(0.7);
	EXPECT_FALSE(armour.HandleOutline());
	RunSeconds(0.5);
	EXPECT_TRUE(skin.HandleOutline());
	EXPECT_TRUE(armour.HandleOutline());
}
