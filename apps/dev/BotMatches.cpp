#include "apps/dev/BotCombatStats.h"
#include "apps/dev/BotDecisionLog.h"
#include "apps/dev/BotMovementStats.h"
#include "apps/dev/IdleBotDetector.h"
#include "apps/dev/Roles.h"
#include "apps/heist/Options.h"
#include "apps/scripted/MapErrors.h"
#include "apps/scripted/SampleAccount.h"
#include "engine/core/Application.h"
#include "engine/core/ComponentType.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Resources.h"
#include "engine/core/Scene.h"
#include "engine/core/Storage.h"
#include "engine/core/TemporaryFolder.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "engine/net/Network.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/records/BasicBrain.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/match/bots/GameModeAIManager.h"
#include "game/match/heist/Drill.h"
#include "game/match/heist/SceneBlockersManager.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/match/respawn/PlayerRespawnPointManager.h"
#include "game/net/NetworkSetUp.h"
#include "game/net/schema/NetScenes.h"
#include "game/server/builds/ClientInventory.h"
#include "game/server/host/ServerLifetime.h"
#include "game/settings/options/SettingsManager.h"
#include "game/stats/records/MatchStatsHolder.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <thread>

// Headless matches of eight bots on the real server, by default as fast as the machine can. A server normally waits for
// players and exits without them, so BotMatchMode and BotMatchAIManager replace the map's game mode and bot manager.

namespace
{

using MultiplayerDefs::Side;

struct MatchTally
{
	int Rounds = 0;
	int RoundsWithASafe = 0;
	int RoundsWithAllSafes = 0;
	int RoundsOfHeisters = 0; // won by score, as in matches of players
	int HeisterKills = 0;
	int PoliceKills = 0;
	int Lives = 0;
	int StuckDeaths = 0;
	double GameSeconds = 0.0;
	double ProcessorSeconds = 0.0;
	IdleBotDetector::Tally Idle;
	BotCombatStats::Tally Habits;
	BotMovementStats::Tally Walks;

	void Add(const MatchTally& inOther)
	{
		Rounds += inOther.Rounds;
		RoundsWithASafe += inOther.RoundsWithASafe;
		RoundsWithAllSafes += inOther.RoundsWithAllSafes;
		RoundsOfHeisters += inOther.RoundsOfHeisters;
		HeisterKills += inOther.HeisterKills;
		PoliceKills += inOther.PoliceKills;
		Lives += inOther.Lives;
		StuckDeaths += inOther.StuckDeaths;
		GameSeconds += inOther.GameSeconds;
		ProcessorSeconds += inOther.ProcessorSeconds;
		Idle.Add(inOther.Idle);
		Habits.Add(inOther.Habits);
		Walks.Add(inOther.Walks);
	}
	double CpuPerSecond() const { return GameSeconds > 0.0 ? ProcessorSeconds / GameSeconds : 0.0; }
};

MatchTally g_MatchTally;
IdleBotDetector g_Idle;
BotCombatStats g_Habits;
BotMovementStats g_Walks;
BotDecisionLog g_Decisions;
std::string g_Map;
int g_MorePolice = 0;
double g_Speed = 0.0; // 0 is as fast as the machine can
bool g_IsRoundPlayed = false;
double g_StartUpSeconds = 0.0; // CPU time until players could play

double ProcessorTime()
{
	return static_cast<double>(std::clock()) / CLOCKS_PER_SEC;
}

// Histogram of the CPU time per frame, in steps of 0.01 ms.
class FrameCosts
{
public:
	void Add(double inSeconds)
	{
		const auto step = static_cast<std::size_t>(inSeconds * 1e5);
		++m_Frames[std::min(step, m_Frames.size() - 1)];
		++m_Count;
	}
	// Percentile: the slowest frame in milliseconds, after leaving out this share of the slowest ones.
	double SlowestBut(double inShare) const
	{
		auto left = static_cast<int>(inShare * m_Count);
		std::size_t step = m_Frames.size();
		while (step > 0 && left >= 0)
		{
			left -= m_Frames[--step];
		}
		return static_cast<double>(step + 1) / 100.0;
	}

private:
	std::array<int, 10000> m_Frames{};
	int m_Count = 0;
};

FrameCosts g_FrameCosts;

class BotMatchMode final : public GameModeBase
{
public:
	static void Describe(engine::TypeDescription& outType) { GameModeBase::Describe(outType); }

protected:
	engine::Task RunMatch() override
	{
		SetGameState(GameModeState::Init);
		if (FirstRespawners() != nullptr)
		{
			PlayerRespawnPointManager::ActivateRespawner(*FirstRespawners());
		}
		co_await StartServer();
		g_StartUpSeconds = g_StartUpSeconds > 0.0 ? g_StartUpSeconds : ProcessorTime();
		co_await engine::Seconds(1.0); // the bot manager and the navigation have started by then
		for (const std::string& error : FindMapErrors())
		{
			engine::Log::Error("data/scenes/" + g_Map + ".xml: " + error);
		}
		co_await PlayRound(GameModeState::WaitingForRound, GameModeState::RoundOne);
		SetGameState(GameModeState::Stats);
		co_await engine::Seconds(SECONDS_OF_PAUSE);
		SwapSides();
		co_await PlayRound(GameModeState::WaitingForRoundTwo, GameModeState::RoundTwo);
		SetGameState(GameModeState::End);
		SetGameState(GameModeState::Quit);
	}

private:
	static constexpr double SECONDS_OF_PAUSE = 10.0;

