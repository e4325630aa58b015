#include "game/defs/match/NetHashLoader.h"
#include "game/defs/match/TicketProof.h"
#include "tests/support/ChangedContent.h"
#include "tests/support/LogLines.h"
#include "tests/support/TestBackend.h"
#include "tests/support/TestClock.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <climits>
#include <map>
#include <set>

using service::Account;
using service::Document;

namespace
{

class MatchmakingTest : public testing::Test
{
protected:
	using Player = TestBackend::Player;

	TestBackend::Answer AsServer(const std::string& inMethod, const std::string& inPath, const Document& inBody = {})
	{
		return m_Backend.Request(inMethod, "/v1/ostrane/" + inPath, inBody.is_null() ? "" : inBody.dump(),
		                         "X-Authentication-Server", TestBackend::MATCHMAKING_KEY);
	}
	TestBackend::Answer AsPlayer(const Player& inPlayer, const std::string& inMethod, const std::string& inPath,
	                             const Document& inBody = {})
	{
		return m_Backend.Request(inMethod, "/v1/ostrane/" + inPath, inBody.is_null() ? "" : inBody.dump(),
		                         "X-Authentication-Client", inPlayer.Ticket);
	}

	// Requests a lobby as a server does until it gets a response. Returns the lobby's ID.
	std::string AskForLobby(int inPort, const char* inAddress = "127.0.0.1", const char* inMode = "")
	{
		const Document server = {{"Build", "Test12"},       {"GameMode", inMode},  {"Region", "EUWest"},
		                         {"ServerIPv4", inAddress}, {"ServerIPv6", "::1"}, {"ServerPort", inPort}};
		return AsServer("POST", "lobby", server).Body.value("LobbyId", "");
	}
	std::string Register(int inPort)
	{
		const std::string lobby = AskForLobby(inPort);
		EXPECT_EQ(AsServer("GET", "lobby/" + lobby).Status, 200);
		return lobby;
	}
	int Search(const Player& inPlayer, const std::string& inMode, const Document& inSlots = {})
	{
		Document request = {{"Build", "Test12"}, {"GameMode", inMode}, {"Region", "EUWest"}};
		if (!inSlots.is_null())
		{
			request["Slots"] = inSlots;
		}
		return AsPlayer(inPlayer, "PUT", "matchmaking", request).Status;
	}
	Document Poll(const Player& inPlayer) { return AsPlayer(inPlayer, "GET", "matchmaking").Body; }
	Document Redeem(const std::string& inLobby, const Player& inPlayer, const std::string& inTicket)
	{
		const std::string proof = TicketProof::WithChannel(TicketProof::Make(inTicket, "1"), "1");
		return AsServer("POST", "matchmaking/redeem_ticket",
		                {{"LobbyId", inLobby}, {"Ticket", proof}, {"PlayerId", inPlayer.Id}})
		    .Body;
	}
	// Returns what a party leader shares about the match that was found.
	static std::string ServerRecord(const Document& inMatch)
	{
		return "127.0.0.1|::1|7001|" + inMatch.at("LobbyId").get<std::string>() + "|" +
		       inMatch.at("Ticket").get<std::string>();
	}
	// The party's ID is 0123456.
	void FormParty(const Player& inLeader, const Player& inMember)
	{
		const Document party = {{"PrelobbyId", "0123456"}, {"Category", "Casual"}};
		m_Backend.Run(inLeader, "CreatePrelobbyB", party);
		m_Backend.Run(inMember, "JoinPrelobby", party);
	}
	// Puts the player into a match of their own. Returns its lobby.
	std::string Enter(const Player& inPlayer, const std::string& inMode)
	{
		Register(7000);
		EXPECT_EQ(Search(inPlayer, inMode), 200);
		const Document match = Poll(inPlayer);
		EXPECT_TRUE(Redeem(match.at("LobbyId"), inPlayer, match.at("Ticket")).value("TicketIsValid", false));
		return match.at("LobbyId");
	}
	void Wait(service::Milliseconds inTime)
	{
		m_Backend.Pass(inTime);
		m_Backend.Tick();
	}
	Document Report(const Player& inPlayer, const std::string& inLobby, const char* inFunction, bool inIsWon)
	{
		return m_Backend.RunAsServer(inFunction, {{"PlayerId", inPlayer.Id},
		                                          {"LobbyId", inLobby},
		                                          {"Won", inIsWon},
		                                          {"Stats", {{"Kills", 3}, {"FavoriteCharacter", {{"1", 1}}}}}});
	}

	TestBackend m_Backend;
};

} // namespace

TEST_F(MatchmakingTest, PlayersAreSeatedOnOneServerAndFillBothSides)
{
	const auto early = m_Backend.Login("early");
	EXPECT_EQ(Search(early, "EasyQuickMatch", Document::array({{{"PlayerId", early.Id}}})), 200);
	EXPECT_TRUE(Poll(early).is_null());
	m_Backend.Restart(); // a restart must go unnoticed
	const std::string lobby = Register(7001);
	const std::string spare = Register(7002);
	EXPECT_EQ(Poll(early).at("LobbyId"), lobby); // waiting players come first
	m_Backend.Restart();

	std::map<std::string, int> sides;
	for (int i = 0; i < 7; ++i)
	{
		Wait(2 * service::SECOND); // later players must not get the other server
		AsServer("GET", "lobby/" + lobby);
		AsServer("GET", "lobby/" + spare);
		const auto player = m_Backend.Login("player" + std::to_string(i));
		EXPECT_EQ(Search(player, "EasyQuickMatch"), 200);
		const Document match = Poll(player);
		EXPECT_EQ(match.at("LobbyId"), lobby);
		EXPECT_EQ(match.at("ServerPort"), "7001");
		const Document seat = Redeem(lobby, player, match.at("Ticket"));
		EXPECT_EQ(seat.at("Lobby").at("GameMode"), "EasyQuickMatch");
		EXPECT_EQ(match.at("Ticket").get<std::string>().substr(0, 2),
		          seat.at("Player").at("Team").get<std::string>() + "-");
		++sides[seat.at("Player").at("Team")];
	}
	EXPECT_EQ(std::max(sides["A"], sides["B"]), 4);
	const auto ninth = m_Backend.Login("ninth");
	EXPECT_EQ(Search(ninth, "EasyQuickMatch"), 200);
	EXPECT_EQ(Poll(ninth).at("ServerPort"), "7002");
}

// While the host updates the match servers one machine at a time. The backend is always first.
TEST_F(MatchmakingTest, PlayersGetServersOfTheirNetworkProtocol)
{
	const std::string current = NetHashLoader::LoadHashFromResource();
	const auto search = [this](const char* inName, const std::string& inNetHash) {
		m_Backend.SetHeader(NetHashLoader::Header, inNetHash);
		const Player player = m_Backend.Login(inName);
		EXPECT_EQ(Search(player, "EasyQuickMatch"), 200);
		return player;
	};
	const auto portOf = [this](const Player& inPlayer) {
		const Document match = Poll(inPlayer);
		return match.is_null() ? "" : match.at("ServerPort").get<std::string>();
	};
	const auto open = [this](int inPort, const std::string& inNetHash) {
		m_Backend.SetHeader(NetHashLoader::Header, inNetHash);
		return Register(inPort);
	};
	const std::string old = open(7001, "old");
	const Player early = search("early", current);
	EXPECT_EQ(portOf(early), "") << "no server has been updated yet";
	const std::string updated = open(7002, current);
	EXPECT_EQ(portOf(early), "7002");
	EXPECT_EQ(portOf(search("late", "old")), "7001");
	EXPECT_NE(portOf(search("ancient", "")), "") << "any server tells the player to update";

	AsServer("DELETE", "lobby/" + old); // its match begins
	const Player waiting = search("waiting", "old");
	m_Backend.Restart();
	EXPECT_EQ(portOf(waiting), "") << "the last old server is busy";
	AsServer("DELETE", "lobby/" + old); // its match is over
	std::vector<std::string> ports;
	for (int i = 0; i < 8; ++i)
	{
		Wait(10 * service::SECOND);
		AsServer("GET", "lobby/" + updated);
		ports.push_back(portOf(waiting));
	}
	EXPECT_EQ(ports.front(), "") << "the old server restarts for its next match";
	EXPECT_EQ(ports.back(), "7002") << "it did not come back, so the player has to update";
}

