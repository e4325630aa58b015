/*
 * Declares plain records for matchmaking, player and title data. Those with a Members function can
 * be bound to JSON, while `NMMSessionTokenHolder` only holds its text. Numbers start at 0, so a
 * record that was never filled still has defined values.
 */
#pragma once

#include "game/backend/player/LoadoutData.h"
#include "game/backend/rules/TitleValues.h"

#include <optional>
#include <string>
#include <vector>

// A declaration is enough, as the records only take it by reference.
class JsonMembers;

// Records of the backend's protocol that the game never reads.

// --- Matchmaking ---

struct NMMSessionTokenHolder
{
	std::string SessionToken;
};

struct NMMMatchmakeRequestResponseData
{
	std::string LobbyId;
	std::string Ticket;
	std::string GameMode;
	std::string Status;
	std::string ServerHost;
	// Text, not a number: convert it before use as a port.
	std::string ServerPort;

	void Members(JsonMembers& ioMembers);
};

struct NMMSessionTokenResponseData
{
	std::string SessionTicket;

	void Members(JsonMembers& ioMembers);
};

struct NMMSessionTokenResponseRootData
{
	int code = 0;
	std::string status;
	// Empty until a value is set, so check it before reading the ticket.
	std::optional<NMMSessionTokenResponseData> data;

	void Members(JsonMembers& ioMembers);
};

// --- The player ---

// A saved loadout for each side.
struct LoadoutsData
{
	LoadoutData Heister;
	LoadoutData Cop;

	void Members(JsonMembers& ioMembers);
};

struct ResultPurchaseDailyCard
{
	int Spend = 0;

	void Members(JsonMembers& ioMembers);
};

struct SkinData
{
	int Id = 0;
	std::string Name;
	std::string ImagePath;

	void Members(JsonMembers& ioMembers);
};

// --- Title data ---

struct PreferredCharsWeaponsAndPassiveAbilities
{
	std::vector<PreferredChar> Chars;

	void Members(JsonMembers& ioMembers);
};
