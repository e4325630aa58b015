// Abilities in a match: one player uses an ability, another one sees it, and an interrupted use leaves nothing locked.
// If HEIST_PICTURES names a folder, both clients save screenshots there.

#include "apps/scripted/ScriptedClient.h"
#include "engine/animation/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/ComponentType.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Scene.h"
#include "engine/core/Template.h"
#include "engine/frame/Frame.h"
#include "engine/net/NetEntity.h"
#include "engine/physics/Collider.h"
#include "engine/render/DrawDevice.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/render/Window.h"
#include "engine/ui/UiManager.h"
#include "game/abilities/deployables/SentryGunProjectile.h"
#include "game/abilities/deployables/TripMineProjectile.h"
#include "game/abilities/runtime/AbilityManager.h"
#include "game/abilities/runtime/AbilityProgressHandler.h"
#include "game/ai/framework/BaseBrain_Component.h"
#include "game/backend/account/WritableAccount.h"
#include "game/backend/title/PfGameData.h"
#include "game/backend/title/TitleRecords.h"
#include "game/characters/appearance/OutlineMesh.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/models/AssetLoader_3pvModel.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/PlayerData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/pools/PooledParticle.h"
#include "game/defs/items/CharacterInventory.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/hud/feed/AbilityNoticesHUD.h"
#include "game/match/bots/BotHolder.h"
#include "game/match/bots/GameModeAIManager.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/match/policies/SpawningPolicy.h"
#include "game/net/entities/combat/NetHumanState.h"
#include "game/net/schema/CombatEvents.h"
#include "game/net/schema/EventListeners.h"
#include "game/net/schema/tokens/AbilityToken.h"
#include "game/player/camera/AimPointUpdater.h"
#include "game/player/control/PlayerController.h"
#include "game/player/viewmodel/WeaponController.h"
#include "game/player/viewmodel/WeaponSelector.h"
#include "game/server/roster/ClientManager.h"
#include "game/weapons/bots/AIAbilities.h"
#include "game/weapons/bullets/BulletHitManager.h"
#include "game/weapons/thirdperson/ShooterBase3PV.h"
#include "tests/support/PlacedMatch.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstddef>
#include <cstdio>
#include <cstdlib>
#include <ostream>
#include <utility>

using AbilityState = AbilityProgressHandler::AbilityState;
using engine::Vector3;
using Fetchwell::AssetLoading::AssetLoaders::AssetLoader_3pvModel;
using PlacedMatch::FindBody;

