#include "tests/support/LocalNetwork.h"
#include "tests/support/SampleNetwork.h"

#include "engine/animation/Animator.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "engine/net/EntityRegistry.h"
#include "engine/net/Hitbox.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <sstream>

using namespace engine;
using ::testing::Contains;
using ::testing::ElementsAre;

namespace
{

SampleListener& Listener()
{
	return SampleListener::Get();
}

class NetworkTest : public testing::Test
{
protected:
	void SetUp() override { SampleNetwork::SetUp(); }
};

// Waits for the first client and gives it control of a walker.
NetEntity& StartServerWithOnePlayer(Board& outBoard)
{
	LocalNetwork::StartServer(outBoard);
	RunFramesUntil([] { return Network::Clients().size() == 1; }, 10.0);
	NetEntity& body = Network::Instantiate(SampleNetwork::WALKER, std::make_shared<SampleToken>("body"));
	body.AssignControl(*Network::Clients().front());
	return body;
}

} // namespace

TEST_F(NetworkTest, AcceptingRefusingAndDisconnectingDeliverTheirReasons)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& board) {
		LocalNetwork::StartServer(board);
		EXPECT_TRUE(RunFramesUntil([] { return Network::Clients().size() == 1; }, 10.0));
		const NetEntity& entity = Network::Instantiate(SampleNetwork::WALKER);
		RunFrames(0.3);
		Network::Send(SampleEvent::Create(EventTargets::AllClients, "last words"));
		Network::Clients().front()->Disconnect(std::make_shared<SampleToken>("too slow"));
		Network::Destroy(entity.Holder()); // the disconnect reason is still sent
		EXPECT_TRUE(RunFramesUntil([] { return Listener().Has("disconnected guest: too slow"); }, 5.0));
		EXPECT_TRUE(Network::Clients().empty());
		board.WaitFor("turned away");
		EXPECT_THAT(Listener().Notes, ElementsAre("connected guest: welcome guest", "disconnected guest: too slow"));
	});
	processes.Add("guest", [](Board& board) {
		SampleNetwork::Connect(board, "guest");
		EXPECT_FALSE(Network::IsConnected()) << "callbacks must not run inside the call";
		EXPECT_TRUE(RunFramesUntil([] { return Listener().Has("disconnected guest: too slow"); }, 10.0));
		EXPECT_FALSE(Network::IsConnected());
		EXPECT_THAT(Listener().Notes, ElementsAre("connected guest: welcome guest", "SampleEvent last words from guest",
		                                          "disconnected guest: too slow"));
	});
	processes.Add("others", [](Board& board) {
		SampleNetwork::Connect(board, "stranger");
		EXPECT_TRUE(RunFramesUntil([] { return Listener().Has("refused: we do not know you"); }, 10.0));
		const EndPoint server{EndPoint::LOOPBACK, static_cast<std::uint16_t>(board.ReadNumber("port")), {}};
		// The server's listeners neither accept nor refuse this client.
		Network::Connect(server, std::make_shared<SampleToken>("nobody"));
		EXPECT_TRUE(RunFramesUntil([] { return Listener().Has("refused: "); }, 10.0));
		EXPECT_FALSE(Listener().Has("connect failed"));
		board.Write("turned away", "");
	});
	processes.Run();
}

TEST_F(NetworkTest, CommandsReachTheServerAndTheirResultsTheClient)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& board) {
		NetEntity& entity = StartServerWithOnePlayer(board);
		const auto* walker = entity.GetComponent<SampleWalker>();
		EXPECT_TRUE(RunFramesUntil([&] { return walker->Executed >= 60; }, 10.0));
		// Clients render the past, and each command names the frame that they saw.
		EXPECT_LT(walker->LastCommandFrame, Network::ServerFrame());
		EXPECT_GT(walker->LastCommandFrame, Network::ServerFrame() - 20);
		const int executed = walker->Executed;
		entity.RevokeControl();
		RunFrames(0.5);
		EXPECT_EQ(walker->Executed, executed);
		entity.AssignControl(*Network::Clients().front());
		EXPECT_TRUE(RunFramesUntil([&] { return walker->Executed > executed + 10; }, 5.0));
		board.Write("done", "");
		RunFrames(0.3);
	});
	processes.Add("client", [](Board& board) {
		SampleNetwork::Connect(board, "client");
		EXPECT_TRUE(RunFramesUntil([] { return SampleNetwork::FindWalker("body") != nullptr; }, 10.0));
		const SampleWalker& walker = *SampleNetwork::FindWalker("body");
		RunFramesUntil([&] { return board.Has("done"); }, 15.0);
		EXPECT_GT(walker.Answered, 10);
		EXPECT_THAT(walker.Notes,
		            ElementsAre("attached with control", "control gained", "control lost", "control gained"));
	});
	processes.Run();
}

