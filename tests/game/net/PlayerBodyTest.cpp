#include "apps/scripted/ScriptedClient.h"
#include "engine/core/ComponentType.h"
#include "engine/core/Scene.h"
#include "engine/core/Template.h"
#include "engine/net/Network.h"
#include "engine/physics/Collider.h"
#include "engine/render/Material.h"
#include "engine/render/ParticleSystem.h"
#include "game/ai/framework/BaseBrain_Component.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/NetworkingEventSupport.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/net/NetworkSetUp.h"
#include "game/net/entities/player/NetPlayerState.h"
#include "game/net/schema/tokens/NetConnectToken.h"
#include "game/presentation/cameras/CameraProfileManager.h"
#include "game/server/lobby/NetClientOperations.h"
#include "game/server/roster/ClientInfo.h"
#include "game/settings/options/SettingsManager.h"
#include "tests/support/LocalNetwork.h"
#include "tests/support/OpenHost.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

#include <algorithm>

using engine::Network;
using engine::Vector3;

namespace
{

constexpr Vector3 RESPAWN_POSITION{6.0f, 0.1f, -9.0f};

HumanStatus* FindPlayer(const std::string& inName)
{
	const PlayerGameData* const player = FindPlayerNamed(inName);
	return player != nullptr ? player->GetComponent<HumanStatus>() : nullptr;
}

class Host final : public AcceptAllHost
{
	Vector3 PlaceOf(const std::string&) const override { return {3.0f, 0.0f, 3.0f}; }
};
const engine::Registration<Host> HOST_REGISTRATION("Host");

void MakeGround()
{
	engine::SceneObject::Create("Cameras").AddComponent<CameraProfileManager>();
	for (const char* managers : {"Level/Assets", "Server/Fighting"})
	{
		engine::Template::Load(managers).Instantiate();
	}
	engine::SceneObject& ground = engine::SceneObject::Create("Ground");
	ground.SetPosition({0.0f, -0.5f, 0.0f});
	ground.AddComponent<engine::BoxCollider>().SetSize({60.0f, 1.0f, 60.0f});
}

// Damages Anna, kills her and respawns her somewhere else.
void RunServer(Board& outBoard)
{
	SetUpNetwork();
	LocalNetwork::StartServer(outBoard);
	MakeGround();
	engine::SceneObject::Create("Host").AddComponent<Host>();
	RunFramesUntilWritten(outBoard, "Anna sees");
	RunFramesUntilWritten(outBoard, "Boris sees");

	HumanStatus& anna = *FindPlayer("Anna");
	auto& entity = *NetworkingEventSupport::GetNetEntityFromTransform(&anna.Holder())->GetComponent<NetPlayerState>();
	EXPECT_EQ(NetSessionExtension::ClientConnectionCount(), 2);
	EXPECT_EQ(NetSessionExtension::ClientConnectionCount(entity.Entity().Controller()), 1);
	BasicBrain* boris = FindPlayer("Boris")->GetComponentInChildren<BaseBrain_Component>()->GetBrain();
	const HitInfo hit(boris, boris->Memory().RootTransform.Get(), anna.Holder().Position() + Vector3::Up(),
	                  Vector3::Forward(), Vector3::Up(), WeaponDefs::WeaponID::M16);
	anna.GetChildBodyBone(engine::BodyBone::Chest)->DoDamage(100.0f, DestructionDefs::DamageType::ShotBig, &hit);
	EXPECT_EQ(anna.ActualHP(), 150.0f); // the armour absorbed 50
	EXPECT_TRUE(RunFramesUntil([&] { return entity.IsPlayerLoaded(); }, 10.0));
	// Lag compensation: her shots are tested against the frame that she sees, slightly in the past.
	EXPECT_NEAR(anna.GetComponent<PlayerGameData>()->ClientInfo()->m_ServerFrame, Network::ServerFrame() - 7, 5);
	RunFramesUntilWritten(outBoard, "Anna is hurt");
	anna.DoDamage(500.0f, DestructionDefs::DamageType::ShotBig, &hit);
	RunFramesUntilWritten(outBoard, "Anna is dead");
	RunFramesUntilWritten(outBoard, "Boris is dead");
	Host::Place(entity, RESPAWN_POSITION, 90.0f);
	anna.Restart();
	RunFramesUntilWritten(outBoard, "Anna is back");
	RunFramesUntilWritten(outBoard, "Boris is back");
}

// Counts the visible renderers that aren't dissolving.
int CountShown(const engine::SceneObject& inBody)
{
	const std::vector<engine::Renderer*> all = inBody.GetComponentsInChildren<engine::Renderer>();
	return static_cast<int>(std::count_if(all.begin(), all.end(), [](const engine::Renderer* inEach) {
		const std::shared_ptr<engine::Material> material = inEach->SharedMaterial();
		return inEach->IsEnabled() && material != nullptr && !material->IsKeywordEnabled("_ALPHATEST_ON") &&
		       inEach->GetComponent<engine::ParticleSystem>() == nullptr;
	}));
}

// Checks what a client sees of Anna, be it her own client or another one.
void WatchAnna(Board& outBoard, const std::string& inName)
{
	Settings::SettingsManager::Init();
	SetUpNetwork();
	const engine::EndPoint server = LocalNetwork::StartClient(outBoard);
	MakeGround();
	auto& client = engine::SceneObject::Create("Player").AddComponent<ScriptedClient>();
	client.TakeControls();
	client.Join(server, std::make_shared<NetConnectToken>(inName, inName, "any"));
	ASSERT_TRUE(RunFramesUntil([] { return FindPlayer("Anna") != nullptr && FindPlayer("Boris") != nullptr; }, 20.0));

	HumanStatus& anna = *FindPlayer("Anna");
	// New characters are out of sight until they are placed.
	ASSERT_TRUE(RunFramesUntil([&] { return anna.Holder().Position().Y < 100.0f; }, 10.0));
	int deaths = 0;
	int hits = 0;
	anna.OnDestruction.Add([&](float, DestructionDefs::DamageType, const HitInfo*) { ++deaths; });
	anna.OnDamageReceived.Add([&](float, float, float, DestructionDefs::DamageType, const HitInfo* inHit, bool) {
		hits += inHit != nullptr && inHit->m_SourceBrain ? 1 : 0;
	});
	anna.DoDamage(1000.0f, DestructionDefs::DamageType::Script, nullptr);
	EXPECT_FALSE(anna.IsDeath()) << "only the server kills";
	outBoard.Write(inName + " sees", "");
	EXPECT_TRUE(RunFramesUntil([&] { return anna.ActualHP() < 160.0f && anna.ActualSP() == 0.0f; }, 20.0));
	EXPECT_NEAR(anna.ActualHP(), 150.0f, 1.0f);
	RunFrames(0.3);
	// Only Anna's own client needs to know where the damage came from.
	EXPECT_EQ(hits, inName == "Anna" ? 1 : 0);
	outBoard.Write(inName + " is hurt", "");

	const int shown = CountShown(anna.Holder());
	EXPECT_GT(shown, 0);
	EXPECT_TRUE(RunFramesUntil([&] { return anna.IsDeath(); }, 20.0));
	const Vector3 place = anna.Holder().Position();
	client.StartTask(client.WalkTo({-20.0f, 0.0f, 20.0f}));
	RunFrames(0.5);
	EXPECT_NEAR(engine::Distance(place, anna.Holder().Position()), 0.0f, 0.1f);
	EXPECT_EQ(deaths, 1);
	client.Stop();
	RunFrames(3.0); // until the body has dissolved
	outBoard.Write(inName + " is dead", "");

	EXPECT_TRUE(RunFramesUntil([&] { return !anna.IsDeath(); }, 20.0));
	if (inName != "Anna")
	{
		const auto isSeenThere = [&] { return engine::Distance(place, anna.Holder().Position()) < 1.0f; };
		EXPECT_FALSE(RunFramesUntil(isSeenThere, 0.2)) << "back to life where she died";
	}
	RunFrames(0.5);
	EXPECT_NEAR(engine::Distance(RESPAWN_POSITION, anna.Holder().Position()), 0.0f, 0.2f);
	EXPECT_NEAR(anna.Holder().Euler().Y, 90.0f, 1.0f);
	EXPECT_NEAR(anna.ActualHP(), 200.0f, 1.0f);
	EXPECT_EQ(anna.ActualSP(), 50.0f);
	if (inName != "Anna") // her own blob shadow depends on her view
	{
		EXPECT_EQ(CountShown(anna.Holder()), shown);
	}
	outBoard.Write(inName + " is back", "");
	RunFrames(0.5);
}

} // namespace

TEST(PlayerBody, DamageDeathAndRespawnReachAllClients)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", RunServer);
	processes.Add("Anna", [](Board& outBoard) { WatchAnna(outBoard, "Anna"); });
	processes.Add("Boris", [](Board& outBoard) { WatchAnna(outBoard, "Boris"); });
	processes.Run();
}
