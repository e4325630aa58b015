#pragma once

#include "service/matchmaking/MatchStorage.h"

#include <map>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

namespace service
{

class Content;

// Matchmaker: assigns players to the lobbies of match servers. A search gets its slots at once if there is room,
// otherwise it waits in the matchmaking queue for the next server or free slot. Everything is stored as well, so that
// players don't notice a restart of the backend.
class Matchmaker
{
public:
	Matchmaker(Database& inDatabase, const Content& inContent);
	// Reloads everything from the database. Call it after a rollback.
	void Load();

	// --- Servers ---
	const Lobby& Register(Lobby inLobby);
	// Records a heartbeat of the server. Returns nullptr if the lobby is unknown or closed.
	Lobby* Heartbeat(const std::string& inLobby);
	Lobby* Find(const std::string& inLobby);
	void Close(Lobby& inLobby);
	// Lets a player with a ticket join. Returns false if other players have taken all slots.
	bool Redeem(Lobby& inLobby, Seat& inSeat);
	void SetDefeat(Lobby& inLobby, Seat& inSeat, std::string inReport);
	struct Defeat
	{
		std::string Lobby;
		std::string GameMode;
		PlayerId Player = 0;
		std::string Report;
	};
	// Returns the defeats of players who have not returned before the end of their match.
	std::vector<Defeat> FinalDefeats() const;
	void ForgetDefeat(const Defeat& inDefeat);
	// Queues the players of a match for another one, each on their side. Repeating the call changes nothing.
	void Rematch(const Lobby& inOld, const std::map<PlayerId, char>& inTeams, const std::string& inGameMode,
	             const std::optional<MapRotation>& inExtra);

	// --- Players ---
	void Search(SearchParty inParty);
	// Removes the player from the queue, with the whole party if they lead it, and from a slot that they have not taken
	// yet.
	void Cancel(PlayerId inPlayer);
	// Does the same, but players can still return to a match that they have joined.
	void StopWaiting(PlayerId inPlayer);
	struct Found
	{
		const Lobby* Match = nullptr;
		const Seat* Place = nullptr;
	};
	// Returns the match that was found for the player, if any. Also serves as a heartbeat: players who stop polling get
	// no slot until they poll again.
	Found Poll(PlayerId inPlayer);
	bool IsWaiting(PlayerId inPlayer) const { return m_Turns.contains(inPlayer); }
	// Returns the current slot of a player of that match: there, or in the match to which its players have gone on.
	Found FindRejoin(PlayerId inPlayer, const std::string& inLobby);
	// Returns all matches of the player whose servers may still run.
	std::vector<Found> MatchesOf(PlayerId inPlayer);

	struct Usage
	{
		int Matches = 0;
		int IdleServers = 0;
		int OutdatedServers = 0; // of the idle ones: updated players can't get them
		int Waiting = 0;         // players in the queue
		std::vector<PlayerId> Playing;
	};
	Usage CurrentUsage() const;

	// Handles timeouts: silent servers, unused slots, and requests without polls.
	void Tick();

private:
	void LoadLobbies();
	void LoadQueue();
	bool IsLatestLobby(const Lobby& inLobby, PlayerId inPlayer) const;
	Found FindMatch(PlayerId inPlayer);
	using OpenLobbies = std::map<MatchPool, std::vector<Lobby*>>;
	OpenLobbies FindOpen();
	// Returns the lobbies that the party can get, or nullptr. These have its network protocol. Once an outdated one has
	// no servers any more, they are all others, which tell the players to update the game.
	static const OpenLobbies::value_type* PoolFor(const OpenLobbies& inOpen, const SearchParty& inParty);
	// Assigns the party to one of these lobbies. Sets outIsRoomMade if one of its players has given up an old slot
	// there.
	bool TrySeat(const MatchRequest& inRequest, const std::vector<Lobby*>& inOpen, bool& outIsRoomMade);
	void SeatWaiting();
	void Enqueue(MatchRequest inRequest);
	void Unseat(Lobby& inLobby, PlayerId inPlayer);
	// Both return whether other players may have room now.
	bool LeaveSeat(PlayerId inPlayer);
	bool LeaveQueue(PlayerId inPlayer);
	MatchRequests::iterator Drop(MatchRequests::iterator inRequest);
	bool IsDeprioritized(const SearchParty& inParty) const;
	// Moves requests that no longer deserve low priority to the end of the normal queue.
	void MoveUp();
	void FreeLateSeats(Lobby& inLobby);
	void Store(const Lobby& inLobby, const Seat& inSeat);
	void Forget(const std::string& inLobby);

	MatchStorage m_Storage;
	const Content& m_Content;
	Lobbies m_Lobbies;
	std::unordered_map<PlayerId, std::string> m_SeatedIn; // the latest open lobby of each player
	MatchRequests m_Queue;
	std::unordered_map<PlayerId, std::int64_t> m_Turns;   // position in the queue of each player's request
	std::unordered_map<PlayerId, Milliseconds> m_NoShows; // when a player last failed to come
	std::int64_t m_NextTurn = 1;
};

} // namespace service