TEST_F(NetworkTest, LateJoinersGetTheSameStateAsEarlyOnes)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& board) {
		NetEntity& entity = StartServerWithOnePlayer(board);
		auto* state = entity.State<SampleState>();
		state->SetText(SampleState::NAME, "Žofie");
		state->SetInteger(SampleState::SECRET, 7);
		RunFrames(0.5);
		state->SetInteger(SampleState::HEALTH, 40);
		RunFrames(0.3);
		// Back at its initial value, which late joiners must receive all the same.
		state->SetInteger(SampleState::HEALTH, 0);
		state->SetBool(SampleState::IS_DEAD, true);
		state->SetToken(SampleState::BADGE, std::make_shared<SampleToken>("gold"));
		entity.GetComponent<Animator>()->SetBool("Crouch", true);
		RunFrames(0.3);
		board.Write("late may come", "");
		EXPECT_TRUE(RunFramesUntil([] { return Network::Clients().size() == 2; }, 10.0));
		RunFrames(1.0);
		Network::Destroy(entity.Holder());
		RunFrames(0.5);
	});
	const auto check = [](bool inIsController) {
		const SampleWalker& walker = *SampleNetwork::FindWalker("body");
		const SampleState& state = *walker.State();
		EXPECT_EQ(state.Text(SampleState::NAME).Text(), "Žofie");
		EXPECT_EQ(state.Integer(SampleState::SECRET), inIsController ? 7 : 0);
		EXPECT_EQ(state.Float(SampleState::YAW) != 0.0f, !inIsController);
		EXPECT_EQ(SampleToken::TextOf(state.Token(SampleState::BADGE)), "gold");
		// The controller sets its own animator parameters.
		EXPECT_EQ(walker.GetComponent<Animator>()->GetBool("Crouch"), !inIsController);
		EXPECT_NEAR(state.Vector(SampleState::POSITION).Length(), 5.0f, 0.1f);
		EXPECT_NEAR(walker.Holder().Position().Length(), 5.0f, 0.1f);
	};
	processes.Add("early", [&](Board& board) {
		SampleNetwork::Connect(board, "early");
		RunFramesUntil([&] { return board.Has("late may come"); }, 15.0);
		check(true);
		const std::vector<std::string> notes = SampleNetwork::FindWalker("body")->Notes;
		EXPECT_THAT(
		    notes, ElementsAre("attached with control", "control gained", "health 40", "health 0", "dead at health 0"));
		EXPECT_TRUE(RunFramesUntil([] { return Network::Entities().empty(); }, 5.0));
		EXPECT_EQ(FindObject("Walker"), nullptr);
	});
	processes.Add("late", [&](Board& board) {
		board.WaitFor("late may come");
		SampleNetwork::Connect(board, "late");
		EXPECT_TRUE(RunFramesUntil([] { return SampleNetwork::FindWalker("body") != nullptr; }, 10.0));
		RunFrames(0.3);
		check(false);
		EXPECT_THAT(SampleNetwork::FindWalker("body")->Notes, ElementsAre("attached", "health 0", "dead at health 0"));
	});
	processes.Run();
}

