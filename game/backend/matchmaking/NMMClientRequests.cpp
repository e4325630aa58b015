/*
 * Builds the client's matchmaking requests and turns the responses into results. The three tasks
 * send DELETE, PUT and GET to the same path, so the HTTP method alone decides whether a search is
 * cancelled, started or polled. Each task lets the factory build the request, hands it to
 * RunRestRequest, and has the dispatcher fill the shared result. The handlers set m_Completed on
 * success and failure alike, so callers must read m_Failed as well.
 */
#include "game/backend/matchmaking/NMMClientRequests.h"

#include "engine/core/Log.h"
#include "game/core/data/JsonRecord.h"

using engine::Log;

namespace
{

constexpr int DELETED = 204;

std::string MatchmakingPath(const std::string& inTitleId)
{
	return inTitleId + "/matchmaking";
}

} // namespace

// --- Requests ---

void NMMClientRequestFactory::AddDefaultHeaders(RequestDescription& outRequest, const std::string& inSessionTicket)
{
	// No Content-Type here, because the DELETE and GET requests have no body.
	// PrepareMatchmakeRequest adds it for its JSON.
	outRequest.AddHeader("Cache-Control", NMMRequestHelper::CacheControl);
	outRequest.AddHeader("X-Authentication-Client", inSessionTicket);
	outRequest.AddHeader("Accept", NMMRequestHelper::ContentType);
}

RequestDescription NMMClientRequestFactory::PrepareDelMatchmakeRequest(const std::string& inSessionTicket)
{
	RequestDescription request{.Method = RequestMethod::DELETE, .Parameters = {}};
	AddDefaultHeaders(request, inSessionTicket);
	return request;
}

RequestDescription NMMClientRequestFactory::PrepareGetMatchmakingStatus(const std::string& inSessionTicket)
{
	RequestDescription request{.Method = RequestMethod::GET, .Parameters = {}};
	AddDefaultHeaders(request, inSessionTicket);
	return request;
}

RequestDescription NMMClientRequestFactory::PrepareMatchmakeRequest(const std::string& inSessionTicket,
                                                                    const std::string& inGameMode,
                                                                    const std::string& inRegion,
                                                                    const std::vector<std::string>& inPlayerIds)
{
	RequestDescription request{.Method = RequestMethod::PUT, .Parameters = {}};
	AddDefaultHeaders(request, inSessionTicket);
	request.AddHeader("Content-Type", NMMRequestHelper::ContentType);
	Json body = Json::Object{{"Build", DefaultBuild}, {"GameMode", inGameMode}, {"Region", inRegion}};
	// Without player IDs the body has no Slots member at all, rather than an empty list. For the
	// IDs p1 and p2, Slots becomes [{"PlayerId":"p1"},{"PlayerId":"p2"}], in the order given.
	if (!inPlayerIds.empty())
	{
		Json::List slots;
		for (const std::string& id : inPlayerIds)
		{
			slots.push_back(Json::Object{{"PlayerId", id}});
		}
		body.Set("Slots", std::move(slots));
	}
	request.AddBody(body.Write());
	return request;
}

// --- Responses ---

void NMMClientRequestDispatcher::HandleDeleteMatchmakeResponse(const engine::WebResponse& inResponse,
                                                               NMMResultHolder& outResult)
{
	// Only 204 counts as cancelled; even a 200 sets m_Failed. m_Status is left alone, so IsRefused
	// stays false on a fresh result.
	outResult.m_Failed = inResponse.Status != DELETED;
	outResult.m_Completed = true;
}

void NMMClientRequestDispatcher::HandleMatchmakeRequestResponse(const engine::WebResponse& inResponse,
                                                                NMMResultHolder& outResult)
{
	// Any 2xx status is accepted, provided that Error is empty: 204 succeeds, while 302, or 200
	// with an error text, fails.
	outResult.m_Failed = !inResponse.Error.empty() || inResponse.Status < 200 || inResponse.Status > 299;
	outResult.m_Completed = true;
}

