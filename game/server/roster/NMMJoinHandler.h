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

// Validates a joining player's matchmaking ticket, and sets up the match as matchmaking has decided.
class NMMJoinHandler
{
public:
	using Result = std::shared_ptr<NMMRedeemTicketResultHolder>;

	// --- For a server that is registered with matchmaking ---
	// Checks whether the player was sent here. Afterwards their ticket is redeemed, or they are being disconnected.
	static engine::Task NMMHandleJoin(engine::Ref<engine::Connection> inConnection, engine::Ref<ClientHolder> inClient);
	// Disconnects a player who was sent to another lobby, and returns false.
	static bool CheckClientLobbyIdAndPossiblyDisconnect(const ClientHolder& inClient,
	                                                    engine::Connection& outConnection);
	// Disconnects players without a valid ticket. A valid one determines the player's side and, while the lobby is
	// waiting, the match's mode and map.
	static engine::Task NMMRedeemTicketAndAssignServerSettings(engine::Ref<ClientHolder> inClient,
	                                                           engine::Ref<engine::Connection> inConnection);
	static engine::Task CheckNMMClientMatchmakingTicket(engine::Ref<engine::Component> inRunner, std::string inTicket,
	                                                    engine::Ref<engine::Connection> inConnection,
	                                                    std::string inPlayFabId, Result outResult);
	static void AssignServerSettings(ClientHolder& outClient, const NMMRedeemTicketResultHolder& inResult);
	// inSide is "a" or "b", in either case.
	static void NMMAssignSideFromRedeemResponse(ClientHolder& outClient, const std::string& inSide);

	// --- Mode and map ---
	// Like `SetUpGameMode`, for a match that is part of the map rotation.
	static void NMMSetGamemodeAndMap(const std::string& inMode, int inMapRepeatIndex, int inIsNextInLine);
	// inMode is matchmaking's name for the mode. If it is unknown, returns false and configures nothing.
	static bool SetUpGameMode(const std::string& inMode, int inRoundCounter, int inIsNextInLine,
	                          bool inIsAssigningCounters);
	static void AssignRandomMap();

	// --- Not called yet ---
	static engine::Task SetTags(int inRankIdOfFirstClient);
};
