#include "apps/scripted/ScriptedClient.h"
#include "engine/core/Scene.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/net/NetEntity.h"
#include "engine/physics/Collider.h"
#include "game/ai/controllers/SoldierController.h"
#include "game/characters/animation/HumanAnimator.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/moves/SoldierPartMovement.h"
#include "game/characters/records/NetworkingEventSupport.h"
#include "game/core/scene/Physics.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/match/policies/SpawningPolicy.h"
#include "game/net/entities/combat/NetHumanState.h"
#include "game/player/control/PlayerController.h"
#include "game/player/shooters/ShooterBase.h"
#include "game/player/viewmodel/WeaponController.h"
#include "game/player/viewmodel/WeaponSelector.h"
#include "tests/support/LossyRelay.h"
#include "tests/support/PlacedMatch.h"
#include "tests/support/Processes.h"
#include "tests/support/RenderVisibility.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <stdexcept>

using engine::SceneObject;
using engine::Vector3;
using PlacedMatch::ALLEY;

namespace
{

constexpr int SHOTS_A_ROW = 40;
constexpr std::array<float, 3> SPEEDS{0.0f, 2.0f, 5.0f}; // standing, walking, running

struct NetworkCondition
{
	const char* Name;
	double Delay; // seconds, one way
	double Loss;
	double LeastHits; // minimum hit rate, 0 to 1
};

void PrintTo(const NetworkCondition& inNetwork, std::ostream* outText)
{
	*outText << inNetwork.Name;
}

// Moves the bot back and forth between a wall and a container, always in her sight.
void MoveBot(SceneObject& outBot, float inSpeed)
{
	constexpr float WAY = 3.5f;
	const auto walked = std::fmod(static_cast<float>(engine::Time::Now()) * inSpeed, 2.0f * WAY);
	outBot.SetPosition(ALLEY + Vector3(2.5f - std::min(walked, 2.0f * WAY - walked), 0.0f, -4.0f));
}

// All series together need more ammunition than a player carries.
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

void RunRange(Board& outBoard, const NetworkCondition& inNetwork)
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
			MoveBot(target, speed);
			// The last bullets are still in flight.
			end = end == 0.0 && outBoard.Has(Row(speed) + " is shot") ? engine::Time::Now() + 1.5 : end;
			return end != 0.0 && engine::Time::Now() > end;
		};
		Refill(*PlacedMatch::FindBody("Anna"));
		outBoard.Write(Row(speed), "");
		EXPECT_TRUE(RunFramesUntil(isOver, 90.0));
		EXPECT_GE(hits, inNetwork.LeastHits * SHOTS_A_ROW) << "at " << speed << " m/s";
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

// Centre of the collider of that body part.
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

// Shoots at the centre of the bot's chest, where her client shows it.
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
			// Turns a little each time: idle players are kicked.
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

// --- With the crosshair ---

enum class Cover
{
	Nothing,
	Counter, // hides the legs and half of the chest
	Wall,    // shows only the upper half of the head
	Corner,  // hides the left half, as seen by Anna
	// Three metres from Anna:
	Pane,
	GlassDoor
};

