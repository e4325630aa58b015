#include "apps/scripted/SampleAccount.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiManager.h"
#include "engine/ui/UiNotice.h"
#include "game/ExecutionOrder.h"
#include "game/backend/account/WritableAccount.h"
#include "game/backend/matchmaking/NMMClientSettings.h"
#include "game/backend/matchmaking/PlayFabLobby.h"
#include "game/backend/party/PartyGroup.h"
#include "game/backend/party/PlayerParty.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/services/ServerTime.h"
#include "game/core/messages/Messenger.h"
#include "game/fx/audio/MusicManager.h"
#include "game/menus/lobby/LobbyGUIUpdater.h"
#include "game/menus/lobby/PrelobbyManagerRest.h"
#include "game/menus/settings/SettingsControls.h"
#include "game/menus/settings/SettingsGeneral.h"
#include "game/menus/shell/MainMenuManager.h"
#include "game/menus/social/UiFriendItem.h"
#include "game/menus/widgets/UiToggle.h"
#include "game/server/lobby/LobbyManager.h"
#include "game/settings/options/SettingsManager.h"

#include "tests/support/FakeBackend.h"
#include "tests/support/FakeHttpServer.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <atomic>
#include <functional>
#include <memory>
#include <optional>

using engine::Scenes;
using engine::UiManager;
using State = PrelobbyManagerRest::State;

namespace
{

class PartyTest : public testing::Test
{
protected:
	void SetUp() override
	{
		SetUpExecutionOrder();
		Settings::SettingsManager::Init();
		ASSERT_TRUE(SampleAccount::Load());
		WritableAccount::Player.TutorialPlayed = true;
		WritableAccount::Player.AdvisorCompleted = true;
		m_Backend = &FakeBackend::Install();
		m_Backend->SetTitleId("title");
		NMMClientSettings::SessionTicket = "session";                  // without both, a search fails immediately
		m_Backend->Refuse("GetFriendsList", BackendError::NoResponse); // keeps the sample account's friends
		for (const char* function : {"LeavePrelobby", "ClosePrelobby"})
		{
			m_Backend->On(std::string("ExecuteCloudScript:") + function, "{}");
		}
		// Replaces the menu that loading the account has opened.
		Scenes::Load("NewMainMenu");
		RunFrames(0.1, 1000.0);
		Scenes::Load("LobbyGUI", engine::SceneLoad::Additive);
		RunFrames(0.5, 1000.0);
	}
	void TearDown() override
	{
		Scenes::Clear();
		BackendService::SetCurrent(nullptr);
		WritableAccount::Reset();
	}

	static PrelobbyManagerRest& Party() { return *PrelobbyManagerRest::Instance(); }

	void AnswerJoin(const std::string& inResult)
	{
		m_Backend->On("ExecuteCloudScript:JoinPrelobby", R"({"Result": )" + inResult + "}");
	}
	// Makes the backend return a party with the leader, the player and inMore.
	void AnswerGroup(const std::string& inMore = {}, bool inIsMember = true)
	{
		const std::string& id = PfPlayerData::PlayerId;
		const std::string self = inIsMember ? ", \"Member1\": {\"Value\": \"" + id + ",Anna,3,1,0\"}" : "";
		m_Backend->On("GetSharedGroupData", R"({"Members": ["L1")" + (inIsMember ? ", \"" + id + "\"" : "") +
		                                        R"(], "Data": {"Category": {"Value": "Casual"},)" +
		                                        R"("Member0": {"Value": "L1,Leo,2"}, "Bad": {"Value": "L1,x"})" + self +
		                                        inMore + "}}");
	}
	// Lets the player create a party, whose ID is 0444444.
	void AnswerNumber()
	{
		m_Numbers = std::make_unique<FakeHttpServer>([](const FakeHttpServer::Request&) {
			return FakeHttpServer::Reply{200, R"({"Id": "444444"})"};
		});
		m_Backend->SetAddress(m_Numbers->Address());
		m_Backend->On("ExecuteCloudScript:CreatePrelobbyB", R"({"Result": 1})");
	}
	void Join(const std::string& inId)
	{
		Party().JoinSelectedId(inId);
		RunFrames(0.3, 1000.0);
	}

