#include "game/server/diagnostics/RegionResolutionHandler.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "game/backend/matchmaking/RestRequest.h"
#include "game/backend/services/BackendService.h"
#include "game/core/text/TextValues.h"
#include "game/defs/match/GameMode.h"

#include <algorithm>
#include <cctype>

using engine::Log;

namespace
{

const engine::Registration<RegionResolutionHandler> REGION_RESOLUTION_HANDLER_REGISTRATION("RegionResolutionHandler");

} // namespace

void RegionResolutionHandler::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ResolutionUrl", &RegionResolutionHandler::m_ResolutionUrl);
}

void RegionResolutionHandler::HandleStarted()
{
	// The menu may be loaded before a lost request is repeated.
	Holder().SurviveSceneLoads();
	StartTask(Resolve(m_ResolutionUrl));
}

engine::Task RegionResolutionHandler::Resolve(std::string inUrl)
{
	const BackendService& backend = BackendService::Current();
	if (inUrl.empty() && !backend.Address().empty())
	{
		inUrl = backend.Address() + "/v1/" + backend.TitleId() + "/region";
	}
	if (inUrl.empty())
	{
		co_return;
	}
	const EngineWebRequestWrapper request(RequestMethod::GET, inUrl);
	const auto answer = std::make_shared<engine::WebResponse>();
	const auto keep = [answer](const engine::WebResponse& inResponse) { *answer = inResponse; };
	co_await request.SendAsync(keep);
	const engine::WebResponse& response = *answer;
	const std::string region(DataParsing::Trim(response.Text));
	if (!response.Error.empty())
	{
		Log::Information("Region resolution failed: " + response.Error);
	}
	else if (response.Status < 200 || response.Status > 299 || !IsPlausible(region))
	{
		Log::Information("Region resolution failed: no region in the answer, status " +
		                 std::to_string(response.Status));
	}
	else
	{
		Log::Information("Region to use: " + region);
		GameDefs::GameMode::SetRegion(region);
	}
}

bool RegionResolutionHandler::IsPlausible(const std::string& inRegion)
{
	constexpr std::size_t LONGEST = 32;
	return !inRegion.empty() && inRegion.size() <= LONGEST &&
	       std::all_of(inRegion.begin(), inRegion.end(), [](unsigned char inLetter) {
		       return std::isalnum(inLetter) != 0 || inLetter == '-' || inLetter == '_';
	       });
}
