#include "service/matchmaking/Matchmaker.h"

#include "game/defs/match/NetHashLoader.h"
#include "service/Secrets.h"
#include "service/content/Content.h"
#include "service/storage/Database.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <iterator>
#include <set>
#include <string_view>
#include <tuple>
#include <utility>

namespace service
{

namespace
{

constexpr Milliseconds SERVER_TIMEOUT = 15 * SECOND;
constexpr Milliseconds PLAYER_TIMEOUT = 20 * SECOND;
constexpr Milliseconds SEARCH_RETENTION = 5 * MINUTE;
constexpr Milliseconds REDEEM_TIMEOUT = 30 * SECOND;
constexpr Milliseconds MATCH_RETENTION = 30 * MINUTE;
constexpr Milliseconds SERVER_RESTART_TIME = MINUTE; // between two matches
constexpr Milliseconds NO_SHOW_PENALTY = 10 * MINUTE;
// From one address. Further ones get low priority until these have been served.
constexpr int MAX_QUEUED_NEWCOMERS = 8;
// Added to the positions of low-priority requests, so that they come last.
constexpr std::int64_t LOW_PRIORITY = std::int64_t(1) << 40;

bool IsSilent(const MatchRequest& inRequest)
{
	return Clock::Steady() - inRequest.LastPoll > PLAYER_TIMEOUT;
}

std::string NewTicket(char inTeam)
{
	return std::string(1, inTeam) + "-" + Secrets::NewToken();
}

// If there is no room for one party, there is none for others of the same kind.
using PartyKind = std::tuple<std::size_t, bool, std::string_view, MatchPool>;

PartyKind KindOf(const MatchRequest& inRequest, const MatchPool& inPool)
{
	return {inRequest.Who.Players.size(), inRequest.Teams.empty(), inRequest.Who.GameMode, inPool};
}

MatchPool OfAnyProtocol(MatchPool inPool)
{
	std::get<3>(inPool) = "any";
	return inPool;
}

} // namespace

Matchmaker::Matchmaker(Database& inDatabase, const Content& inContent) : m_Storage(inDatabase), m_Content(inContent)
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
	const Lobbies old = std::exchange(m_Lobbies, m_Storage.LoadLobbies(m_SeatedIn));
	for (auto& [id, lobby] : m_Lobbies)
	{
		const auto known = old.find(id);
		if (known == old.end())
		{
			continue;
		}
		// Otherwise failing requests could keep resetting the timeouts.
		lobby.LastSeen = known->second.LastSeen;
		const bool isAsBefore = lobby.IsOpen == known->second.IsOpen && lobby.HasQuit == known->second.HasQuit;
		lobby.Closed = isAsBefore ? known->second.Closed : lobby.Closed;
		lobby.NoShows = known->second.NoShows;
		lobby.Chosen = known->second.Chosen;
		lobby.HasHeartbeat = known->second.HasHeartbeat;
		for (const Seat& before : known->second.Seats)
		{
			if (Seat* seat = lobby.FindSeat(before.Player))
			{
				seat->Seated = before.Seated;
				seat->IsLate = before.IsLate && !seat->IsRedeemed;
			}
		}
	}
}

void Matchmaker::LoadQueue()
{
	const MatchRequests old = std::exchange(m_Queue, m_Storage.LoadRequests());
	m_Turns.clear();
	for (auto& [turn, request] : m_Queue)
	{
		if (const auto known = old.find(turn); known != old.end())
		{
			request.LastPoll = known->second.LastPoll;
			request.Who.NewcomersFrom = known->second.Who.NewcomersFrom;
		}
		for (const PlayerId player : request.Who.Players)
		{
			m_Turns[player] = turn;
		}
		m_NextTurn = std::max(m_NextTurn, turn % LOW_PRIORITY + 1);
	}
}

bool Matchmaker::IsLatestLobby(const Lobby& inLobby, PlayerId inPlayer) const
{
	const auto latest = m_SeatedIn.find(inPlayer);
	return latest != m_SeatedIn.end() && latest->second == inLobby.Id;
}

void Matchmaker::Store(const Lobby& inLobby, const Seat& inSeat)
{
	m_Storage.Store(inLobby, inSeat, IsLatestLobby(inLobby, inSeat.Player));
}