	engine::Task PlayRound(GameModeState inWaiting, GameModeState inRound)
	{
		constexpr double SECONDS_TO_GET_READY = 5.0;
		constexpr int SECONDS_OF_ROUND = 180;
		SetGameState(inWaiting);
		co_await engine::Seconds(SECONDS_TO_GET_READY);
		SetIsWon(false);
		StartNewRound();
		SetGameState(inRound);
		RoundTimer(false);
		g_IsRoundPlayed = true;
		for (int left = SECONDS_OF_ROUND; left > 0 && !IsWon(); --left)
		{
			SetSecondsLeft(left);
			co_await engine::Seconds(1.0);
		}
		co_await EndRound(); // includes extra time
		g_IsRoundPlayed = false;
		const auto isOpen = [](const engine::Ref<Drill>& inDrill) {
			return inDrill && inDrill->State() == Drill::DrillState::Finished;
		};
		g_MatchTally.Rounds += 1;
		g_MatchTally.RoundsWithASafe += std::any_of(ChosenDrills().begin(), ChosenDrills().end(), isOpen);
		g_MatchTally.RoundsWithAllSafes += std::all_of(ChosenDrills().begin(), ChosenDrills().end(), isOpen);
		int scores[2] = {};
		g_MatchTally.RoundsOfHeisters += MatchStatsHolder::Instance()->GetRoundWinner(scores[0], scores[1]) ==
		                                 MultiplayerDefs::GetTeam(Side::SideRed);
		engine::Log::Information(fmt::format("Scores of the round: {} {}", scores[0], scores[1]));
	}
};

class BotMatchAIManager final : public GameModeAIManager
{
protected:
	engine::Task CreateAIs() override
	{
		CreateStandardSetOfBots();
		for (int i = 0; i < g_MorePolice; ++i)
		{
			CreateAICharacter(Side::SideBlue, PlayerDefs::PlayerCharacter::Unknown);
		}
		co_return;
	}
	void OnAISceneObjectCreated(BotHolder& outBot) override
	{
		GameModeAIManager::OnAISceneObjectCreated(outBot);
		++g_MatchTally.Lives;
	}
	void OnAIDied(BotHolder& outBot, const HitInfo* inHit) override
	{
		const BasicBrain* const killer = inHit != nullptr ? inHit->m_SourceBrain.Get() : nullptr;
		const engine::Vector3 place =
		    outBot.m_AICharacterSceneObject ? outBot.m_AICharacterSceneObject->Position() : engine::Vector3();
		const std::string where = fmt::format("at {:.1f} {:.1f} {:.1f}", place.X, place.Y, place.Z);
		if (killer != nullptr && killer->Side != outBot.m_Side)
		{
			++(killer->Side == Side::SideRed ? g_MatchTally.HeisterKills : g_MatchTally.PoliceKills);
			// tools/weapon-table adds these up.
			engine::Log::Information(fmt::format("Killed by {}, carried {}, {}", engine::EnumName(inHit->m_WeaponID),
			                                     engine::EnumName(outBot.m_ClassBuild.PrimaryID), where));
		}
		if (inHit == nullptr)
		{
			++g_MatchTally.StuckDeaths;
			engine::Log::Information("Stuck " + where);
		}
		++g_MatchTally.Lives;
		g_Habits.HandleDeath(outBot, inHit);
		GameModeAIManager::OnAIDied(outBot, inHit);
	}
};

const engine::Registration<BotMatchMode> BOT_MATCH_MODE_REGISTRATION("BotMatchMode");
const engine::Registration<BotMatchAIManager> BOT_MATCH_AI_MANAGER_REGISTRATION("BotMatchAIManager");

void ReplaceWord(std::string& ioText, const std::string& inOld, const std::string& inNew)
{
	for (std::size_t at = 0; (at = ioText.find(inOld, at)) != std::string::npos; at += inNew.size())
	{
		ioText.replace(at, inOld.size(), inNew);
	}
}

// Temporary data folder in which the match of one map is played by bots alone; all other files are symbolic links. Also
// uses a new storage folder, so that the player's files don't change.
class BotMatchData
{
public:
	explicit BotMatchData(const std::string& inMap)
	{
		engine::Storage::SetFolder(m_Folder.Path() + "/saved");
		const std::filesystem::path changed = m_Folder.Path() + "/data";
		const std::filesystem::path data = std::filesystem::absolute(engine::Resources::DataFolder());
		for (const std::string& file : {"scenes/" + inMap + ".xml", std::string("templates/Level/Match.xml")})
		{
			std::filesystem::path folder;
			for (const std::filesystem::path& part : std::filesystem::path(file))
			{
				LinkAllBut(part, data / folder, changed / folder);
				folder /= part;
			}
			Change(data / file, changed / file);
		}
		engine::Resources::SetDataFolder(changed);
	}

private:
	static void LinkAllBut(const std::filesystem::path& inName, const std::filesystem::path& inFrom,
	                       const std::filesystem::path& inTo)
	{
		if (std::filesystem::is_symlink(inTo))
		{
			std::filesystem::remove(inTo);
		}
		std::filesystem::create_directories(inTo);
		for (const std::filesystem::directory_entry& entry : std::filesystem::directory_iterator(inFrom))
		{
			const std::filesystem::path link = inTo / entry.path().filename();
			if (!std::filesystem::exists(link) && entry.path().filename() != inName)
			{
				std::filesystem::create_symlink(entry.path(), link);
			}
		}
	}
	static void Change(const std::filesystem::path& inFrom, const std::filesystem::path& inTo)
	{
		std::ostringstream text;
		text << std::ifstream(inFrom).rdbuf();
		std::string objects = text.str();
		ReplaceWord(objects, "<GameModeBase", "<BotMatchMode");
		ReplaceWord(objects, "<GameModeAIManager", "<BotMatchAIManager");
		std::ofstream(inTo) << objects;
	}