namespace
{

// --- On the server ---

void Put(const std::string& inName, const Vector3& inPlace, float inYaw)
{
	SpawningPolicy::SetStartingPositionAndRotation(*FindBody(inName)->GetComponent<PlayerController>(), inYaw, inPlace);
}

PlayerStatus& StatusOf(const std::string& inName)
{
	return *FindBody(inName)->GetComponent<PlayerStatus>();
}

// --- On clients ---

const char* PictureFolder()
{
	return std::getenv("HEIST_PICTURES");
}

void OpenWindowForScreenshots()
{
	if (PictureFolder() != nullptr)
	{
		engine::WindowOptions window;
		window.Width = 960;
		window.Height = 540;
		window.IsOffscreen = true;
		engine::Window::Open(window);
		engine::Frame::SetRenderingEnabled(false);
	}
}

// Saves four screenshots per second.
void Watch(const std::string& inName, double inSeconds)
{
	constexpr double BETWEEN = 0.25;
	constexpr double DRAWN = 0.05;
	for (double i = BETWEEN; i <= inSeconds && PictureFolder() != nullptr; i += BETWEEN)
	{
		RunFrames(BETWEEN - DRAWN);
		engine::Frame::SetRenderingEnabled(true);
		RunFrames(DRAWN);
		engine::Frame::SetRenderingEnabled(false);
		char time[16];
		std::snprintf(time, sizeof(time), "-%05.2f.png", i);
		engine::DrawDevice::Current()->SaveScreenshot(std::string(PictureFolder()) + "/" + inName + time);
	}
}

AbilityProgressHandler* Handler()
{
	const AbilityManager* abilities = AbilityManager::CurrentClient();
	return abilities != nullptr && !abilities->GetAbilityHolders().empty()
	           ? abilities->GetAbilityHolders().front().m_ProgressHandler.Get()
	           : nullptr;
}

bool IsReady()
{
	return Handler() != nullptr && Handler()->State() == AbilityState::Ready;
}

void PressAbility(ScriptedClient& outClient)
{
	outClient.Hold(engine::KeyCode::F);
	EXPECT_TRUE(RunFramesUntil([] { return !IsReady(); }, 2.0)) << "the server accepts it";
	outClient.Release(engine::KeyCode::F);
}

// Returns nullptr unless the player holds their main gun, and while they switch weapons.
WeaponController* Gun(const PlayerGameData* inPlayer = PlayerGameData::CurrentClient())
{
	const WeaponSelector* hands = inPlayer != nullptr ? inPlayer->WeaponSelector() : nullptr;
	WeaponController* held = hands != nullptr ? hands->GetCurrentWeaponController() : nullptr;
	const bool isGun = held != nullptr && !hands->IsChangingWeapon() &&
	                   WeaponDefs::GetWeaponSlot(held->m_WeaponID) == WeaponDefs::WeaponSlot::Big;
	return isGun ? held : nullptr;
}

// Checks that the player can fire their own gun and jump.
void ExpectPlayerCanAct(ScriptedClient& outClient)
{
	ASSERT_TRUE(RunFramesUntil([] { return Gun() != nullptr; }, 20.0)) << "the gun is in hand again";
	const int rounds = Gun()->WeaponItem()->AmmoCount();
	outClient.Hold(engine::KeyCode::MouseLeft);
	EXPECT_TRUE(RunFramesUntil([&] { return Gun() != nullptr && Gun()->WeaponItem()->AmmoCount() < rounds; }, 5.0));
	outClient.Release(engine::KeyCode::MouseLeft);
	const float ground = outClient.Body()->Position().Y;
	outClient.Hold(engine::KeyCode::Space);
	EXPECT_TRUE(RunFramesUntil([&] { return outClient.Body()->Position().Y > ground + 0.3f; }, 3.0));
	outClient.Release(engine::KeyCode::Space);
	EXPECT_FALSE(PlayerGameData::CurrentClient()->IsMovementReduced());
}

// --- Each ability ---

bool HasHeavyBody(const std::string& inName)
{
	const engine::SceneObject* body = FindBody(inName);
	const auto* loader = body != nullptr ? body->GetComponent<AssetLoader_3pvModel>() : nullptr;
	return loader != nullptr && loader->PlayerModelAbility() != nullptr && loader->PlayerModelAbility()->IsActive();
}

bool HasFlag(const char* inFlag)
{
	const auto* animator = FindBody("Anna")->GetComponentInChildren<engine::Animator>();
	return animator != nullptr && animator->GetBool(inFlag);
}

int Reserve()
{
	return Gun() != nullptr ? Gun()->WeaponItem()->TotalAmmoCount() : 0;
}

struct AbilityCase
{
	AbilityType Ability;
	AbilityCustomData Figures;
	const char* Other; // Boris is an enemy, Clara a friend
	bool (*IsSeen)();  // whether the other player sees it
	bool LocksHands = false;
};

void PrintTo(const AbilityCase& inCase, std::ostream* outText)
{
	*outText << engine::EnumName(inCase.Ability);
}

const AbilityCase CASES[] = {
    {AbilityType::HealSelf, {.Cooldown = 3, .Amount = 80}, "Boris", [] { return HasFlag("MediShot"); }, true},
    {AbilityType::Heal,
     {.Duration = 9, .Cooldown = 3, .Amount = 20},
     "Clara",
     [] { return FindBody("Clara")->Find("Healing") != nullptr; }},
    {AbilityType::AmmoDrop, {.Cooldown = 3, .Amount = 50}, "Clara", [] { return Reserve() > 20; }},
    {AbilityType::Jammer,
     {.Duration = 5, .Cooldown = 3},
     "Boris",
     [] { return engine::FindComponent<JammerHUD>()->IsECMJammed(); }},
    {AbilityType::TripMine,
     {.Duration = 60, .Cooldown = 3, .Range = 2, .Damage = 180, .Amount = 12},
     "Boris",
     [] { return engine::FindComponent<TripMineProjectile>() != nullptr; },
     true},
    {AbilityType::SentryGun,
     {.Duration = 25, .Cooldown = 3, .Range = 20, .Damage = 14},
     "Boris",
     [] { return engine::FindComponent<SentryGunProjectile>() != nullptr && HasFlag("Ability"); }}, // throws it
    {AbilityType::Bulldozer,
     {.Duration = 4, .Cooldown = 3, .Amount = 500},
     "Boris",
     [] { return HasHeavyBody("Anna"); },
     true},
    {AbilityType::Gravebreaker,
     {.Duration = 4, .Cooldown = 3, .Amount = 500},
     "Boris",
     [] { return HasHeavyBody("Anna"); },
     true},
};

// Puts the teammates of each player behind the enemy, for the screenshots.
void PutTeammatesBehindEnemies()
{
	float places[2] = {};
	for (const BotHolder* bot : GameModeAIManager::Instance()->GetAllAIs())
	{
		const bool isOfBoris = bot->m_Side == FindBody("Boris")->GetComponent<PlayerGameData>()->MultiplayerSide();
		float& place = places[isOfBoris ? 1 : 0];
		if (bot->m_AICharacterSceneObject)
		{
			bot->m_AICharacterSceneObject->SetPosition(PlacedMatch::ALLEY +
			                                           Vector3(place, 0.0f, isOfBoris ? -2.5f : 6.5f));
			place += 0.9f;
		}
	}
}

// Counts the characters of a side, without the local player, whose render tag keeps outlines from being drawn over
// them.
int CountMarked(MultiplayerDefs::Side inSide)
{
	int marked = 0;
	for (const HumanGameData* person : engine::FindComponents<HumanGameData>())
	{
		const auto* outline = person->Holder().GetComponentInChildren<OutlineMesh>();
		const bool isOther = person != PlayerGameData::CurrentClient() && person->MultiplayerSide() == inSide;
		marked += isOther && outline != nullptr && !outline->m_Meshes.empty() &&
		                  outline->m_Meshes.front()->SharedMaterial()->OverrideTag("RenderType") == "Outline"
		              ? 1
		              : 0;
	}
	return marked;
}

void RunAbilityServer(Board& outBoard, const AbilityCase& inCase)
{
	PlacedMatch::RunUntilPlaced(outBoard, 2, inCase.Ability, inCase.Figures);
	if (inCase.Ability == AbilityType::Jammer)
	{
		PutTeammatesBehindEnemies();
	}
	Put("Anna", PlacedMatch::ALLEY, 0.0f);
	Put(inCase.Other, PlacedMatch::ALLEY + Vector3(0.0f, 0.0f, 4.0f), 180.0f);
	const float armour = StatusOf("Anna").MaximumSP();
	StatusOf("Anna").SetHPDoDamage(StatusOf("Anna").ActualHP() - 60.0f);
	outBoard.Write("placed", "");
	bool isHurtAgain = false;
	const auto isOn = [&] {
		if (outBoard.Has("hurt") && !std::exchange(isHurtAgain, true))
		{
			StatusOf("Anna").SetHPDoDamage(StatusOf("Anna").ActualHP() - 60.0f);
		}
		return outBoard.Has("used again") || outBoard.Has("done");
	};
	ASSERT_TRUE(RunFramesUntil(isOn, 90.0));
	if (inCase.LocksHands)
	{
		RunFrames(0.9); // in the middle of it
		StatusOf("Anna").DoDamage(2000.0f, DestructionDefs::DamageType::Script, nullptr);
		EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("done"); }, 90.0));
		EXPECT_EQ(StatusOf("Anna").MaximumSP(), armour);
		EXPECT_FALSE(FindBody("Anna")->GetComponent<PlayerGameData>()->IsMovementReduced());
	}
}

