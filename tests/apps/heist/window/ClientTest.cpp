#include "engine/core/Storage.h"
#include "tests/apps/heist/RunHeist.h"
#include "tests/support/VirtualDisplay.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <sstream>

using testing::HasSubstr;
using testing::Not;

namespace
{

std::string FreePort()
{
	const int socket = ::socket(AF_INET, SOCK_DGRAM, 0);
	sockaddr_in address{AF_INET, 0, {INADDR_ANY}, {}};
	socklen_t size = sizeof(address);
	bind(socket, reinterpret_cast<sockaddr*>(&address), size);
	getsockname(socket, reinterpret_cast<sockaddr*>(&address), &size);
	close(socket);
	return std::to_string(ntohs(address.sin_port));
}

} // namespace

// All other tests play with the client of heist-dev.
TEST(ClientTest, JoinsAMatchServerAtAWindowAndQuitsWithoutErrors)
{
	const VirtualDisplay screen{"320x180x24"};
	const std::string folder = std::filesystem::absolute(engine::Storage::Folder());
	const Outcome outcome = RunHeist(R"(bash -c '
		"$HEIST" --server --port $PORT --wait 1 --data $FOLDER/server >/dev/null 2>&1 &
		server=$!
		"$HEIST" --client --port $PORT --name Zelda --player $FOLDER &
		client=$!
		until grep -q "Connected\|error: " $FOLDER/log.txt || ! kill -0 $client; do sleep 0.2; done
		kill $client
		wait $client
		status=$?
		kill $server
		exit $status')",
	                                 MAX_RUN_SECONDS,
	                                 "ALSOFT_DRIVERS=null DISPLAY=" + screen.Name() + " PORT=" + FreePort() +
	                                     " FOLDER=" + Quoted(folder) + " HEIST=" + Quoted(ProgramFolder() / "heist"),
	                                 "/usr/bin/env");
	std::ostringstream log;
	log << std::ifstream(folder + "/log.txt").rdbuf();
	EXPECT_EQ(outcome.Status, 0) << outcome.Output;
	EXPECT_THAT(log.str(), HasSubstr("Connected"));
	EXPECT_THAT(log.str(), Not(HasSubstr("error: ")));
}