const Lobby& Matchmaker::Register(Lobby inLobby)
{
	// Replaces a server that was lost. Otherwise its players would keep waiting, or be sent back to its old match.
	for (auto& [id, old] : m_Lobbies)
	{
		if (!old.HasQuit && old.IPv4 == inLobby.IPv4 && old.Port == inLobby.Port)
		{
			if (old.IsSameRegistration(inLobby))
			{
				old.LastSeen = Clock::Steady();
				return old; // players may be on their way there
			}
			old.IsOpen = false;
			Close(old);
		}
	}
	inLobby.Id = Secrets::NewToken();
	inLobby.Registered = Clock::Now();
	inLobby.LastSeen = Clock::Steady();
	Lobby& lobby = m_Lobbies[inLobby.Id] = std::move(inLobby);
	m_Storage.Store(lobby);
	SeatWaiting();
	return lobby;
}

Lobby* Matchmaker::Find(const std::string& inLobby)
{
	const auto found = m_Lobbies.find(inLobby);
	return found != m_Lobbies.end() ? &found->second : nullptr;
}

Lobby* Matchmaker::Heartbeat(const std::string& inLobby)
{
	Lobby* lobby = Find(inLobby);
	if (lobby == nullptr || !lobby->IsOpen)
	{
		return nullptr;
	}
	lobby->LastSeen = Clock::Steady();
	lobby->HasHeartbeat = true;
	return lobby;
}

void Matchmaker::Close(Lobby& inLobby)
{
	// Match servers call this when the match starts, and again when they quit. An idle server that is being shut down
	// also calls it first, and still plays a match if players are on their way.
	inLobby.Closed = inLobby.HasQuit ? inLobby.Closed : Clock::Steady();
	inLobby.HasQuit = inLobby.HasQuit || !inLobby.IsOpen || inLobby.Seats.empty();
	inLobby.IsOpen = false;
	m_Storage.Store(inLobby);
}

void Matchmaker::SetDefeat(Lobby& inLobby, Seat& inSeat, std::string inReport)
{
	if (inSeat.Defeat != inReport)
	{
		inSeat.Defeat = std::move(inReport);
		Store(inLobby, inSeat);
	}
}

std::vector<Matchmaker::Defeat> Matchmaker::FinalDefeats() const
{
	std::vector<Defeat> defeats;
	for (const auto& [id, lobby] : m_Lobbies)
	{
		for (const Seat& seat : lobby.Seats)
		{
			if (!seat.Defeat.empty() && lobby.IsOver())
			{
				defeats.push_back({id, lobby.GameMode, seat.Player, seat.Defeat});
			}
		}
	}
	return defeats;
}

void Matchmaker::ForgetDefeat(const Defeat& inDefeat)
{
	Lobby* lobby = Find(inDefeat.Lobby);
	if (Seat* seat = lobby != nullptr ? lobby->FindSeat(inDefeat.Player) : nullptr)
	{
		SetDefeat(*lobby, *seat, {});
	}
}

bool Matchmaker::Redeem(Lobby& inLobby, Seat& inSeat)
{
	if (inSeat.IsRedeemed)
	{
		// The player rejoins. If they have looked for another match meanwhile, this one is theirs again.
		if (m_SeatedIn.try_emplace(inSeat.Player, inLobby.Id).second)
		{
			Store(inLobby, inSeat);
		}
		return true;
	}
	const MatchMode* mode = m_Content.FindMode(inLobby.GameMode);
	if (mode == nullptr || !inLobby.Enter(inSeat, *mode))
	{
		LeaveSeat(inSeat.Player); // otherwise it would count as a no-show
		return false;
	}
	m_NoShows.erase(inSeat.Player);
	Store(inLobby, inSeat);
	return true;
}

void Matchmaker::Unseat(Lobby& inLobby, PlayerId inPlayer)
{
	std::erase_if(inLobby.Seats, [&](const Seat& inSeat) { return inSeat.Player == inPlayer; });
	m_Storage.ForgetSeat(inLobby.Id, inPlayer);
	if (inLobby.Seats.empty() && !inLobby.GameMode.empty())
	{
		inLobby.GameMode.clear();
		inLobby.Extra.reset();
		inLobby.NoShows = 0;
		m_Storage.Store(inLobby);
	}
}

