#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/core/Storage.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiManager.h"
#include "engine/ui/UiNotice.h"
#include "game/assets/startup/LoadingScreen.h"
#include "game/backend/account/PfBridge.h"
#include "game/backend/matchmaking/NMMClientSettings.h"
#include "game/backend/services/WebBackend.h"
#include "game/core/messages/Messenger.h"
#include "game/hud/results/NetDisconnectEventListener.h"
#include "game/menus/lobby/LobbyGUIUpdater.h"
#include "game/net/schema/tokens/NetConnectToken.h"
#include "game/net/schema/tokens/NetDisconnectToken.h"
#include "game/server/host/NextGameHandler.h"
#include "game/server/lobby/LobbyManager.h"
#include "game/server/lobby/MenuUnloadingWatcher.h"
#include "game/server/lobby/RejoinGameHandler.h"

#include "tests/support/FakeBackend.h"
#include "tests/support/FakeHttpServer.h"
#include "tests/support/LogLines.h"
#include "tests/support/Processes.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using engine::Scenes;

namespace
{

// Returns the visible notices as "Object, Title: message".
std::vector<std::string> Notices()
{
	std::vector<std::string> notices;
	for (const engine::UiNotice* notice : engine::FindComponents<engine::UiNotice>())
	{
		const std::vector<engine::Label*> labels = notice->Holder().GetComponentsInChildren<engine::Label>();
		notices.push_back(notice->Holder().Name() + ", " + labels[0]->Text() + ": " + labels[1]->Text());
	}
	return notices;
}

void CloseNotices()
{
	for (engine::UiNotice* notice : engine::FindComponents<engine::UiNotice>())
	{
		notice->Hide();
	}
	RunFrames(1.0, 1000.0);
}

class LobbyManagerTest : public testing::Test
{
protected:
	void SetUp() override
	{
		// The return to the menu stops where it loads the menu's data.
		FakeBackend::Install().SetHeld(true);
		Scenes::Load("LobbyGUI");
		RunFrames(0.2, 1000.0);
		Messenger<>::AddListener(Messages::MatchmakerFailedExit, [this] { ++m_Returns; });
	}

	// No server is known, so every search fails at once.
	static LobbyManager& Lobby() { return *LobbyManager::Instance(); }

	int m_Returns = 0;
};

} // namespace

TEST(NetDisconnectTest, EveryDisconnectReasonShowsALocalizedNotice)
{
	using testing::StartsWith;
	const auto reason = [](const char* inKey) { return std::make_shared<NetDisconnectToken>(inKey); };
	const std::string usual = "Error Notification, No connection: The server can't be reached";
	const std::pair<engine::TokenHandle, std::string> cases[] = {
	    {reason("Error_Disconnected_Update_Your_Game"), "Error Notification, No connection: Your game is out of date"},
	    {reason("Error_Sync_Inactivity_Message"), "Reconnect_Info_PopUp, Away for too long: You were kicked"},
	    {reason("Redeem ticket is not valid!"), usual},
	    {reason(""), usual},
	    {nullptr, usual},
	    {std::make_shared<NetConnectToken>(), usual},
	};
	auto& listener = engine::SceneObject::Create("Network").AddComponent<NetDisconnectEventListener>();
	for (const auto& [token, notice] : cases)
	{
		listener.ConnectRefused({}, token);
		EXPECT_THAT(Notices(), testing::ElementsAre(StartsWith(notice)));
		PfBridge::HideNotification();
		RunFrames(0.1, 1000.0);
		EXPECT_THAT(Notices(), testing::IsEmpty());
	}
	EXPECT_FALSE(Scenes::IsLoaded("Initializer"));

	listener.ConnectRefused({}, nullptr);
	CloseNotices();
	EXPECT_TRUE(Scenes::IsLoaded("Initializer")) << "closing the notice restarts the game";
}

TEST_F(LobbyManagerTest, FailureReturnsToTheMenuOnce)
{
	Lobby().HandleConnectToServer();
	RunFrames(3.0, 1000.0);
	EXPECT_THAT(Notices(), testing::ElementsAre(testing::HasSubstr("Could not join the match")));
	EXPECT_EQ(m_Returns, 0);
	CloseNotices();
	EXPECT_EQ(m_Returns, 1);
	RunFrames(20.0, 1000.0);
	EXPECT_EQ(m_Returns, 1);
}

