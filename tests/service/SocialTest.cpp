#include "tests/support/TestBackend.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>

using service::Account;
using service::Document;

namespace
{

Document Requests(TestBackend& inBackend, const TestBackend::Player& inPlayer)
{
	return inBackend.Call(inPlayer, "GetSharedGroupData", {{"SharedGroupId", "whoeverFriendRequests"}}).Body.at("Data");
}

Document Ask(TestBackend& inBackend, const TestBackend::Player& inPlayer, const std::string& inName)
{
	return inBackend.Run(inPlayer, "AddFriendRequest", {{"UserName", "somebody else"}, {"FriendName", inName}});
}

std::vector<TestBackend::Player> FillRequests(TestBackend& inBackend, const std::string& inName)
{
	std::vector<TestBackend::Player> admirers;
	for (int i = 0; i < 100; ++i)
	{
		admirers.push_back(inBackend.Login("admirer " + std::to_string(i)));
		EXPECT_EQ(Ask(inBackend, admirers.back(), inName).at("Result"), 0) << i;
	}
	return admirers;
}

} // namespace

TEST(SocialTest, FriendshipRequiresARequestAndItsAcceptance)
{
	TestBackend backend;
	const auto anna = backend.Login("anna");
	const auto boris = backend.Login("boris");
	backend.Call(anna, "UpdateUserTitleDisplayName", {{"DisplayName", "Anna"}});
	backend.Call(boris, "UpdateUserTitleDisplayName", {{"DisplayName", "Boris"}});
	EXPECT_TRUE(Ask(backend, anna, "ANNA").contains("ScriptError"));
	EXPECT_EQ(Ask(backend, anna, "boris").at("Result"), 0);
	EXPECT_EQ(Ask(backend, anna, "boris").at("Result"), 1);
	EXPECT_EQ(Requests(backend, boris).at("Anna").at("Value"), anna.Id);
	EXPECT_TRUE(Requests(backend, anna).empty());

	const auto friendsOf = [&](const TestBackend::Player& inPlayer) {
		return backend.Call(inPlayer, "GetFriendsList", Document::object()).Body.at("Friends");
	};
	EXPECT_TRUE(backend.Run(boris, "AcceptFriendRequest", {{"FriendId", anna.Id}, {"FriendName", "Anna"}}).is_null());
	EXPECT_EQ(friendsOf(anna).at(0).at("Profile").at("DisplayName"), "Boris");
	EXPECT_EQ(friendsOf(boris).at(0).at("FriendPlayFabId"), anna.Id);
	EXPECT_TRUE(Requests(backend, boris).empty());
	EXPECT_EQ(Ask(backend, boris, "Anna").at("Result"), 2);

	backend.Run(boris, "SaveLastOnline", {});
	const Document seen =
	    backend.Call(anna, "GetFriendLeaderboard", {{"StatisticName", "LastOnlineMMDDHHSS"}}).Body.at("Leaderboard");
	EXPECT_TRUE(std::any_of(seen.begin(), seen.end(),
	                        [](const Document& inRow) { return inRow.at("DisplayName") == "Boris"; }));

	backend.Run(boris, "RemoveFriend", {{"FriendId", anna.Id}, {"FriendName", "Anna"}});
	EXPECT_TRUE(friendsOf(anna).empty());
}

TEST(SocialTest, FullListIsReportedDifferentlyFromAMissingPlayer)
{
	TestBackend backend;
	const auto anna = backend.Login("anna");
	backend.Call(anna, "UpdateUserTitleDisplayName", {{"DisplayName", "Anna"}});
	const std::vector<TestBackend::Player> admirers = FillRequests(backend, "Anna");
	const auto oneMore = backend.Login("one more");
	EXPECT_EQ(Ask(backend, oneMore, "Anna").at("Result"), 3);
	backend.Call(oneMore, "UpdateUserTitleDisplayName", {{"DisplayName", "One more"}});
	EXPECT_EQ(Ask(backend, anna, "One more").at("Result"), 0);
	const auto accept = [&](const TestBackend::Player& inPlayer, const TestBackend::Player& inSender) {
		return backend.Run(inPlayer, "AcceptFriendRequest", {{"FriendId", inSender.Id}, {"FriendName", ""}});
	};
	for (const TestBackend::Player& admirer : admirers)
	{
		ASSERT_TRUE(accept(anna, admirer).is_null());
	}
	EXPECT_EQ(Ask(backend, oneMore, "Anna").at("Result"), 0);
	EXPECT_EQ(accept(anna, oneMore), Document({{"Result", 3}}));
	EXPECT_EQ(accept(oneMore, anna), Document({{"Result", 3}}));
	EXPECT_EQ(Requests(backend, anna).size(), 1u); // the request stays
	backend.Call(backend.Login("late"), "UpdateUserTitleDisplayName", {{"DisplayName", "Late"}});
	EXPECT_EQ(Ask(backend, anna, "Late").at("Result"), 3) << "Anna has no room for another friend";
}

