#include "apps/scripted/ScriptedClient.h"
#include "engine/core/Scene.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/net/NetEntity.h"
#include "engine/physics/Collider.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/NetworkingEventSupport.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/match/policies/SpawningPolicy.h"
#include "game/net/entities/combat/NetHumanState.h"
#include "game/player/control/PlayerController.h"
#include "game/player/hands/WeaponController.h"
#include "game/player/hands/WeaponSelector.h"
#include "game/player/shooters/ShooterBase.h"
#include "tests/support/LossyRelay.h"
#include "tests/support/PlacedMatch.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cmath>

using engine::SceneObject;
using engine::Vector3;
using PlacedMatch::ALLEY;

namespace
{

constexpr int SHOTS_A_ROW = 40;
constexpr std::array<float, 3> SPEEDS{0.0f, 2.0f, 5.0f}; // stands, walks, runs

struct Line
{
	const char* Name;
	double Delay; // one way
	double Loss;
	double LeastHits; // of 1
};

void PrintTo(const Line& inLine, std::ostream* outText)
{
	*outText << inLine.Name;
}

// To and fro between a wall and a container, which must not hide the bot from her.
void Lead(SceneObject& outBot, float inSpeed)
{
	constexpr float WAY = 3.5f;
	const auto walked = std::fmod(static_cast<float>(engine::Time::Now()) * inSpeed, 2.0f * WAY);
	outBot.SetPosition(ALLEY + Vector3(2.5f - std::min(walked, 2.0f * WAY - walked), 0.0f, -4.0f));
}

// All rows together take more rounds than anybody carries.
void Refill(const SceneObject& inBody)
{
	for (const WeaponController* weapon : inBody.GetComponentsInChildren<WeaponController>(true))
	{
		if (weapon->WeaponItem() != nullptr)
		{
			weapon->WeaponItem()->RefillAmmo();
		}
	}
}

std::string Row(float inSpeed)
{
	return "at " + std::to_string(static_cast<int>(inSpeed));
}

void RunRange(Board& outBoard, const Line& inLine)
{
	PlacedMatch::RunUntilPlaced(outBoard, 1);
	SceneObject& target = PlacedMatch::FindTarget();
	int hits = 0;
	target.GetComponent<HumanStatus>()->OnDamageReceived.Add(
	    [&](float, float, float, DestructionDefs::DamageType, const HitInfo*, bool) { ++hits; });
	outBoard.Write("target", NetworkingEventSupport::GetNetEntityFromTransform(&target)->Id());
	for (const float speed : SPEEDS)
	{
		hits = 0;
		double end = 0.0;
		const auto isOver = [&] {
			Lead(target, speed);
			// The last ones are still on their way.
			end = end == 0.0 && outBoard.Has(Row(speed) + " is shot") ? engine::Time::Now() + 1.5 : end;
			return end != 0.0 && engine::Time::Now() > end;
		};
		Refill(*PlacedMatch::FindBody("Anna"));
		outBoard.Write(Row(speed), "");
		EXPECT_TRUE(RunFramesUntil(isOver, 90.0));
		EXPECT_GE(hits, inLine.LeastHits * SHOTS_A_ROW) << "at " << speed << " m/s";
	}
	outBoard.Write("counted", "");
}

ShooterBase* RifleOf(const SceneObject* inBody)
{
	const auto* selector = inBody != nullptr ? inBody->GetComponentInChildren<WeaponSelector>() : nullptr;
	const WeaponController* weapon = selector != nullptr ? selector->GetCurrentWeaponController() : nullptr;
	const bool isRifle =
	    weapon != nullptr && WeaponDefs::GetWeaponSlot(weapon->m_WeaponID) == WeaponDefs::WeaponSlot::Big;
	return isRifle && !selector->IsChangingWeapon() ? dynamic_cast<ShooterBase*>(weapon->Shooter()) : nullptr;
}

SceneObject* FindBot(double inId)
{
	for (const NetHumanState* bot : engine::FindComponents<NetHumanState>())
	{
		if (bot->Entity().Id() == static_cast<engine::EntityId>(inId))
		{
			return NetworkingEventSupport::GetSceneObjectFromNetEntity(&bot->Entity());
		}
	}
	return nullptr;
}

// The middle of what one would hit.
Vector3 MiddleOf(const SceneObject& inBody, const std::string& inPart)
{
	for (const engine::Collider* part : inBody.GetComponentsInChildren<engine::Collider>())
	{
		if (part->Holder().Name() == inPart)
		{
			return part->Holder().TransformPoint(part->Center());
		}
	}
	throw std::runtime_error("nothing to hit at " + inBody.Name());
}

// Shoots at the middle of the bot's chest, where she sees that.
void ShootAtChest(Board& outBoard)
{
	ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna", "relay");
	ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("target") && RifleOf(client.Body()) != nullptr; }, 40.0));
	ASSERT_TRUE(RunFramesUntil([&] { return FindBot(outBoard.ReadNumber("target")) != nullptr; }, 10.0));
	SceneObject& bot = *FindBot(outBoard.ReadNumber("target"));
	for (const float speed : SPEEDS)
	{
		ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has(Row(speed)); }, 10.0));
		Refill(*client.Body());
		RunFrames(1.5);
		for (int i = 0; i < SHOTS_A_ROW; ++i)
		{
			ShooterBase& rifle = *RifleOf(client.Body());
			const Vector3 eyes = client.Body()->Position() + Vector3(0.0f, 1.6f, 0.0f);
			// Whoever never moves is sent away.
			client.LookAt(MiddleOf(bot, i % 2 == 0 ? "Chest" : "Head"));
			rifle.CreateBullet(eyes, engine::Quaternion::LookRotation(MiddleOf(bot, "Chest") - eyes));
			rifle.WeaponItem()->SetAmmoCount(rifle.WeaponItem()->AmmoCount() - 1);
			RunFrames(0.23);
			EXPECT_TRUE(RunFramesUntil([&] { return rifle.WeaponItem()->AmmoCount() > 0; }, 10.0));
		}
		outBoard.Write(Row(speed) + " is shot", "");
	}
	EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("counted"); }, 20.0));
}