TEST_F(MatchmakingTest, ServerOfOneModeGetsNoOtherMatches)
{
	AskForLobby(7001, "127.0.0.1", "Tutorial");
	const auto anna = m_Backend.Login("anna");
	Search(anna, "EasyQuickMatch");
	EXPECT_TRUE(Poll(anna).is_null());
	Search(anna, "Tutorial");
	EXPECT_EQ(Poll(anna).value("ServerPort", ""), "7001");
}

TEST_F(MatchmakingTest, BuildsUnderTestNeedTheirToken)
{
	const auto ask = [this](const char* inToken) {
		return m_Backend.Request("GET", "/v1/build/104", "", "X-Authentication-Builds", inToken).Status;
	};
	EXPECT_EQ(ask(""), 200);
	setenv("HEIST_BUILDS_TOKEN", "secret", 1);
	EXPECT_EQ(ask(""), 403);
	EXPECT_EQ(ask("secret"), 200);
	unsetenv("HEIST_BUILDS_TOKEN");
}

TEST_F(MatchmakingTest, OutdatedLeaderIsToldToUpdateInsteadOfTheUpdatedMember)
{
	const std::string current = NetHashLoader::LoadHashFromResource();
	const Player leader = m_Backend.Login("leader");
	const Player member = m_Backend.Login("member");
	FormParty(leader, member);
	for (const std::string& netHash : {std::string("old"), current})
	{
		m_Backend.SetHeader(NetHashLoader::Header, netHash);
		Register(netHash == current ? 7002 : 7001);
		m_Backend.Call(netHash == current ? member : leader, "GetSharedGroupData", {{"SharedGroupId", "0123456"}});
	}
	m_Backend.Service().ReloadCaches(); // as after a failed request
	m_Backend.SetHeader(NetHashLoader::Header, "old");
	EXPECT_EQ(Search(leader, "EasyQuickMatch", {{{"PlayerId", leader.Id}}, {{"PlayerId", member.Id}}}), 200);
	EXPECT_EQ(Poll(leader).at("ServerPort"), "7002");
}

TEST_F(MatchmakingTest, UsageIsLogged)
{
	const LogLines log;
	m_Backend.Tick();
	EXPECT_TRUE(log.All().empty()) << "nobody plays";
	Enter(m_Backend.Login("gone"), "Tutorial"); // the next server replaces this one
	Enter(m_Backend.Login("playing"), "Tutorial");
	m_Backend.SetHeader(NetHashLoader::Header, "old");
	Register(7001);
	AsServer("DELETE", "lobby/" + Register(7002)); // closed by its host
	m_Backend.SetHeader(NetHashLoader::Header, NetHashLoader::LoadHashFromResource());
	const Player waiting = m_Backend.Login("waiting");
	m_Backend.Call(waiting, "GetSharedGroupData", {{"SharedGroupId", "waitingFriendRequests"}});
	EXPECT_EQ(Search(waiting, "EasyQuickMatch"), 200);
	m_Backend.Tick();
	ASSERT_EQ(log.All().size(), 1u);
	EXPECT_TRUE(
	    log.All()[0].starts_with("Players: 2 (1 waiting), matches: 1, idle servers: 1 (1 outdated), processor: "))
	    << log.All()[0];
}

TEST_F(MatchmakingTest, TicketsAreValidForOnePlayerInOneLobby)
{
	const auto anna = m_Backend.Login("anna");
	const auto boris = m_Backend.Login("boris");
	const std::string lobby = Register(7001);
	Search(anna, "EasyQuickMatch");
	const std::string ticket = Poll(anna).at("Ticket");
	EXPECT_FALSE(Redeem(lobby, boris, ticket).at("TicketIsValid"));
	EXPECT_FALSE(Redeem(Register(7002), anna, ticket).at("TicketIsValid"));
	EXPECT_FALSE(Redeem(lobby, anna, ticket + "x").at("TicketIsValid"));
	// An eavesdropper has her proof, but a connection with other keys.
	const std::string proof = TicketProof::Make(ticket, "1");
	for (const std::string& read : {TicketProof::WithChannel(proof, "2"), TicketProof::WithChannel(proof, ""), proof})
	{
		const Document request = {{"LobbyId", lobby}, {"Ticket", read}, {"PlayerId", anna.Id}};
		EXPECT_FALSE(AsServer("POST", "matchmaking/redeem_ticket", request).Body.at("TicketIsValid")) << read;
	}
	EXPECT_TRUE(Redeem(lobby, anna, ticket).at("TicketIsValid"));
	EXPECT_TRUE(Poll(anna).is_null()); // a new search would be for another match
	EXPECT_EQ(AsServer("DELETE", "lobby/" + lobby).Status, 204);
	m_Backend.Restart();
	Wait(3 * service::MINUTE);
	EXPECT_TRUE(Redeem(lobby, anna, ticket).at("TicketIsValid")); // reconnects after a lost connection
	EXPECT_EQ(m_Backend.Request("POST", "/v1/ostrane/lobby", "{}", "X-Authentication-Server", "guess").Status, 403);
	EXPECT_EQ(m_Backend.Request("POST", "/v1/ostrane/lobby", "{}").Status, 403);
}

TEST_F(MatchmakingTest, IdleLobbiesAndSearchesExpire)
{
	const auto anna = m_Backend.Login("anna");
	const std::string lobby = Register(7001);
	Search(anna, "EasyQuickMatch");
	for (int i = 0; i < 4; ++i)
	{
		Wait(8 * service::SECOND);
		EXPECT_EQ(AsServer("GET", "lobby/" + lobby).Status, 200);
	}
	EXPECT_TRUE(Poll(anna).is_null());
	EXPECT_EQ(AsServer("GET", "lobby/" + lobby).Body.at("GameMode"), "");
	Wait(16 * service::SECOND);
	EXPECT_EQ(AsServer("GET", "lobby/" + lobby).Status, 404);

	// A new server at the same address ends the old one's lobby.
	const std::string lost = Register(7001);
	AskForLobby(7001, "127.0.0.2");
	EXPECT_EQ(AsServer("GET", "lobby/" + lost).Status, 200);
	Register(7001);
	EXPECT_EQ(AsServer("GET", "lobby/" + lost).Status, 404);
	Wait(16 * service::SECOND);

	Search(anna, "EasyQuickMatch");
	Wait(21 * service::SECOND); // her client doesn't poll
	const std::string idle = Register(7002);
	EXPECT_EQ(AsServer("GET", "lobby/" + idle).Body.at("GameMode"), "");
	EXPECT_EQ(Poll(anna).at("LobbyId"), idle) << "she has returned, and keeps her search";
	AsServer("DELETE", "lobby/" + idle);

	Search(anna, "EasyQuickMatch");
	EXPECT_EQ(AsPlayer(anna, "GET", "matchmaking").Status, 200);
	Wait(6 * service::MINUTE); // her client was closed
	EXPECT_EQ(AsPlayer(anna, "GET", "matchmaking").Status, 404);
}