TEST(SocialTest, RequestsOfPlayersReplaceThoseOfNewAccounts)
{
	TestBackend backend;
	const auto anna = backend.Login("anna");
	backend.Call(anna, "UpdateUserTitleDisplayName", {{"DisplayName", "Anna"}});
	FillRequests(backend, "Anna");
	const auto player = backend.Login("player");
	backend.Change(player, [](Account& inAccount) { inAccount.SetOwnValue("PlayerStats", "{}"); }); // as after a match
	EXPECT_EQ(Ask(backend, player, "Anna").at("Result"), 0);
	EXPECT_EQ(Requests(backend, anna).size(), 100u);
	EXPECT_TRUE(Requests(backend, anna).contains(player.Id));

	const auto boris = backend.Login("boris");
	backend.Call(boris, "UpdateUserTitleDisplayName", {{"DisplayName", "Boris"}});
	Ask(backend, backend.Login("new account"), "Boris");
	Ask(backend, player, "Boris");
	EXPECT_EQ(Requests(backend, boris).size(), 2u) << "there was room for both";
}

TEST(SocialTest, PartyCodesCannotBeGuessed)
{
	TestBackend backend;
	backend.Run(backend.Login("leader"), "CreatePrelobbyB", {{"PrelobbyId", "0123456"}, {"Category", "Casual"}});
	const auto join = [&](const TestBackend::Player& inPlayer, int inCode) {
		return backend.Run(inPlayer, "JoinPrelobby", {{"PrelobbyId", "0" + std::to_string(inCode)}}).at("Result");
	};
	const auto stranger = backend.Login("stranger");
	for (int code = 123356; code < 123456; ++code)
	{
		EXPECT_EQ(join(stranger, code), 0);
	}
	EXPECT_EQ(join(stranger, 123456), 0);
	EXPECT_EQ(join(backend.Login("friend"), 123456), 1);
	backend.Pass(service::DAY);
	EXPECT_EQ(join(stranger, 123456), 1);

	// Nor with ever new accounts.
	backend.CallFrom("::ffff:203.0.113.7");
	for (int account = 0; account < 10; ++account)
	{
		const auto another = backend.Login("another" + std::to_string(account));
		for (int code = 100000; code < 100100; ++code)
		{
			join(another, code);
		}
	}
	EXPECT_EQ(join(backend.Login("the next"), 123456), 0);
	backend.CallFrom("::ffff:203.0.113.8");
	EXPECT_EQ(join(backend.Login("a neighbour"), 123456), 1);
}

TEST(SocialTest, OpeningPartiesDoesNotRevealExistingOnes)
{
	TestBackend backend;
	backend.CallFrom("::ffff:203.0.113.7");
	const auto open = [&](const TestBackend::Player& inPlayer, const std::string& inId) {
		return backend.Run(inPlayer, "CreatePrelobbyB", {{"PrelobbyId", inId}, {"Category", "Casual"}});
	};
	const auto getCode = [&](const TestBackend::Player& inPlayer) {
		return backend.Request("POST", "/v1/ostrane/prelobby", "", "X-Authentication-Client", inPlayer.Ticket)
		    .Body.at("Id")
		    .get<std::string>();
	};
	const Document opened = {{"Result", 1}};
	const auto leader = backend.Login("leader");
	const std::string party = "0" + getCode(leader);
	EXPECT_EQ(open(leader, party), opened);
	const auto stranger = backend.Login("stranger");
	for (int code = 100000; code < 100100; ++code)
	{
		open(stranger, "0" + std::to_string(code));
	}
	EXPECT_EQ(open(stranger, "0100100"), TestBackend::REFUSED);
	EXPECT_EQ(open(stranger, party), TestBackend::REFUSED) << "existing parties give the same response as missing ones";
	EXPECT_EQ(backend.Run(stranger, "JoinPrelobby", {{"PrelobbyId", party}}).at("Result"), 0);

	// Clients that use the codes assigned to them may open as many parties as they like, without using up the allowance
	// of their neighbours.
	std::set<std::string> codes;
	for (int i = 0; i < 1500; ++i)
	{
		const std::string code = getCode(leader);
		codes.insert(code);
		ASSERT_EQ(open(leader, "0" + code), opened) << i;
		ASSERT_EQ(open(leader, "0" + code), opened) << "the client may retry after a lost response";
	}
	EXPECT_GT(codes.size(), 900U);
	EXPECT_LE(codes.size(), 1000U) << "otherwise the missing codes would reveal the existing parties";
	EXPECT_EQ(open(backend.Login("neighbour"), "0100101"), opened);
}