struct Aim
{
	const char* Name;
	const char* Part;
	bool IsPlayers;
	float Distance; // metres from Anna
	double Least;   // minimum hit rate, 0 to 1
	Cover Before = Cover::Nothing;
	float Down = 0.0f; // degrees that the target looks down, turned sideways
	EnemyDefs::LeanPose Lean = EnemyDefs::LeanPose::None;
};
constexpr auto LEFT = EnemyDefs::LeanPose::Left;
constexpr auto RIGHT = EnemyDefs::LeanPose::Right;
constexpr Aim AIMS[] = {
    {"a bot's head at 5 m", "Head", false, 5.0f, 1.0},
    {"a bot's head at 10 m", "Head", false, 10.0f, 1.0},
    {"a bot's head at 20 m", "Head", false, 20.0f, 0.8}, // the spread exceeds it now and then
    {"a player's head at 10 m", "Head", true, 10.0f, 1.0},
    {"a bot's chest over a counter", "Chest", false, 10.0f, 0.95, Cover::Counter},
    {"a bot's head over a wall", "Head", false, 10.0f, 0.75, Cover::Wall}, // the spread exceeds half a head, too
    {"a player's chest half round a corner", "Chest", true, 10.0f, 0.95, Cover::Corner},
    {"a bot's chest behind a pane", "Chest", false, 10.0f, 0.95, Cover::Pane},
    {"a bot's chest behind a glass door", "Chest", false, 10.0f, 0.95, Cover::GlassDoor},
    {"the head of a player who looks down", "Head", true, 10.0f, 0.95, Cover::Nothing, 15.0f},
    {"the head of a player who looks farther down", "Head", true, 10.0f, 0.95, Cover::Nothing, 20.0f},
    {"the head of a bot that aims down", "Head", false, 10.0f, 0.95, Cover::Nothing, 15.0f},
    {"the head of a bot that aims farther down", "Head", false, 10.0f, 0.95, Cover::Nothing, 20.0f},
    {"the head of a bot that leans left", "Head", false, 10.0f, 0.95, Cover::Nothing, 0.0f, LEFT},
    {"the head of a bot that leans right", "Head", false, 10.0f, 0.95, Cover::Nothing, 0.0f, RIGHT},
    {"the chest of a bot that leans left", "Chest", false, 10.0f, 0.95, Cover::Nothing, 0.0f, LEFT},
    {"the chest of a bot that leans right", "Chest", false, 10.0f, 0.95, Cover::Nothing, 0.0f, RIGHT},
};
constexpr int SHOTS_AT_ONE = 20;
constexpr float ANNAS_PLACE = -14.0f;

Vector3 PlaceOf(const Aim& inAim)
{
	return ALLEY + Vector3(1.0f, 0.0f, ANNAS_PLACE + inAim.Distance);
}

// Centre of the visible area, relative to the centre of the body part.
Vector3 SeenPlace(Cover inCover)
{
	return inCover == Cover::Counter  ? Vector3(0.0f, 0.13f, 0.0f)
	       : inCover == Cover::Wall   ? Vector3(0.0f, 0.08f, 0.0f)
	       : inCover == Cover::Corner ? Vector3(0.13f, 0.0f, 0.0f)
	                                  : Vector3::Zero();
}

// Cover one metre in front of the target, or a pane. Each process creates its own.
class CoverBefore
{
public:
	explicit CoverBefore(const Aim& inAim)
	{
		constexpr float THICKNESS = 0.1f;
		constexpr float COUNTER_HEIGHT = 1.33f;
		constexpr float WALL_HEIGHT = 1.655f;
		constexpr float EDGE = 0.06f; // distance of the corner from the target's centre
		if (inAim.Before == Cover::Nothing)
		{
			return;
		}
		if (inAim.Before == Cover::Pane || inAim.Before == Cover::GlassDoor)
		{
			m_Object = engine::Template::Load("Level/Pane").Instantiate();
			m_Object->SetPosition(ALLEY + Vector3(1.0f, 1.25f, ANNAS_PLACE + 3.0f));
			m_Object->SetLocalScale({3.0f, 2.5f, 1.0f});
			for (ObjectStatus* part : m_Object->GetComponentsInChildren<ObjectStatus>())
			{
				part->m_RemoveHPSPWhenDamaged = false;
			}
			// Doors are on the level's layer, because they don't break.
			m_Object->Find("Solid")->SetLayer(inAim.Before == Cover::GlassDoor ? Physics::Default : Physics::Shield);
			return;
		}
		const bool isCorner = inAim.Before == Cover::Corner;
		const float height = isCorner ? 2.5f : inAim.Before == Cover::Wall ? WALL_HEIGHT : COUNTER_HEIGHT;
		m_Object = SceneObject::Create("Cover");
		m_Object->SetPosition(PlaceOf(inAim) + Vector3(isCorner ? EDGE - 0.5f : 0.0f, 0.5f * height, -1.0f));
		m_Object->AddComponent<engine::BoxCollider>().SetSize({isCorner ? 1.0f : 2.0f, height, THICKNESS});
	}
	~CoverBefore()
	{
		if (m_Object)
		{
			m_Object->Destroy();
		}
	}
	CoverBefore(const CoverBefore&) = delete;
	CoverBefore& operator=(const CoverBefore&) = delete;

private:
	engine::Ref<SceneObject> m_Object;
};