TEST_F(NetworkTest, EventsReachTheirTargetsAndForgedOnesAreDropped)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& board) {
		LocalNetwork::StartServer(board);
		RunFramesUntil([] { return Network::Clients().size() == 2; }, 10.0);
		for (Connection* client : Network::Clients())
		{
			Network::Instantiate(SampleNetwork::WALKER, client->ConnectToken()).AssignControl(*client);
		}
		board.Write("ready", "");
		EXPECT_TRUE(RunFramesUntil([] { return Listener().Has("SampleEvent last from a"); }, 10.0));
		for (const EventTargets targets : {EventTargets::Everyone, EventTargets::Others, EventTargets::AllClients,
		                                   EventTargets::OnlySelf, EventTargets::OnlyServer})
		{
			Network::Send(SampleEvent::Create(targets, std::to_string(static_cast<int>(targets))));
		}
		const Pooled<SampleEvent> toOne = SampleEvent::Create(EventTargets::OneConnection, "only b");
		toOne->SetTargetConnection(Network::Clients()[0]->ConnectToken() == nullptr ? nullptr
		                           : SampleToken::TextOf(Network::Clients()[0]->ConnectToken()) == "b"
		                               ? Network::Clients()[0]
		                               : Network::Clients()[1]);
		Network::Send(toOne);
		RunFrames(0.5);
		EXPECT_THAT(std::vector<std::string>(Listener().Notes.begin() + 2, Listener().Notes.end()),
		            ElementsAre("SampleEvent 2 from a", "SampleEvent 4 from a", "SampleEvent 6 from a",
		                        "SampleEvent 10 from a", "SampleEvent own from a", "SampleEvent quick from a",
		                        "SampleEvent last from a", "SampleEvent 2 from here", "SampleEvent 12 from here",
		                        "SampleEvent 6 from here"));
		EXPECT_THAT(SampleNetwork::FindWalker("a")->Notes, Contains("event to my owner"));
		EXPECT_THAT(SampleNetwork::FindWalker("b")->Notes, ElementsAre("attached"));
	});
	processes.Add("a", [](Board& board) {
		SampleNetwork::Connect(board, "a");
		RunFramesUntil([&] { return board.Has("ready"); }, 10.0);
		RunFramesUntil([] { return SampleNetwork::FindWalker("a") && SampleNetwork::FindWalker("b"); }, 10.0);
		NetEntity& own = SampleNetwork::FindWalker("a")->Entity();
		NetEntity& other = SampleNetwork::FindWalker("b")->Entity();
		for (const int targets : {2, 4, 6, 8, 10, 12})
		{
			const auto event = SampleEvent::Create(static_cast<EventTargets>(targets), std::to_string(targets));
			event->SetTargetConnection(Network::Server());
			Network::Send(event);
		}
		const auto owned = SampleEvent::Create(EventTargets::Everyone, "own");
		owned->SetEntity(SampleEvent::SOURCE, &own);
		owned->SetEntity(SampleEvent::TARGET, &other);
		Network::Send(owned);
		// Spoofed: another client's entity as the source. No other client may ever receive it.
		const auto stolen = SampleEvent::Create(EventTargets::Others, "stolen");
		stolen->SetEntity(SampleEvent::SOURCE, &other);
		Network::Send(stolen);
		const Pooled<SampleNews> news = Pooled<SampleNews>::Take(SampleNews::Meta());
		news->SetTargets(EventTargets::Others);
		news->SetText(0, "false news");
		Network::Send(news);
		for (NetEntity* entity : {&own, &other})
		{
			const auto about =
			    SampleEvent::Create(EventTargets::EntityOnlyOwner, "to my owner", Reliability::Unreliable);
			about->SetTargetEntity(entity);
			Network::Send(about);
		}
		Network::Send(SampleEvent::Create(EventTargets::Others, "quick", Reliability::Unreliable));
		RunFrames(0.3);
		Network::Send(SampleEvent::Create(EventTargets::Others, "last"));
		RunFrames(1.0);
		EXPECT_THAT(std::vector<std::string>(Listener().Notes.begin() + 1, Listener().Notes.end()),
		            ElementsAre("SampleEvent 2 from here", "SampleEvent 8 from here", "SampleEvent 12 from here",
		                        "SampleEvent own from here", "SampleEvent 2 from a", "SampleEvent 4 from a",
		                        "SampleEvent 8 from a"));
	});
	processes.Add("b", [](Board& board) {
		SampleNetwork::Connect(board, "b");
		RunFramesUntil([] { return Listener().Has("SampleEvent only b from b"); }, 15.0);
		EXPECT_THAT(std::vector<std::string>(Listener().Notes.begin() + 1, Listener().Notes.end()),
		            ElementsAre("SampleEvent 2 from b", "SampleEvent 4 from b", "SampleEvent 8 from b",
		                        "SampleEvent own from b", "SampleEvent quick from b", "SampleEvent last from b",
		                        "SampleEvent 2 from b", "SampleEvent 4 from b", "SampleEvent 8 from b",
		                        "SampleEvent only b from b"));
	});
	processes.Run();
}

