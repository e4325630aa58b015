/*
 * Binds the fields of the protocol records to their JSON names. Each Members function passes pairs
 * of a name and a field to a JsonMembers object. The quoted names belong to the protocol, so a
 * field may be renamed in C++ but its text must stay.
 */
#include "unused/backend/protocol/UnreadRecords.h"

#include "game/core/data/JsonRecord.h"

void NMMMatchmakeRequestResponseData::Members(JsonMembers& ioMembers)
{
	ioMembers("LobbyId", LobbyId);
	ioMembers("Ticket", Ticket);
	ioMembers("GameMode", GameMode);
	ioMembers("Status", Status);
	ioMembers("ServerHost", ServerHost);
	ioMembers("ServerPort", ServerPort);
}

void NMMSessionTokenResponseData::Members(JsonMembers& ioMembers)
{
	ioMembers("SessionTicket", SessionTicket);
}

// These names are lower case, unlike those of the other records here.
void NMMSessionTokenResponseRootData::Members(JsonMembers& ioMembers)
{
	ioMembers("code", code);
	ioMembers("status", status);
	ioMembers("data", data);
}

void LoadoutsData::Members(JsonMembers& ioMembers)
{
	ioMembers("Heister", Heister);
	ioMembers("Cop", Cop);
}

void ResultPurchaseDailyCard::Members(JsonMembers& ioMembers)
{
	ioMembers("Spend", Spend);
}

void SkinData::Members(JsonMembers& ioMembers)
{
	ioMembers("Id", Id);
	ioMembers("Name", Name);
	ioMembers("ImagePath", ImagePath);
}

void PreferredCharsWeaponsAndPassiveAbilities::Members(JsonMembers& ioMembers)
{
	ioMembers("Chars", Chars);
}
