#include "tests/apps/heist/RunHeist.h"

#include "engine/core/Storage.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <string>

using testing::HasSubstr;
using testing::Not;

namespace
{

// Runs a backend, a match server and then the given client commands, each as a process of its own. Returns the client's
// log.
std::string RunWithService(const std::string& inPlayersCommands, const char* inSpeed)
{
	setenv("SPEED", inSpeed, 1);
	setenv("HEIST", (ProgramFolder() / "heist-dev").c_str(), 1);
	setenv("FOLDER", std::filesystem::absolute(engine::Storage::Folder()).c_str(), 1);
	const std::string script = R"(bash -c '
		export HEIST_MATCHMAKING_KEY=matchmaking-of-tests HEIST_TITLE_SECRET_KEY=title-secret-of-tests
		mkdir -p $FOLDER
		serve_accounts() { exec "$HEIST" --backend --port $1 --data $FOLDER/backend >$FOLDER/backend.log 2>&1; }
		serve_accounts 0 &
		backend=$!
		for i in {1..100}; do
			port=$(sed -n "s/^port //p" $FOLDER/backend.log)
			[ -n "$port" ] && break
			sleep 0.1
		done
		service=http://127.0.0.1:$port
		serve() { "$HEIST" --server --service $service --port 0 --speed $SPEED >>$FOLDER/server.log 2>&1 & }
		serve
		play() { "$HEIST" --client --headless --service $service --player $FOLDER/player --speed $SPEED "$@"; }
		)" + inPlayersCommands +
	                           R"(
		kill $(jobs -p)
		wait')";
	return RunCommand(script, 1500).Output;
}

} // namespace

TEST(AccountsTest, NewPlayerGetsAnAccountAndJoinsAMatch)
{
	const std::string log = RunWithService("play --name Zelda --leave 1; echo SECOND; play --matches 0", "20");
	const std::string first = log.substr(0, log.find("SECOND"));
	const std::string second = log.substr(first.size());
	EXPECT_THAT(first, HasSubstr("Controls NetPlayerState")) << log;
	EXPECT_THAT(first, HasSubstr("Leaves early"));
	EXPECT_THAT(second, HasSubstr("In the menu as Zelda"));
	EXPECT_THAT(log, Not(HasSubstr("error: ")));
}

TEST(AccountsTest, StayingAfterACasualMatchStartsARematch)
{
	// Reads the log until the player has a character in the rematch.
	const std::string log = RunWithService("serve; play --name Zelda --rematches 1 |"
	                                       " sed -u \"/Rematch started/,/Controls NetPlayerState/{/Controls/q}\"",
	                                       "20");
	const std::size_t end = log.find("The match is over");
	ASSERT_NE(end, std::string::npos) << log;
	EXPECT_THAT(log.substr(end), HasSubstr("Controls NetPlayerState")) << log;
}

TEST(AccountsTest, RematchWorksAfterABackendRestartDuringTheMatch)
{
	// The backend is down from the middle of the round until the next lobby opens.
	const std::string log = RunWithService(R"(serve; play --name Zelda --rematches 1 | {
			again=
			while read -r line; do
				echo "$line"
				case $again:$line in
				:*"Your match begins"*) kill -9 $backend ;;
				:*"HandleConnectToServerRematch started"*)
					serve_accounts $port &
					again=$! ;;
				[0-9]*:*"Controls NetPlayerState"*) break ;;
				esac
			done
			kill $again
		})",
	                                       "20");
	const std::size_t lobby = log.find("HandleConnectToServerRematch started");
	ASSERT_NE(lobby, std::string::npos) << log;
	EXPECT_THAT(log.substr(lobby), HasSubstr("Controls NetPlayerState")) << log;
}