TEST_F(NetworkTest, ClientOwnedEntitiesAreReplicatedUntilTheClientLeaves)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& board) {
		LocalNetwork::StartServer(board);
		EXPECT_TRUE(RunFramesUntil([] { return SampleNetwork::FindWalker("missile") != nullptr; }, 10.0));
		const NetEntity& missile = SampleNetwork::FindWalker("missile")->Entity();
		EXPECT_FALSE(missile.IsOwner());
		EXPECT_EQ(SampleToken::TextOf(missile.OwningConnection()->ConnectToken()), "thrower");
		EXPECT_TRUE(RunFramesUntil([] { return Network::Entities().empty(); }, 15.0));
		EXPECT_THAT(Listener().Notes, Contains("disconnected cheat: "));
		RunFrames(0.3);
	});
	processes.Add("thrower", [](Board& board) {
		SampleNetwork::Connect(board, "thrower");
		RunFramesUntil(&Network::IsConnected, 10.0);
		const NetEntity& missile =
		    Network::Instantiate(SampleNetwork::MISSILE, std::make_shared<SampleToken>("missile"));
		EXPECT_TRUE(missile.IsOwner());
		RunFramesUntil([&] { return board.Has("seen") && board.Has("cheated"); }, 15.0);
		Network::Shutdown();
		EXPECT_TRUE(Network::IsRunning());
		RunFrames(0.1);
		EXPECT_FALSE(Network::IsRunning());
	});
	processes.Add("watcher", [](Board& board) {
		SampleNetwork::Connect(board, "watcher");
		EXPECT_TRUE(RunFramesUntil([] { return SampleNetwork::FindWalker("missile") != nullptr; }, 10.0));
		RunFrames(0.5);
		EXPECT_NEAR(SampleNetwork::FindWalker("missile")->State()->Vector(SampleState::POSITION).Length(), 5.0f, 0.1f);
		board.Write("seen", "");
		EXPECT_TRUE(RunFramesUntil([] { return Network::Entities().empty(); }, 15.0));
	});
	processes.Add("cheat", [](Board& board) {
		SampleNetwork::Connect(board, "cheat");
		RunFramesUntil(&Network::IsConnected, 10.0);
		Network::Instantiate(SampleNetwork::WALKER, std::make_shared<SampleToken>("forbidden"));
		EXPECT_TRUE(RunFramesUntil([] { return !Network::IsConnected(); }, 10.0));
		board.Write("cheated", "");
	});
	processes.Run();
}

TEST_F(NetworkTest, ClientsThatSpawnInvalidEntitiesAreDisconnected)
{
	struct Case
	{
		const char* Name;
		bool IsSameNumber; // reuses an ID, which other clients would take for a server error
		std::size_t TokenBytes;
		bool MayStay;
	};
	Processes processes(Pace::Lockstep);
	processes.AddHelper("server", [](Board& board) {
		LocalNetwork::StartServer(board);
		RunFrames(60.0);
	});
	for (const Case& given :
	     {Case{"honest", false, 100, true}, {"repeats", true, 100, false}, {"floods", false, 5000, false}})
	{
		processes.Add(given.Name, [given](Board& board) {
			SampleNetwork::Connect(board, given.Name);
			RunFramesUntil(&Network::IsConnected, 10.0);
			NetEntity& missile = Network::Instantiate(SampleNetwork::MISSILE);
			RunFrames(0.3);
			missile.Detach();
			RunFrames(0.3);
			if (given.IsSameNumber)
			{
				// Restarts the client's own IDs; the entities of the others are added again.
				const std::vector<NetEntity*> others = Network::Entities();
				EntityRegistry::Reset();
				std::ranges::for_each(others, [](NetEntity* inOther) { EntityRegistry::Add(*inOther); });
			}
			missile.Attach(std::make_shared<SampleToken>(std::string(given.TokenBytes, 'x')));
			RunFrames(1.0);
			EXPECT_EQ(Network::IsConnected(), given.MayStay);
		});
	}
	processes.Run();
}

