#include "apps/heist/Service.h"

#include "apps/heist/Options.h"
#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/core/SystemdNotifier.h"
#include "engine/core/Time.h"
#include "engine/web/WebRequest.h"
#include "game/backend/account/PlayFabTitleIds.h"
#include "game/backend/services/WebBackend.h"
#include "game/backend/title/BuildTitle.h"
#include "game/server/host/ServerLifetime.h"

#include <chrono>
#include <limits>
#include <stdexcept>
#include <thread>

namespace
{

constexpr int FINE = 200;
constexpr int NOT_LOGGED_IN = 401;
constexpr int FORBIDDEN = 403;

// Retries until there is a response, because the backend may start after its servers.
engine::WebResponse AskUntilAnswered(engine::WebRequestOptions inOrder)
{
	// In seconds. After a restart, the backend accepts connections that it serves minutes later.
	constexpr double PATIENCE = 5.0;
	const double start = engine::Time::Real();
	inOrder.RetryTime = std::numeric_limits<double>::infinity();
	engine::WebRequest request(inOrder);
	bool isWaiting = false;
	while (!request.IsDue() && !engine::Application::IsQuitting())
	{
		const std::string& error = request.Answer().Error;
		if (!isWaiting && (!error.empty() || engine::Time::Real() - start > PATIENCE))
		{
			isWaiting = true;
			engine::Log::Warning("The backend does not respond yet, so the server is waiting for it: " +
			                     (error.empty() ? "it is busy" : error));
			engine::SystemdNotifier::ReportReady(); // the host must not wait as well
		}
		if (isWaiting)
		{
			// Otherwise a host who waits for the servers to stop would wait for the backend as well.
			ServerLifetime::QuitIfClosed();
		}
		engine::SystemdNotifier::PingWatchdog();
		std::this_thread::sleep_for(std::chrono::milliseconds(isWaiting ? 100 : 5));
	}
	return request.Answer();
}

// Returns the HTTP status.
int AskWithKey(const char* inVariable, const std::string& inMethod, const std::string& inPath)
{
	const BackendService& service = BackendService::Current();
	return AskUntilAnswered(
	           {.Url = service.Address() + "/v1/" + service.TitleId() + inPath,
	            .Method = inMethod,
	            .Headers = {{"Content-Type", "application/json"}, {"X-Authentication-Server", Secret(inVariable)}},
	            .Body = inMethod == "POST" ? "{}" : ""})
	    .Status;
}

} // namespace

WebBackend* UseService(const Options& inOptions)
{
	if (!inOptions.Has("service"))
	{
		return nullptr;
	}
	engine::WebRequest::SetCaFile(Secret("HEIST_CA_FILE"));
	try
	{
		auto backend = std::make_unique<WebBackend>(inOptions.Text("service"),
		                                            inOptions.Text("title", std::string(PlayFabTitleIds::Ostrane)));
		WebBackend* used = backend.get();
		BackendService::SetCurrent(std::move(backend));
		return used;
	}
	catch (const std::invalid_argument&)
	{
		EndWithUsage("--service takes an address that begins with https://, or with http:// on this machine");
	}
}

void WaitForBackend(const Options& inOptions)
{
	if (!inOptions.Has("title"))
	{
		BuildTitle::Use(AskUntilAnswered(BuildTitle::Question()));
	}
	// With a wrong key, the server would look healthy to its service manager, but never get a player.
	const int status = AskWithKey("HEIST_TITLE_SECRET_KEY", "POST", "/call/GetTime");
	if (status == NOT_LOGGED_IN)
	{
		EndWithUsage("The backend has a different HEIST_TITLE_SECRET_KEY");
	}
	if (status == FINE && AskWithKey("HEIST_MATCHMAKING_KEY", "GET", "/lobby/none") == FORBIDDEN)
	{
		EndWithUsage("The backend has a different HEIST_MATCHMAKING_KEY");
	}
}
