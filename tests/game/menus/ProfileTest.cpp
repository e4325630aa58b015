#include "engine/render/Screen.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/UiRect.h"
#include "game/backend/account/WritableAccount.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/player/ProfileStatistics.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/text/LocalizationMessage.h"
#include "game/core/text/TextBase.h"
#include "game/defs/match/ColorDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/menus/dialogs/EndSeasonManager.h"
#include "game/menus/profile/PlayerProfileOverview.h"
#include "game/menus/profile/PlayerProfileStatsGrid.h"
#include "game/menus/profile/PortraitGridManager.h"
#include "game/menus/profile/UiRankEmblemController.h"
#include "tests/support/MenuScreens.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using engine::SceneObject;
using testing::Contains;
using testing::HasSubstr;
using testing::Not;
using UpgradeState = RankStanding::RankUpgradeState;

namespace
{

Json FullDocument()
{
	Json document;
	for (const char* field : {"Victories",
	                          "Defeats",
	                          "BestWinStreak",
	                          "Kills",
	                          "Deaths",
	                          "CopsWin",
	                          "HeisterWin",
	                          "Headshots",
	                          "Assistances",
	                          "BestKillStreak",
	                          "MatchesPlayedRanked",
	                          "MatchesPlayedCasual",
	                          "SecondsPlayed",
	                          "MatchesUnfinishedRanked",
	                          "EarnedSafes",
	                          "MatchesUnfinishedCasual",
	                          "DrilledSafes",
	                          "JammedSafes",
	                          "BulletsHit",
	                          "BulletsMissed",
	                          "FastestWonRound",
	                          "FastestDrill",
	                          "FastestKill",
	                          "GrenadesThrown"})
	{
		document.Set(field, 0);
	}
	for (const char* field : {"FavoriteWeaponHeister", "FavoriteWeaponEnforcer", "FavoriteArmor",
	                          "FavoriteAbilityHeister", "FavoriteAbilityEnforcer", "FavoriteCharacter"})
	{
		document.Set(field, Json::Object{});
	}
	return document;
}

std::optional<Json> FindIn(const std::string& inText)
{
	OrderedMap<UserDataRecord> data;
	data.Set(ProfileStatistics::PlayfabStatKey, {inText});
	return ProfileStatistics::FindDocument(data);
}

} // namespace

// --- The numbers ---

TEST(ProfileStatisticsTest, IncompleteDocumentIsIgnored)
{
	LogLines log;
	EXPECT_FALSE(FindIn(""));
	EXPECT_FALSE(FindIn("[1]"));
	EXPECT_TRUE(log.Complaints().empty());
	EXPECT_TRUE(FindIn(FullDocument().Write()));
	EXPECT_FALSE(FindIn(R"({"Victories": 1})"));
	EXPECT_TRUE(log.Has("Missing field in Stats dictionary!"));
}

TEST(ProfileStatisticsTest, RatiosAreCalculatedFromTheCounts)
{
	Json document = FullDocument();
	document.Set("Kills", 10);
	ProfileStatistics stats;
	stats.SetUpStats(document);
	EXPECT_EQ(stats.m_Accuracy, 0.0f);
	EXPECT_EQ(stats.m_Effectiveness, 0.0f); // no deaths yet
	EXPECT_STREQ(PlayerProfileStatsGrid::ComputeWinRating(stats.m_CopWins, stats.m_HeisterWins).SideKey, "");
	document.Set("Deaths", 4);
	document.Set("BulletsHit", 30);
	document.Set("BulletsMissed", 90);
	stats.SetUpStats(document);
	EXPECT_FLOAT_EQ(stats.m_Accuracy, 25.0f);
	EXPECT_FLOAT_EQ(stats.m_Effectiveness, 2.5f);
}

TEST(PlayerProfileStatTest, DurationsAreFormattedInTheLargestUnits)
{
	struct Case
	{
		float Seconds;
		const char* Text;
	};
	for (const Case& row : {Case{0.0f, "0 s"}, Case{60.0f, "60 s"}, Case{90.0f, "1 min  30 s"}, Case{5400.0f, "1.5 h"},
	                        Case{86400.0f, "24 h"}, Case{90000.0f, "1 d  1 h"}, Case{172800.0f, "2 d  0 h"}})
	{
		EXPECT_EQ(PlayerProfileStat::FormatTime(row.Seconds), row.Text);
	}
	TextLocalization::TextBase::SetCurrentLanguage("Russian");
	EXPECT_EQ(PlayerProfileStat::FormatTime(5400.0f), "1,5 ч");
	TextLocalization::TextBase::SetCurrentLanguage("English");
}

