#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <string>
#include <vector>

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

namespace
{

using Lines = std::vector<std::string>;

// The log of a match between eight players without hands. One of them leaves in the first round and comes back.
class Log
{
public:
	static constexpr const char* LEAVER = "Felix";
	static constexpr const char* OTHERS[] = {"Anna", "Boris", "Carla", "David", "Elena", "Greta", "Henry"};

	Log()
	{
		const std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "heist";
		// Others may play on this machine as well.
		const std::string port = std::to_string(20000 + getpid() % 20000);
		std::FILE* output = popen((program + " --headless --speed 10 --seed 1 --port " + port).c_str(), "r");
		char text[4096];
		while (std::fgets(text, sizeof(text), output) != nullptr)
		{
			Note(text);
		}
		Status = pclose(output);
	}

	Lines Of(const std::string& inProcess, const std::string& inBeginning) const
	{
		Lines found;
		const auto process = m_Lines.find(inProcess);
		for (const std::string& line : process != m_Lines.end() ? process->second : Lines())
		{
			if (line.starts_with(inBeginning))
			{
				found.push_back(line);
			}
		}
		return found;
	}

	int Status = -1;

private:
	// "[  71.47] Henry    Kill: ..."
	void Note(std::string_view inLine)
	{
		const std::size_t name = inLine.find("] ") + 2;
		const std::size_t gap = inLine.find(' ', name);
		const std::size_t text = inLine.find_first_not_of(' ', gap);
		if (inLine.starts_with('[') && text != std::string_view::npos)
		{
			m_Lines[std::string(inLine.substr(name, gap - name))].emplace_back(
			    inLine.substr(text, inLine.find('\n') - text));
		}
	}

	std::map<std::string, Lines> m_Lines;
};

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

// From "Round over after 147 s; Team1: 60 points, 60 in all, 6 kills; Team2: ...".
struct Round
{
	explicit Round(const std::string& inLine)
	{
		const std::vector<int> numbers = NumbersIn(inLine);
		Points = {numbers.at(2), numbers.at(6)};
		Totals = {numbers.at(3), numbers.at(7)};
		Kills = numbers.at(4) + numbers.at(8);
	}

	std::pair<int, int> Points; // Team1's first
	std::pair<int, int> Totals;
	int Kills;
};

} // namespace

// Takes most of a minute and all cores: ./test asks for it.
TEST(WholeMatchTest, AllPlayersSeeTheSameMatch)
{
	if (std::getenv("HEIST_WHOLE_MATCH") == nullptr)
	{
		GTEST_SKIP() << "Only with HEIST_WHOLE_MATCH";
	}
	const Log log;
	EXPECT_EQ(log.Status, 0);
	// What a host reads.
	EXPECT_THAT(log.Of("server", "GameState"),
	            ElementsAre("GameState Init", "GameState WaitingForRound", "GameState RoundOne", "GameState Stats",
	                        "GameState WaitingForRoundTwo", "GameState RoundTwo", "GameState End", "GameState Quit"));
	EXPECT_THAT(log.Of("server", "Opened:"), Not(IsEmpty()));
	EXPECT_THAT(log.Of("server", "Died:"), Not(IsEmpty()));
	EXPECT_THAT(log.Of("server", "Everybody has left"), SizeIs(1));
	// Everybody chooses once a round.
	EXPECT_THAT(log.Of("Henry", "May play"), SizeIs(2));

	const Lines rounds = log.Of("Anna", "Round over");
	const Lines kills = log.Of("Anna", "Kill:");
	const Lines scores = log.Of("Anna", "Score:");
	ASSERT_THAT(rounds, SizeIs(2));
	for (const std::string player : Log::OTHERS)
	{
		EXPECT_EQ(log.Of(player, "Round over"), rounds) << player;
		EXPECT_EQ(log.Of(player, "Kill:"), kills) << player;
		EXPECT_EQ(log.Of(player, "Score:").back(), scores.back()) << player;
	}
	EXPECT_EQ(log.Of(Log::LEAVER, "Round over"), rounds);
	EXPECT_THAT(log.Of(Log::LEAVER, "Leaves early"), SizeIs(1));

	// Whoever plays the heisters in the first round is of Team2, and everybody changes sides.
	const Round first(rounds[0]);
	const Round second(rounds[1]);
	EXPECT_GT(first.Kills, 0);
	EXPECT_THAT(kills, SizeIs(static_cast<std::size_t>(first.Kills + second.Kills)));
	EXPECT_EQ(second.Totals.first, first.Points.first + second.Points.first);
	EXPECT_EQ(second.Totals.second, first.Points.second + second.Points.second);
	EXPECT_THAT(NumbersIn(scores.back()), ElementsAre(second.Points.first, second.Points.second));

	const std::string lobby = log.Of("server", "Lobby: 8 of 8").back();
	for (const std::string player : {"Anna", "Boris", "Carla", "David", "Elena", Log::LEAVER, "Greta", "Henry"})
	{
		const bool isTeam2 = lobby.find(player + " (Heister)") != std::string::npos;
		const bool isTeam2Better = second.Totals.second > second.Totals.first;
		if (second.Totals.first != second.Totals.second)
		{
			EXPECT_EQ(log.Of(player, "Match "), Lines{isTeam2 == isTeam2Better ? "Match won" : "Match lost"}) << player;
		}
	}
}