MatchRequests::iterator Matchmaker::Drop(MatchRequests::iterator inRequest)
{
	for (const PlayerId player : inRequest->second.Who.Players)
	{
		m_Turns.erase(player);
	}
	m_Storage.ForgetRequest(inRequest->first);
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
	MatchRequest& request = found->second;
	// The players of a rematch have no leader.
	const bool isLeader = request.Teams.empty() && request.Who.Players.front() == inPlayer;
	if (isLeader || request.Who.Players.size() == 1)
	{
		Drop(found);
		return false;
	}
	std::erase(request.Who.Players, inPlayer);
	request.Teams.erase(inPlayer);
	m_Turns.erase(inPlayer);
	m_Storage.Store(found->first, request);
	return true; // the smaller party may fit now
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
		Store(*lobby, *seat); // the result of the match still counts
		return false;
	}
	const bool isOpen = lobby->IsOpen; // a closed lobby takes no other players
	Unseat(*lobby, inPlayer);
	return isOpen;
}

void Matchmaker::Cancel(PlayerId inPlayer)
{
	const bool isSmaller = LeaveQueue(inPlayer);
	if (LeaveSeat(inPlayer) || isSmaller)
	{
		SeatWaiting();
	}
}

void Matchmaker::StopWaiting(PlayerId inPlayer)
{
	const bool isSmaller = LeaveQueue(inPlayer);
	const bool isOnTheWay = FindMatch(inPlayer).Match != nullptr;
	if ((isOnTheWay && LeaveSeat(inPlayer)) || isSmaller)
	{
		SeatWaiting();
	}
}

// Low priority after a no-show, and for a crowd of newcomers from one address. Otherwise a few clients that never join
// could keep all others from playing.
bool Matchmaker::IsDeprioritized(const SearchParty& inParty) const
{
	const bool hasLapsed = std::any_of(inParty.Players.begin(), inParty.Players.end(),
	                                   [&](PlayerId inPlayer) { return m_NoShows.contains(inPlayer); });
	const auto isNeighbour = [&](const auto& inRequest) {
		return inRequest.second.Who.NewcomersFrom == inParty.NewcomersFrom;
	};
	return hasLapsed ||
	       (!inParty.NewcomersFrom.empty() &&
	        std::count_if(m_Queue.begin(), m_Queue.lower_bound(LOW_PRIORITY), isNeighbour) >= MAX_QUEUED_NEWCOMERS);
}

void Matchmaker::MoveUp()
{
	for (auto next = m_Queue.lower_bound(LOW_PRIORITY); next != m_Queue.end();)
	{
		const auto request = next++;
		if (IsDeprioritized(request->second.Who))
		{
			continue;
		}
		m_Storage.ForgetRequest(request->first);
		auto moved = m_Queue.extract(request);
		moved.key() = m_NextTurn++;
		for (const PlayerId player : moved.mapped().Who.Players)
		{
			m_Turns[player] = moved.key();
		}
		m_Storage.Store(moved.key(), moved.mapped());
		m_Queue.insert(std::move(moved));
	}
}

void Matchmaker::Enqueue(MatchRequest inRequest)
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
	const OpenLobbies open = FindOpen();
	const auto* pool = PoolFor(open, inRequest.Who);
	if (pool != nullptr && TrySeat(inRequest, pool->second, isRoomMade))
	{
		return;
	}
	const std::int64_t turn = m_NextTurn++ + (IsDeprioritized(inRequest.Who) ? LOW_PRIORITY : 0);
	for (const PlayerId player : inRequest.Who.Players)
	{
		m_Turns[player] = turn;
	}
	m_Storage.Store(turn, inRequest);
	m_Queue.emplace(turn, std::move(inRequest));
}

void Matchmaker::Search(SearchParty inParty)
{
	Enqueue({.Who = std::move(inParty), .Teams = {}, .Extra = {}});
}

void Matchmaker::Rematch(const Lobby& inOld, const std::map<PlayerId, char>& inTeams, const std::string& inGameMode,
                         const std::optional<MapRotation>& inExtra)
{
	MatchRequest request{.Who = {{}, inOld.Title, inOld.Build, inOld.Region, inGameMode}, .Extra = inExtra};
	request.Who.NetHash = inOld.NetHash;
	for (const auto& [player, team] : inTeams)
	{
		// Some players may have moved on before the server could ask, perhaps with other friends.
		if (IsLatestLobby(inOld, player) && !IsWaiting(player))
		{
			request.Who.Players.push_back(player);
			request.Teams[player] = team;
		}
	}
	if (!request.Who.Players.empty())
	{
		Enqueue(std::move(request));
	}
}

