#pragma once

#include "engine/core/Task.h"
#include "engine/core/Trackable.h"

#include <memory>
#include <string>

namespace engine
{
class Connection;
}

struct ClientHolder;
struct NMMRedeemTicketResultHolder;

// What a joining player's matchmaking ticket means to the server, and what the words of matchmaking mean to the match.
class NMMJoinHandler
{
public:
	using Result = std::shared_ptr<NMMRedeemTicketResultHolder>;

	// Nothing is asked of a player while servers admit direct joins.
	static void NMMHandleJoin(engine::Connection&, ClientHolder&) {}

	// --- For a server that matchmaking knows ---
	// Sends away who was sent to another lobby.
	static void CheckClientLobbyIdAndPossiblyDisconnect(const ClientHolder& inClient,
	                                                    engine::Connection& outConnection);
	// Sends away who has no good ticket; the others' settle side, mode and map.
	static engine::Task NMMRedeemTicketAndAssignServerSettings(engine::Ref<ClientHolder> inClient,
	                                                           engine::Ref<engine::Connection> inConnection);
	static engine::Task CheckNMMClientMatchmakingTicket(std::string inTicket,
	                                                    engine::Ref<engine::Connection> inConnection,
	                                                    std::string inPlayFabId, Result outResult);
	static void AssignServerSettings(ClientHolder& outClient, const NMMRedeemTicketResultHolder& inResult);
	// "a" or "b", in either case.
	static void NMMAssignSideFromRedeemResponse(ClientHolder& outClient, const std::string& inSide);
	static engine::Task SetTags(int inRankIdOfFirstClient);

	// --- Mode and map ---
	// The same as below for a match with a place in the rotation of the maps.
	static void NMMSetGamemodeAndMap(const std::string& inMode, int inMapRepeatIndex, int inIsNextInLine);
	// By the name that matchmaking has for it. False, and nothing is configured, for a name that does not exist.
	static bool SetUpGameMode(const std::string& inMode, int inRoundCounter, int inIsNextInLine,
	                          bool inIsAssigningCounters);
	static void AssignRandomMap();
};
