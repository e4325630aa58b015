#include "game/backend/title/BuildTitle.h"

#include "game/backend/account/PfAuthentication.h"
#include "game/backend/services/BackendService.h"
#include "game/core/data/JsonRecord.h"

#include <cstdlib>

namespace
{

// The configured title does as well: the start does not wait long for another one.
constexpr double SECONDS_FOR_LOOK_UP = 5.0;
// It is the first of all questions. When everybody comes at once, as after a restart of the backend, each waits here
// for his turn, and sees no message for it.
constexpr double MAX_QUEUE = 180.0;

} // namespace

engine::WebRequestOptions BuildTitle::Question()
{
	PfAuthentication::CalculateAndSetVersionNumber();
	engine::WebRequestOptions options;
	options.Url = BackendService::Current().Address() + "/v1/build/" + std::to_string(PfAuthentication::VersionNumber);
	options.Headers = {{"Accept", "application/json"}};
	options.TimeLimit = SECONDS_FOR_LOOK_UP;
	options.QueueTimeLimit = MAX_QUEUE;
	if (const char* token = std::getenv("HEIST_BUILDS_TOKEN"); token != nullptr && *token != '\0')
	{
		options.Headers.emplace_back("X-Authentication-Builds", token);
	}
	return options;
}

void BuildTitle::Use(const engine::WebResponse& inResponse)
{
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
		// There is no other title for this build.
	}
}