	FakeBackend* m_Backend = nullptr;
	std::unique_ptr<FakeHttpServer> m_Numbers;
};

} // namespace

TEST_F(PartyTest, PartyOfOnePlayerNeedsNoBackendGroup)
{
	Party().StartCasualPrelobby();
	EXPECT_TRUE(MainMenuManager::Instance()->IsScreenOpen("PreLobbyCasual"));
	Party().BattleButtonPressed();
	Party().BattleButtonPressed();
	EXPECT_TRUE(PlayFabLobby::IsGroupToMatchmakeSet());
	RunFrames(0.1, 1000.0);
	EXPECT_TRUE(MainMenuManager::Instance()->IsScreenOpen("LobbyPWF"));
	EXPECT_EQ(m_Backend->CountOf("UpdateSharedGroupData"), 0);
}

TEST_F(PartyTest, CancellingTheSearchReturnsToTheMenu)
{
	MainMenuManager& menu = *MainMenuManager::Instance();
	const std::function<void()> ways[] = {
	    [] { engine::FindObject("LeaveSearch")->GetComponent<engine::Button>()->Click(); },
	    [&menu] { menu.OnBackButtonPressed(); },
	};
	for (const auto& leave : ways)
	{
		Party().StartCasualPrelobby();
		Party().BattleButtonPressed();
		RunFrames(1.0, 1000.0);
		ASSERT_TRUE(menu.IsScreenOpen("LobbyPWF"));
		leave();
		RunFrames(1.0, 1000.0);
		EXPECT_TRUE(menu.IsScreenOpen("MainMenu"));
		EXPECT_EQ(Party().GetState(), State::None);
		EXPECT_FALSE(PlayFabLobby::IsGroupToMatchmakeSet());
		RunFrames(20.0, 1000.0);
		EXPECT_EQ(engine::FindComponent<engine::UiNotice>(), nullptr) << "no error is shown";
	}
}

TEST_F(PartyTest, SearchWithoutAMatchEndsInTheMenuWithAMessage)
{
	Party().StartCasualPrelobby();
	Party().BattleButtonPressed();
	RunFrames(1.0, 1000.0);
	engine::FindComponent<PlayerParty>()->OnSearchTimedOut();
	RunFrames(1.0, 1000.0);
	const auto notices = engine::FindComponents<engine::UiNotice>();
	ASSERT_EQ(notices.size(), 1u);
	EXPECT_EQ(notices.front()->Holder().Find("Panel/Title")->GetComponent<engine::Label>()->Text(), "Search ended");
	notices.front()->Hide();
	RunFrames(0.2, 1000.0);
	EXPECT_TRUE(MainMenuManager::Instance()->IsScreenOpen("MainMenu"));
	EXPECT_EQ(Party().GetState(), State::None);
	Party().StartCasualPrelobby();
	RunFrames(1.0, 1000.0);
	EXPECT_TRUE(MainMenuManager::Instance()->IsScreenOpen("PreLobbyCasual")) << "the player tries again immediately";
}

TEST_F(PartyTest, FailedSearchEndsOnlyOnce)
{
	Party().StartCasualPrelobby();
	Party().BattleButtonPressed();
	LobbyManager::Instance()->HandleError("no line");
	EXPECT_FALSE(engine::FindComponent<PlayerParty>()->IsSearching());
}

