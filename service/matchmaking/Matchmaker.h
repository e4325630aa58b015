#pragma once

#include "service/Clock.h"
#include "service/Json.h"
#include "service/accounts/PlayerId.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

namespace service
{

class Content;
class Database;
struct MatchMode;

// What a server knows of the map's rotation; goes on from match to match.
struct MatchExtra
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
	// What the server has told of him when he left. He may come back; it counts once the match is over.
	std::string Defeat;
};

// A server that plays one match.
struct Lobby
{
	std::string Id;
	std::string Title;
	std::string Build;
	std::string Region;
	std::string IPv4;
	std::string IPv6;
	int Port = 0;
	std::string OwnMode;  // the only one that it takes; empty for any
	std::string GameMode; // of the match; empty while it is idle
	std::optional<MatchExtra> Extra;
	Milliseconds Registered = 0;
	Milliseconds LastSeen = 0; // by the steady clock
	bool IsOpen = true;
	bool HasQuit = false;
	Milliseconds Closed = 0; // to newcomers, and later for good
	std::vector<Seat> Seats;

	Seat* FindSeat(PlayerId inPlayer);
};

// Brings players and servers together: whoever asks for a match is seated at once where there is room, and else waits
// for the next server or seat. All of it is stored as well, so that nobody notices when the backend starts anew.
class Matchmaker
{
public:
	struct Party
	{
		std::vector<PlayerId> Players; // the leader first
		std::string Title;
		std::string Build;
		std::string Region;
		std::string GameMode;
	};

	Matchmaker(Database& inDatabase, const Content& inContent);
	// Again from what is stored, when a request's changes have been taken back.
	void Load();

	// --- Servers ---
	const Lobby& Register(Lobby inLobby, Milliseconds inNow);
	// Also tells that the server is still there. None for an unknown or forgotten lobby.
	Lobby* Visit(const std::string& inLobby);
	Lobby* Find(const std::string& inLobby);
	void Close(Lobby& inLobby, Milliseconds inNow);
	void Redeem(Lobby& inLobby, Seat& inSeat);
	void SetDefeat(Lobby& inLobby, Seat& inSeat, std::string inReport);
	struct Defeat
	{
		std::string Lobby;
		std::string GameMode;
		PlayerId Player = 0;
		std::string Report;
	};
	// Of those who have not come back before their match was over.
	std::vector<Defeat> FinalDefeats(Milliseconds inNow) const;
	// The same players want another match, each on his side.
	void Rematch(const Lobby& inOld, const std::map<PlayerId, char>& inTeams, const std::string& inGameMode,
	             const std::optional<MatchExtra>& inExtra);

	// --- Players ---
	void Search(Party inParty);
	// Takes him out of the queue, with his party if he leads it, and out of the seat that he has not taken yet.
	void Cancel(PlayerId inPlayer);
	struct Found
	{
		const Lobby* Match = nullptr;
		const Seat* Place = nullptr;
	};
	Found Poll(PlayerId inPlayer);
	// All whose servers may still be there.
	std::vector<Found> MatchesOf(PlayerId inPlayer);

	// What time ends: silent servers, seats that nobody took, requests that nobody follows.
	void Tick(Milliseconds inNow);

private:
	struct Request
	{
		Party Who;
		std::map<PlayerId, char> Teams; // of a rematch
		std::optional<MatchExtra> Extra;
		Milliseconds LastPoll = 0;
	};
	using Requests = std::map<std::int64_t, Request>;

	static Json ToJson(const Request& inRequest);
	static Request RequestFrom(const Json& inStored);
	void LoadLobbies();
	void LoadQueue();
	Found FindMatch(PlayerId inPlayer);
	bool TrySeat(const Request& inRequest);
	Lobby* ChooseLobby(const Request& inRequest, const MatchMode& inMode, char& outTeam);
	void SeatWaiting();
	void Enqueue(Request inRequest);
	void Unseat(Lobby& inLobby, PlayerId inPlayer);
	// Both tell whether others may find room now.
	bool LeaveSeat(PlayerId inPlayer);
	bool LeaveQueue(PlayerId inPlayer);
	Requests::iterator Drop(Requests::iterator inRequest);
	bool HasLapsed(const Party& inParty) const;
	bool FreeLateSeats(Lobby& inLobby);
	void Store(std::int64_t inTurn, const Request& inRequest);
	void Store(const Lobby& inLobby);
	void Store(const Lobby& inLobby, const Seat& inSeat);
	void Forget(const std::string& inLobby);

	Database& m_Database;
	const Content& m_Content;
	std::map<std::string, Lobby> m_Lobbies;
	std::unordered_map<PlayerId, std::string> m_SeatedIn; // the latest open lobby of each player
	Requests m_Queue;                                     // in the order of asking
	std::unordered_map<PlayerId, std::int64_t> m_Turns;   // of the request that a player belongs to
	std::unordered_map<PlayerId, Milliseconds> m_Lapses;  // when somebody last let his place go to waste
	std::int64_t m_NextTurn = 1;
};

} // namespace service
