#include "engine/core/Application.h"
#include "engine/core/ComponentType.h"
#include "engine/core/SceneObject.h"
#include "engine/net/Connection.h"
#include "engine/net/Network.h"
#include "engine/net/Transport.h"
#include "game/backend/matchmaking/NMMServerSettings.h"
#include "game/backend/matchmaking/PlayFabClientOperations.h"
#include "game/backend/services/WebBackend.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/match/TicketProof.h"
#include "game/net/NetworkSetUp.h"
#include "game/net/schema/BackendEvents.h"
#include "game/net/schema/EventListeners.h"
#include "game/net/schema/NetTemplates.h"
#include "game/server/host/ServerLifetime.h"
#include "game/server/lobby/LobbyRegistration.h"
#include "game/server/roster/ClientManager.h"

#include "tests/support/FakeHttpServer.h"
#include "tests/support/GameServer.h"
#include "tests/support/LocalNetwork.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>

#include <unistd.h>

using testing::HasSubstr;

namespace
{

// Fake backend: knows one ticket for each player, which begins with their side, and returns the same profile for all.
FakeHttpServer::Reply Redeem(const FakeHttpServer::Request& inRequest)
{
	if (inRequest.Body.find("GetPlayerLoadoutsServer") != std::string::npos)
	{
		return {200, R"({"FunctionResult": {"Name": "Anna the Great", "Icon": "7", "RankID": 3}})"};
	}
	for (const char* player : {"Anna", "Boris"})
	{
		const std::string ticket = std::string("A-") + player;
		if (inRequest.Body.find(R"("LobbyId":"lobby")") != std::string::npos &&
		    inRequest.Body.find("\"" + ticket + ".its channel\"") != std::string::npos &&
		    inRequest.Body.find("\"PlayerId\":\"" + std::string(player) + "\"") != std::string::npos)
		{
			return {200, R"({"TicketIsValid": true, "Player": {"PlayerId": ")" + std::string(player) +
			                 R"(", "Team": "A"}, "Lobby": {"GameMode": "EasyQuickMatch", "Extra": null}})"};
		}
	}
	return {200, R"({"TicketIsValid": false})"};
}

class TicketsTest : public testing::Test
{
protected:
	TicketsTest()
	{
		BackendService::SetCurrent(std::make_unique<WebBackend>(m_Service.Address(), "title"));
		NMMServerSettings::SecretKey = "key";
		NMMServerSettings::TitleId = "title";
		NMMServerSettings::LobbyId = "lobby";
		engine::SceneObject::Create("Roster").AddComponent<ClientManager>();
	}

	engine::Connection& Join(const std::string& inPlayer, const std::string& inTicket, const std::string& inLobby)
	{
		NetConnectToken token = GameServer::TokenOf(inPlayer);
		token.MatchmakingTicket = inTicket;
		token.LobbyId = inLobby;
		const auto id = static_cast<std::uint32_t>(m_Connections.size() + 1);
		m_Connections.push_back(
		    std::make_unique<engine::Connection>(id, engine::EndPoint(), std::make_shared<NetConnectToken>(token)));
		m_Connections.back()->SetChannelBinding("its channel");
		ClientManager::Instance()->Connected(*m_Connections.back());
		return *m_Connections.back();
	}

	FakeHttpServer m_Service{Redeem};
	std::vector<std::unique_ptr<engine::Connection>> m_Connections;
};

} // namespace

