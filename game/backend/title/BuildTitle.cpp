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
constexpr double LONGEST_QUEUE = 180.0;

} // namespace

engine::WebOrder BuildTitle::Question()
{
	PfAuthentication::CalculateAndSetVersionNumber();
	engine::WebOrder order;
	order.Url = BackendService::Current().Address() + "/v1/build/" + std::to_string(PfAuthentication::VersionNumber);
	order.Headers = {{"Accept", "application/json"}};
	order.TimeLimit = SECONDS_FOR_LOOK_UP;
	order.TimeInTurn = LONGEST_QUEUE;
	if (const char* token = std::getenv("HEIST_BUILDS_TOKEN"); token != nullptr && *token != '\0')
	{
		order.Headers.emplace_back("X-Authentication-Builds", token);
	}
	return order;
}

void BuildTitle::Use(const engine::WebAnswer& inAnswer)
{
	try
	{
		const auto title = JsonRecord::Parse<PlayfadIdFromServer>(inAnswer.Text);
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
