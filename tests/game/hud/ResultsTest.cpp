#include "engine/animation/Animator.h"
#include "engine/core/Scene.h"
#include "engine/core/Template.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "engine/ui/UiRect.h"
#include "game/backend/account/WritableAccount.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/hud/results/FinalResultHUD.h"
#include "game/hud/results/RankProgressHUD.h"
#include "game/hud/results/StatsHolderHUD.h"
#include "game/stats/records/ClientIndividualStatsHolder.h"
#include "game/stats/results/GameReward.h"
#include "game/stats/results/MostValuablePlayerLoader.h"

#include "tests/support/Frames.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>

using engine::SceneObject;
using MultiplayerDefs::Side;
using MultiplayerDefs::Team;

// The result screens, for a player of the first team.
class ResultsTest : public testing::Test
{
protected:
	ResultsTest()
	{
		Player = SceneObject::Create("Anna").AddComponent<PlayerGameData>();
		Player->SetMultiplayerTeam(Team::Team1);
		SceneObject::Create("Reward").AddComponent<GameReward>();
		WritableAccount::Title.RankStars = {{0, 0, 3},  {3, 0, 2},  {6, 0, 1}, {10, 1, 4},
		                                    {14, 1, 3}, {18, 1, 2}, {23, 4, 0}};
	}

	void Show()
	{
		Results = engine::Template::Load("HUD/Results").Instantiate();
		RunSeconds(0.1);
		// Find also returns hidden objects.
		Control = *Results->Find("Control");
	}

	SceneObject& At(const std::string& inPath) const { return *Results->Find("Screens/" + inPath); }
	std::string TextOf(const std::string& inPath) const { return At(inPath).GetComponent<engine::Label>()->Text(); }

	engine::Ref<PlayerGameData> Player;
	engine::Ref<SceneObject> Results;
	engine::Ref<SceneObject> Control;
};

TEST_F(ResultsTest, OwnTeamIsOnTheLeftOnEitherSide)
{
	ClientGameRoundStatsHolder own;
	own.m_SafesScore = {0, 200, 100, 50}; // one more than a panel can show
	own.m_KillsInRound = 7;
	own.m_TeamScoreInRound = 300;
	own.m_TeamScoreInPreviousRound = 100;
	ClientGameRoundStatsHolder other;
	other.m_TeamScoreInRound = 400;
	Show();
	const auto left = [&](const std::string& inPanel) {
		return engine::UiRect::Get(At(inPanel)).AnchoredPosition().X < 0.0f;
	};

	Player->SetMultiplayerSide(Side::SideBlue);
	Control->GetComponent<StatsHolderHUD>()->SetMatchStats({own, other}, {}, 60.0f);
	EXPECT_TRUE(left("FirstRoundEnd/MidArea/Police"));
	EXPECT_FALSE(left("FirstRoundEnd/MidArea/Heisters"));
	EXPECT_EQ(TextOf("FirstRoundEnd/MidArea/Police/Total/Round/Score"), "300");
	EXPECT_EQ(TextOf("FirstRoundEnd/MidArea/Police/Safe1/State"), "Not defended");
	EXPECT_TRUE(At("FirstRoundEnd/MidArea/Police/Safe1/Open").IsActiveSelf());
	EXPECT_EQ(TextOf("FirstRoundEnd/MidArea/Police/Kills/Kills"), "x 7");

	Player->SetMultiplayerSide(Side::SideRed);
	Control->GetComponent<StatsHolderHUD>()->SetMatchStats({own, other}, {}, 60.0f);
	EXPECT_TRUE(left("SecondRoundEnd/MidArea/Heisters"));
	EXPECT_EQ(TextOf("SecondRoundEnd/MidArea/Heisters/Total/Match/Score"), "400");
	EXPECT_EQ(TextOf("SecondRoundEnd/MidArea/Heisters/Safe2/State"), "Opened");
	// The totals of both rounds are equal: neither is green.
	const auto color = [&](const char* inSide) {
		return At(std::string("SecondRoundEnd/MidArea/") + inSide + "/Total/Match/Score")
		    .GetComponent<engine::Label>()
		    ->Color();
	};
	EXPECT_EQ(color("Heisters"), color("Police"));
}

