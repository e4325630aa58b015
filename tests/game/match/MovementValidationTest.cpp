/*
 * Plays a scripted client against a server, over a relay that delays and drops packets. Two of the
 * tests let the client run about and then search the server's log for reports of cheating; the
 * third lets it push against a drill and watches its own position for sudden shifts. The two sides
 * meet through the board: the server writes "placed" when the client may begin, and the client
 * writes "has run" or "has pushed" when it is done. Each test is repeated for several frame rates.
 */
#include "apps/scripted/ScriptedClient.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/net/Connection.h"
#include "game/match/heist/Drill.h"
#include "game/match/interaction/TargetInteraction.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/match/policies/SpawningPolicy.h"
#include "game/player/control/PlayerController.h"
#include "game/server/roster/ClientManager.h"
#include "tests/support/LossyRelay.h"
#include "tests/support/PlacedMatch.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

#include <array>
#include <cmath>

using engine::Vector3;
using PlacedMatch::ALLEY;

// Legitimate movement is neither stopped nor corrected by the server, however bad the connection and however low the
// frame rate.
namespace
{

struct Runner
{
	const char* Name;
	double Pictures; // frames per second
	double Delay;    // seconds, one way, at least
	double Jitter;
};

void PrintTo(const Runner& inRunner, std::ostream* outText)
{
	*outText << inRunner.Name;
}

constexpr double SECONDS_OF_RUNNING = 40.0;
constexpr std::array<Vector3, 4> CORNERS{
    {{1.0f, 0.0f, 10.0f}, {-1.0f, 0.0f, 8.0f}, {-1.0f, 0.0f, -10.0f}, {1.0f, 0.0f, -12.0f}}};

void ExpectNoCheatReport(Board& outBoard)
{
	PlacedMatch::RunUntilPlaced(outBoard, 1);
	outBoard.Write("placed", "");
	std::string log;
	// Collects the log only from here on, so messages from before the placement play no part in
	// the verdict.
	engine::Log::SetSink([&](engine::LogLevel, std::string_view inText) { log += std::string(inText) + "\n"; });
	EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("has run"); }, 120.0));
	// Suspected cheating is logged when the player leaves.
	ClientManager::Clients().front()->m_Connection->Disconnect();
	// Gives the server time to handle the departure and log what it has to say before the text is
	// searched.
	RunFrames(1.0);
	EXPECT_EQ(log.find("Cheat"), std::string::npos) << log;
}

// Runs, turns, jumps and stops.
void RunAbout(Board& outBoard)
{
	ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna", "relay");
	ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("placed") && client.Body() != nullptr; }, 60.0));
	RunFrames(3.0);
	const double end = engine::Time::Now() + SECONDS_OF_RUNNING;
	// The remainders by 7, 4, 3 and 2 vary the length of a leg, the stops, the sprinting and the
	// jumps independently; a combination comes back only after 84 legs. A leg takes from 0.7 s (i
	// = 0) to 3.1 s (i = 6), plus 0.5 s if she stops.
	for (std::size_t i = 0; engine::Time::Now() < end; ++i)
	{
		client.GoTo(ALLEY + CORNERS[i % CORNERS.size()]);
		client.Set(engine::KeyCode::LeftShift, i % 3 != 0);
		RunFrames(0.4);
		client.Set(engine::KeyCode::Space, i % 2 == 0);
		RunFrames(0.2);
		client.Release(engine::KeyCode::Space);
		RunFrames(0.1 + 0.4 * static_cast<double>(i % 7));
		if (i % 4 == 3)
		{
			client.Stop();
			RunFrames(0.5);
		}
	}
	outBoard.Write("has run", "");
	// She stays connected so that it is the server that ends the connection.
	RunFrames(1.0);
}

// --- Against a safe ---

// A player who looks around while pushing slides off to one side on the client, and perhaps to the other on the server.
constexpr double SECONDS_OF_PUSHING = 50.0;

// Called on the server and on the client. Both must get the same drill, as one places her before
// it and the other aims at it.
Drill& FirstDrill()
{
	return *GameManager::Instance()->GameMode()->ChosenDrills().front();
}