TEST(SocialTest, PartyHasFourMembersAndPlayersJoinOnlyOne)
{
	TestBackend backend;
	std::map<std::string, TestBackend::Player> players;
	for (const char* player : {"0000001", "0000002", "anna", "boris", "clara", "dimitri"})
	{
		players[player] = backend.Login(player);
	}
	for (const char* party : {"0000001", "0000002"})
	{
		backend.Run(players[party], "CreatePrelobbyB", {{"PrelobbyId", party}, {"Category", "Casual"}});
	}
	const auto join = [&](const char* inPlayer, const char* inParty) {
		return backend.Run(players[inPlayer], "JoinPrelobby", {{"PrelobbyId", inParty}}).at("Result");
	};
	for (const char* player : {"anna", "boris", "clara"})
	{
		EXPECT_EQ(join(player, "0000001"), 1);
	}
	EXPECT_EQ(join("dimitri", "0000001"), 3) << "there are no matches for parties of five";
	EXPECT_EQ(join("anna", "0000002"), 1);
	EXPECT_EQ(join("dimitri", "0000001"), 1);
	const auto update = [&](const Document& inData) {
		return backend
		    .Call(players["0000002"], "UpdateSharedGroupData", {{"SharedGroupId", "0000002"}, {"Data", inData}})
		    .Status;
	};
	EXPECT_EQ(update({{"Status", "MatchSearch"}, {"Server", "elsewhere"}}), 403);
	EXPECT_EQ(join("clara", "0000002"), 1) << "a refused change has no effect";
	EXPECT_EQ(update({{"Status", "MatchSearch"}}), 200);
	EXPECT_EQ(join("boris", "0000002"), 2) << "the requested match has no slot for him";
}

TEST(SocialTest, InvitationsReachOnlyFriends)
{
	TestBackend backend;
	const auto anna = backend.Login("anna");
	const auto boris = backend.Login("boris");
	backend.Call(anna, "UpdateUserTitleDisplayName", {{"DisplayName", "Anna"}});
	backend.Call(boris, "UpdateUserTitleDisplayName", {{"DisplayName", "Boris"}});
	backend.Run(anna, "CreatePrelobbyB", {{"PrelobbyId", "0123456"}, {"PlayerData", ""}, {"Category", "Casual"}});
	const Document invitation = {{"UserName", "Boris"}, {"GameId", "0123456"}};
	EXPECT_EQ(backend.Run(anna, "SendPlayInvitation", invitation), Document({{"Error", true}}));
	Ask(backend, anna, "Boris");
	backend.Run(boris, "AcceptFriendRequest", {{"FriendId", anna.Id}, {"FriendName", "Anna"}});
	EXPECT_TRUE(backend.Run(anna, "SendPlayInvitation", invitation).is_null());
	const Document received =
	    Document::parse(Requests(backend, boris).at("Invitations").at("Value").get<std::string>());
	EXPECT_EQ(received.at("GameId"), "0123456");
	EXPECT_EQ(received.at("UserName"), "Anna");

	// Invited players needn't guess, so they can join after any number of wrong codes.
	const auto join = [&](const char* inParty) {
		return backend.Run(boris, "JoinPrelobby", {{"PrelobbyId", inParty}}).at("Result");
	};
	for (int i = 0; i < 100; ++i)
	{
		EXPECT_EQ(join("0999999"), 0);
	}
	EXPECT_EQ(join("0123456"), 1);

	// Players can't be invited into strangers' parties, and invitations expire.
	backend.Run(backend.Login("stranger"), "CreatePrelobbyB", {{"PrelobbyId", "0654321"}, {"Category", "Casual"}});
	EXPECT_EQ(join("0654321"), 0) << "Boris was invited to another party, and has no guesses left";
	const Document elsewhere = {{"UserName", "Boris"}, {"GameId", "0654321"}};
	EXPECT_EQ(backend.Run(anna, "SendPlayInvitation", elsewhere), TestBackend::REFUSED);
	backend.Pass(15 * service::MINUTE);
	backend.Tick();
	EXPECT_TRUE(Requests(backend, boris).empty());
}