// The point the target looks at: towards Anna, or to the side and down.
Vector3 ViewOf(const Aim& inAim)
{
	constexpr float EYE_HEIGHT = 1.62f;
	constexpr float FAR = 3.0f;
	return PlaceOf(inAim) +
	       (inAim.Down > 0.0f ? Vector3(FAR, EYE_HEIGHT - FAR * std::tan(inAim.Down * engine::DEGREES_TO_RADIANS), 0.0f)
	                          : Vector3(0.0f, EYE_HEIGHT, -FAR));
}

void Pose(SceneObject& outBot, const Aim& inAim, SceneObject& outLookAt)
{
	// Writes the look target like the bot's brain would.
	using LookTransform = ResourceInstance<engine::Ref<SceneObject>>;
	auto& controller = *outBot.GetComponent<SoldierController>();
	outLookAt.SetPosition(ViewOf(inAim));
	static_cast<LookTransform&>(controller.ResourcesSpecific().LookTransform).SetValue(outLookAt);
	outBot.SetPose(PlaceOf(inAim), engine::Quaternion::FromEuler({0.0f, inAim.Down > 0.0f ? 90.0f : 180.0f, 0.0f}));
	static_cast<SoldierPartMovement&>(*outBot.GetComponent<HumanAnimator>()->PartMovement()).SetLeanPose(inAim.Lean);
}

void CountAimedShots(Board& outBoard)
{
	PlacedMatch::RunUntilPlaced(outBoard, 2,
	                            [](ClassBuild& outBuild) { outBuild.PrimaryID = WeaponDefs::WeaponID::M16; });
	SceneObject& bot = PlacedMatch::FindTarget();
	SceneObject& player = *PlacedMatch::FindBody("Boris");
	SceneObject& lookAt = SceneObject::Create("What the bot looks at");
	player.GetComponent<HumanStatus>()->m_RemoveHPSPWhenDamaged = false;
	int hits = 0;
	bool isHeadWanted = false;
	for (const SceneObject* body : {&bot, &player})
	{
		body->GetComponent<HumanStatus>()->OnDamageReceived.Add(
		    [&](float, float, float, DestructionDefs::DamageType, const HitInfo* inHit, bool) {
			    hits += inHit != nullptr && (!isHeadWanted || inHit->m_BoneType == engine::BodyBone::Head) ? 1 : 0;
		    });
	}
	outBoard.Write("target", NetworkingEventSupport::GetNetEntityFromTransform(&bot)->Id());
	for (const Aim& aim : AIMS)
	{
		const CoverBefore cover(aim);
		SpawningPolicy::SetStartingPositionAndRotation(*player.GetComponent<PlayerController>(), 180.0f,
		                                               aim.IsPlayers ? PlaceOf(aim)
		                                                             : ALLEY + Vector3(-1.0f, 0.0f, ANNAS_PLACE));
		Pose(bot, aim, lookAt);
		if (aim.IsPlayers)
		{
			bot.SetPosition(ALLEY + Vector3(0.0f, 0.0f, 12.0f));
		}
		Refill(*PlacedMatch::FindBody("Anna"));
		// All series together take longer than a round.
		GameManager::Instance()->GameMode()->SetSecondsLeft(60);
		isHeadWanted = std::string(aim.Part) == "Head";
		hits = 0;
		outBoard.Write(aim.Name, "");
		EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has(aim.Name + std::string(" is shot")); }, 90.0));
		RunFrames(0.5);
		std::printf("%2d of %d: %s\n", hits, SHOTS_AT_ONE, aim.Name);
		EXPECT_GE(hits, aim.Least * SHOTS_AT_ONE) << aim.Name;
	}
	outBoard.Write("counted", "");
}