void PlaceBeforeDrill(Board& outBoard)
{
	PlacedMatch::RunUntilPlaced(outBoard, 1);
	RunFrames(1.0);
	const engine::SceneObject& drill = FirstDrill().Holder();
	const Vector3 ahead = drill.Forward();
	auto& anna = *ClientManager::Clients().front()->m_PlayerSceneObject->GetComponent<PlayerController>();
	// She stands 1.3 m from the drill and faces it, because her yaw follows the same direction as
	// the step back. A direction of (1, 0, 0) gives 90 degrees.
	SpawningPolicy::SetStartingPositionAndRotation(anna, std::atan2(ahead.X, ahead.Z) * engine::RADIANS_TO_DEGREES,
	                                               drill.Position() - ahead * 1.3f);
	RunFrames(1.0);
	outBoard.Write("placed", "");
	RunFramesUntilWritten(outBoard, "has pushed", SECONDS_OF_PUSHING + 10.0);
}

void Push(Board& outBoard)
{
	// At 10 pictures a second, a frame lasts 0.1 s, so this allows 8 m/s. Corrections shorter than
	// this go unnoticed.
	constexpr float LEAP = 0.8f; // farther than any character moves in a frame
	ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna", "relay");
	ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("placed") && client.Body() != nullptr; }, 60.0));
	const Vector3 drill = FirstDrill().Holder().Position();
	const double begin = engine::Time::Now();
	Vector3 last = client.Body()->Position();
	const auto push = [&] {
		const double time = engine::Time::Now() - begin;
		const auto aside = [time](double inSpeed) { return static_cast<float>(std::sin(time * inSpeed)); };
		// The speeds differ between the axes and between view and goal, so she keeps pushing from
		// new angles instead of repeating one sway.
		client.LookAt(drill + Vector3(0.4f * aside(2.0), 0.95f, 0.4f * aside(2.3)));
		client.GoTo(drill + Vector3(1.2f * aside(1.7), 0.0f, 1.2f * aside(1.1)));
		const Vector3 place = client.Body()->Position();
		// std::exchange returns the place of the previous frame and stores the new one for the
		// next.
		EXPECT_LT(engine::Distance(place, std::exchange(last, place)), LEAP)
		    << "position corrected after " << time << " s";
		return time > SECONDS_OF_PUSHING;
	};
	EXPECT_TRUE(RunFramesUntil(push, SECONDS_OF_PUSHING + 5.0));
	outBoard.Write("has pushed", "");
	RunFrames(0.5);
}

class MovementValidationTest : public testing::TestWithParam<Runner>
{
protected:
	// The lambda for Anna keeps a reference to inAnna, which works because Run is called before
	// this method returns. The fixed seed gives the relay the same random numbers in each run.
	static void Play(Processes::Part inServer, const Processes::Part& inAnna, double inBreak = 0.0)
	{
		Processes processes(Pace::Lockstep);
		processes.Add("server", std::move(inServer));
		processes.AddHelper("relay", [inBreak](Board& outBoard) {
			const LossyRelay line{
			    .Delay = GetParam().Delay, .Jitter = GetParam().Jitter, .Loss = 0.04, .Break = inBreak, .Seed = 2};
			line.Run(outBoard);
		});
		processes.Add("Anna", [&inAnna](Board& outBoard) {
			// Only Anna's part takes the frame rate of the parameter; the server's part doesn't
			// set one here.
			SetFrameRate(GetParam().Pictures);
			inAnna(outBoard);
		});
		processes.Run();
	}
};

} // namespace

TEST_P(MovementValidationTest, LegitimateMovementIsNotFlaggedAsCheating)
{
	Play(ExpectNoCheatReport, RunAbout);
}

TEST_P(MovementValidationTest, ConnectionInterruptionIsNotFlaggedAsCheating)
{
	Play(ExpectNoCheatReport, RunAbout, 0.6);
}

TEST_P(MovementValidationTest, PushingAgainstASafeCausesNoCorrections)
{
	Play(PlaceBeforeDrill, Push);
}

// Delay and jitter are the same for all three, so a failure of just one of them points to the
// frame rate.
INSTANTIATE_TEST_SUITE_P(Machines, MovementValidationTest,
                         testing::Values(Runner{"Usual", 60.0, 0.08, 0.07}, Runner{"Slow", 10.0, 0.08, 0.07},
                                         Runner{"Fast", 107.0, 0.08, 0.07}),
                         [](const auto& inInfo) { return std::string(inInfo.param.Name); });
