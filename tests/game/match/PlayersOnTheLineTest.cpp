#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/SceneObject.h"
#include "engine/net/Connection.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "game/backend/title/PfGameData.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/match/policies/SpawningPolicy.h"
#include "game/match/scripted/ScriptedClient.h"
#include "game/net/NetworkSetUp.h"
#include "game/net/entities/combat/NetworkingEventSupport.h"
#include "game/net/entities/player/NetPlayerState.h"
#include "game/net/schema/CombatEvents.h"
#include "game/net/schema/ConnectionEvents.h"
#include "game/net/schema/MessageEvents.h"
#include "game/net/schema/NetScenes.h"
#include "game/net/schema/SelectionEvents.h"
#include "game/net/schema/tokens/NetConnectToken.h"
#include "game/net/schema/tokens/NetDisconnectToken.h"
#include "game/net/schema/tokens/PlayerToken.h"
#include "game/player/control/PlayerController.h"
#include "game/server/diagnostics/NetPingEventListener.h"
#include "game/server/diagnostics/NetServerInfoEventListener.h"
#include "game/server/host/NetHashLoader.h"
#include "game/server/roster/ClientManager.h"
#include "tests/support/GameServer.h"
#include "tests/support/LocalNetwork.h"
#include "tests/support/LossyRelay.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

using engine::Network;
using engine::Vector3;

namespace
{

// Beside the bank, where nothing stands in the way.
constexpr Vector3 ALLEY{35.0f, 0.0f, 62.0f};

// A match that goes into its first round as soon as so many players are there.
void RunServer(Board& outBoard, int inPlayerCount)
{
	PfGameData::GameSettings.CharacterSelectionSecs = 1;
	GameServer::Start(outBoard);
	if (!RunFramesUntil([&] { return ClientManager::ClientsCount() == inPlayerCount; }, 20.0))
	{
		return;
	}
	Network::LoadScene(NetScenes::HarborBank);
	const auto isWaiting = [] {
		return GameManager::Instance() != nullptr &&
		       GameManager::Instance()->GameMode()->GameState() == GameModeBase::GameModeState::WaitingForRound;
	};
	ASSERT_TRUE(RunFramesUntil(isWaiting, 20.0));
	GameManager::Instance()->GameMode()->SetSecondsLeft(0);
	RunFrames(1.5);
	// Far from each other, or they would get in each other's way on the street.
	for (const ClientHolder* client : ClientManager::Clients())
	{
		const float side = client->m_PlayerName == "Anna" ? 1.0f : -1.0f;
		auto& player = *client->m_PlayerSceneObject->GetComponent<PlayerController>();
		SpawningPolicy::SetStartingPositionAndRotation(player, 0.0f, ALLEY + Vector3(side, 0.0f, -14.0f));
	}
	RunFrames(100.0);
}

void RunServerForTwo(Board& outBoard)
{
	RunServer(outBoard, 2);
}

ScriptedClient& Join(const Board& inBoard, const std::string& inName, const std::string& inPortKey,
                     const std::string& inHash = NetHashLoader::LoadHashFromResource())
{
	SetUpNetwork();
	const engine::EndPoint server = LocalNetwork::StartClient(inBoard, inPortKey);
	engine::SceneObject& player = engine::SceneObject::Create("Player");
	player.SurviveSceneLoads();
	auto& client = player.AddComponent<ScriptedClient>();
	const auto token = std::make_shared<NetConnectToken>(inName, inName, inHash);
	token->MatchmakingTicket = "A-side";
	client.Join(server, token);
	return client;
}

engine::SceneObject* FindBody(const std::string& inName)
{
	for (const NetPlayerState* player : engine::FindComponents<NetPlayerState>())
	{
		const auto* token = dynamic_cast<const PlayerToken*>(player->Entity().AttachToken().get());
		if (token != nullptr && token->PlayerName == inName)
		{
			return player->PlayerObject();
		}
	}
	return nullptr;
}

// Writes on the board what others do.
class Witness final : public GlobalEventListener
{
public:
	void OnEvent(CreateBulletEvent& inEvent) override { Seen += "shot " + std::to_string(inEvent.Frame()) + " "; }
	void OnEvent(Player_FlashEvent&) override { Seen += "flash "; }
	void OnEvent(NetDisconnectWarningEvent&) override { Seen += "warning "; }
	void OnEvent(CHS_SelectionRequestEvent&) override { Seen += "selection "; }
	void OnEvent(G_TutorialMessageEvent&) override { Seen += "tutorial "; }
	void OnEvent(G_MessageEvent&) override { Seen += "message "; }
	void OnEvent(G_PlayerChatterEvent&) override { Seen += "chatter "; }