TEST_F(NetworkTest, SceneEntityCanBeDetachedAndAttachedInOneFrame)
{
	Processes processes(Pace::Lockstep);
	processes.AddHelper("server", [](Board& board) {
		LocalNetwork::StartServer(board);
		Network::LoadScene("Field");
		RunFramesUntilWritten(board, "seen");
		NetEntity& entity = *Network::Entities().front();
		// The client receives both spawns in one frame.
		for (const char* life : {"short", "again"})
		{
			entity.Detach();
			entity.Attach(std::make_shared<SampleToken>(life));
			RunFrames(1.0 / Network::STEPS_PER_SECOND);
		}
		RunFrames(0.2);
		board.Write("sent", "");
		RunFrames(60.0);
	});
	processes.Add("client", [](Board& board) {
		SampleNetwork::Connect(board, "client");
		EXPECT_TRUE(RunFramesUntil([] { return Network::Entities().size() == 1; }, 10.0));
		board.Write("seen", "");
		board.WaitFor("sent");
		RunFrames(1.0);
		ASSERT_NE(SampleNetwork::FindWalker("again"), nullptr);
		EXPECT_THAT(SampleNetwork::FindWalker("again")->Notes, ElementsAre("attached", "detached", "attached"));
	});
	processes.Run();
}

// A client that renders 60 frames per second also changes properties between two simulation steps.
TEST_F(NetworkTest, ChangesBetweenTwoStepsAreReplicated)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& board) {
		LocalNetwork::StartServer(board);
		const auto isTold = [] {
			const SampleWalker* missile = SampleNetwork::FindWalker("missile");
			return missile != nullptr && missile->State()->Integer(SampleState::HEALTH) == 2 &&
			       missile->State()->Text(SampleState::NAME).Text() == "second";
		};
		EXPECT_TRUE(RunFramesUntil(isTold, 10.0));
		board.Write("done", "");
	});
	processes.Add("client", [](Board& board) {
		SampleNetwork::Connect(board, "client");
		RunFramesUntil(&Network::IsConnected, 10.0);
		SampleState& state = *Network::Instantiate(SampleNetwork::MISSILE, std::make_shared<SampleToken>("missile"))
		                          .State<SampleState>();
		RunFrames(0.5);
		constexpr double HALF_STEP = 0.5 / Network::STEPS_PER_SECOND;
		state.SetInteger(SampleState::HEALTH, 1);
		RunFrames(2.0 * HALF_STEP);
		state.SetInteger(SampleState::HEALTH, 2);
		Frame::Run(HALF_STEP);
		state.SetText(SampleState::NAME, "first");
		Frame::Run(HALF_STEP);
		state.SetText(SampleState::NAME, "second");
		Frame::Run(HALF_STEP);
		Frame::Run(HALF_STEP);
		RunFramesUntil([&] { return board.Has("done"); }, 15.0);
	});
	processes.Run();
}

TEST_F(NetworkTest, ScenesAreLoadedOnAllClientsAndArrivalsAreReported)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& board) {
		LocalNetwork::StartServer(board);
		RunFramesUntil([] { return Network::Clients().size() == 1; }, 10.0);
		EXPECT_THROW(Network::LoadScene("Nowhere"), std::exception);
		Network::LoadScene("Yard");
		EXPECT_TRUE(RunFramesUntil([] { return Listener().Has("there: early"); }, 5.0));
		EXPECT_EQ(Network::Entities().size(), 2u);
		Network::Entities()[1]->State()->SetInteger(SampleState::HEALTH, 9);
		board.Write("late may come", "");
		EXPECT_TRUE(RunFramesUntil([] { return Listener().Has("there: late"); }, 10.0));
		RunFrames(0.5);
		Network::LoadScene("Field");
		EXPECT_TRUE(RunFramesUntil(
		    [] { return Listener().Count("there: early") + Listener().Count("there: late") == 4; }, 10.0));
		RunFrames(0.5);
	});
	for (const std::string name : {"early", "late"})
	{
		processes.Add(name, [name](Board& board) {
			name == "late" ? board.WaitFor("late may come") : std::string();
			SampleNetwork::Connect(board, name);
			const auto hasArrived = [] {
				return Network::Entities().size() == 2 &&
				       Network::Entities()[1]->State()->Integer(SampleState::HEALTH) == 9;
			};
			EXPECT_TRUE(RunFramesUntil(hasArrived, 15.0));
			EXPECT_EQ(Network::Entities()[0]->Holder().Name(), "First");
			EXPECT_EQ(Network::Entities()[1]->Holder().Name(), "Second");
			EXPECT_TRUE(RunFramesUntil(
			    [] { return Network::Entities().size() == 1 && Network::Entities()[0]->Holder().Name() == "Only"; },
			    10.0));
			EXPECT_EQ(Listener().Count("loaded Yard"), 1);
			EXPECT_EQ(Listener().Count("loaded Field"), 1);
		});
	}
	processes.Run();
}

