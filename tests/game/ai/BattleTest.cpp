#include "engine/core/ComponentType.h"
#include "engine/core/Template.h"
#include "engine/net/Network.h"
#include "engine/physics/Collider.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/match/modes/BattleManager.h"
#include "game/net/NetworkSetUp.h"
#include "game/net/schema/EventListeners.h"

#include "tests/support/LocalNetwork.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

using engine::Network;

namespace
{

class AcceptAllListener final : public GlobalEventListener
{
public:
	void ConnectRequest(const engine::EndPoint& inEndPoint, const engine::TokenHandle&) override
	{
		Network::Accept(inEndPoint);
	}
};
const engine::Registration<AcceptAllListener> ACCEPT_ALL_REGISTRATION("AcceptAllListener");

BattleManager& MakeMinds()
{
	engine::SceneObject::Create("Yard").AddComponent<engine::BoxCollider>().SetSize({20.0f, 1.0f, 20.0f});
	engine::Template::Load("Server/Minds").Instantiate();
	return *BattleManager::Instance();
}

void RunBattleServer(Board& outBoard)
{
	SetUpNetwork();
	LocalNetwork::StartServer(outBoard);
	engine::SceneObject::Create("House").AddComponent<AcceptAllListener>();
	BattleManager& battle = MakeMinds();
	const auto fighter = std::make_shared<HumanBrain>(GameDefs::EnemyType::Empty, TeamAIDefs::Side::Team2AI);
	const auto guard = std::make_shared<HumanBrain>(GameDefs::EnemyType::Empty, TeamAIDefs::Side::Team2AI);
	const auto friendly = std::make_shared<HumanBrain>(GameDefs::EnemyType::Empty, TeamAIDefs::Side::Team1AI);
	EXPECT_FALSE(battle.RegisterToBattle(*friendly));
	EXPECT_TRUE(battle.RegisterReady(*guard));
	EXPECT_TRUE(battle.RegisterToBattle(*fighter));

	RunFramesUntilWritten(outBoard, "fight");
	battle.Unregister(*fighter);
	RunFramesUntilWritten(outBoard, "pause");
	battle.Unregister(*guard);
	RunFramesUntilWritten(outBoard, "end");
}

void RunBattleClient(Board& outBoard)
{
	SetUpNetwork();
	BattleManager& battle = MakeMinds();
	int ends = 0;
	battle.OnBattleEnd.Add([&] { ++ends; });
	Network::Connect(LocalNetwork::StartClient(outBoard));
	EXPECT_TRUE(RunFramesUntil([&] { return battle.IsBattleRunning(); }, 10.0));
	EXPECT_EQ(battle.GetCombatantsCount(), 1);
	outBoard.Write("fight", "");

	EXPECT_TRUE(RunFramesUntil([&] { return battle.GetCombatantsCount() == 0; }, 10.0));
	RunFrames(2.0);
	EXPECT_EQ(ends, 0) << "a player is left, so the fight may restart";
	outBoard.Write("pause", "");
	EXPECT_TRUE(RunFramesUntil([&] { return ends == 1; }, 10.0));
	EXPECT_FALSE(battle.IsBattleRunning());
	outBoard.Write("end", "");
}

} // namespace

TEST(BattleTest, ClientsAreNotifiedWhenAFightBeginsAndEnds)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", RunBattleServer);
	processes.Add("client", RunBattleClient);
	processes.Run();
}
