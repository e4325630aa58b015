#include "engine/core/ClockOverrides.h"
#include "engine/core/SceneObject.h"
#include "game/backend/matchmaking/NMMClientSettings.h"
#include "game/backend/matchmaking/PlayFabLobby.h"
#include "game/backend/party/PartyGroup.h"
#include "game/backend/services/WebBackend.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/text/TextValues.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/match/GlobalStrings.h"

#include "tests/support/FakeHttpServer.h"
#include "tests/support/LogLines.h"
#include "tests/support/Processes.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <atomic>

using testing::AllOf;
using testing::Contains;
using testing::Each;
using testing::HasSubstr;
using testing::Not;

namespace
{

constexpr const char* MATCH = R"({"LobbyId": "lobby", "ServerIPv4": "10.0.0.7", "ServerPort": "27001",
                                  "Ticket": "A-very-secret", "GameMode": "EasyQuickMatch"})";

struct SearchOutcome
{
	PlayFabLobby::Result Result = std::make_shared<ConnectToGameResult>();
	std::vector<FakeHttpServer::Request> Requests;
};

// Runs a search against a fake service that responds to the request for a slot with inStatus, and to the first
// inEmptyAnswers polls with nothing before it names a match.
SearchOutcome SearchMatch(int inStatus, int inEmptyAnswers, const std::vector<std::string>& inParty = {},
                          bool inIsLineBad = false)
{
	engine::ClockOverrides::UseFrameTimeForRealSeconds();
	bool isLost = false;
	const FakeHttpServer service([&](const FakeHttpServer::Request& inRequest) -> FakeHttpServer::Reply {
		isLost = inIsLineBad && !isLost; // every other request loses its response
		if (isLost)
		{
			return {200, "", true};
		}
		if (inRequest.Line.starts_with("DELETE"))
		{
			return {204, ""};
		}
		if (inRequest.Line.starts_with("PUT"))
		{
			return {inStatus, R"({"Status": "Waiting"})"};
		}
		return FakeHttpServer::Reply{200, inEmptyAnswers-- > 0 ? "" : MATCH};
	});
	BackendService::SetCurrent(std::make_unique<WebBackend>(service.Address(), "title"));
	NMMClientSettings::SessionTicket = "session";
	PlayFabLobby::SetGroupToMatchmake(inParty);
	SearchOutcome outcome;
	const engine::TaskHandle search =
	    PlayFabLobby::Instance()->StartTask(PlayFabLobby::QuickJoinMatch2(outcome.Result, "Random"));
	EXPECT_TRUE(RunFramesUntil([&] { return !search.IsRunning(); }, 300.0, 50.0));
	outcome.Requests = service.Requests();
	return outcome;
}

} // namespace

TEST(SearchTest, SearchLeadsToTheServerFromTheMatchmaker)
{
	const LogLines log;
	const SearchOutcome outcome = SearchMatch(200, 2);
	EXPECT_TRUE(outcome.Result->m_IsSuccessful);
	EXPECT_EQ(PlayFabLobby::CurrentLobbyID, "lobby");
	EXPECT_EQ(PlayFabLobby::CurrentServerHostNameIPv4, "10.0.0.7");
	EXPECT_EQ(PlayFabLobby::CurrentServerPort, 27001);
	EXPECT_EQ(PlayFabLobby::CurrentMatchTicket, "A-very-secret");
	EXPECT_TRUE(GameDefs::GameMode::IsCasual()) << "new players get a casual match first, whatever they choose";
	ASSERT_EQ(outcome.Requests.size(), 5u) << "an old request is cancelled first";
	EXPECT_THAT(outcome.Requests[1].Body, AllOf(HasSubstr(R"("GameMode":"Random")"), Not(HasSubstr("Slots"))));
	EXPECT_EQ(outcome.Requests[1].Header("x-authentication-client"), "session");
	EXPECT_THAT(log.All(), Each(Not(HasSubstr("very-secret"))));
}

TEST(SearchTest, LostResponsesDoNotEndASearch)
{
	EXPECT_TRUE(SearchMatch(200, 1, {}, true).Result->m_IsSuccessful);
}

TEST(SearchTest, PartyIsSeatedTogether)
{
	std::string told;
	PlayFabLobby::OnMatchFound.Add([&](const PartyServer& inServer) { told = inServer.ToString(); });
	const SearchOutcome outcome = SearchMatch(200, 0, {"Anna", "Boris \"B\""});
	EXPECT_TRUE(outcome.Result->m_IsSuccessful);
	EXPECT_THAT(outcome.Requests[1].Body, HasSubstr(R"("Slots":[{"PlayerId":"Anna"},{"PlayerId":"Boris \"B\""}])"));
	EXPECT_EQ(told, "10.0.0.7||27001|lobby|A-very-secret") << "the other members receive the server's address";
	EXPECT_FALSE(PlayFabLobby::IsGroupToMatchmakeSet());
}

