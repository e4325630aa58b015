// Deployed objects of abilities (sentry gun, trip mine, healing gas) on the server.

#include "engine/core/Template.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "engine/physics/Collider.h"
#include "game/abilities/deployables/ProjectileBase.h"
#include "game/abilities/deployables/SentryGunProjectile.h"
#include "game/abilities/deployables/TripMineProjectile.h"
#include "game/abilities/runtime/AbilityBase.h"
#include "game/ai/framework/BaseBrain_Component.h"
#include "game/ai/framework/BrainManager_Component.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/core/scene/Physics.h"
#include "game/net/NetworkSetUp.h"
#include "game/net/entities/player/NetPlayerState.h"
#include "game/net/schema/NetTemplates.h"
#include "game/net/schema/tokens/AbilityToken.h"
#include "game/net/schema/tokens/PlayerToken.h"
#include "game/weapons/thirdperson/QuickShotShooter3PV.h"
#include "tests/support/LocalNetwork.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

#include <utility>

using engine::Vector3;
using MultiplayerDefs::Side;
using MultiplayerDefs::Team;

namespace
{

PlayerStatus& PutPlayer(Team inTeam, const Vector3& inPosition)
{
	const auto token = std::make_shared<PlayerToken>();
	token->PlayerCharacter = PlayerDefs::PlayerCharacter::Marlow;
	token->Armor = ArmorDefs::ArmorID::NoArmour;
	token->Team = inTeam;
	engine::NetEntity& player = engine::Network::Instantiate(NetTemplates::NetPlayerState, token);
	engine::SceneObject& body = *player.GetComponent<NetPlayerState>()->PlayerObject();
	body.SetPosition(inPosition);
	return *body.GetComponent<PlayerStatus>();
}

HumanBrain* MindOf(const PlayerStatus& inPlayer)
{
	return dynamic_cast<HumanBrain*>(inPlayer.GetComponentInChildren<BaseBrain_Component>()->GetBrain());
}

template <class Projectile>
Projectile& Deploy(const char* inTemplate, const Vector3& inPosition, const PlayerStatus& inOwner)
{
	engine::SceneObject& object = AbilityBase::InstantiateWithMultiplayer(engine::Template::Load(inTemplate),
	                                                                      AbilityToken(Team::Team1, Side::SideRed));
	object.SetPosition(inPosition);
	auto& projectile = *object.GetComponent<Projectile>();
	projectile.SetOwner(MindOf(inOwner), Side::SideRed);
	projectile.SetAutoExplodeAfter(60.0f);
	return projectile;
}

void RunDeployables(Board& outBoard)
{
	SetUpNetwork();
	LocalNetwork::StartServer(outBoard);
	engine::SceneObject& ground = engine::SceneObject::Create("Ground");
	ground.SetPosition({0.0f, -0.5f, 0.0f});
	ground.AddComponent<engine::BoxCollider>().SetSize({60.0f, 1.0f, 60.0f});
	engine::SceneObject& wall = engine::SceneObject::Create("Wall");
	wall.SetPosition({0.0f, 1.0f, -20.0f});
	wall.AddComponent<engine::BoxCollider>().SetSize({4.0f, 2.0f, 1.0f});
	for (const char* each : {"Level/Assets", "Server/Minds", "Server/Fighting"})
	{
		engine::Template::Load(each).Instantiate();
	}
	BrainManager_Component::Instance()->StartBrainTicking();
	PlayerStatus& owner = PutPlayer(Team::Team1, {-20.0f, 0.0f, 0.0f});
	PlayerStatus& enemy = PutPlayer(Team::Team2, {0.0f, 0.0f, 8.0f});
	RunFrames(1.0);

	for (const int layer : {Physics::Border, Physics::Shield})
	{
		wall.SetLayer(layer);
		EXPECT_GT(SentryGunProjectile::PlaceAhead({0.0f, 1.0f, -19.0f}, -Vector3::Forward()).Z, -19.5f)
		    << "inside the map's border and in front of glass: " << layer;
	}
	auto& gun = Deploy<SentryGunProjectile>("Entities/SentryGun", {0.0f, 0.1f, 2.0f}, owner);
	gun.SetFeatures(14.0f, 1);
	EXPECT_FALSE(RunFramesUntil([&] { return gun.GetComponent<QuickShotShooter3PV>()->IsFiring(); }, 0.4))
	    << "it unfolds first";
	const float healthy = enemy.ActualHP();
	EXPECT_TRUE(RunFramesUntil([&] { return enemy.ActualHP() < healthy; }, 15.0)) << "the sentry gun hits";
	RunFrames(1.5);
	EXPECT_NEAR(gun.Holder().Position().Y, 0.0f, 0.1f) << "it stands on the ground";
	const engine::Ref<SentryGunProjectile> shot = gun;
	gun.GetComponent<ObjectStatus>()->DoDamage(1000.0f, DestructionDefs::DamageType::Script, nullptr);
	EXPECT_TRUE(RunFramesUntil([&] { return !shot; }, 10.0)) << "it explodes when shot";

	enemy.Restart();
	enemy.m_RemoveHPSPWhenDamaged = false;
	auto& second = Deploy<SentryGunProjectile>("Entities/SentryGun", {0.0f, 0.1f, -2.0f}, owner);
	int hits = 0;
	enemy.OnDamageReceived.Add([&](float, float, float, DestructionDefs::DamageType, const HitInfo*, bool) { ++hits; });
	second.SetFeatures(14.0f, 1);
	const engine::Ref<SentryGunProjectile> emptied = second;
	EXPECT_TRUE(RunFramesUntil([&] { return !emptied; }, 45.0)) << "it disappears early without ammunition";
	EXPECT_GT(hits, 75) << "of 90 rounds, at a target standing ten metres away";

	constexpr float ON_GALLERY = 5.4f; // height of the hand that places it
	auto& third = Deploy<SentryGunProjectile>("Entities/SentryGun", {0.0f, ON_GALLERY, 5.0f}, owner);
	third.SetFeatures(14.0f, 1);
	third.SetAutoExplodeAfter(5.0f);
	int hitsBefore = 0;
	int explosions = 0;
	third.OnExplosion.Add([&] {
		++explosions;
		hitsBefore = std::exchange(hits, 0);
	});
	hits = 0;
	const engine::Ref<SentryGunProjectile> expired = third;
	EXPECT_TRUE(RunFramesUntil([&] { return explosions > 0; }, 15.0));
	RunFrames(0.5);
	EXPECT_NEAR(third.Holder().Position().Y, 0.0f, 0.1f) << "it has fallen to the ground";
	EXPECT_GT(hitsBefore, 5);
	EXPECT_LE(hits, 1) << "it doesn't fire on after its explosion";
	third.GetComponent<ObjectStatus>()->DoDamage(1000.0f, DestructionDefs::DamageType::Script, nullptr);
	EXPECT_TRUE(RunFramesUntil([&] { return !expired; }, 5.0));
	EXPECT_EQ(explosions, 1) << "shots at its remains don't blow it up again";
	enemy.m_RemoveHPSPWhenDamaged = true;

	auto& mine = Deploy<TripMineProjectile>("Entities/Tripmine", {10.0f, 0.0f, 0.0f}, owner);
	mine.SetFeatures(60.0f, 3.0f, 10.0f);
	RunFrames(4.0);
	EXPECT_EQ(enemy.ActualHP(), enemy.MaximumHP());
	enemy.Holder().SetPosition({11.0f, 0.0f, 0.0f});
	EXPECT_TRUE(RunFramesUntil([&] { return enemy.ActualHP() < enemy.MaximumHP(); }, 5.0)) << "the mine explodes";

	const engine::Ref<HealSticky> gas = Deploy<HealSticky>("Entities/HealSticky", {}, owner);
	owner.DoDamage(1000.0f, DestructionDefs::DamageType::Script, nullptr);
	EXPECT_TRUE(gas);
	EXPECT_TRUE(RunFramesUntil([&] { return !gas; }, 10.0)) << "disappears with its owner";
}

} // namespace

TEST(Deployables, SentryGunsFireAndMinesExplode)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", RunDeployables);
	processes.Run();
}
