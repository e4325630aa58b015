// Legitimate knife throws over a bad connection: a hit that the thrower sees must cause damage.

#include "apps/scripted/ScriptedClient.h"
#include "engine/core/ComponentType.h"
#include "engine/core/Scene.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Template.h"
#include "engine/core/Time.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/RigidBody.h"
#include "game/ai/framework/BaseBrain_Component.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/NetworkingEventSupport.h"
#include "game/characters/records/PlayerData.h"
#include "game/core/scene/Physics.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/defs/items/CharacterInventory.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/net/entities/combat/NetHumanState.h"
#include "game/net/schema/CombatEvents.h"
#include "game/weapons/bullets/ThrowingKnifeBullet.h"
#include "tests/support/LossyRelay.h"
#include "tests/support/PlacedMatch.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstdio>

using engine::SceneObject;
using engine::Vector3;

namespace
{

// Reported hits after which a case ends. Misses don't count, so a case may take more throws.
constexpr int HITS_A_ROW = 10;
// Used both for the launch and for aiming ahead of a runner; the two must agree.
constexpr float THROWN_SPEED = 25.0f;
constexpr Vector3 THROWING_PLACE = PlacedMatch::ALLEY + Vector3(1.0f, 0.0f, -14.0f);

// A target that Anna throws at, and a wall. Positions are relative to hers.
struct ThrowCase
{
	// Also the message that starts the case on the client and, with " is over" added, ends it. So
	// the names must differ.
	const char* Name;
	Vector3 Place;
	float Speed = 0.0f; // metres per second, sideways across her view
	// The right end of a wall to her left.
	Vector3 EdgeOfWall{-10.0f, 0.0f, 0.0f};
	bool IsBehindIt = false; // she must run around the wall's end
};
// The first two test aiming ahead of a moving target, the last two a wall that hides part of the
// target or all of it.
const ThrowCase THROW_CASES[] = {
    {"a runner", {0.0f, 0.0f, 6.0f}, 5.0f},
    {"a runner near her", {0.0f, 0.0f, 3.0f}, 5.0f},
    {"one half round a corner", {0.0f, 0.0f, 7.0f}, 0.0f, {-0.06f, 0.0f, 6.0f}},
    {"one right behind a corner", {-2.6f, 0.0f, 1.8f}, 0.0f, {-0.4f, 0.0f, 0.9f}, true},
};

// Both processes call this, each for its own scene, so that the server and the client have the
// same wall. The edge is the right end, hence the centre lies half a width to its left: an edge at
// -0.06 gives a wall from -4.06 to -0.06. It is 3 m high and stands on the ground. The caller
// destroys it.
engine::Ref<SceneObject> BuildWallOf(const ThrowCase& inCase)
{
	constexpr float WIDTH = 4.0f;
	SceneObject& wall = SceneObject::Create("Wall");
	wall.SetPosition(THROWING_PLACE + inCase.EdgeOfWall + Vector3(-0.5f * WIDTH, 1.5f, 0.0f));
	wall.AddComponent<engine::BoxCollider>().SetSize({WIDTH, 3.0f, 0.1f});
	return wall;
}

// --- On the server ---

// Counts the hits that clients report.
class ClaimCount final : public GlobalEventListener
{
public:
	void OnEvent(Player_ThrowingKnifeDynamicHitEvent& inEvent) override
	{
		++Claims;
		// Only remembered here; CountThrows measures where the knife is and then clears this.
		Knife = inEvent.Knife().Get();
	}

