#include "game/backend/title/BuildTitle.h"

#include "engine/core/Log.h"
#include "game/backend/account/PfAuthentication.h"
#include "game/backend/services/BackendService.h"
#include "game/core/data/JsonRecord.h"

#include <cstdlib>

namespace
{

// Seconds, as for all requests to the backend.
constexpr double TIME_LIMIT = 15.0;
// This is the first request of each client. If all connect at once, as after a restart of the backend, they wait here
// for their turn, without an error message.
constexpr double MAX_QUEUE = 180.0;

} // namespace

engine::WebRequestOptions BuildTitle::Question()
{
	PfAuthentication::CalculateAndSetVersionNumber();
	engine::WebRequestOptions options;
	options.Url = BackendService::Current().Address() + "/v1/build/" + std::to_string(PfAuthentication::VersionNumber);
	options.Headers = {{"Accept", "application/json"}};
	options.TimeLimit = TIME_LIMIT;
	options.QueueTimeLimit = MAX_QUEUE;
	if (const char* token = std::getenv("HEIST_BUILDS_TOKEN"); token != nullptr && *token != '\0')
	{
		options.Headers.emplace_back("X-Authentication-Builds", token);
	}
	return options;
}

void BuildTitle::Use(const engine::WebResponse& inResponse)
{
	if (!inResponse.Error.empty())
	{
		engine::Log::Warning("The backend does not say which title serves this build, '" +
		                     BackendService::Current().TitleId() + "' is used: " + inResponse.Error);
		return;
	}
	try
	{
		const auto title = JsonRecord::Parse<PlayfadIdFromServer>(inResponse.Text);
		if (!title.PlayfabTitle.empty() && title.Build == std::to_string(PfAuthentication::VersionNumber))
		{
			BackendService::Current().SetTitleId(title.PlayfabTitle);
		}
	}
	catch (const JsonError&)
	{
		// No other title serves this build.
	}
}
