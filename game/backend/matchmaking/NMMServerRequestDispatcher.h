#pragma once

#include "game/backend/matchmaking/NMMRecords.h"
#include "game/backend/matchmaking/RestRequest.h"
#include "game/core/data/Json.h"

// A match server's requests to the matchmaking service. Each task runs on the component and ends once the result is
// complete.
class NMMServerRequestDispatcher
{
public:
	using Runner = engine::Ref<engine::Component>;

	static constexpr const char* DefaultRegion = "EUWest";
	static constexpr const char* DefaultGameMode = "TEST"; // not used by servers, nor is DefaultIPv6
	static constexpr const char* DefaultBuild = "Test12";
	static constexpr const char* DefaultIPv6 = "::1";

	// Registers this server for matchmaking. The response contains its lobby ID.
	static engine::Task SendRegisterServerRequest(Runner inRunner, std::string inTitleId, std::string inIPv4,
	                                              std::string inIPv6, std::string inPort, std::string inRegion,
	                                              std::string inGameMode,
	                                              std::shared_ptr<NMMRegisterServerResultHolder> outResult);
	// Closes the lobby to new players. Players already in the match can still rejoin.
	static engine::Task SendCloseLobbyRequest(Runner inRunner, std::string inTitleId, std::string inLobbyId,
	                                          std::shared_ptr<NMMResultHolder> outResult);
	// Closes an open lobby. If the lobby is already closed, this ends its match.
	static engine::Task SendUnregisterServerRequest(Runner inRunner, std::string inTitleId, std::string inLobbyId,
	                                                std::shared_ptr<NMMResultHolder> outResult);
	// Heartbeat. The result has failed if the lobby no longer exists, and contains the HTTP status.
	static engine::Task SendGetLobbyRequest(Runner inRunner, std::string inTitleId, std::string inLobbyId,
	                                        std::shared_ptr<NMMResultHolder> outResult);
	static engine::Task SendRedeemTicketRequest(Runner inRunner, std::string inTitleId, std::string inLobbyId,
	                                            std::string inTicket, std::string inPlayerId,
	                                            std::shared_ptr<NMMRedeemTicketResultHolder> outResult);
	// Requests a rematch for these players. inPlayerSides[i] is the side of inPlayerIds[i].
	static engine::Task SendPutRematchRequest(Runner inRunner, std::string inTitleId, std::string inLobbyId,
	                                          std::string inGameMode, std::string inMap, int inMapRepeatIndex,
	                                          int inIsNextInLine, std::vector<std::string> inPlayerIds,
	                                          std::vector<std::string> inPlayerSides,
	                                          std::shared_ptr<NMMResultHolder> outResult, std::string inRegion,
	                                          std::string inBuild);

	// --- Response handlers ---
	static void HandleRegisterServerResponse(const engine::WebResponse& inResponse,
	                                         NMMRegisterServerResultHolder& outResult);
	static void HandleUnregisterServerResponse(const engine::WebResponse& inResponse, NMMResultHolder& outResult);
	static void HandleRedeemTicketResponse(const engine::WebResponse& inResponse,
	                                       NMMRedeemTicketResultHolder& outResult);
	static void HandlePutRematchResponse(const engine::WebResponse& inResponse, NMMResultHolder& outResult);
};

class NMMServerRequestFactory
{
public:
	static RequestDescription PrepareGetLobbyInfoRequest();
	static RequestDescription PrepareRegisterServerRequest(const std::string& inGameMode, const std::string& inRegion,
	                                                       const std::string& inIPv4, const std::string& inIPv6,
	                                                       const std::string& inPort);
	static RequestDescription PrepareUnregisterServerRequest();
	static RequestDescription PrepareRedeemTicketRequest(const std::string& inLobbyId, const std::string& inTicket,
	                                                     const std::string& inPlayerId);
	// Throws std::invalid_argument unless every player has a side.
	static RequestDescription PreparePutRematchRequest(const std::string& inBuild, const std::string& inGameMode,
	                                                   const std::string& inRegion,
	                                                   const std::vector<std::string>& inPlayerIds,
	                                                   const std::vector<std::string>& inPlayerSides,
	                                                   const NMMExtraData& inExtra);

private:
	static RequestDescription Prepare(RequestMethod inMethod);
	static Json GenerateSlots(const std::vector<std::string>& inPlayerIds,
	                          const std::vector<std::string>& inPlayerSides);
};
