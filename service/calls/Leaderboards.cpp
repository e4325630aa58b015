#include "service/calls/Leaderboards.h"

#include "service/Backend.h"
#include "service/accounts/Names.h"
#include "service/calls/Errors.h"
#include "service/calls/Operations.h"
#include "service/functions/Friends.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace service::calls
{

namespace
{

constexpr int MAX_ROWS = 100;
constexpr const char* PRESENCE = "LastOnlineMMDDHHSS";

struct Row
{
	PlayerId Player;
	int Value;
};

struct LeaderboardQuery
{
	LeaderboardQuery(const CallContext& inCall, const std::string& inStatistic, std::optional<int> inVersion = {})
	    : Statistic(inStatistic), Newest(inCall.Context.Periods.Version(Statistic, inCall.Context.Now)),
	      Version(inVersion.value_or(Newest))
	{
	}
	LeaderboardQuery(const CallContext& inCall, const LeaderboardRequest& inGiven)
	    : LeaderboardQuery(inCall, inGiven.StatisticName, inGiven.Version)
	{
		Start = std::max(inGiven.StartPosition, 0);
		Count = std::clamp(inGiven.MaxResultsCount, 0, MAX_ROWS);
	}

	std::string Statistic;
	int Start = 0;
	int Count = 0;
	int Newest;
	int Version;
};

LeaderboardResult AnswerWith(const CallContext& inCall, const LeaderboardQuery& inQuery, int inFirst,
                             const std::vector<Row>& inRows, bool inHaveProfiles = true)
{
	LeaderboardResult result{.Leaderboard = {}, .Version = inQuery.Version, .NextReset = {}};
	for (const Row& row : inRows)
	{
		Account player(inCall.Context, row.Player);
		result.Leaderboard.push_back({.PlayFabId = player.IdText(),
		                              .DisplayName = ShownName(player),
		                              .Position = inFirst + static_cast<int>(result.Leaderboard.size()),
		                              .StatValue = row.Value,
		                              .Profile = inHaveProfiles ? Profile(player) : PlayerProfile()});
	}
	if (const auto end = inCall.Context.Periods.Begin(inQuery.Statistic, inQuery.Newest + 1))
	{
		result.NextReset = DateText(*end);
	}
	return result;
}

std::optional<int> ValueOf(const RequestContext& inContext, std::string_view inStatistic, int inVersion,
                           PlayerId inPlayer)
{
	Rows rows = inContext.Data.Query("SELECT value FROM statistics WHERE player=? AND name=? AND version=?", inPlayer,
	                                 inStatistic, inVersion);
	return rows.Next() ? std::optional(static_cast<int>(rows.Number(0))) : std::nullopt;
}

// The only statistic with positions. Every player has the others, so counting all better players would be too slow.
constexpr const char* ELITE = "ElitePoints";

// Returns the leaderboard as text from a cache, because it is the same for all players.
const CachedLeaderboard& BestPlayers(const CallContext& inCall, const LeaderboardQuery& inQuery)
{
	static const CachedLeaderboard nobody{0, "", {0}};
	const bool isTable = inQuery.Statistic == ELITE || inQuery.Statistic == "WeekCasualVictories";
	if (!isTable || inQuery.Version > inQuery.Newest || inQuery.Version < inQuery.Newest - 1)
	{
		return nobody;
	}
	constexpr Milliseconds TIME_KEPT = 5 * SECOND;
	const Milliseconds steady = Clock::Steady();
	auto& tables = inCall.Service.BestPlayers;
	std::erase_if(tables, [&](const auto& inTable) { return steady - inTable.second.Read > TIME_KEPT; });
	const std::pair key(inQuery.Statistic, inQuery.Version);
	auto table = tables.find(key);
	if (table == tables.end())
	{
		std::vector<Row> best;
		{
			Rows rows = inCall.Context.Data.Query("SELECT player, value FROM statistics WHERE name=? AND version=?"
			                                      " ORDER BY value DESC, player LIMIT ?",
			                                      inQuery.Statistic, inQuery.Version, MAX_ROWS);
			while (rows.Next())
			{
				best.push_back({rows.Number(0), static_cast<int>(rows.Number(1))});
			}
		}
		CachedLeaderboard read{steady, "", {0}};
		for (const LeaderboardEntry& entry : AnswerWith(inCall, inQuery, 0, best).Leaderboard)
		{
			read.Rows += JsonRecord::ToText(entry) + ",";
			read.Begins.push_back(read.Rows.size());
		}
		table = tables.emplace(key, std::move(read)).first;
	}
	return table->second;
}

} // namespace

Reply<LeaderboardResult> GetLeaderboard(const CallContext& inCall, const LeaderboardRequest& inGiven)
{
	const LeaderboardQuery query(inCall, inGiven);
	const CachedLeaderboard& best = BestPlayers(inCall, query);
	const std::size_t start = std::min(static_cast<std::size_t>(query.Start), best.Begins.size() - 1);
	const std::size_t end = std::min(start + static_cast<std::size_t>(query.Count), best.Begins.size() - 1);
	std::string text = JsonRecord::ToText(AnswerWith(inCall, query, 0, {}));
	if (start < end)
	{
		constexpr std::string_view LIST = "\"Leaderboard\":[";
		const std::size_t length = best.Begins[end] - best.Begins[start] - 1; // without the last comma
		text.insert(text.find(LIST) + LIST.size(), best.Rows, best.Begins[start], length);
	}
	return Reply<LeaderboardResult>::Written(std::move(text));
}

// Returns only the player's own row, which is all that clients need.
Reply<LeaderboardResult> GetLeaderboardAroundPlayer(const CallContext& inCall, const LeaderboardRequest& inGiven)
{
	const LeaderboardQuery query(inCall, inGiven);
	const std::optional<int> value =
	    query.Statistic == ELITE ? ValueOf(inCall.Context, ELITE, query.Version, inCall.Player) : std::nullopt;
	return value ? AnswerWith(inCall, query, ElitePlace(inCall.Context, query.Version, inCall.Player),
	                          {{inCall.Player, *value}})
	             : AnswerWith(inCall, query, 0, {});
}

Reply<LeaderboardResult> GetFriendLeaderboard(const CallContext& inCall, const LeaderboardRequest& inGiven)
{
	const LeaderboardQuery query(inCall, inGiven);
	std::vector<PlayerId> players = FriendsOf(inCall.Context, inCall.Player);
	players.push_back(inCall.Player);
	std::vector<Row> rows;
	for (const PlayerId player : players)
	{
		std::optional<int> value;
		if (query.Statistic != PRESENCE)
		{
			value = ValueOf(inCall.Context, query.Statistic, query.Version, player);
		}
		else if (const auto seen = inCall.Service.Online.LastSeen(player))
		{
			value = PresenceStamp(*seen);
		}
		if (value)
		{
			rows.push_back({player, *value});
		}
	}
	std::sort(rows.begin(), rows.end(), [](const Row& inOne, const Row& inOther) {
		return inOne.Value != inOther.Value ? inOne.Value > inOther.Value : inOne.Player < inOther.Player;
	});
	const auto start = std::min(static_cast<std::size_t>(query.Start), rows.size());
	rows.erase(rows.begin(), rows.begin() + static_cast<std::ptrdiff_t>(start));
	rows.resize(std::min(rows.size(), static_cast<std::size_t>(query.Count)), Row{});
	// Menus poll this for the presence of friends. Profiles come with the friends list.
	return AnswerWith(inCall, query, query.Start, rows, false);
}

Reply<StatisticVersionsResult> GetPlayerStatisticVersions(const CallContext& inCall, const StatisticRequest& inGiven)
{
	const LeaderboardQuery query(inCall, inGiven.StatisticName);
	StatisticVersionsResult result;
	for (int version = std::max(query.Newest - MAX_ROWS + 1, 0); version <= query.Newest; ++version)
	{
		result.StatisticVersions.push_back({query.Statistic, version});
	}
	return result;
}

Reply<ProfileResult> GetPlayerProfile(const CallContext& inCall, const PlayerRequest& inGiven)
{
	Account player(inCall.Context, inGiven.PlayFabId.empty() ? inCall.Player : PlayerIdFromText(inGiven.PlayFabId));
	if (!player.Exists())
	{
		throw ApiError(ErrorCode::NotFound, "unknown player");
	}
	return ProfileResult{Profile(player)};
}

Reply<FriendsResult> GetFriendsList(const CallContext& inCall, const NoRecord&)
{
	FriendsResult result;
	for (const PlayerId id : FriendsOf(inCall.Context, inCall.Player))
	{
		Account player(inCall.Context, id);
		result.Friends.push_back({player.IdText(), Profile(player, false)});
	}
	return result;
}

// --- Shared groups: a player's friend requests, or a party ---

namespace
{

constexpr std::string_view REQUEST_GROUP = "FriendRequests";

// Returns the connection data of the player's slot in that match, or an empty string if there is none. Searching all
// matches would take too long.
std::string ServerRecord(Backend& inBackend, const std::string& inLobby, PlayerId inPlayer)
{
	Lobby* match = inBackend.Matches.Find(inLobby);
	const Seat* seat = match != nullptr && !match->IsOver() ? match->FindSeat(inPlayer) : nullptr;
	return seat != nullptr ? match->IPv4 + "|" + match->IPv6 + "|" + std::to_string(match->Port) + "|" + match->Id +
	                             "|" + seat->Ticket
	                       : "";
}

std::string LobbyIn(std::string_view inServerRecord)
{
	for (int field = 0; field < 3; ++field)
	{
		inServerRecord.remove_prefix(inServerRecord.find('|') + 1);
	}
	return std::string(inServerRecord.substr(0, inServerRecord.find('|')));
}

// The party as this member may see it: with their own match ticket, and without a server if they have no slot there.
OrderedMap<UserDataRecord> PartyData(Backend& inBackend, const Party& inParty, PlayerId inReader)
{
	OrderedMap<UserDataRecord> data = {{"Status", {inParty.IsSearching ? "MatchSearch" : "Wait"}},
	                                   {"Category", {inParty.IsRanked ? "Ranked" : "Casual"}}};
	if (const std::string server = ServerRecord(inBackend, inParty.Match, inReader); !server.empty())
	{
		data["Server"].Value = server;
	}
	for (const Party::Member& member : inParty.Members)
	{
		data[PlayerIdText(member.Player)].Value = member.Record;
	}
	return data;
}

} // namespace

Reply<SharedGroupResult> GetSharedGroupData(const CallContext& inCall, const SharedGroupRequest& inGiven)
{
	const std::string& id = inGiven.SharedGroupId;
	SharedGroupResult result;
	if (id.ends_with(REQUEST_GROUP))
	{
		const Document requests = FriendRequests(inCall.Service, inCall.Context, inCall.Player);
		for (const auto& [name, value] : requests.items())
		{
			result.Data[name].Value = value.get<std::string>();
		}
		// Menus poll this, so that players are shown as online again soon after a restart.
		inCall.Service.Online.Save(inCall.Player, inCall.Context.Now);
	}
	else if (Party* party = inCall.Service.OpenParties.Find(id);
	         party != nullptr && party->MarkSeen(inCall.Player, inCall.NetHash))
	{
		result.Data = PartyData(inCall.Service, *party, inCall.Player);
		for (const Party::Member& member : party->Members)
		{
			result.MemberIds.push_back(PlayerIdText(member.Player));
		}
	}
	return result;
}

Reply<NoRecord> UpdateSharedGroupData(const CallContext& inCall, const UpdateSharedGroupRequest& inGiven)
{
	Party* party = inCall.Service.OpenParties.Find(inGiven.SharedGroupId);
	if (party == nullptr || party->Leader() != inCall.Player)
	{
		throw ApiError(ErrorCode::Forbidden, "only the leader can change a party");
	}
	Party changed = *party; // a refused request changes nothing
	for (const auto& [key, value] : inGiven.Data)
	{
		if (key == "Status")
		{
			changed.IsSearching = value != "Wait";
		}
		else if (key == "Server")
		{
			// The members connect to this server, so it must be that of the leader's real match.
			const std::string lobby = LobbyIn(value);
			if (value.empty() || value != ServerRecord(inCall.Service, lobby, inCall.Player))
			{
				throw ApiError(ErrorCode::Forbidden, "the party has no match in this lobby");
			}
			changed.Match = lobby;
		}
		else
		{
			throw ApiError(ErrorCode::Forbidden, "the leader can't write the party's members");
		}
	}
	*party = std::move(changed);
	inCall.Service.OpenParties.Store(*party);
	return NoRecord();
}

} // namespace service::calls

