#include "engine/core/Log.h"
#include "engine/net/Network.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "tests/game/match/DiaryRules.h"
#include "tests/support/LobbyMatch.h"
#include "tests/support/LossyRelay.h"
#include "tests/support/Processes.h"
#include "tests/support/ProgramLog.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fcntl.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <string>
#include <vector>

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

namespace
{

using Lines = ProgramLog::Lines;

// Eight scripted players. One of them leaves in the first round and rejoins.
constexpr const char* LEAVER = "Felix";
constexpr const char* OTHERS[] = {"Anna", "Boris", "Carla", "David", "Elena", "Greta", "Henry"};

std::vector<int> NumbersIn(const std::string& inText)
{
	std::vector<int> numbers;
	constexpr const char* DIGITS = "0123456789";
	for (std::size_t i = inText.find_first_of(DIGITS); i != std::string::npos; i = inText.find_first_of(DIGITS, i))
	{
		numbers.push_back(std::stoi(inText.substr(i)));
		i = std::min(inText.find_first_not_of(DIGITS, i), inText.size());
	}
	return numbers;
}

// Parsed from "Round over after 147 s; Team1: 60 points, 60 in all, 6 kills; Team2: ...".
struct Round
{
	explicit Round(const std::string& inLine)
	{
		const std::vector<int> numbers = NumbersIn(inLine);
		Points = {numbers.at(2), numbers.at(6)};
		Totals = {numbers.at(3), numbers.at(7)};
		Kills = numbers.at(4) + numbers.at(8);
	}

	std::pair<int, int> Points; // of Team1 and Team2
	std::pair<int, int> Totals;
	int Kills;
};

// All clients received the same results, and these add up.
void ExpectOneMatch(const ProgramLog& inLog)
{
	// The part of the log that is meant for the server's operator.
	EXPECT_THAT(inLog.Of("server", "GameState"),
	            ElementsAre("GameState Init", "GameState WaitingForRound", "GameState RoundOne", "GameState Stats",
	                        "GameState WaitingForRoundTwo", "GameState RoundTwo", "GameState End", "GameState Quit"));
	EXPECT_THAT(inLog.Of("server", "Died:"), Not(IsEmpty()));
	// Each player chooses a character once per round.
	EXPECT_THAT(inLog.Of("Henry", "May play"), SizeIs(2));

	const Lines rounds = inLog.Of("Anna", "Round over");
	const Lines kills = inLog.Of("Anna", "Kill:");
	const Lines scores = inLog.Of("Anna", "Score:");
	ASSERT_THAT(rounds, SizeIs(2));
	for (const std::string player : OTHERS)
	{
		EXPECT_EQ(inLog.Of(player, "Round over"), rounds) << player;
		EXPECT_EQ(inLog.Of(player, "Kill:"), kills) << player;
		ASSERT_THAT(inLog.Of(player, "Score:"), Not(IsEmpty())) << player;
		EXPECT_EQ(inLog.Of(player, "Score:").back(), scores.back()) << player;
	}
	EXPECT_EQ(inLog.Of(LEAVER, "Round over"), rounds);

	// The heisters of the first round are Team2, and the teams swap sides for the second.
	const Round first(rounds[0]);
	const Round second(rounds[1]);
	EXPECT_GT(first.Kills, 0);
	// Team kills don't count, nor do kills by projectiles and guns after the end of a round.
	const auto ofEnemies = std::count_if(kills.begin(), kills.end(), [](const std::string& inKill) {
		return inKill.find("(Cop)") != std::string::npos && inKill.find("(Heister)") != std::string::npos;
	});
	const int uncounted = static_cast<int>(ofEnemies) - first.Kills - second.Kills;
	EXPECT_GE(uncounted, 0);
	EXPECT_LE(uncounted, 8);
	EXPECT_EQ(second.Totals.first, first.Points.first + second.Points.first);
	EXPECT_EQ(second.Totals.second, first.Points.second + second.Points.second);
	EXPECT_THAT(NumbersIn(scores.back()), ElementsAre(second.Points.first, second.Points.second));

	const std::string lobby = inLog.Of("server", "Lobby: 8 of 8").back();
	for (const std::string player : {"Anna", "Boris", "Carla", "David", "Elena", LEAVER, "Greta", "Henry"})
	{
		const bool isTeam2 = lobby.find(player + " (Heister)") != std::string::npos;
		const bool isTeam2Better = second.Totals.second > second.Totals.first;
		if (second.Totals.first != second.Totals.second)
		{
			EXPECT_EQ(inLog.Of(player, "Match "), Lines{isTeam2 == isTeam2Better ? "Match won" : "Match lost"})
			    << player;
		}
	}
}

// --- Over a bad connection ---

bool IsMatchOver()
{
	const GameModeBase* mode = GameManager::CurrentGameMode();
	return mode != nullptr && mode->GameState() == GameModeBase::GameModeState::Quit;
}

constexpr double MAX_MATCH_LENGTH = 900.0;

void RunServerOfMatch(Board& outBoard)
{
	LobbyMatch::StartServer(outBoard, "HarborBank", 60.0);
	EXPECT_TRUE(RunFramesUntil(&IsMatchOver, MAX_MATCH_LENGTH));
	RunFrames(10.0);
}

void RunRoughLine(Board& outBoard)
{
	const int port = std::stoi(outBoard.WaitFor("port"));
	LossyRelay{.Delay = 0.15, .Jitter = 0.05, .Loss = 0.05}.Run(static_cast<std::uint16_t>(port),
	                                                            [&](int inPort) { outBoard.Write("relay", inPort); });
}

void PlayToTheEnd(const Board& inBoard, const std::string& inName, int inPlace)
{
	inBoard.WaitFor("relay");
	LobbyMatch::Join(inBoard, inName, inPlace, "relay");
	EXPECT_TRUE(RunFramesUntil(&IsMatchOver, MAX_MATCH_LENGTH));
	RunFrames(2.0);
}

// The player's process is killed in the first round. It is restarted until the server has noticed the disconnect and
// admits the player again.
void PlayAndBeKilled(const Board& inBoard, int inPlace)
{
	inBoard.WaitFor("relay");
	const auto run = [](const auto& inPlay) {
		const int process = fork();
		if (process == 0)
		{
			prctl(PR_SET_PDEATHSIG, SIGKILL);
			inPlay();
			_exit(testing::Test::HasFailure() || engine::Log::InternalErrorCount() > 0 ? 1 : 0);
		}
		int status = 0;
		waitpid(process, &status, 0);
		return status;
	};
	constexpr int TURNED_AWAY = 3;
	EXPECT_EQ(run([&] {
		          LobbyMatch::Join(inBoard, LEAVER, inPlace, "relay");
		          RunFramesUntil(&GameManager::IsGameRunning, MAX_MATCH_LENGTH);
		          RunFrames(45.0);
		          std::raise(SIGKILL);
	          }),
	          SIGKILL);
	int status = 0;
	do
	{
		status = run([&] {
			RunFrames(5.0);
			LobbyMatch::Join(inBoard, LEAVER, inPlace, "relay");
			if (!RunFramesUntil(&engine::Network::IsConnected, 5.0))
			{
				_exit(TURNED_AWAY);
			}
			EXPECT_TRUE(RunFramesUntil(&IsMatchOver, MAX_MATCH_LENGTH));
			RunFrames(2.0);
		});
	} while (WIFEXITED(status) && WEXITSTATUS(status) == TURNED_AWAY);
	EXPECT_EQ(status, 0);
}

// Captures the output of this process and its children while it exists.
class OutputToFile
{
public:
	OutputToFile() : m_File(std::tmpfile()), m_Usual(dup(STDOUT_FILENO))
	{
		std::fflush(stdout);
		fcntl(fileno(m_File), F_SETFL, O_APPEND);
		dup2(fileno(m_File), STDOUT_FILENO);
	}
	~OutputToFile() { std::fclose(m_File); }
	std::FILE* Read()
	{
		std::fflush(stdout);
		dup2(m_Usual, STDOUT_FILENO);
		std::rewind(m_File);
		return m_File;
	}

private:
	std::FILE* m_File;
	int m_Usual;
};

} // namespace

