#include "apps/scripted/SampleAccount.h"
#include "engine/core/Scene.h"
#include "engine/frame/Frame.h"
#include "engine/render/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Label.h"
#include "engine/ui/NamedButton.h"
#include "engine/ui/UiManager.h"
#include "game/ExecutionOrder.h"
#include "game/backend/account/WritableAccount.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/text/LocalizationMessage.h"
#include "game/core/text/TextBase.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/lobby/PrelobbyManagerRest.h"
#include "game/menus/shell/MainMenuManager.h"
#include "game/menus/social/FriendsManager.h"
#include "game/menus/social/UiFriendItem.h"
#include "game/menus/social/UiFriendsList.h"
#include "game/menus/social/UiLeaderboard.h"
#include "game/menus/social/UiNews.h"
#include "game/settings/options/SettingsManager.h"

#include "tests/game/menus/SocialScreensTest.h"
#include "tests/support/FakeBackend.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

using engine::SceneObject;
using engine::UiManager;

namespace
{

engine::UiNotice* FindInvitation()
{
	for (engine::UiNotice* notice : engine::FindComponents<engine::UiNotice>())
	{
		if (notice->Holder().Name() == "MainMenu_InvitationNotification" && !notice->IsHiding())
		{
			return notice;
		}
	}
	return nullptr;
}

void AnswerInvitation(const char* inButton)
{
	ASSERT_NE(FindInvitation(), nullptr);
	FindInvitation()->Holder().Find(std::string("Buttons/") + inButton)->GetComponent<engine::Button>()->Click();
}

} // namespace

// --- Friends ---

TEST_F(SocialScreensTest, FriendRequestIsSentByName)
{
	m_Backend->On("ExecuteCloudScript:AddFriendRequest", R"({"Result": 1})");
	Menu().OnGameEvent("ShowFriends");
	Play(0.5);
	auto* field = Find("Friends/Search/Name Field")->GetComponent<engine::InputField>();
	struct Case
	{
		const char* Name;
		const char* Answer;
		int Requests;
	};
	for (const Case& c : {Case{"Anna", "That is your own name.", 0},
	                      Case{"ab", "No request could be sent to this name. Check the spelling.", 0},
	                      Case{"Яй", "No request could be sent to this name. Check the spelling.", 0},
	                      Case{"abc", "You have already sent this player a request.", 1}})
	{
		field->SetText(c.Name);
		UiManager::OnButtonPressed("SearchFriend");
		Play(0.1);
		EXPECT_EQ(TextOf("Friends/Search/Result"), c.Answer) << c.Name;
		EXPECT_EQ(m_Backend->CountOf("ExecuteCloudScript:AddFriendRequest"), c.Requests) << c.Name;
	}
	EXPECT_EQ(field->Text(), "") << "ready for the next name";
	UiManager::OnButtonPressed("SearchFriend");
	EXPECT_EQ(TextOf("Friends/Search/Result"), "You have already sent this player a request.")
	    << "after a double click";

	m_Backend->On("ExecuteCloudScript:AddFriendRequest", R"({"Result": 3})");
	SelectTab("Friends/Tabs/Search");
	field->SetText("abcd");
	field->OnSubmitted(field->Text()); // with the enter key
	Play(0.1);
	EXPECT_TRUE(field->IsEditing()) << "the field must stay focused";
	EXPECT_EQ(TextOf("Friends/Search/Result"), "Your list or that player's has no more room.");
}

TEST_F(SocialScreensTest, FriendListCreatesOnlyVisibleRows)
{
	std::vector<std::string> names;
	for (int i = 0; i < 100; ++i)
	{
		names.push_back("Friend " + std::to_string(100 + i));
	}
	AnswerFriends(names);
	Menu().OnGameEvent("ShowFriends");
	Play(0.5);
	auto& list = *Find("Friends/Friends/List")->GetComponent<UiFriendsList>();
	const std::vector<SceneObject*> rows = Find("Friends/Friends/List/Content")->Children();
	EXPECT_EQ(list.Count(), 100);
	EXPECT_GT(rows.size(), 5u);
	EXPECT_LT(rows.size(), 12u);

	// The row is reused for the next friend, who can be removed as well.
	for (const char* name : {"Friend 100", "Friend 101"})
	{
		auto* row = rows[0]->GetComponent<UiFriendItem>();
		ASSERT_EQ(row->NameString(), name);
		m_Backend->SetHeld(true);
		row->OnClickedUnlink();
		Play(0.1);
	}
	EXPECT_EQ(list.Count(), 98);
	EXPECT_EQ(m_Backend->CountOf("ExecuteCloudScript:RemoveFriend"), 2);
}