namespace
{

void StartLoadingYard(Board& outBoard)
{
	LocalNetwork::StartServer(outBoard);
	RunFramesUntil([] { return Network::Clients().size() == 1; }, 10.0);
	RunFrames(20.0); // until both ends have measured the round-trip time
	Network::LoadScene("Yard");
	RunFrames(Time::SERVER_FRAME);
	outBoard.Write("Yard is ordered", "");
}

} // namespace

// On a busy machine, loading a map takes long.
TEST_F(NetworkTest, ServerMayBeSilentForLongWhileItLoadsAScene)
{
	constexpr double SECONDS = 25.0;
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& board) {
		StartLoadingYard(board);
		SimulateHang(SECONDS);
		EXPECT_TRUE(RunFramesUntil([] { return Listener().Has("there: player"); }, 40.0));
		RunFrames(1.0);
		board.Write("all are there", "");
		SimulateHang(SECONDS);
		board.Write("done", "");
	});
	processes.Add("client", [](Board& board) {
		SampleNetwork::Connect(board, "player");
		RunFramesUntilWritten(board, "all are there", 80.0);
		EXPECT_TRUE(Network::IsConnected());
		RunFramesUntilWritten(board, "done", 40.0);
		EXPECT_FALSE(Network::IsConnected()) << "after loading, such a silence means a lost connection";
	});
	processes.Run();
}

// The other players wait for this client before their match begins.
TEST_F(NetworkTest, ClientThatHangsWhileLoadingTimesOut)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& board) {
		StartLoadingYard(board);
		EXPECT_TRUE(RunFramesUntil([] { return Network::Clients().empty(); }, 25.0));
	});
	processes.Add("client", [](Board& board) {
		SampleNetwork::Connect(board, "player");
		RunFramesUntilWritten(board, "Yard is ordered", 40.0);
		SimulateHang(40.0);
	});
	processes.Run();
}

TEST_F(NetworkTest, SupersededSceneIsNotBuilt)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& board) {
		LocalNetwork::StartServer(board);
		RunFramesUntil([] { return Network::Clients().size() == 1; }, 10.0);
		board.Write("known", "");
		board.WaitFor("it listens");
		Network::LoadScene("Yard");
		RunFrames(0.2);
		Network::LoadScene("Field");
		RunFrames(0.2);
		board.Write("both are sent", "");
		EXPECT_TRUE(RunFramesUntil([] { return Listener().Has("there: slow"); }, 5.0));
		board.Write("it is there", "");
	});
	processes.Add("client", [](Board& board) {
		SampleNetwork::Connect(board, "slow");
		RunFramesUntilWritten(board, "known");
		board.Write("it listens", "");
		board.WaitFor("both are sent");
		struct
		{
			void HandleBuilt(Scene& inScene) { Names.push_back(inScene.Name()); }
			std::vector<std::string> Names;
		} built;
		Scenes::OnBuilt.Add(&built, &decltype(built)::HandleBuilt);
		EXPECT_TRUE(RunFramesUntil([] { return Listener().Has("loaded Field"); }, 5.0));
		Scenes::OnBuilt.Remove(&built, &decltype(built)::HandleBuilt);
		EXPECT_EQ(built.Names, std::vector<std::string>{"Field"});
		RunFramesUntilWritten(board, "it is there");
	});
	processes.Run();
}

TEST_F(NetworkTest, PooledObjectsGetNewEntitiesAndFrozenOnesAreNotReplicated)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& board) {
		LocalNetwork::StartServer(board);
		RunFramesUntil([] { return Network::Clients().size() == 1; }, 10.0);
		NetEntity& pooled = Network::Instantiate(SampleNetwork::MISSILE, std::make_shared<SampleToken>("first"));
		NetEntity& frozen = Network::Instantiate(SampleNetwork::WALKER, std::make_shared<SampleToken>("frozen"));
		RunFrames(0.3);
		pooled.Detach();
		EXPECT_FALSE(pooled.IsAttached());
		pooled.Attach(std::make_shared<SampleToken>("second"));
		frozen.SetFrozen(true);
		frozen.State()->SetInteger(SampleState::HEALTH, 50);
		RunFrames(0.3);
		board.Write("is frozen", "");
		board.WaitFor("has seen nothing");
		frozen.SetFrozen(false);
		EXPECT_TRUE(RunFramesUntil([&] { return board.Has("done"); }, 10.0));
	});
	processes.Add("client", [](Board& board) {
		SampleNetwork::Connect(board, "client");
		EXPECT_TRUE(RunFramesUntil([] { return SampleNetwork::FindWalker("first") != nullptr; }, 10.0));
		const Ref<SampleWalker> first = SampleNetwork::FindWalker("first");
		EXPECT_TRUE(RunFramesUntil([] { return SampleNetwork::FindWalker("second") != nullptr; }, 10.0));
		EXPECT_FALSE(first);
		RunFramesUntil([&] { return board.Has("is frozen"); }, 10.0);
		const SampleState& frozen = *SampleNetwork::FindWalker("frozen")->State();
		EXPECT_EQ(frozen.Integer(SampleState::HEALTH), 0);
		board.Write("has seen nothing", "");
		EXPECT_TRUE(RunFramesUntil([&] { return frozen.Integer(SampleState::HEALTH) == 50; }, 10.0));
		board.Write("done", "");
	});
	processes.Run();
}

