#pragma once

#include "game/backend/matchmaking/NMMRecords.h"
#include "game/backend/matchmaking/RestRequest.h"

// Matchmaking requests of a client: cancel the old search, start a new one, and poll for a match. Each task runs on the
// component and ends once the result is complete. Only missing responses are retried.

class NMMClientRequestFactory
{
public:
	static constexpr const char* DefaultRegion = "EUWest";
	static constexpr const char* DefaultBuild = "Test12";

	static RequestDescription PrepareDelMatchmakeRequest(const std::string& inSessionTicket);
	static RequestDescription PrepareGetMatchmakingStatus(const std::string& inSessionTicket);
	// inPlayerIds: the party's members including the leader. May be empty.
	static RequestDescription PrepareMatchmakeRequest(const std::string& inSessionTicket, const std::string& inGameMode,
	                                                  const std::string& inRegion,
	                                                  const std::vector<std::string>& inPlayerIds);

private:
	static void AddDefaultHeaders(RequestDescription& outRequest, const std::string& inSessionTicket);
};

class NMMClientRequestDispatcher
{
public:
	// Marks the result as failed unless the search was cancelled.
	static void HandleDeleteMatchmakeResponse(const engine::WebResponse& inResponse, NMMResultHolder& outResult);
	// Marks the result as failed unless the request was accepted.
	static void HandleMatchmakeRequestResponse(const engine::WebResponse& inResponse, NMMResultHolder& outResult);
	static void HandleGetMatchmakeStatusRequest(const engine::WebResponse& inResponse,
	                                            NMMGetMatchmakeStatusResult& outResult);
};

class NMMClientRequestWrapper
{
public:
	using Runner = engine::Ref<engine::Component>;

	static engine::Task DeleteMatchmake(Runner inRunner, std::string inTitleId, std::string inSessionTicket,
	                                    std::shared_ptr<NMMResultHolder> outResult);
	static engine::Task RequestMatchmake(Runner inRunner, std::string inTitleId, std::string inGameMode,
	                                     std::string inRegion, std::string inSessionTicket,
	                                     std::vector<std::string> inPlayerIds,
	                                     std::shared_ptr<NMMResultHolder> outResult);
	static engine::Task CheckMatchmakeStatus(Runner inRunner, std::string inTitleId, std::string inSessionTicket,
	                                         std::shared_ptr<NMMGetMatchmakeStatusResult> outResult);
};
