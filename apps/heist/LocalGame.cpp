#include "apps/heist/ClientProcess.h"
#include "apps/heist/LocalServices.h"
#include "apps/heist/Options.h"
#include "apps/heist/Roles.h"
#include "apps/heist/Terminal.h"
#include "engine/core/Storage.h"
#include "engine/render/Window.h"
#include "service/storage/Database.h"

#include <cstdio>

int PlayAtWindow(const Options& inOptions, const std::vector<std::string>& inClientOptions)
{
	const std::string folder = engine::Storage::Folder();
	std::vector<std::string> client = LocalServices::ClientOptions(inOptions); // exits if an option is invalid
	client.insert(client.end(), inClientOptions.begin(), inClientOptions.end());
	std::unique_ptr<service::FolderLock> account;
	try
	{
		account = LocalServices::LockAccount(folder);
		if (account != nullptr)
		{
			// The backend of a game that was killed may still be shutting down.
			LocalServices::LockAccount(folder + "/backend");
		}
	}
	catch (const service::StorageError& error)
	{
		std::fprintf(stderr, "The account cannot be stored: %s\n", error.what());
		return 1;
	}
	if (account == nullptr)
	{
		std::fprintf(stderr, "The game is already running with the account in %s. --player starts it with another\n",
		             folder.c_str());
		return 1;
	}
	Terminal::KeepLogIn(folder + "/log.txt");
	LocalServices service(folder, std::to_string(inOptions.Speed()));
	if (!service.HasStarted())
	{
		return 1;
	}
	const int status = service.Play(client);
	service.End();
	if (status != 0 && status != Terminal::ERROR_SHOWN)
	{
		Terminal::Tell("The game has ended with an error: see the log");
	}
	return status;
}

int RunLocalGame(const Options& inOptions)
{
	if (inOptions.Has("service"))
	{
		return RunClient(inOptions);
	}
	inOptions.RejectUnknownOptions({"speed", "player", "width", "height"});
	if (engine::Window::DisplayName().empty())
	{
		std::fprintf(stderr, "%s\n", ClientProcess::NO_DISPLAY);
		return Terminal::ERROR_SHOWN;
	}
	engine::Storage::SetFolder(inOptions.Text("player", engine::Storage::Folder()));
	return PlayAtWindow(inOptions, {});
}