// The commands queue up during the stall, and the late frames run in a burst. The client has played through each of
// them.
TEST_F(NetworkTest, QueuedCommandsAreSpreadOverLateFramesAfterAServerStall)
{
	constexpr int MISSED = 15;
	constexpr int FIRST = 5; // late frames that are checked
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& board) {
		NetEntity& entity = StartServerWithOnePlayer(board);
		const auto* walker = entity.GetComponent<SampleWalker>();
		EXPECT_TRUE(RunFramesUntil([&] { return walker->Executed >= 60; }, 10.0));
		const int delay = Network::ServerFrame() - walker->LastCommandFrame;
		for (int i = 0; i < 3; ++i)
		{
			SimulateHang(MISSED * Time::SERVER_FRAME);
			const int before = walker->Executed;
			for (int frame = 0; frame < MISSED; ++frame)
			{
				Frame::Run(Time::SERVER_FRAME);
				// A packet may arrive in the middle of them.
				EXPECT_TRUE(frame >= FIRST || walker->Executed - before <= frame + 1 + 2) << "late frame " << frame;
			}
			RunFrames(2.0);
			EXPECT_NEAR(Network::ServerFrame() - walker->LastCommandFrame, delay, 4) << "no command stays in the queue";
		}
		board.Write("done", "");
	});
	processes.Add("client", [](Board& board) {
		SampleNetwork::Connect(board, "client");
		EXPECT_TRUE(RunFramesUntil([&] { return board.Has("done"); }, 30.0));
	});
	processes.Run();
}

// Otherwise the server would refuse the players' commands and shots as coming from the future.
TEST_F(NetworkTest, ServerKeepsUpWithItsClientsAfterALongStall)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& board) {
		const auto* walker = StartServerWithOnePlayer(board).GetComponent<SampleWalker>();
		EXPECT_TRUE(RunFramesUntil([&] { return walker->Executed >= 60; }, 10.0));
		const auto age = [&] { return Network::ServerFrame() - walker->LastCommandFrame; };
		const int usual = age();
		SimulateHang(3.0);
		Network::HandleStall(3.0);
		RunFrames(0.5);
		EXPECT_NEAR(age(), usual, 15) << "some commands still wait";
		RunFrames(3.0);
		EXPECT_NEAR(age(), usual, 2) << "no command stays in the queue";
		board.Write("done", "");
	});
	processes.Add("client", [](Board& board) {
		SampleNetwork::Connect(board, "client");
		EXPECT_TRUE(RunFramesUntil([&] { return board.Has("done"); }, 30.0));
	});
	processes.Run();
}

// Otherwise the client's shots would aim for seconds where no player stands any more.
TEST_F(NetworkTest, ClientIsUpToDateRightAfterAStall)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& board) {
		LocalNetwork::StartServer(board);
		const auto tell = [&] {
			board.Write("frame", Network::ServerFrame());
			return board.Has("done");
		};
		EXPECT_TRUE(RunFramesUntil(tell, 30.0));
	});
	processes.Add("client", [](Board& board) {
		SampleNetwork::Connect(board, "client");
		const auto age = [&] { return board.ReadNumber("frame") - Network::ServerFrame(); };
		RunFrames(3.0);
		const double usual = age();
		for (const double seconds : {0.4, 2.0})
		{
			SimulateHang(seconds);
			Network::HandleStall(seconds);
			const int last = Network::ServerFrame();
			RunFrames(0.1);
			EXPECT_NEAR(age(), usual, 4.0);
			EXPECT_GE(Network::ServerFrame(), last);
			RunFrames(2.0);
			EXPECT_NEAR(age(), usual, 4.0);
		}
		board.Write("done", "");
	});
	processes.Run();
}