TEST_F(PartyTest, LongFocusLossRestartsTheGameOnlyOutsideAParty)
{
	const auto returnAfterFiveMinutes = [] {
		constexpr std::int64_t MINUTE = 60'000;
		MainMenuManager::NoteFocus(true, ServerTime::LocalTimeMs() + 5 * MINUTE);
	};
	Party().StartCasualPrelobby();
	engine::Application::OnFocused(false);
	returnAfterFiveMinutes();
	EXPECT_FALSE(MainMenuManager::IsRestarting());
	EXPECT_EQ(Party().GetState(), State::Offline);
	Party().CancelPrelobby();
	engine::Application::OnFocused(false);
	engine::Application::OnFocused(true);
	returnAfterFiveMinutes();
	EXPECT_FALSE(MainMenuManager::IsRestarting()) << "the player was only away for a moment";
	engine::Application::OnFocused(false);
	returnAfterFiveMinutes();
	EXPECT_TRUE(MainMenuManager::IsRestarting());
}

TEST_F(PartyTest, RefusedJoinKeepsTheCurrentParty)
{
	AnswerGroup();
	AnswerJoin("1");
	Join("0111111");
	ASSERT_EQ(Party().GetState(), State::Connected);
	for (const char* answer : {"0", "2", "3", "4", "77", "null", ""}) // the last request fails
	{
		AnswerJoin(answer);
		Join("0222222");
		EXPECT_EQ(Party().PrelobbyId(), "0111111") << answer;
		EXPECT_EQ(Party().GetState(), State::Connected) << answer;
		EXPECT_FALSE(UiManager::IsVisible("BlockScreen")) << answer;
	}
	EXPECT_EQ(m_Backend->CountOf("ExecuteCloudScript:LeavePrelobby"), 0);

	AnswerJoin("1");
	Join("0333333");
	EXPECT_EQ(Party().PrelobbyId(), "0333333");
	EXPECT_EQ(m_Backend->CountOf("ExecuteCloudScript:LeavePrelobby"), 1) << "the player leaves the previous party";
}

TEST_F(PartyTest, MemberFollowsTheStateOfTheGroup)
{
	AnswerGroup();
	AnswerJoin("1");
	Join("0111111");
	ASSERT_EQ(Party().Players().size(), 2u) << "an invalid record is skipped";
	EXPECT_EQ(Party().Players()[0].Name, "Leo");

	m_Backend->On("GetSharedGroupData", [](const Json&) { return std::optional<Json>(); });
	RunFrames(6.0, 1000.0);
	AnswerGroup(R"(, "Status": {"Value": "MatchSearch"})");
	RunFrames(3.0, 1000.0);
	EXPECT_TRUE(MainMenuManager::Instance()->IsScreenOpen("LobbyPWF")) << "a failed read is retried";
	AnswerGroup(R"(, "Server": {"Value": "127.0.0.1||7777|L9|T9"})");
	RunFrames(3.0, 1000.0);
	EXPECT_EQ(Party().GetState(), State::GoingToGame);
	EXPECT_EQ(PlayFabLobby::CurrentLobbyID, "L9");
	EXPECT_EQ(PlayFabLobby::CurrentMatchTicket, "T9");
}

TEST_F(PartyTest, PartyMembersCannotBeInvitedAgain)
{
	const auto rowOf = [](const std::string& inName) {
		const std::vector<UiFriendItem*> rows = engine::FindComponents<UiFriendItem>();
		return *std::find_if(rows.begin(), rows.end(),
		                     [&inName](const UiFriendItem* inRow) { return inRow->NameString() == inName; });
	};
	AnswerGroup();
	AnswerJoin("1");
	Join("0111111");
	EXPECT_FALSE(rowOf("Leo")->Holder().Find("Invite")->IsActive()) << "already the party's leader";
	EXPECT_TRUE(rowOf("Mirela")->Holder().Find("Invite")->IsActive());
	rowOf("Leo")->OnClicked();
	rowOf("Mirela")->OnClicked();
	EXPECT_EQ(Party().InvitedFriends(), std::vector<std::string>{"Mirela"});
}

TEST_F(PartyTest, RemovedMemberReturnsToTheMenu)
{
	AnswerGroup();
	AnswerJoin("1");
	Join("0111111");
	AnswerGroup({}, false);
	RunFrames(3.0, 1000.0);
	EXPECT_EQ(Party().GetState(), State::None);
	EXPECT_TRUE(MainMenuManager::Instance()->IsScreenOpen("MainMenu"));
}

