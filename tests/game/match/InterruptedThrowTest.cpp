/*
 * Checks what becomes of a grenade throw when the thrower dies, and that a thrower never sees the
 * grenade twice. Each test runs a server and Anna's client as two processes in lockstep, which
 * agree on their steps through messages on a Board. The server side kills, places and counts,
 * while the client side presses keys and watches its own picture. Both sides must write and await
 * the same messages in the same order, or one waits until its time is up.
 */
#include "apps/scripted/ScriptedClient.h"
#include "engine/core/ComponentType.h"
#include "engine/core/Scene.h"
#include "engine/core/SceneObject.h"
#include "engine/render/Renderer.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/match/policies/SpawningPolicy.h"
#include "game/player/control/PlayerController.h"
#include "game/player/shooters/ThrowingShooters.h"
#include "game/player/viewmodel/WeaponController.h"
#include "game/player/viewmodel/WeaponSelector.h"
#include "game/weapons/explosives/GrenadeBullet.h"
#include "tests/support/PlacedMatch.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

#include <string>

using engine::KeyCode;
using engine::Vector3;
using PlacedMatch::ALLEY;
using PlacedMatch::FindBody;
using WeaponDefs::WeaponID;

namespace
{

// Seconds from the key press to the death: the gun is being lowered, or the grenade is in the hand.
constexpr double MOMENTS[] = {0.1, 0.4, 0.7};
// Shared by both sides: the client fires so many, and the server expects exactly as many hits.
constexpr int SHOTS = 5;

// Marks the messages of one round, for example "throws after 0.100000 s". Both processes build it
// from the same MOMENTS, and without it a message of an earlier round would pass for the current
// one.
std::string Life(double inMoment)
{
	return "after " + std::to_string(inMoment) + " s";
}

// The server's part. In each round it waits for the key press, kills Anna a moment later, lets her
// come back, puts her and the target in place and then counts the hits.
void KillAndCountHits(Board& outBoard)
{
	PlacedMatch::RunUntilPlaced(outBoard, 1);
	engine::SceneObject& target = PlacedMatch::FindTarget();
	int hits = 0;
	// The handler counts into the local variable above, so it must not be called once this
	// function has returned.
	target.GetComponent<HumanStatus>()->OnDamageReceived.Add(
	    [&](float, float, float, DestructionDefs::DamageType, const HitInfo*, bool) { ++hits; });
	outBoard.Write("placed", "");
	for (const double moment : MOMENTS)
	{
		const std::string life = Life(moment);
		ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("throws " + life); }, 60.0));
		// The time runs from the message, which the client writes right before it presses the key.
		RunFrames(moment);
		auto& status = *FindBody("Anna")->GetComponent<PlayerStatus>();
		status.DoDamage(5000.0f, DestructionDefs::DamageType::Script, nullptr);
		ASSERT_TRUE(RunFramesUntil([&] { return !status.IsDeath(); }, 30.0));
		// She may have come back anywhere. The shots need her in the alley, with the target 6 m
		// ahead along +Z.
		SpawningPolicy::SetStartingPositionAndRotation(*FindBody("Anna")->GetComponent<PlayerController>(), 0.0f,
		                                               ALLEY);
		target.SetPosition(ALLEY + Vector3(0.0f, 0.0f, 6.0f));
		// Set back before the message that lets the client shoot, so that only this round's shots
		// count.
		hits = 0;
		outBoard.Write("lives " + life, "");
		ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("has shot " + life); }, 30.0));
		EXPECT_EQ(hits, SHOTS) << life;
	}
	outBoard.Write("done", "");
}

void ThrowDieAndShoot(Board& outBoard)
{
	ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna");
	// True once the big weapon is in her hands and no change of weapons is under way. She may have
	// no body or no weapon for a while, which counts as not ready.
	const auto hasRifle = [&] {
		const auto* hands =
		    client.Body() != nullptr ? client.Body()->GetComponentInChildren<WeaponSelector>() : nullptr;
		const WeaponController* held = hands != nullptr ? hands->GetCurrentWeaponController() : nullptr;
		return held != nullptr && !hands->IsChangingWeapon() &&
		       WeaponDefs::GetWeaponSlot(held->m_WeaponID) == WeaponDefs::WeaponSlot::Big;
	};
	ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("placed") && hasRifle(); }, 60.0));
	// The spot where the server puts the target, 1.2 m above the ground.
	client.LookAt(ALLEY + Vector3(0.0f, 1.2f, 6.0f));
	// The key stays down for 0.06 s, so that frames in between can see it.
	const auto press = [&](KeyCode inKey, double inPause) {
		client.Hold(inKey);
		RunFrames(0.06);
		client.Release(inKey);
		RunFrames(inPause);
	};
	for (const double moment : MOMENTS)
	{
		RunFrames(1.5);
		outBoard.Write("throws " + Life(moment), "");
		// No pause after it: the earliest death comes 0.1 s after the message, and the client must
		// already be waiting then.
		press(KeyCode::G, 0.0);
		// The message alone isn't enough, as the rifle may still be on its way back into the
		// hands.
		ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("lives " + Life(moment)) && hasRifle(); }, 60.0));
		// Longer than the server accepts shots of another weapon than the commanded one.
		RunFrames(2.5);
		for (int i = 0; i < SHOTS; ++i)
		{
			press(KeyCode::MouseLeft, 0.6);
		}
		outBoard.Write("has shot " + Life(moment), "");
	}
	// The client stays in the match until the server has checked the last round.
	ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("done"); }, 20.0));
}

} // namespace