// Aims at a deployed object and checks whether it counts as friend or enemy. Does nothing if there is no such object.
template <class Thing>
void ExpectSideInCrosshair(ScriptedClient& outClient, bool inIsFriend)
{
	const auto* thing = engine::FindComponent<Thing>();
	if (thing == nullptr)
	{
		return;
	}
	const engine::SceneObject& body = thing->Holder();
	const PlayerGameData& player = *PlayerGameData::CurrentClient();
	const AimPointUpdater& aim = *player.AimPointUpdater();
	const auto isSeen = [&] {
		outClient.LookAt(body.TransformPoint(thing->template GetComponent<engine::BoxCollider>()->Center()));
		const BasicBrain* brain = aim.IsAimingAtEnemy() ? aim.EnemyInCrosshair() : nullptr;
		return brain != nullptr && brain->Memory().RootTransform.Get() == &body &&
		       (brain->Side == player.MultiplayerSide()) == inIsFriend;
	};
	EXPECT_TRUE(RunFramesUntil(isSeen, 5.0)) << body.Name();
}

void UseAbility(Board& outBoard, const AbilityCase& inCase)
{
	OpenWindowForScreenshots();
	ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna");
	ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("placed") && IsReady() && Gun() != nullptr; }, 60.0));
	client.LookAt(PlacedMatch::ALLEY + Vector3(0.0f, 1.2f, 4.0f));
	RunFrames(0.5);
	outBoard.Write("used", "");
	PressAbility(client);
	Watch(std::string(engine::EnumName(inCase.Ability)) + "-user", 5.0);
	ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("seen"); }, 10.0));
	EXPECT_FALSE(engine::FindComponent<JammerHUD>()->IsECMJammed()) << "the own side's jammer has no effect";
	if (inCase.Ability == AbilityType::Jammer)
	{
		RunFrames(0.5); // until it has reached all clients
		EXPECT_EQ(CountMarked(FindBody(inCase.Other)->GetComponent<PlayerGameData>()->MultiplayerSide()), 4);
	}
	ExpectSideInCrosshair<SentryGunProjectile>(client, true);
	if (inCase.LocksHands)
	{
		ASSERT_TRUE(RunFramesUntil([] { return IsReady() && Gun() != nullptr; }, 30.0));
		outBoard.Write("hurt", "");
		RunFrames(0.5);
		PressAbility(client);
		outBoard.Write("used again", "");
		const PlayerStatus& status = *PlayerGameData::CurrentClient()->PlayerState();
		ASSERT_TRUE(RunFramesUntil([&] { return status.IsDeath(); }, 5.0));
		ASSERT_TRUE(RunFramesUntil([&] { return !status.IsDeath(); }, 20.0));
		ExpectPlayerCanAct(client);
	}
	outBoard.Write("done", "");
}