TEST_F(PartyTest, GoingBackWhileJoiningLeavesTheParty)
{
	AnswerGroup();
	AnswerJoin("1");
	Party().StartCasualPrelobby();
	RunFrames(0.5, 1000.0);
	m_Backend->SetHeld(true);
	Join("0111111");
	EXPECT_TRUE(UiManager::IsVisible("BlockScreen"));
	MainMenuManager::Instance()->OnBackButtonPressed();
	RunFrames(0.5, 1000.0);
	EXPECT_TRUE(MainMenuManager::Instance()->IsScreenOpen("MainMenu"));
	m_Backend->SetHeld(false);
	RunFrames(3.0, 1000.0);
	EXPECT_EQ(Party().GetState(), State::None);
	EXPECT_TRUE(MainMenuManager::Instance()->IsScreenOpen("MainMenu"));
	EXPECT_FALSE(UiManager::IsVisible("BlockScreen"));
	EXPECT_EQ(m_Backend->CountOf("ExecuteCloudScript:LeavePrelobby"), 1) << "the party must not wait for the player";
}

TEST_F(PartyTest, FailedReadOfThePartyIsRetried)
{
	m_Backend->On("GetSharedGroupData", [](const Json&) { return std::optional<Json>(); });
	AnswerJoin("1");
	Join("0111111");
	EXPECT_EQ(Party().GetState(), State::TryToJoinMasterConnect);
	AnswerGroup();
	RunFrames(3.0, 1000.0);
	EXPECT_EQ(Party().GetState(), State::Connected);
	EXPECT_EQ(Party().PrelobbyId(), "0111111");

	m_Backend->On("GetSharedGroupData", [](const Json&) { return std::optional<Json>(); });
	Join("0222222");
	Party().CancelPrelobby();
	AnswerGroup();
	Join("0333333");
	EXPECT_EQ(Party().PrelobbyId(), "0333333") << "another party can be joined after cancelling";
	EXPECT_EQ(m_Backend->CountOf("ExecuteCloudScript:LeavePrelobby"), 2);
}

TEST_F(PartyTest, EnteredIdJoinsOnlyAfterConfirmation)
{
	AnswerJoin("0");
	Party().StartCasualPrelobby();
	RunFrames(0.5, 1000.0);
	auto* field = engine::FindObject("Id Field")->GetComponent<engine::InputField>();
	field->BeginEditing();
	field->SetText("0111111");
	field->EndEditing();
	RunFrames(0.3, 1000.0);
	EXPECT_EQ(m_Backend->CountOf("ExecuteCloudScript:JoinPrelobby"), 0);
	Party().JoinEnteredId();
	RunFrames(0.3, 1000.0);
	EXPECT_EQ(m_Backend->CountOf("ExecuteCloudScript:JoinPrelobby"), 1);
	EXPECT_EQ(field->Text(), "");
}

TEST_F(PartyTest, UnreachableMatchReleasesThePartyMember)
{
	AnswerGroup(R"(, "Server": {"Value": "127.0.0.1||0|L9|T9"})");
	AnswerJoin("1");
	Join("0111111");
	ASSERT_EQ(Party().GetState(), State::GoingToGame);
	Messenger<>::Broadcast(Messages::MatchmakerFailedExit);
	EXPECT_EQ(Party().GetState(), State::None);
	AnswerGroup();
	Join("0222222");
	EXPECT_EQ(Party().PrelobbyId(), "0222222");
}

TEST_F(PartyTest, LeaderCanJoinFriendsAfterLeavingAFoundMatch)
{
	AnswerGroup();
	AnswerJoin("1");
	Party().StartCasualPrelobby();
	Party().BattleButtonPressed();
	PlayFabLobby::OnMatchFound(PartyServer{"127.0.0.1", "", "7777", "L9", "T9"});
	ASSERT_EQ(Party().GetState(), State::GoingToGame);
	Messenger<>::Broadcast(Messages::MatchmakerFailedExit);
	EXPECT_EQ(Party().GetState(), State::None);
	Join("0111111");
	EXPECT_EQ(Party().GetState(), State::Connected);
}