TEST_F(TicketsTest, PlayersAreAddedOnlyAfterTheirTicketIsConfirmed)
{
	ASSERT_TRUE(LobbyRegistration::IsUsed());
	engine::Connection& anna = Join("Anna", "A-Anna", "lobby");
	EXPECT_EQ(ClientManager::ClientsCount(), 0);
	EXPECT_TRUE(RunFramesUntil([] { return ClientManager::ClientsCount() == 1; }, 20.0));
	const ClientHolder& client = *ClientManager::GetClient("Anna");
	EXPECT_EQ(client.m_MatchmakingSide, MatchmakingSide::SideA);
	EXPECT_EQ(client.m_PlayerName, "Anna the Great") << "the ticket's name replaces that of the token";
	EXPECT_EQ(client.m_PlayerIconID, 7);
	EXPECT_EQ(client.m_RankId, 3);
	EXPECT_EQ(ClientManager::Instance()->RedeemedClientCount, 1);
	EXPECT_TRUE(GameDefs::GameMode::IsEasyCasual());
	EXPECT_THAT(m_Service.Requests()[0].Header("x-authentication-server"), "key");

	// Another player's ticket, an empty one, and one for another lobby.
	Join("Carla", "A-Boris", "lobby");
	Join("Boris", "", "lobby");
	Join("Boris", "A-Boris", "other lobby");
	RunFrames(1.0);
	EXPECT_EQ(ClientManager::ClientsCount(), 1);
	EXPECT_EQ(ClientManager::Instance()->RedeemedClientCount, 1);

	ClientManager::Instance()->Disconnected(anna);
	EXPECT_EQ(ClientManager::Instance()->RedeemedClientCount, 0);
}

TEST_F(TicketsTest, PlayersWaitUntilTheServerKnowsItsLobby)
{
	NMMServerSettings::LobbyId.clear();
	Join("Anna", "A-Anna", "lobby");
	RunFrames(1.0);
	NMMServerSettings::LobbyId = "lobby";
	EXPECT_TRUE(RunFramesUntil([] { return ClientManager::ClientsCount() == 1; }, 20.0));
}

// The client has crashed, and reconnects before its old connection has timed out.
TEST_F(TicketsTest, ReconnectingWithTheSameTicketReplacesTheOldConnection)
{
	Join("Anna", "A-Anna", "lobby");
	EXPECT_TRUE(RunFramesUntil([] { return ClientManager::ClientsCount() == 1; }, 20.0));
	Join("Anna", "A-Boris", "lobby");
	RunFrames(1.0);
	EXPECT_EQ(ClientManager::GetClient("Anna")->m_Connection->Id(), 1u)
	    << "another ticket doesn't replace the connection";

	Join("Anna", "A-Anna", "lobby");
	EXPECT_TRUE(RunFramesUntil([] { return ClientManager::GetClient("Anna")->m_Connection->Id() == 3; }, 20.0));
	EXPECT_EQ(ClientManager::ClientsCount(), 1);
	EXPECT_EQ(ClientManager::Instance()->RedeemedClientCount, 1);
}

// Otherwise matchmaking would keep the empty server for the game mode of that player.
TEST_F(TicketsTest, EmptyServerExitsIfItsPlayerLeftWhileJoining)
{
	engine::SceneObject::Create("Lifetime").AddComponent<ServerLifetime>();
	Join("Anna", "A-Anna", "lobby");
	m_Connections.clear();
	EXPECT_TRUE(RunFramesUntil([] { return ClientManager::HasLostPlayer(); }, 20.0));
	RunFrames(10.0, 1000.0);
	EXPECT_FALSE(engine::Application::IsQuitting()) << "another player may be connecting";
	RunFrames(10.0, 1000.0);
	EXPECT_TRUE(engine::Application::IsQuitting());
}

namespace
{

class AuthorizationReader final : public GlobalEventListener
{
public:
	void OnEvent(PF_RequestAuthorizationEvent& inEvent) override { Shown = inEvent.AuthTicket(); }

	std::string Shown;
};
const engine::Registration<AuthorizationReader> AUTHORIZATION_READER_REGISTRATION("AuthorizationReader");

} // namespace