TEST_F(SocialScreensTest, FriendRowsFollowTheLanguage)
{
	AnswerFriends({"Ada"});
	Menu().OnGameEvent("ShowFriends");
	Play(0.5);
	const auto& rank =
	    *Find("Friends/Friends/List/Content")->Children().at(0)->Find("Rank")->GetComponent<engine::Label>();
	const std::string english = rank.Text();
	TextLocalization::TextBase::SetCurrentLanguage("Russian");
	TextLocalization::SendOnLocalize();
	Play(0.1);
	EXPECT_NE(rank.Text(), english);
	TextLocalization::TextBase::SetCurrentLanguage("English");
}

TEST_F(SocialScreensTest, ExpandedFriendRowMovesTheOthers)
{
	AnswerFriends({"Ada", "Bob", "Cleo"});
	Menu().OnGameEvent("ShowFriends");
	Play(0.5);
	const std::vector<SceneObject*> rows = Find("Friends/Friends/List/Content")->Children();
	ASSERT_GE(rows.size(), 3u);
	const auto distance = [&rows] { return rows[1]->Position().Y - rows[2]->Position().Y; };
	const float closed = distance();
	const auto press = [&rows] {
		rows[1]->Find("More")->GetComponent<engine::Button>()->Click();
		Play(0.1);
	};
	press();
	EXPECT_TRUE(rows[1]->Find("Details")->IsActive());
	EXPECT_FALSE(rows[0]->Find("Details")->IsActive());
	EXPECT_GT(distance(), closed * 1.5f);
	press();
	EXPECT_FALSE(rows[1]->Find("Details")->IsActive());
	EXPECT_NEAR(distance(), closed, 0.01f);
}

TEST_F(SocialScreensTest, FriendRequestIsAnsweredOnce)
{
	WritableAccount::Player.FriendRequestList = {{"Pim", "P1"}, {"Quill", "Q1"}};
	Menu().OnGameEvent("ShowFriends");
	EXPECT_TRUE(IsSeen("Friends/Tabs/Requests/Asked")) << "a badge shows the pending request";
	SelectTab("Friends/Tabs/Requests");
	Play(0.1);
	const std::vector<SceneObject*> rows = Find("Friends/Requests/List/Content")->Children();
	ASSERT_EQ(rows.size(), 2u);
	rows[0]->Find("Accept")->GetComponent<engine::Button>()->Click();
	Play(0.1);
	EXPECT_EQ(PfPlayerData::FriendRequestList.size(), 1u);
	rows[0]->Find("Decline")->GetComponent<engine::Button>()->Click();
	Play(0.1);
	EXPECT_EQ(m_Backend->CountOf("ExecuteCloudScript:AcceptFriendRequest"), 1);
	EXPECT_EQ(m_Backend->CountOf("ExecuteCloudScript:CancelFriendRequest"), 1);
	EXPECT_TRUE(IsSeen("Friends/Requests/Nobody"));
	EXPECT_FALSE(IsSeen("Friends/Tabs/Requests/Asked"));
}

TEST_F(SocialScreensTest, FullFriendListIsReported)
{
	m_Backend->On("ExecuteCloudScript:AcceptFriendRequest",
	              [](const Json&) { return Json::Parse(R"({"Result": 3})"); });
	PfPlayerData::AcceptFriendRequest({"Pim", "P1"});
	Play(0.5);
	EXPECT_EQ(engine::FindObject("Error Notification")->Find("Panel/Message")->GetComponent<engine::Label>()->Text(),
	          "Your list or that player's has no more room.");
}

TEST_F(SocialScreensTest, NewFriendCanBeInvitedToAParty)
{
	AnswerFriends({"Benno"});
	Menu().OnGameEvent("OpenCasualPrelobby");
	Play(1.0);
	const std::vector<UiFriendItem*> rows = engine::FindComponents<UiFriendItem>();
	ASSERT_EQ(rows.size(), 1u);
	EXPECT_EQ(rows[0]->NameString(), "Benno");
}