// --- Heads ---

struct Head
{
	const char* Name;
	bool IsPlayers;
	float Distance; // from Anna
	double Least;   // hits, of 1
};
constexpr std::array<Head, 4> HEADS{{
    {"a bot's at 5 m", false, 5.0f, 1.0},
    {"a bot's at 10 m", false, 10.0f, 1.0},
    {"a bot's at 20 m", false, 20.0f, 0.8}, // the gun's spread reaches beyond it now and then
    {"a player's at 10 m", true, 10.0f, 1.0},
}};
constexpr int SHOTS_AT_A_HEAD = 20;

void CountHeadShots(Board& outBoard)
{
	PlacedMatch::RunUntilPlaced(outBoard, 2,
	                            [](ClassBuild& outBuild) { outBuild.PrimaryID = WeaponDefs::WeaponID::M16; });
	SceneObject& bot = PlacedMatch::FindTarget();
	SceneObject& player = *PlacedMatch::FindBody("Boris");
	player.GetComponent<HumanStatus>()->m_RemoveHPSPWhenDamaged = false;
	int hits = 0;
	for (const SceneObject* body : {&bot, &player})
	{
		body->GetComponent<HumanStatus>()->OnDamageReceived.Add(
		    [&](float, float, float, DestructionDefs::DamageType, const HitInfo* inHit, bool) {
			    hits += inHit != nullptr && inHit->m_BoneType == engine::BodyBone::Head ? 1 : 0;
		    });
	}
	outBoard.Write("target", NetworkingEventSupport::GetNetEntityFromTransform(&bot)->Id());
	for (const Head& head : HEADS)
	{
		const Vector3 place = ALLEY + Vector3(1.0f, 0.0f, head.Distance - 14.0f);
		SpawningPolicy::SetStartingPositionAndRotation(*player.GetComponent<PlayerController>(), 180.0f,
		                                               head.IsPlayers ? place : ALLEY + Vector3(-1.0f, 0.0f, -14.0f));
		bot.SetPosition(head.IsPlayers ? ALLEY + Vector3(0.0f, 0.0f, 12.0f) : place);
		hits = 0;
		outBoard.Write(head.Name, "");
		EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has(head.Name + std::string(" is shot")); }, 90.0));
		RunFrames(0.5);
		EXPECT_GE(hits, head.Least * SHOTS_AT_A_HEAD) << head.Name;
	}
	outBoard.Write("counted", "");
}