	std::string Seen;
};
const engine::Registration<Witness> WITNESS_REGISTRATION("Witness");

void Shoot(engine::NetEntity* inSource, int inFrame)
{
	const auto bullet = CreateBulletEvent::Create(engine::EventTargets::Others);
	bullet->SetSource(inSource);
	bullet->SetFrame(inFrame);
	Network::Send(bullet);
}

// Meets the other one in the middle, sends him past itself, and looks how he moves.
void WalkAndWatch(Board& outBoard, const std::string& inName, const std::string& inOther, float inSide)
{
	ScriptedClient& client = Join(outBoard, inName, "relay");
	ASSERT_TRUE(RunFramesUntil([&] { return client.Body() != nullptr && FindBody(inOther) != nullptr; }, 20.0));
	const auto walkTo = [&](const Vector3& inPoint) {
		const engine::TaskHandle walk = client.StartTask(client.WalkTo(inPoint));
		return RunFramesUntil([&] { return !walk.IsRunning(); }, 15.0);
	};
	EXPECT_TRUE(walkTo(ALLEY + Vector3(inSide, 0.0f, -10.0f)));
	outBoard.Write(inName + " waits", "");
	EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has(inOther + " waits"); }, 20.0));
	RunFrames(0.5);

	const engine::SceneObject& other = *FindBody(inOther);
	const engine::TaskHandle walk = client.StartTask(client.WalkTo(ALLEY + Vector3(inSide, 0.0f, 10.0f)));
	std::vector<float> steps;
	Vector3 last = other.Position();
	const auto look = [&] {
		const Vector3 now = other.Position();
		if (std::abs(now.Z - ALLEY.Z) < 9.0f)
		{
			steps.push_back(engine::Distance(last, now));
		}
		last = now;
		return now.Z >= ALLEY.Z + 9.0f;
	};
	EXPECT_TRUE(RunFramesUntil(look, 15.0));
	// At five metres a second a step is 0.17 metres long. What gets lost on the way may cost an uneven one.
	const auto isEven = [](float inStep) { return inStep > 0.1f && inStep < 0.25f; };
	EXPECT_GT(std::count_if(steps.begin(), steps.end(), isEven), static_cast<std::ptrdiff_t>(steps.size() * 3 / 4));
	EXPECT_LT(*std::max_element(steps.begin(), steps.end()), 0.7f);
	EXPECT_TRUE(RunFramesUntil([&] { return !walk.IsRunning(); }, 10.0));

	// Where the server has him is where he has himself.
	outBoard.Write(inName + " is at", client.Body()->Position().Z);
	RunFrames(1.0);
	EXPECT_NEAR(other.Position().Z, outBoard.ReadNumber(inOther + " is at"), 0.1);
	EXPECT_GT(engine::FindComponent<NetPingEventListener>()->Ping(), 300.0f);
	EXPECT_LT(engine::FindComponent<NetPingEventListener>()->Ping(), 600.0f);
	EXPECT_NE(NetServerInfoEventListener::ServerVersion(), "Unknown");
}

} // namespace

TEST(PlayersOnTheLineTest, PlayersSeeEachOtherWalkSmoothlyOnABadLine)
{
	Processes processes(Pace::SideBySide);
	processes.AddHelper("server", RunServerForTwo);
	processes.AddHelper("relay", [](Board& outBoard) {
		const int port = std::stoi(outBoard.WaitFor("port"));
		LossyRelay{.Delay = 0.15, .Loss = 0.05}.Run(static_cast<std::uint16_t>(port),
		                                            [&](int inPort) { outBoard.Write("relay", inPort); });
	});
	processes.Add("Anna", [](Board& outBoard) { WalkAndWatch(outBoard, "Anna", "Boris", 1.0f); });
	processes.Add("Boris", [](Board& outBoard) { WalkAndWatch(outBoard, "Boris", "Anna", -1.0f); });
	processes.Run();
}

TEST(PlayersOnTheLineTest, AnotherBuildIsTurnedAwayWithTheReason)
{
	Processes processes(Pace::SideBySide);
	processes.AddHelper("server", RunServerForTwo);
	processes.Add("client", [](Board& outBoard) {
		std::string log;
		engine::Log::SetSink([&](engine::LogLevel, std::string_view inText) { log += std::string(inText) + "\n"; });
		Join(outBoard, "Old", "port", "another build");
		EXPECT_TRUE(RunFramesUntil([&] { return log.find("Disconnected") != std::string::npos; }, 10.0));
		EXPECT_NE(log.find("Your game is out of date. Please update it."), std::string::npos) << log;
	});
	processes.Run();
}

TEST(PlayersOnTheLineTest, NobodyActsForOthers)
{
	Processes processes(Pace::SideBySide);
	processes.AddHelper("server", RunServerForTwo);
	processes.Add("honest", [](Board& outBoard) {
		auto& witness = engine::SceneObject::Create("Witness").AddComponent<Witness>();
		witness.Holder().SurviveSceneLoads();
		Join(outBoard, "Honest", "port");
		EXPECT_TRUE(RunFramesUntil([&] { return witness.Seen.find("chatter") != std::string::npos; }, 20.0));
		EXPECT_EQ(witness.Seen, "shot 2 chatter ");
		outBoard.Write("seen", "");
	});
	processes.Add("liar", [](Board& outBoard) {
		ScriptedClient& client = Join(outBoard, "Liar", "port");
		ASSERT_TRUE(RunFramesUntil([&] { return client.Body() != nullptr && FindBody("Honest") != nullptr; }, 20.0));
		Shoot(NetworkingEventSupport::GetNetEntityFromTransform(FindBody("Honest")), 1);
		Shoot(client.Entity(), 2);
		// Anybody may create these, but only the server's count.
		Network::Send(Player_FlashEvent::Create());
		const auto warning = NetDisconnectWarningEvent::Create(engine::EventTargets::Others);
		warning->SetSetActive(true);
		Network::Send(warning);
		// These are for the server, whomever their sender names.
		Network::Send(CHS_SelectionRequestEvent::Create(engine::EventTargets::Others));
		Network::Send(G_TutorialMessageEvent::Create(engine::EventTargets::AllClients));
		Network::Send(G_MessageEvent::Create());
		Network::Send(G_PlayerChatterEvent::Create(engine::EventTargets::Others));
		EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("seen"); }, 20.0));
	});
	processes.Run();
}
