#include "service/matchmaking/MatchStorage.h"

#include "service/Document.h"
#include "service/storage/Database.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace service
{

namespace
{

Document ToJson(const std::optional<MapRotation>& inExtra)
{
	return inExtra ? Document{{"Map", inExtra->Map},
	                          {"MapRepeatIndex", inExtra->MapRepeatIndex},
	                          {"IsNextInLine", inExtra->IsNextInLine}}
	               : Document();
}

// The steady clock restarts with the machine, so dates are stored. While the backend runs, a change of the system clock
// has no effect.
Milliseconds DateOf(Milliseconds inSteady)
{
	return Clock::Now() - (Clock::Steady() - inSteady);
}

Milliseconds SteadyFrom(Milliseconds inDate)
{
	return Clock::Steady() - std::max<Milliseconds>(Clock::Now() - inDate, 0);
}

Document ToJson(const Lobby& inLobby)
{
	return {{"Title", inLobby.Title},
	        {"Build", inLobby.Build},
	        {"Region", inLobby.Region},
	        {"NetHash", inLobby.NetHash},
	        {"IPv4", inLobby.IPv4},
	        {"IPv6", inLobby.IPv6},
	        {"Port", inLobby.Port},
	        {"OwnMode", inLobby.OwnMode},
	        {"GameMode", inLobby.GameMode},
	        {"Extra", ToJson(inLobby.Extra)},
	        {"Registered", inLobby.Registered},
	        {"IsOpen", inLobby.IsOpen},
	        {"HasQuit", inLobby.HasQuit},
	        {"Closed", DateOf(inLobby.Closed)}};
}

Document ToJson(const MatchRequest& inRequest)
{
	const SearchParty& who = inRequest.Who;
	std::string teams; // one letter per player; empty without fixed sides
	for (const PlayerId player : who.Players)
	{
		const auto team = inRequest.Teams.find(player);
		teams += team != inRequest.Teams.end() ? std::string(1, team->second) : "";
	}
	return {
	    {"Players", who.Players}, {"Title", who.Title},       {"Build", who.Build}, {"Region", who.Region},
	    {"NetHash", who.NetHash}, {"GameMode", who.GameMode}, {"Teams", teams},     {"Extra", ToJson(inRequest.Extra)}};
}

std::optional<MapRotation> ExtraFrom(const Document& inStored)
{
	return inStored.is_null() ? std::nullopt
	                          : std::optional(MapRotation{inStored.at("Map"), inStored.at("MapRepeatIndex"),
	                                                      inStored.at("IsNextInLine")});
}

Lobby LobbyFrom(const std::string& inId, const Document& inStored)
{
	Lobby lobby;
	lobby.Id = inId;
	lobby.Title = inStored.at("Title");
	lobby.Build = inStored.at("Build");
	lobby.Region = inStored.at("Region");
	lobby.NetHash = inStored.value("NetHash", "");
	lobby.IPv4 = inStored.at("IPv4");
	lobby.IPv6 = inStored.at("IPv6");
	lobby.Port = inStored.at("Port");
	lobby.OwnMode = inStored.at("OwnMode");
	lobby.GameMode = inStored.at("GameMode");
	lobby.Extra = ExtraFrom(inStored.at("Extra"));
	lobby.Registered = inStored.at("Registered");
	lobby.IsOpen = inStored.at("IsOpen");
	lobby.HasQuit = inStored.at("HasQuit");
	lobby.Closed = SteadyFrom(inStored.at("Closed"));
	lobby.LastSeen = Clock::Steady();
	lobby.Chosen = Clock::Steady(); // players may be on their way there
	return lobby;
}

Seat SeatFrom(PlayerId inPlayer, const Document& inStored)
{
	Seat seat;
	seat.Player = inPlayer;
	seat.Team = inStored.at("Team").get<std::string>().front();
	seat.Ticket = inStored.at("Ticket");
	seat.Seated = Clock::Steady();
	seat.IsRedeemed = inStored.at("IsRedeemed");
	seat.Defeat = inStored.value("Defeat", "");
	return seat;
}

MatchRequest RequestFrom(const Document& inStored)
{
	MatchRequest request;
	request.Who = {inStored.at("Players").get<std::vector<PlayerId>>(), inStored.at("Title"), inStored.at("Build"),
	               inStored.at("Region"), inStored.at("GameMode")};
	request.Who.NetHash = inStored.value("NetHash", "");
	const std::string teams = inStored.at("Teams");
	for (std::size_t i = 0; i < teams.size(); ++i)
	{
		request.Teams[request.Who.Players.at(i)] = teams[i];
	}
	request.Extra = ExtraFrom(inStored.at("Extra"));
	request.LastPoll = Clock::Steady();
	return request;
}

} // namespace

Lobbies MatchStorage::LoadLobbies(std::unordered_map<PlayerId, std::string>& outSeatedIn) const
{
	Lobbies lobbies;
	outSeatedIn.clear();
	Rows stored = m_Database.Query("SELECT id, content FROM lobbies");
	while (stored.Next())
	{
		lobbies[stored.Text(0)] = LobbyFrom(stored.Text(0), Document::parse(stored.Text(1)));
	}
	Rows seats = m_Database.Query("SELECT lobby, player, content FROM seats");
	while (seats.Next())
	{
		const auto lobby = lobbies.find(seats.Text(0));
		if (lobby == lobbies.end())
		{
			continue;
		}
		const Document seat = Document::parse(seats.Text(2));
		lobby->second.Seats.push_back(SeatFrom(seats.Number(1), seat));
		if (seat.at("IsCurrent"))
		{
			outSeatedIn[seats.Number(1)] = lobby->first;
		}
	}
	return lobbies;
}

MatchRequests MatchStorage::LoadRequests() const
{
	MatchRequests requests;
	Rows rows = m_Database.Query("SELECT turn, content FROM searches");
	while (rows.Next())
	{
		requests.emplace(rows.Number(0), RequestFrom(Document::parse(rows.Text(1))));
	}
	return requests;
}

void MatchStorage::Store(const Lobby& inLobby)
{
	m_Database.ExecuteUpdate("INSERT OR REPLACE INTO lobbies (id, content) VALUES (?,?)", inLobby.Id,
	                         ToJson(inLobby).dump());
}

void MatchStorage::Store(const Lobby& inLobby, const Seat& inSeat, bool inIsHisLatest)
{
	const Document content = {{"Team", std::string(1, inSeat.Team)},
	                          {"Ticket", inSeat.Ticket},
	                          {"IsRedeemed", inSeat.IsRedeemed},
	                          {"Defeat", inSeat.Defeat},
	                          {"IsCurrent", inIsHisLatest}};
	m_Database.ExecuteUpdate("INSERT INTO seats (lobby, player, content) VALUES (?,?,?)"
	                         " ON CONFLICT (lobby, player) DO UPDATE SET content=excluded.content",
	                         inLobby.Id, inSeat.Player, content.dump());
}

void MatchStorage::Store(std::int64_t inTurn, const MatchRequest& inRequest)
{
	m_Database.ExecuteUpdate("INSERT OR REPLACE INTO searches (turn, content) VALUES (?,?)", inTurn,
	                         ToJson(inRequest).dump());
}

void MatchStorage::Forget(const std::string& inLobby)
{
	m_Database.ExecuteUpdate("DELETE FROM lobbies WHERE id=?", inLobby);
	m_Database.ExecuteUpdate("DELETE FROM seats WHERE lobby=?", inLobby);
}

void MatchStorage::ForgetSeat(const std::string& inLobby, PlayerId inPlayer)
{
	m_Database.ExecuteUpdate("DELETE FROM seats WHERE lobby=? AND player=?", inLobby, inPlayer);
}

void MatchStorage::ForgetRequest(std::int64_t inTurn)
{
	m_Database.ExecuteUpdate("DELETE FROM searches WHERE turn=?", inTurn);
}

} // namespace service
