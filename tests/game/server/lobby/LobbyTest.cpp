#include "game/server/lobby/LobbyState.h"

#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/net/Connection.h"
#include "engine/net/Network.h"
#include "engine/ui/UiManager.h"
#include "game/backend/matchmaking/PlayFabLobby.h"
#include "game/defs/characters/UserInfoHolder.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/match/bots/GameModeAIManager.h"
#include "game/menus/lobby/LobbyGUIItem.h"
#include "game/menus/lobby/LobbyGUIUpdater.h"
#include "game/net/NetworkSetUp.h"
#include "game/server/diagnostics/NetServerStatusEventListener.h"
#include "game/server/lobby/LobbyManager.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/NMMJoinHandler.h"

#include "tests/support/GameServer.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>

using engine::Network;
using engine::Scenes;

namespace
{

constexpr double SPEED = 5.0;

void StartServer(Board& outBoard, float inWait)
{
	GameServer::StartWithLobby(outBoard);
	NMMJoinHandler::SetUpGameMode("TEST", 0, 0, false);
	LobbyState::SetTimeoutTime(inWait);
}

// Joins as the game's client does.
void StartClient(Board& outBoard, const std::string& inName)
{
	SetUpNetwork();
	UserInfoHolder::CurrentClientPlayFabId = UserInfoHolder::UserName = inName;
	PlayFabLobby::SetDirectServer("127.0.0.1", std::stoi(outBoard.WaitFor("port")));
	Scenes::Load("LobbyGUI");
	RunFramesUntil([] { return LobbyManager::Instance() != nullptr; }, 5.0, SPEED);
	// The screen hides its elements when it starts.
	RunFrames(0.2, SPEED);
	engine::UiManager::Show("Lobby");
	LobbyGUIUpdater::ShowWaitForConnectionGUI();
	LobbyManager::Instance()->HandleConnectToServer();
}

IBL_LobbyState* Lobby()
{
	const auto* lobby = engine::FindComponent<LobbyState>();
	return lobby != nullptr ? lobby->State() : nullptr;
}

// "Anna, Cop", or "Hawk, Cop, bot 7 of rank 3", where 7 is the icon.
std::vector<std::string> Places()
{
	std::vector<std::string> places;
	for (const BO_LobbyObject& place : Lobby()->Players())
	{
		const auto side = static_cast<MultiplayerDefs::Side>(place.Side());
		places.push_back(place.Name().Text() + ", " + std::string(MultiplayerDefs::GetFaction(side)) +
		                 (place.IsBot()
		                      ? ", bot " + std::to_string(place.IconID()) + " of rank " + std::to_string(place.RankID())
		                      : ""));
	}
	return places;
}

using Bots = std::vector<std::string>; // "Hawk, Cop, 7"

std::string Describe(const std::string& inName, MultiplayerDefs::Side inSide, int inIcon)
{
	return inName + ", " + std::string(MultiplayerDefs::GetFaction(inSide)) + ", " + std::to_string(inIcon);
}

Bots BotsOfLobby()
{
	Bots bots;
	for (const BO_LobbyObject& place : Lobby()->Players())
	{
		if (place.IsBot())
		{
			bots.push_back(
			    Describe(place.Name().Text(), static_cast<MultiplayerDefs::Side>(place.Side()), place.IconID()));
		}
	}
	return bots;
}

Bots BotsOfMatch()
{
	Bots bots;
	const GameModeAIManager* const manager = GameModeAIManager::Instance();
	for (const BotHolder* bot : manager != nullptr ? manager->GetAllAIs() : std::vector<BotHolder*>())
	{
		bots.push_back(Describe(bot->m_Name, bot->m_Side, bot->m_AIIconID));
	}
	return bots;
}

std::size_t Count(const std::vector<std::string>& inPlaces, const std::string& inText)
{
	return static_cast<std::size_t>(std::count_if(inPlaces.begin(), inPlaces.end(), [&](const std::string& inPlace) {
		return inPlace.find(inText) != std::string::npos;
	}));
}

void WaitAndPlay(Board& outBoard, const std::string& inName)
{
	StartClient(outBoard, inName);
	// The changes take several packets, and the other players may still be joining.
	const auto isFull = [&] {
		const std::vector<std::string> places = Lobby() != nullptr ? Places() : std::vector<std::string>();
		return Count(places, "bot") == 5 && Count(places, ", Cop") == 4 && Count(places, ", Heister") == 4 &&
		       Count(places, "Anna") + Count(places, "Boris") + Count(places, "Carla") == 3 &&
		       Count(places, inName) == 1;
	};
	ASSERT_TRUE(RunFramesUntil(isFull, 60.0, SPEED));
	RunFrames(1.0, SPEED);
	const std::vector<std::string> places = Places();
	RunFrames(3.0, SPEED);
	EXPECT_EQ(Places(), places) << "the bots stay the same";
	EXPECT_EQ(engine::FindComponent<NetServerStatusEventListener>()->Latest().FixedBeforeUpdate, 2);

	EXPECT_TRUE(RunFramesUntil([] { return Scenes::IsLoaded("HarborBank"); }, 60.0, SPEED));
	EXPECT_EQ(engine::FindComponent<LobbyGUIItem>(true), nullptr) << "the lobby screen is destroyed";
	EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("all are ready"); }, 60.0, SPEED));
	EXPECT_TRUE(Network::IsConnected());
}

} // namespace

