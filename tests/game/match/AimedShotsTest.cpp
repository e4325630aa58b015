#include "apps/scripted/ScriptedClient.h"
#include "engine/core/Scene.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/net/NetEntity.h"
#include "engine/physics/Collider.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/NetworkingEventSupport.h"
#include "game/core/scene/Extensions.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/net/entities/combat/NetHumanState.h"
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
Vector3 MiddleOf(SceneObject& inBody, const std::string& inPart)
{
	const SceneObject& part = *Extensions::GetSceneObjectInChildren(inBody, inPart, false, true);
	return part.TransformPoint(part.GetComponent<engine::Collider>()->Center());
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

INSTANTIATE_TEST_SUITE_P(Lines, AimedShotsTest,
                         testing::Values(Line{"Direct", 0.0, 0.0, 0.95}, Line{"Usual", 0.04, 0.0, 0.95},
                                         Line{"Bad", 0.15, 0.05, 0.9}),
                         [](const auto& inInfo) { return std::string(inInfo.param.Name); });