TEST_F(PartyTest, JoiningAFriendCancelsTheOwnSearch)
{
	AnswerGroup();
	AnswerJoin("3");
	Party().StartCasualPrelobby();
	Party().BattleButtonPressed();
	Join("0222222");
	EXPECT_TRUE(PlayFabLobby::IsGroupToMatchmakeSet()) << "the party is full, so the search continues";
	AnswerJoin("1");
	Join("0111111");
	EXPECT_FALSE(PlayFabLobby::IsGroupToMatchmakeSet());
	PlayFabLobby::OnMatchFound(PartyServer{"127.0.0.1", "", "7777", "L9", "T9"});
	RunFrames(20.0, 1000.0);
	EXPECT_EQ(Party().GetState(), State::Connected);
	EXPECT_EQ(Party().PrelobbyId(), "0111111");
	EXPECT_TRUE(MainMenuManager::Instance()->IsScreenOpen("PreLobbyCasual")) << "no error is shown";
}

TEST_F(PartyTest, InvitationAcceptedOnTheInfoPageOpensTheParty)
{
	Party().StartCasualPrelobby();
	const engine::SceneObject& screen = *engine::FindObject("PreLobbyCasual");
	screen.Find("Tabs/Info")->GetComponent<UiToggle>()->SetIsOn(true);
	RunFrames(0.5, 1000.0);
	ASSERT_FALSE(screen.Find("Page")->IsActive());
	AnswerGroup();
	AnswerJoin("1");
	Join("0111111");
	ASSERT_EQ(Party().GetState(), State::Connected);
	EXPECT_TRUE(screen.Find("Page")->IsActive());
	EXPECT_FALSE(screen.Find("Info")->IsActive());
}

TEST_F(PartyTest, ReopenedScreenStillCountsTheFriends)
{
	const auto count = [] {
		return engine::FindObject("PreLobbyCasual")->Find("Page/Online/Number")->GetComponent<engine::Label>()->Text();
	};
	Party().StartCasualPrelobby();
	RunFrames(1.0, 1000.0);
	const std::string before = count();
	Party().CancelPrelobby();
	RunFrames(0.1, 1000.0); // the screen is still fading out
	Party().StartCasualPrelobby();
	EXPECT_EQ(count(), before);
}

// Joining a friend closes whatever covers the menu, even if it is still loading.
TEST_F(PartyTest, JoiningAFriendClosesOpenScreens)
{
	AnswerGroup();
	AnswerJoin("1");
	MainMenuManager& menu = *MainMenuManager::Instance();
	const auto openSettings = [&menu] { menu.OnButtonClicks("OpenSettingsMenu"); };
	const struct
	{
		const char* Scene;
		std::function<void()> Open;
	} cases[] = {
	    {"NewSettings", openSettings},
	    {"TutorialMenu", [&menu] { menu.OnGameEvent("ShowMainMenuSimpleTutorial"); }},
	    {"TutorialMenu",
	     [&] {
		     openSettings();
		     RunFrames(1.0, 1000.0);
		     engine::FindComponent<NewMenus::MenuSettings::SettingsControls>(true)->ShowShootTutorial();
	     }},
	    {"Safes",
	     [] {
		     Messenger<int>::Broadcast(Messages::OpenSafeScreen, 2);
		     RunFrames(0.5, 1000.0);
		     Messenger<>::Broadcast(Messages::OpenSafeAction);
	     }},
	};
	for (const auto& c : cases)
	{
		for (const double seconds : {0.0, 0.4, 2.0})
		{
			SCOPED_TRACE(std::string(c.Scene) + " after " + std::to_string(seconds));
			c.Open();
			RunFrames(seconds, 1000.0);
			Join("0111111");
			RunFrames(2.0, 1000.0);
			EXPECT_TRUE(menu.IsScreenOpen("PreLobbyCasual"));
			EXPECT_FALSE(Scenes::IsLoaded(c.Scene) || Scenes::IsLoaded("NewSettings"));
			UiManager::OnBackPressed();
			RunFrames(1.0, 1000.0);
			EXPECT_TRUE(menu.IsScreenOpen("MainMenu")) << "the back key works again";
		}
	}
}

