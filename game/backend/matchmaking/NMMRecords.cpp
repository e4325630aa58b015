/*
 * Maps the matchmaking service's JSON members to the fields of the records, and decides whether a
 * polled match is complete enough to join. The names in quotes are the service's spelling, so a
 * field can be renamed in C++ without changing its string.
 */
#include "game/backend/matchmaking/NMMRecords.h"

#include "game/core/data/JsonRecord.h"

// True once there is an address, a port, a ticket and a lobby ID. ServerHost or ServerIPv4 serves
// as the address, or else ServerIPv6, so a server with only IPv6 is enough.
bool NMMLobbyInfoResponseData::NamesMatch() const
{
	return (!GetIPv4().empty() || !ServerIPv6.empty()) && !ServerPort.empty() && !Ticket.empty() && !LobbyId.empty();
}

void NMMLobbyInfoResponseData::Members(JsonMembers& ioMembers)
{
	ioMembers("LobbyId", LobbyId);
	ioMembers("Build", Build);
	ioMembers("GameMode", GameMode);
	ioMembers("Region", Region);
	ioMembers("ServerHost", ServerHost);
	ioMembers("ServerIPv4", ServerIPv4);
	ioMembers("ServerIPv6", ServerIPv6);
	ioMembers("ServerPort", ServerPort);
	ioMembers("Players", Players);
	ioMembers("Ticket", Ticket);
	ioMembers("RunTime", RunTime);
}

void NMMLobbyResponseData::Members(JsonMembers& ioMembers)
{
	ioMembers("LobbyId", LobbyId);
}

void NMMMatchmakingReponseData::Members(JsonMembers& ioMembers)
{
	ioMembers("Status", Status);
}

void NMMPlayerResponseData::Members(JsonMembers& ioMembers)
{
	ioMembers("PlayerId", PlayerId);
	ioMembers("Team", Team);
}

void NMMExtraData::Members(JsonMembers& ioMembers)
{
	ioMembers("IsNextInLine", IsNextInLine);
	ioMembers("Map", Map);
	ioMembers("MapRepeatIndex", MapRepeatIndex);
}

void NMMLobbyExtraData::Members(JsonMembers& ioMembers)
{
	ioMembers("Extra", Extra);
	ioMembers("GameMode", GameMode);
}

void NMMRedeemTicketResponseData::Members(JsonMembers& ioMembers)
{
	ioMembers("TicketIsValid", TicketIsValid);
	ioMembers("Player", Player);
	ioMembers("Lobby", Lobby);
}