Matchmaker::OpenLobbies Matchmaker::FindOpen()
{
	OpenLobbies open;
	for (auto& [id, lobby] : m_Lobbies)
	{
		if (lobby.IsOver() && Clock::Steady() - lobby.Closed > SERVER_RESTART_TIME)
		{
			continue;
		}
		std::vector<Lobby*>& pool = open[PoolOf(lobby)]; // stays empty while all of its servers are busy
		if (lobby.IsOpen)
		{
			pool.push_back(&lobby);
			open[OfAnyProtocol(PoolOf(lobby))].push_back(&lobby);
		}
	}
	return open;
}

const Matchmaker::OpenLobbies::value_type* Matchmaker::PoolFor(const OpenLobbies& inOpen, const SearchParty& inParty)
{
	auto pool = inOpen.find(PoolOf(inParty));
	// Hosts update the backend first. So players of its protocol are up to date, and wait for the next updated server.
	if (pool == inOpen.end() && inParty.NetHash != NetHashLoader::LoadHashFromResource())
	{
		pool = inOpen.find(OfAnyProtocol(PoolOf(inParty)));
	}
	return pool != inOpen.end() ? &*pool : nullptr;
}

bool Matchmaker::TrySeat(const MatchRequest& inRequest, const std::vector<Lobby*>& inOpen, bool& outIsRoomMade)
{
	const MatchMode* mode = m_Content.FindMode(inRequest.Who.GameMode);
	char team = 'A';
	Lobby* lobby = mode != nullptr ? ChooseLobby(inOpen, inRequest, *mode, team) : nullptr;
	if (lobby == nullptr)
	{
		return false;
	}
	if (lobby->GameMode.empty())
	{
		lobby->GameMode = inRequest.Who.GameMode;
		lobby->Extra = inRequest.Extra;
		lobby->Chosen = Clock::Steady();
		m_Storage.Store(*lobby);
	}
	for (const PlayerId player : inRequest.Who.Players)
	{
		const auto own = inRequest.Teams.find(player);
		const char side = own != inRequest.Teams.end() ? own->second : team;
		m_SeatedIn[player] = lobby->Id;
		// The player may have left this lobby earlier.
		const std::size_t left =
		    std::erase_if(lobby->Seats, [&](const Seat& inSeat) { return inSeat.Player == player; });
		outIsRoomMade = outIsRoomMade || left > 0;
		// One ticket each. With a shared one, players could pass for each other.
		lobby->Seats.push_back(
		    {.Player = player, .Team = side, .Ticket = NewTicket(side), .Seated = Clock::Steady(), .Defeat = {}});
		Store(*lobby, lobby->Seats.back());
	}
	return true;
}

void Matchmaker::SeatWaiting()
{
	// Grouped by pool: thousands of requests may wait, each for a made-up region and build. Searching all lobbies for
	// each of them would block the backend.
	const OpenLobbies open = FindOpen();
	std::set<PartyKind> withoutRoom;
	for (auto next = m_Queue.begin(); next != m_Queue.end();)
	{
		const auto request = next++;
		const auto* pool = PoolFor(open, request->second.Who);
		if (pool == nullptr || IsSilent(request->second) || withoutRoom.contains(KindOf(request->second, pool->first)))
		{
			continue;
		}
		bool isRoomMade = false;
		if (!TrySeat(request->second, pool->second, isRoomMade))
		{
			withoutRoom.insert(KindOf(request->second, pool->first));
			continue;
		}
		if (isRoomMade)
		{
			withoutRoom.clear();
		}
		Drop(request);
	}
}

Matchmaker::Found Matchmaker::FindMatch(PlayerId inPlayer)
{
	const auto seated = m_SeatedIn.find(inPlayer);
	Lobby* lobby = seated != m_SeatedIn.end() ? Find(seated->second) : nullptr;
	const Seat* seat = lobby != nullptr ? lobby->FindSeat(inPlayer) : nullptr;
	// Players who have already joined that match want another one.
	return seat != nullptr && !seat->IsRedeemed ? Found{lobby, seat} : Found{};
}