// After a match with a single round, this is the only result screen.
TEST_F(ResultsTest, EndScreenShowsThePlayersStats)
{
	Show();
	ClientIndividualStatsHolder own;
	own.m_Kills = 9;
	own.m_Deaths = 4;
	own.m_Drills = 2;
	Control->GetComponent<StatsHolderHUD>()->SetMatchStats({{}, {}}, own, 60.0f);
	EXPECT_EQ(TextOf("EndScreen/Rank/Unranked/Kills/Value"), "9");
	EXPECT_EQ(TextOf("EndScreen/Rank/Unranked/Deaths/Value"), "4");
	EXPECT_EQ(TextOf("EndScreen/Rank/Unranked/SafesOpened/Value"), "2");
	EXPECT_EQ(TextOf("EndScreen/Rank/Ranked/Own/Left/Kills/Value"), "9") << "also shown below the rank";
}

TEST_F(ResultsTest, RankStarsFollowTheReward)
{
	Show();
	At("EndScreen").SetActive(true);
	const auto countFull = [&] {
		int full = 0;
		for (int i = 0; i < 7; ++i)
		{
			const SceneObject& star = At("EndScreen/Rank/Ranked/Stars/Star" + std::to_string(i) + "/Star");
			full += star.IsActive() && star.GetComponent<engine::Image>()->Color().R > 0.5f ? 1 : 0;
		}
		return full;
	};
	const struct
	{
		const char* What;
		int Points;
		int RankId;
		int Reward;
		const char* Gained;
		int Before;
		int After;
		const char* Category;
	} cases[] = {
	    {"one more", 15, 4, 16, "+1", 1, 2, "Silver"},
	    {"up to the next rank", 17, 4, 19, "+2", 3, 1, "Silver"},
	    {"exactly to its beginning", 17, 4, 18, "+1", 3, 4, "Silver"},
	    {"out of the rank", 14, 4, 13, "0", 0, 3, "Silver"},
	    {"never out of the first ranks", 0, 0, 0, "0", 0, 0, "Bronze"},
	    {"no answer from the backend", 16, 4, GameReward::UNKNOWN_RANK_POINTS, "0", 2, 2, "Silver"},
	};
	// The screen may open before the reward arrives, and then waits for it.
	WritableAccount::Player.RankPoints = {15, 4, 4};
	Control->GetComponent<RankProgressHUD>()->ShowProgress();
	RunSeconds(3.0);
	for (const auto& entry : cases)
	{
		WritableAccount::Player.RankPoints = {entry.Points, entry.RankId, entry.RankId};
		GameReward::Instance()->ReceiveRewardFromServer(true, GameReward::NO_SAFE, entry.Reward,
		                                                GameReward::AchievementType::None);
		EXPECT_EQ(TextOf("EndScreen/Rank/Ranked/Gained"), entry.Gained) << entry.What;
		EXPECT_EQ(countFull(), entry.Before) << entry.What;
		Control->GetComponent<RankProgressHUD>()->ShowProgress();
		RunSeconds(8.0);
		EXPECT_EQ(countFull(), entry.After) << entry.What;
		EXPECT_EQ(TextOf("EndScreen/Rank/Ranked/Category"), entry.Category) << entry.What;
	}
}

