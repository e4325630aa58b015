#include "apps/scripted/ScriptedClient.h"
#include "apps/scripted/ScriptedHeist.h"
#include "engine/core/Log.h"
#include "engine/input/KeyCode.h"
#include "engine/net/Network.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/player/viewmodel/WeaponSelector.h"
#include "game/settings/options/VideoSettings.h"
#include "tests/game/match/CharacterRules.h"
#include "tests/game/match/DiaryRules.h"
#include "tests/game/match/MotionRules.h"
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
#include <iostream>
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
	LossyRelay{.Delay = 0.15, .Jitter = 0.05, .Loss = 0.05}.Run(outBoard);
}

// Puts the main weapon away. Players who rejoin must not see it in the character's hand as well.
void DrawSidearm()
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	WeaponSelector* weapons = player != nullptr ? player->WeaponSelector() : nullptr;
	if (weapons != nullptr && !weapons->IsChangingWeapon() &&
	    WeaponDefs::GetWeaponSlot(player->CurrentWeapon()) == WeaponDefs::WeaponSlot::Big)
	{
		weapons->SelectWeaponByCategory(WeaponDefs::WeaponSlot::Small, false);
	}
}

// Jumps as often as possible, and checks how the other characters look.
void PlayToTheEnd(ScriptedClient& outClient)
{
	Settings::VideoSettings::m_Ragdoll.SetValue(true); // regardless of the machine's quality settings
	outClient.Hold(engine::KeyCode::Space);
	CharacterRules rules;
	MotionRules motion;
	const auto play = [&] {
		DrawSidearm();
		rules.Check();
		motion.Check();
		return IsMatchOver();
	};
	EXPECT_TRUE(RunFramesUntil(play, MAX_MATCH_LENGTH));
	rules.ExpectNoFaults();
	motion.ExpectNoFaults();
	RunFrames(2.0);
}

// The player's process is killed in the first round. It is restarted until the server has noticed the disconnect and
// admits the player again.
void PlayAndBeKilled(const Board& inBoard, int inPlace)
{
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
		          const ScriptedClient& client = LobbyMatch::Join(inBoard, LEAVER, inPlace, "relay");
		          RunFramesUntil(&GameManager::IsGameRunning, MAX_MATCH_LENGTH);
		          RunFrames(42.0);
		          // Ends a throw first. Otherwise the others would see empty hands until the server notices the
		          // disconnect.
		          client.Holder().RemoveComponent(*client.GetComponent<ScriptedHeist>());
		          RunFrames(3.0);
		          std::raise(SIGKILL);
	          }),
	          SIGKILL);
	int status = 0;
	do
	{
		status = run([&] {
			RunFrames(5.0);
			ScriptedClient& client = LobbyMatch::Join(inBoard, LEAVER, inPlace, "relay");
			if (!RunFramesUntil(&engine::Network::IsConnected, 5.0))
			{
				_exit(TURNED_AWAY);
			}
			PlayToTheEnd(client);
		});
	} while (WIFEXITED(status) && WEXITSTATUS(status) == TURNED_AWAY);
	EXPECT_EQ(status, 0);
}

// Bots take the places of missing players.
void RunRoughMatch(const std::vector<std::string>& inPlayers)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", RunServerOfMatch);
	processes.AddHelper("relay", RunRoughLine);
	for (const std::string& player : inPlayers)
	{
		const auto place = static_cast<int>(&player - inPlayers.data());
		processes.Add(player, [=](Board& outBoard) {
			outBoard.WaitFor("relay");
			player == LEAVER ? PlayAndBeKilled(outBoard, place)
			                 : PlayToTheEnd(LobbyMatch::Join(outBoard, player, place, "relay"));
		});
	}
	processes.Run(3600.0);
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

// These tests take most of a minute and several cores. ./test enables the first two.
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

TEST(WholeMatchTest, CharactersLookRightAfterJumpsDeathsAndRejoins)
{
	if (std::getenv("HEIST_WHOLE_MATCH") == nullptr)
	{
		GTEST_SKIP() << "Only with HEIST_WHOLE_MATCH";
	}
	RunRoughMatch({"Anna", "Boris", LEAVER});
}

TEST(WholeMatchTest, AllPlayersSeeTheSameMatchOverABadConnection)
{
	if (std::getenv("HEIST_BAD_LINE") == nullptr)
	{
		GTEST_SKIP() << "Only with HEIST_BAD_LINE";
	}
	OutputToFile output;
	RunRoughMatch({"Anna", "Boris", "Carla", "David", "Elena", LEAVER, "Greta", "Henry"});
	const ProgramLog log(output.Read());
	ExpectOneMatch(log);
	if (HasFailure())
	{
		std::cout << testing::PrintToString(log.Nameless) << "\n"; // with the failures of the other processes
	}
}