Matchmaker::Found Matchmaker::Poll(PlayerId inPlayer)
{
	const auto turn = m_Turns.find(inPlayer);
	const auto request = turn != m_Turns.end() ? m_Queue.find(turn->second) : m_Queue.end();
	if (request != m_Queue.end())
	{
		const bool wasSilent = IsSilent(request->second);
		request->second.LastPoll = Clock::Steady();
		if (wasSilent)
		{
			SeatWaiting(); // there may have been room for a while
		}
	}
	return IsWaiting(inPlayer) ? Found() : FindMatch(inPlayer);
}

Matchmaker::Found Matchmaker::FindRejoin(PlayerId inPlayer, const std::string& inLobby)
{
	Lobby* lobby = Find(inLobby);
	const Seat* seat = lobby != nullptr ? lobby->FindSeat(inPlayer) : nullptr;
	if (seat == nullptr)
	{
		return {};
	}
	const Found next = FindMatch(inPlayer);
	const bool hasNext = next.Match != nullptr && !next.Match->IsOver();
	return hasNext ? next : !lobby->IsOver() ? Found{lobby, seat} : Found{};
}

std::vector<Matchmaker::Found> Matchmaker::MatchesOf(PlayerId inPlayer)
{
	std::vector<Found> matches;
	for (auto& [id, lobby] : m_Lobbies)
	{
		const Seat* seat = lobby.IsOver() ? nullptr : lobby.FindSeat(inPlayer);
		if (seat != nullptr)
		{
			matches.push_back({&lobby, seat});
		}
	}
	return matches;
}

void Matchmaker::Forget(const std::string& inLobby)
{
	m_Storage.Forget(inLobby);
	std::erase_if(m_SeatedIn, [&](const auto& inSeat) { return inSeat.second == inLobby; });
}

void Matchmaker::FreeLateSeats(Lobby& inLobby)
{
	const Milliseconds steady = Clock::Steady();
	inLobby.MarkLate(steady);
	std::vector<PlayerId> lost;
	for (const Seat& seat : inLobby.Seats)
	{
		if (!seat.IsRedeemed && steady - seat.Seated > REDEEM_TIMEOUT)
		{
			lost.push_back(seat.Player);
		}
	}
	for (const PlayerId player : lost)
	{
		Unseat(inLobby, player);
		m_SeatedIn.erase(player);
		m_NoShows[player] = steady;
	}
}

Matchmaker::Usage Matchmaker::CurrentUsage() const
{
	Usage usage{.Waiting = static_cast<int>(m_Turns.size()), .Playing = {}};
	for (const auto& [id, lobby] : m_Lobbies)
	{
		const bool isIdle = lobby.IsOpen && lobby.GameMode.empty();
		usage.IdleServers += isIdle ? 1 : 0;
		usage.OutdatedServers += isIdle && lobby.NetHash != NetHashLoader::LoadHashFromResource() ? 1 : 0;
		if (!lobby.IsOver() && lobby.HasPlayers())
		{
			++usage.Matches;
			for (const Seat& seat : lobby.Seats)
			{
				if (seat.IsRedeemed)
				{
					usage.Playing.push_back(seat.Player);
				}
			}
		}
	}
	return usage;
}

void Matchmaker::Tick()
{
	const Milliseconds steady = Clock::Steady();
	for (auto next = m_Lobbies.begin(); next != m_Lobbies.end();)
	{
		Lobby& lobby = next->second;
		if (lobby.IsOpen && steady - lobby.LastSeen > SERVER_TIMEOUT)
		{
			Close(lobby);
		}
		FreeLateSeats(lobby);
		const bool isForgotten =
		    lobby.IsOver() && steady - lobby.Closed > MATCH_RETENTION + (lobby.HasQuit ? 0 : Lobby::MAX_MATCH_LENGTH);
		if (isForgotten)
		{
			Forget(next->first);
		}
		next = isForgotten ? m_Lobbies.erase(next) : std::next(next);
	}
	for (auto request = m_Queue.begin(); request != m_Queue.end();)
	{
		request = steady - request->second.LastPoll > SEARCH_RETENTION ? Drop(request) : std::next(request);
	}
	std::erase_if(m_NoShows, [&](const auto& inLapse) { return steady - inLapse.second > NO_SHOW_PENALTY; });
	SeatWaiting();
	MoveUp();
}

} // namespace service