// Others could read tickets on an open network.
TEST(TicketsOnTheLine, AreProvedWithoutBeingSent)
{
	Processes processes;
	processes.Add("server", [](Board& outBoard) {
		GameServer::Start(outBoard);
		const auto& reader = engine::SceneObject::Create("Reader").AddComponent<AuthorizationReader>();
		std::set<std::string> proofs;
		while (proofs.size() < 2 && RunFramesUntil([] { return ClientManager::ClientsCount() == 1; }, 20.0))
		{
			const ClientHolder& anna = *ClientManager::GetClient("Anna");
			EXPECT_THAT(anna.m_MatchmakeTicket, testing::Not(HasSubstr("secret")));
			EXPECT_EQ(anna.m_MatchmakingSide, MatchmakingSide::SideB);
			const std::string shown =
			    TicketProof::WithChannel(anna.m_MatchmakeTicket, anna.m_Connection->ChannelBinding());
			EXPECT_TRUE(TicketProof::Verify("B-secret", shown));
			EXPECT_TRUE(proofs.insert(anna.m_MatchmakeTicket).second) << "each proof is valid for one connection";
			EXPECT_TRUE(RunFramesUntil([&] { return reader.Shown == anna.m_MatchmakeTicket; }, 20.0)) << reader.Shown;
			outBoard.Write("visit", static_cast<double>(proofs.size()));
			EXPECT_TRUE(RunFramesUntil([] { return ClientManager::ClientsCount() == 0; }, 20.0));
		}
		EXPECT_EQ(proofs.size(), 2u);
	});
	processes.Add("Anna", [](Board& outBoard) {
		NetConnectToken token = GameServer::TokenOf("Anna");
		token.MatchmakingTicket = "B-secret";
		for (int visit = 1; visit <= 2; ++visit)
		{
			GameServer::Visitor& visitor = GameServer::Visitor::Join(outBoard, token);
			EXPECT_EQ(visitor.Outcome(), "connected");
			visitor.StartTask(PlayFabClientOperations::Authenticate(token.MatchmakingTicket, token.PlayFabId));
			EXPECT_TRUE(RunFramesUntil([&] { return outBoard.ReadNumber("visit") == visit; }, 20.0));
			visitor.Leave();
		}
	});
	processes.Run();
}

namespace
{

class ChatReader final : public GlobalEventListener
{
public:
	void OnEvent(PF_ChatMessageEvent&) override { ++Count; }

	int Count = 0;
};
const engine::Registration<ChatReader> CHAT_READER_REGISTRATION("ChatReader");

} // namespace

// Otherwise a stranger, or a man in the middle, would see all positions until the backend has rejected the ticket.
TEST(TicketsOnTheLine, ClientsTakeNoPartInTheMatchBeforeTheirTicketIsConfirmed)
{
	Processes processes;
	processes.Add("server", [](Board& outBoard) {
		const FakeHttpServer service([](const FakeHttpServer::Request&) {
			// For both the ticket and the profile.
			return FakeHttpServer::Reply{200, R"({"TicketIsValid": true, "Player": {"PlayerId": "Anna", "Team": "A"},
			                                      "Lobby": {"GameMode": "TEST", "Extra": null},
			                                      "FunctionResult": {"Name": "Anna", "Icon": "7", "RankID": 3}})"};
		});
		BackendService::SetCurrent(std::make_unique<WebBackend>(service.Address(), "title"));
		NMMServerSettings::SecretKey = "key";
		GameServer::Start(outBoard);
		engine::Network::Instantiate(NetTemplates::NetTargetState);
		const auto& chat = engine::SceneObject::Create("Chat").AddComponent<ChatReader>();
		const auto chatUntil = [&](const std::string& inNote) {
			return RunFramesUntil(
			    [&] {
				    engine::Network::Send(PF_ChatMessageEvent::Create(engine::EventTargets::AllClients));
				    return outBoard.Has(inNote);
			    },
			    30.0);
		};
		EXPECT_TRUE(chatUntil("has waited"));
		EXPECT_EQ(chat.Count, 0) << "the server has handled a stranger's event";
		NMMServerSettings::LobbyId = "lobby"; // now the server can check the ticket
		EXPECT_TRUE(chatUntil("has joined"));
	});
	processes.Add("Anna", [](Board& outBoard) {
		const auto& chat = engine::SceneObject::Create("Chat").AddComponent<ChatReader>();
		EXPECT_EQ(GameServer::Visitor::Join(outBoard, GameServer::TokenOf("Anna")).Outcome(), "connected");
		engine::Network::Send(PF_ChatMessageEvent::Create(engine::EventTargets::OnlyServer));
		RunFrames(1.0);
		EXPECT_TRUE(engine::Network::Entities().empty());
		EXPECT_EQ(chat.Count, 0);
		outBoard.Write("has waited", "");
		EXPECT_TRUE(RunFramesUntil([&] { return !engine::Network::Entities().empty() && chat.Count > 0; }, 20.0));
		outBoard.Write("has joined", "");
	});
	processes.Run();
}

