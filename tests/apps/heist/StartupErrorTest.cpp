#include "engine/core/Resources.h"
#include "engine/core/Storage.h"
#include "engine/core/TemporaryFolder.h"
#include "game/net/schema/SchemaCatalogue.h"
#include "service/storage/Database.h"
#include "tests/apps/heist/RunHeist.h"
#include "tests/support/BackendProcess.h"
#include "tests/support/FakeHttpServer.h"
#include "tests/support/TestBackend.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>

using testing::HasSubstr;
using testing::Not;

TEST(StartupErrorTest, InvalidServerOptionsExitWithTheReason)
{
	const std::pair<const char*, const char*> cases[] = {
	    {"--port 70000", "--port takes a number from 0 to 65535"},
	    {"--speed 0", "--speed takes a number from 0.01 to 1000"},
	    {"--mode TEST --map HarbourBank", "--map: unknown map 'HarbourBank'"},
	    {"--map Yardstick", "Clients can't load 'Yardstick'"},
	    {"--mode NONE --round 3", "--mode: unknown mode 'NONE'"},
	    {"--secret 1234", "--secret is not an option here"},
	};
	for (const auto& [options, reason] : cases)
	{
		const Outcome outcome = RunHeist("--server " + std::string(options));
		EXPECT_EQ(outcome.Status, 2) << options;
		EXPECT_THAT(outcome.Output, HasSubstr(reason));
	}
}

// A copy can't overwrite a running executable; old data beside a new executable would join clients of the other build.
TEST(StartupErrorTest, DataOfAnotherBuildIsRefused)
{
	namespace fs = std::filesystem;
	const engine::TemporaryFolder installation("installed", ProgramFolder()); // /tmp may be mounted with noexec
	const fs::path folder = installation.Path();
	fs::create_directories(folder / "data");
	fs::copy_file(ProgramFolder() / "heist", folder / "heist");
	for (const fs::directory_entry& entry : fs::directory_iterator(fs::absolute(engine::Resources::DataFolder())))
	{
		if (entry.path().filename() != "NetHash.txt")
		{
			fs::create_symlink(entry.path(), folder / "data" / entry.path().filename());
		}
	}
	const std::string server = "--server --port 0 --map Nowhere";
	const std::string anotherBuild = "0123456789abcdef0123456789abcdef";
	const std::string refusal = "The program and its data are from different builds";
	const std::string anotherMistake = "--map: unknown map 'Nowhere'";
	const struct
	{
		std::string Build;
		std::string Options;
		std::string Reason;
	} cases[] = {
	    {anotherBuild, server, refusal},
	    {anotherBuild, "--client", refusal},
	    {anotherBuild, "", refusal},
	    {SchemaCatalogue::HashOfBuild(), server, anotherMistake},
	    {SchemaCatalogue::Hash() + "of changed maps", server, anotherMistake},
	    {"", server, anotherMistake},
	};
	for (const auto& [build, options, reason] : cases)
	{
		std::ofstream(folder / "data/NetHash.txt") << build << '\n';
		const Outcome outcome = RunHeist(options, MAX_RUN_SECONDS, "", folder / "heist");
		EXPECT_EQ(outcome.Status, 2) << build << options;
		EXPECT_THAT(outcome.Output, HasSubstr(reason)) << build << options;
	}
}

// Otherwise the host's service manager would take the server for healthy.
TEST(StartupErrorTest, ServerWithAWrongKeyExits)
{
	BackendProcess backend(engine::Storage::Folder() + "/backend");
	const std::string service = "--server --port 0 --service http://127.0.0.1:" + std::to_string(backend.Port());
	for (const char* wrong : {"HEIST_MATCHMAKING_KEY", "HEIST_TITLE_SECRET_KEY"})
	{
		setenv("HEIST_MATCHMAKING_KEY", TestBackend::MATCHMAKING_KEY, 1);
		setenv("HEIST_TITLE_SECRET_KEY", TestBackend::TITLE_KEY, 1);
		setenv(wrong, "a-key-of-another-host", 1);
		const Outcome outcome = RunHeist(service);
		EXPECT_EQ(outcome.Status, 2);
		EXPECT_THAT(outcome.Output, HasSubstr(std::string("The backend has a different ") + wrong));
	}
}

// A host who drains a machine waits until it runs no server.
TEST(StartupErrorTest, ServerThatWaitsForItsBackendExitsOnAClosedMachine)
{
	setenv("HEIST_MATCHMAKING_KEY", TestBackend::MATCHMAKING_KEY, 1);
	setenv("HEIST_TITLE_SECRET_KEY", TestBackend::TITLE_KEY, 1);
	const std::string file = engine::Storage::Folder() + "/closed";
	std::ofstream(file) << "";
	const FakeHttpServer busy([](const FakeHttpServer::Request&) { return FakeHttpServer::Reply(); });
	const std::string silent = "https" + busy.Address().substr(4); // accepts connections, but answers no TLS handshake
	for (const std::string& backend : {std::string("http://127.0.0.1:1"), silent})
	{
		const Outcome outcome = RunHeist("--server --port 0 --service " + backend + " --closed " + Quoted(file), 90);
		EXPECT_EQ(outcome.Status, 0) << backend;
		EXPECT_THAT(outcome.Output, HasSubstr("The file of --closed exists"));
	}
}