void SeeAbility(Board& outBoard, const AbilityCase& inCase)
{
	OpenWindowForScreenshots();
	ScriptedClient& client = PlacedMatch::Join(outBoard, inCase.Other);
	ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("placed") && Gun() != nullptr; }, 60.0));
	client.LookAt(PlacedMatch::ALLEY + Vector3(0.0f, 1.2f, 0.0f));
	Gun()->WeaponItem()->SetTotalAmmoCount(10);
	ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("used"); }, 60.0));
	Watch(std::string(engine::EnumName(inCase.Ability)) + "-other", 5.0);
	EXPECT_TRUE(PictureFolder() != nullptr || RunFramesUntil(inCase.IsSeen, 5.0));
	ExpectSideInCrosshair<SentryGunProjectile>(client, false);
	ExpectSideInCrosshair<TripMineProjectile>(client, false);
	if (inCase.Ability == AbilityType::Jammer)
	{
		const auto areHidden = [] { return CountMarked(PlayerGameData::CurrentClient()->MultiplayerSide()) == 0; };
		EXPECT_TRUE(PictureFolder() != nullptr || RunFramesUntil(areHidden, 1.0))
		    << "enemies are visible through walls";
	}
	outBoard.Write("seen", "");
	EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("done"); }, 90.0));
	EXPECT_FALSE(HasHeavyBody("Anna"));
}

class AbilitiesInMatchTest : public testing::TestWithParam<AbilityCase>
{
};

} // namespace

TEST_P(AbilitiesInMatchTest, OthersSeeItAndAnEarlyDeathLocksNothing)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [&](Board& outBoard) { RunAbilityServer(outBoard, GetParam()); });
	processes.Add("Anna", [&](Board& outBoard) { UseAbility(outBoard, GetParam()); });
	processes.Add(GetParam().Other, [&](Board& outBoard) { SeeAbility(outBoard, GetParam()); });
	processes.Run();
}

INSTANTIATE_TEST_SUITE_P(Each, AbilitiesInMatchTest, testing::ValuesIn(CASES),
                         [](const auto& inInfo) { return std::string(engine::EnumName(inInfo.param.Ability)); });

// --- Other interruptions ---

namespace
{

constexpr AbilityCustomData HEAVY{.Duration = 25, .Cooldown = 2, .Amount = 500};

void EndRoundEarly(Board& outBoard)
{
	using State = GameModeBase::GameModeState;
	PlacedMatch::RunUntilPlaced(outBoard, 2, AbilityType::Bulldozer, HEAVY);
	ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("Anna is heavy") && outBoard.Has("Boris is heavy"); }, 60.0));
	GameModeBase& mode = *GameManager::Instance()->GameMode();
	mode.SetSecondsLeft(0);
	ASSERT_TRUE(RunFramesUntil([&] { return mode.GameState() == State::RoundTwo; }, 90.0));
	outBoard.Write("sides are swapped", "");
	const auto areDone = [&] {
		PlacedMatch::StopBotBrains();
		return outBoard.Has("Anna is done") && outBoard.Has("Boris is done");
	};
	EXPECT_TRUE(RunFramesUntil(areDone, 60.0));
}

void BeHeavyInBothRounds(Board& outBoard, const std::string& inName)
{
	ScriptedClient& client = PlacedMatch::Join(outBoard, inName);
	const auto becomeHeavy = [&] {
		ASSERT_TRUE(RunFramesUntil([] { return IsReady() && Gun() != nullptr; }, 60.0));
		PressAbility(client);
		const auto isHeavy = [] {
			return PlayerGameData::CurrentClient()->CurrentWeapon() == WeaponDefs::WeaponID::Bulldozer;
		};
		ASSERT_TRUE(RunFramesUntil(isHeavy, 5.0));
	};
	becomeHeavy();
	outBoard.Write(inName + " is heavy", "");
	ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("sides are swapped"); }, 120.0));
	ExpectPlayerCanAct(client);
	becomeHeavy();
	outBoard.Write(inName + " is done", "");
	RunFrames(0.2);
}

} // namespace

TEST(AbilityCutShortTest, SwitchingSidesEndsTheAbility)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", EndRoundEarly);
	processes.Add("Anna", [](Board& outBoard) { BeHeavyInBothRounds(outBoard, "Anna"); });
	processes.Add("Boris", [](Board& outBoard) { BeHeavyInBothRounds(outBoard, "Boris"); });
	processes.Run();
}

namespace
{

void CountHeavyHits(Board& outBoard, AbilityType inAbility)
{
	PlacedMatch::RunUntilPlaced(outBoard, 2, inAbility, HEAVY);
	Put("Anna", PlacedMatch::ALLEY, 0.0f);
	Put("Boris", PlacedMatch::ALLEY + Vector3(0.0f, 0.0f, 4.0f), 180.0f);
	StatusOf("Boris").m_RemoveHPSPWhenDamaged = false;
	int hits = 0;
	StatusOf("Boris").OnDamageReceived.Add(
	    [&](float, float, float, DestructionDefs::DamageType, const HitInfo*, bool) { ++hits; });
	outBoard.Write("placed", "");
	ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("Anna has shot"); }, 90.0));
	EXPECT_GT(hits, 0);
	outBoard.Write("done", "");
	RunFrames(0.5);
}