TEST_F(LobbyManagerTest, LeavingTheLobbyIsIgnoredOnceTheMatchStarts)
{
	engine::Preferences::SetText("lobbyId", "L9");
	MenuUnloadingWatcher::DeleteAll();
	engine::FindComponent<LobbyGUIUpdater>()->OnBackButton();
	EXPECT_EQ(m_Returns, 0) << "leaving now would end the connection without showing the menu";
	EXPECT_EQ(engine::Preferences::Text("lobbyId"), "L9") << "the player can rejoin after losing the connection";
}

TEST_F(LobbyManagerTest, LoadingScreenCoversTheEmptySceneUntilTheMenuLoads)
{
	Scenes::Load("LevelLoader", engine::SceneLoad::Additive);
	RunFrames(0.2, 1000.0);
	Lobby().Disconnected();
	RunFrames(0.3, 1000.0);
	EXPECT_TRUE(LoadingScreen::IsShown());
	RunFrames(2.0, 1000.0);
	EXPECT_FALSE(LoadingScreen::IsShown());
}

TEST_F(LobbyManagerTest, LeavingWhileTheHintsLoadShowsNone)
{
	Lobby().StartShowingHints();
	Lobby().Disconnected();
	RunFrames(0.3, 1000.0);
	ASSERT_TRUE(Scenes::IsLoaded("Hints"));
	EXPECT_FALSE(engine::UiManager::IsVisible("Hint_menu_panel_common"));
}

TEST_F(LobbyManagerTest, UnreadFailureAlsoReturnsToTheMenu)
{
	Lobby().HandleConnectToServer();
	RunFrames(15.0, 1000.0);
	EXPECT_EQ(m_Returns, 0);
	RunFrames(3.0, 1000.0);
	EXPECT_EQ(m_Returns, 1);
	CloseNotices();
	EXPECT_EQ(m_Returns, 1);
}

TEST_F(LobbyManagerTest, SearchCancelledWhileItsScreenOpensNeverBegins)
{
	PlayFabLobby::SetDirectServer("127.0.0.1", 27000); // found at once
	Lobby().HandleConnectToServer();
	RunFrames(0.2, 1000.0);
	Lobby().Disconnected();
	RunFrames(2.0, 1000.0);
	EXPECT_FALSE(PlayFabLobby::CurrentServerPort);
}

TEST_F(LobbyManagerTest, ClosingTheGameDuringTheSearchIsNoError)
{
	const FakeHttpServer service([](const FakeHttpServer::Request& inRequest) -> FakeHttpServer::Reply {
		return {inRequest.Line.starts_with("DELETE") ? 204 : 200,
		        inRequest.Line.starts_with("PUT") ? R"({"Status": "Waiting"})" : ""};
	});
	BackendService::SetCurrent(std::make_unique<WebBackend>(service.Address(), "title"));
	NMMClientSettings::SessionTicket = "session";
	// After a match, the lobby is newer than the search and destroyed later.
	PlayFabLobby::Instance();
	Lobby().Holder().Destroy();
	Scenes::Load("LobbyGUI");
	RunFrames(0.2, 1000.0);
	Lobby().HandleConnectToServer();
	RunFrames(2.0, 1000.0);
	ASSERT_THAT(Notices(), testing::IsEmpty()) << "the search goes on";
	const LogLines log;
	engine::Application::Quit();
	Scenes::Clear();
	EXPECT_THAT(log.Complaints(), testing::IsEmpty());
}

TEST_F(LobbyManagerTest, FailedSearchIsNotReportedAsAConnectionError)
{
	Lobby().TellNoMatch();
	EXPECT_THAT(Notices(),
	            testing::ElementsAre("Error Notification, Search ended: No match was found. Please try again."));
}

