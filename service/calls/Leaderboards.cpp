#include "service/calls/Leaderboards.h"

#include "service/Backend.h"
#include "service/accounts/Names.h"
#include "service/calls/Call.h"
#include "service/calls/Errors.h"
#include "service/functions/Friends.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace service
{

namespace
{

constexpr int MOST_ROWS = 100;
constexpr const char* PRESENCE = "LastOnlineMMDDHHSS";

struct Row
{
	PlayerId Player;
	int Value;
};

struct Question
{
	explicit Question(const CallRequest& inRequest)
	    : Statistic(inRequest.Text("StatisticName")), Start(std::max(inRequest.Number("StartPosition"), 0)),
	      Count(std::clamp(inRequest.Number("MaxResultsCount", MOST_ROWS), 0, MOST_ROWS)),
	      Newest(inRequest.Now.Days.Version(Statistic, inRequest.Now.Now)), Version(inRequest.Number("Version", Newest))
	{
	}

	std::string Statistic;
	int Start;
	int Count;
	int Newest;
	int Version;
};

std::string AnswerWith(const CallRequest& inRequest, const Question& inQuestion, int inFirst,
                       const std::vector<Row>& inRows)
{
	Json board = Json::array();
	for (const Row& row : inRows)
	{
		Account player(inRequest.Now, row.Player);
		board.push_back({{"Position", inFirst + static_cast<int>(board.size())},
		                 {"PlayFabId", player.IdText()},
		                 {"DisplayName", ShownName(player)},
		                 {"StatValue", row.Value},
		                 {"Profile", Profile(player, inQuestion.Statistic != PRESENCE)}});
	}
	Json answer = {{"Leaderboard", board}, {"Version", inQuestion.Version}};
	if (const auto end = inRequest.Now.Days.Begin(inQuestion.Statistic, inQuestion.Newest + 1))
	{
		answer["NextReset"] = DateText(*end);
	}
	return answer.dump();
}

std::vector<Row> RowsFrom(const World& inWorld, const Question& inQuestion, int inFirst)
{
	std::vector<Row> found;
	Rows rows = inWorld.Data.Ask("SELECT player, value FROM statistics WHERE name=? AND version=?"
	                             " ORDER BY value DESC, player LIMIT ? OFFSET ?",
	                             inQuestion.Statistic, inQuestion.Version, inQuestion.Count, inFirst);
	while (rows.Next())
	{
		found.push_back({rows.Number(0), static_cast<int>(rows.Number(1))});
	}
	return found;
}

std::string GetLeaderboard(const CallRequest& inRequest)
{
	const Question question(inRequest);
	return AnswerWith(inRequest, question, question.Start, RowsFrom(inRequest.Now, question, question.Start));
}

std::string GetLeaderboardAroundPlayer(const CallRequest& inRequest)
{
	const Question question(inRequest);
	const int place = PlaceOf(inRequest.Now, question.Statistic, question.Version, inRequest.Player);
	const int first = std::max(place - question.Count / 2, 0);
	return AnswerWith(inRequest, question, first,
	                  place >= 0 ? RowsFrom(inRequest.Now, question, first) : std::vector<Row>());
}

std::string GetFriendLeaderboard(const CallRequest& inRequest)
{
	const Question question(inRequest);
	std::vector<PlayerId> players = FriendsOf(inRequest.Now, inRequest.Player);
	players.push_back(inRequest.Player);
	std::vector<Row> rows;
	for (const PlayerId player : players)
	{
		if (question.Statistic == PRESENCE)
		{
			if (const auto seen = inRequest.Service.Online.LastSeen(player))
			{
				rows.push_back({player, PresenceStamp(*seen)});
			}
			continue;
		}
		Rows found = inRequest.Now.Data.Ask("SELECT value FROM statistics WHERE player=? AND name=? AND version=?",
		                                    player, question.Statistic, question.Version);
		if (found.Next())
		{
			rows.push_back({player, static_cast<int>(found.Number(0))});
		}
	}
	std::sort(rows.begin(), rows.end(), [](const Row& inOne, const Row& inOther) {
		return inOne.Value != inOther.Value ? inOne.Value > inOther.Value : inOne.Player < inOther.Player;
	});
	const auto start = std::min(static_cast<std::size_t>(question.Start), rows.size());
	rows.erase(rows.begin(), rows.begin() + static_cast<std::ptrdiff_t>(start));
	rows.resize(std::min(rows.size(), static_cast<std::size_t>(question.Count)), Row{});
	return AnswerWith(inRequest, question, question.Start, rows);
}

std::string GetPlayerStatisticVersions(const CallRequest& inRequest)
{
	const Question question(inRequest);
	Json versions = Json::array();
	for (int version = std::max(question.Newest - MOST_ROWS + 1, 0); version <= question.Newest; ++version)
	{
		Json row = {{"StatisticName", question.Statistic}, {"Version", version}};
		if (const auto begin = inRequest.Now.Days.Begin(question.Statistic, version))
		{
			row["ActivationTime"] = DateText(*begin);
		}
		versions.push_back(std::move(row));
	}
	return Json{{"StatisticVersions", versions}}.dump();
}

std::string GetPlayerProfile(const CallRequest& inRequest)
{
	const std::string id = inRequest.Text("PlayFabId");
	Account player(inRequest.Now, id.empty() ? inRequest.Player : PlayerIdFromText(id));
	if (!player.Exists())
	{
		throw CallError(ErrorCode::NotFound, "there is no such player");
	}
	return Json{{"PlayerProfile", Profile(player)}}.dump();
}

std::string GetFriendsList(const CallRequest& inRequest)
{
	Json friends = Json::array();
	for (const PlayerId id : FriendsOf(inRequest.Now, inRequest.Player))
	{
		Account player(inRequest.Now, id);
		friends.push_back({{"FriendPlayFabId", player.IdText()},
		                   {"TitleDisplayName", ShownName(player)},
		                   {"Profile", Profile(player, false)}});
	}
	return Json{{"Friends", friends}}.dump();
}

// --- Groups: a player's own requests, or his party ---

constexpr std::string_view REQUEST_GROUP = "FriendRequests";

std::string ServerRecord(const Matchmaker::Found& inFound)
{
	const Lobby& match = *inFound.Match;
	return match.IPv4 + "|" + match.IPv6 + "|" + std::to_string(match.Port) + "|" + match.Id + "|" +
	       inFound.Place->Ticket;
}

// As this member has to know it: his ticket is his own, and who has no place in the match is not sent there.
Json PartyData(Backend& inBackend, const Party& inParty, PlayerId inReader)
{
	Json data = {{"Status", inParty.IsSearching ? "MatchSearch" : "Wait"},
	             {"Category", inParty.IsRanked ? "Ranked" : "Casual"}};
	const auto matches =
	    inParty.Match.empty() ? std::vector<Matchmaker::Found>() : inBackend.Matches.MatchesOf(inReader);
	for (const Matchmaker::Found& found : matches)
	{
		if (found.Match->Id == inParty.Match)
		{
			data["Server"] = ServerRecord(found);
		}
	}
	for (const Party::Member& member : inParty.Members)
	{
		data[PlayerIdText(member.Player)] = member.Record;
	}
	return data;
}

std::string GetSharedGroupData(const CallRequest& inRequest)
{
	const std::string id = inRequest.Text("SharedGroupId");
	Json data = Json::object();
	Json members = Json::array();
	if (id.ends_with(REQUEST_GROUP))
	{
		data = FriendRequests(inRequest.Service, inRequest.Now, inRequest.Player);
		// Menus ask this every few seconds: after a restart friends are online again at once.
		inRequest.Service.Online.Save(inRequest.Player, inRequest.Now.Now);
	}
	else if (Party* party = inRequest.Service.Friends.Find(id); party != nullptr && party->Has(inRequest.Player))
	{
		party->LastSeen = party->Leader() == inRequest.Player ? Clock::Steady() : party->LastSeen;
		data = PartyData(inRequest.Service, *party, inRequest.Player);
		for (const Party::Member& member : party->Members)
		{
			members.push_back(PlayerIdText(member.Player));
		}
	}
	Json values = Json::object();
	for (const auto& [key, value] : data.items())
	{
		values[key] = {{"Value", value}, {"LastUpdated", DateText(inRequest.Now.Now)}};
	}
	return Json{{"Data", values}, {"Members", members}}.dump();
}

std::string UpdateSharedGroupData(const CallRequest& inRequest)
{
	Party* party = inRequest.Service.Friends.Find(inRequest.Text("SharedGroupId"));
	const auto data = inRequest.Given.find("Data");
	if (party == nullptr || party->Leader() != inRequest.Player || data == inRequest.Given.end() || !data->is_object())
	{
		throw CallError(ErrorCode::Forbidden, "only the leader of a party changes it");
	}
	for (const auto& [key, value] : data->items())
	{
		if (key == "Status")
		{
			party->IsSearching = value != "Wait";
		}
		else if (key == "Server")
		{
			// Its members go where this says: only where the leader's match really is.
			const std::vector<Matchmaker::Found> matches = inRequest.Service.Matches.MatchesOf(inRequest.Player);
			const auto found = std::find_if(matches.begin(), matches.end(), [&](const Matchmaker::Found& inFound) {
				return value == ServerRecord(inFound);
			});
			if (found == matches.end())
			{
				throw CallError(ErrorCode::Forbidden, "the party has no match there");
			}
			party->Match = found->Match->Id;
		}
		else
		{
			throw CallError(ErrorCode::Forbidden, "a party's members are not the leader's to write");
		}
	}
	inRequest.Service.Friends.Store(*party);
	return "{}";
}

constexpr Call SOCIAL_CALLS[] = {
    {"GetLeaderboard", CallFor::Player, GetLeaderboard},
    {"GetLeaderboardAroundPlayer", CallFor::Player, GetLeaderboardAroundPlayer},
    {"GetFriendLeaderboard", CallFor::Player, GetFriendLeaderboard},
    {"GetPlayerStatisticVersions", CallFor::Player, GetPlayerStatisticVersions},
    {"GetPlayerProfile", CallFor::Player, GetPlayerProfile},
    {"GetFriendsList", CallFor::Player, GetFriendsList},
    {"GetSharedGroupData", CallFor::Player, GetSharedGroupData},
    {"UpdateSharedGroupData", CallFor::Player, UpdateSharedGroupData},
};

} // namespace

int PlaceOf(const World& inWorld, std::string_view inStatistic, int inVersion, PlayerId inPlayer)
{
	std::int64_t value = 0;
	{
		Rows own = inWorld.Data.Ask("SELECT value FROM statistics WHERE player=? AND name=? AND version=?", inPlayer,
		                            inStatistic, inVersion);
		if (!own.Next())
		{
			return -1;
		}
		value = own.Number(0);
	}
	Rows better = inWorld.Data.Ask("SELECT COUNT(*) FROM statistics WHERE name=?1 AND version=?2 AND value>=?3"
	                               " AND (value>?3 OR player<?4)",
	                               inStatistic, inVersion, value, inPlayer);
	better.Next();
	return static_cast<int>(better.Number(0));
}

// As his own program has said it: two letters, or nothing.
Json PlacesOf(Account& inAccount)
{
	const auto country = inAccount.Values().find("Country");
	const std::string text = country != inAccount.Values().end() ? country->second.Text : std::string();
	const bool isCountry = text.size() == 2 && std::all_of(text.begin(), text.end(), [](char inLetter) {
		                       return inLetter >= 'A' && inLetter <= 'Z';
	                       });
	return isCountry ? Json::array({{{"CountryCode", text}}}) : Json::array();
}

Json Profile(Account& inAccount, bool inHasPlace)
{
	Json statistics = Json::array();
	for (const auto& [name, statistic] : inAccount.Statistics())
	{
		statistics.push_back({{"Name", name}, {"Version", statistic.Version}, {"Value", statistic.Value}});
	}
	return {{"PlayerId", inAccount.IdText()},
	        {"DisplayName", ShownName(inAccount)},
	        {"AvatarUrl", inAccount.Icon()},
	        {"Statistics", statistics},
	        {"Locations", inHasPlace ? PlacesOf(inAccount) : Json::array()}};
}

std::span<const Call> SocialCalls()
{
	return SOCIAL_CALLS;
}

} // namespace service
