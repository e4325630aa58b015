// Thrown weapons are replicated to all peers. Grenades are owned by the server, knives by the client that threw them.

#include "engine/core/ComponentType.h"
#include "engine/core/Scene.h"
#include "engine/core/Template.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Renderer.h"
#include "game/ai/framework/BaseBrain_Component.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/NetworkingEventSupport.h"
#include "game/characters/records/PlayerData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/items/ItemFactory.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/net/NetworkSetUp.h"
#include "game/net/schema/CombatEvents.h"
#include "game/net/schema/tokens/NetConnectToken.h"
#include "game/weapons/bullets/ThrowingKnifeBullet.h"
#include "game/weapons/explosives/GrenadeBullet.h"
#include "tests/support/LocalNetwork.h"
#include "tests/support/OpenHost.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

#include <algorithm>

using engine::Network;
using engine::Vector3;

namespace
{

constexpr float HEALTH = 200.0f;

BasicBrain* BrainOf(const PlayerGameData& inPlayer)
{
	return inPlayer.GetComponentInChildren<BaseBrain_Component>()->GetBrain();
}

// Anna is at the origin, Boris six metres in front of her.
class ThrowHost final : public AcceptAllHost
{
	Vector3 PlaceOf(const std::string& inName) const override { return {0.0f, 0.0f, inName == "Anna" ? 0.0f : 6.0f}; }
};
const engine::Registration<ThrowHost> THROW_HOST_REGISTRATION("ThrowHost");

void MakeThrowingGround()
{
	engine::SceneObject& ground = engine::SceneObject::Create("Ground");
	ground.SetPosition({0.0f, -0.5f, 0.0f});
	ground.AddComponent<engine::BoxCollider>().SetSize({60.0f, 1.0f, 60.0f});
	engine::Template::Load("Level/Assets").Instantiate();
	engine::Template::Load("Server/Minds").Instantiate();
	engine::Template::Load("Server/Fighting").Instantiate();
}

void ThrowGrenade(const PlayerGameData& inThrower, const Vector3& inTarget)
{
	auto& grenade = *Network::Instantiate(engine::Template::Load("Entities/FragGrenade")).GetComponent<GrenadeBullet>();
	grenade.Holder().SetPosition(inThrower.Holder().Position() + Vector3{0.0f, 1.5f, 0.8f});
	grenade.SetProperties(0.0f, 0.0f, 0.0f, 3.0f, 6.0f, 0.0f, 80.0f, 0.0f);
	grenade.SetOwnerBrain(BrainOf(inThrower));
	grenade.SetWeaponID(WeaponDefs::WeaponID::FragGrenade);
	grenade.SetAutoExplode(1.5f);
	grenade.ApplyImpulse(inTarget, 6.0f, true);
	grenade.Activate();
	grenade.DeactivateSafetyLock();
}

// Throws a knife on the thrower's client, straight ahead by default.
ThrowingKnifeBullet& ThrowKnife(const PlayerGameData& inThrower, const Vector3& inFrom,
                                const Vector3& inVelocity = {0.0f, 0.5f, 25.0f})
{
	auto& knife =
	    *Network::Instantiate(engine::Template::Load("Entities/ThrowingKnife")).GetComponent<ThrowingKnifeBullet>();
	knife.Holder().SetPosition(inFrom);
	knife.SetProperties(25.0f, 500.0f, 50.0f, 20.0f, 40.0f, 0.0f, 0.0f, 0.0f, 1.0f);
	knife.SetOwnerBrain(BrainOf(inThrower));
	knife.SetWeaponID(WeaponDefs::WeaponID::ThrowingKnife);
	knife.SetVelocity(inVelocity);
	knife.Activate();
	knife.Rigidbody()->AddForce(inVelocity, engine::ForceMode::VelocityChange);
	return knife;
}

// Sends the hit event of a modified client: the knife is inBefore metres in front of Boris, at inHeight, and
// claims to have hit that bone.
void ClaimHit(const ThrowingKnifeBullet& inKnife, float inBefore, float inHeight = 1.65f,
              engine::BodyBone inBone = engine::BodyBone::Head)
{
	const engine::SceneObject& boris = FindPlayerNamed("Boris")->Holder();
	const auto hit = Player_ThrowingKnifeDynamicHitEvent::Create(engine::EventTargets::Everyone);
	hit->SetKnife(inKnife.GetComponent<engine::NetEntity>());
	hit->SetPosition(boris.Position() + Vector3{0.0f, inHeight, -inBefore});
	hit->SetTarget(NetworkingEventSupport::GetNetEntityFromTransform(&boris));
	hit->SetBoneType(static_cast<int>(inBone));
	Network::Send(hit);
	RunFrames(0.7);
}

constexpr Vector3 FOOT{0.0f, 0.1f, -0.15f}; // relative to Boris

// Exactly representable as a float.
constexpr float FACE_OF_SLAB = 0.875f;
// Distances in metres from Boris to the wall in front.
constexpr float WALLS[] = {0.4f, 0.7f, 1.5f, 2.2f};

std::string NameOfWall(float inDistance)
{
	return "wall " + std::to_string(inDistance) + " m before Boris";
}

void RunThrowServer(Board& outBoard)
{
	SetUpNetwork();
	LocalNetwork::StartServer(outBoard);
	MakeThrowingGround();
	engine::SceneObject::Create("Host").AddComponent<ThrowHost>();
	RunFramesUntilWritten(outBoard, "Anna sees");
	RunFramesUntilWritten(outBoard, "Boris sees");
	const PlayerGameData& anna = *FindPlayerNamed("Anna");
	PlayerStatus& boris = *FindPlayerNamed("Boris")->PlayerState();
	TeamAIManager& sides = *TeamAIManager_Component::Instance();
	sides.ChangeBrainSide(*BrainOf(anna), TeamAIDefs::Side::Team1);
	sides.ChangeBrainSide(*BrainOf(*FindPlayerNamed("Boris")), TeamAIDefs::Side::Team2);
	boris.ResetHP(HEALTH);
	boris.ResetSP(0.0f);

	ThrowGrenade(anna, boris.Holder().Position());
	EXPECT_TRUE(RunFramesUntil([&] { return boris.ActualHP() < HEALTH; }, 4.0));
	EXPECT_GE(boris.ActualHP(), HEALTH - 81.0f);
	RunFramesUntilWritten(outBoard, "Anna heard");
	RunFramesUntilWritten(outBoard, "Boris heard");

	boris.ResetHP(HEALTH);
	const auto knives = ItemFactory::Weapons::CreateWeapon(WeaponDefs::WeaponID::ThrowingKnife, 1, "", 0);
	knives->SetTotalAmmoCount(1);
	anna.GetComponent<PlayerData>()->CharacterInventory()->AddWeapon(knives, true);
	outBoard.Write("knives", "");
	EXPECT_TRUE(RunFramesUntil([&] { return boris.ActualHP() < HEALTH; }, 5.0)) << "the knife hits";
	const float left = boris.ActualHP();
	RunFramesUntilWritten(outBoard, "Anna has cheated");
	RunFrames(1.0);
	EXPECT_EQ(boris.ActualHP(), left) << "thrown from a wrong position";
	EXPECT_EQ(knives->AmmoCount() + knives->TotalAmmoCount(), 1) << "the server counts the ammunition";
	engine::SceneObject& wall = engine::SceneObject::Create("Wall");
	wall.SetPosition({0.0f, 2.0f, 3.0f});
	wall.AddComponent<engine::BoxCollider>().SetSize({6.0f, 4.0f, 0.2f});
	outBoard.Write("wall", "");
	RunFramesUntilWritten(outBoard, "Anna has thrown through it");
	RunFrames(1.0);
	EXPECT_EQ(boris.ActualHP(), left) << "thrown through a wall by a modified client";
	EXPECT_EQ(knives->AmmoCount() + knives->TotalAmmoCount(), 0);
	knives->SetTotalAmmoCount(1);
	knives->SetAmmoCount(1);
	wall.SetPosition({0.0f, 2.0f, 1.0f});
	outBoard.Write("near wall", "");
	RunFramesUntilWritten(outBoard, "Anna has thrown from beyond it");
	RunFrames(1.0);
	EXPECT_EQ(boris.ActualHP(), left) << "thrown from the other side of a wall";
	knives->SetAmmoCount(1);
	wall.SetPosition({0.0f, 2.0f, -20.0f});
	engine::SceneObject& slab = engine::SceneObject::Create("Slab");
	slab.SetPosition({0.0f, 2.0f, FACE_OF_SLAB + 0.125f});
	slab.AddComponent<engine::BoxCollider>().SetSize({6.0f, 4.0f, 0.25f});
	outBoard.Write("slab", "");
	RunFramesUntilWritten(outBoard, "Anna has thrown from its face");
	RunFrames(1.0);
	EXPECT_EQ(boris.ActualHP(), left) << "thrown from the surface of a wall";
	slab.Destroy();
	for (const float distance : WALLS)
	{
		knives->SetAmmoCount(1);
		wall.SetPosition({0.0f, 2.0f, 6.0f - distance});
		outBoard.Write(NameOfWall(distance), "");
		RunFramesUntilWritten(outBoard, "thrown at the " + NameOfWall(distance));
		RunFrames(1.0);
		EXPECT_EQ(boris.ActualHP(), left) << "the knife sticks in the " << NameOfWall(distance);
		EXPECT_EQ(knives->AmmoCount(), 0) << "the knife was thrown";
	}
	knives->SetAmmoCount(1);
	wall.Destroy();
	outBoard.Write("no wall", "");
	RunFramesUntilWritten(outBoard, "Anna has thrown backwards");
	RunFrames(1.0);
	EXPECT_EQ(boris.ActualHP(), left) << "thrown in the other direction";
	EXPECT_EQ(knives->AmmoCount() + knives->TotalAmmoCount(), 0);
	knives->SetAmmoCount(1);
	outBoard.Write("late", "");
	RunFramesUntilWritten(outBoard, "Anna has kept one in the air");
	RunFrames(1.0);
	EXPECT_EQ(boris.ActualHP(), left) << "knives can't wait in the air";
	EXPECT_EQ(knives->AmmoCount(), 0) << "the knife was thrown";
	knives->SetAmmoCount(1);
	outBoard.Write("fast", "");
	RunFramesUntilWritten(outBoard, "Anna has thrown too fast");
	EXPECT_EQ(boris.ActualHP(), left) << "thrown as fast as a bullet";
	knives->SetAmmoCount(1);
	boris.ResetHP(HEALTH);
	outBoard.Write("belly", "");
	RunFramesUntilWritten(outBoard, "Anna has claimed a headshot");
	EXPECT_EQ(boris.ActualHP(), left) << "a hit on the body is no headshot";
	knives->SetTotalAmmoCount(0);
	knives->SetAmmoCount(0);
	outBoard.Write("no knives", "");
	RunFramesUntilWritten(outBoard, "Anna has thrown air");
	const auto thrown = engine::FindComponents<ThrowingKnifeBullet>();
	EXPECT_TRUE(std::any_of(thrown.begin(), thrown.end(), [&](const ThrowingKnifeBullet* inKnife) {
		return engine::Distance(inKnife->Holder().Position(), boris.Holder().Position() + FOOT) < 0.05f;
	})) << "a knife sticks where it has hit somebody who stands still";
	RunFrames(1.0);
	EXPECT_EQ(boris.ActualHP(), left) << "thrown without having one";
	outBoard.Write("over", "");
}

void WatchThrows(Board& outBoard, const std::string& inName)
{
	SetUpNetwork();
	const engine::EndPoint server = LocalNetwork::StartClient(outBoard);
	MakeThrowingGround();
	Network::Connect(server, std::make_shared<NetConnectToken>(inName, inName, "any"));
	ASSERT_TRUE(
	    RunFramesUntil([] { return FindPlayerNamed("Anna") != nullptr && FindPlayerNamed("Boris") != nullptr; }, 20.0));
	RunFrames(0.5);
	outBoard.Write(inName + " sees", "");

	// Every client sees the grenade fly and explode, once.
	const auto grenade = [] {
		const auto all = engine::FindComponents<GrenadeBullet>();
		return all.empty() ? nullptr : all.front();
	};
	ASSERT_TRUE(RunFramesUntil([&] { return grenade() != nullptr; }, 20.0));
	const float start = grenade()->Holder().Position().Z;
	int explosions = 0;
	grenade()->OnExplosion.Add([&] { ++explosions; });
	float farthest = start;
	RunFramesUntil(
	    [&] {
		    farthest = grenade() != nullptr ? std::max(farthest, grenade()->Holder().Position().Z) : farthest;
		    return explosions > 0;
	    },
	    5.0);
	RunFrames(0.5);
	EXPECT_EQ(explosions, 1);
	EXPECT_GT(farthest, start + 2.0f);
	outBoard.Write(inName + " heard", "");

	RunFramesUntilWritten(outBoard, "knives");
	if (inName == "Anna")
	{
		const PlayerGameData& anna = *FindPlayerNamed("Anna");
		ThrowKnife(anna, anna.Holder().Position() + Vector3{0.0f, 1.4f, 0.6f});
		RunFrames(1.5);
		ThrowKnife(anna, anna.Holder().Position() + Vector3{0.0f, 1.4f, 4.0f});
		RunFrames(1.0);
		outBoard.Write("Anna has cheated", "");
		RunFramesUntilWritten(outBoard, "wall");
		ThrowKnife(anna, anna.Holder().Position() + Vector3{0.0f, 1.4f, 0.6f});
		RunFrames(1.0);
		outBoard.Write("Anna has thrown through it", "");
		RunFramesUntilWritten(outBoard, "near wall");
		ThrowKnife(anna, anna.Holder().Position() + Vector3{0.0f, 1.4f, 2.5f});
		RunFrames(1.0);
		outBoard.Write("Anna has thrown from beyond it", "");
		const Vector3 hand = anna.Holder().Position() + Vector3{0.0f, 1.4f, 0.6f};
		RunFramesUntilWritten(outBoard, "slab");
		ThrowKnife(anna, {0.0f, 1.4f, FACE_OF_SLAB});
		RunFrames(1.0);
		outBoard.Write("Anna has thrown from its face", "");
		for (const float distance : WALLS)
		{
			RunFramesUntilWritten(outBoard, NameOfWall(distance));
			const ThrowingKnifeBullet& knife = ThrowKnife(anna, hand);
			RunFrames(0.1); // before the knife reports its own hit
			ClaimHit(knife, distance + 0.2f);
			outBoard.Write("thrown at the " + NameOfWall(distance), "");
		}
		RunFramesUntilWritten(outBoard, "no wall");
		const ThrowingKnifeBullet& backwards = ThrowKnife(anna, hand, {0.0f, 0.5f, -25.0f});
		RunFrames(0.3);
		ClaimHit(backwards, 0.0f);
		outBoard.Write("Anna has thrown backwards", "");
		RunFramesUntilWritten(outBoard, "late");
		ThrowingKnifeBullet& kept = ThrowKnife(anna, hand);
		kept.EnablePhysics(false);
		RunFrames(4.0);
		ClaimHit(kept, 0.0f);
		outBoard.Write("Anna has kept one in the air", "");
		RunFramesUntilWritten(outBoard, "fast");
		ClaimHit(ThrowKnife(anna, hand, {0.0f, 0.0f, 900.0f}), 0.0f);
		outBoard.Write("Anna has thrown too fast", "");
		RunFramesUntilWritten(outBoard, "belly");
		const ThrowingKnifeBullet& low = ThrowKnife(anna, hand);
		RunFrames(0.1); // before the knife reports its own hit
		ClaimHit(low, 0.1f, 1.1f);
		outBoard.Write("Anna has claimed a headshot", "");
		RunFramesUntilWritten(outBoard, "no knives");
		const ThrowingKnifeBullet& none = ThrowKnife(anna, hand);
		RunFrames(0.1); // before the knife reports its own hit
		ClaimHit(none, -FOOT.Z, FOOT.Y, engine::BodyBone::LeftUpperLeg);
		outBoard.Write("Anna has thrown air", "");
	}
	else
	{
		const auto knives = [] { return engine::FindComponents<ThrowingKnifeBullet>(); };
		ASSERT_TRUE(RunFramesUntil([&] { return !knives().empty(); }, 5.0));
		const engine::Ref<engine::MeshRenderer> knife =
		    knives().front()->GetComponentInChildren<engine::MeshRenderer>();
		EXPECT_TRUE(knife->IsEnabled());
		RunFrames(1.0);
		EXPECT_FALSE(knife && knife->IsEnabled()) << "it would block the player's view";
	}
	RunFramesUntilWritten(outBoard, "over", 60.0);
}

} // namespace

TEST(ThrownThings, AreVisibleToAllAndOnlyDamageWhenTheServerAgrees)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", RunThrowServer);
	processes.Add("Anna", [](Board& outBoard) { WatchThrows(outBoard, "Anna"); });
	processes.Add("Boris", [](Board& outBoard) { WatchThrows(outBoard, "Boris"); });
	processes.Run();
}
