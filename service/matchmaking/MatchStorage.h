#pragma once

#include "service/matchmaking/Lobby.h"

#include <cstdint>
#include <map>
#include <string>
#include <unordered_map>

namespace service
{

class Database;

using Lobbies = std::map<std::string, Lobby>;
using MatchRequests = std::map<std::int64_t, MatchRequest>; // by their order in the queue

// Stores matches and match requests, so that players don't notice a restart of the backend.
class MatchStorage
{
public:
	explicit MatchStorage(Database& inDatabase) : m_Database(inDatabase) {}

	// Also returns the latest lobby of each player.
	Lobbies LoadLobbies(std::unordered_map<PlayerId, std::string>& outSeatedIn) const;
	MatchRequests LoadRequests() const;

	void Store(const Lobby& inLobby);
	void Store(const Lobby& inLobby, const Seat& inSeat, bool inIsHisLatest);
	void Store(std::int64_t inTurn, const MatchRequest& inRequest);

	void Forget(const std::string& inLobby);
	void ForgetSeat(const std::string& inLobby, PlayerId inPlayer);
	void ForgetRequest(std::int64_t inTurn);

private:
	Database& m_Database;
};

} // namespace service
