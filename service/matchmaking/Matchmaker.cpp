#include "service/matchmaking/Matchmaker.h"

#include "service/Secrets.h"
#include "service/content/Content.h"
#include "service/storage/Database.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace service
{

namespace
{

constexpr Milliseconds SILENCE_OF_SERVER = 15 * SECOND;
constexpr Milliseconds SILENCE_OF_PLAYER = 20 * SECOND;
constexpr Milliseconds TIME_TO_REDEEM = 30 * SECOND;
constexpr Milliseconds MEMORY_OF_MATCH = 30 * MINUTE;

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
	if (const Json& extra = inStored.at("Extra"); !extra.is_null())
	{
		lobby.Extra = MatchExtra{extra.at("Map"), extra.at("MapRepeatIndex"), extra.at("IsNextInLine")};
	}
	lobby.Registered = inStored.at("Registered");
	lobby.IsOpen = inStored.at("IsOpen");
	lobby.HasQuit = inStored.at("HasQuit");
	lobby.Closed = inStored.at("Closed");
	lobby.LastSeen = Clock::Steady();
	return lobby;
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
			lobby->second.Seats.push_back(
			    {seats.Number(1), team.front(), stored.at("Ticket"), Clock::Steady(), stored.at("IsRedeemed")});
			if (stored.at("IsCurrent"))
			{
				m_SeatedIn[seats.Number(1)] = lobby->first;
			}
		}
	}
}

void Matchmaker::Store(const Lobby& inLobby)
{
	m_Database.Do("INSERT OR REPLACE INTO lobbies (id, content) VALUES (?,?)", inLobby.Id, ToJson(inLobby).dump());
}

void Matchmaker::Store(const Lobby& inLobby, const Seat& inSeat)
{
	const auto current = m_SeatedIn.find(inSeat.Player);
	const Json content = {{"Team", std::string(1, inSeat.Team)},
	                      {"Ticket", inSeat.Ticket},
	                      {"IsRedeemed", inSeat.IsRedeemed},
	                      {"IsCurrent", current != m_SeatedIn.end() && current->second == inLobby.Id}};
	m_Database.Do("INSERT INTO seats (lobby, player, content) VALUES (?,?,?)"
	              " ON CONFLICT (lobby, player) DO UPDATE SET content=excluded.content",
	              inLobby.Id, inSeat.Player, content.dump());
}

const Lobby& Matchmaker::Register(Lobby inLobby, Milliseconds inNow)
{
	// A server that was lost, and has been replaced in the same place, would keep its players waiting.
	for (auto& [id, old] : m_Lobbies)
	{
		if (old.IsOpen && old.IPv4 == inLobby.IPv4 && old.Port == inLobby.Port)
		{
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
	inLobby.HasQuit = inLobby.HasQuit || !inLobby.IsOpen || isEmpty;
	inLobby.Closed = inLobby.IsOpen ? inNow : inLobby.Closed;
	inLobby.IsOpen = false;
	Store(inLobby);
}

void Matchmaker::Redeem(Lobby& inLobby, Seat& inSeat)
{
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

void Matchmaker::ForgetRequest(PlayerId inPlayer)
{
	const auto turn = m_Turns.find(inPlayer);
	const auto request = turn != m_Turns.end() ? m_Queue.find(turn->second) : m_Queue.end();
	if (request != m_Queue.end())
	{
		for (const PlayerId player : request->second.Who.Players)
		{
			m_Turns.erase(player);
		}
		m_Queue.erase(request);
	}
}

void Matchmaker::Cancel(PlayerId inPlayer)
{
	ForgetRequest(inPlayer);
	const auto seated = m_SeatedIn.find(inPlayer);
	if (seated == m_SeatedIn.end())
	{
		return;
	}
	Lobby* lobby = Find(seated->second);
	m_SeatedIn.erase(seated);
	const Seat* seat = lobby != nullptr ? lobby->FindSeat(inPlayer) : nullptr;
	if (seat == nullptr)
	{
		return;
	}
	if (seat->IsRedeemed)
	{
		Store(*lobby, *seat); // his report still counts
	}
	else
	{
		Unseat(*lobby, inPlayer);
		SeatWaiting();
	}
}

void Matchmaker::Enqueue(Request inRequest)
{
	for (const PlayerId player : inRequest.Who.Players)
	{
		Cancel(player);
	}
	inRequest.LastPoll = Clock::Steady();
	if (TrySeat(inRequest))
	{
		return;
	}
	const std::uint64_t turn = m_NextTurn++;
	for (const PlayerId player : inRequest.Who.Players)
	{
		m_Turns[player] = turn;
	}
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
	std::map<char, std::string> tickets; // friends of one side share theirs
	for (const PlayerId player : inRequest.Who.Players)
	{
		const auto own = inRequest.Teams.find(player);
		const char side = own != inRequest.Teams.end() ? own->second : team;
		std::string& ticket = tickets[side];
		ticket = ticket.empty() ? NewTicket(side) : ticket;
		m_SeatedIn[player] = lobby->Id;
		// He may have been there before, and have left.
		std::erase_if(lobby->Seats, [&](const Seat& inSeat) { return inSeat.Player == player; });
		lobby->Seats.push_back({player, side, ticket, Clock::Steady()});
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
		if (!TrySeat(request->second))
		{
			++request;
			continue;
		}
		for (const PlayerId player : request->second.Who.Players)
		{
			m_Turns.erase(player);
		}
		request = m_Queue.erase(request);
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
		const Seat* seat = lobby.HasQuit ? nullptr : lobby.FindSeat(inPlayer);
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
		std::vector<PlayerId> late;
		for (const Seat& seat : lobby.Seats)
		{
			if (!seat.IsRedeemed && steady - seat.Seated > TIME_TO_REDEEM)
			{
				late.push_back(seat.Player);
			}
		}
		for (const PlayerId player : late)
		{
			Unseat(lobby, player);
			m_SeatedIn.erase(player);
			isRoomMade = true;
		}
		const bool isOver = !lobby.IsOpen && inNow - lobby.Closed > MEMORY_OF_MATCH;
		if (isOver)
		{
			Forget(next->first);
		}
		next = isOver ? m_Lobbies.erase(next) : std::next(next);
	}
	std::vector<PlayerId> gone;
	for (const auto& [turn, request] : m_Queue)
	{
		if (steady - request.LastPoll > SILENCE_OF_PLAYER)
		{
			gone.push_back(request.Who.Players.front());
		}
	}
	for (const PlayerId player : gone)
	{
		ForgetRequest(player);
	}
	if (isRoomMade)
	{
		SeatWaiting();
	}
}

} // namespace service
