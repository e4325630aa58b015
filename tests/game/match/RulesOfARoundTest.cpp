#include "engine/render/Renderer.h"
#include "game/abilities/deployables/TripMineProjectile.h"
#include "game/abilities/effects/HealingObject.h"
#include "game/abilities/effects/HeavyArmorBuff.h"
#include "game/abilities/runtime/AbilityBase.h"
#include "game/abilities/runtime/AbilityManager.h"
#include "game/abilities/runtime/AbilityProgressHandler.h"
#include "game/ai/framework/BaseBrain_Component.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/HumanGameData.h"
#include "game/characters/records/PlayerData.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/fx/weapons/MuzzleFlash.h"
#include "game/match/bots/BotHolder.h"
#include "game/match/bots/GameModeAIManager.h"
#include "game/match/heist/Drill.h"
#include "game/match/policies/RevivePolicy.h"
#include "game/net/entities/combat/NetAbilityState.h"
#include "game/net/entities/player/NetPlayerState.h"
#include "game/net/schema/PlayerEvents.h"
#include "game/net/schema/tokens/AbilityToken.h"
#include "game/stats/records/MatchStatsHolder.h"
#include "game/weapons/thirdperson/ShooterBase3PV.h"

#include "tests/game/match/ServerMatch.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <functional>

using PlayerDefs::PlayerCharacter;
using ::testing::ElementsAre;
using ::testing::Gt;

namespace
{

class RulesOfARoundTest : public ServerMatch
{
protected:
	void SetUp() override
	{
		ServerMatch::SetUp();
		StartDuel();
		ASSERT_TRUE(RunUntil(State::RoundOne));
		Run(1.0);
	}
	static std::vector<BotHolder*> Bots() { return GameModeAIManager::Instance()->GetAllAIs(); }

	static NetAbilityState* FindAbilityOf(const engine::SceneObject& inBody)
	{
		const AbilityBase* wanted = inBody.GetComponent<AbilityManager>()->Abilities().front().Get();
		for (NetAbilityState* each : engine::FindComponents<NetAbilityState>())
		{
			if (each->GetComponent<AbilityProgressHandler>()->Ability() == wanted)
			{
				return each;
			}
		}
		return nullptr;
	}
	// As if the client's request had just arrived.
	static void RequestAbility(NetAbilityState& outAbility)
	{
		outAbility.OnEvent(*engine::Pooled<Player_AbilityUseRequest>::Take(Player_AbilityUseRequest::Meta()));
	}
};

} // namespace

TEST_F(RulesOfARoundTest, FightingEndsTheSpawnProtection)
{
	engine::SceneObject& robin = *Client("Robin").m_PlayerSceneObject;
	PlayerStatus& status = *robin.GetComponent<PlayerStatus>();
	const auto hurt = [&] { status.DoDamage(1000.0f, DestructionDefs::DamageType::ShotBig, nullptr); };
	const auto shoot = [&] { robin.GetComponent<HumanGameData>()->SetIsShooting(true); };
	const auto useAbility = [&] {
		AbilityBase& ability = *robin.GetComponent<AbilityManager>()->Abilities().front();
		ability.OnAbilityUsed(ability, nullptr);
	};
	const PlayerDataHolder& loadout = *Client("Robin").m_PlayerData;
	const auto draw = [&](const WeaponDataHolder& inWeapon) {
		robin.GetComponent<HumanGameData>()->OnCurrentWeaponChanged(inWeapon.m_ID);
	};
	// Shots come last, because the player doesn't stop shooting.
	const std::function<void()> fights[] = {useAbility, [&] { draw(loadout.m_SmallWeapon); },
	                                        [&] { draw(loadout.m_Explosives); }, shoot};
	for (const std::function<void()>& fight : fights)
	{
		hurt();
		ASSERT_TRUE(RunFramesUntil([&] { return !status.IsDeath(); }, 10.0, 1e6));
		Run(0.5);
		hurt();
		ASSERT_FALSE(status.IsDeath());
		fight();
		Run(0.1);
		hurt();
		EXPECT_TRUE(status.IsDeath());
	}
}

// While the server catches up, it executes two commands in a frame.
TEST_F(RulesOfARoundTest, OthersNoticeAShotThatEndsWithinAFrame)
{
	const ClientHolder& robin = Client("Robin");
	auto& data = *robin.m_PlayerSceneObject->GetComponent<HumanGameData>();
	Run(5.0); // until the gun is drawn
	int shots = 0;
	data.OnIsShootingChanged.Add([&](bool inIsShooting) { shots += inIsShooting ? 1 : 0; });
	for (const bool isFiring : {true, false})
	{
		const auto input = B_PlayerMoveCommand::Create();
		input->SetShoot(isFiring);
		input->SetWeaponID(static_cast<int>(data.CurrentWeapon()));
		input->SetControllerPosition(robin.m_PlayerSceneObject->Position());
		robin.m_Player->GetComponent<NetPlayerState>()->ExecuteCommand(
		    dynamic_cast<B_PlayerMoveCommand&>(input->Root()), false);
	}
	Run(0.5);
	EXPECT_EQ(shots, 1);
}