TEST(LobbyTest, BotsFillFreeSlotsAndAllPlayersEnterTheMatch)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		StartServer(outBoard, 12.0f);
		Bots shown;
		const auto areAllReady = [&] {
			shown = Lobby() != nullptr ? BotsOfLobby() : shown;
			const std::vector<engine::Connection*> clients = Network::Clients();
			return Scenes::IsLoaded("HarborBank") && clients.size() == 3 &&
			       std::all_of(clients.begin(), clients.end(),
			                   [](auto* inClient) { return inClient->HasLoadedScene(); });
		};
		EXPECT_TRUE(RunFramesUntil(areAllReady, 60.0, SPEED));
		EXPECT_TRUE(RunFramesUntil([] { return BotsOfMatch().size() == 5; }, 60.0, SPEED));
		EXPECT_THAT(BotsOfMatch(), ::testing::UnorderedElementsAreArray(shown))
		    << "the bots that were shown in the lobby";
		outBoard.Write("all are ready", "");
		EXPECT_TRUE(RunFramesUntil([] { return Network::Clients().empty(); }, 60.0, SPEED));
		EXPECT_TRUE(RunFramesUntil(&engine::Application::IsQuitting, 15.0, SPEED)) << "exits after one match";
		EXPECT_EQ(engine::Application::Status(), 0);
	});
	for (const std::string name : {"Anna", "Boris", "Carla"})
	{
		processes.Add(name, [name](Board& outBoard) {
			WaitAndPlay(outBoard, name);
			EndNetwork();
		});
	}
	processes.Run();
}

TEST(LobbyTest, EmptiedLobbyKeepsWaiting)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		StartServer(outBoard, 5.0f);
		EXPECT_TRUE(RunFramesUntil([] { return ClientManager::ClientsCount() == 1; }, 60.0, SPEED));
		EXPECT_TRUE(RunFramesUntil([] { return ClientManager::ClientsCount() == 0; }, 60.0, SPEED));
		RunFrames(8.0, SPEED);
		EXPECT_TRUE(Scenes::IsLoaded("Lobby3"));
		outBoard.Write("again", "");
		EXPECT_TRUE(RunFramesUntil([] { return Scenes::IsLoaded("HarborBank"); }, 60.0, SPEED));
		EXPECT_EQ(ClientManager::ClientsCount(), 1);
		outBoard.Write("done", "");
	});
	processes.Add("impatient", [](Board& outBoard) {
		StartClient(outBoard, "Anna");
		EXPECT_TRUE(RunFramesUntil([] { return Lobby() != nullptr; }, 60.0, SPEED));
		EndNetwork();
	});
	processes.Add("patient", [](Board& outBoard) {
		outBoard.WaitFor("again");
		StartClient(outBoard, "Boris");
		EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("done"); }, 60.0, SPEED));
	});
	processes.Run();
}