TEST_F(PartyTest, JoiningAFriendSavesChangedSettings)
{
	AnswerGroup();
	AnswerJoin("1");
	MainMenuManager::Instance()->OnButtonClicks("OpenSettingsMenu");
	RunFrames(1.0, 1000.0);
	Settings::AudioSettings::m_MusicVolume.SetValue(0.25f);
	engine::FindComponent<NewMenus::MenuSettings::SettingsGeneral>(true)
	    ->CreditsClicked(); // the credits must close before the settings
	Join("0111111");
	RunFrames(1.0, 1000.0);
	Settings::AudioSettings::m_MusicVolume.SetValue(1.0f);
	Settings::SettingsManager::Load();
	EXPECT_EQ(Settings::AudioSettings::m_MusicVolume.Value(), 0.25f);
}

// The tutorial has no music, and searching for its server stops the menu's music.
TEST_F(PartyTest, MenuMusicResumesAfterSearchingForATutorial)
{
	AnswerGroup();
	AnswerJoin("1");
	const auto hasMusic = [] {
		const auto* music = engine::FindComponent<MusicManager>();
		const auto* source = music != nullptr ? music->GetComponent<engine::AudioSource>() : nullptr;
		return source != nullptr && source->IsPlaying() && source->Volume() > 0.0f;
	};
	const struct
	{
		const char* Way;
		std::function<void()> Return;
	} ways[] = {
	    {"by the lobby's button", [] { engine::FindComponent<LobbyGUIUpdater>()->OnBackButton(); }},
	    {"as there is no server", [] { LobbyManager::Instance()->OnPopUpResult(); }},
	    {"with a friend", [this] { Join("0111111"); }},
	};
	for (const auto& way : ways)
	{
		for (const double seconds : {0.1, 0.8, 3.0})
		{
			SCOPED_TRACE(std::string(way.Way) + " after " + std::to_string(seconds));
			ASSERT_TRUE(RunFramesUntil(hasMusic, 20.0));
			MainMenuManager::Instance()->OnButtonClicks("do tutorial");
			RunFrames(seconds, 1000.0);
			way.Return();
			RunFrames(3.0, 1000.0);
			EXPECT_TRUE(RunFramesUntil(hasMusic, 10.0));
			Party().CancelPrelobby();
			RunFrames(1.0, 1000.0);
		}
	}
}

TEST_F(PartyTest, LeaderGetsAnIdAndKeepsTheParty)
{
	std::atomic<int> status = 503;
	const FakeHttpServer server([&status](const FakeHttpServer::Request&) {
		return FakeHttpServer::Reply{status, R"({"Id": "444444"})"};
	});
	m_Backend->SetAddress(server.Address());
	m_Backend->On("ExecuteCloudScript:CreatePrelobbyB", R"({"Error": true})"); // another party has the ID
	m_Backend->On("SendPlayInvitation", "{}");
	const auto ask = [this] {
		Party().SearchLobbyIdPressed();
		return RunFramesUntil([] { return Party().GetState() != State::WaitName; }, 10.0) ? Party().GetState()
		                                                                                  : State::None;
	};
	Party().StartCasualPrelobby();
	RunFrames(0.5, 1000.0);
	EXPECT_EQ(ask(), State::Offline) << "the player can try again";
	status = 200;
	EXPECT_EQ(ask(), State::Connecting);
	RunFrames(0.2, 1000.0);
	m_Backend->On("ExecuteCloudScript:CreatePrelobbyB", R"({"Result": 1})");
	ASSERT_TRUE(RunFramesUntil([] { return Party().GetState() == State::Connected; }, 2.0, 1000.0));
	EXPECT_EQ(Party().PrelobbyId(), "0444444");
	ask();
	EXPECT_EQ(server.Requests().size(), 2u) << "the second press only copies the ID";

	AnswerGroup();
	ASSERT_TRUE(RunFramesUntil([] { return Party().Players().size() == 2; }, 4.0, 1000.0));
	m_Backend->On("GetSharedGroupData", R"({"Members": [], "Data": {}})");
	RunFrames(4.0, 1000.0);
	EXPECT_EQ(m_Backend->CountOf("ExecuteCloudScript:CreatePrelobbyB"), 3) << "the backend had deleted the party";
	EXPECT_EQ(Party().Players().size(), 1u);
	const auto& places = engine::FindObject("PreLobbyCasual")->Find("Page/Members")->Children();
	EXPECT_TRUE(places[1]->Find("Nobody")->IsActive()) << "the friend is no longer a member";
	Party().ClosePrelobbyPressed();
	EXPECT_EQ(m_Backend->CountOf("ExecuteCloudScript:ClosePrelobby"), 1);
}