// --- Ranks ---

TEST(RankStandingTest, StarsAndPromotionFollowThePoints)
{
	WritableAccount::Title.RankStars = {{0, 0, 2}, {3, 0, 1}, {7, 1, 3}, {12, 1, 2}, {17, 1, 1}, {22, 4, 0}};
	struct Case
	{
		int Points;
		int Rank;
		int Total;
		int Stars;
		UpgradeState Expected;
	};
	for (const Case& row : {Case{0, 0, 3, 0, UpgradeState::Normal}, Case{3, 1, 4, 0, UpgradeState::Normal},
	                        Case{10, 2, 5, 3, UpgradeState::Normal}, Case{12, 2, 5, 5, UpgradeState::Promotion},
	                        Case{12, 3, 5, 0, UpgradeState::Normal}, Case{17, 4, 5, 0, UpgradeState::Demotion},
	                        Case{16, 4, 5, 0, UpgradeState::Demotion}, Case{30, 5, 0, 0, UpgradeState::Normal}})
	{
		const RankStanding standing = RankStanding::Of(row.Points, row.Rank);
		EXPECT_EQ(standing.TotalStars, row.Total) << row.Points << " in " << row.Rank;
		EXPECT_EQ(standing.Stars, row.Stars) << row.Points << " in " << row.Rank;
		EXPECT_EQ(standing.State, row.Expected) << row.Points << " in " << row.Rank;
	}
	WritableAccount::Title.RankStars.clear();
	EXPECT_EQ(RankStanding::Of(16, 4).Category, 0);
}

// --- The screens ---

class ProfileScreenTest : public testing::Test
{
protected:
	void SetUp() override { ASSERT_TRUE(m_Menu.Open()); }

	static SceneObject* Page(const std::string& inName)
	{
		return MenuScreens::Find("PlayerProfile/Area/Ground/" + inName);
	}
	static std::string TextOn(const std::string& inPath)
	{
		return MenuScreens::TextAt("PlayerProfile/Area/Ground/" + inPath);
	}
	void Open(const std::string& inTab)
	{
		m_Menu.Click("Screen/MainMenu/OpenPlayerProfile");
		m_Menu.Click("PlayerProfile/Tabs/" + inTab);
	}

	MenuScreens m_Menu;
};

TEST_F(ProfileScreenTest, MainMenuShowsTheRankWithItsStars)
{
	const std::string emblem = "Screen/MainMenu/OpenPlayerProfile/Emblem/Stars/";
	std::string stars;
	for (int i = 0; i < 7; ++i)
	{
		const SceneObject& star = *MenuScreens::Find(emblem + "Star" + std::to_string(i));
		const bool isFull = star.GetComponent<engine::Image>()->Color().R > 0.5f;
		stars += !star.IsActive() ? '-' : isFull ? '*' : 'o';
	}
	EXPECT_EQ(stars, "*-*-o-o"); // two of four
	EXPECT_EQ(MenuScreens::TextAt("Screen/MainMenu/OpenPlayerProfile/Rank"), "Silver III");
}