TEST_F(RulesOfARoundTest, AbilityCannotBeUsedDuringItsCooldown)
{
	const engine::SceneObject& robin = *Client("Robin").m_PlayerSceneObject;
	robin.GetComponent<PlayerStatus>()->SetHPDoDamage(10.0f); // so that the ability can be used
	NetAbilityState* state = FindAbilityOf(robin);
	ASSERT_NE(state, nullptr);
	auto& handler = *state->GetComponent<AbilityProgressHandler>();
	const auto ask = [&] {
		RequestAbility(*state);
		return handler.State();
	};
	using Ability = AbilityProgressHandler::AbilityState;
	handler.SetState(Ability::Loading);
	EXPECT_EQ(ask(), Ability::Loading);
	handler.SetState(Ability::Ready);
	EXPECT_EQ(ask(), Ability::Using);
}

// The body outlives its player's entity by a frame. The sanitizers report a request that uses the entity's memory.
TEST_F(RulesOfARoundTest, AbilityRequestIsSafeJustAfterTheSidesWereSwapped)
{
	PlayerStatus& status = *Client("Robin").m_PlayerSceneObject->GetComponent<PlayerStatus>();
	const engine::Ref<NetAbilityState> ability = FindAbilityOf(status.Holder());
	ASSERT_TRUE(ability);
	auto& handler = *ability->GetComponent<AbilityProgressHandler>();
	Mode().SetSecondsLeft(1);
	ASSERT_TRUE(RunFramesUntil([] { return !Client("Robin").m_Player; }, 60.0, 1e6));
	ASSERT_TRUE(ability);
	status.SetHPDoDamage(10.0f); // so that the ability can be used
	handler.SetState(AbilityProgressHandler::AbilityState::Ready);
	RequestAbility(*ability);
	EXPECT_EQ(handler.State(), AbilityProgressHandler::AbilityState::Using);
}

TEST_F(RulesOfARoundTest, ArmourOfTheHeavyFormIsRemovedAfterwards)
{
	const engine::SceneObject& robin = *Client("Robin").m_PlayerSceneObject;
	PlayerStatus& status = *robin.GetComponent<PlayerStatus>();
	status.SetActualSP(5.0f);
	{
		const HeavyArmorBuff buff(&status, robin.GetComponent<HumanGameData>(), 500.0f);
		EXPECT_EQ(status.ActualSP(), 500.0f);
	}
	EXPECT_EQ(status.ActualSP(), 5.0f);
}

TEST_F(RulesOfARoundTest, RespawnRefillsAmmunitionAndGrenades)
{
	const ClientHolder& robin = Client("Robin");
	const engine::SceneObject& body = *robin.m_PlayerSceneObject;
	PlayerStatus& status = *body.GetComponent<PlayerStatus>();
	std::vector<std::shared_ptr<WeaponItem>> carried;
	for (const WeaponDataHolder& weapon : {robin.m_PlayerData->m_BigWeapon, robin.m_PlayerData->m_Explosives})
	{
		carried.push_back(body.GetComponent<PlayerData>()->CharacterInventory()->GetWeapon(weapon.m_ID, false));
		carried.back()->SetTotalAmmoCount(0);
		carried.back()->SetAmmoCount(0);
	}
	status.DoDamage(1000.0f, DestructionDefs::DamageType::ShotBig, nullptr);
	ASSERT_TRUE(RunFramesUntil([&] { return !status.IsDeath(); }, 10.0, 1e6));
	for (const std::shared_ptr<WeaponItem>& weapon : carried)
	{
		EXPECT_EQ(weapon->AmmoCount(), weapon->MagazineCapacity);
		EXPECT_EQ(weapon->TotalAmmoCount(), weapon->MaxAmmo);
	}
}

TEST_F(RulesOfARoundTest, PlayerDoesNotRespawnWhileTheConnectionIsSilent)
{
	PlayerStatus& status = *Client("Robin").m_PlayerSceneObject->GetComponent<PlayerStatus>();
	engine::SceneObject& watchdog = engine::SceneObject::Create("Watchdog");
	watchdog.AddComponent<ServerConnectionWatchdog>();
	status.DoDamage(1000.0f, DestructionDefs::DamageType::ShotBig, nullptr);
	const auto isBack = [&] { return !status.IsDeath(); };
	EXPECT_FALSE(RunFramesUntil(isBack, 20.0, 1e6));
	watchdog.Destroy();
	EXPECT_TRUE(RunFramesUntil(isBack, 10.0, 1e6));
}

TEST_F(RulesOfARoundTest, OnlyTheOwnSideShortensTheRespawnDelay)
{
	Client("Robin").m_PlayerData->ActualPlayerCharacter = PlayerCharacter::Rigby;
	for (BotHolder* bot : Bots())
	{
		bot->m_CharacterID = bot->m_Side == Side::SideBlue ? PlayerCharacter::LuciaMarr : PlayerCharacter::Rigby;
	}
	EXPECT_EQ(RevivePolicy::MaxReviveModifier(Side::SideRed), 0.0f);
	EXPECT_GT(RevivePolicy::MaxReviveModifier(Side::SideBlue), 0.0f);
}