TEST_F(PartyTest, LeaderRemovesAMember)
{
	AnswerNumber();
	const std::string& id = PfPlayerData::PlayerId;
	m_Backend->On("GetSharedGroupData", R"({"Members": [")" + id + R"(", "L1"], "Data": {"Member0": {"Value": ")" + id +
	                                        R"(,Anna,3"}, "Member1": {"Value": "L1,Leo,2"}}})");
	m_Backend->On("ExecuteCloudScript:RemoveUserPrelobby", "{}");
	Party().StartCasualPrelobby();
	Party().SearchLobbyIdPressed();
	ASSERT_TRUE(RunFramesUntil([] { return Party().Players().size() == 2; }, 20.0));
	const auto& places = engine::FindObject("PreLobbyCasual")->Find("Page/Members")->Children();
	EXPECT_FALSE(places[0]->Find("Close")->IsActive()) << "the leader can't remove themselves";
	const engine::SceneObject& close = *places[1]->Find("Close");
	ASSERT_TRUE(close.IsActive());
	close.GetComponent<engine::Button>()->Click();
	ASSERT_EQ(Party().Players().size(), 1u);
	EXPECT_EQ(Party().Players()[0].UserId, id);
	EXPECT_FALSE(close.IsActive());
	EXPECT_NE(m_Backend->Requests().back().second.Write().find(R"("ToDeleteUser":"L1")"), std::string::npos);
}

TEST_F(PartyTest, MembersWhoHaveLeftAreNoLongerInvited)
{
	AnswerNumber();
	m_Backend->On("SendPlayInvitation", "{}");
	const std::string self = PfPlayerData::PlayerId;
	const std::string leader = R"("Member0": {"Value": ")" + self + R"(,Anna,3"})";
	const auto awaitPlayers = [](std::size_t inCount) {
		return RunFramesUntil([=] { return Party().Players().size() == inCount; }, 20.0);
	};
	m_Backend->On("GetSharedGroupData", R"({"Members": [")" + self + R"(", "L1"], "Data": {)" + leader +
	                                        R"(, "Member1": {"Value": "L1,Leo,2"}}})");
	Party().SendPlayInvitation("Leo");
	Party().SendPlayInvitation("Mirela");
	ASSERT_TRUE(awaitPlayers(2));
	m_Backend->On("GetSharedGroupData", R"({"Members": [")" + self + R"("], "Data": {)" + leader + "}}");
	ASSERT_TRUE(awaitPlayers(1));
	EXPECT_EQ(Party().InvitedFriends(), std::vector<std::string>{"Mirela"});
}