TEST(InterruptedThrowTest, ShotsHitAfterDyingDuringAThrow)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", KillAndCountHits);
	processes.Add("Anna", ThrowDieAndShoot);
	processes.Run();
}

// The client may learn of the death late, or be modified.
TEST(InterruptedThrowTest, GrenadeRequestedByADeadPlayerIsNotThrownAfterTheRespawn)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		PlacedMatch::RunUntilPlaced(outBoard, 1,
		                            [](ClassBuild& outBuild) { outBuild.ThrowableID = WeaponID::FragGrenade; });
		RunFrames(5.0); // until the weapons are loaded
		const engine::SceneObject& anna = *FindBody("Anna");
		const WeaponController* grenades =
		    anna.GetComponentInChildren<WeaponSelector>()->FindWeaponController(WeaponID::FragGrenade);
		ASSERT_NE(grenades, nullptr);
		// Compared again after the respawn: a grenade thrown on the old request would lower the
		// count.
		const int carried = grenades->WeaponItem()->RoundsLeft();
		auto& status = *anna.GetComponent<PlayerStatus>();
		status.DoDamage(5000.0f, DestructionDefs::DamageType::Script, nullptr);
		ASSERT_TRUE(RunFramesUntil([&] { return !status.IsDeath(); }, 30.0));
		// Leaves time for a late throw, so that the count isn't compared too early.
		RunFrames(3.0);
		EXPECT_EQ(grenades->WeaponItem()->RoundsLeft(), carried);
		outBoard.Write("done", "");
	});
	processes.Add("Anna", [](Board& outBoard) {
		const ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna");
		// Used as a condition, but it does its work on the way: on each call during her death it
		// asks for the grenade again, so the request doesn't depend on one lucky moment.
		const auto request = [&] {
			auto* hands = client.Body() != nullptr ? client.Body()->GetComponentInChildren<WeaponSelector>() : nullptr;
			if (hands != nullptr && hands->IsDead())
			{
				hands->SetWantedWeapon(WeaponID::FragGrenade);
			}
			return outBoard.Has("done");
		};
		EXPECT_TRUE(RunFramesUntil(request, 60.0));
	});
	processes.Run();
}

// The server throws before the player's own hand opens.
TEST(ThrownGrenadeTest, ThrowerSeesItEitherInTheHandOrInTheAir)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		PlacedMatch::RunUntilPlaced(outBoard, 1,
		                            [](ClassBuild& outBuild) { outBuild.ThrowableID = WeaponID::FragGrenade; });
		RunFrames(5.0); // until the weapons are loaded
		outBoard.Write("placed", "");
		RunFramesUntilWritten(outBoard, "done");
	});
	processes.Add("Anna", [](Board& outBoard) {
		ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna");
		ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("placed"); }, 60.0));
		RunFrames(3.0);
		// The key is held until the end of the test.
		client.Hold(KeyCode::G);
		const auto* hands = client.Body()->GetComponentInChildren<WeaponSelector>();
		// Checks on each call that the flying grenade and the one in the hand aren't visible
		// together, then tells whether the flying one is. A grenade that exists with its renderer
		// off counts as not yet seen. Once another weapon is in her hands, there is no thrower
		// left to compare with.
		const auto isInTheAir = [hands] {
			const auto* grenade = engine::FindComponent<GrenadeBullet>();
			const bool isVisible =
			    grenade != nullptr && grenade->GetComponentInChildren<engine::MeshRenderer>()->IsEnabled();
			const auto* thrower = hands->GetCurrentWeaponController()->GetComponent<ThrowableShooter>();
			EXPECT_FALSE(isVisible && thrower != nullptr && thrower->IsInHand());
			return isVisible;
		};
		// It must also appear within three seconds; otherwise the check inside would pass without
		// having seen a grenade.
		EXPECT_TRUE(RunFramesUntil(isInTheAir, 3.0));
		outBoard.Write("done", "");
	});
	processes.Run();
}
