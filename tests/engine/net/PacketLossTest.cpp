#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"

#include "tests/support/LocalNetwork.h"
#include "tests/support/LossyRelay.h"
#include "tests/support/SampleNetwork.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

using namespace engine;

namespace
{

// Puts a lossy relay in front of the server. Clients connect to the port that is written as "relay".
void AddRelay(Processes& outProcesses, const LossyRelay& inLine)
{
	outProcesses.AddHelper("line", [=](Board& board) { inLine.Run(board); });
}

// Positions are quantized to a millimetre, so they are written apart from what must match exactly.
void Describe(Board& outBoard, const std::string& inKey, const SampleState& inState)
{
	outBoard.Write(inKey,
	               std::to_string(inState.Integer(SampleState::HEALTH)) + inState.Text(SampleState::NAME).Text());
	outBoard.Write(inKey + " x", inState.Vector(SampleState::POSITION).X);
	outBoard.Write(inKey + " yaw", inState.Float(SampleState::YAW));
}

} // namespace

TEST(PacketLossTest, RemotePlayersMoveSmoothlyDespitePacketLoss)
{
	SampleNetwork::SetUp();
	Processes processes(Pace::Lockstep);
	// Besides single packets, all of 0.15 s get lost every two seconds.
	const auto isCut = [packet = 0]() mutable { return ++packet % 120 > 110; };
	AddRelay(processes, {.Delay = 0.15, .Jitter = 0.02, .Loss = 0.05, .Doubled = 0.02, .IsCut = isCut});
	processes.Add("server", [](Board& board) {
		LocalNetwork::StartServer(board);
		const NetEntity& body = Network::Instantiate(SampleNetwork::WALKER, std::make_shared<SampleToken>("body"));
		body.GetComponent<SampleWalker>()->Angle = 3.0f; // so that the yaw soon wraps around
		EXPECT_TRUE(RunFramesUntil([&] { return board.Has("done"); }, 30.0));
	});
	processes.Add("client", [](Board& board) {
		SampleNetwork::Connect(board, "client", "relay");
		EXPECT_TRUE(RunFramesUntil([] { return SampleNetwork::FindWalker("body") != nullptr; }, 10.0));
		const SampleState& state = *SampleNetwork::FindWalker("body")->State();
		RunFrames(1.0);
		Vector3 last = state.Vector(SampleState::POSITION);
		const float firstYaw = std::atan2(last.Z, last.X) * RADIANS_TO_DEGREES;
		int uneven = 0;
		float longest = 0.0f;
		float twist = 0.0f;
		float off = 0.0f;
		const int firstFrame = Network::ServerFrame();
		int lastFrame = firstFrame;
		constexpr int FRAMES = 200;
		for (int i = 0; i < FRAMES; ++i)
		{
			RunFrames(1.0 / 30.0);
			const float step = Distance(state.Vector(SampleState::POSITION), last);
			last = state.Vector(SampleState::POSITION);
			// At 4 m/s.
			uneven += step < 0.1f || step > 0.17f ? 1 : 0;
			longest = std::max(longest, step);
			const float yaw = std::atan2(last.Z, last.X) * RADIANS_TO_DEGREES;
			twist = std::max(twist, std::abs(std::remainder(state.Float(SampleState::YAW) - yaw, 360.0f)));
			EXPECT_GE(Network::ServerFrame(), lastFrame);
			lastFrame = Network::ServerFrame();
			constexpr float DEGREES_A_FRAME = 0.8f * RADIANS_TO_DEGREES / 30.0f;
			const float turned = DEGREES_A_FRAME * static_cast<float>(lastFrame - firstFrame);
			off = std::max(off, std::abs(std::remainder(yaw - firstYaw - turned, 360.0f)) / DEGREES_A_FRAME);
		}
		EXPECT_LT(uneven, FRAMES / 20);
		EXPECT_LT(longest, 0.2f);
		EXPECT_LT(twist, 10.0f) << "the character appears to spin";
		EXPECT_LT(off, 1.5f) << "shots would be tested against another frame than the one that the player has seen";
		board.Write("uneven", uneven);
		board.Write("longest", longest);
		board.Write("done", "");
	});
	processes.Run();
}

// The command of a player who reacts to what they see names that frame. Its age at the server is also the time until
// others see the reaction: both consist of a way in each direction, the interpolation delay and the jitter buffer.
TEST(PacketLossTest, PlayersSeeEachOtherWithLittleLatency)
{
	struct Case
	{
		LossyRelay Line;
		double MaxFrames;
		int MaxLost;
	};
	const Case lan{{}, 4.5, 0};
	const Case mobile{{.Delay = 0.04, .Jitter = 0.03, .Loss = 0.02}, 9.5, 1};
	for (const Case& connection : {lan, mobile})
	{
		SampleNetwork::SetUp();
		Processes processes(Pace::Lockstep);
		AddRelay(processes, connection.Line);
		processes.Add("server", [&](Board& board) {
			LocalNetwork::StartServer(board);
			RunFramesUntil([] { return !Network::Clients().empty(); }, 10.0);
			NetEntity& entity = Network::Instantiate(SampleNetwork::WALKER);
			entity.AssignControl(*Network::Clients().front());
			const SampleWalker& walker = *entity.GetComponent<SampleWalker>();
			EXPECT_TRUE(RunFramesUntil([&] { return walker.Executed >= 60; }, 10.0));
			const int missed = static_cast<int>(walker.LastInput) - walker.Executed;
			constexpr int FRAMES = 600;
			double age = 0.0;
			for (int i = 0; i < FRAMES; ++i)
			{
				RunFrames(Time::SERVER_FRAME);
				age += static_cast<double>(Network::ServerFrame() - walker.LastCommandFrame) / FRAMES;
			}
			EXPECT_LE(age, connection.MaxFrames);
			EXPECT_LE(static_cast<int>(walker.LastInput) - walker.Executed - missed, connection.MaxLost);
			board.Write("done", "");
		});
		processes.Add("client", [](Board& board) {
			SampleNetwork::Connect(board, "client", "relay");
			EXPECT_TRUE(RunFramesUntil([&] { return board.Has("done"); }, 60.0));
		});
		processes.Run();
	}
}