TEST(SearchTest, PartyMembersAndRejoiningPlayersUseTheModeOfTheirMatch)
{
	engine::ClockOverrides::UseFrameTimeForRealSeconds();
	NMMClientSettings::SessionTicket = "session";
	const struct
	{
		const char* Lobby;
		const char* Mode;
		bool WasCasual; // the last match
		bool IsCasual;
	} matches[] = {
	    {"lobby", "EasyQuickMatch", false, true},
	    {"lobby", "Random", true, false},
	    {"another", "EasyQuickMatch", false, false},
	    {"another", "Random", true, true},
	};
	for (const auto& match : matches)
	{
		std::string found = MATCH;
		DataParsing::Replace(found, "EasyQuickMatch", match.Mode);
		const FakeHttpServer service([&found](const FakeHttpServer::Request&) -> FakeHttpServer::Reply {
			return {200, found};
		});
		BackendService::SetCurrent(std::make_unique<WebBackend>(service.Address(), "title"));
		GameDefs::GameMode::SetIsCasual(match.WasCasual);
		PlayFabLobby::SetServerSettings("10.0.0.7", {}, 27001, match.Lobby, "ticket");
		const engine::TaskHandle asking = PlayFabLobby::Instance()->StartTask(PlayFabLobby::LearnModeOfMatch());
		EXPECT_TRUE(RunFramesUntil([&] { return !asking.IsRunning(); }, 60.0, 50.0));
		EXPECT_EQ(GameDefs::GameMode::IsCasual(), match.IsCasual) << match.Lobby << " " << match.Mode;
	}
}

TEST(SearchTest, RematchSearchGivesUpIfTheBackendKnowsNoRematch)
{
	engine::ClockOverrides::UseFrameTimeForRealSeconds();
	NMMClientSettings::SessionTicket = "session";
	for (const int denials : {1, 100}) // the last match server may request it late
	{
		int left = denials;
		const FakeHttpServer service([&left](const FakeHttpServer::Request&) -> FakeHttpServer::Reply {
			return left-- > 0 ? FakeHttpServer::Reply{404, ""} : FakeHttpServer::Reply{200, MATCH};
		});
		BackendService::SetCurrent(std::make_unique<WebBackend>(service.Address(), "title"));
		const auto result = std::make_shared<ConnectToGameResult>();
		const engine::TaskHandle search = PlayFabLobby::Instance()->StartTask(PlayFabLobby::FollowRematch(result));
		EXPECT_TRUE(RunFramesUntil([&] { return !search.IsRunning(); }, 15.0, 50.0));
		EXPECT_EQ(result->m_IsSuccessful, denials == 1);
		EXPECT_EQ(result->m_ErrorMessage.empty(), denials == 1) << "the player sees an error";
	}
}

TEST(SearchTest, LostCancellationDoesNotEndTheNextSearch)
{
	engine::ClockOverrides::UseFrameTimeForRealSeconds();
	std::atomic<bool> isLost = true;
	int emptyAnswers = 1;
	const FakeHttpServer service([&](const FakeHttpServer::Request& inRequest) -> FakeHttpServer::Reply {
		if (inRequest.Line.starts_with("DELETE"))
		{
			return {204, "", isLost.exchange(false)};
		}
		return {200, inRequest.Line.starts_with("GET") && emptyAnswers-- <= 0 ? MATCH : ""};
	});
	BackendService::SetCurrent(std::make_unique<WebBackend>(service.Address(), "title"));
	NMMClientSettings::SessionTicket = "session";
	PlayFabLobby::ComeAlong();
	PlayFabLobby::StopSearching();
	EXPECT_TRUE(RunFramesUntil([&] { return !isLost; }, 60.0, 50.0));
	const auto result = std::make_shared<ConnectToGameResult>();
	const engine::TaskHandle search =
	    PlayFabLobby::Instance()->StartTask(PlayFabLobby::QuickJoinMatch2(result, "Random"));
	EXPECT_TRUE(RunFramesUntil([&] { return !search.IsRunning(); }, 60.0, 50.0));
	std::string methods;
	for (const FakeHttpServer::Request& request : service.Requests())
	{
		methods += request.Line.substr(0, request.Line.find(' ') + 1);
	}
	EXPECT_EQ(methods, "DELETE DELETE PUT GET GET ");
}

TEST(SearchTest, RefusalOrTimeoutEndsTheSearch)
{
	EXPECT_FALSE(SearchMatch(409, 0).Result->m_IsSuccessful);
	const SearchOutcome late = SearchMatch(200, 100);
	EXPECT_FALSE(late.Result->m_IsSuccessful);
	EXPECT_FALSE(late.Result->m_ErrorMessage.empty());
	EXPECT_EQ(late.Requests.size(), 32u);
}

TEST(TitleDataTest, InvalidRecordKeepsItsOldValueAndAffectsNoOther)
{
	const LogLines log;
	PfGameData::OnGetTitleDataSuccess({{GlobalStrings::SeasonGoldReward, "[20, 50]"},
	                                   {GlobalStrings::AdvisorKeys, R"(["first"])"},
	                                   {GlobalStrings::RankedUnlockVictories, "3"}},
	                                  false);
	PfGameData::OnGetTitleDataSuccess({{GlobalStrings::SeasonGoldReward, R"({"not": "a list"})"},
	                                   {GlobalStrings::AdvisorKeys, "broken"},
	                                   {GlobalStrings::RankedUnlockVictories, "5"}},
	                                  false);
	EXPECT_EQ(PfGameData::SeasonGoldReward, (std::vector<int>{20, 50}));
	EXPECT_EQ(PfGameData::AdvisorKeys, std::vector<std::string>{"first"});
	EXPECT_EQ(PfGameData::RankedUnlockVictories, 5);
	EXPECT_THAT(log.All(), Contains(HasSubstr("SeasonGoldReward")));
}