void ShootWhileHeavy(Board& outBoard)
{
	ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna");
	ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("placed") && IsReady() && Gun() != nullptr; }, 60.0));
	client.LookAt(PlacedMatch::ALLEY + Vector3(0.0f, 1.2f, 4.0f));
	// As if all ammo had been used up the last time.
	for (const WeaponDefs::WeaponID heavy : {WeaponDefs::WeaponID::Bulldozer, WeaponDefs::WeaponID::Gravebreaker})
	{
		if (const auto gun = PlayerData::CurrentClient()->CharacterInventory()->GetWeapon(heavy, false))
		{
			gun->SetAmmoCount(0);
			gun->SetTotalAmmoCount(0);
		}
	}
	RunFrames(0.5);
	PressAbility(client);
	RunFrames(4.0);
	client.Hold(engine::KeyCode::MouseLeft);
	RunFrames(3.0);
	client.Release(engine::KeyCode::MouseLeft);
	RunFrames(0.5);
	outBoard.Write("Anna has shot", "");
	EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("done"); }, 20.0));
}

class HeavyUnitTest : public testing::TestWithParam<AbilityType>
{
};

} // namespace

TEST_P(HeavyUnitTest, DamagesWithItsOwnWeapon)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [&](Board& outBoard) { CountHeavyHits(outBoard, GetParam()); });
	processes.Add("Anna", ShootWhileHeavy);
	processes.Add("Boris", [](Board& outBoard) {
		PlacedMatch::Join(outBoard, "Boris");
		EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("done"); }, 90.0));
	});
	processes.Run();
}

INSTANTIATE_TEST_SUITE_P(Each, HeavyUnitTest, testing::Values(AbilityType::Bulldozer, AbilityType::Gravebreaker),
                         [](const auto& inInfo) { return std::string(engine::EnumName(inInfo.param)); });

namespace
{

int HeavyRounds(const PlayerData& inPlayer)
{
	return inPlayer.CharacterInventory()->GetWeapon(WeaponDefs::WeaponID::Bulldozer, false)->AmmoCount();
}

// A modified client selects the heavy unit's gun without using the ability.
void ShootWithoutBeingHeavy(Board& outBoard)
{
	ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna");
	ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("placed") && IsReady() && Gun() != nullptr; }, 60.0));
	const int rounds = HeavyRounds(*PlayerData::CurrentClient());
	const WeaponDefs::WeaponID own = Gun()->m_WeaponID;
	WeaponSelector& weapons = *PlayerGameData::CurrentClient()->WeaponSelector();
	weapons.SelectWeapon(WeaponDefs::WeaponID::Bulldozer, true);
	client.Hold(engine::KeyCode::MouseLeft);
	RunFrames(2.0);
	client.Release(engine::KeyCode::MouseLeft);
	weapons.SelectWeapon(own, true);
	RunFrames(2.0);
	EXPECT_LT(HeavyRounds(*PlayerData::CurrentClient()), rounds) << "the weapon was fired";
	outBoard.Write("Anna has shot", "");
	RunFramesUntilWritten(outBoard, "done", 20.0);
}

} // namespace

TEST(HeavyGunTest, FiresOnlyDuringTheAbility)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		PlacedMatch::RunUntilPlaced(outBoard, 1, AbilityType::Bulldozer, HEAVY);
		const PlayerData& player = *FindBody("Anna")->GetComponent<PlayerData>();
		const int rounds = HeavyRounds(player);
		outBoard.Write("placed", "");
		EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("Anna has shot"); }, 90.0));
		EXPECT_EQ(HeavyRounds(player), rounds);
		outBoard.Write("done", "");
	});
	processes.Add("Anna", ShootWithoutBeingHeavy);
	processes.Run();
}

namespace
{

constexpr float GUN_HEALTH = 0.4f;

template <class Projectile>
Projectile& Deploy(const char* inTemplate, const Vector3& inPlace)
{
	engine::SceneObject& object = AbilityBase::InstantiateWithMultiplayer(
	    engine::Template::Load(inTemplate), AbilityToken(MultiplayerDefs::Team::Team1, MultiplayerDefs::Side::SideRed));
	object.SetPosition(inPlace);
	auto& projectile = *object.GetComponent<Projectile>();
	projectile.SetAutoExplodeAfter(600.0f);
	return projectile;
}

void LoseBoris(Board& outBoard)
{
	PlacedMatch::RunUntilPlaced(outBoard, 2, AbilityType::Bulldozer, HEAVY);
	Deploy<TripMineProjectile>("Entities/Tripmine", PlacedMatch::ALLEY + Vector3(0.0f, 0.0f, 20.0f));
	auto& gun = Deploy<SentryGunProjectile>("Entities/SentryGun", PlacedMatch::ALLEY + Vector3(0.0f, 0.1f, 24.0f));
	auto& status = *gun.GetComponent<ObjectStatus>();
	status.SetHPDoDamage(status.MaximumHP() * GUN_HEALTH);
	ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("Boris is gone"); }, 60.0));
	ASSERT_TRUE(RunFramesUntil([] { return ClientManager::ClientsCount() == 1; }, 60.0));
	outBoard.Write("Boris is missed", "");
	EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("done"); }, 90.0));
}