// Otherwise the database and the memory would grow with each match.
TEST_F(MatchmakingTest, MatchesAreDeletedHalfAnHourAfterTheirEnd)
{
	const auto anna = m_Backend.Login("anna");
	const auto countStored = [&] {
		service::Rows rows =
		    m_Backend.Service().Data.Query("SELECT (SELECT COUNT(*) FROM lobbies) + (SELECT COUNT(*) FROM seats)");
		return rows.Next() ? rows.Number(0) : -1;
	};
	for (const auto& [hasQuit, minutes] : {std::pair(true, 30), {false, 60}}) // servers can crash
	{
		const std::string lobby = Enter(anna, "EasyQuickMatch");
		AsServer("DELETE", "lobby/" + lobby); // the match begins
		if (hasQuit)
		{
			AsServer("DELETE", "lobby/" + lobby);
		}
		for (const bool isLate : {false, true})
		{
			Wait((isLate ? 2 : minutes - 1) * service::MINUTE);
			m_Backend.Restart();
			EXPECT_EQ(m_Backend.Service().Matches.Find(lobby) == nullptr, isLate);
			EXPECT_EQ(countStored(), isLate ? 0 : 2);
		}
	}
}

TEST_F(MatchmakingTest, RepeatedLobbyRequestKeepsTheSeatedPlayers)
{
	const auto anna = m_Backend.Login("anna");
	const std::string lobby = AskForLobby(7001);
	Search(anna, "EasyQuickMatch");
	m_Backend.Restart(); // so the response was lost
	EXPECT_EQ(AskForLobby(7001), lobby);
	EXPECT_EQ(Poll(anna).at("LobbyId"), lobby);
	EXPECT_NE(AskForLobby(7002), lobby);
	// A server that has admitted a player has received the response. So the next request from there is another
	// server's.
	Redeem(lobby, anna, Poll(anna).at("Ticket"));
	EXPECT_NE(AskForLobby(7001), lobby);
	const std::string outdated = AskForLobby(7003);
	m_Backend.SetHeader(NetHashLoader::Header, "updated");
	EXPECT_NE(AskForLobby(7003), outdated);
}

// Its port may be closed by a firewall.
TEST_F(MatchmakingTest, NextSearchAvoidsAServerThatThePlayerCouldNotReach)
{
	Register(7000);
	Register(7001);
	const auto anna = m_Backend.Login("anna");
	std::set<std::string> ports;
	for (int i = 0; i < 2; ++i)
	{
		Search(anna, "EasyQuickMatch");
		ports.insert(Poll(anna).at("ServerPort"));
		AsPlayer(anna, "DELETE", "matchmaking");
		m_Backend.Service().ReloadCaches(); // as after a failed request
	}
	EXPECT_EQ(ports.size(), 2u);
}

// Each of them has a slot there while the other one searches again.
TEST_F(MatchmakingTest, PlayersDoNotKeepEachOtherOnAServerThatNobodyCanReach)
{
	Register(7000);
	Register(7001);
	const auto anna = m_Backend.Login("anna");
	const auto boris = m_Backend.Login("boris");
	const auto search = [&](const Player& inPlayer) -> std::string {
		Search(inPlayer, "EasyQuickMatch");
		return Poll(inPlayer).at("ServerPort");
	};
	const std::string unreachable = search(anna);
	Wait(5 * service::SECOND);
	EXPECT_EQ(search(boris), unreachable);
	Wait(9 * service::SECOND);
	EXPECT_NE(search(anna), unreachable);
	EXPECT_NE(search(boris), unreachable);
}

