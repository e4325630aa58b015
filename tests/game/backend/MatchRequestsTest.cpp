#include "engine/core/ComponentType.h"
#include "engine/core/Scene.h"
#include "game/backend/matchmaking/NMMClientRequests.h"
#include "game/backend/matchmaking/NMMServerSettings.h"
#include "game/backend/services/WebBackend.h"
#include "game/defs/match/TicketProof.h"

#include "game/backend/matchmaking/NMMServerRequestDispatcher.h"
#include "tests/support/FakeHttpServer.h"
#include "tests/support/Processes.h"
#include "tests/support/TestBackend.h"

#include <gtest/gtest.h>

#include <stdexcept>

namespace
{

constexpr const char* TITLE = "ostrane";

class MatchAsker final : public engine::Component
{
};
const engine::Registration<MatchAsker> MATCH_ASKER("MatchAsker");

// Matchmaking requests of a match server and its players, to the real backend code over real HTTP.
class MatchRequestsTest : public testing::Test
{
protected:
	MatchRequestsTest() : m_Asker(engine::SceneObject::Create("Asker").AddComponent<MatchAsker>())
	{
		BackendService::SetCurrent(std::make_unique<WebBackend>(m_Server.Address(), TITLE));
		NMMServerSettings::SecretKey = TestBackend::MATCHMAKING_KEY;
	}
	~MatchRequestsTest() override
	{
		engine::Scenes::Clear();
		BackendService::SetCurrent(nullptr);
	}

	FakeHttpServer::Reply Forward(const FakeHttpServer::Request& inRequest)
	{
		const std::size_t path = inRequest.Line.find(' ') + 1;
		const bool isServer = !inRequest.Header("x-authentication-server").empty();
		const TestBackend::Answer answer = m_Service.Request(
		    inRequest.Line.substr(0, path - 1), inRequest.Line.substr(path, inRequest.Line.find(' ', path) - path),
		    inRequest.Body, isServer ? "X-Authentication-Server" : "X-Authentication-Client",
		    inRequest.Header(isServer ? "x-authentication-server" : "x-authentication-client"));
		const bool isLost = !m_LostAnswer.empty() && inRequest.Line.starts_with(m_LostAnswer);
		m_LostAnswer = isLost ? "" : m_LostAnswer;
		return {answer.Status, answer.Text, isLost};
	}
	void Run(engine::Task inTask)
	{
		const engine::TaskHandle run = m_Asker->StartTask(std::move(inTask));
		EXPECT_TRUE(RunFramesUntil([&] { return !run.IsRunning(); }, 3000.0, 10.0));
	}

	// --- The server ---
	std::string Register(const std::string& inPort)
	{
		const auto result = std::make_shared<NMMRegisterServerResultHolder>();
		Run(NMMServerRequestDispatcher::SendRegisterServerRequest(m_Asker, TITLE, "127.0.0.1", "::1", inPort, "EUWest",
		                                                          "", result));
		EXPECT_TRUE(result->m_Completed && !result->m_Failed);
		return result->m_LobbyId;
	}
	NMMRedeemTicketResultHolder Redeem(const std::string& inLobby, const std::string& inTicket,
	                                   const TestBackend::Player& inPlayer)
	{
		const auto result = std::make_shared<NMMRedeemTicketResultHolder>();
		const std::string proof = TicketProof::WithChannel(TicketProof::Make(inTicket, "1"), "1");
		Run(NMMServerRequestDispatcher::SendRedeemTicketRequest(m_Asker, TITLE, inLobby, proof, inPlayer.Id, result));
		EXPECT_TRUE(result->m_Completed);
		return *result;
	}
	int StatusOf(const std::string& inLobby)
	{
		const auto result = std::make_shared<NMMResultHolder>();
		Run(NMMServerRequestDispatcher::SendGetLobbyRequest(m_Asker, TITLE, inLobby, result));
		EXPECT_EQ(result->m_Failed, result->m_Status != 200);
		return result->m_Status;
	}

	// --- A player ---
	bool Search(const TestBackend::Player& inPlayer, const std::string& inMode)
	{
		const auto result = std::make_shared<NMMResultHolder>();
		Run(NMMClientRequestWrapper::RequestMatchmake(m_Asker, TITLE, inMode, "EUWest", inPlayer.Ticket, {}, result));
		return result->m_Completed && !result->m_Failed;
	}
	NMMLobbyInfoResponseData Poll(const TestBackend::Player& inPlayer)
	{
		const auto result = std::make_shared<NMMGetMatchmakeStatusResult>();
		Run(NMMClientRequestWrapper::CheckMatchmakeStatus(m_Asker, TITLE, inPlayer.Ticket, result));
		EXPECT_TRUE(result->ResultHolder.m_Completed);
		EXPECT_EQ(result->ResultHolder.m_Failed, result->ResultHolder.m_Status != 200);
		return result->ResponseData;
	}

	TestBackend m_Service;
	std::string m_LostAnswer; // drops one response to this HTTP method
	FakeHttpServer m_Server{[this](const FakeHttpServer::Request& inRequest) { return Forward(inRequest); }};
	engine::Ref<MatchAsker> m_Asker;
};

} // namespace