TEST_F(ProfileScreenTest, OverviewShowsStatisticsAndFavourites)
{
	m_Menu.Click("Screen/MainMenu/OpenPlayerProfile");
	EXPECT_TRUE(Page("Overview")->IsActive());
	EXPECT_TRUE(Page("Player")->IsActive());
	EXPECT_EQ(TextOn("Overview/Numbers/Victories/Number"), "14");
	EXPECT_EQ(TextOn("Overview/Numbers/Matches/Number"), "23");
	EXPECT_EQ(TextOn("Overview/Numbers/Time/Number"), "3.7 h"); // 3.65
	EXPECT_EQ(TextOn("Overview/Season/Side/Share"), "61%");
	const ProfileStatistics& stats = ProfileStatistics::Current();
	EXPECT_EQ(stats.m_FavoriteHeisterEquip->PlayerCharacter, PlayerDefs::PlayerCharacter::Penrose);
	EXPECT_EQ(stats.m_FavoriteHeisterEquip->PrimaryID, WeaponDefs::WeaponID::Kestrel77);
	EXPECT_EQ(stats.m_FavoriteHeisterEquip->ArmorID, ArmorDefs::ArmorID::FlakJacket);
	EXPECT_EQ(stats.m_FavoriteCopEquip->PlayerCharacter, PlayerDefs::PlayerCharacter::OwenTrask);
	EXPECT_EQ(stats.m_FavoriteCopEquip->ArmorID, ArmorDefs::ArmorID::CombinedTacticalVestCop);
	EXPECT_EQ(stats.m_FavoriteWeapon,
	          WeaponDefs::GetName(WeaponDefs::WeaponID::M16)); // 12 times on both sides together
	EXPECT_EQ(TextOn("Overview/Favorites/Cop/Armor/Level"), "1");

	auto& overview = *Page("Overview")->GetComponent<PlayerProfileOverview>();
	const auto& marker = *Page("Overview/Season/Side/Bar/Marker")->GetComponent<engine::Slider>();
	overview.SetMostSuccesfulSide(95.0f, 5.0f);
	EXPECT_EQ(TextOn("Overview/Season/Side/Share"), "95%");
	EXPECT_FLOAT_EQ(marker.Value(), 0.1f);
	overview.SetMostSuccesfulSide(0.0f, 0.0f);
	EXPECT_EQ(TextOn("Overview/Season/Side/Share"), "0%");
	EXPECT_FLOAT_EQ(marker.Value(), 0.5f);

	m_Menu.Click("PlayerProfile/Heading/Back");
	EXPECT_TRUE(MenuScreens::Find("Screen/MainMenu")->IsActive());
	EXPECT_FALSE(ProfileStatistics::Current().m_AreLoaded);
}

TEST_F(ProfileScreenTest, OverviewLeavesHalfOfAResizedWindowToTheCharacters)
{
	Open("Overview");
	engine::Screen::SetResolution(2560, 1080);
	RunFrame();
	const auto width = [](const char* inPath) { return engine::UiRect::Get(*MenuScreens::Find(inPath)).Size().X; };
	EXPECT_NEAR(width("PlayerProfile/Area/Ground"), width("PlayerProfile/Area") * 0.5f, 0.1f);
}

TEST_F(ProfileScreenTest, EveryLocalizedTextHasAKey)
{
	m_Menu.Click("Screen/MainMenu/OpenPlayerProfile");
	Page("Overview")->GetComponent<PlayerProfileOverview>()->SetMostSuccesfulSide(0.0f, 0.0f); // a new player
	TextLocalization::SendOnLocalize(); // to all screens, also those that were never open
	EXPECT_THAT(m_Menu.Log().Complaints(), Not(Contains(HasSubstr("empty key"))));
}

TEST_F(ProfileScreenTest, AllStatisticsAreListed)
{
	Open("Stats");
	const std::vector<SceneObject*> rows = Page("Stats/List/Content")->Children();
	ASSERT_EQ(rows.size(), 27u);
	EXPECT_EQ(rows[0]->Find("Amount")->GetComponent<engine::Label>()->Text(), "61 %");
	EXPECT_TRUE(rows[0]->Find("Side")->IsActive());
	EXPECT_EQ(rows[8]->Find("Amount")->GetComponent<engine::Label>()->Text(), "x 5");
	EXPECT_FALSE(rows[8]->Find("Side")->IsActive());
	EXPECT_FALSE(rows[23]->Find("Amount")->GetComponent<engine::Label>()->Text().empty());
}

TEST_F(ProfileScreenTest, SelectedPortraitIsShownImmediatelyAndSaved)
{
	Open("Portraits");
	const std::vector<SceneObject*> portraits = Page("Portraits/Grid/Content")->Children();
	ASSERT_EQ(portraits.size(), 8u);
	EXPECT_TRUE(portraits[0]->Find("Used")->IsActive()); // the default portrait

	m_Menu.Click("Ground/Portraits/Grid/Content/Portrait6");
	EXPECT_EQ(PfPlayerData::PlayerIconIndex, 17);
	m_Menu.Click("Ground/Portraits/Grid/Chosen/Menu/Use");
	EXPECT_EQ(PfPlayerData::PlayerIconIndex, 6);
	EXPECT_TRUE(portraits[5]->Find("Used")->IsActive());
	EXPECT_FALSE(portraits[0]->Find("Used")->IsActive());
	EXPECT_FALSE(Page("Portraits/Grid/Chosen/Menu")->IsActive());

	// Reads the data back from the backend.
	WritableAccount::Player.PlayerIconIndex = 0;
	PfPlayerData::GetUserAccountInfo();
	m_Menu.Play();
	EXPECT_EQ(PfPlayerData::PlayerIconIndex, 6);
}