// With the mouse, and each time only when the gun is at rest again.
void ShootAtHeads(Board& outBoard)
{
	ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna", "port");
	ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("target") && RifleOf(client.Body()) != nullptr; }, 40.0));
	for (const Head& head : HEADS)
	{
		ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has(head.Name); }, 10.0));
		RunFrames(1.0);
		SceneObject& target =
		    head.IsPlayers ? *PlacedMatch::FindBody("Boris") : *FindBot(outBoard.ReadNumber("target"));
		const auto runFor = [&](double inSeconds) {
			const double end = engine::Time::Now() + inSeconds;
			RunFramesUntil(
			    [&] {
				    client.LookAt(MiddleOf(target, "Head"));
				    return engine::Time::Now() > end;
			    },
			    2.0 * inSeconds);
		};
		for (int shots = 0; shots < SHOTS_AT_A_HEAD;)
		{
			const int rounds = RifleOf(client.Body())->WeaponItem()->AmmoCount();
			client.Hold(engine::KeyCode::MouseLeft);
			runFor(0.05);
			client.Release(engine::KeyCode::MouseLeft);
			runFor(0.7);
			shots += std::max(rounds - RifleOf(client.Body())->WeaponItem()->AmmoCount(), 0);
		}
		outBoard.Write(head.Name + std::string(" is shot"), "");
	}
	EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("counted"); }, 20.0));
}

class AimedShotsTest : public testing::TestWithParam<Line>
{
};

} // namespace

TEST_P(AimedShotsTest, HitBotsThatMove)
{
	Processes processes(Pace::SideBySide);
	processes.Add("server", [](Board& outBoard) { RunRange(outBoard, GetParam()); });
	processes.AddHelper("relay", [](Board& outBoard) {
		const int port = std::stoi(outBoard.WaitFor("port"));
		LossyRelay{.Delay = GetParam().Delay, .Loss = GetParam().Loss}.Run(
		    static_cast<std::uint16_t>(port), [&](int inPort) { outBoard.Write("relay", inPort); });
	});
	processes.Add("Anna", ShootAtChest);
	processes.Run();
}

TEST(AimedHeadShotsTest, HitTheHead)
{
	Processes processes(Pace::SideBySide);
	processes.Add("server", CountHeadShots);
	processes.Add("Anna", ShootAtHeads);
	processes.AddHelper("Boris", [](Board& outBoard) {
		ScriptedClient& client = PlacedMatch::Join(outBoard, "Boris", "port");
		for (float side = 1.0f;; side = -side)
		{
			// Whoever never moves is sent away.
			client.LookAt(ALLEY + Vector3(side, 1.5f, -30.0f));
			RunFrames(1.0);
		}
	});
	processes.Run();
}

INSTANTIATE_TEST_SUITE_P(Lines, AimedShotsTest,
                         testing::Values(Line{"Direct", 0.0, 0.0, 0.95}, Line{"Usual", 0.04, 0.0, 0.95},
                                         Line{"Bad", 0.15, 0.05, 0.9}),
                         [](const auto& inInfo) { return std::string(inInfo.param.Name); });