	engine::TemporaryFolder m_Folder{"heist-bot-matches"};
};

// Peak resident memory of this process, in megabytes.
double PeakMemory()
{
	std::ifstream status("/proc/self/status");
	for (std::string line; std::getline(status, line);)
	{
		if (line.starts_with("VmHWM:"))
		{
			return std::stod(line.substr(6)) / 1024.0;
		}
	}
	return 0.0;
}

// A server in production sleeps between frames and wakes up to cold CPU caches. This reproduces that cost.
void SleepUntilNextFrame()
{
	static double next = engine::Time::Real();
	next += engine::Time::SERVER_FRAME / g_Speed;
	std::this_thread::sleep_for(std::chrono::duration<double>(next - engine::Time::Real()));
}

bool PlayMatch()
{
	constexpr double MAX_MATCH_LENGTH = 1200.0; // seconds
	g_MatchTally = {};
	g_Idle = {};
	g_Habits = {};
	g_Walks = {};
	g_Decisions = {};
	engine::Scenes::Load(g_Map);
	const double end = engine::Time::Now() + MAX_MATCH_LENGTH;
	do
	{
		const double begin = ProcessorTime();
		engine::Frame::Run(engine::Time::SERVER_FRAME);
		if (g_IsRoundPlayed)
		{
			// Excludes the cost of collecting the statistics.
			const double cost = ProcessorTime() - begin;
			g_FrameCosts.Add(cost);
			g_MatchTally.ProcessorSeconds += cost;
			g_MatchTally.GameSeconds += engine::Time::SERVER_FRAME;
			g_Idle.Look();
			g_Habits.Look();
			g_Walks.Look();
			g_Decisions.Look();
		}
		if (g_Speed > 0.0)
		{
			SleepUntilNextFrame();
		}
	} while (!engine::Application::IsQuitting() && engine::Time::Now() < end &&
	         (GameManager::CurrentGameMode() == nullptr ||
	          GameManager::CurrentGameMode()->GameState() != GameModeBase::GameModeState::Quit));
	g_MatchTally.Idle = g_Idle.Result();
	g_MatchTally.Habits = g_Habits.Result();
	g_MatchTally.Walks = g_Walks.Result();
	return engine::Time::Now() < end;
}

void PrintLine(int inMatch, const MatchTally& inTally)
{
	const BotCombatStats::Tally& habits = inTally.Habits;
	std::printf(
	    "%5d  %d + %d  %16d  %9d  %5d  %5d  %4d  %10d  %.2f %%  %4d of %4d  %5.2f s  %3d of %3d  %3d to %3.1f m  "
	    "%5.1f %%  %3d: %2d + %2d  %9.2f\n",
	    inMatch, inTally.RoundsWithASafe, inTally.RoundsWithAllSafes, inTally.HeisterKills, inTally.PoliceKills,
	    inTally.Lives, inTally.StuckDeaths, inTally.Idle.Idle, inTally.Idle.AtWrongSafes + inTally.Idle.ToLostSafes,
	    inTally.CpuPerSecond() * 100.0, habits.Covered, habits.Arrivals, habits.MeanBurst(), habits.Answers,
	    habits.Attacks, habits.Retreats, habits.MeanRetreat(), habits.ExposedShare() * 100.0, habits.MineDeaths,
	    habits.MineDeathsOfOwners, habits.MineDeathsOfMates, inTally.Walks.TurnsAMinute());
	std::fflush(stdout);
}

void PrintSum(const MatchTally& inSum)
{
	const BotCombatStats::Tally& habits = inSum.Habits;
	std::printf(
	    "{\"rounds\": %d, \"rounds_with_a_safe\": %d, \"rounds_with_all_safes\": %d, \"rounds_of_heisters\": %d, "
	    "\"heister_kills\": %d, "
	    "\"police_kills\": %d, \"lives\": %d, \"stuck_deaths\": %d, \"idle_bots\": %d, "
	    "\"at_wrong_safes\": %d, \"to_lost_safes\": %d, \"cpu_per_second\": %.4f, "
	    "\"slowest_frame_in_a_thousand_ms\": %.2f, \"start_up_cpu_seconds\": %.2f, \"peak_mb\": %.1f, ",
	    inSum.Rounds, inSum.RoundsWithASafe, inSum.RoundsWithAllSafes, inSum.RoundsOfHeisters, inSum.HeisterKills,
	    inSum.PoliceKills, inSum.Lives, inSum.StuckDeaths, inSum.Idle.Idle, inSum.Idle.AtWrongSafes,
	    inSum.Idle.ToLostSafes, inSum.CpuPerSecond(), g_FrameCosts.SlowestBut(0.001), g_StartUpSeconds, PeakMemory());
	std::printf("\"cover_arrivals\": %d, \"in_cover\": %d, \"bursts\": %d, \"seconds_of_a_burst\": %.2f, "
	            "\"attacks\": %d, \"answers\": %d, "
	            "\"retreats\": %d, \"metres_after_a_retreat\": %.1f, \"reloads_exposed\": %.3f, \"mine_deaths\": %d, "
	            "\"of_their_owners\": %d, \"of_mates\": %d, \"turns_back_a_minute\": %.2f}\n",
	            habits.Arrivals, habits.Covered, habits.Bursts, habits.MeanBurst(), habits.Attacks, habits.Answers,
	            habits.Retreats, habits.MeanRetreat(), habits.ExposedShare(), habits.MineDeaths,
	            habits.MineDeathsOfOwners, habits.MineDeathsOfMates, inSum.Walks.TurnsAMinute());
}

} // namespace