void SeeBorisComeBack(Board& outBoard)
{
	PlacedMatch::Join(outBoard, "Anna");
	ASSERT_TRUE(RunFramesUntil([] { return HasHeavyBody("Boris"); }, 60.0));
	outBoard.Write("Boris is seen", "");
	ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("Boris is back"); }, 120.0));
	EXPECT_FALSE(HasHeavyBody("Boris"));
	EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("done"); }, 60.0));
}

// Simulates a crash: the process ends without a disconnect.
void CrashBoris(Board& outBoard)
{
	ScriptedClient& client = PlacedMatch::Join(outBoard, "Boris");
	ASSERT_TRUE(RunFramesUntil([] { return IsReady() && Gun() != nullptr; }, 60.0));
	PressAbility(client);
	ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("Boris is seen"); }, 20.0));
	outBoard.Write("Boris is gone", "");
}

void RejoinAsBoris(Board& outBoard)
{
	outBoard.WaitFor("Boris is missed", 90.0);
	WritableAccount::Title.AbilityCustomData.Set("TripMine", {.Amount = 7});
	ScriptedClient& client = PlacedMatch::Join(outBoard, "Boris");
	ASSERT_TRUE(RunFramesUntil([&] { return client.Body() != nullptr && Gun() != nullptr; }, 60.0));
	RunFrames(1.0);
	outBoard.Write("Boris is back", "");
	const auto* gun = engine::FindComponent<SentryGunProjectile>();
	ASSERT_NE(gun, nullptr);
	const auto& status = *gun->GetComponent<ObjectStatus>();
	EXPECT_NEAR(status.ActualHP(), status.MaximumHP() * GUN_HEALTH, 1.0f);
	EXPECT_NEAR(gun->Holder().Position().Z, PlacedMatch::ALLEY.Z + 24.0f, 0.1f);
	const auto* mine = engine::FindComponent<TripMineProjectile>();
	ASSERT_NE(mine, nullptr);
	EXPECT_EQ(mine->GetComponentInChildren<engine::AudioSource>(true)->MaxDistance(), 7.0f);
	ExpectPlayerCanAct(client);
	outBoard.Write("done", "");
}

} // namespace

TEST(AbilityCutShortTest, RejoiningPlayerCanActAndSeesDeployedObjects)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", LoseBoris);
	processes.Add("Anna", SeeBorisComeBack);
	processes.Add("Boris", CrashBoris);
	processes.Add("Boris again", RejoinAsBoris);
	processes.Run();
}

namespace
{

// Counts the damage that the server reports for mines.
class MineDamageCount final : public GlobalEventListener
{
public:
	void OnEvent(Player_DamageEvent& inEvent) override
	{
		const engine::NetEntity* target = inEvent.Target().Get();
		Mines += target != nullptr && target->GetComponent<TripMineProjectile>() != nullptr ? 1 : 0;
		++All;
	}

	int Mines = 0;
	int All = 0;
};
const engine::Registration<MineDamageCount> MINE_DAMAGE_COUNT_REGISTRATION("MineDamageCount");

void DamageDeployables(Board& outBoard)
{
	PlacedMatch::RunUntilPlaced(outBoard, 1);
	engine::SceneObject& body = *FindBody("Anna");
	BasicBrain* anna = body.GetComponentInChildren<BaseBrain_Component>()->GetBrain();
	auto& gun = Deploy<SentryGunProjectile>("Entities/SentryGun", PlacedMatch::ALLEY + Vector3(0.0f, 0.1f, 4.0f));
	auto& mine = Deploy<TripMineProjectile>("Entities/Tripmine", PlacedMatch::ALLEY);
	RunFrames(2.0); // until the mine can be damaged
	const auto damage = [anna](ProjectileBase& outTarget, engine::SceneObject& inSource) {
		const HitInfo hit(anna, &inSource, outTarget.Holder().Position() + Vector3::Up(), Vector3::Forward(),
		                  -Vector3::Forward(), WeaponDefs::WeaponID::M16);
		outTarget.GetComponent<ObjectStatus>()->DoDamage(0.5f, DestructionDefs::DamageType::ShotBig, &hit);
	};
	damage(mine, mine.Holder());
	damage(gun, body);
	ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("done"); }, 10.0));
}

// Whether that effect is playing, which is in a pool otherwise.
bool IsPlaying(const std::string& inEffect)
{
	const auto effects = engine::FindComponents<PooledParticle>();
	return std::any_of(effects.begin(), effects.end(), [&](const PooledParticle* inEach) {
		return inEach->Holder().Name().starts_with(inEffect) && inEach->IsActivated();
	});
}