TEST(StartupErrorTest, SecondServerOnAPortExits)
{
	const int other = socket(AF_INET, SOCK_DGRAM, 0);
	sockaddr_in address{AF_INET, 0, {INADDR_ANY}, {}};
	socklen_t size = sizeof(address);
	ASSERT_EQ(bind(other, reinterpret_cast<sockaddr*>(&address), size), 0);
	getsockname(other, reinterpret_cast<sockaddr*>(&address), &size);
	const std::string port = std::to_string(ntohs(address.sin_port));

	const Outcome server = RunHeist("--server --port " + port);
	EXPECT_EQ(server.Status, 1);
	EXPECT_THAT(server.Output, HasSubstr("The network cannot use port " + port + ": Address already in use"));

	const Outcome match = RunHeistDev("--match --headless --speed 10 --port " + port);
	EXPECT_EQ(match.Status, 1);
	EXPECT_THAT(match.Output, Not(HasSubstr("Anna"))) << "players join only their own match";
	close(other);
}

TEST(StartupErrorTest, SecondInstanceWithTheSameAccountFolderExits)
{
	const std::string player = std::filesystem::absolute(engine::Storage::Folder());
	std::filesystem::create_directories(player);
	const service::FolderLock other(player);
	setenv("DISPLAY", ":none", 1);
	const Outcome game = RunHeist("--player " + player);
	EXPECT_EQ(game.Status, 1);
	EXPECT_THAT(game.Output, HasSubstr("The game is already running with the account in " + player));
	EXPECT_FALSE(std::filesystem::exists(player + "/log.txt")) << "the log belongs to the first instance";

	const std::string folder = player + "/played-by-itself";
	std::filesystem::create_directories(folder + "/pictures");
	const service::FolderLock playthrough(folder);
	const Outcome second = RunHeistDev("--headless --player " + player);
	EXPECT_EQ(second.Status, 1);
	EXPECT_THAT(second.Output, HasSubstr("The game is already playing by itself in " + folder));
	EXPECT_TRUE(std::filesystem::exists(folder + "/pictures")) << "these belong to the first instance";

	const Outcome homeless = RunHeist("--player /proc/nobody");
	EXPECT_EQ(homeless.Status, 1);
	EXPECT_THAT(homeless.Output, HasSubstr("can't create a file in /proc/nobody"));
}

TEST(StartupErrorTest, FailedBackupReportsNoFailureOfTheBackend)
{
	const Outcome outcome = RunHeist("--backend --data /proc/nobody --backup /proc/nobody/copy.sqlite");
	EXPECT_EQ(outcome.Status, 1);
	EXPECT_THAT(outcome.Output, HasSubstr("The backup failed: /proc/nobody/backend.sqlite: "));
	EXPECT_THAT(outcome.Output, Not(HasSubstr("The backend")));
}

// Otherwise the player would only read that there is no connection.
TEST(StartupErrorTest, UnusableAccountFolderExitsWithTheReason)
{
	const std::string player = std::filesystem::absolute(engine::Storage::Folder());
	std::filesystem::create_directories(player + "/backend");
	std::ofstream(player + "/backend/backend.sqlite") << std::string(1000, 'x');
	setenv("DISPLAY", ":none", 1);
	const Outcome damaged = RunHeist("--player " + player);
	EXPECT_EQ(damaged.Status, 1);
	EXPECT_THAT(damaged.Output, HasSubstr("The backend cannot run: "));
	EXPECT_THAT(damaged.Output, HasSubstr("The game cannot start without its backend"));

	const Outcome unwritable = RunHeistDev("--headless --player /proc/nobody");
	EXPECT_EQ(unwritable.Status, 1);
	EXPECT_THAT(unwritable.Output, HasSubstr("The game cannot write to /proc/nobody/played-by-itself"));

	// As if the folder belonged to another user.
	std::filesystem::create_directories(player + "/login");
	for (const std::string& folder : {std::string("/proc/nobody"), player})
	{
		const Outcome guest = RunHeist("--service http://127.0.0.1:1 --player " + folder);
		EXPECT_EQ(guest.Status, 2);
		EXPECT_THAT(guest.Output, HasSubstr("the file 'login' can be neither read nor created in " + folder));
	}
}

// Some launchers pass this on. Then the game would not notice the end of its processes, and never end itself.
TEST(StartupErrorTest, IgnoredSigchldDoesNotKeepTheGameRunning)
{
	const std::string player = std::filesystem::absolute(engine::Storage::Folder());
	std::filesystem::create_directories(player + "/backend");
	std::ofstream(player + "/backend/backend.sqlite") << std::string(1000, 'x');
	setenv("DISPLAY", ":none", 1);
	const std::string program = Quoted(ProgramFolder() / "heist");
	const Outcome game = RunHeist("--ignore-signal=CHLD " + program + " --player " + player, 60, "", "/usr/bin/env");
	EXPECT_EQ(game.Status, 1);
	EXPECT_THAT(game.Output, HasSubstr("The game cannot start without its backend"));
}
