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

// Friends who want to play together.
struct Party
{
	struct Member
	{
		PlayerId Player = 0;
		std::string Record;        // as its companions' screens read it
		Milliseconds LastSeen = 0; // when he looked last; stored by none
	};

	std::string Id;
	bool IsRanked = false;
	bool IsSearching = false;
	std::string Match;           // the lobby that the leader has found; empty before
	std::vector<Member> Members; // the leader first

	PlayerId Leader() const { return Members.front().Player; }
	bool Has(PlayerId inPlayer) const;
	// He has looked at it. False for strangers.
	bool MarkSeen(PlayerId inPlayer);
};

// All parties. They are stored as well, so that friends stay together when the backend starts anew.
class Parties
{
public:
	static constexpr std::size_t LARGEST = 4;

	explicit Parties(Database& inDatabase) : m_Database(inDatabase) { Load(); }
	// Again from what is stored, when a request's changes have been taken back.
	void Load();
	// For whoever has changed a party himself.
	void Store(const Party& inParty);

	// Six random digits that no party has, for the player's next one. Whoever has had very many today gets his last
	// ones again: the numbers that he is never given would be those of open parties.
	std::string GiveCode(PlayerId inPlayer);
	// Whether the party's number is made of those that he got last.
	bool HasCodeFor(PlayerId inPlayer, std::string_view inId) const;
	// None when there is none.
	Party* Find(std::string_view inId);
	Party* Of(PlayerId inPlayer);
	// It has gone to a match, and nobody looks at it any more.
	bool HasLeftForMatch(const std::string& inId) const { return m_Gone.contains(inId); }

	Party& Create(const std::string& inId, bool inIsRanked, Party::Member inLeader);
	void Join(Party& inParty, Party::Member inMember);
	// A party ends with its leader.
	void Leave(PlayerId inPlayer);
	void Close(const std::string& inId);
	// Whoever was silent for long has closed his window or lost his line, and holds up nobody.
	void Tick();

private:
	Database& m_Database;
	std::unordered_map<std::string, Party> m_Parties;
	std::unordered_map<PlayerId, std::string> m_Members;
	std::unordered_map<std::string, Milliseconds> m_Gone; // lately, and since when
	std::unordered_map<PlayerId, std::string> m_Codes;
	DailyQuota m_NewCodes{1000}; // by player
};

} // namespace service