TEST_F(SocialScreensTest, InvitingAFriendCreatesAParty)
{
	Menu().OnGameEvent("ShowFriends");
	Play(0.5);
	PrelobbyManagerRest& party = *PrelobbyManagerRest::Instance();
	party.SendPlayInvitation("Leo");
	EXPECT_TRUE(Menu().IsScreenOpen("PreLobbyCasual"));
	EXPECT_EQ(party.GetState(), PrelobbyManagerRest::State::WaitName) << "friends need the party's ID to join";
	party.SendPlayInvitation("Leo"); // a double click
	EXPECT_EQ(party.InvitedFriends(), std::vector<std::string>{"Leo"});
}

// The screens with a real backend, which knows all these players.
TEST(SocialScreensWithBackendTest, FriendListFollowsTheBackend)
{
	SetUpExecutionOrder();
	Settings::SettingsManager::Init();
	engine::Screen::SetResolution(1920, 1080);
	ASSERT_TRUE(SampleAccount::Load());
	engine::Scenes::Load("NewMainMenu");
	RunFrames(0.5, 1000.0);
	MainMenuManager::Instance()->OnGameEvent("ShowFriends");
	RunFrames(0.5, 1000.0);
	engine::SceneObject& screen = *engine::FindObject("Screen")->Find("Friends");
	const auto names = [&screen] {
		std::string text;
		for (const FriendItemInfo& one : screen.Find("Friends/List")->GetComponent<UiFriendsList>()->Items())
		{
			text += one.PlayerName + (one.IsOnline ? "! " : " ");
		}
		return text;
	};
	EXPECT_EQ(names(), "Leo! Mirela! Old Tobias! Fedora Kasimir_The_Quiet_One Zoe ");

	// No friend has sent a heartbeat for three minutes.
	constexpr std::int64_t THREE_MINUTES = 180'000;
	WritableAccount::Title.ServerTime->ClientTime -= THREE_MINUTES;
	RunFrames(10.0, 1000.0);
	EXPECT_EQ(names(), "Fedora Kasimir_The_Quiet_One Leo Mirela Old Tobias Zoe ");
	WritableAccount::Title.ServerTime->ClientTime += THREE_MINUTES;
	RunFrames(10.0, 1000.0);

	ASSERT_EQ(PfPlayerData::FriendRequestList.size(), 2u);
	PfPlayerData::AcceptFriendRequest(PfPlayerData::FriendRequestList[0]);
	PfPlayerData::RemoveFriendFromList(PfPlayerData::FriendsList[0]);
	RunFrames(0.5, 1000.0);
	EXPECT_EQ(names(), "Mirela! Old Tobias! Fedora Kasimir_The_Quiet_One Pim Zoe ");

	screen.Find("Search/Name Field")->GetComponent<engine::InputField>()->SetText("ivo");
	UiManager::OnButtonPressed("SearchFriend");
	RunFrames(0.2, 1000.0);
	EXPECT_EQ(screen.Find("Search/Result")->GetComponent<engine::Label>()->Text(),
	          "Your friend request is on its way.");
	engine::Scenes::Clear();
	BackendService::SetCurrent(nullptr);
}

// --- Invitations ---

TEST_F(SocialScreensTest, InvitationWaitsForTheMainMenuAndIsNotReplacedByALaterOne)
{
	std::string joined;
	m_Backend->On("ExecuteCloudScript:JoinPrelobby", [&joined](const Json& inRequest) {
		joined = inRequest.Find("FunctionParameter")->Find("PrelobbyId")->ToText();
		return Json::Parse(R"({"Result": 0})");
	});
	WritableAccount::Player.FriendsList = MakeFriends(2);
	Menu().StarScreen("OpenSafeSlot");
	FriendsManager::AskForIntitation({.GameId = "0111111", .Time = 1, .UserName = "Friend 0"});
	Play(0.5);
	EXPECT_EQ(FindInvitation(), nullptr) << "no invitations on this screen";
	Menu().StarScreen("MainMenu");
	Play(0.5);
	ASSERT_NE(FindInvitation(), nullptr);

	// A second invitation arrives while the first is open.
	FriendsManager::AskForIntitation({.GameId = "0222222", .Time = 2, .UserName = "Friend 1"});
	Play(0.5);
	AnswerInvitation("Accept - Button");
	Play(0.1);
	EXPECT_EQ(joined, "0111111");
}

