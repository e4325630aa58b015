#pragma once

#include "service/Clock.h"
#include "service/accounts/DailyQuota.h"
#include "service/accounts/PlayerId.h"

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace service
{

class Database;

// A party of friends who want to play together.
struct Party
{
	struct Member
	{
		PlayerId Player = 0;
		std::string Record;        // as the menus of other members read it
		Milliseconds LastSeen = 0; // last poll; not stored
		std::string NetHash = {};  // network protocol, as of the last poll; not stored
	};

	std::string Id;
	bool IsRanked = false;
	bool IsSearching = false;
	std::string Match;           // the leader's lobby; empty before one is found
	std::vector<Member> Members; // the leader first

	PlayerId Leader() const { return Members.front().Player; }
	bool Has(PlayerId inPlayer) const;
	// Records that a member has polled. Returns false if the player is not in the party.
	bool MarkSeen(PlayerId inPlayer, std::string_view inNetHash);
};

// All parties. They are stored as well, so that friends stay together when the backend restarts.
class Parties
{
public:
	static constexpr std::size_t LARGEST = 4;

	explicit Parties(Database& inDatabase) : m_Database(inDatabase) { Load(); }
	// Reloads everything from the database. Call it after a rollback.
	void Load();
	// Call it after changing a party directly.
	void Store(const Party& inParty);

	// Returns six random digits that no party has, for the player's next party. Above a daily limit, returns the latest
	// code again: otherwise a player could find the codes of open parties as those that are never returned.
	std::string GiveCode(PlayerId inPlayer);
	// Whether the party's ID contains the player's latest code.
	bool HasCodeFor(PlayerId inPlayer, std::string_view inId) const;
	// Both return nullptr if there is no such party.
	Party* Find(std::string_view inId);
	Party* Of(PlayerId inPlayer);
	// Whether the party has recently left for a match and was closed.
	bool HasLeftForMatch(const std::string& inId) const { return m_LeftForMatch.contains(inId); }

	Party& Create(const std::string& inId, bool inIsRanked, Party::Member inLeader);
	void Join(Party& inParty, Party::Member inMember);
	// Closes the party if its leader leaves.
	void Leave(PlayerId inPlayer);
	void Close(const std::string& inId);
	// Removes members who have stopped polling: they have closed the game or lost the connection.
	void Tick();

private:
	Database& m_Database;
	std::unordered_map<std::string, Party> m_Parties;
	std::unordered_map<PlayerId, std::string> m_Members;
	std::unordered_map<std::string, Milliseconds> m_LeftForMatch; // when it left; kept for a minute
	std::unordered_map<PlayerId, std::string> m_Codes;
	DailyQuota m_NewCodes{1000}; // by player
};

} // namespace service