// Otherwise packets would pile up in front of the connection, and players would see the others later and later.
TEST(PacketLossTest, SlowConnectionGetsFewerPacketsInsteadOfOldOnes)
{
	SampleNetwork::SetUp();
	Processes processes(Pace::Lockstep);
	AddRelay(processes, {.Delay = 0.03, .BytesPerSecond = 5000.0});
	processes.Add("server", [](Board& board) {
		constexpr int WALKERS = 12; // 13 KB/s
		LocalNetwork::StartServer(board);
		for (int i = 0; i < WALKERS; ++i)
		{
			Network::Instantiate(SampleNetwork::WALKER);
		}
		const auto tell = [&] {
			board.Write("frame", Network::ServerFrame());
			return board.Has("done");
		};
		EXPECT_TRUE(RunFramesUntil(tell, 30.0));
	});
	processes.Add("client", [](Board& board) {
		SampleNetwork::Connect(board, "client", "relay");
		RunFrames(15.0);
		EXPECT_LT(board.ReadNumber("frame") - Network::ServerFrame(), 2 * Network::STEPS_PER_SECOND);
		board.Write("done", "");
	});
	processes.Run();
}

// However bad the connection is, all states converge, and every reliable message arrives once and in order.
TEST(PacketLossTest, StatesConvergeAndReliableEventsArriveInOrder)
{
	constexpr int WALKERS = 12;
	constexpr int MESSAGES = 200;
	SampleNetwork::SetUp();
	Processes processes(Pace::Lockstep);
	AddRelay(processes, {.Delay = 0.02, .Jitter = 0.08, .Loss = 0.3, .Doubled = 0.2, .Seed = 7});
	processes.Add("server", [](Board& board) {
		LocalNetwork::StartServer(board);
		for (int i = 0; i < WALKERS; ++i)
		{
			Network::Instantiate(SampleNetwork::WALKER, std::make_shared<SampleToken>(std::to_string(i)));
		}
		RunFramesUntil([] { return !Network::Clients().empty(); }, 20.0);
		for (int i = 0; i < MESSAGES; ++i)
		{
			const std::string text = std::to_string(i) + std::string(i % 50 == 0 ? 5000 : 0, 'x');
			Network::Send(SampleEvent::Create(EventTargets::Others, text));
			auto* walker = SampleNetwork::FindWalker(std::to_string(i % WALKERS));
			walker->State()->SetInteger(SampleState::HEALTH, i % 101);
			walker->State()->SetText(SampleState::NAME, text.substr(0, 20));
			RunFrames(1.0 / 30.0);
		}
		for (NetEntity* entity : Network::Entities())
		{
			entity->GetComponent<SampleWalker>()->IsWalking = false;
			Describe(board, SampleToken::TextOf(entity->AttachToken()), *entity->State<SampleState>());
		}
		board.Write("all said", "");
		EXPECT_TRUE(RunFramesUntil([&] { return board.Has("done"); }, 30.0));
	});
	processes.Add("client", [](Board& board) {
		SampleNetwork::Connect(board, "client", "relay");
		RunFramesUntil([&] { return board.Has("all said"); }, 40.0);
		RunFrames(3.0);
		const std::vector<std::string>& notes = SampleListener::Get().Notes;
		ASSERT_EQ(notes.size(), 1u + MESSAGES);
		for (int i = 0; i < MESSAGES; ++i)
		{
			EXPECT_TRUE(notes[1 + i].starts_with("SampleEvent " + std::to_string(i)));
		}
		for (int i = 0; i < WALKERS; ++i)
		{
			const SampleWalker* walker = SampleNetwork::FindWalker(std::to_string(i));
			ASSERT_NE(walker, nullptr);
			Describe(board, "client " + std::to_string(i), *walker->State());
		}
		board.Write("done", "");
	});
	const Board& board = processes.Run();
	for (int i = 0; i < WALKERS; ++i)
	{
		const std::string name = std::to_string(i);
		EXPECT_EQ(board.Read("client " + name), board.Read(name));
		EXPECT_NEAR(board.ReadNumber("client " + name + " x"), board.ReadNumber(name + " x"), 0.002);
		EXPECT_NEAR(board.ReadNumber("client " + name + " yaw"), board.ReadNumber(name + " yaw"), 0.02);
	}
}