namespace service
{

int ElitePlace(const RequestContext& inContext, int inSeason, PlayerId inPlayer)
{
	const std::optional<int> value = calls::ValueOf(inContext, calls::ELITE, inSeason, inPlayer);
	if (!value)
	{
		return -1;
	}
	Rows better = inContext.Data.Query("SELECT COUNT(*) FROM statistics WHERE name=?1 AND version=?2 AND value>=?3"
	                                   " AND (value>?3 OR player<?4)",
	                                   calls::ELITE, inSeason, *value, inPlayer);
	better.Next();
	return static_cast<int>(better.Number(0));
}

PlayerProfile Profile(Account& inAccount, bool inHasPlace)
{
	PlayerProfile profile{.PlayerId = inAccount.IdText(),
	                      .DisplayName = ShownName(inAccount),
	                      .AvatarUrl = inAccount.Icon(),
	                      .Locations = {},
	                      .Statistics = {}};
	for (const auto& [name, statistic] : inAccount.Statistics())
	{
		profile.Statistics.push_back({name, static_cast<int>(statistic.Value), static_cast<int>(statistic.Version)});
	}
	if (!inHasPlace)
	{
		return profile;
	}
	// As reported by the player's client: two letters, or nothing.
	const auto country = inAccount.Values().find("Country");
	const std::string text = country != inAccount.Values().end() ? country->second.Text : std::string();
	const bool isCountry = text.size() == 2 && std::all_of(text.begin(), text.end(), [](char inLetter) {
		                       return inLetter >= 'A' && inLetter <= 'Z';
	                       });
	if (isCountry)
	{
		profile.Locations.push_back({text});
	}
	return profile;
}

} // namespace service