TEST_F(ResultsTest, NewSeasonIsNotShownAsADemotion)
{
	WritableAccount::Player.CurrentSeasonEliteVersion = 3;
	Show();
	At("EndScreen").SetActive(true);
	WritableAccount::Player.RankPoints = {17, 4, 4};
	for (const auto& [reward, gained] : {std::pair(0, "0"), {1, "+1"}, {GameReward::UNKNOWN_RANK_POINTS, "0"}})
	{
		GameReward::Instance()->ReceiveRewardFromServer(reward == 1, GameReward::NO_SAFE, reward,
		                                                GameReward::AchievementType::None);
		WritableAccount::Player.CurrentSeasonEliteVersion = 4; // a new season began during the match
		Control->GetComponent<RankProgressHUD>()->ShowProgress();
		for (int i = 0; i < 16; ++i)
		{
			RunSeconds(0.5);
			EXPECT_FALSE(At("EndScreen/Rank/Demotion").IsActiveSelf());
		}
		EXPECT_EQ(TextOf("EndScreen/Rank/Ranked/Gained"), gained);
		EXPECT_EQ(TextOf("EndScreen/Rank/Ranked/Category"), "Bronze");
	}
}

TEST_F(ResultsTest, ShowsWhetherASafeWasWon)
{
	Show();
	const auto shown = [&] {
		std::string blocks;
		for (const char* block : {"Won", "NoFreeSlot", "NoReward", "Unknown", "Tutorial"})
		{
			blocks += At(std::string("EndScreen/Safe/") + block).IsActiveSelf() ? block : "";
		}
		return blocks;
	};
	const auto reward = [](bool inIsWon, int inSafe, int inRankPoints = 0) {
		GameReward::Instance()->ReceiveRewardFromServer(inIsWon, inSafe, inRankPoints,
		                                                GameReward::AchievementType::None);
	};
	reward(true, 2);
	EXPECT_EQ(shown(), "Won");
	EXPECT_EQ(TextOf("EndScreen/Safe/Won/Text"), "YOU WON A BANK SAFE!");
	reward(true, GameReward::NO_SAFE);
	EXPECT_EQ(shown(), "NoFreeSlot");
	reward(true, GameReward::NO_SAFE, GameReward::UNKNOWN_RANK_POINTS);
	EXPECT_EQ(shown(), "Unknown") << "the backend may still grant a safe";
	reward(false, GameReward::NO_SAFE);
	EXPECT_EQ(shown(), "NoReward");
	EXPECT_EQ(FinalResultHUD::ConvertToTimeString(3785.4f), "03:05");
}

TEST_F(ResultsTest, PlayersAppearOnThePodiumFullyDressed)
{
	MostValuablePlayerEventListenner::PrepareMostValuablePlayers(
	    MostValuablePlayerToken(MostValuablePlayerLoader::GetFakeData()));
	Show();
	engine::UiManager::Show("MostValuablePlayer");
	const SceneObject& first = *Results->Find("Podium/Places/First");
	const float height = first.Position().Y;
	const auto countParts = [&] { return first.GetComponentsInChildren<engine::Renderer>().size(); };
	std::size_t seen = 0;
	for (int i = 0; i < 60; ++i)
	{
		RunFrame();
		seen = seen == 0 && std::abs(first.Position().Y - height) < 0.1f ? countParts() : seen;
	}
	EXPECT_GT(seen, 0u);
	EXPECT_EQ(seen, countParts());
}

TEST_F(ResultsTest, BestPlayerTakesTheirChosenPoseOnThePodium)
{
	auto players = MostValuablePlayerLoader::GetFakeData();
	players[0].m_BuildSkinIDs[0] = 3;
	players[1].m_BuildSkinIDs[0] = 3;
	MostValuablePlayerEventListenner::PrepareMostValuablePlayers(MostValuablePlayerToken(players));
	Show();
	engine::UiManager::Show("MostValuablePlayer");
	RunSeconds(5.0);
	const auto poseOf = [&](const std::string& inPlace) {
		const auto* body = Results->Find("Podium/Places/" + inPlace)->GetComponentInChildren<engine::Animator>();
		return body != nullptr ? body->GetInteger("Menu_idle") : -1;
	};
	EXPECT_EQ(poseOf("First"), 13);
	// Only the winner takes the pose they chose.
	EXPECT_THAT(poseOf("Second"), testing::AllOf(testing::Ge(2), testing::Le(5)));
}
