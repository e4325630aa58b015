#include "service/matchmaking/Matchmaker.h"

#include "service/Secrets.h"
#include "service/content/Content.h"
#include "service/storage/Database.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <utility>

namespace service
{

namespace
{

constexpr Milliseconds SILENCE_OF_SERVER = 15 * SECOND;
constexpr Milliseconds SILENCE_OF_PLAYER = 20 * SECOND;
constexpr Milliseconds TIME_TO_REDEEM = 30 * SECOND;
constexpr Milliseconds LONGEST_MATCH = 30 * MINUTE;
constexpr Milliseconds MEMORY_OF_MATCH = 30 * MINUTE;
constexpr Milliseconds MEMORY_OF_LAPSE = 10 * MINUTE;
// Added to the turns of those who wait behind all others.
constexpr std::int64_t BEHIND = std::int64_t(1) << 40;

std::string NewTicket(char inTeam)
{
	return std::string(1, inTeam) + "-" + Secrets::NewToken();
}

int SeatsOf(const Lobby& inLobby, char inTeam)
{
	return static_cast<int>(std::count_if(inLobby.Seats.begin(), inLobby.Seats.end(),
	                                      [&](const Seat& inSeat) { return inSeat.Team == inTeam; }));
}

Json ToJson(const std::optional<MatchExtra>& inExtra)
{
	return inExtra ? Json{{"Map", inExtra->Map},
	                      {"MapRepeatIndex", inExtra->MapRepeatIndex},
	                      {"IsNextInLine", inExtra->IsNextInLine}}
	               : Json();
}

Json ToJson(const Lobby& inLobby)
{
	return {{"Title", inLobby.Title},         {"Build", inLobby.Build},
	        {"Region", inLobby.Region},       {"IPv4", inLobby.IPv4},
	        {"IPv6", inLobby.IPv6},           {"Port", inLobby.Port},
	        {"OwnMode", inLobby.OwnMode},     {"GameMode", inLobby.GameMode},
	        {"Extra", ToJson(inLobby.Extra)}, {"Registered", inLobby.Registered},
	        {"IsOpen", inLobby.IsOpen},       {"HasQuit", inLobby.HasQuit},
	        {"Closed", inLobby.Closed}};
}

std::optional<MatchExtra> ExtraFrom(const Json& inStored)
{
	return inStored.is_null() ? std::nullopt
	                          : std::optional(MatchExtra{inStored.at("Map"), inStored.at("MapRepeatIndex"),
	                                                     inStored.at("IsNextInLine")});
}

Lobby LobbyFrom(const std::string& inId, const Json& inStored)
{
	Lobby lobby;
	lobby.Id = inId;
	lobby.Title = inStored.at("Title");
	lobby.Build = inStored.at("Build");
	lobby.Region = inStored.at("Region");
	lobby.IPv4 = inStored.at("IPv4");
	lobby.IPv6 = inStored.at("IPv6");
	lobby.Port = inStored.at("Port");
	lobby.OwnMode = inStored.at("OwnMode");
	lobby.GameMode = inStored.at("GameMode");
	lobby.Extra = ExtraFrom(inStored.at("Extra"));
	lobby.Registered = inStored.at("Registered");
	lobby.IsOpen = inStored.at("IsOpen");
	lobby.HasQuit = inStored.at("HasQuit");
	lobby.Closed = inStored.at("Closed");
	lobby.LastSeen = Clock::Steady();
	return lobby;
}

bool IsOver(const Lobby& inLobby, Milliseconds inNow)
{
	// One whose server was lost has never told of its end.
	return !inLobby.IsOpen && (inLobby.HasQuit || inNow - inLobby.Closed > LONGEST_MATCH);
}

} // namespace

Seat* Lobby::FindSeat(PlayerId inPlayer)
{
	const auto found =
	    std::find_if(Seats.begin(), Seats.end(), [&](const Seat& inSeat) { return inSeat.Player == inPlayer; });
	return found != Seats.end() ? &*found : nullptr;
}

Matchmaker::Matchmaker(Database& inDatabase, const Content& inContent) : m_Database(inDatabase), m_Content(inContent)
{
	Load();
}

void Matchmaker::Load()
{
	LoadLobbies();
	LoadQueue();
}

void Matchmaker::LoadLobbies()
{
	m_Lobbies.clear();
	m_SeatedIn.clear();
	Rows lobbies = m_Database.Ask("SELECT id, content FROM lobbies");
	while (lobbies.Next())
	{
		m_Lobbies[lobbies.Text(0)] = LobbyFrom(lobbies.Text(0), Json::parse(lobbies.Text(1)));
	}
	Rows seats = m_Database.Ask("SELECT lobby, player, content FROM seats");
	while (seats.Next())
	{
		const auto lobby = m_Lobbies.find(seats.Text(0));
		const Json stored = Json::parse(seats.Text(2));
		if (lobby != m_Lobbies.end())
		{
			const std::string team = stored.at("Team");
			lobby->second.Seats.push_back({seats.Number(1), team.front(), stored.at("Ticket"), Clock::Steady(),
			                               stored.at("IsRedeemed"), stored.value("Defeat", "")});
			if (stored.at("IsCurrent"))
			{
				m_SeatedIn[seats.Number(1)] = lobby->first;
			}
		}
	}
}

void Matchmaker::LoadQueue()
{
	const Requests old = std::exchange(m_Queue, {});
	m_Turns.clear();
	Rows rows = m_Database.Ask("SELECT turn, content FROM searches");
	while (rows.Next())
	{
		const std::int64_t turn = rows.Number(0);
		const auto known = old.find(turn);
		Request request = RequestFrom(Json::parse(rows.Text(1)));
		request.LastPoll = known != old.end() ? known->second.LastPoll : Clock::Steady();
		for (const PlayerId player : request.Who.Players)
		{
			m_Turns[player] = turn;
		}
		m_NextTurn = std::max(m_NextTurn, turn % BEHIND + 1);
		m_Queue.emplace(turn, std::move(request));
	}
}

Json Matchmaker::ToJson(const Request& inRequest)
{
	const Party& who = inRequest.Who;
	std::string teams; // one letter a player; none when they have no sides of their own
	for (const PlayerId player : who.Players)
	{
		const auto team = inRequest.Teams.find(player);
		teams += team != inRequest.Teams.end() ? std::string(1, team->second) : "";
	}
	return {{"Players", who.Players},
	        {"Title", who.Title},
	        {"Build", who.Build},
	        {"Region", who.Region},
	        {"GameMode", who.GameMode},
	        {"Teams", teams},
	        {"Extra", service::ToJson(inRequest.Extra)}};
}

Matchmaker::Request Matchmaker::RequestFrom(const Json& inStored)
{
	Request request;
	request.Who = {inStored.at("Players").get<std::vector<PlayerId>>(), inStored.at("Title"), inStored.at("Build"),
	               inStored.at("Region"), inStored.at("GameMode")};
	const std::string teams = inStored.at("Teams");
	for (std::size_t i = 0; i < teams.size(); ++i)
	{
		request.Teams[request.Who.Players.at(i)] = teams[i];
	}
	request.Extra = ExtraFrom(inStored.at("Extra"));
	return request;
}

void Matchmaker::Store(std::int64_t inTurn, const Request& inRequest)
{
	m_Database.Do("INSERT OR REPLACE INTO searches (turn, content) VALUES (?,?)", inTurn, ToJson(inRequest).dump());
}

void Matchmaker::Store(const Lobby& inLobby)
{
	m_Database.Do("INSERT OR REPLACE INTO lobbies (id, content) VALUES (?,?)", inLobby.Id,
	              service::ToJson(inLobby).dump());
}

void Matchmaker::Store(const Lobby& inLobby, const Seat& inSeat)
{
	const auto current = m_SeatedIn.find(inSeat.Player);
	const Json content = {{"Team", std::string(1, inSeat.Team)},
	                      {"Ticket", inSeat.Ticket},
	                      {"IsRedeemed", inSeat.IsRedeemed},
	                      {"Defeat", inSeat.Defeat},
	                      {"IsCurrent", current != m_SeatedIn.end() && current->second == inLobby.Id}};
	m_Database.Do("INSERT INTO seats (lobby, player, content) VALUES (?,?,?)"
	              " ON CONFLICT (lobby, player) DO UPDATE SET content=excluded.content",
	              inLobby.Id, inSeat.Player, content.dump());
}

const Lobby& Matchmaker::Register(Lobby inLobby, Milliseconds inNow)
{
	// A server that was lost, and has been replaced in the same place, would keep its players waiting, and those who
	// were in its match would be sent back there.
	for (auto& [id, old] : m_Lobbies)
	{
		if (!old.HasQuit && old.IPv4 == inLobby.IPv4 && old.Port == inLobby.Port)
		{
			old.IsOpen = false;
			Close(old, inNow);
		}
	}
	inLobby.Id = Secrets::NewToken();
	inLobby.Registered = inNow;
	inLobby.LastSeen = Clock::Steady();
	Lobby& lobby = m_Lobbies[inLobby.Id] = std::move(inLobby);
	Store(lobby);
	SeatWaiting();
	return lobby;
}

Lobby* Matchmaker::Find(const std::string& inLobby)
{
	const auto found = m_Lobbies.find(inLobby);
	return found != m_Lobbies.end() ? &found->second : nullptr;
}

Lobby* Matchmaker::Visit(const std::string& inLobby)
{
	Lobby* lobby = Find(inLobby);
	if (lobby == nullptr || !lobby->IsOpen)
	{
		return nullptr;
	}
	lobby->LastSeen = Clock::Steady();
	return lobby;
}

void Matchmaker::Close(Lobby& inLobby, Milliseconds inNow)
{
	// A server says it once before the match begins, and again when it goes.
	const bool isEmpty =
	    std::none_of(inLobby.Seats.begin(), inLobby.Seats.end(), [](const Seat& inSeat) { return inSeat.IsRedeemed; });
	inLobby.Closed = inLobby.HasQuit ? inLobby.Closed : inNow;
	inLobby.HasQuit = inLobby.HasQuit || !inLobby.IsOpen || isEmpty;
	inLobby.IsOpen = false;
	Store(inLobby);
}

void Matchmaker::SetDefeat(Lobby& inLobby, Seat& inSeat, std::string inReport)
{
	if (inSeat.Defeat != inReport)
	{
		inSeat.Defeat = std::move(inReport);
		Store(inLobby, inSeat);
	}
}

std::vector<Matchmaker::Defeat> Matchmaker::FinalDefeats(Milliseconds inNow) const
{
	std::vector<Defeat> defeats;
	for (const auto& [id, lobby] : m_Lobbies)
	{
		for (const Seat& seat : lobby.Seats)
		{
			if (!seat.Defeat.empty() && IsOver(lobby, inNow))
			{
				defeats.push_back({id, lobby.GameMode, seat.Player, seat.Defeat});
			}
		}
	}
	return defeats;
}

void Matchmaker::Redeem(Lobby& inLobby, Seat& inSeat)
{
	m_Lapses.erase(inSeat.Player);
	if (!inSeat.IsRedeemed)
	{
		inSeat.IsRedeemed = true;
		Store(inLobby, inSeat);
	}
}

void Matchmaker::Unseat(Lobby& inLobby, PlayerId inPlayer)
{
	std::erase_if(inLobby.Seats, [&](const Seat& inSeat) { return inSeat.Player == inPlayer; });
	m_Database.Do("DELETE FROM seats WHERE lobby=? AND player=?", inLobby.Id, inPlayer);
	if (inLobby.Seats.empty() && !inLobby.GameMode.empty())
	{
		inLobby.GameMode.clear();
		inLobby.Extra.reset();
		Store(inLobby);
	}
}

Matchmaker::Requests::iterator Matchmaker::Drop(Requests::iterator inRequest)
{
	for (const PlayerId player : inRequest->second.Who.Players)
	{
		m_Turns.erase(player);
	}
	m_Database.Do("DELETE FROM searches WHERE turn=?", inRequest->first);
	return m_Queue.erase(inRequest);
}

bool Matchmaker::LeaveQueue(PlayerId inPlayer)
{
	const auto turn = m_Turns.find(inPlayer);
	const auto found = turn != m_Turns.end() ? m_Queue.find(turn->second) : m_Queue.end();
	if (found == m_Queue.end())
	{
		return false;
	}
	Request& request = found->second;
	// Those who go on after a match follow nobody.
	const bool isLeader = request.Teams.empty() && request.Who.Players.front() == inPlayer;
	if (isLeader || request.Who.Players.size() == 1)
	{
		Drop(found);
		return false;
	}
	std::erase(request.Who.Players, inPlayer);
	request.Teams.erase(inPlayer);
	m_Turns.erase(inPlayer);
	Store(found->first, request);
	return true; // the smaller group fits where it did not
}

bool Matchmaker::LeaveSeat(PlayerId inPlayer)
{
	const auto seated = m_SeatedIn.find(inPlayer);
	if (seated == m_SeatedIn.end())
	{
		return false;
	}
	Lobby* lobby = Find(seated->second);
	m_SeatedIn.erase(seated);
	const Seat* seat = lobby != nullptr ? lobby->FindSeat(inPlayer) : nullptr;
	if (seat == nullptr)
	{
		return false;
	}
	if (seat->IsRedeemed)
	{
		Store(*lobby, *seat); // his report still counts
		return false;
	}
	Unseat(*lobby, inPlayer);
	return true;
}

void Matchmaker::Cancel(PlayerId inPlayer)
{
	const bool isSmaller = LeaveQueue(inPlayer);
	if (LeaveSeat(inPlayer) || isSmaller)
	{
		SeatWaiting();
	}
}

bool Matchmaker::HasLapsed(const Party& inParty) const
{
	return std::any_of(inParty.Players.begin(), inParty.Players.end(),
	                   [&](PlayerId inPlayer) { return m_Lapses.contains(inPlayer); });
}

void Matchmaker::Enqueue(Request inRequest)
{
	bool isRoomMade = false;
	for (const PlayerId player : inRequest.Who.Players)
	{
		isRoomMade = LeaveQueue(player) || isRoomMade;
		isRoomMade = LeaveSeat(player) || isRoomMade;
	}
	if (isRoomMade)
	{
		SeatWaiting();
	}
	inRequest.LastPoll = Clock::Steady();
	if (TrySeat(inRequest))
	{
		return;
	}
	// Or a few who never come could keep the others from playing for as long as they like.
	const std::int64_t turn = m_NextTurn++ + (HasLapsed(inRequest.Who) ? BEHIND : 0);
	for (const PlayerId player : inRequest.Who.Players)
	{
		m_Turns[player] = turn;
	}
	Store(turn, inRequest);
	m_Queue.emplace(turn, std::move(inRequest));
}

void Matchmaker::Search(Party inParty)
{
	Enqueue({.Who = std::move(inParty), .Teams = {}, .Extra = {}});
}

void Matchmaker::Rematch(const Lobby& inOld, const std::map<PlayerId, char>& inTeams, const std::string& inGameMode,
                         const std::optional<MatchExtra>& inExtra)
{
	Request request{
	    .Who = {{}, inOld.Title, inOld.Build, inOld.Region, inGameMode}, .Teams = inTeams, .Extra = inExtra};
	for (const auto& [player, team] : inTeams)
	{
		request.Who.Players.push_back(player);
	}
	if (!request.Who.Players.empty())
	{
		Enqueue(std::move(request));
	}
}

Lobby* Matchmaker::ChooseLobby(const Request& inRequest, const MatchMode& inMode, char& outTeam)
{
	const Party& party = inRequest.Who;
	const auto size = static_cast<int>(party.Players.size());
	Lobby* idle = nullptr;
	Lobby* fullest = nullptr;
	for (auto& [id, lobby] : m_Lobbies)
	{
		const bool isFitting = lobby.IsOpen && lobby.Title == party.Title && lobby.Build == party.Build &&
		                       lobby.Region == party.Region &&
		                       (lobby.OwnMode.empty() || lobby.OwnMode == party.GameMode);
		if (!isFitting)
		{
			continue;
		}
		if (lobby.GameMode.empty())
		{
			idle = idle == nullptr ? &lobby : idle;
			continue;
		}
		const int a = SeatsOf(lobby, 'A');
		const int b = SeatsOf(lobby, 'B');
		const char team = a <= b || inMode.Kind == MatchKind::Tutorial ? 'A' : 'B';
		const bool hasRoom = inMode.Kind != MatchKind::Tutorial && std::min(a, b) + size <= inMode.SeatsPerSide;
		// Old companions go on together, in a match of their own.
		const bool isBetter = fullest == nullptr || lobby.Seats.size() > fullest->Seats.size();
		if (inRequest.Teams.empty() && lobby.GameMode == party.GameMode && hasRoom && isBetter)
		{
			fullest = &lobby;
			outTeam = team;
		}
	}
	if (fullest == nullptr && idle != nullptr)
	{
		outTeam = inMode.Kind == MatchKind::Tutorial || Secrets::Random(2) == 0 ? 'A' : 'B';
	}
	return fullest != nullptr ? fullest : idle;
}

bool Matchmaker::TrySeat(const Request& inRequest)
{
	const MatchMode* mode = m_Content.FindMode(inRequest.Who.GameMode);
	char team = 'A';
	Lobby* lobby = mode != nullptr ? ChooseLobby(inRequest, *mode, team) : nullptr;
	if (lobby == nullptr)
	{
		return false;
	}
	if (lobby->GameMode.empty())
	{
		lobby->GameMode = inRequest.Who.GameMode;
		lobby->Extra = inRequest.Extra;
		Store(*lobby);
	}
	for (const PlayerId player : inRequest.Who.Players)
	{
		const auto own = inRequest.Teams.find(player);
		const char side = own != inRequest.Teams.end() ? own->second : team;
		m_SeatedIn[player] = lobby->Id;
		// He may have been there before, and have left.
		std::erase_if(lobby->Seats, [&](const Seat& inSeat) { return inSeat.Player == player; });
		// A ticket of his own: with a common one he could be let in as his friend.
		lobby->Seats.push_back(
		    {.Player = player, .Team = side, .Ticket = NewTicket(side), .Seated = Clock::Steady(), .Defeat = {}});
		Store(*lobby, lobby->Seats.back());
	}
	return true;
}

void Matchmaker::SeatWaiting()
{
	const auto isOpen = [](const auto& inLobby) { return inLobby.second.IsOpen; };
	if (std::none_of(m_Lobbies.begin(), m_Lobbies.end(), isOpen))
	{
		return;
	}
	for (auto request = m_Queue.begin(); request != m_Queue.end();)
	{
		request = TrySeat(request->second) ? Drop(request) : std::next(request);
	}
}

Matchmaker::Found Matchmaker::FindMatch(PlayerId inPlayer)
{
	const auto seated = m_SeatedIn.find(inPlayer);
	Lobby* lobby = seated != m_SeatedIn.end() ? Find(seated->second) : nullptr;
	const Seat* seat = lobby != nullptr ? lobby->FindSeat(inPlayer) : nullptr;
	// Whoever has been inside looks for the next match.
	return seat != nullptr && !seat->IsRedeemed ? Found{lobby, seat} : Found{};
}

Matchmaker::Found Matchmaker::Poll(PlayerId inPlayer)
{
	const auto turn = m_Turns.find(inPlayer);
	const auto request = turn != m_Turns.end() ? m_Queue.find(turn->second) : m_Queue.end();
	if (request != m_Queue.end())
	{
		request->second.LastPoll = Clock::Steady();
		return {};
	}
	return FindMatch(inPlayer);
}

std::vector<Matchmaker::Found> Matchmaker::MatchesOf(PlayerId inPlayer)
{
	std::vector<Found> matches;
	for (auto& [id, lobby] : m_Lobbies)
	{
		const Seat* seat = IsOver(lobby, Clock::Now()) ? nullptr : lobby.FindSeat(inPlayer);
		if (seat != nullptr)
		{
			matches.push_back({&lobby, seat});
		}
	}
	return matches;
}

void Matchmaker::Forget(const std::string& inLobby)
{
	m_Database.Do("DELETE FROM lobbies WHERE id=?", inLobby);
	m_Database.Do("DELETE FROM seats WHERE lobby=?", inLobby);
	std::erase_if(m_SeatedIn, [&](const auto& inSeat) { return inSeat.second == inLobby; });
}

bool Matchmaker::FreeLateSeats(Lobby& inLobby)
{
	const Milliseconds steady = Clock::Steady();
	std::vector<PlayerId> late;
	for (const Seat& seat : inLobby.Seats)
	{
		if (!seat.IsRedeemed && steady - seat.Seated > TIME_TO_REDEEM)
		{
			late.push_back(seat.Player);
		}
	}
	for (const PlayerId player : late)
	{
		Unseat(inLobby, player);
		m_SeatedIn.erase(player);
		m_Lapses[player] = steady;
	}
	return !late.empty();
}

void Matchmaker::Tick(Milliseconds inNow)
{
	const Milliseconds steady = Clock::Steady();
	bool isRoomMade = false;
	for (auto next = m_Lobbies.begin(); next != m_Lobbies.end();)
	{
		Lobby& lobby = next->second;
		if (lobby.IsOpen && steady - lobby.LastSeen > SILENCE_OF_SERVER)
		{
			Close(lobby, inNow);
		}
		isRoomMade = FreeLateSeats(lobby) || isRoomMade;
		const bool isForgotten =
		    IsOver(lobby, inNow) && inNow - lobby.Closed > MEMORY_OF_MATCH + (lobby.HasQuit ? 0 : LONGEST_MATCH);
		if (isForgotten)
		{
			Forget(next->first);
		}
		next = isForgotten ? m_Lobbies.erase(next) : std::next(next);
	}
	for (auto request = m_Queue.begin(); request != m_Queue.end();)
	{
		request = steady - request->second.LastPoll > SILENCE_OF_PLAYER ? Drop(request) : std::next(request);
	}
	std::erase_if(m_Lapses, [&](const auto& inLapse) { return steady - inLapse.second > MEMORY_OF_LAPSE; });
	if (isRoomMade)
	{
		SeatWaiting();
	}
}

} // namespace service
