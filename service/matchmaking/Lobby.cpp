#include "service/matchmaking/Lobby.h"

#include "service/Secrets.h"
#include "service/content/Content.h"

#include <algorithm>
#include <utility>

namespace service
{

namespace
{

// Clients poll for their slot every five seconds, and need a few more to connect to the server.
constexpr Milliseconds ARRIVAL_TIMEOUT = 12 * SECOND;

char OtherSide(char inTeam)
{
	return inTeam == 'A' ? 'B' : 'A';
}

template <class Condition>
int Count(const std::vector<Seat>& inSeats, Condition inCondition)
{
	return static_cast<int>(std::count_if(inSeats.begin(), inSeats.end(), inCondition));
}

int SeatsOn(const Lobby& inLobby, char inTeam)
{
	return Count(inLobby.Seats, [&](const Seat& inSeat) { return inSeat.Team == inTeam; });
}

int PlayersOn(const Lobby& inLobby, char inTeam)
{
	return Count(inLobby.Seats, [&](const Seat& inSeat) { return inSeat.Team == inTeam && inSeat.IsRedeemed; });
}

// Overbooking: if more players have stayed away than have joined, two replacements are invited for each of the
// difference. So a flood of fake searches delays the others only by seconds.
int ExtraSeatsPerSide(const Lobby& inLobby, bool inHasTwoSides)
{
	const int came = Count(inLobby.Seats, [](const Seat& inSeat) { return inSeat.IsRedeemed; });
	return std::max(0, inLobby.NoShows - came) * (inHasTwoSides ? 1 : 2);
}

// Whether no player has connected in time, for example because of a firewall.
bool SeemsUnreachable(const Lobby& inLobby)
{
	return !inLobby.HasPlayers() && Clock::Steady() - inLobby.Chosen > ARRIVAL_TIMEOUT;
}

} // namespace

Seat* Lobby::FindSeat(PlayerId inPlayer)
{
	const auto found =
	    std::find_if(Seats.begin(), Seats.end(), [&](const Seat& inSeat) { return inSeat.Player == inPlayer; });
	return found != Seats.end() ? &*found : nullptr;
}

bool Lobby::IsOver() const
{
	// A lost server never reports the end of its match.
	return !IsOpen && (HasQuit || Clock::Steady() - Closed > MAX_MATCH_LENGTH);
}

bool Lobby::HasPlayers() const
{
	return std::any_of(Seats.begin(), Seats.end(), [](const Seat& inSeat) { return inSeat.IsRedeemed; });
}

bool Lobby::IsSameRegistration(const Lobby& inNew) const
{
	const bool isAlike = PoolOf(*this) == PoolOf(inNew) && OwnMode == inNew.OwnMode && IPv6 == inNew.IPv6;
	return isAlike && IsOpen && !HasHeartbeat && !HasPlayers();
}

std::optional<char> Lobby::RoomFor(int inPlayers, const MatchMode& inMode) const
{
	const bool hasTwoSides = inMode.Kind != MatchKind::Tutorial;
	const int extra = ExtraSeatsPerSide(*this, hasTwoSides);
	const auto hasRoom = [&](char inTeam) {
		return PlayersOn(*this, inTeam) + inPlayers <= inMode.SeatsPerSide &&
		       SeatsOn(*this, inTeam) + inPlayers <= inMode.SeatsPerSide + extra;
	};
	const char emptier = !hasTwoSides || SeatsOn(*this, 'A') <= SeatsOn(*this, 'B') ? 'A' : 'B';
	return hasRoom(emptier)                             ? std::optional(emptier)
	       : hasTwoSides && hasRoom(OtherSide(emptier)) ? std::optional(OtherSide(emptier))
	                                                    : std::nullopt;
}

int Lobby::Expected() const
{
	return Count(Seats, [](const Seat& inSeat) { return !inSeat.IsLate; });
}

bool Lobby::Enter(Seat& inSeat, const MatchMode& inMode)
{
	if (PlayersOn(*this, inSeat.Team) >= inMode.SeatsPerSide)
	{
		const char other = OtherSide(inSeat.Team);
		if (inMode.Kind == MatchKind::Tutorial || PlayersOn(*this, other) >= inMode.SeatsPerSide)
		{
			return false;
		}
		inSeat.Team = other;
	}
	inSeat.IsRedeemed = true;
	NoShows -= inSeat.IsLate ? 1 : 0;
	inSeat.IsLate = false;
	return true;
}

void Lobby::MarkLate(Milliseconds inSteady)
{
	for (Seat& seat : Seats)
	{
		if (!seat.IsRedeemed && !seat.IsLate && inSteady - seat.Seated > ARRIVAL_TIMEOUT)
		{
			seat.IsLate = true;
			++NoShows;
		}
	}
}

Lobby* ChooseLobby(const std::vector<Lobby*>& inOpen, const MatchRequest& inRequest, const MatchMode& inMode,
                   char& outTeam)
{
	const SearchParty& party = inRequest.Who;
	const auto size = static_cast<int>(party.Players.size());
	Lobby* idle = nullptr;
	Lobby* fullest = nullptr;
	// Otherwise several players would keep each other on a server that none of them can reach.
	const auto rank = [](const Lobby& inLobby) { return std::pair(!SeemsUnreachable(inLobby), inLobby.Expected()); };
	for (Lobby* lobby : inOpen)
	{
		if (!lobby->OwnMode.empty() && lobby->OwnMode != party.GameMode)
		{
			continue;
		}
		if (lobby->GameMode.empty())
		{
			// If the last players could not reach a server, such as behind a firewall, the next ones get another.
			idle = idle == nullptr || lobby->Chosen < idle->Chosen ? lobby : idle;
			continue;
		}
		// A rematch gets a lobby of its own.
		const bool isSought = inRequest.Teams.empty() && lobby->GameMode == party.GameMode;
		const std::optional<char> side = isSought ? lobby->RoomFor(size, inMode) : std::nullopt;
		if (side && (fullest == nullptr || rank(*lobby) > rank(*fullest)))
		{
			fullest = lobby;
			outTeam = *side;
		}
	}
	if (idle != nullptr && (fullest == nullptr || SeemsUnreachable(*fullest)))
	{
		outTeam = inMode.Kind == MatchKind::Tutorial || Secrets::Random(2) == 0 ? 'A' : 'B';
		return idle;
	}
	return fullest;
}

} // namespace service
