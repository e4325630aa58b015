#include "game/hud/status/MetricsHUD.h"

#include "apps/scripted/ScriptedClient.h"
#include "engine/core/Scene.h"
#include "engine/core/Template.h"
#include "engine/net/Network.h"
#include "engine/ui/Label.h"
#include "game/core/scene/BuildInformation.h"
#include "game/net/NetworkSetUp.h"
#include "game/net/schema/ConnectionEvents.h"
#include "game/server/diagnostics/NetServerProfilerEventListener.h"
#include "game/server/diagnostics/NetServerStatusEventListener.h"

#include "tests/support/Frames.h"
#include "tests/support/PlacedMatch.h"
#include "tests/support/Processes.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using engine::SceneObject;
using testing::HasSubstr;
using testing::MatchesRegex;
using testing::StartsWith;

namespace
{

std::string TextAt(const SceneObject& inMetrics, const char* inRow)
{
	return inMetrics.Find(inRow)->GetComponent<engine::Label>()->Text();
}

} // namespace

TEST(MetricsHUDTest, ServerTimingsTurnRedOutOfRangeAndExpire)
{
	SetUpNetwork();
	engine::Network::StartServer({}, 1);
	RunFrame();
	SceneObject& network = SceneObject::Create("Network");
	auto& status = network.AddComponent<NetServerStatusEventListener>();
	auto& profiler = network.AddComponent<NetServerProfilerEventListener>();
	SceneObject& metrics = *engine::Template::Load("HUD/Metrics").Instantiate();
	auto& hud = *metrics.GetComponent<MetricsHUD>();
	const auto hear = [&status](int inFixedMax, int inUpdateMax) {
		const auto event = G_ServerStatusEvent::Create();
		event->SetFixedMax(inFixedMax);
		event->SetUpdateMax(inUpdateMax);
		status.OnEvent(*event);
	};
	const auto profile = G_ServerProfilerEvent::Create();
	profile->SetUpdateMax(10.5f);
	profiler.OnEvent(*profile);
	const struct
	{
		int FixedMax;
		int UpdateMax;
		const char* Steps;
		const char* Frames;
	} cases[] = {{40, 0, "FMax: 40 ms", "UMax: 0 ms"},
	             {25, 40, "FMax: 25 ms", "UMax: 40 ms"},
	             {24, 41, "<color=red>FMax: 24 ms</color>", "<color=red>UMax: 41 ms</color>"}};
	for (const auto& entry : cases)
	{
		hear(entry.FixedMax, entry.UpdateMax);
		hud.SetServerStatus();
		EXPECT_EQ(TextAt(metrics, "Steps"), entry.Steps);
		EXPECT_EQ(TextAt(metrics, "Frames"), entry.Frames);
		EXPECT_EQ(TextAt(metrics, "Updates"), "<color=red>UPMax: 10.5 ms</color>");
	}
	RunSeconds(3.1);
	hud.SetServerStatus();
	EXPECT_EQ(TextAt(metrics, "Steps") + TextAt(metrics, "Frames"), "");
	hear(30, 30);
	hud.SetServerStatus();
	EXPECT_EQ(TextAt(metrics, "Steps"), "FMax: 30 ms");
	EXPECT_EQ(TextAt(metrics, "Updates"), "") << "the profiler data are still expired";
}

TEST(MetricsHUDTest, ShowsBuildAndConnectionInAMatch)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		PlacedMatch::RunUntilPlaced(outBoard, 1);
		EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("done"); }, 60.0));
	});
	processes.Add("client", [](Board& outBoard) {
		PlacedMatch::Join(outBoard, "Anna");
		ASSERT_TRUE(RunFramesUntil([] { return PlacedMatch::FindBody("Anna") != nullptr; }, 60.0));
		const SceneObject& metrics = *engine::Template::Load("HUD/Metrics").Instantiate();
		EXPECT_TRUE(RunFramesUntil([&] { return !TextAt(metrics, "Connection").empty(); }, 20.0));
		RunFrames(1.1);
		const std::string revision = SvnRevisionLoader::LoadRevisionFromResource();
		EXPECT_THAT(TextAt(metrics, "Build"), StartsWith(revision + " | " + revision + " | "));
		EXPECT_THAT(TextAt(metrics, "Connection"),
		            MatchesRegex("30.00 \\| Ping: [0-9]+ \\| IN: [0-9]+\\.[0-9][0-9] \\| OUT: [0-9]+\\.[0-9][0-9]"));
		EXPECT_THAT(TextAt(metrics, "Steps"), HasSubstr("FMax: "));
		outBoard.Write("done", "");
	});
	processes.Run();
}