int RunBotMatches(const Options& inOptions)
{
	inOptions.RejectUnknownOptions({"bot-matches", "map", "matches", "seed", "rank", "more-police", "weapon", "speed"});
	g_MorePolice = static_cast<int>(inOptions.Number("more-police", 0.0, 0.0, 16.0));
	g_Speed = inOptions.Has("speed") ? inOptions.Speed() : 0.0;
	g_Map = inOptions.Text("map", "HarborBank");
	if (!engine::Scenes::HasFile(g_Map))
	{
		EndWithUsage("--map: unknown map '" + g_Map + "'");
	}
	ClientInventory::GunOfAll = inOptions.Gun();
	ClientInventory::LeastReferenceLevel = static_cast<int>(inOptions.Number("rank", 1.0));
	const BotMatchData data(g_Map);
	engine::Log::SetProcessName("server");
	Settings::SettingsManager::Init();
	SetUpNetwork();
	if (!SampleAccount::LoadTitle())
	{
		std::fputs("The backend's title data could not be loaded\n", stderr);
		return 1;
	}
	engine::Random::Seed(static_cast<std::uint64_t>(inOptions.Number("seed", 1.0)));
	engine::Scenes::Load("DedicatedServer");
	engine::Frame::Run(engine::Time::SERVER_FRAME);
	engine::FindComponent<ServerLifetime>()->SetEnabled(false);
	engine::Network::StartServer({});
	// Wait for the lobby, which no player will join.
	while (!engine::Scenes::IsLoaded(NetScenes::Lobby3) && !engine::Application::IsQuitting())
	{
		engine::Frame::Run(engine::Time::SERVER_FRAME);
	}

	std::puts(
	    "match  safes  kills of heisters  of police  lives  stuck  idle  wrong safe  cpu     in cover      burst  "
	    "shot back   retreats      exposed  "
	    "by mines: owners + mates  turns back");
	MatchTally sum;
	int status = 0;
	for (int match = 1; match <= static_cast<int>(inOptions.Number("matches", 1.0)) && status == 0; ++match)
	{
		status = PlayMatch() ? 0 : 1;
		if (engine::Application::IsQuitting())
		{
			break; // an incomplete match doesn't count
		}
		PrintLine(match, g_MatchTally);
		sum.Add(g_MatchTally);
	}
	PrintSum(sum);
	engine::Scenes::Clear();
	EndNetwork();
	return status;
}
