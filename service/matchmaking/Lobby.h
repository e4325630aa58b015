#pragma once

#include "service/Clock.h"
#include "service/accounts/PlayerId.h"

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

namespace service
{

struct MatchMode;

// A server's position in the map rotation, which continues from match to match.
struct MapRotation
{
	std::string Map;
	int MapRepeatIndex = 0;
	int IsNextInLine = 0;
};

// A player's slot in a match.
struct Seat
{
	PlayerId Player = 0;
	char Team = 'A';
	std::string Ticket;
	Milliseconds Seated = 0; // by the steady clock
	bool IsRedeemed = false;
	bool IsLate = false; // replacements are invited; the player may still come
	// The server's report when the player left. It counts as a defeat once the match is over, unless the player has
	// returned.
	std::string Defeat;
};

// A server that plays one match.
struct Lobby
{
	static constexpr Milliseconds MAX_MATCH_LENGTH = 30 * MINUTE;

	std::string Id;
	std::string Title;
	std::string Build;
	std::string Region;
	std::string NetHash; // of its network protocol; empty for builds that don't send it
	std::string IPv4;
	std::string IPv6;
	int Port = 0;
	std::string OwnMode;  // the only mode it takes; empty for any
	std::string GameMode; // of the match; empty while it is idle
	std::optional<MapRotation> Extra;
	Milliseconds Registered = 0;
	Milliseconds LastSeen = 0; // by the steady clock
	bool HasHeartbeat = false; // a heartbeat came since the backend's start
	bool IsOpen = true;
	bool HasQuit = false;
	Milliseconds Closed = 0; // latest closing time, by the steady clock
	int NoShows = 0;         // players who did not come in time
	Milliseconds Chosen = 0; // when the lobby last got its game mode, by the steady clock
	std::vector<Seat> Seats;

	Seat* FindSeat(PlayerId inPlayer);
	bool IsOver() const;
	bool HasPlayers() const; // who have joined, even if they left again
	// Whether the same server registers again because it has not received the response.
	bool IsSameRegistration(const Lobby& inNew) const;
	// Returns the side that has room for all these players, or std::nullopt.
	std::optional<char> RoomFor(int inPlayers, const MatchMode& inMode) const;
	// Number of players who have joined or may still come in time.
	int Expected() const;
	// Lets a player with a ticket join. Returns false if other players have taken all slots meanwhile.
	bool Enter(Seat& inSeat, const MatchMode& inMode);
	// Marks players as late who have not come in time, so that replacements can be invited.
	void MarkLate(Milliseconds inSteady);
};

// Players who search for a match together.
struct SearchParty
{
	std::vector<PlayerId> Players; // the leader first
	std::string Title;
	std::string Build;
	std::string Region;
	std::string GameMode;
	// Client address, if one of the players has never finished a match.
	std::string NewcomersFrom = {};
	std::string NetHash = {}; // as of a lobby
};

// A queued search for a match.
struct MatchRequest
{
	SearchParty Who;
	std::map<PlayerId, char> Teams = {}; // sides for a rematch
	std::optional<MapRotation> Extra = {};
	Milliseconds LastPoll = 0;
};

// Matchmaking pool: title, build, region and network protocol, which players and servers must have in common.
using MatchPool = std::tuple<std::string_view, std::string_view, std::string_view, std::string_view>;

template <class PoolMember>
MatchPool PoolOf(const PoolMember& inMember)
{
	return {inMember.Title, inMember.Build, inMember.Region, inMember.NetHash};
}

// Returns the fullest of these open lobbies with room on one side, otherwise an idle one, or nullptr. Also returns the
// side.
Lobby* ChooseLobby(const std::vector<Lobby*>& inOpen, const MatchRequest& inRequest, const MatchMode& inMode,
                   char& outTeam);

} // namespace service