	int Claims = 0;
	engine::Ref<engine::NetEntity> Knife; // the latest
};
const engine::Registration<ClaimCount> CLAIM_COUNT_REGISTRATION("ClaimCount");

// Places the target by the clock alone, to and fro between -1.5 and 1.5 m. At 5 m/s a round trip
// of 6 m takes 1.2 s: after 0.5 s he has walked 2.5 m and stands at 1.0, after 1.0 s he is on the
// way back at -0.5. With speed 0 he stays in the middle, and the case's place is exact.
void MoveTarget(SceneObject& outBot, const ThrowCase& inCase)
{
	constexpr float WAY = 3.0f;
	const auto walked = std::fmod(static_cast<float>(engine::Time::Now()) * inCase.Speed, 2.0f * WAY);
	const float side = inCase.Speed > 0.0f ? std::min(walked, 2.0f * WAY - walked) - 0.5f * WAY : 0.0f;
	outBot.SetPosition(THROWING_PLACE + inCase.Place + Vector3(side, 0.0f, 0.0f));
}

// The server's part: for each case it builds the wall, moves the target, and compares the hits
// that the client reports with the damage that arrives.
void CountThrows(Board& outBoard)
{
	PlacedMatch::RunUntilPlaced(
	    outBoard, 1, [](ClassBuild& outBuild) { outBuild.ThrowableID = WeaponDefs::WeaponID::ThrowingKnife; });
	SceneObject& target = PlacedMatch::FindTarget();
	int hits = 0;
	float farthest = 0.0f;
	// Keeps the greatest distance, without height, between a hit and the target's axis, over all
	// the cases.
	const auto measure = [&](const Vector3& inPlace) {
		const Vector3 way = inPlace - target.Position();
		farthest = std::max(farthest, std::hypot(way.X, way.Z));
	};
	target.GetComponent<HumanStatus>()->OnDamageReceived.Add(
	    [&](float, float, float, DestructionDefs::DamageType, const HitInfo* inHit, bool) {
		    ++hits;
		    measure(inHit->m_Position);
	    });
	auto& count = SceneObject::Create("Count").AddComponent<ClaimCount>();
	const auto knives = PlacedMatch::FindBody("Anna")->GetComponent<PlayerData>()->CharacterInventory()->GetWeapon(
	    WeaponDefs::WeaponID::ThrowingKnife, false);
	for (const ThrowCase& thrown : THROW_CASES)
	{
		const engine::Ref<SceneObject> wall = BuildWallOf(thrown);
		// Both counts start anew before the case's name is written, since the client may throw
		// from then on.
		hits = 0;
		count.Claims = 0;
		outBoard.Write(thrown.Name, "");
		// 0 means that hits are still being collected, anything else is the time at which the case
		// ends.
		double end = 0.0;
		const auto isOver = [&] {
			if (count.Knife)
			{
				// Done before MoveTarget, so that the knife is compared with the place where the
				// target still stands.
				measure(count.Knife->Holder().Position());
				count.Knife = nullptr;
			}
			MoveTarget(target, thrown);
			// Refilled on each call, so that a case never ends for lack of knives.
			knives->RefillAmmo();
			// The last hit may still be pending.
			if (end == 0.0 && count.Claims >= HITS_A_ROW)
			{
				outBoard.Write(thrown.Name + std::string(" is over"), "");
				end = engine::Time::Now() + 1.0;
			}
			return end != 0.0 && engine::Time::Now() > end;
		};
		EXPECT_TRUE(RunFramesUntil(isOver, 90.0)) << thrown.Name;
		std::printf("%2d of %2d knives count: at %s\n", hits, count.Claims, thrown.Name);
		// Hits whose packet was lost twice may arrive too late.
		EXPECT_GE(hits, HITS_A_ROW * 3 / 4) << thrown.Name;
		wall->Destroy();
	}
	EXPECT_LT(farthest, 1.0f) << "knives stick in the runners, not in the air beside them";
	outBoard.Write("counted", "");
}

// --- On Anna's client ---

const SceneObject* FindNearestBot()
{
	const SceneObject* nearest = nullptr;
	for (const NetHumanState* bot : engine::FindComponents<NetHumanState>())
	{
		// A bot whose body isn't there yet is passed over. If none has one, the result is null.
		const SceneObject* body = NetworkingEventSupport::GetSceneObjectFromNetEntity(&bot->Entity());
		if (body != nullptr && (nearest == nullptr || engine::Distance(body->Position(), THROWING_PLACE) <
		                                                  engine::Distance(nearest->Position(), THROWING_PLACE)))
		{
			nearest = body;
		}
	}
	return nearest;
}

// Does by hand what a weapon would do, without its animation or spread. The knife gets its place,
// owner and weapon before Activate, and its motion last. VelocityChange sets the speed regardless
// of the mass.
void Throw(const SceneObject& inThrower, const Vector3& inEyes, const Vector3& inTarget)
{
	const Vector3 velocity = (inTarget - inEyes).Normalized() * THROWN_SPEED;
	auto& knife = *engine::Network::Instantiate(engine::Template::Load("Entities/ThrowingKnife"))
	                   .GetComponent<ThrowingKnifeBullet>();
	knife.Holder().SetPosition(inEyes);
	knife.SetProperties(THROWN_SPEED, 500.0f, 50.0f, 20.0f, 40.0f, 0.0f, 0.0f, 0.0f, 1.0f);
	knife.SetOwnerBrain(inThrower.GetComponentInChildren<BaseBrain_Component>()->GetBrain());
	knife.SetWeaponID(WeaponDefs::WeaponID::ThrowingKnife);
	knife.SetVelocity(velocity);
	knife.Activate();
	knife.Rigidbody()->AddForce(velocity, engine::ForceMode::VelocityChange);
}

// Runs around the wall's end and back in an endless loop.
engine::Task RunRoundEdge(engine::Ref<ScriptedClient> inClient, Vector3 inEdge)
{
	const Vector3 corner = inEdge + Vector3(0.45f, 0.0f, 0.0f);
	const Vector3 before = inEdge + Vector3(-1.0f, 0.0f, -0.9f);
	const Vector3 behind = inEdge + Vector3(-1.0f, 0.0f, 0.6f);
	while (inClient)
	{
		// The corner comes between the two sides each time, as the straight way from before to
		// behind would lead through the wall. It lies 0.45 m beyond the edge to leave room for her
		// body.
		for (const Vector3& point : {corner, behind, corner, before})
		{
			co_await inClient->WalkTo(point);
		}
	}
}

// The client's part: throws at the target where this client sees it, which over the relay is not
// where the server has it.
void ThrowAtWhatIsSeen(Board& outBoard)
{
	constexpr double SECONDS_BETWEEN = 0.7;
	ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna", "relay");
	for (const ThrowCase& thrown : THROW_CASES)
	{
		ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has(thrown.Name); }, 60.0));
		const engine::Ref<SceneObject> wall = BuildWallOf(thrown);
		// Gives the target time to show up in its new place on this client.
		RunFrames(1.5);
		const SceneObject& bot = *FindNearestBot();
		const float edge = (THROWING_PLACE + thrown.EdgeOfWall).X;
		engine::TaskHandle run;
		if (thrown.IsBehindIt)
		{
			// Runs beside the condition below, which throws while she is on her way.
			run = client.StartTask(RunRoundEdge(client, THROWING_PLACE + thrown.EdgeOfWall));
		}
		double next = 0.0;
		Vector3 last = bot.Position();
		const auto isOver = [&] {
			const SceneObject& body = *client.Body();
			// Measured from the seen motion between two calls, so it turns round when the runner
			// does.
			const Vector3 speed = (bot.Position() - last) / engine::Time::Delta();
			last = bot.Position();
			const Vector3 eyes = body.Position() + Vector3(0.0f, 1.6f, 0.0f);
			const Vector3 chest = last + Vector3(0.0f, 1.25f, 0.0f);
			// Aims at where the chest will be when the knife arrives. At 6 m the flight takes
			// about 0.24 s, in which a runner at 5 m/s gets 1.2 m further.
			const Vector3 way = chest + speed * (engine::Distance(eyes, chest) / THROWN_SPEED) - eyes;
			client.LookAt(chest);
			// Tests the line of the throw itself, not the one to the chest, so no knife is wasted
			// on the wall.
			const bool isSeen = !engine::PhysicsWorld::Raycast({eyes, way}, way.Length(), Physics::StaticObjects);
			// Behind a corner she must also have passed the wall's end. Otherwise she would throw
			// from the open side, and the server would never have to judge a throw made right
			// after rounding it.
			if (isSeen && engine::Time::Now() > next && (!thrown.IsBehindIt || eyes.X < edge))
			{
				Throw(body, eyes, eyes + way);
				next = engine::Time::Now() + SECONDS_BETWEEN;
			}
			return outBoard.Has(thrown.Name + std::string(" is over"));
		};
		EXPECT_TRUE(RunFramesUntil(isOver, 90.0)) << thrown.Name;
		// Stopped before the wall goes and the next case begins, or she would keep running through
		// it.
		run.Stop();
		wall->Destroy();
	}
	EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("counted"); }, 20.0));
}

} // namespace

TEST(KnivesOnTheLineTest, HitsSeenByTheThrowerCauseDamage)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", CountThrows);
	// The relay stands between Anna and the server. With a loss of 0.05, a packet and its
	// repetition are both lost about once in 400 times.
	processes.AddHelper("relay", [](Board& outBoard) { LossyRelay{.Delay = 0.15, .Loss = 0.05}.Run(outBoard); });
	processes.Add("Anna", ThrowAtWhatIsSeen);
	processes.Run();
}
