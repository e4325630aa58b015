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

// What a server knows of the map's rotation; goes on from match to match.
struct MapRotation
{
	std::string Map;
	int MapRepeatIndex = 0;
	int IsNextInLine = 0;
};

// A player's place in a match.
struct Seat
{
	PlayerId Player = 0;
	char Team = 'A';
	std::string Ticket;
	Milliseconds Seated = 0; // by the steady clock
	bool IsRedeemed = false;
	bool IsLate = false; // others are asked in his stead, but he may still come
	// What the server has told of him when he left. He may come back; it counts once the match is over.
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
	std::string IPv4;
	std::string IPv6;
	int Port = 0;
	std::string OwnMode;  // the only one that it takes; empty for any
	std::string GameMode; // of the match; empty while it is idle
	std::optional<MapRotation> Extra;
	Milliseconds Registered = 0;
	Milliseconds LastSeen = 0; // by the steady clock
	bool HasHeartbeat = false; // to its server, which has asked after it since the backend's start
	bool IsOpen = true;
	bool HasQuit = false;
	Milliseconds Closed = 0; // to newcomers, and later for good; by the steady clock
	int NoShows = 0;         // who were seated, and did not come in time
	std::vector<Seat> Seats;

	Seat* FindSeat(PlayerId inPlayer);
	bool IsOver() const;
	bool HasPlayers() const; // who have come in, and may have left again
	// By the same server, which has not heard that it has one already.
	bool IsSameRegistration(const Lobby& inNew) const;
	// The side on which so many find room together; none when there is none.
	std::optional<char> RoomFor(int inPlayers, const MatchMode& inMode) const;
	// Who is there or may come any moment.
	int Expected() const;
	// Lets a player in who holds a ticket. False when others have taken all places meanwhile.
	bool Enter(Seat& inSeat, const MatchMode& inMode);
	// Whoever has been silent for long is late. True when others may be asked in somebody's stead.
	bool MarkLate(Milliseconds inSteady);
};

// Some who want to play together.
struct SearchParty
{
	std::vector<PlayerId> Players; // the leader first
	std::string Title;
	std::string Build;
	std::string Region;
	std::string GameMode;
	// Where they call from, if one of them has never finished a match.
	std::string NewcomersFrom = {};
};

// What waits for a place.
struct MatchRequest
{
	SearchParty Who;
	std::map<PlayerId, char> Teams = {}; // of a rematch
	std::optional<MapRotation> Extra = {};
	Milliseconds LastPoll = 0;
};

// Title, build and region, which players and server must have in common.
using MatchPool = std::tuple<std::string_view, std::string_view, std::string_view>;

template <class PoolMember>
MatchPool PoolOf(const PoolMember& inMember)
{
	return {inMember.Title, inMember.Build, inMember.Region};
}

// The fullest of these open lobbies with room on one side, else an idle one; none when all are full. Also tells the
// side.
Lobby* ChooseLobby(const std::vector<Lobby*>& inOpen, const MatchRequest& inRequest, const MatchMode& inMode,
                   char& outTeam);

} // namespace service