TEST_F(LobbyManagerTest, RejoiningIsOfferedUntilItIsDeclined)
{
	FakeBackend& backend = FakeBackend::Install();
	backend.On("Matchmake",
	           R"({"LobbyID": "L9", "ServerIPV4Address": "127.0.0.1", "ServerPort": 7777, "Status": "Complete"})");
	engine::Preferences::SetText("lobbyId", "L9");
	const auto ask = [] {
		auto& handler = engine::SceneObject::Create("Menu").AddComponent<RejoinGameHandler>();
		handler.StartTask(handler.CheckForOldLobbyToRejoin());
		RunFrames(0.5, 1000.0);
		std::vector<engine::UiNotice*> questions = engine::FindComponents<engine::UiNotice>();
		return !questions.empty() ? questions.front() : nullptr;
	};
	ASSERT_NE(ask(), nullptr);
	engine::FindComponent<RejoinGameHandler>()->Holder().Destroy();
	RunFrames(1.0, 1000.0);
	EXPECT_THAT(Notices(), testing::IsEmpty()) << "the menu doesn't exist any more";

	engine::UiNotice* question = ask();
	ASSERT_NE(question, nullptr) << "the player hasn't declined yet";
	question->Holder().Find("Panel/Buttons/Abandon - Button")->GetComponent<engine::Button>()->Click();
	RunFrames(1.0, 1000.0);
	EXPECT_EQ(ask(), nullptr);

	engine::Preferences::SetNumber("lobbyIdRejected", 0);
	const auto isAsked = testing::Contains(testing::StartsWith("Rejoin_Info_Popup"));
	ask();
	EXPECT_THAT(Notices(), isAsked) << "kicked from another match";
	CloseNotices();
	engine::FindComponent<LobbyGUIUpdater>()->OnBackButton();
	ask();
	EXPECT_THAT(Notices(), testing::Not(isAsked)) << "left the lobby by its button";

	engine::Preferences::SetText("lobbyId", "L9");
	engine::Preferences::SetText("lobbyMode", "Tutorial");
	ask();
	EXPECT_THAT(Notices(), testing::Not(isAsked)) << "a tutorial doesn't continue without its player";
}

TEST_F(LobbyManagerTest, AcceptingToRejoinTooLateReportsThatTheMatchHasEnded)
{
	FakeBackend& backend = FakeBackend::Install();
	backend.On("Matchmake",
	           R"({"LobbyID": "L9", "ServerIPV4Address": "127.0.0.1", "ServerPort": 7777, "Status": "Complete"})");
	engine::Preferences::SetText("lobbyId", "L9");
	auto& handler = engine::SceneObject::Create("Menu").AddComponent<RejoinGameHandler>();
	handler.StartTask(handler.CheckForOldLobbyToRejoin());
	RunFrames(0.5, 1000.0);
	const auto* question = engine::FindComponent<engine::UiNotice>();
	ASSERT_NE(question, nullptr);
	backend.On("Matchmake", R"({"LobbyID": "L9", "Status": "GameNotFound"})");
	question->Holder().Find("Panel/Buttons/Rejoin - Button")->GetComponent<engine::Button>()->Click();
	RunFrames(2.0, 1000.0);
	const auto* answer = engine::FindComponent<engine::UiNotice>();
	ASSERT_NE(answer, nullptr);
	EXPECT_EQ(answer->GetComponentInChildren<engine::Label>()->Text(), "This match has already ended.");
}

TEST_F(LobbyManagerTest, ServerWithoutAnAddressIsNotTheLocalMachine)
{
	Lobby().ConnectToGroupMatchmakingGame("nowhere", "", "27000", "lobby", "ticket");
	RunFrames(3.0, 1000.0);
	EXPECT_THAT(Notices(), testing::ElementsAre(testing::HasSubstr("Could not join the match")));
}

TEST_F(LobbyManagerTest, OnlyTheLatestAttemptReports)
{
	const auto join = [&] { Lobby().ConnectToGroupMatchmakingGame("127.0.0.1", "", "no port", "lobby", "ticket"); };
	Lobby().HandleConnectToServer();
	join();
	Lobby().HandleConnectToServer();
	join();
	RunFrames(3.0, 1000.0);
	EXPECT_EQ(Notices().size(), 1u);

	CloseNotices();
	join();
	Lobby().Disconnected();
	RunFrames(3.0, 1000.0);
	EXPECT_THAT(Notices(), testing::IsEmpty()) << "a cancelled party join must not act later";
}

TEST_F(LobbyManagerTest, MaskIsOnlySkippedWhenRejoining)
{
	FakeBackend& backend = FakeBackend::Install();
	backend.On("Matchmake",
	           R"({"LobbyID": "L9", "ServerIPV4Address": "127.0.0.1", "ServerPort": 7777, "Status": "Complete"})");
	engine::Preferences::SetText("lobbyId", "L9");
	auto& handler = engine::SceneObject::Create("Menu").AddComponent<RejoinGameHandler>();
	handler.StartTask(handler.CheckForOldLobbyToRejoin());
	RunFrames(0.5, 1000.0);
	const auto* question = engine::FindComponent<engine::UiNotice>();
	ASSERT_NE(question, nullptr);
	question->Holder().Find("Panel/Buttons/Rejoin - Button")->GetComponent<engine::Button>()->Click();
	RunFrames(0.5, 1000.0);
	EXPECT_TRUE(NextGameHandler::IsRejoinedMatch);
	Lobby().HandleConnectToServer();
	EXPECT_FALSE(NextGameHandler::IsRejoinedMatch) << "the player joins another match instead";
}
