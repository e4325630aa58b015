#pragma once

#include "engine/core/Task.h"
#include "engine/core/Trackable.h"

#include <memory>
#include <string>

namespace engine
{
class Component;
class Connection;
} // namespace engine

struct ClientHolder;
struct NMMRedeemTicketResultHolder;

// What a joining player's matchmaking ticket means to the server, and what the words of matchmaking mean to the match.
class NMMJoinHandler
{
public:
	using Result = std::shared_ptr<NMMRedeemTicketResultHolder>;

	// --- For a server that matchmaking knows ---
	// Finds out whether the player was sent here. Afterwards his ticket is redeemed, or he is on his way out.
	static engine::Task NMMHandleJoin(engine::Ref<engine::Connection> inConnection, engine::Ref<ClientHolder> inClient);
	// Sends away who was sent to another lobby: then it is false.
	static bool CheckClientLobbyIdAndPossiblyDisconnect(const ClientHolder& inClient,
	                                                    engine::Connection& outConnection);
	// Sends away who has no good ticket. The others' settle the side, and mode and map as long as the lobby waits.
	static engine::Task NMMRedeemTicketAndAssignServerSettings(engine::Ref<ClientHolder> inClient,
	                                                           engine::Ref<engine::Connection> inConnection);
	static engine::Task CheckNMMClientMatchmakingTicket(engine::Ref<engine::Component> inRunner, std::string inTicket,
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