// Fires with the mouse, each time after the weapon has settled.
void ShootWhatIsSeen(Board& outBoard)
{
	ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna", "port");
	ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("target") && RifleOf(client.Body()) != nullptr; }, 40.0));
	for (const Aim& aim : AIMS)
	{
		ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has(aim.Name); }, 10.0));
		const CoverBefore cover(aim);
		SceneObject& target = aim.IsPlayers ? *PlacedMatch::FindBody("Boris") : *FindBot(outBoard.ReadNumber("target"));
		const auto runFor = [&](double inSeconds) {
			const double end = engine::Time::Now() + inSeconds;
			RunFramesUntil(
			    [&] {
				    RenderAllCharacters();
				    client.LookAt(MiddleOf(target, aim.Part) + SeenPlace(aim.Before));
				    return engine::Time::Now() > end;
			    },
			    2.0 * inSeconds);
		};
		runFor(1.0);
		Refill(*client.Body());
		for (int shots = 0; shots < SHOTS_AT_ONE;)
		{
			const int rounds = RifleOf(client.Body())->WeaponItem()->AmmoCount();
			client.Hold(engine::KeyCode::MouseLeft);
			runFor(0.05);
			client.Release(engine::KeyCode::MouseLeft);
			runFor(0.7);
			shots += std::max(rounds - RifleOf(client.Body())->WeaponItem()->AmmoCount(), 0);
		}
		outBoard.Write(aim.Name + std::string(" is shot"), "");
	}
	EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("counted"); }, 20.0));
}

void StandAndLook(const Board& inBoard)
{
	ScriptedClient& client = PlacedMatch::Join(inBoard, "Boris", "port");
	for (float side = 0.02f;; side = -side)
	{
		const auto aim = std::find_if(std::rbegin(AIMS), std::rend(AIMS),
		                              [&](const Aim& inAim) { return inAim.IsPlayers && inBoard.Has(inAim.Name); });
		// Turns a little all the time: idle players are kicked.
		client.LookAt((aim != std::rend(AIMS) ? ViewOf(*aim) : ALLEY) + Vector3(side, 0.0f, side));
		RunFrames(1.0);
	}
}

class AimedShotsTest : public testing::TestWithParam<NetworkCondition>
{
};

} // namespace

TEST_P(AimedShotsTest, ShotsHitMovingBotsDespiteLatencyAndLoss)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) { RunRange(outBoard, GetParam()); });
	processes.AddHelper(
	    "relay", [](Board& outBoard) { LossyRelay{.Delay = GetParam().Delay, .Loss = GetParam().Loss}.Run(outBoard); });
	processes.Add("Anna", ShootAtChest);
	processes.Run();
}

TEST(AimedHeadShotsTest, ShotsHitTheVisiblePartOfTheTarget)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", CountAimedShots);
	processes.Add("Anna", ShootWhatIsSeen);
	processes.AddHelper("Boris", [](Board& outBoard) { StandAndLook(outBoard); });
	processes.Run();
}

INSTANTIATE_TEST_SUITE_P(Networks, AimedShotsTest,
                         testing::Values(NetworkCondition{"Direct", 0.0, 0.0, 0.95},
                                         NetworkCondition{"Usual", 0.04, 0.0, 0.95},
                                         NetworkCondition{"Bad", 0.15, 0.05, 0.9}),
                         [](const auto& inInfo) { return std::string(inInfo.param.Name); });