TEST_F(PartyTest, ActionsWhileThePartyIsCreatedTakeEffect)
{
	AnswerNumber();
	AnswerJoin("0");
	m_Backend->SetHeld(true);
	Party().StartCasualPrelobby();
	Party().SearchLobbyIdPressed();
	ASSERT_TRUE(RunFramesUntil([] { return Party().GetState() == State::Connecting; }, 10.0));
	Party().JoinSelectedId("0111111");
	m_Backend->SetHeld(false);
	RunFrames(0.3, 1000.0);
	EXPECT_EQ(Party().GetState(), State::Connected) << "joining the other party failed, but the player's own exists";

	Party().StartCasualPrelobby();
	Party().SearchLobbyIdPressed();
	Party().BattleButtonPressed();
	const auto hasParty = [this] { return m_Backend->CountOf("ExecuteCloudScript:CreatePrelobbyB") > 1; };
	EXPECT_FALSE(RunFramesUntil(hasParty, 1.0)) << "members who joined would wait forever";
}

// The backend closes the leader's own party when they join another one. Creating it again would take them out of that.
TEST_F(PartyTest, LeaderWhoJoinsAFriendDoesNotCreateTheirPartyAgain)
{
	AnswerNumber();
	Party().StartCasualPrelobby();
	Party().SearchLobbyIdPressed();
	ASSERT_TRUE(RunFramesUntil([] { return Party().GetState() == State::Connected; }, 10.0));
	m_Backend->SetHeld(true);
	const auto isReading = [this] { return m_Backend->CountOf("GetSharedGroupData") > 0; };
	ASSERT_TRUE(RunFramesUntil(isReading, 4.0, 1000.0));
	m_Backend->On("GetSharedGroupData", R"({"Members": [], "Data": {}})");
	m_Backend->On("ExecuteCloudScript:JoinPrelobby", [this](const Json&) {
		AnswerGroup();
		return Json::Parse(R"({"Result": 1})");
	});
	Party().JoinSelectedId("0111111");
	m_Backend->SetHeld(false);
	RunFrames(3.0, 1000.0);
	EXPECT_EQ(m_Backend->CountOf("ExecuteCloudScript:CreatePrelobbyB"), 1);
	EXPECT_EQ(Party().PrelobbyId(), "0111111");
}

// The leader may have started the search since the member's client last read the party.
TEST_F(PartyTest, LeavingMemberGivesUpTheirPlaceInTheSearch)
{
	const std::function<void()> ways[] = {
	    [] { Party().CancelPrelobby(); }, [this] { AnswerGroup({}, false); }, // the leader has closed the party
	};
	for (const auto& leave : ways)
	{
		const FakeHttpServer matchmaking([](const FakeHttpServer::Request&) { return FakeHttpServer::Reply{204}; });
		m_Backend->SetAddress(matchmaking.Address());
		AnswerGroup();
		AnswerJoin("1");
		Join("0111111");
		ASSERT_EQ(Party().GetState(), State::Connected);
		leave();
		ASSERT_TRUE(RunFramesUntil([&] { return !matchmaking.Requests().empty(); }, 10.0));
		EXPECT_TRUE(matchmaking.Requests().front().Line.starts_with("DELETE /v1/title/matchmaking"));
		EXPECT_EQ(Party().GetState(), State::None);
	}
}

TEST(PrelobbyUserTest, ParsesItsOwnTextAndRefusesInvalidOnes)
{
	const std::optional<PrelobbyUser> user = PrelobbyUser::Parse("p1,Ann,3,12,0");
	ASSERT_TRUE(user);
	EXPECT_EQ(user->ToString(), "p1,Ann,3,12,0");
	EXPECT_EQ(PrelobbyUser::Parse("p1,Ann,3")->RankdId, 0);
	EXPECT_EQ(*user, *PrelobbyUser::Parse("p1,Ann,3,5,7,9")) << "players are equal even if their rank changes";
	EXPECT_EQ(user->GetHashCode(), PrelobbyUser::Parse("p1,Ann,3")->GetHashCode());
	for (const char* text : {"", "p1,Ann", "p1,Ann,x", "p1,Ann,3,x", "p1,Ann,3,1,"})
	{
		EXPECT_FALSE(PrelobbyUser::Parse(text)) << text;
	}
}