TEST_F(RulesOfARoundTest, PoliceScoreForSafesThatStayClosed)
{
	GameModeAIManager::Instance()->CleanUpAIs();
	Mode().ChosenDrills()[0]->SetState(Drill::DrillState::Finished);
	Mode().SetSecondsLeft(1);
	ASSERT_TRUE(RunUntil(State::Stats));
	const auto scores = [](const char* inPlayer) {
		return MatchStatsHolder::Instance()
		    ->GameMatchStats()
		    .GetTeamStats(Client(inPlayer).m_PlayerData->Team)
		    .m_SafesScore;
	};
	EXPECT_THAT(scores("Olga"), ElementsAre(0, Gt(0), Gt(0)));
	EXPECT_THAT(scores("Robin"), ElementsAre(Gt(0)));
}

TEST_F(RulesOfARoundTest, MineArmsAfterADelayAndIsHarmlessAfterTheRound)
{
	GameModeAIManager::Instance()->CleanUpAIs();
	engine::SceneObject& robin = *Client("Robin").m_PlayerSceneObject;
	const auto& status = *robin.GetComponent<PlayerStatus>();
	const auto lay = [](const engine::Vector3& inPlace) {
		engine::SceneObject& object = AbilityBase::InstantiateWithMultiplayer(
		    engine::Template::Load("Entities/Tripmine"), AbilityToken(MultiplayerDefs::Team::Team2, Side::SideBlue));
		object.SetPosition(inPlace);
		auto& mine = *object.GetComponent<TripMineProjectile>();
		const auto* mind = Client("Olga").m_PlayerSceneObject->GetComponentInChildren<BaseBrain_Component>();
		mine.SetOwner(dynamic_cast<HumanBrain*>(mind->GetBrain()), Side::SideBlue);
		mine.SetFeatures(60.0f, 3.0f, 10.0f);
		mine.SetAutoExplodeAfter(60.0f);
	};
	Run(6.0); // until the spawn protection has ended
	const float healthy = status.ActualHP() + status.ActualSP();
	const auto isHurt = [&] { return status.ActualHP() + status.ActualSP() < healthy; };
	lay(robin.Position() + robin.Forward());
	Run(1.4);
	EXPECT_FALSE(isHurt());
	ASSERT_TRUE(RunFramesUntil(isHurt, 3.0, 1e6));

	const float left = status.ActualHP() + status.ActualSP();
	const engine::Vector3 place = robin.Position() + robin.Forward() * 10.0f;
	lay(place);
	Mode().SetSecondsLeft(2);
	ASSERT_TRUE(RunUntil(State::Stats));
	robin.SetPosition(place);
	Run(3.0);
	EXPECT_EQ(status.ActualHP() + status.ActualSP(), left);
}

TEST_F(RulesOfARoundTest, HealingGasDoesNotHealEnemies)
{
	engine::SceneObject& gas = engine::SceneObject::Create("Gas");
	gas.SetActive(false);
	gas.AddComponent<HealingObject>().SetSide(Side::SideRed);
	const std::vector<BotHolder*> bots = Bots();
	for (BotHolder* bot : bots)
	{
		// Inactive bots neither walk away nor hurt each other.
		bot->m_AICharacterSceneObject->SetActive(false);
		bot->m_AICharacterSceneObject->SetPosition(gas.Position());
		bot->m_SoldierStatus->SetActualHP(10.0f);
	}
	gas.SetActive(true);
	Run(1.5);
	for (const BotHolder* bot : bots)
	{
		EXPECT_EQ(bot->m_SoldierStatus->ActualHP() > 10.0f, bot->m_Side == Side::SideRed) << bot->m_Name;
	}
}

TEST_F(RulesOfARoundTest, WeaponsOfBotsDeadAtTheEndAreVisibleInTheNextRound)
{
	const auto kill = [](const BotHolder* inBot) {
		inBot->m_SoldierStatus->DoDamage(5000.0f, DestructionDefs::DamageType::ShotBig, nullptr);
	};
	// No bot respawns before the end of the round, and by then all bodies have disappeared.
	Mode().SetSecondsLeft(1);
	std::ranges::for_each(Bots(), kill);
	ASSERT_TRUE(RunUntil(State::RoundTwo));
	Run(1.0);
	ASSERT_THAT(Bots(), testing::SizeIs(6));
	for (const BotHolder* bot : Bots())
	{
		const auto* gun = bot->m_AICharacterSceneObject->GetComponentInChildren<ShooterBase3PV>(true);
		ASSERT_NE(gun, nullptr) << bot->m_AICharacterSceneObject->IsActive() << bot->m_SoldierStatus->IsDeath();
		for (const engine::Renderer* part : gun->Holder().GetComponentsInChildren<engine::Renderer>(true))
		{
			EXPECT_EQ(part->IsEnabled(), part->GetComponent<MuzzleFlash>() == nullptr) << part->Holder().Name();
		}
	}
}