TEST(SocialTest, LeaderboardOfASeasonStaysWhenTheNextBegins)
{
	TestBackend backend;
	std::vector<TestBackend::Player> players;
	for (int i = 0; i < 5; ++i)
	{
		players.push_back(backend.Login("player" + std::to_string(i)));
		backend.Change(players.back(), [&](Account& inAccount) { inAccount.SetStatistic("ElitePoints", i / 2); });
	}
	const auto ask = [&](const char* inOperation, const Document& inMore) {
		Document request = {{"StatisticName", "ElitePoints"}};
		request.update(inMore);
		return backend.Call(players[1], inOperation, request).Body;
	};
	backend.Call(players[4], "UpdateUserData", {{"Data", {{"Country", "AT"}}}});
	backend.Call(players[3], "UpdateUserData", {{"Data", {{"Country", "<b>"}}}});
	const Document top = ask("GetLeaderboard", {{"MaxResultsCount", 100}});
	ASSERT_EQ(top.at("Leaderboard").size(), 5u);
	const auto places = [&top](int inPlace) { return top.at("Leaderboard").at(inPlace).at("Profile").at("Locations"); };
	EXPECT_EQ(places(0), Document({{{"CountryCode", "AT"}}}));
	EXPECT_EQ(places(1), Document::array()) << "not a country";
	EXPECT_EQ(top.at("Leaderboard").at(0).at("PlayFabId"), players[4].Id);
	// Every player gets the same position as in the list.
	for (const Document& row : top.at("Leaderboard"))
	{
		for (const auto& player : players)
		{
			const Document own = backend
			                         .Call(player, "GetLeaderboardAroundPlayer",
			                               {{"StatisticName", "ElitePoints"}, {"MaxResultsCount", 1}})
			                         .Body.at("Leaderboard")
			                         .at(0);
			EXPECT_TRUE(own.at("PlayFabId") != row.at("PlayFabId") || own.at("Position") == row.at("Position"));
		}
	}
	const int season =
	    ask("GetPlayerStatisticVersions", Document::object()).at("StatisticVersions").back().at("Version");
	backend.Pass(28 * service::DAY);
	players[1] = backend.Login("player1");
	EXPECT_TRUE(ask("GetLeaderboard", Document::object()).at("Leaderboard").empty());
	EXPECT_EQ(ask("GetLeaderboard", {{"Version", season}}).at("Leaderboard").size(), 5u);
	EXPECT_TRUE(ask("GetLeaderboard", {{"Version", 999}}).at("Leaderboard").empty());
	EXPECT_TRUE(ask("GetLeaderboard", Document::object()).contains("NextReset"));
}

TEST(SocialTest, OwnPositionIsUpdatedAtOnceAndTheLeaderboardSoon)
{
	TestBackend backend;
	const auto anna = backend.Login("anna");
	const auto boris = backend.Login("boris");
	const auto win = [&](const TestBackend::Player& inPlayer, int inPoints) {
		backend.Change(inPlayer, [&](Account& inAccount) {
			inAccount.SetStatistic("ElitePoints", inPoints);
			inAccount.SetStatistic("VictoriesGlobalCounter", inPoints);
		});
	};
	const auto ask = [&](const char* inOperation, const char* inStatistic, int inStart) {
		const Document request = {{"StatisticName", inStatistic}, {"StartPosition", inStart}, {"MaxResultsCount", 1}};
		return backend.Call(boris, inOperation, request).Body.at("Leaderboard");
	};
	win(anna, 5);
	EXPECT_EQ(ask("GetLeaderboard", "ElitePoints", 0).at(0).at("PlayFabId"), anna.Id);
	win(boris, 9);
	EXPECT_EQ(ask("GetLeaderboardAroundPlayer", "ElitePoints", 0).at(0).at("Position"), 0);
	backend.Pass(10 * service::SECOND);
	EXPECT_EQ(ask("GetLeaderboard", "ElitePoints", 0).at(0).at("PlayFabId"), boris.Id);
	EXPECT_EQ(ask("GetLeaderboard", "ElitePoints", 1).at(0).at("Position"), 1);

	// Requests that no client sends, and that would be expensive to compute.
	EXPECT_TRUE(ask("GetLeaderboard", "ElitePoints", INT32_MAX).empty());
	EXPECT_TRUE(ask("GetLeaderboard", "VictoriesGlobalCounter", 0).empty());
	EXPECT_TRUE(ask("GetLeaderboardAroundPlayer", "VictoriesGlobalCounter", 0).empty());
}