void SeeDamagedDeployables(Board& outBoard)
{
	PlacedMatch::Join(outBoard, "Anna");
	const auto& damage = engine::SceneObject::Create("Damage").AddComponent<MineDamageCount>();
	damage.Holder().SurviveSceneLoads();
	EXPECT_TRUE(RunFramesUntil([&] { return damage.All > 0; }, 60.0));
	EXPECT_EQ(damage.Mines, 0) << "the mine's own explosion";
	EXPECT_TRUE(RunFramesUntil([] { return IsPlaying("Mechanical"); }, 1.0));
	EXPECT_FALSE(IsPlaying("Blood"));
	outBoard.Write("done", "");
}

} // namespace

TEST(DeployedObjectsTest, SentryGunsDontBleedAndMinesDontReportTheirOwnExplosion)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", DamageDeployables);
	processes.Add("Anna", SeeDamagedDeployables);
	processes.Run();
}

TEST(AbilityCutShortTest, ThrowingAtTheSameTimeStillHeals)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		PlacedMatch::RunUntilPlaced(outBoard, 1, AbilityType::HealSelf, {.Cooldown = 30, .Amount = 80});
		PlayerStatus& anna = StatusOf("Anna");
		const float hurt = anna.ActualHP() - 60.0f;
		anna.SetHPDoDamage(hurt);
		outBoard.Write("placed", "");
		ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("pressed"); }, 60.0));
		EXPECT_TRUE(RunFramesUntil([&] { return anna.ActualHP() > hurt; }, 3.5));
		outBoard.Write("done", "");
		RunFrames(0.5);
	});
	processes.Add("Anna", [](Board& outBoard) {
		ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna");
		ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("placed") && IsReady() && Gun() != nullptr; }, 60.0));
		client.LookAt(PlacedMatch::ALLEY + Vector3(0.0f, 6.0f, 30.0f));
		RunFrames(0.5);
		client.Hold(engine::KeyCode::G);
		PressAbility(client);
		client.Release(engine::KeyCode::G);
		outBoard.Write("pressed", "");
		const PlayerStatus& status = *PlayerGameData::CurrentClient()->PlayerState();
		const float hurt = status.ActualHP();
		const WeaponSelector& hands = *PlayerGameData::CurrentClient()->WeaponSelector();
		int framesWithGun = 0;
		const auto hasSyringe = [&] {
			framesWithGun += WeaponDefs::GetWeaponSlot(hands.WantedWeapon()) == WeaponDefs::WeaponSlot::Big ? 1 : 0;
			return WeaponDefs::GetWeaponClass(hands.WantedWeapon()) == WeaponDefs::WeaponClass::Ability;
		};
		EXPECT_TRUE(RunFramesUntil(hasSyringe, 5.0));
		EXPECT_GE(framesWithGun, 4) << "otherwise a server that misses one command never learns of the throw";
		EXPECT_TRUE(RunFramesUntil([] { return engine::UiManager::IsVisible("HUDHeal"); }, 5.0));
		EXPECT_GT(status.ActualHP(), hurt) << "the healing arrives with the status";
		EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("done"); }, 20.0));
	});
	processes.Run();
}

// --- Abilities of bots ---

namespace
{

// Returns nullptr before a bot of that side has a body.
engine::SceneObject* BotOf(MultiplayerDefs::Side inSide)
{
	for (const BotHolder* bot : GameModeAIManager::Instance()->GetAllAIs())
	{
		if (bot->m_Side == inSide && bot->m_AICharacterSceneObject)
		{
			return bot->m_AICharacterSceneObject.Get();
		}
	}
	return nullptr;
}

// Creates the ability as the bot's loader does, and uses it.
void UseAbilityOfBot(engine::SceneObject& outBot, AbilityType inType)
{
	const engine::Template kit = engine::Template::Load("Abilities/AI_" + std::string(engine::EnumName(inType)));
	auto& ability = *kit.Instantiate(&outBot)->GetComponent<AIAbilityBase>();
	ability.SetupAbility(inType);
	ability.Holder().SetActive(true);
	ability.Execute();
}

void LetBotsShare(Board& outBoard)
{
	using MultiplayerDefs::Side;
	PlacedMatch::RunUntilPlaced(outBoard, 1, AbilityType::AmmoDrop, {.Cooldown = 3, .Amount = 50});
	const PlayerGameData& anna = *FindBody("Anna")->GetComponent<PlayerGameData>();
	const Side own = anna.MultiplayerSide();
	const Side other = own == Side::SideRed ? Side::SideBlue : Side::SideRed;
	const auto isReady = [&] { return Gun(&anna) != nullptr && BotOf(own) != nullptr && BotOf(other) != nullptr; };
	ASSERT_TRUE(RunFramesUntil(isReady, 20.0));
	WeaponItem& gun = *Gun(&anna)->WeaponItem();
	gun.SetTotalAmmoCount(10);
	UseAbilityOfBot(*BotOf(other), AbilityType::AmmoDrop);
	EXPECT_EQ(gun.TotalAmmoCount(), 10);
	UseAbilityOfBot(*BotOf(own), AbilityType::AmmoDrop);
	EXPECT_GT(gun.TotalAmmoCount(), 20);
	outBoard.Write("done", "");
}

} // namespace

