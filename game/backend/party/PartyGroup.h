#pragma once

#include "engine/core/Task.h"
#include "game/backend/party/PrelobbyUser.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

struct BackendError;
struct SharedGroupResult;

// Where a party's match is. The leader writes it for the others.
struct PartyServer
{
	std::string IPv4;
	std::string IPv6;
	std::string Port;
	std::string LobbyId;
	std::string Ticket; // never to be logged

	// The fields in this order with bars between them; none for a text that is no such record.
	static std::optional<PartyServer> Parse(const std::string& inText);
	std::string ToString() const;
};

// A party as the backend keeps it: a group of values that all members read again and again.
struct PartyGroup
{
	std::vector<PrelobbyUser> Players; // the leader first; records that make no sense are passed over
	std::vector<std::string> MemberIds;
	bool IsCasual = false;
	bool IsSearching = false;
	std::string Server; // empty until there is a match

	bool Has(const std::string& inPlayerId) const;
	static PartyGroup From(const SharedGroupResult& inGroup);
};

// What a player asks of the backend about parties. Its functions answer with a number, -1 when they came to grief.
namespace PartyRequests
{

using OnNumber = std::function<void(int)>;
using OnGroup = std::function<void(const PartyGroup&)>;

// The text stays empty when there was none to be had. The party's id begins with its kind.
engine::Task AskForNumber(std::shared_ptr<std::string> outNumber);
// 1 when there is such a party now.
void Create(const std::string& inId, const PrelobbyUser& inLeader, bool inIsCasual, OnNumber inOnResult);
// 1 for a new member; other numbers say why not. No answer at all is told apart.
void Join(const std::string& inId, const PrelobbyUser& inPlayer, bool inHasRanked, OnNumber inOnResult,
          std::function<void()> inOnError);
// The leader's leaving ends it for all.
void Leave(const std::string& inId, bool inIsLeader);
void Remove(const std::string& inId, const PrelobbyUser& inPlayer, int inPlace);
void Read(const std::string& inId, OnGroup inOnGroup, std::function<void()> inOnError);
// The leader's alone.
void WriteSearching(const std::string& inId);
void WriteServer(const std::string& inId, const PartyServer& inServer);

} // namespace PartyRequests
