#include "game/abilities/effects/HealingObject.h"
#include "game/abilities/runtime/AbilityBase.h"
#include "game/abilities/runtime/AbilityManager.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/HumanGameData.h"
#include "game/match/bots/BotHolder.h"
#include "game/match/bots/GameModeAIManager.h"
#include "game/match/heist/Drill.h"
#include "game/match/policies/RevivePolicy.h"
#include "game/stats/records/MatchStatsHolder.h"

#include "tests/game/match/ServerMatch.h"

#include <gmock/gmock.h>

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
};

} // namespace

TEST_F(RulesOfARoundTest, WhoeverFightsIsProtectedNoLonger)
{
	engine::SceneObject& robin = *Client("Robin").m_PlayerSceneObject;
	PlayerStatus& status = *robin.GetComponent<PlayerStatus>();
	const auto hurt = [&] { status.DoDamage(1000.0f, DestructionDefs::DamageType::ShotBig, nullptr); };
	const auto shoot = [&] { robin.GetComponent<HumanGameData>()->SetIsShooting(true); };
	const auto useAbility = [&] {
		AbilityBase& ability = *robin.GetComponent<AbilityManager>()->Abilities().front();
		ability.OnAbilityUsed(ability, nullptr);
	};
	for (const std::function<void()>& fight : {std::function<void()>(useAbility), std::function<void()>(shoot)})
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

TEST_F(RulesOfARoundTest, OnlyTheOwnSideBringsSomebodyBackSooner)
{
	Client("Robin").m_PlayerData->ActualPlayerCharacter = PlayerCharacter::Rigby;
	for (BotHolder* bot : Bots())
	{
		bot->m_CharacterID = bot->m_Side == Side::SideBlue ? PlayerCharacter::LuciaMarr : PlayerCharacter::Rigby;
	}
	EXPECT_EQ(RevivePolicy::MaxReviveModifier(Side::SideRed), 0.0f);
	EXPECT_GT(RevivePolicy::MaxReviveModifier(Side::SideBlue), 0.0f);
}

TEST_F(RulesOfARoundTest, PoliceArePaidForTheSafesThatStayClosed)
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

TEST_F(RulesOfARoundTest, GasHealsNoEnemies)
{
	engine::SceneObject& gas = engine::SceneObject::Create("Gas");
	gas.SetActive(false);
	gas.AddComponent<HealingObject>().SetSide(Side::SideRed);
	const std::vector<BotHolder*> bots = Bots();
	for (BotHolder* bot : bots)
	{
		// Nobody walks away, and there is nobody else to hurt them.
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