TEST_F(SocialScreensTest, IgnoringAFriendSuppressesInvitationsForTenMinutes)
{
	WritableAccount::Player.FriendsList = MakeFriends(1);
	AnswerFriends({"Friend 0"});
	int time = 0;
	const auto isShown = [&time] {
		FriendsManager::AskForIntitation({.GameId = "0111111", .Time = ++time, .UserName = "Friend 0"});
		Play(0.5);
		return FindInvitation() != nullptr;
	};
	ASSERT_TRUE(isShown());
	AnswerInvitation("Ignore - Button");
	Play(1.0);
	engine::Frame::Run(590.0);
	EXPECT_FALSE(isShown());
	engine::Frame::Run(12.0);
	EXPECT_TRUE(isShown());
}

TEST_F(SocialScreensTest, FriendMissingFromTheLocalListCanInvite)
{
	WritableAccount::Player.FriendsList.clear();
	AnswerFriends({"Newcomer"});
	FriendsManager::AskForIntitation({.GameId = "0111111", .Time = 1, .UserName = "Newcomer"});
	Play(1.0);
	EXPECT_NE(FindInvitation(), nullptr) << "the friend has accepted, but the local list is older";

	AnswerInvitation("Denny - Button");
	Play(1.0);
	FriendsManager::AskForIntitation({.GameId = "0111111", .Time = 2, .UserName = "Stranger"});
	Play(12.0);
	EXPECT_EQ(FindInvitation(), nullptr);
}

// --- Leaderboard ---

TEST_F(SocialScreensTest, LeaderboardToleratesMissingPositions)
{
	m_Backend->On("GetLeaderboard", [](const Json& inRequest) {
		const bool isCurrent = inRequest.Find("MaxResultsCount")->Number() == 100.0;
		return Json::Parse(isCurrent ? R"({"Leaderboard": [
			{"Position": 7, "PlayFabId": "C", "DisplayName": "Third", "StatValue": 1},
			{"Position": 0, "PlayFabId": "A", "DisplayName": "First", "StatValue": 9},
			{"Position": 3, "PlayFabId": "B", "DisplayName": "Second", "StatValue": 5}]})"
		                             : R"({"Leaderboard": [{"Position": 0, "PlayFabId": "A", "DisplayName": "Old"}]})");
	});
	WritableAccount::Player.UserStatistics.Remove("ElitePoints");
	Menu().OnGameEvent("OpenRankedPrelobby");
	Play(0.3);
	SelectTab("PreLobbyRanked/Tabs/Leaderboard");
	Play(0.3);
	const std::string page = "PreLobbyRanked/Leaderboard/";
	const auto& rows = Find(page + "Ladder/List")->GetComponent<UiLeaderboardList>()->Items();
	ASSERT_EQ(rows.size(), 3u) << "missing positions are tolerated";
	EXPECT_EQ(rows[1].PlayerName, "Second");
	EXPECT_EQ(TextOf(page + "Now/Names/Third"), "Third");
	EXPECT_EQ(TextOf(page + "Before/Names/First"), "<color=#E8A744FF>1</color>. Old");
	EXPECT_EQ(TextOf(page + "Before/Names/Second"), "<color=#4DA0CCFF>2</color>. N/A");
	EXPECT_TRUE(IsSeen(page + "Ladder/Unranked"));
	EXPECT_FALSE(IsSeen(page + "Ladder/Own"));

	WritableAccount::Player.UserStatistics["ElitePoints"].Value = 12;
	const int asked = m_Backend->CountOf("GetLeaderboard");
	Find(page)->GetComponent<UiEliteLeaderboardController>()->LoadLeadeboard();
	EXPECT_EQ(TextOf(page + "Ladder/Own/Points"), "12");
	EXPECT_FALSE(IsSeen(page + "Ladder/Unranked"));
	EXPECT_EQ(m_Backend->CountOf("GetLeaderboard"), asked) << "already cached";
}

TEST_F(SocialScreensTest, LeaderboardReportsALoadingError)
{
	m_Backend->On("GetLeaderboard", [](const Json&) { return std::optional<Json>(); });
	Menu().OnGameEvent("OpenRankedPrelobby");
	SelectTab("PreLobbyRanked/Tabs/Leaderboard");
	EXPECT_TRUE(IsSeen("PreLobbyRanked/Leaderboard/Ladder/Loading"));
	Play(0.3);
	EXPECT_TRUE(IsSeen("PreLobbyRanked/Leaderboard/Ladder/Failed"));
	EXPECT_FALSE(IsSeen("PreLobbyRanked/Leaderboard/Ladder/Loading"));
}