// It has a connection to each end, and forwards all contents.
TEST(TicketsOnTheLine, ManInTheMiddleCannotForwardTheProof)
{
	Processes processes;
	processes.Add("server", [](Board& outBoard) {
		GameServer::Start(outBoard);
		EXPECT_TRUE(RunFramesUntil([] { return ClientManager::ClientsCount() == 1; }, 20.0));
		const ClientHolder& anna = *ClientManager::GetClient("Anna");
		EXPECT_EQ(anna.m_MatchmakingSide, MatchmakingSide::SideB);
		const std::string shown = TicketProof::WithChannel(anna.m_MatchmakeTicket, anna.m_Connection->ChannelBinding());
		EXPECT_FALSE(TicketProof::Verify("B-secret", shown));
		outBoard.Write("done", "");
	});
	processes.AddHelper("man in the middle", [](Board& outBoard) {
		using engine::Transport;
		using engine::TransportEvent;
		const auto port = static_cast<std::uint16_t>(std::stoi(outBoard.WaitFor("port")));
		const auto toClient = Transport::Open({engine::EndPoint::LOOPBACK, 0, {}}, 1, true);
		const auto toServer = Transport::Open({}, 1, false);
		outBoard.Write("other port", toClient->LocalEndPoint().Port);
		while (true)
		{
			while (const std::optional<TransportEvent> event = toClient->Poll())
			{
				event->What == TransportEvent::Kind::Connected
				    ? toServer->Connect({engine::EndPoint::LOOPBACK, port, {}})
				    : toServer->Send(0, event->Bytes);
			}
			while (const std::optional<TransportEvent> event = toServer->Poll())
			{
				if (event->What == TransportEvent::Kind::Received)
				{
					toClient->Send(0, event->Bytes);
				}
			}
			usleep(1000);
		}
	});
	processes.Add("Anna", [](Board& outBoard) {
		SetUpNetwork();
		NetConnectToken token = GameServer::TokenOf("Anna");
		token.MatchmakingTicket = "B-secret";
		engine::Network::Connect(LocalNetwork::StartClient(outBoard, "other port"),
		                         std::make_shared<NetConnectToken>(token));
		RunFramesUntilWritten(outBoard, "done");
	});
	processes.Run();
}

TEST_F(TicketsTest, ClosedLobbyIsUnregisteredWhenTheServerQuits)
{
	engine::SceneObject::Create("Registration").AddComponent<LobbyRegistration>();
	LobbyRegistration::Close();
	LobbyRegistration::CloseAtEnd();
	ASSERT_EQ(m_Service.Requests().size(), 1u);
	EXPECT_THAT(m_Service.Requests()[0].Line, HasSubstr("DELETE /v1/title/lobby/lobby "));
}

TEST_F(TicketsTest, UnreachableServiceAdmitsNoPlayers)
{
	BackendService::SetCurrent(std::make_unique<WebBackend>("http://127.0.0.1:1", "title"));
	Join("Anna", "A-Anna", "lobby");
	RunFrames(1.0);
	EXPECT_EQ(ClientManager::ClientsCount(), 0);
}
