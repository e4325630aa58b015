#pragma once

#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/net/Connection.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/net/NetworkSetUp.h"
#include "game/net/schema/tokens/NetConnectToken.h"
#include "game/server/diagnostics/ServerConnectionWatchdog.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/PlayerDataHolder.h"

#include "tests/support/Processes.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <utility>
#include <vector>

// The server of a match, on HarborBank by default, with fake players that consist of nothing but a connection.
class ServerMatch : public testing::Test
{
protected:
	using State = GameModeBase::GameModeState;
	using Side = MultiplayerDefs::Side;

	void SetUp() override
	{
		SetUpNetwork();
		NetConnectToken::SetDeveloperValue("development");
		engine::Network::StartServer({engine::EndPoint::LOOPBACK, 0, {}});
		ASSERT_TRUE(RunFramesUntil(&engine::Network::IsRunning, 5.0, 1000.0));
		engine::SceneObject& server = engine::SceneObject::Create("Server");
		server.SurviveSceneLoads();
		server.AddComponent<ClientManager>();
	}

	ClientHolder& Join(const std::string& inId, Side inSide)
	{
		const auto token = std::make_shared<NetConnectToken>(inId, inId, "development");
		token->MatchmakingTicket = inSide == Side::SideRed ? "A-ticket" : "B-ticket";
		// Doesn't collide with the IDs that the network assigns.
		const auto id = static_cast<std::uint32_t>(1000 + m_Connections.size());
		m_Connections.push_back(std::make_unique<engine::Connection>(id, engine::EndPoint(), token));
		ClientManager::Instance()->Connected(*m_Connections.back());
		return *ClientManager::GetClient(inId);
	}
	static void Leave(const std::string& inId)
	{
		ClientManager::Instance()->Disconnected(*ClientManager::GetClient(inId)->m_Connection);
	}

	// All players who have joined so far take part.
	void LoadBank() { LoadMap("HarborBank"); }
	void LoadMap(const std::string& inMap)
	{
		engine::Network::LoadScene(inMap);
		Run(0.1);
		// No packets flow over these connections, so the watchdog would consider them lost.
		engine::FindComponent<ServerConnectionWatchdog>()->Holder().Destroy();
		Mode().PropertyChanged.Add([this](const std::string& inName) {
			if (inName == "GameState")
			{
				m_States.emplace_back(Mode().GameState(), engine::Time::Now());
			}
		});
	}
	static void HasLoaded(const ClientHolder& inClient) { Mode().OnCHSClientReadyReceived(*inClient.m_Connection); }
	// Starts a match of two players, who have finished loading.
	void StartDuel(const std::string& inMap = "HarborBank")
	{
		Join("Robin", Side::SideRed);
		Join("Olga", Side::SideBlue);
		LoadMap(inMap);
		HasLoaded(Client("Robin"));
		HasLoaded(Client("Olga"));
	}

	static GameModeBase& Mode() { return *GameManager::Instance()->GameMode(); }
	static ClientHolder& Client(const std::string& inId) { return *ClientManager::GetClient(inId); }

	static void Run(double inSeconds) { RunFrames(inSeconds, 1e6); }
	static bool RunUntil(State inState, double inSeconds = 600.0)
	{
		return RunFramesUntil([&] { return Mode().GameState() == inState; }, inSeconds, 1e6);
	}

	std::vector<std::pair<State, double>> m_States; // all states so far, and when they began

private:
	std::vector<std::unique_ptr<engine::Connection>> m_Connections;
};
