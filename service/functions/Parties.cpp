#include "service/Backend.h"
#include "service/accounts/Names.h"
#include "service/calls/Errors.h"
#include "service/calls/Leaderboards.h"
#include "service/functions/Function.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <span>

namespace service
{

namespace
{

bool IsRankedUnlocked(const FunctionCall& inCall)
{
	return inCall.Player.Statistic("VictoriesGlobalCounter") >= inCall.Context.GameContent.RankedUnlockVictories;
}

// Uses only the backend's data, because the other members see this. Clients could send anything.
Party::Member MemberFrom(const FunctionCall& inCall)
{
	Account& player = inCall.Player;
	const std::string icon = player.Icon().empty() ? "17" : player.Icon();
	const int place = ElitePlace(inCall.Context, inCall.Context.Periods.Season(inCall.Context.Now), player.Id());
	return {player.Id(), player.IdText() + "," + ShownName(player) + "," + icon + "," +
	                         std::to_string(player.Number("RankID")) + "," + std::to_string(place + 1)};
}

bool IsPartyId(const std::string& inId)
{
	constexpr std::size_t LENGTH = 7; // the kind, and six digits
	return inId.size() == LENGTH &&
	       std::all_of(inId.begin(), inId.end(), [](char inSign) { return inSign >= '0' && inSign <= '9'; });
}

Party& OwnParty(const FunctionCall& inCall)
{
	Party* party = inCall.Service.OpenParties.Find(inCall.Params.Text("PrelobbyId"));
	Enforce(party != nullptr && party->Leader() == inCall.Player.Id());
	return *party;
}

// Rate limit against guessing, because a party's code has only six digits. Also by address, because one person can have
// many accounts.
bool TakeJoinAttempt(const FunctionCall& inCall)
{
	return inCall.Service.JoinAttempts.Take(inCall.Player.IdText(), 1, inCall.Context.Now) &&
	       (inCall.ClientAddress.empty() ||
	        inCall.Service.JoinAttemptsByAddress.Take(inCall.ClientAddress, 1, inCall.Context.Now));
}

bool IsInvited(const FunctionCall& inCall, const std::string& inParty)
{
	const Presence::Invitation* invitation = inCall.Service.Online.InvitationOf(inCall.Player.Id());
	return invitation != nullptr && invitation->Party == inParty;
}

Document CreatePrelobbyB(FunctionCall& inCall)
{
	const std::string id = inCall.Params.Text("PrelobbyId");
	const std::string category = inCall.Params.Text("Category");
	if (!IsPartyId(id) || (category != "Casual" && category != "Ranked"))
	{
		throw ScriptError("a party needs an ID of seven digits and the category Casual or Ranked");
	}
	const Party* old = inCall.Service.OpenParties.Find(id);
	const bool isOwn = old != nullptr && old->Leader() == inCall.Player.Id();
	// Any other number may be a guess, and the refusal would reveal that the party exists.
	Enforce(isOwn || inCall.Service.OpenParties.HasCodeFor(inCall.Player.Id(), id) || TakeJoinAttempt(inCall));
	Enforce(old == nullptr || isOwn);
	Enforce(category == "Casual" || IsRankedUnlocked(inCall));
	if (old == nullptr)
	{
		inCall.Service.OpenParties.Create(id, category == "Ranked", MemberFrom(inCall));
	}
	return {{"Result", 1}};
}

Document JoinPrelobby(FunctionCall& inCall)
{
	enum Answer
	{
		None = 0,
		Joined = 1,
		Searching = 2,
		Full = 3,
		Locked = 4
	};
	const std::string id = inCall.Params.Text("PrelobbyId");
	Party* party = inCall.Service.OpenParties.Find(id);
	const bool isMember = party != nullptr && party->Has(inCall.Player.Id());
	if (!isMember && !IsInvited(inCall, id) && !TakeJoinAttempt(inCall))
	{
		return {{"Result", None}};
	}
	if (party == nullptr)
	{
		return {{"Result", inCall.Service.OpenParties.HasLeftForMatch(id) ? Searching : None}};
	}
	if (!isMember)
	{
		if (party->IsSearching)
		{
			return {{"Result", Searching}};
		}
		if (party->Members.size() >= Parties::LARGEST)
		{
			return {{"Result", Full}};
		}
		if (party->IsRanked && !IsRankedUnlocked(inCall))
		{
			return {{"Result", Locked}};
		}
		inCall.Service.OpenParties.Join(*party, MemberFrom(inCall));
	}
	return {{"Result", Joined}};
}

Document LeavePrelobby(FunctionCall& inCall)
{
	const Party* party = inCall.Service.OpenParties.Find(inCall.Params.Text("PrelobbyId"));
	if (party != nullptr && party->Has(inCall.Player.Id()))
	{
		inCall.Service.OpenParties.Leave(inCall.Player.Id());
	}
	return {};
}

Document ClosePrelobby(FunctionCall& inCall)
{
	inCall.Service.OpenParties.Close(OwnParty(inCall).Id);
	return {};
}

Document RemoveUserPrelobby(FunctionCall& inCall)
{
	const Party& party = OwnParty(inCall);
	const PlayerId removed = PlayerIdFromText(inCall.Params.Text("ToDeleteUser"));
	Enforce(party.Has(removed) && removed != party.Leader());
	inCall.Service.OpenParties.Leave(removed);
	return {};
}

Document RegisterPlayerForLobby(FunctionCall& inCall)
{
	Lobby* lobby = inCall.Service.Matches.Find(inCall.Params.Text("LobbyId"));
	Enforce(lobby != nullptr && lobby->FindSeat(inCall.Player.Id()) != nullptr);
	return {};
}

Document UnregisterPlayerFromLobby(FunctionCall& inCall)
{
	const Lobby* lobby = inCall.Service.Matches.Poll(inCall.Player.Id()).Match;
	if (lobby != nullptr && lobby->Id == inCall.Params.Text("LobbyId"))
	{
		inCall.Service.Matches.Cancel(inCall.Player.Id());
	}
	return {};
}

constexpr Function PARTY_FUNCTIONS[] = {
    {"CreatePrelobbyB", FunctionCaller::Player, CreatePrelobbyB},
    {"JoinPrelobby", FunctionCaller::Player, JoinPrelobby},
    {"LeavePrelobby", FunctionCaller::Player, LeavePrelobby},
    {"ClosePrelobby", FunctionCaller::Player, ClosePrelobby},
    {"RemoveUserPrelobby", FunctionCaller::Player, RemoveUserPrelobby},
    {"RegisterPlayerForLobby", FunctionCaller::Player, RegisterPlayerForLobby},
    {"UnregisterPlayerFromLobby", FunctionCaller::Player, UnregisterPlayerFromLobby},
};

} // namespace

std::span<const Function> PartyFunctions()
{
	return PARTY_FUNCTIONS;
}

} // namespace service
