#pragma once

#include "engine/core/Task.h"
#include "game/backend/party/PrelobbyUser.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

struct BackendError;
struct SharedGroupResult;

// The server of a party's match. The leader publishes it to the members.
struct PartyServer
{
	std::string IPv4;
	std::string IPv6;
	std::string Port;
	std::string LobbyId;
	std::string Ticket; // never to be logged

	// The fields in this order, separated by "|". Returns nullopt if their number is wrong.
	static std::optional<PartyServer> Parse(const std::string& inText);
	std::string ToString() const;
};

// A party as stored by the backend: a shared group of key-value data that all members poll.
struct PartyGroup
{
	std::vector<PrelobbyUser> Players; // leader first; invalid records are skipped
	std::vector<std::string> MemberIds;
	bool IsCasual = false;
	bool IsSearching = false;
	std::string Server; // empty until there is a match

	bool Has(const std::string& inPlayerId) const;
	static PartyGroup From(const SharedGroupResult& inGroup);
};

// Backend requests for parties. The cloud functions return a number, or -1 if they failed.
namespace PartyRequests
{

using OnNumber = std::function<void(int)>;
using OnGroup = std::function<void(const PartyGroup&)>;

// Requests a new party number. Returns an empty text if that fails. The party's ID is its kind followed by this number.
engine::TaskOf<std::string> AskForNumber();
// inOnResult gets 1 if the party exists now.
void Create(const std::string& inId, const PrelobbyUser& inLeader, bool inIsCasual, OnNumber inOnResult);
// inOnResult gets 1 if the player has joined, otherwise the reason for the refusal. inOnError: there was no response.
void Join(const std::string& inId, const PrelobbyUser& inPlayer, bool inHasRanked, OnNumber inOnResult,
          std::function<void()> inOnError);
// If the leader leaves, the party is closed.
void Leave(const std::string& inId, bool inIsLeader);
void Remove(const std::string& inId, const PrelobbyUser& inPlayer, int inPlace);
void Read(const std::string& inId, OnGroup inOnGroup, std::function<void()> inOnError);
// Only the leader calls these.
void WriteSearching(const std::string& inId);
void WriteServer(const std::string& inId, const PartyServer& inServer);

} // namespace PartyRequests
