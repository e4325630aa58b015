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

// --- What is asked ---

void NMMClientRequestFactory::AddDefaultHeaders(RequestDescription& outRequest, const std::string& inSessionTicket)
{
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

// --- What is answered ---

void NMMClientRequestDispatcher::HandleDeleteMatchmakeResponse(const engine::WebAnswer& inAnswer,
                                                               NMMResultHolder& outResult)
{
	outResult.m_Failed = inAnswer.Status != DELETED;
	outResult.m_Completed = true;
}

void NMMClientRequestDispatcher::HandleMatchmakeRequestResponse(const engine::WebAnswer& inAnswer,
                                                                NMMResultHolder& outResult)
{
	outResult.m_Failed = !inAnswer.Error.empty() || inAnswer.Status < 200 || inAnswer.Status > 299;
	outResult.m_Completed = true;
}

void NMMClientRequestDispatcher::HandleGetMatchmakeStatusRequest(const engine::WebAnswer& inAnswer,
                                                                 NMMGetMatchmakeStatusResult& outResult)
{
	if (inAnswer.Status < 200 || inAnswer.Status > 202)
	{
		Log::Information("Status: " + std::to_string(inAnswer.Status));
		outResult.ResultHolder.m_Failed = true;
	}
	outResult.ResultHolder.m_Completed = true;
	outResult.ResultHolder.m_Status = inAnswer.Status;
	if (inAnswer.Text.empty())
	{
		return;
	}
	try
	{
		outResult.ResponseData = JsonRecord::Parse<NMMLobbyInfoResponseData>(inAnswer.Text);
	}
	catch (const JsonError&)
	{
		return; // as good as no match
	}
	// Without the ticket, by which anybody could take the player's place.
	NMMLobbyInfoResponseData shown = outResult.ResponseData;
	shown.Ticket = shown.Ticket.empty() ? "" : "***";
	Log::Information("NMM: GetMatchmakeStatus response from MM API: " + JsonRecord::ToText(shown));
}

// --- Tasks ---

engine::Task NMMClientRequestWrapper::DeleteMatchmake(Runner inRunner, std::string inTitleId,
                                                      std::string inSessionTicket,
                                                      std::shared_ptr<NMMResultHolder> outResult)
{
	return RunRestRequest(std::move(inRunner), MatchmakingPath(inTitleId),
	                      NMMClientRequestFactory::PrepareDelMatchmakeRequest(inSessionTicket),
	                      [outResult](const engine::WebAnswer& inAnswer) {
		                      NMMClientRequestDispatcher::HandleDeleteMatchmakeResponse(inAnswer, *outResult);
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
	    [outResult](const engine::WebAnswer& inAnswer) {
		    NMMClientRequestDispatcher::HandleMatchmakeRequestResponse(inAnswer, *outResult);
	    });
}

engine::Task NMMClientRequestWrapper::CheckMatchmakeStatus(Runner inRunner, std::string inTitleId,
                                                           std::string inSessionTicket,
                                                           std::shared_ptr<NMMGetMatchmakeStatusResult> outResult)
{
	return RunRestRequest(std::move(inRunner), MatchmakingPath(inTitleId),
	                      NMMClientRequestFactory::PrepareGetMatchmakingStatus(inSessionTicket),
	                      [outResult](const engine::WebAnswer& inAnswer) {
		                      NMMClientRequestDispatcher::HandleGetMatchmakeStatusRequest(inAnswer, *outResult);
	                      });
}
