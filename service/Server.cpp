#include "service/Server.h"

#include "engine/core/SystemdNotifier.h"
#include "service/Backend.h"
#include "service/Dispatcher.h"
#include "service/Secrets.h"
#include "service/Upkeep.h"
#include "service/http/HttpServer.h"

#include <filesystem>
#include <fstream>
#include <sstream>
#include <stdexcept>
#include <sys/stat.h>

namespace service
{

namespace
{

constexpr int MAX_WAIT = 500; // milliseconds
constexpr Milliseconds TICK = SECOND;
constexpr Milliseconds SESSION_TICK = MINUTE;

// Other users of the machine must not read the accounts.
void KeepFilesPrivate()
{
	umask(S_IRWXG | S_IRWXO);
}

std::string ReadPem(const std::string& inFile)
{
	std::ifstream file(inFile);
	std::ostringstream text;
	text << file.rdbuf();
	if (!inFile.empty() && text.str().empty())
	{
		throw std::runtime_error(inFile + " is missing or empty");
	}
	return text.str();
}

// Group commit: the responses of all requests of this loop iteration are sent only after their changes are on disk.
void CommitTransaction(Backend& inBackend, HttpServer& inServer)
{
	if (inBackend.Data.CommitTransaction())
	{
		inServer.Release();
		return;
	}
	const HttpResponse failure = StorageFailure();
	inServer.Release(&failure);
	inBackend.ReloadCaches();
}

} // namespace

void RunBackend(const ServerSettings& inSettings, const std::function<bool()>& inIsOver,
                const std::function<void(int)>& inTellPort)
{
	if (inSettings.MatchmakingKey.size() < MIN_SERVER_KEY_LENGTH || inSettings.TitleKey.size() < MIN_SERVER_KEY_LENGTH)
	{
		throw std::runtime_error("HEIST_MATCHMAKING_KEY and HEIST_TITLE_SECRET_KEY must have at least " +
		                         std::to_string(MIN_SERVER_KEY_LENGTH) + " characters each");
	}
	KeepFilesPrivate();
	Secrets::SetUp();
	Clock::SetAhead(static_cast<Milliseconds>(inSettings.AheadSeconds * SECOND));
	std::filesystem::create_directories(inSettings.Folder);
	const FolderLock lock(inSettings.Folder);
	Backend backend(inSettings.DataFolder, inSettings.Folder, {inSettings.MatchmakingKey, inSettings.TitleKey},
	                inSettings.Changes);
	backend.IsSecure = !inSettings.CertificateFile.empty();
	HttpServer server(
	    {.Port = inSettings.Port,
	     .Certificate = ReadPem(inSettings.CertificateFile),
	     .Key = ReadPem(inSettings.KeyFile)},
	    [&](const HttpRequest& inRequest) { return HandleRequest(backend, inRequest); },
	    [&] { return backend.Data.HasWritten(); });
	inTellPort(server.Port());
	engine::SystemdNotifier::ReportReady();

	Milliseconds nextTick = 0;
	Milliseconds nextSessionTick = 0;
	while (!inIsOver())
	{
		engine::SystemdNotifier::PingWatchdog();
		server.Turn(MAX_WAIT);
		const Milliseconds now = Clock::Steady();
		if (now >= nextTick)
		{
			nextTick = now + TICK;
			DoUpkeep(backend, now >= nextSessionTick);
			nextSessionTick = now >= nextSessionTick ? now + SESSION_TICK : nextSessionTick;
		}
		CommitTransaction(backend, server);
		if (backend.Data.NeedsCheckpoint())
		{
			backend.Data.Checkpoint();
		}
	}
}

void BackUpBackend(const std::string& inFolder, const std::string& inCopy)
{
	KeepFilesPrivate();
	Database::BackUp(inFolder + "/backend.sqlite", inCopy);
}

} // namespace service
