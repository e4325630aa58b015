#include "game/core/text/TextBase.h"
#include "game/stats/results/MostValuablePlayerLoader.h"

#include "tests/game/stats/StatsMatch.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

using Award = MostValuablePlayerLoader::AchievementType;

TEST_F(StatsMatch, BestPlayersOfASideComeFirstAndTheGreatestAwardLast)
{
	Play("killer", Team::Team1);
	Play("jammer", Team::Team1);
	Play("idler", Team::Team1);
	Play("robber", Team::Team2);
	Book().StartNewRound();
	Kill("killer", "robber");
	Kill("killer", "robber");
	Kill("robber", "idler");
	Book().AddDamageDone("robber", 500.0f);
	Book().UpdateStatisticsSafeInteraction({"jammer"});
	Book().UpdateStatisticsSafesIndividual(Side::SideBlue, {"jammer", "robber"});

	const auto police = MostValuablePlayerLoader::CompileBestPlayerDataList(Side::SideBlue);
	ASSERT_EQ(police.size(), 3u);
	// Two kills and a saved safe score the same, so the player with more awards comes first.
	EXPECT_EQ(police[0].m_ID, "killer");
	EXPECT_THAT(police[0].m_AchievementList,
	            ElementsAre(Award::FirstBlood, Award::LeastDeaths, Award::BestSuccessiveKills,
	                        Award::MostEffectiveKiller, Award::MostKills, Award::TopScore, Award::BestPlayer));
	EXPECT_EQ(police[1].m_ID, "jammer");
	EXPECT_THAT(police[1].m_AchievementList, ElementsAre(Award::MostDrillsJammed, Award::LeastDeaths, Award::TopScore));
	EXPECT_EQ(police[2].m_Score, -1);
	EXPECT_THAT(police[2].m_AchievementList, IsEmpty());

	const auto all = MostValuablePlayerLoader::CompileBestPlayerDataList(Side::NoSide);
	EXPECT_EQ(all.size(), 4u);
	EXPECT_EQ(all[3].m_Score, -1);
	EXPECT_THAT(all[2].m_AchievementList, ElementsAre(Award::MostDamageDone));
}

// The player lost the connection in the last seconds, and is still loading.
TEST_F(StatsMatch, RejoiningPlayersKeepTheirAwards)
{
	Play("returner", Team::Team1);
	Play("stayer", Team::Team1);
	Play("robber", Team::Team2);
	Book().StartNewRound();
	for (int i = 0; i < 3; ++i)
	{
		Kill("returner", "robber");
	}
	Kill("stayer", "robber");
	Leave("returner");
	Join("returner", Team::Team1);
	const auto police = MostValuablePlayerLoader::CompileBestPlayerDataList(Side::SideBlue);
	ASSERT_EQ(police.size(), 2u);
	EXPECT_EQ(police[0].m_ID, "returner");
	EXPECT_EQ(police[0].m_Score, 3);
	EXPECT_THAT(police[0].m_AchievementList, testing::IsSupersetOf({Award::MostKills, Award::BestPlayer}));
	EXPECT_THAT(police[1].m_AchievementList, ElementsAre(Award::LeastDeaths));
}

TEST(AwardTest, EveryAwardHasAText)
{
	engine::ForEachEnumerator<Award>([](Award inAward, std::string_view inName) {
		EXPECT_TRUE(TextLocalization::TextBase::KeyExists(MostValuablePlayerToken::AchievmentName(inAward))) << inName;
	});
	EXPECT_STREQ(MostValuablePlayerToken::AchievmentName(static_cast<Award>(15)), "MostValuablePlayer_None");
}

TEST(AwardTest, PlayersOnThePodiumHaveDifferentAwards)
{
	std::vector<MostValuablePlayerLoader::BestPlayerData> players(4);
	players[0].m_AchievementList = {Award::MostKills};
	players[1].m_AchievementList = {Award::FirstBlood, Award::MostKills};
	players[2].m_AchievementList = {Award::LeastDeaths, Award::TopScore};
	MostValuablePlayerLoader::AssignFakeAchievements(players);
	// The player with more awards keeps the shared one.
	EXPECT_THAT(players[0].m_AchievementList, ElementsAre(Award::BestPlayer));
	EXPECT_THAT(players[1].m_AchievementList, ElementsAre(Award::FirstBlood, Award::MostKills));
	EXPECT_THAT(players[2].m_AchievementList, ElementsAre(Award::LeastDeaths, Award::TopScore));
	EXPECT_THAT(players[3].m_AchievementList, ElementsAre(Award::MostDamageDone));
}