TEST(AbilitiesOfBotsTest, DroppedAmmoAlsoServesPlayersOfTheSameSide)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", LetBotsShare);
	processes.Add("Anna", [](Board& outBoard) {
		PlacedMatch::Join(outBoard, "Anna");
		EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("done"); }, 60.0));
	});
	processes.Run();
}

namespace
{

void LetBotLayMine(Board& outBoard)
{
	using MultiplayerDefs::Side;
	PlacedMatch::RunUntilPlaced(outBoard, 1, AbilityType::TripMine,
	                            {.Duration = 60, .Cooldown = 3, .Range = 2, .Damage = 30, .Amount = 12});
	ASSERT_TRUE(RunFramesUntil([] { return BotOf(Side::SideRed) != nullptr; }, 20.0));
	engine::SceneObject& bot = *BotOf(Side::SideRed);
	const Vector3 place = PlacedMatch::ALLEY + Vector3(0.0f, 0.0f, 5.0f);
	bot.SetPosition(place);
	UseAbilityOfBot(bot, AbilityType::TripMine);
	ASSERT_TRUE(RunFramesUntil([] { return engine::FindComponent<TripMineProjectile>() != nullptr; }, 2.0));
	bot.SetPosition(place + Vector3(1.2f, 0.0f, 0.0f));
	Put("Boris", PlacedMatch::ALLEY, 0.0f);
	RunFrames(2.0); // until the mine is armed
	const auto& status = *bot.GetComponent<HumanStatus>();
	const float health = status.ActualHP() + status.ActualSP();
	outBoard.Write("placed", "");
	EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("done"); }, 60.0));
	EXPECT_LT(status.ActualHP() + status.ActualSP(), health);
}

void ShootMine(Board& outBoard)
{
	ScriptedClient& client = PlacedMatch::Join(outBoard, "Boris");
	ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("placed") && Gun() != nullptr; }, 60.0));
	ExpectSideInCrosshair<TripMineProjectile>(client, false);
	int explosions = 0;
	int hits = 0;
	engine::FindComponent<TripMineProjectile>()->OnExplosion.Add([&] { ++explosions; });
	BulletHitManager::Instance()->OnBulletHit.Add([&](WeaponDefs::WeaponID, bool) { ++hits; });
	client.Hold(engine::KeyCode::MouseLeft);
	EXPECT_TRUE(RunFramesUntil([&] { return explosions > 0; }, 5.0));
	client.Release(engine::KeyCode::MouseLeft);
	EXPECT_GT(hits, 0) << "the hit marker";
	outBoard.Write("done", "");
}

} // namespace

TEST(AbilitiesOfBotsTest, ShotMineHurtsItsOwner)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", LetBotLayMine);
	processes.Add("Boris", ShootMine);
	processes.Run();
}

namespace
{

void LetJammedBotsGo(Board& outBoard)
{
	using MultiplayerDefs::Side;
	PlacedMatch::RunUntilPlaced(outBoard, 1);
	const Side own = FindBody("Anna")->GetComponent<PlayerGameData>()->MultiplayerSide();
	const Side other = own == Side::SideRed ? Side::SideBlue : Side::SideRed;
	ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("armed") && BotOf(other) != nullptr; }, 60.0));
	UseAbilityOfBot(*BotOf(other), AbilityType::Jammer);
	ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("jammed"); }, 10.0));
	GameModeAIManager::Instance()->CleanUpAIs();
	EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("done"); }, 20.0));
}

// Guns of bots whose outline is switched off, including those in pools.
std::ptrdiff_t CountJammedGuns()
{
	return std::ranges::count_if(engine::FindComponents<ShooterBase3PV>(true), [](const ShooterBase3PV* inGun) {
		const auto* outline = inGun->GetComponent<OutlineMesh>();
		return outline != nullptr && !outline->HandleOutline();
	});
}

} // namespace

TEST(AbilitiesOfBotsTest, GunsOfJammedBotsGetTheirOutlineBackWhenTheBotsGo)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", LetJammedBotsGo);
	processes.Add("Anna", [](Board& outBoard) {
		PlacedMatch::Join(outBoard, "Anna");
		ASSERT_TRUE(RunFramesUntil([] { return Gun() != nullptr; }, 60.0));
		RunFrames(5.0); // until the bots have their guns
		outBoard.Write("armed", "");
		EXPECT_TRUE(RunFramesUntil([] { return CountJammedGuns() > 0; }, 5.0));
		outBoard.Write("jammed", "");
		EXPECT_TRUE(RunFramesUntil([] { return engine::FindComponent<NetHumanState>() == nullptr; }, 5.0));
		RunFrames(0.5);
		EXPECT_EQ(CountJammedGuns(), 0) << "other bots will use them";
		outBoard.Write("done", "");
	});
	processes.Run();
}
