#include "service/functions/Friends.h"

#include "game/backend/rules/AccountRules.h"
#include "game/core/text/TextValues.h"
#include "service/Backend.h"
#include "service/accounts/Names.h"
#include "service/calls/Errors.h"
#include "service/functions/Function.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <span>

namespace service
{

namespace
{

constexpr int MAX_REQUESTS = 100;

bool AreFriends(const RequestContext& inContext, PlayerId inOne, PlayerId inOther)
{
	return inContext.Data.Query("SELECT 1 FROM friends WHERE player=? AND friend=?", inOne, inOther).Next();
}

bool HasRequest(const RequestContext& inContext, PlayerId inPlayer, PlayerId inSender)
{
	return inContext.Data.Query("SELECT 1 FROM requests WHERE player=? AND sender=?", inPlayer, inSender).Next();
}

int CountRequests(const RequestContext& inContext, PlayerId inPlayer)
{
	Rows rows = inContext.Data.Query("SELECT COUNT(*) FROM requests WHERE player=?", inPlayer);
	rows.Next();
	return static_cast<int>(rows.Number(0));
}

// Deletes the latest request of an account that has never played. Otherwise a flood of new accounts could block all
// other requests.
void MakeRoomForPlayers(const RequestContext& inContext, PlayerId inPlayer)
{
	inContext.Data.ExecuteUpdate(
	    "DELETE FROM requests WHERE player=?1 AND sender IN (SELECT sender FROM requests AS latest"
	    " WHERE player=?1 AND NOT EXISTS (SELECT 1 FROM player_data"
	    " WHERE player=latest.sender AND key='PlayerStats') ORDER BY sent DESC LIMIT 1)",
	    inPlayer);
}

void DropRequests(const RequestContext& inContext, PlayerId inOne, PlayerId inOther)
{
	inContext.Data.ExecuteUpdate("DELETE FROM requests WHERE player=? AND sender=?", inOne, inOther);
	inContext.Data.ExecuteUpdate("DELETE FROM requests WHERE player=? AND sender=?", inOther, inOne);
}

PlayerId GivenFriend(const FunctionCall& inCall)
{
	return PlayerIdFromText(inCall.Params.Text("FriendId"));
}

enum RequestAnswer
{
	Sent = 0,
	AlreadySent = 1,
	AlreadyFriends = 2,
	Full = 3
};

Document CreateFriendsSharedName(FunctionCall&)
{
	return {}; // every player has that group anyway
}

Document SaveLastOnline(FunctionCall& inCall)
{
	inCall.Service.Online.Save(inCall.Player.Id(), inCall.Context.Now);
	return {};
}

Document AddFriendRequest(FunctionCall& inCall)
{
	const PlayerId own = inCall.Player.Id();
	const PlayerId other = FindByName(inCall.Context, inCall.Params.Text("FriendName"));
	if (other == 0 || other == own)
	{
		throw ScriptError("no other player has this name");
	}
	if (AreFriends(inCall.Context, own, other))
	{
		return {{"Result", AlreadyFriends}};
	}
	if (HasRequest(inCall.Context, other, own))
	{
		return {{"Result", AlreadySent}};
	}
	if (CountRequests(inCall.Context, other) >= MAX_REQUESTS && inCall.Player.HasValue("PlayerStats"))
	{
		MakeRoomForPlayers(inCall.Context, other);
	}
	if (CountRequests(inCall.Context, other) >= MAX_REQUESTS ||
	    FriendsOf(inCall.Context, own).size() >= AccountRules::MAX_FRIENDS)
	{
		return {{"Result", Full}};
	}
	inCall.Context.Data.ExecuteUpdate("INSERT INTO requests (player, sender, sent) VALUES (?,?,?)", other, own,
	                                  inCall.Context.Now);
	return {{"Result", Sent}};
}

Document AcceptFriendRequest(FunctionCall& inCall)
{
	const PlayerId own = inCall.Player.Id();
	const PlayerId other = GivenFriend(inCall);
	Enforce(HasRequest(inCall.Context, own, other));
	if (FriendsOf(inCall.Context, own).size() >= AccountRules::MAX_FRIENDS ||
	    FriendsOf(inCall.Context, other).size() >= AccountRules::MAX_FRIENDS)
	{
		return {{"Result", Full}};
	}
	DropRequests(inCall.Context, own, other);
	inCall.Context.Data.ExecuteUpdate("INSERT OR IGNORE INTO friends (player, friend) VALUES (?,?)", own, other);
	inCall.Context.Data.ExecuteUpdate("INSERT OR IGNORE INTO friends (player, friend) VALUES (?,?)", other, own);
	return {};
}

Document CancelFriendRequest(FunctionCall& inCall)
{
	inCall.Context.Data.ExecuteUpdate("DELETE FROM requests WHERE player=? AND sender=?", inCall.Player.Id(),
	                                  GivenFriend(inCall));
	return {};
}

Document RemoveFriend(FunctionCall& inCall)
{
	const PlayerId own = inCall.Player.Id();
	const PlayerId other = GivenFriend(inCall);
	inCall.Context.Data.ExecuteUpdate("DELETE FROM friends WHERE player=? AND friend=?", own, other);
	inCall.Context.Data.ExecuteUpdate("DELETE FROM friends WHERE player=? AND friend=?", other, own);
	return {};
}

Document SendPlayInvitation(FunctionCall& inCall)
{
	const PlayerId other = FindByName(inCall.Context, inCall.Params.Text("UserName"));
	const std::string id = inCall.Params.Text("GameId");
	const Party* party = inCall.Service.OpenParties.Find(id);
	Enforce(AreFriends(inCall.Context, inCall.Player.Id(), other) && party != nullptr &&
	        party->Has(inCall.Player.Id()));
	inCall.Service.Online.Invite(other,
	                             {id, ShownName(inCall.Player), PresenceStamp(inCall.Context.Now), inCall.Context.Now});
	return {};
}

constexpr Function FRIEND_FUNCTIONS[] = {
    {"CreateFriendsSharedName", FunctionCaller::Player, CreateFriendsSharedName},
    {"SaveLastOnline", FunctionCaller::Player, SaveLastOnline},
    {"AddFriendRequest", FunctionCaller::Player, AddFriendRequest},
    {"AcceptFriendRequest", FunctionCaller::Player, AcceptFriendRequest},
    {"CancelFriendRequest", FunctionCaller::Player, CancelFriendRequest},
    {"RemoveFriend", FunctionCaller::Player, RemoveFriend},
    {"SendPlayInvitation", FunctionCaller::Player, SendPlayInvitation},
};

} // namespace

std::vector<PlayerId> FriendsOf(const RequestContext& inContext, PlayerId inPlayer)
{
	std::vector<PlayerId> friends;
	Rows rows = inContext.Data.Query("SELECT friend FROM friends WHERE player=?", inPlayer);
	while (rows.Next())
	{
		friends.push_back(rows.Number(0));
	}
	return friends;
}

std::string LowName(const Account& inAccount)
{
	return DataParsing::ToLower(ShownName(inAccount));
}

Document FriendRequests(Backend& inBackend, const RequestContext& inContext, PlayerId inPlayer)
{
	std::vector<PlayerId> senders;
	{
		Rows rows = inContext.Data.Query("SELECT sender FROM requests WHERE player=? ORDER BY sent", inPlayer);
		while (rows.Next())
		{
			senders.push_back(rows.Number(0));
		}
	}
	Document data = Document::object();
	for (const PlayerId sender : senders)
	{
		data[ShownName(Account(inContext, sender))] = PlayerIdText(sender);
	}
	if (const Presence::Invitation* invitation = inBackend.Online.InvitationOf(inPlayer))
	{
		const Document text = {
		    {"GameId", invitation->Party}, {"Time", invitation->Stamp}, {"UserName", invitation->Sender}};
		data["Invitations"] = text.dump();
	}
	return data;
}

std::span<const Function> FriendFunctions()
{
	return FRIEND_FUNCTIONS;
}

} // namespace service