TEST_F(MatchRequestsTest, ServerGetsItsPlayersAndKeepsThemForTheRematch)
{
	const TestBackend::Player anna = m_Service.Login("anna");
	const TestBackend::Player boris = m_Service.Login("boris");
	EXPECT_FALSE(Search(anna, "NoSuchMode"));
	EXPECT_TRUE(Search(anna, "EasyQuickMatch"));
	EXPECT_FALSE(Poll(anna).NamesMatch()) << "there is no server yet";
	const std::string lobby = Register("7001");
	const NMMLobbyInfoResponseData match = Poll(anna);
	ASSERT_TRUE(match.NamesMatch());
	EXPECT_EQ(match.LobbyId, lobby);
	EXPECT_EQ(match.GetIPv4() + ":" + match.ServerPort, "127.0.0.1:7001");

	EXPECT_FALSE(Redeem(lobby, match.Ticket, boris).m_IsValid);
	const NMMRedeemTicketResultHolder seat = Redeem(lobby, match.Ticket, anna);
	EXPECT_TRUE(seat.m_IsValid && !seat.m_Failed);
	EXPECT_EQ(seat.m_GameMode, "EasyQuickMatch");
	EXPECT_EQ(seat.m_Team, match.Ticket.substr(0, 1));

	EXPECT_EQ(StatusOf(lobby), 200);
	const auto gone = std::make_shared<NMMResultHolder>();
	Run(NMMServerRequestDispatcher::SendUnregisterServerRequest(m_Asker, TITLE, lobby, gone));
	EXPECT_TRUE(gone->m_Completed && !gone->m_Failed);
	EXPECT_EQ(StatusOf(lobby), 404);

	const auto rematch = [&](const std::vector<std::string>& inSides) {
		const auto result = std::make_shared<NMMResultHolder>();
		try
		{
			Run(NMMServerRequestDispatcher::SendPutRematchRequest(m_Asker, TITLE, lobby, "EasyQuickMatch", "StripMall",
			                                                      1, 1, {anna.Id}, inSides, result, "EUWest",
			                                                      NMMServerRequestDispatcher::DefaultBuild));
		}
		catch (const std::invalid_argument&)
		{
			EXPECT_TRUE(result->m_Failed);
		}
		EXPECT_TRUE(result->m_Completed) << "the caller is waiting for the result";
		return !result->m_Failed;
	};
	EXPECT_FALSE(rematch({"a", "b"})) << "more sides than players";
	EXPECT_TRUE(rematch({"b"}));
	const std::string spare = Register("7002");
	const NMMRedeemTicketResultHolder next = Redeem(spare, Poll(anna).Ticket, anna);
	EXPECT_TRUE(next.m_IsValid && next.m_ExtraSet);
	EXPECT_EQ(next.m_Team, "B");
	EXPECT_EQ(next.m_Map, "StripMall");
	EXPECT_EQ(next.m_MapRepeatIndex, 1);
}

TEST_F(MatchRequestsTest, LostResponsesToTheServerLoseNoPlayer)
{
	const TestBackend::Player anna = m_Service.Login("anna");
	EXPECT_TRUE(Search(anna, "EasyQuickMatch"));
	m_LostAnswer = "POST";
	const std::string lobby = Register("7001");
	const NMMLobbyInfoResponseData match = Poll(anna);
	EXPECT_EQ(match.LobbyId, lobby);
	EXPECT_TRUE(Redeem(lobby, match.Ticket, anna).m_IsValid);

	const auto wayBack = [&] {
		return m_Service.Call(anna, "Matchmake", {{"LobbyId", lobby}}).Body.at("Status").get<std::string>();
	};
	const auto closed = std::make_shared<NMMResultHolder>();
	m_LostAnswer = "DELETE";
	Run(NMMServerRequestDispatcher::SendCloseLobbyRequest(m_Asker, TITLE, lobby, closed));
	EXPECT_TRUE(closed->m_Completed && !closed->m_Failed);
	EXPECT_EQ(StatusOf(lobby), 404);
	EXPECT_EQ(wayBack(), "Complete") << "the match has only begun";
	Run(NMMServerRequestDispatcher::SendUnregisterServerRequest(m_Asker, TITLE, lobby, closed));
	EXPECT_EQ(wayBack(), "GameNotFound");
}

TEST_F(MatchRequestsTest, CancelledSearchGetsNoSlot)
{
	const TestBackend::Player anna = m_Service.Login("anna");
	EXPECT_TRUE(Search(anna, "EasyQuickMatch"));
	const auto withdrawn = std::make_shared<NMMResultHolder>();
	Run(NMMClientRequestWrapper::DeleteMatchmake(m_Asker, TITLE, anna.Ticket, withdrawn));
	EXPECT_TRUE(withdrawn->m_Completed && !withdrawn->m_Failed);
	Register("7001");
	EXPECT_FALSE(Poll(anna).NamesMatch());
}

TEST(RestRequestTest, RequestDumpOmitsSecrets)
{
	RequestDescription request{.Method = RequestMethod::PUT, .Parameters = {}};
	EXPECT_FALSE(RestRequestConvertor::Convert("https://play.example/v1/x", request)) << "a request without a body";
	request.AddHeader("X-Authentication-Client", "very secret");
	request.AddHeader("X-Authentication-Server", "most secret");
	request.AddHeader("Accept", NMMRequestHelper::ContentType);
	request.AddHeader("X-Other", "unheard of");
	request.AddBody(R"({"GameMode": "GMV"})");
	const auto ready = RestRequestConvertor::Convert("https://play.example/v1/x", request);
	ASSERT_TRUE(ready);
	EXPECT_EQ(NMMRequestHelper::DumpRequest(*ready, true),
	          "Client: URL: https://play.example/v1/x, method: PUT\nBody: {\"GameMode\": \"GMV\"}"
	          "\nX-Authentication-Client: ***\nAccept: application/json\nX-Authentication-Server: ***");
	// A method that the service doesn't support is not sent, but can still be logged.
	EXPECT_EQ(NMMRequestHelper::DumpRequest({RequestMethod::PATCH, "https://play.example"}, false), "Server");
	EXPECT_THROW(EngineWebRequestWrapper(static_cast<RequestMethod>(7), "https://play.example"), std::out_of_range);
}