// --- News ---

TEST_F(SocialScreensTest, MalformedNewsAreSkipped)
{
	const auto news = [](const char* inId, const char* inBody) {
		return TitleNewsItem{.NewsId = inId, .Title = "", .Body = inBody, .Timestamp = "2026-01-05T08:00:00.000Z"};
	};
	WritableAccount::Title.TitleNews = {
	    news("4", R"({"Type": "Weapon", "ItemId": "AK74", "Description": "News_Title"})"), news("3", "no JSON"),
	    news("2", R"({"Type": "Update"})"), news("1", R"({"Type": "Character", "ItemId": "Nobody"})")};
	WritableAccount::Title.AlreadyViewedNews.clear();
	Menu().StarScreen("MainMenu");
	auto& screen = *Find("NewsMenu")->GetComponent<UiNewsManager>();
	screen.CheckNewsNotifications();
	EXPECT_TRUE(IsSeen("MainMenu/News/New"));

	Menu().OnGameEvent("ShowNews");
	Play(1.0);
	const std::vector<SceneObject*> buttons = Find("NewsMenu/Buttons/Content")->Children();
	ASSERT_EQ(buttons.size(), 3u);
	EXPECT_FALSE(buttons[0]->Find("New")->IsActive()) << "it has just been opened";
	EXPECT_TRUE(buttons[1]->Find("New")->IsActive());
	EXPECT_EQ(Find("NewsMenu/Page/Scroll/Content")->Children().size(), 1u);

	for (const std::size_t index : {1u, 2u})
	{
		buttons[index]->GetComponent<engine::Button>()->Click();
		Play(0.1);
	}
	Menu().OnGameEvent("OpenMainMenu");
	Play(0.5);
	EXPECT_FALSE(IsSeen("MainMenu/News/New"));
	EXPECT_EQ(PfGameData::AlreadyViewedNews, (std::vector<std::string>{"4", "2", "1"}));
}

TEST_F(SocialScreensTest, CharacterNewsShowTheCharacterAndOthersHideEmptyParts)
{
	WritableAccount::Title.TitleNews = {
	    {.NewsId = "2",
	     .Title = "",
	     .Body = R"({"Type": "Character", "ItemId": "Penrose", "Description": "News_Title", "Intro": "Friends_Title"})",
	     .Timestamp = "2026-01-05T08:00:00.000Z"},
	    {.NewsId = "1",
	     .Title = "",
	     .Body = R"({"Type": "Generic", "Description": "News_Title", "Reward": 5})",
	     .Timestamp = "no date"}};
	Menu().OnGameEvent("ShowNews");
	Play(1.5);
	const auto page = [] { return Find("NewsMenu/Page/Scroll/Content")->Children().front(); };
	const auto text = [&page](const char* inPath) {
		return page()->Find(inPath)->GetComponent<engine::Label>()->Text();
	};
	EXPECT_EQ(page()->GetComponent<engine::CanvasGroup>()->Alpha(), 1.0f);
	for (const char* picture : {"Row/Picture", "Row/Skills/Ability/Icon", "Row/Skills/Passive/Icon"})
	{
		EXPECT_NE(page()->Find(picture)->GetComponent<engine::RawImage>()->Texture(), nullptr) << picture;
	}
	for (const char* line : {"Kind", "Date", "Description", "Row/Skills/Ability/Text", "Row/Skills/Passive/Text"})
	{
		EXPECT_NE(text(line), "") << line;
	}
	EXPECT_EQ(text("Description"), NewMenus::Utils::GetText("News_Title"));

	page()->Find("Row/Skills/Info")->GetComponent<engine::Button>()->Click();
	Play(1.0);
	EXPECT_TRUE(Menu().IsScreenOpen("ItemInfo"));
	Menu().OnBackButtonPressed();
	Play(1.0);
	EXPECT_TRUE(Menu().IsScreenOpen("NewsMenu")) << "returns to the previous screen";

	Find("NewsMenu/Buttons/Content")->Children()[1]->GetComponent<engine::Button>()->Click();
	Play(1.5);
	EXPECT_EQ(text("Date"), "");
	EXPECT_EQ(text("Description"), NewMenus::Utils::GetText("News_Title"));
	EXPECT_FALSE(page()->Find("Intro")->IsActive());
	EXPECT_TRUE(page()->Find("Reward")->IsActive());
}