// These two tests take most of a minute and all cores. ./test enables the first one.
TEST(WholeMatchTest, AllPlayersSeeTheSameMatch)
{
	if (std::getenv("HEIST_WHOLE_MATCH") == nullptr)
	{
		GTEST_SKIP() << "Only with HEIST_WHOLE_MATCH";
	}
	// Other matches may be running on this machine.
	const std::string port = std::to_string(20000 + getpid() % 20000);
	int status = -1;
	const ProgramLog log = ProgramLog::Run("--match --headless --speed 20 --seed 1 --port " + port, status);
	EXPECT_EQ(status, 0);
	EXPECT_THAT(log.Errors, IsEmpty());
	ExpectOneMatch(log);
	EXPECT_THAT(log.Of("server", "Opened:"), Not(IsEmpty()));
	EXPECT_THAT(log.Of("server", "All players have left"), SizeIs(1));
	EXPECT_THAT(log.Of(LEAVER, "Leaves early"), SizeIs(1));
	ExpectDiaryToFollowTheRules(log.Of("Anna", "Diary "), log.Of("Anna", "Round over"));
}

TEST(WholeMatchTest, AllPlayersSeeTheSameMatchOverABadConnection)
{
	if (std::getenv("HEIST_BAD_LINE") == nullptr)
	{
		GTEST_SKIP() << "Only with HEIST_BAD_LINE";
	}
	OutputToFile output;
	Processes processes(Pace::Lockstep);
	processes.Add("server", RunServerOfMatch);
	processes.AddHelper("relay", RunRoughLine);
	int place = 0;
	for (const std::string player : {"Anna", "Boris", "Carla", "David", "Elena", LEAVER, "Greta", "Henry"})
	{
		processes.Add(player, [=](Board& outBoard) {
			player == LEAVER ? PlayAndBeKilled(outBoard, place) : PlayToTheEnd(outBoard, player, place);
		});
		++place;
	}
	processes.Run(3600.0);
	ExpectOneMatch(ProgramLog(output.Read()));
}