void NMMClientRequestDispatcher::HandleGetMatchmakeStatusRequest(const engine::WebResponse& inResponse,
                                                                 NMMGetMatchmakeStatusResult& outResult)
{
	// Narrower than the check for a new search: 200 to 202 pass, but 204 fails. Failure is only
	// set here and never reset, so a result used for several polls needs a Clear in between.
	if (inResponse.Status < 200 || inResponse.Status > 202)
	{
		Log::Information("Status: " + std::to_string(inResponse.Status));
		outResult.ResultHolder.m_Failed = true;
	}
	// Set before the body is looked at, so that the early returns below also leave a completed
	// result. ResponseData then keeps its previous content, which is empty for a new result.
	outResult.ResultHolder.m_Completed = true;
	outResult.ResultHolder.m_Status = inResponse.Status;
	if (inResponse.Text.empty())
	{
		return;
	}
	try
	{
		// The body is parsed even after a failing status, so filled ResponseData alone does not
		// prove that the poll succeeded.
		outResult.ResponseData = JsonRecord::Parse<NMMLobbyInfoResponseData>(inResponse.Text);
	}
	catch (const JsonError&)
	{
		return; // treated as no match
	}
	// Mask the ticket: anyone who has it could take the player's slot.
	NMMLobbyInfoResponseData shown = outResult.ResponseData;
	// Only the copy is masked; the caller still gets the real ticket in outResult. An empty ticket
	// stays empty, so the log shows whether there was one.
	shown.Ticket = shown.Ticket.empty() ? "" : "***";
	Log::Information("NMM: GetMatchmakeStatus response from MM API: " + JsonRecord::ToText(shown));
}

// --- Tasks ---

engine::Task NMMClientRequestWrapper::DeleteMatchmake(Runner inRunner, std::string inTitleId,
                                                      std::string inSessionTicket,
                                                      std::shared_ptr<NMMResultHolder> outResult)
{
	// The lambda captures the shared_ptr by value, which keeps the result alive until the response
	// arrives, even if the caller has dropped it. The handler dereferences it, so outResult must
	// not be null. The other two tasks work the same way.
	return RunRestRequest(std::move(inRunner), MatchmakingPath(inTitleId),
	                      NMMClientRequestFactory::PrepareDelMatchmakeRequest(inSessionTicket),
	                      [outResult](const engine::WebResponse& inResponse) {
		                      NMMClientRequestDispatcher::HandleDeleteMatchmakeResponse(inResponse, *outResult);
	                      });
}

engine::Task NMMClientRequestWrapper::RequestMatchmake(Runner inRunner, std::string inTitleId, std::string inGameMode,
                                                       std::string inRegion, std::string inSessionTicket,
                                                       std::vector<std::string> inPlayerIds,
                                                       std::shared_ptr<NMMResultHolder> outResult)
{
	return RunRestRequest(
	    std::move(inRunner), MatchmakingPath(inTitleId),
	    NMMClientRequestFactory::PrepareMatchmakeRequest(inSessionTicket, inGameMode, inRegion, inPlayerIds),
	    [outResult](const engine::WebResponse& inResponse) {
		    NMMClientRequestDispatcher::HandleMatchmakeRequestResponse(inResponse, *outResult);
	    });
}

engine::Task NMMClientRequestWrapper::CheckMatchmakeStatus(Runner inRunner, std::string inTitleId,
                                                           std::string inSessionTicket,
                                                           std::shared_ptr<NMMGetMatchmakeStatusResult> outResult)
{
	return RunRestRequest(std::move(inRunner), MatchmakingPath(inTitleId),
	                      NMMClientRequestFactory::PrepareGetMatchmakingStatus(inSessionTicket),
	                      [outResult](const engine::WebResponse& inResponse) {
		                      NMMClientRequestDispatcher::HandleGetMatchmakeStatusRequest(inResponse, *outResult);
	                      });
}