TEST_F(MatchmakingTest, ModesAreUnlockedByStoredProgress)
{
	const auto rookie = m_Backend.Login("rookie");
	const auto veteran = m_Backend.Login("veteran");
	m_Backend.Change(veteran, [](Account& inAccount) {
		inAccount.SetStatistic("VictoriesGlobalCounter", 3);
		inAccount.SetNumber("EasyQuickMatchesCount", 3);
	});
	EXPECT_EQ(Search(rookie, "Random"), 409);
	EXPECT_EQ(Search(rookie, "STRESS_TEST"), 409);
	// Developers try single maps, on their own title.
	const Document trial = {{"Build", "Test12"}, {"GameMode", "MRB"}, {"Region", "EUWest"}};
	const auto tryOut = [&](const std::string& inTitle) {
		return m_Backend
		    .Request("PUT", "/v1/" + inTitle + "/matchmaking", trial.dump(), "X-Authentication-Client", rookie.Ticket)
		    .Status;
	};
	EXPECT_EQ(tryOut("ostrane"), 409);
	EXPECT_EQ(tryOut("ostrane-dev"), 200);
	for (const char* name : {"Build", "Region"})
	{
		Document request = {{"Build", "Test12"}, {"GameMode", "EasyQuickMatch"}, {"Region", "EUWest"}};
		request[name] = std::string(60'000, 'x');
		EXPECT_EQ(AsPlayer(rookie, "PUT", "matchmaking", request).Status, 409) << "the backend would store it";
	}
	for (const std::string& netHash : {std::string(5000, 'x'), std::string("\xFF")})
	{
		m_Backend.SetHeader(NetHashLoader::Header, netHash);
		EXPECT_EQ(Search(rookie, "EasyQuickMatch"), 409) << "the backend would store it";
	}
	m_Backend.SetHeader(NetHashLoader::Header, "");
	EXPECT_EQ(Search(rookie, "EasyQuickMatch"), 200);
	// The client may not know yet that the player has played the easy matches.
	EXPECT_EQ(Search(veteran, "EasyQuickMatch"), 200);
	AsPlayer(rookie, "DELETE", "matchmaking");
	EXPECT_EQ(AsServer("GET", "lobby/" + Register(7001)).Body.at("GameMode"), "CASUAL_RANDOM");
	EXPECT_EQ(Search(veteran, "Random"), 200);
	EXPECT_EQ(Search(veteran, "Random", Document::array({{{"PlayerId", rookie.Id}}})), 409);
	const Document party = {{"PrelobbyId", "1234567"}, {"Category", "Ranked"}};
	EXPECT_EQ(m_Backend.Run(rookie, "CreatePrelobbyB", party), TestBackend::REFUSED);
	EXPECT_EQ(m_Backend.Run(veteran, "CreatePrelobbyB", party).at("Result"), 1);
	EXPECT_EQ(m_Backend.Run(rookie, "JoinPrelobby", party).at("Result"), 4);
	m_Backend.Change(rookie, [](Account& inAccount) { inAccount.SetStatistic("VictoriesGlobalCounter", 3); });
	EXPECT_EQ(m_Backend.Run(rookie, "JoinPrelobby", party).at("Result"), 1);
	EXPECT_EQ(AsPlayer(veteran, "DELETE", "matchmaking").Status, 204);
	EXPECT_EQ(AsPlayer(veteran, "DELETE", "matchmaking").Status, 204);
}

TEST_F(MatchmakingTest, PartyStaysTogether)
{
	const auto leader = m_Backend.Login("leader");
	const auto member = m_Backend.Login("member");
	const auto stranger = m_Backend.Login("stranger");
	const std::string id = "0" + AsPlayer(leader, "POST", "prelobby").Body.at("Id").get<std::string>();
	const auto join = [&](const Player& inPlayer) {
		return m_Backend.Run(inPlayer, "JoinPrelobby",
		                     {{"PrelobbyId", id}, {"PlayerData", "x,y,1"}, {"HasRanked", "1"}});
	};
	EXPECT_EQ(join(member).at("Result"), 0);
	const Document created = m_Backend.Run(leader, "CreatePrelobbyB",
	                                       {{"PrelobbyId", id}, {"PlayerData", "me,Boss,99"}, {"Category", "Casual"}});
	EXPECT_EQ(created.at("Result"), 1);
	EXPECT_EQ(join(member).at("Result"), 1);

	m_Backend.Restart(); // parties must survive a restart
	const auto look = [&](const Player& inPlayer) {
		return m_Backend.Call(inPlayer, "GetSharedGroupData", {{"SharedGroupId", id}, {"GetMembers", true}}).Body;
	};
	EXPECT_EQ(look(member).at("Members"), Document({leader.Id, member.Id}));
	EXPECT_EQ(look(member).at("Data").at(leader.Id).at("Value"), leader.Id + "," + leader.Id + ",17,0,0");
	EXPECT_TRUE(look(stranger).at("Data").empty());

	Register(7001);
	const Document slots = Document::array({{{"PlayerId", leader.Id}}, {{"PlayerId", member.Id}}});
	EXPECT_EQ(Search(member, "EasyQuickMatch", slots), 409) << "only the leader starts the search";
	EXPECT_EQ(Search(leader, "EasyQuickMatch", slots), 200);
	const Document match = Poll(leader);
	const Document place = Poll(member);
	EXPECT_EQ(place.at("LobbyId"), match.at("LobbyId"));
	EXPECT_EQ(place.at("Ticket").get<std::string>().front(), match.at("Ticket").get<std::string>().front());
	const auto write = [&](const Player& inPlayer, const std::string& inServer) {
		return m_Backend
		    .Call(inPlayer, "UpdateSharedGroupData", {{"SharedGroupId", id}, {"Data", {{"Server", inServer}}}})
		    .Status;
	};
	const std::string server = ServerRecord(match);
	EXPECT_EQ(write(leader, "6.6.6.6|::1|7001|x|y"), 403); // other servers are refused
	EXPECT_EQ(write(member, server), 403);
	EXPECT_EQ(write(leader, server), 200);
	EXPECT_EQ(look(leader).at("Data").at("Server").at("Value"), server);
	// The member gets a ticket of their own, which admits no other player.
	EXPECT_EQ(look(member).at("Data").at("Server").at("Value"), ServerRecord(place));
	EXPECT_FALSE(Redeem(match.at("LobbyId"), leader, place.at("Ticket")).at("TicketIsValid"));

	EXPECT_EQ(m_Backend.Run(member, "ClosePrelobby", {{"PrelobbyId", id}}), TestBackend::REFUSED);
	EXPECT_TRUE(
	    m_Backend
	        .Run(leader, "RemoveUserPrelobby", {{"PrelobbyId", id}, {"ToDeleteUser", member.Id}, {"ToDeleteKey", 1}})
	        .is_null());
	EXPECT_TRUE(look(member).at("Members").empty());
}

TEST_F(MatchmakingTest, PartyStartsWithoutLeaversAndReportsItToLatecomers)
{
	const auto leader = m_Backend.Login("leader");
	const auto gone = m_Backend.Login("gone");
	const auto late = m_Backend.Login("late");
	const Document parameters = {{"PrelobbyId", "0123456"}, {"Category", "Casual"}};
	m_Backend.Run(leader, "CreatePrelobbyB", parameters);
	m_Backend.Run(gone, "JoinPrelobby", parameters);
	m_Backend.Run(gone, "LeavePrelobby", parameters);
	Register(7001);
	EXPECT_EQ(Search(leader, "EasyQuickMatch", Document::array({{{"PlayerId", leader.Id}}, {{"PlayerId", gone.Id}}})),
	          200);
	EXPECT_EQ(AsPlayer(gone, "GET", "matchmaking").Status, 404);

	const Document match = {{"SharedGroupId", "0123456"}, {"Data", {{"Server", ServerRecord(Poll(leader))}}}};
	EXPECT_EQ(m_Backend.Call(leader, "UpdateSharedGroupData", match).Status, 200);
	const auto joinAfterAMinute = [&] {
		Wait(service::MINUTE + service::SECOND);
		return m_Backend.Run(late, "JoinPrelobby", parameters).at("Result").get<int>();
	};
	EXPECT_EQ(joinAfterAMinute(), 2) << "the leader is playing, and doesn't update the party";
	EXPECT_EQ(joinAfterAMinute(), 0);
}

TEST_F(MatchmakingTest, FriendWhoJoinsJustBeforeTheSearchComesAlong)
{
	const auto leader = m_Backend.Login("leader");
	const auto last = m_Backend.Login("last");
	FormParty(leader, last);
	const auto write = [&](const Document& inData) {
		m_Backend.Call(leader, "UpdateSharedGroupData", {{"SharedGroupId", "0123456"}, {"Data", inData}});
	};
	write({{"Status", "MatchSearch"}});
	Register(7001);
	const Document known =
	    Document::array({{{"PlayerId", leader.Id}}}); // the leader's client has not read the party again
	EXPECT_EQ(Search(leader, "EasyQuickMatch", known), 200);
	const Document match = Poll(leader);
	ASSERT_FALSE(Poll(last).is_null());
	EXPECT_EQ(Poll(last).at("LobbyId"), match.at("LobbyId"));

	write({{"Server", ServerRecord(match)}});
	EXPECT_TRUE(Redeem(match.at("LobbyId"), last, Poll(last).at("Ticket")).at("TicketIsValid"));
	Register(7002);
	EXPECT_EQ(Search(leader, "EasyQuickMatch", known), 200);
	EXPECT_EQ(AsPlayer(last, "GET", "matchmaking").Status, 404) << "the friend plays, and the leader has left";
}

TEST_F(MatchmakingTest, PlayersWhoRestartTheGameLeaveTheirParty)
{
	const auto leader = m_Backend.Login("leader");
	const auto member = m_Backend.Login("member");
	FormParty(leader, member);
	const auto members = [&] {
		return m_Backend.Call(leader, "GetSharedGroupData", {{"SharedGroupId", "0123456"}}).Body.at("Members");
	};
	EXPECT_EQ(members(), Document({leader.Id, member.Id}));
	m_Backend.Login("member");
	EXPECT_EQ(members(), Document({leader.Id})) << "the match must not wait for them";
}

TEST_F(MatchmakingTest, PartyMembersWhoRestartTheGameDuringTheSearchGetNoSlot)
{
	const auto leader = m_Backend.Login("leader");
	const Document parameters = {{"PrelobbyId", "0123456"}, {"Category", "Casual"}};
	m_Backend.Run(leader, "CreatePrelobbyB", parameters);
	for (const bool isServerIdle : {false, true})
	{
		const auto member = m_Backend.Login("member");
		m_Backend.Run(member, "JoinPrelobby", parameters);
		const Document slots = Document::array({{{"PlayerId", leader.Id}}, {{"PlayerId", member.Id}}});
		EXPECT_EQ(Search(leader, "EasyQuickMatch", slots), 200);
		m_Backend.Login("member");
		if (!isServerIdle)
		{
			Register(7001);
		}
		EXPECT_EQ(Poll(leader).at("Players"), Document({leader.Id})) << isServerIdle;
		AsPlayer(leader, "DELETE", "matchmaking");
	}
}

TEST_F(MatchmakingTest, SilentMembersAreRemovedFromTheirParty)
{
	const auto leader = m_Backend.Login("leader");
	const auto member = m_Backend.Login("member");
	const Document parameters = {{"PrelobbyId", "0123456"}, {"Category", "Casual"}};
	m_Backend.Run(leader, "CreatePrelobbyB", parameters);
	m_Backend.Run(member, "JoinPrelobby", parameters);
	service::Parties& parties = m_Backend.Service().OpenParties;
	const auto membersAfterSilenceOf = [&](std::size_t inMember) {
		parties.Find("0123456")->Members[inMember].LastSeen -= 2 * service::MINUTE;
		m_Backend.Tick();
		const service::Party* party = parties.Find("0123456");
		return party != nullptr ? party->Members.size() : 0;
	};
	EXPECT_EQ(membersAfterSilenceOf(1), 1U);
	m_Backend.Run(member, "JoinPrelobby", parameters);
	EXPECT_EQ(membersAfterSilenceOf(0), 0U) << "without the leader, the match can't start";
}

TEST_F(MatchmakingTest, MatchIsRewardedOnce)
{
	const auto anna = m_Backend.Login("anna");
	m_Backend.Change(anna, [](Account& inAccount) { inAccount.SetOwnValue("PlayerStats", R"({"FastestKill": 7})"); });
	const std::string lobby = Enter(anna, "EasyQuickMatch");
	AsServer("DELETE", "lobby/" + lobby); // closes the lobby
	Wait(7 * service::MINUTE);
	EXPECT_EQ(Report(anna, lobby, "FinishServerGame", true), TestBackend::REFUSED); // function of another mode
	const Document first = Report(anna, lobby, "FinishServerGameCasual", true);
	EXPECT_GE(first.at("SafeId"), 1);
	const Document after = m_Backend.Load(anna);
	EXPECT_EQ(Report(anna, lobby, "FinishServerGameCasual", false), first);
	EXPECT_EQ(m_Backend.Load(anna), after);
	EXPECT_EQ(m_Backend.ReadOnly(anna, "Safes").at(0).at("Id"), first.at("SafeId"));
	EXPECT_EQ(m_Backend.ReadOnly(anna, "EasyQuickMatchesCount"), 1);
	EXPECT_EQ(m_Backend.ReadOnly(anna, "NumLockedPoints"), 1);
	m_Backend.Change(anna, [](Account& inAccount) {
		EXPECT_EQ(inAccount.Statistic("VictoriesGlobalCounter"), 1) << "counts towards ranked matches";
		EXPECT_EQ(inAccount.Statistic("DailyVictories"), 1) << "counts towards the daily prizes";
	});
	const Document stats = Document::parse(after.at("UserData").at("PlayerStats").at("Value").get<std::string>());
	EXPECT_EQ(stats.size(), 30u);
	EXPECT_EQ(stats.at("Kills"), 3);
	EXPECT_EQ(stats.at("FastestKill"), 7) << "a match without a kill sets no record";
	EXPECT_EQ(stats.at("BestWinStreak"), 1);
	EXPECT_EQ(stats.at("EarnedSafes"), 1);
	EXPECT_EQ(stats.at("FavoriteCharacter").at("1"), 1);

	AsServer("DELETE", "lobby/" + lobby);
	const auto ben = m_Backend.Login("ben");
	// These victories determine the strength of the opponents.
	m_Backend.Change(ben, [](Account& inAccount) { inAccount.SetStatistic("TotalCasualVictories", 5); });
	const std::string lost = Enter(ben, "EasyQuickMatch");
	EXPECT_EQ(Report(ben, lost, "FinishServerGameCasual", false).at("SafeId"), -1);
	EXPECT_EQ(m_Backend.ReadOnly(ben, "EasyQuickMatchesCount"), 1);
	const Document loadouts = m_Backend.RunAsServer("GetPlayerLoadoutsServer", {{"PlayerId", ben.Id}});
	EXPECT_EQ(loadouts.at("ACVP"), 4);
	EXPECT_EQ(Report(m_Backend.Login("absent"), lost, "FinishServerGameCasual", true), TestBackend::REFUSED);
}

TEST_F(MatchmakingTest, VictoryGivesAnInfamyPointAfterTheTrackWasShortened)
{
	const auto anna = m_Backend.Login("anna");
	m_Backend.Change(anna, [](Account& inAccount) {
		for (const char* item : {"Rigby", "OwenTrask", "Kessel"})
		{
			inAccount.AddCards(item, 1);
		}
		inAccount.SetNumber("NumLockedPointsSpend", 9);
		inAccount.SetNumber("NumLockedPoints", 11);
	});
	const std::string lobby = Enter(anna, "EasyQuickMatch");
	const ChangedContent content =
	    ChangedContent().Replace("Rules.json", R"("OwenTrask", "Kessel", "LuciaMarr", )", "");
	m_Backend.StartWith(content.Folder());
	Report(anna, lobby, "FinishServerGameCasual", true);
	EXPECT_EQ(m_Backend.ReadOnly(anna, "NumLockedPoints"), 3 + 2 + 1) << "spent, left before and new";
}

TEST_F(MatchmakingTest, TutorialGrantsASafeOnceAndCountsAsNoMatch)
{
	const auto anna = m_Backend.Login("anna");
	EXPECT_EQ(Report(anna, Enter(anna, "Tutorial"), "FinishServerGameTutorial", true).at("SafeId"), 1);
	const Document data = m_Backend.Load(anna).at("UserData");
	const Document stats = Document::parse(data.at("PlayerStats").at("Value").get<std::string>());
	EXPECT_EQ(stats.at("EarnedSafes"), 1);
	EXPECT_EQ(stats.at("Kills"), 0);
	EXPECT_EQ(stats.at("BestWinStreak"), 0);
	EXPECT_EQ(Report(anna, Enter(anna, "Tutorial"), "FinishServerGameTutorial", true).at("SafeId"), -1) << "only once";
}

TEST_F(MatchmakingTest, RankChangesOnceItsStarsAreExceeded)
{
	struct Case
	{
		int Rank;
		int Stars;
		int Streak;
		bool IsWon;
		int NewRank;
		int NewStars;
		int EliteWins = 0;
	};
	// The ranks begin at 0, 3, 6, 10, 14, 18, 23, 28 ... and 88.
	constexpr Case CASES[] = {
	    {0, 0, 0, true, 0, 1},      {0, 2, 0, true, 0, 3},      {0, 3, 0, true, 1, 4},        {0, 2, 4, true, 1, 4},
	    {0, 2, 3, true, 0, 3},      {1, 5, 9, false, 1, 5},     {3, 10, 0, false, 3, 10},     {3, 12, 0, false, 3, 11},
	    {4, 14, 0, false, 3, 13},   {4, 15, 0, false, 4, 14},   {7, 30, 9, true, 7, 31},      {16, 88, 0, true, 17, 89},
	    {17, 89, 0, false, 17, 88}, {17, 88, 0, false, 16, 87}, {17, 89, 0, true, 17, 90, 1},
	};
	for (const Case& row : CASES)
	{
		const auto player = m_Backend.Login("rank" + std::to_string(&row - CASES));
		m_Backend.Change(player, [&](Account& inAccount) {
			inAccount.SetStatistic("VictoriesGlobalCounter", 3);
			inAccount.SetNumber("RankID", row.Rank);
			inAccount.SetNumber("RankPoints", row.Stars);
			inAccount.SetNumber("WinStreak", row.Streak);
		});
		const std::string lobby = Enter(player, "Random");
		const Document result = Report(player, lobby, "FinishServerGame", row.IsWon);
		EXPECT_EQ(result.at("Rank"), row.NewRank) << row.Rank << " " << row.Stars;
		EXPECT_EQ(result.at("RankPoints"), row.NewStars) << row.Rank << " " << row.Stars;
		EXPECT_EQ(result.at("DivisionMoved"), row.NewRank - row.Rank);
		EXPECT_EQ(m_Backend.ReadOnly(player, "WinStreak"), row.IsWon ? row.Streak + 1 : 0);
		m_Backend.Change(player, [&](Account& inAccount) {
			EXPECT_EQ(inAccount.Statistic("EliteWins"), row.EliteWins) << row.Rank << " " << row.Stars;
		});
		AsServer("DELETE", "lobby/" + lobby);
	}
}

TEST_F(MatchmakingTest, WrongClocksTakeNoRankAndEachSeasonPaysOnce)
{
	struct Step
	{
		int Season; // relative to the present one
		bool IsEnd; // of the season in which the rank was earned
	};
	struct Case
	{
		const char* History;
		std::vector<Step> Steps;
	};
	constexpr int EMPTY_BATTERY = INT_MIN; // the clock starts in 1970
	const Case cases[] = {
	    {"right", {{0, false}, {1, true}, {2, true}, {4, true}}},
	    {"lost for a while", {{EMPTY_BATTERY, false}, {0, false}, {1, true}}},
	    {"in the past for a while", {{-2, false}, {0, false}, {1, true}}},
	    {"in the past until the season is over", {{-2, false}, {1, true}}},
	    {"in the past twice", {{-3, false}, {0, false}, {EMPTY_BATTERY, false}, {0, false}, {1, true}}},
	    {"further and further in the past", {{-1, false}, {-2, false}, {-5, false}, {0, false}, {1, true}}},
	    {"put right in two steps", {{EMPTY_BATTERY, false}, {-2, false}, {0, false}, {1, true}}},
	    // That can't be told from a real end of the season. But it happens only once.
	    {"a month ahead", {{1, true}, {0, false}, {1, false}, {2, true}}},
	    {"a month ahead and then in the past", {{1, true}, {0, false}, {-2, false}, {0, false}, {1, false}, {2, true}}},
	    {"years ahead", {{40, true}, {0, false}, {1, true}, {2, true}, {39, true}, {40, true}}},
	};
	constexpr service::Milliseconds SEASON = 28 * service::DAY;
	for (const Case& row : cases)
	{
		for (const bool isPlaying : {false, true})
		{
			const std::string name = std::string(row.History) + (isPlaying ? ", with matches" : "");
			Player player = m_Backend.Login(name);
			m_Backend.Change(player, [](Account& inAccount) { inAccount.SetStatistic("VictoriesGlobalCounter", 3); });
			const auto win = [&] {
				return Report(player, Enter(player, "Random"), "FinishServerGame", true).at("RankPoints").get<int>();
			};
			int stars = win();
			for (const Step& step : row.Steps)
			{
				TestClock::SetWrong(0);
				TestClock::SetWrong(step.Season == EMPTY_BATTERY ? service::DAY - service::Clock::Now()
				                                                 : step.Season * SEASON);
				player = m_Backend.Login(name);
				const std::string place = name + ", season " + std::to_string(step.Season);
				EXPECT_EQ(m_Backend.ReadOnly(player, "RankPoints"), step.IsEnd ? 0 : stars) << place;
				EXPECT_EQ(m_Backend.Run(player, "GetSeasonReward", {}) != TestBackend::REFUSED, step.IsEnd) << place;
				EXPECT_EQ(m_Backend.Run(player, "GetSeasonReward", {}), TestBackend::REFUSED) << place;
				stars = isPlaying || step.IsEnd ? win() : stars;
			}
			TestClock::SetWrong(0);
		}
	}
}

TEST_F(MatchmakingTest, RematchSeatsTheSamePlayersOnASpareServer)
{
	const auto anna = m_Backend.Login("anna");
	const auto boris = m_Backend.Login("boris");
	const std::string lobby = Enter(anna, "EasyQuickMatch");
	Search(boris, "EasyQuickMatch");
	const Document match = Poll(boris);
	ASSERT_EQ(match.at("LobbyId"), lobby);
	Redeem(lobby, boris, match.at("Ticket"));
	AsServer("DELETE", "lobby/" + lobby);
	for (const auto& player : {anna, boris})
	{
		m_Backend.Change(player, [](Account& inAccount) { inAccount.SetNumber("EasyQuickMatchesCount", 3); });
	}
	const Document rematch = {
	    {"Build", "Test12"},
	    {"GameMode", "EasyQuickMatch"},
	    {"Region", "EUWest"},
	    {"Slots", Document::array({{{"PlayerId", anna.Id}, {"Team", "B"}},
	                               {{"PlayerId", boris.Id}, {"Team", "A"}},
	                               {{"PlayerId", m_Backend.Login("stranger").Id}, {"Team", "A"}}})},
	    {"Extra", {{"Map", "StripMall"}, {"MapRepeatIndex", 1}, {"IsNextInLine", 1}}}};
	const auto carla = m_Backend.Login("carla");
	m_Backend.Change(carla, [](Account& inAccount) { inAccount.SetNumber("EasyQuickMatchesCount", 3); });
	Register(7001);
	Search(carla, "EasyQuickMatch");
	EXPECT_EQ(AsServer("PUT", "rematch/" + lobby, rematch).Body.at("Status"), "Waiting");
	EXPECT_TRUE(Poll(anna).is_null()) << "strangers would change the sides";
	const std::string spare = Register(7002);
	for (const auto& [player, team] : {std::pair{anna, "B"}, {boris, "A"}})
	{
		const Document next = Poll(player);
		ASSERT_EQ(next.at("LobbyId"), spare);
		const Document seat = Redeem(spare, player, next.at("Ticket"));
		EXPECT_EQ(seat.at("Player").at("Team"), team);
		EXPECT_EQ(seat.at("Lobby").at("Extra").at("Map"), "StripMall");
		EXPECT_EQ(seat.at("Lobby").at("GameMode"), "CASUAL_RANDOM"); // both have played their easy matches
	}
	EXPECT_EQ(AsServer("GET", "lobby/" + spare).Body.at("Players").size(), 2u);
}

TEST_F(MatchmakingTest, PlayersGetTheFullestMatch)
{
	service::Seat taken;
	taken.IsRedeemed = true;
	service::Lobby emptier;
	emptier.GameMode = "EasyQuickMatch";
	emptier.Seats = {taken};
	service::Lobby fuller = emptier;
	fuller.Seats = {taken, taken};
	service::MatchRequest request;
	request.Who.Players = {3};
	request.Who.GameMode = "EasyQuickMatch";
	char team = 'A';
	EXPECT_EQ(service::ChooseLobby({&emptier, &fuller}, request, {}, team), &fuller);
	EXPECT_EQ(service::ChooseLobby({&fuller, &emptier}, request, {}, team), &fuller);
}

TEST_F(MatchmakingTest, LateRematchSeatsOnlyPlayersWhoStillWait)
{
	const auto anna = m_Backend.Login("anna");
	const auto boris = m_Backend.Login("boris");
	const std::string lobby = Enter(anna, "EasyQuickMatch");
	Search(boris, "EasyQuickMatch");
	Redeem(lobby, boris, Poll(boris).at("Ticket"));
	AsServer("DELETE", "lobby/" + lobby);
	AsPlayer(anna, "DELETE", "matchmaking"); // she is back in the menu
	EXPECT_EQ(AsPlayer(boris, "GET", "matchmaking").Status, 404);
	const auto askForRematch = [&] {
		const Document slots =
		    Document::array({{{"PlayerId", anna.Id}, {"Team", "A"}}, {{"PlayerId", boris.Id}, {"Team", "B"}}});
		return AsServer("PUT", "rematch/" + lobby,
		                {{"Build", "Test12"}, {"GameMode", "EasyQuickMatch"}, {"Region", "EUWest"}, {"Slots", slots}})
		    .Body.value("Status", "");
	};
	EXPECT_EQ(askForRematch(), "Waiting");
	const std::string next = Register(7002);
	EXPECT_EQ(AsPlayer(anna, "GET", "matchmaking").Status, 404);
	const Document match = Poll(boris);
	ASSERT_EQ(match.at("LobbyId"), next);
	EXPECT_EQ(askForRematch(), "Waiting"); // retry after a lost response
	EXPECT_EQ(Poll(boris), match);

	// Boris has lost the connection on the last screen, and tries to rejoin the old lobby.
	AsServer("DELETE", "lobby/" + lobby);
	const Document way = m_Backend.Call(boris, "Matchmake", {{"LobbyId", lobby}}).Body;
	EXPECT_EQ(way.value("LobbyID", ""), next);
	EXPECT_EQ(way.value("Ticket", ""), match.value("Ticket", ""));
	Register(7002); // replaces a lost server
	EXPECT_FALSE(m_Backend.Call(boris, "Matchmake", {{"LobbyId", lobby}}).Body.contains("ServerPort"));
}

TEST_F(MatchmakingTest, OnlyFormerPlayersCanRejoin)
{
	const auto anna = m_Backend.Login("anna");
	const auto boris = m_Backend.Login("boris");
	const std::string lobby = Enter(anna, "EasyQuickMatch");
	const auto comeBack = [&](const Player& inPlayer) {
		return m_Backend.Call(inPlayer, "Matchmake", {{"LobbyId", lobby}}).Body.contains("ServerPort");
	};
	AsServer("DELETE", "lobby/" + lobby); // the match begins
	m_Backend.Restart();
	EXPECT_TRUE(comeBack(anna));
	EXPECT_FALSE(comeBack(boris));
	EXPECT_EQ(m_Backend.Call(boris, "GetCurrentGames", Document::object()).Body.at("GameCount"), 0);
	AsServer("DELETE", "lobby/" + lobby); // the server unregisters
	EXPECT_FALSE(comeBack(anna));
}

// A host who updates the servers closes the idle ones.
TEST_F(MatchmakingTest, PlayersOnTheirWayToAClosedLobbyGetACompleteMatch)
{
	const auto leader = m_Backend.Login("leader");
	const auto member = m_Backend.Login("member");
	FormParty(leader, member);
	const std::string lobby = Register(7001);
	Search(leader, "EasyQuickMatch", Document::array({{{"PlayerId", leader.Id}}, {{"PlayerId", member.Id}}}));
	AsServer("DELETE", "lobby/" + lobby);

	const Document match = Poll(leader);
	const Document news = {{"SharedGroupId", "0123456"}, {"Data", {{"Server", ServerRecord(match)}}}};
	EXPECT_EQ(m_Backend.Call(leader, "UpdateSharedGroupData", news).Status, 200) << "the member follows";
	EXPECT_TRUE(Redeem(lobby, leader, match.at("Ticket")).at("TicketIsValid"));
	const auto canRejoin = [&] {
		return m_Backend.Call(leader, "Matchmake", {{"LobbyId", lobby}}).Body.contains("ServerPort");
	};
	EXPECT_TRUE(canRejoin());
	AsServer("DELETE", "lobby/" + lobby); // the server quits
	EXPECT_FALSE(canRejoin());
}

TEST_F(MatchmakingTest, MatchOnALostServerCannotBeRejoined)
{
	const auto anna = m_Backend.Login("anna");
	const std::string lobby = Enter(anna, "EasyQuickMatch");
	AsServer("DELETE", "lobby/" + lobby); // the match begins
	const auto countGames = [&] {
		return m_Backend.Call(anna, "GetCurrentGames", Document::object()).Body.at("GameCount").get<int>();
	};
	EXPECT_EQ(countGames(), 1);
	Register(7000); // replaces the lost server
	EXPECT_EQ(countGames(), 0);
}

TEST_F(MatchmakingTest, LeavingTheQueueDoesNotAffectOthers)
{
	std::vector<Player> players;
	const std::string lobby = Register(7001);
	Document slots = Document::array();
	for (const char* name : {"anna", "boris", "carla"})
	{
		players.push_back(m_Backend.Login(name));
		Search(players.back(), "EasyQuickMatch");
		Redeem(lobby, players.back(), Poll(players.back()).at("Ticket"));
		slots.push_back({{"PlayerId", players.back().Id}, {"Team", "A"}});
	}
	AsServer("DELETE", "lobby/" + lobby);
	AsServer("PUT", "rematch/" + lobby,
	         {{"Build", "Test12"}, {"GameMode", "EasyQuickMatch"}, {"Region", "EUWest"}, {"Slots", slots}});
	AsPlayer(players[0], "DELETE", "matchmaking");
	m_Backend.Restart();
	const std::string next = Register(7002);
	EXPECT_TRUE(Poll(players[0]).is_null());
	EXPECT_EQ(Poll(players[1]).at("LobbyId"), next);
	EXPECT_EQ(Poll(players[2]).at("LobbyId"), next);

	AsServer("DELETE", "lobby/" + next); // the match begins
	AsServer("PUT", "rematch/" + next,
	         {{"Build", "Test12"}, {"GameMode", "EasyQuickMatch"}, {"Region", "EUWest"}, {"Slots", slots}});
	AsPlayer(players[1], "DELETE", "matchmaking");
	AsPlayer(players[2], "DELETE", "matchmaking");
	EXPECT_EQ(AsServer("GET", "lobby/" + Register(7003)).Body.at("GameMode"), "") << "all players have left";
}

TEST_F(MatchmakingTest, LeaderCancelsTheSearchForTheWholeParty)
{
	const auto leader = m_Backend.Login("leader");
	const auto member = m_Backend.Login("member");
	FormParty(leader, member);
	Search(leader, "EasyQuickMatch", {{{"PlayerId", leader.Id}}, {{"PlayerId", member.Id}}});
	EXPECT_EQ(AsPlayer(member, "GET", "matchmaking").Status, 200);
	AsPlayer(leader, "DELETE", "matchmaking");
	EXPECT_EQ(AsPlayer(member, "GET", "matchmaking").Status, 404);
}

TEST_F(MatchmakingTest, NoShowPlayersAreDeprioritized)
{
	const auto ghost = m_Backend.Login("ghost");
	const auto anna = m_Backend.Login("anna");
	const auto wait = [&](service::Milliseconds inTime) {
		for (; inTime > 0; inTime -= 10 * service::SECOND)
		{
			Wait(10 * service::SECOND);
			Poll(ghost);
		}
	};
	Register(7001);
	Search(ghost, "Tutorial");
	wait(40 * service::SECOND);
	Search(ghost, "Tutorial");
	Search(anna, "Tutorial");
	const std::string lobby = Register(7002); // with one slot
	EXPECT_TRUE(Poll(ghost).is_null());
	EXPECT_EQ(Poll(anna).at("LobbyId"), lobby);
}

TEST_F(MatchmakingTest, ManyNoShowsDelayOtherPlayersOnlyBriefly)
{
	constexpr int CROWD = 40;
	struct Case
	{
		const char* Mode;
		const char* Crowd; // its address
		int Seconds;       // maximum waiting time of the real player
	};
	constexpr Case CASES[] = {{"EasyQuickMatch", "", 30}, {"EasyQuickMatch", "10.0.0.1", 15}, {"Tutorial", "", 75}};
	int port = 7000;
	for (const Case& row : CASES)
	{
		SCOPED_TRACE(std::string(row.Mode) + row.Crowd);
		const std::string lobby = Register(++port);
		m_Backend.CallFrom(row.Crowd);
		std::vector<Player> crowd;
		for (int i = 0; i < CROWD; ++i)
		{
			crowd.push_back(m_Backend.Login("crowd" + std::to_string(port) + std::to_string(i)));
			Search(crowd.back(), row.Mode);
		}
		m_Backend.CallFrom("");
		const auto anna = m_Backend.Login("anna" + std::to_string(port));
		Search(anna, row.Mode);
		int waited = 0;
		for (; Poll(anna).is_null() && waited <= row.Seconds; ++waited)
		{
			Wait(service::SECOND);
			AsServer("GET", "lobby/" + lobby);
			for (const Player& ghost : crowd)
			{
				Poll(ghost);
			}
		}
		ASSERT_LE(waited, row.Seconds);
		EXPECT_TRUE(Redeem(lobby, anna, Poll(anna).at("Ticket")).at("TicketIsValid"));
		for (const Player& ghost : crowd)
		{
			const Document match = Poll(ghost);
			const bool isInvited = !match.is_null() && std::string(row.Mode) == "Tutorial";
			EXPECT_FALSE(isInvited && Redeem(lobby, ghost, match.at("Ticket")).at("TicketIsValid"))
			    << "a tutorial is for one player";
		}
		AsServer("DELETE", "lobby/" + lobby);
		for (const Player& ghost : crowd)
		{
			AsPlayer(ghost, "DELETE", "matchmaking");
		}
	}
}

TEST_F(MatchmakingTest, TwoPlayersReplaceANoShow)
{
	Enter(m_Backend.Login("present"), "EasyQuickMatch"); // offsets one of the no-shows
	Search(m_Backend.Login("ghost"), "EasyQuickMatch");
	Search(m_Backend.Login("second ghost"), "EasyQuickMatch");
	Wait(13 * service::SECOND);
	Wait(service::SECOND); // still the same ones
	int invited = 0;
	for (int i = 0; i < 12; ++i)
	{
		const auto player = m_Backend.Login("player" + std::to_string(i));
		Search(player, "EasyQuickMatch");
		invited += Poll(player).is_null() ? 0 : 1;
	}
	EXPECT_EQ(invited, 5 + 2); // the free slots, and two for a missing player
}

TEST_F(MatchmakingTest, LatePlayersGetASlotWhileOneIsFree)
{
	const std::string lobby = Register(7001);
	std::vector<std::pair<Player, std::string>> early;
	std::vector<std::pair<Player, std::string>> late;
	const auto seatEight = [&](auto& outPlayers, const std::string& inName) {
		for (int i = 0; i < 8; ++i)
		{
			const Player player = m_Backend.Login(inName + std::to_string(i));
			Search(player, "EasyQuickMatch");
			outPlayers.emplace_back(player, Poll(player).value("Ticket", ""));
		}
	};
	seatEight(late, "late");
	// A late player of side A makes one of the early ones change sides.
	if (m_Backend.Service().Matches.Find(lobby)->Seats.front().Team == 'B')
	{
		std::swap(late[0], late[1]);
	}
	Wait(13 * service::SECOND);
	seatEight(early, "early");
	const auto comes = [&](const auto& inPlayer) {
		return Redeem(lobby, inPlayer.first, inPlayer.second).at("TicketIsValid").template get<bool>();
	};
	EXPECT_TRUE(comes(late[0]));
	std::map<char, int> sides;
	for (int i = 0; i < 7; ++i)
	{
		EXPECT_TRUE(comes(early[i])) << i;
	}
	EXPECT_FALSE(comes(early[7]));
	EXPECT_FALSE(comes(late[1]));
	EXPECT_TRUE(comes(late[0])); // reconnects
	for (const service::Seat& seat : m_Backend.Service().Matches.Find(lobby)->Seats)
	{
		sides[seat.Team] += seat.IsRedeemed ? 1 : 0;
	}
	EXPECT_EQ(sides, (std::map<char, int>{{'A', 4}, {'B', 4}}));

	Wait(31 * service::SECOND);
	Search(late[1].first, "Tutorial");
	Search(m_Backend.Login("stranger"), "Tutorial");
	const std::string next = Register(7002); // with one slot
	EXPECT_EQ(Poll(late[1].first).value("LobbyId", ""), next) << "players who came aren't deprioritized";
}

TEST_F(MatchmakingTest, PlayersOfOneAddressMoveUpInTheQueue)
{
	std::vector<Player> school;
	m_Backend.CallFrom("10.0.0.1");
	for (int i = 0; i < 10; ++i)
	{
		school.push_back(m_Backend.Login("pupil" + std::to_string(i)));
		Search(school.back(), "Tutorial");
	}
	m_Backend.CallFrom("10.0.0.2");
	const auto anna = m_Backend.Login("anna");
	Search(anna, "Tutorial");
	for (int port = 7001; port <= 7009; ++port)
	{
		Register(port); // with one slot
	}
	EXPECT_TRUE(Poll(school[8]).is_null());
	EXPECT_FALSE(Poll(anna).is_null());

	m_Backend.Tick();
	const auto boris = m_Backend.Login("boris");
	Search(boris, "Tutorial");
	m_Backend.Restart();
	Register(7010);
	Register(7011);
	EXPECT_FALSE(Poll(school[8]).is_null());
	EXPECT_FALSE(Poll(school[9]).is_null());
	EXPECT_TRUE(Poll(boris).is_null());
}

TEST_F(MatchmakingTest, LostConnectionIsADefeatOnlyForPlayersWhoStayAway)
{
	const auto anna = m_Backend.Login("anna");
	const auto boris = m_Backend.Login("boris");
	const std::string lobby = Enter(anna, "EasyQuickMatch");
	Search(boris, "EasyQuickMatch");
	Redeem(lobby, boris, Poll(boris).at("Ticket"));
	AsServer("DELETE", "lobby/" + lobby); // the match begins
	for (const auto& [player, leaving] :
	     {std::pair{anna, "MatchesUnfinishedCasual"}, {boris, "MatchesUnfinishedRanked"}})
	{
		const Document before = m_Backend.Load(player);
		const Document left = {
		    {"PlayerId", player.Id}, {"LobbyId", lobby}, {"Won", false}, {"Stats", {{"Defeats", 1}, {leaving, 1}}}};
		EXPECT_EQ(m_Backend.RunAsServer("FinishServerGameCasual", left).at("SafeId"), -1);
		EXPECT_EQ(m_Backend.Load(player), before);
	}
	m_Backend.Restart();
	m_Backend.Tick();
	EXPECT_GE(Report(anna, lobby, "FinishServerGameCasual", true).at("SafeId"), 1); // she has rejoined
	AsServer("DELETE", "lobby/" + lobby);                                           // the server unregisters
	m_Backend.Tick();
	m_Backend.Tick();
	const auto countOf = [&](const Player& inPlayer, const char* inKey) {
		const Document data = m_Backend.Load(inPlayer).at("UserData");
		return Document::parse(data.at("PlayerStats").at("Value").get<std::string>()).at(inKey).get<int>();
	};
	EXPECT_EQ(countOf(anna, "Defeats"), 0);
	EXPECT_EQ(countOf(anna, "EarnedSafes"), 1);
	EXPECT_EQ(countOf(boris, "Defeats"), 1);
	EXPECT_EQ(m_Backend.ReadOnly(boris, "EasyQuickMatchesCount"), 1);
	// Late reports change nothing.
	EXPECT_EQ(Report(boris, lobby, "FinishServerGameCasual", true).at("SafeId"), -1);
}

TEST_F(MatchmakingTest, ClockChangeDuringAMatchCostsNoResult)
{
	for (const service::Milliseconds jump : {2 * service::HOUR, -2 * service::HOUR})
	{
		const auto anna = m_Backend.Login("anna" + std::to_string(jump));
		const std::string lobby = Enter(anna, "EasyQuickMatch");
		AsServer("DELETE", "lobby/" + lobby); // the match begins
		TestClock::SetWrong(jump);
		m_Backend.Tick();
		m_Backend.Service().ReloadCaches(); // as after a failed request
		m_Backend.Tick();
		EXPECT_GE(Report(anna, lobby, "FinishServerGameCasual", true).at("SafeId"), 1);
		TestClock::SetWrong(0);
	}
}

TEST_F(MatchmakingTest, DefeatThatCannotBeRecordedBlocksNothingElse)
{
	const auto anna = m_Backend.Login("anna");
	const auto boris = m_Backend.Login("boris");
	const std::string lobby = Enter(anna, "EasyQuickMatch");
	Search(boris, "EasyQuickMatch");
	Redeem(lobby, boris, Poll(boris).at("Ticket"));
	AsServer("DELETE", "lobby/" + lobby); // the match begins
	service::Matchmaker& matches = m_Backend.Service().Matches;
	service::Lobby& match = *matches.Find(lobby);
	matches.SetDefeat(match, match.Seats[0], "no report");
	matches.SetDefeat(match, match.Seats[1], R"({"Defeats": 1})");
	AsServer("DELETE", "lobby/" + lobby); // the server unregisters
	const std::string idle = Register(7002);
	Wait(16 * service::SECOND);
	EXPECT_EQ(m_Backend.ReadOnly(boris, "EasyQuickMatchesCount"), 1);
	EXPECT_EQ(AsServer("GET", "lobby/" + idle).Status, 404); // no heartbeat for too long

	service::Lobby& outdated = *matches.Find(Enter(anna, "Tutorial"));
	outdated.GameMode = "removed by the host";
	matches.SetDefeat(outdated, outdated.Seats[0], R"({"Defeats": 1})");
	AsServer("DELETE", "lobby/" + outdated.Id);
	AsServer("DELETE", "lobby/" + outdated.Id);
	m_Backend.Tick();
	EXPECT_TRUE(matches.FinalDefeats().empty());
}