// Clients display a moment between two server frames. The nearer frame alone is up to 17 cm off here.
TEST_F(NetworkTest, ShotsHitAFastHeadUpToTheEdgeThatTheClientSees)
{
	constexpr float STEP = 10.0f / Network::STEPS_PER_SECOND; // 10 m/s
	constexpr float HALF_HEAD = 0.14f;
	constexpr float TOLERANCE = 0.02f;
	constexpr int SHOTS = 60;
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& board) {
		LocalNetwork::StartServer(board);
		NetEntity& entity = Network::Instantiate(SampleNetwork::WALKER, std::make_shared<SampleToken>("target"));
		entity.GetComponent<SampleWalker>()->IsWalking = false;
		SceneObject& body = entity.Holder();
		Hitbox& head = body.AddComponent<Hitbox>();
		head.Set(Hitbox::BodyPart::Head, {}, {2.0f * HALF_HEAD, 0.3f, 0.3f});
		body.AddComponent<HitboxBody>().SetHitboxes({&head});
		int shots = 0;
		SampleListener::Get().OnEvent = [&](const NetEvent& inEvent) {
			std::istringstream claim(inEvent.Text(SampleEvent::TEXT).Text());
			int frame = 0;
			float x = 0.0f;
			claim >> frame >> x;
			const auto isHit = [&](float inAside) {
				const Vector3 start(x + inAside, 0.0f, -10.0f);
				return !HitboxHistory::CastRay(start, Vector3::Forward(), frame + inEvent.FrameOffset()).empty();
			};
			for (const float side : {-1.0f, 1.0f})
			{
				EXPECT_TRUE(isHit(side * (HALF_HEAD - TOLERANCE)));
				EXPECT_FALSE(isHit(side * (HALF_HEAD + TOLERANCE)));
			}
			++shots;
		};
		const auto isOver = [&] {
			body.SetPosition(body.Position() + Vector3(STEP, 0.0f, 0.0f));
			entity.State<SampleState>()->SetVector(SampleState::POSITION, body.Position());
			return shots == SHOTS;
		};
		EXPECT_TRUE(RunFramesUntil(isOver, 30.0));
		board.Write("done", "");
	});
	processes.Add("client", [](Board& board) {
		SampleNetwork::Connect(board, "client");
		EXPECT_TRUE(RunFramesUntil([] { return SampleNetwork::FindWalker("target") != nullptr; }, 10.0));
		const SampleState& target = *SampleNetwork::FindWalker("target")->State();
		SetFrameRate(50.0); // its pictures and the server's frames drift apart
		RunFrames(1.0);
		for (int i = 0; i < SHOTS; ++i)
		{
			RunFrames(Time::SERVER_FRAME);
			const float x = target.Vector(SampleState::POSITION).X;
			Network::Send(SampleEvent::Create(EventTargets::OnlyServer,
			                                  std::to_string(Network::ServerFrame()) + " " + std::to_string(x)));
		}
		RunFramesUntil([&] { return board.Has("done"); }, 15.0);
	});
	processes.Run();
}

// Speed hack: a client that sends three commands per step would move three times as fast.
TEST_F(NetworkTest, ExtraCommandsDoNotSpeedUpMovement)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& board) {
		NetEntity& entity = StartServerWithOnePlayer(board);
		const int& executed = entity.GetComponent<SampleWalker>()->Executed;
		EXPECT_TRUE(RunFramesUntil([&] { return executed >= 60; }, 10.0));
		const int before = executed;
		RunFrames(10.0);
		EXPECT_GE(executed - before, 300);
		EXPECT_LE(executed - before, 310);
		board.Write("done", "");
	});
	processes.Add("cheat", [](Board& board) {
		SampleNetwork::Connect(board, "cheat");
		EXPECT_TRUE(RunFramesUntil([] { return SampleNetwork::FindWalker("body") != nullptr; }, 10.0));
		SampleWalker& walker = *SampleNetwork::FindWalker("body");
		const auto cheat = [&] {
			walker.SimulateController();
			walker.SimulateController();
			return board.Has("done");
		};
		EXPECT_TRUE(RunFramesUntil(cheat, 20.0));
	});
	processes.Run();
}
