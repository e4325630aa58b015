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

// Brings players and servers together: whoever asks for a match is seated at once where there is room, and else waits
// for the next server or seat. All of it is stored as well, so that nobody notices when the backend starts anew.
class Matchmaker
{
public:
	Matchmaker(Database& inDatabase, const Content& inContent);
	// Again from what is stored, when a request's changes have been taken back.
	void Load();

	// --- Servers ---
	const Lobby& Register(Lobby inLobby);
	// Also tells that the server is still there. None for an unknown or forgotten lobby.
	Lobby* Heartbeat(const std::string& inLobby);
	Lobby* Find(const std::string& inLobby);
	void Close(Lobby& inLobby);
	// Lets a player in with his ticket. False when others have taken all places before him.
	bool Redeem(Lobby& inLobby, Seat& inSeat);
	void SetDefeat(Lobby& inLobby, Seat& inSeat, std::string inReport);
	struct Defeat
	{
		std::string Lobby;
		std::string GameMode;
		PlayerId Player = 0;
		std::string Report;
	};
	// Of those who have not come back before their match was over.
	std::vector<Defeat> FinalDefeats() const;
	void ForgetDefeat(const Defeat& inDefeat);
	// The same players want another match, each on his side. Asking again changes nothing.
	void Rematch(const Lobby& inOld, const std::map<PlayerId, char>& inTeams, const std::string& inGameMode,
	             const std::optional<MapRotation>& inExtra);

	// --- Players ---
	void Search(SearchParty inParty);
	// Takes him out of the queue, with his party if he leads it, and out of the seat that he has not taken yet.
	void Cancel(PlayerId inPlayer);
	struct Found
	{
		const Lobby* Match = nullptr;
		const Seat* Place = nullptr;
	};
	// Also tells that he is still there: whoever has been silent for long gets no seat until he asks again.
	Found Poll(PlayerId inPlayer);
	bool IsWaiting(PlayerId inPlayer) const { return m_Turns.contains(inPlayer); }
	// The place that a player of that match holds now: there, or in the one to which its players have gone on.
	Found FindRejoin(PlayerId inPlayer, const std::string& inLobby);
	// All whose servers may still be there.
	std::vector<Found> MatchesOf(PlayerId inPlayer);

	// What time ends: silent servers, seats that nobody took, requests that nobody follows.
	void Tick();

private:
	void LoadLobbies();
	void LoadQueue();
	bool IsLatestLobby(const Lobby& inLobby, PlayerId inPlayer) const;
	Found FindMatch(PlayerId inPlayer);
	std::map<MatchPool, std::vector<Lobby*>> FindOpen();
	// In one of these lobbies. Also tells whether others may find room in a seat that one of them has given up for it.
	bool TrySeat(const MatchRequest& inRequest, const std::vector<Lobby*>& inOpen, bool& outIsRoomMade);
	void SeatWaiting();
	void Enqueue(MatchRequest inRequest);
	void Unseat(Lobby& inLobby, PlayerId inPlayer);
	// Both tell whether others may find room now.
	bool LeaveSeat(PlayerId inPlayer);
	bool LeaveQueue(PlayerId inPlayer);
	MatchRequests::iterator Drop(MatchRequests::iterator inRequest);
	bool IsDeprioritized(const SearchParty& inParty) const;
	// To the end of the line, whoever need not wait behind it any more.
	void MoveUp();
	bool FreeLateSeats(Lobby& inLobby);
	void Store(const Lobby& inLobby, const Seat& inSeat);
	void Forget(const std::string& inLobby);

	MatchStorage m_Storage;
	const Content& m_Content;
	Lobbies m_Lobbies;
	std::unordered_map<PlayerId, std::string> m_SeatedIn; // the latest open lobby of each player
	MatchRequests m_Queue;
	std::unordered_map<PlayerId, std::int64_t> m_Turns;  // of the request that a player belongs to
	std::unordered_map<PlayerId, Milliseconds> m_Lapses; // when somebody last let his place go to waste
	std::int64_t m_NextTurn = 1;
};

} // namespace service