TEST_F(ProfileScreenTest, ClaimedAchievementIsResetWhenTheTabOpensAgain)
{
	Open("Achievements");
	const auto describe = [](const SceneObject& inRow) {
		std::string look = inRow.Find("Reward/Amount")->GetComponent<engine::Label>()->Text();
		look += inRow.Find("Claim")->IsActive() ? " claim" : "";
		look += inRow.Find("Claimed")->IsActive() ? " claimed" : "";
		return look + (inRow.Find("Progress")->IsActive()
		                   ? " " + inRow.Find("Progress")->GetComponent<engine::Label>()->Text()
		                   : "");
	};
	const auto describeAll = [&] {
		std::vector<std::string> looks;
		for (const SceneObject* row : Page("Achievements/List/Content")->Children())
		{
			looks.push_back(describe(*row));
		}
		return looks;
	};
	const std::vector<std::string> before = {"x5 claimed", "x1 claim", "1200 50%", "x5 claim", "x5 25%"};
	EXPECT_EQ(describeAll(), before);
	SceneObject& row = *Page("Achievements/List/Content")->Children()[3];
	row.SetName("Wanted");
	m_Menu.Click("Ground/Achievements/List/Content/Wanted/Claim");
	EXPECT_EQ(describe(row), "x5 claimed");
	EXPECT_TRUE(m_Menu.Log().Has("Achievement claimed: Glass"));

	m_Menu.Click("PlayerProfile/Tabs/Stats");
	m_Menu.Click("PlayerProfile/Tabs/Achievements");
	EXPECT_EQ(describeAll(), before);
}

TEST_F(ProfileScreenTest, EliteRankShowsPositionInsteadOfDivision)
{
	const std::string path = "Screen/EndSeason/EnSeason_Rank/Emblem";
	auto& emblem = *MenuScreens::Find(path)->GetComponent<UiRankEmblemController>();
	emblem.UpdateElitePosition(17);
	emblem.SetEndRank(RankStanding::ELITE, 0);
	EXPECT_FALSE(MenuScreens::Find(path + "/Division")->IsActiveSelf());
	EXPECT_TRUE(MenuScreens::Find(path + "/Elite")->IsActiveSelf());
	EXPECT_EQ(MenuScreens::TextAt(path + "/Elite/Position"), "17");
	emblem.SetEndRank(1, 3);
	EXPECT_EQ(MenuScreens::TextAt(path + "/Division"), "III");
	EXPECT_FALSE(MenuScreens::Find(path + "/Elite")->IsActiveSelf());
}

TEST_F(ProfileScreenTest, RankEmblemShowsNoLockWhileItsPicturesLoad)
{
	const std::string path = "Screen/EndSeason/EnSeason_Rank/Emblem";
	const auto& sign = *MenuScreens::Find(path + "/Shield/Sign")->GetComponent<engine::Image>();
	ASSERT_NE(sign.Sprite(), nullptr);
	MenuScreens::Find(path)->GetComponent<UiRankEmblemController>()->SetEndRank(2, 1);
	EXPECT_EQ(sign.Sprite(), nullptr);
}

TEST_F(ProfileScreenTest, SeasonEndHidesThePositionOfPlayersWithoutOne)
{
	WritableAccount::Title.SeasonReward->SeasonReward = static_cast<int>(PfGameData::RankPoints.size()) - 1;
	const SceneObject& elite = *MenuScreens::Find("Screen/EndSeason/EnSeason_Rank/Emblem/Elite");
	for (const int place : {0, 17})
	{
		WritableAccount::Player.OldElitePos = place;
		engine::FindComponent<EndSeasonManager>()->SetEndScreen();
		EXPECT_EQ(elite.IsActiveSelf(), place != 0);
	}
}
