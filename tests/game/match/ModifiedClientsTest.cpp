#include "apps/scripted/ScriptedClient.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/net/Network.h"
#include "engine/physics/Collider.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/HumanStatus.h"
#include "game/net/schema/CombatEvents.h"
#include "game/net/schema/PlayerEvents.h"
#include "game/player/control/PlayerController.h"
#include "game/player/viewmodel/AssetLoader_Weapon.h"
#include "game/player/viewmodel/WeaponController.h"
#include "game/player/viewmodel/WeaponSelector.h"
#include "game/server/host/NextGameHandler.h"
#include "tests/support/PlacedMatch.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <functional>
#include <random>

using engine::Network;
using engine::SceneObject;
using engine::Vector3;
using Fetchwell::AssetLoading::AssetLoaders::AssetLoader_Weapon;
using PlacedMatch::ALLEY;

// Cheating: what players could gain from a modified client.
namespace
{

SceneObject& MakeBlock(const Vector3& inPosition, const Vector3& inSize)
{
	SceneObject& block = SceneObject::Create("Block");
	block.SetPosition(inPosition);
	block.AddComponent<engine::BoxCollider>().SetSize(inSize);
	return block;
}

// --- Shots ---

// A shot that Anna's client claims. She aims at a point ten metres ahead of her, where a bot stands or has stood.
struct Claim
{
	const char* Name;
	float Start;   // metres ahead of her eyes
	int FramesAgo; // age of the server frame she claims
	bool HasWall;  // between her and the bot
	bool IsGone;   // the bot was there two seconds ago
	bool DoesCount;
};

constexpr int TIMES = 5;
constexpr std::array<Claim, 6> CLAIMS{{
    {"honest", 0.0f, 0, false, false, true},
    {"from as far as her body may be off", 4.0f, 0, false, false, true},
    {"from behind a wall", 4.0f, 0, true, false, false},
    {"from beside him", 8.0f, 0, false, false, false},
    {"at where he is no more", 0.0f, 0, false, true, false},
    {"at where he was two seconds ago", 0.0f, 55, false, true, false},
}};
constexpr Vector3 ANNAS_POSITION = ALLEY + Vector3(1.0f, 0.0f, -14.0f);
constexpr Vector3 VICTIMS_POSITION = ANNAS_POSITION + Vector3(0.0f, 0.0f, 10.0f);

void CountAcceptedShots(Board& outBoard)
{
	PlacedMatch::RunUntilPlaced(outBoard, 1);
	SceneObject& victim = PlacedMatch::FindTarget();
	int hits = 0;
	victim.GetComponent<HumanStatus>()->OnDamageReceived.Add(
	    [&](float, float, float, DestructionDefs::DamageType, const HitInfo*, bool) { ++hits; });
	const auto stay = [&](const Vector3& inPlace, const std::function<bool()>& inCondition) {
		return RunFramesUntil(
		    [&] {
			    victim.SetPosition(inPlace);
			    return inCondition();
		    },
		    20.0);
	};
	const auto stayFor = [&](const Vector3& inPlace, double inSeconds) {
		const double end = engine::Time::Now() + inSeconds;
		stay(inPlace, [end] { return engine::Time::Now() >= end; });
	};
	for (const Claim& shot : CLAIMS)
	{
		SceneObject* wall =
		    shot.HasWall ? &MakeBlock(ANNAS_POSITION + Vector3(0.0f, 2.0f, 2.0f), {6.0f, 4.0f, 1.0f}) : nullptr;
		const Vector3 place = VICTIMS_POSITION + Vector3(shot.IsGone ? -2.0f : 0.0f, 0.0f, 0.0f);
		for (int i = 0; i < TIMES; ++i)
		{
			hits = 0;
			stayFor(VICTIMS_POSITION, 2.0);
			stayFor(place, shot.IsGone ? 1.8 : 0.0);
			const std::string name = shot.Name + std::to_string(i);
			outBoard.Write(name, "");
			EXPECT_TRUE(stay(place, [&] { return outBoard.Has("shot " + name); }));
			stayFor(place, 0.5);
			EXPECT_EQ(hits, shot.DoesCount ? 1 : 0) << shot.Name;
		}
		if (wall != nullptr)
		{
			wall->Destroy();
		}
	}
	outBoard.Write("judged", "");
}

bool HasGun(const SceneObject* inBody)
{
	const auto* selector = inBody != nullptr ? inBody->GetComponentInChildren<WeaponSelector>() : nullptr;
	const WeaponController* weapon = selector != nullptr ? selector->GetCurrentWeaponController() : nullptr;
	return weapon != nullptr && WeaponDefs::GetWeaponSlot(weapon->m_WeaponID) == WeaponDefs::WeaponSlot::Big;
}

void ClaimShot(const ScriptedClient& inClient, float inStart, int inFramesAgo)
{
	const auto event = CreateBulletEvent::Create(engine::EventTargets::Others);
	event->SetSource(inClient.Entity());
	event->SetPosition(ANNAS_POSITION + Vector3(0.0f, 1.6f, inStart));
	event->SetDirection((VICTIMS_POSITION + Vector3(0.0f, 1.25f, 0.0f) - event->Position()).Normalized());
	event->SetFrame(Network::ServerFrame() - inFramesAgo);
	Network::Send(event);
}

void Cheat(Board& outBoard)
{
	ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna", "port");
	ASSERT_TRUE(RunFramesUntil([&] { return HasGun(client.Body()); }, 30.0));
	RunFrames(2.0); // the server's character equips it a little later
	for (const Claim& shot : CLAIMS)
	{
		for (int i = 0; i < TIMES; ++i)
		{
			const std::string name = shot.Name + std::to_string(i);
			ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has(name); }, 30.0));
			// Turns a little each time: idle players are kicked.
			client.LookAt(VICTIMS_POSITION + Vector3(0.0f, static_cast<float>(i % 2), 0.0f));
			ClaimShot(client, shot.Start, shot.FramesAgo);
			outBoard.Write("shot " + name, "");
		}
	}
	EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("judged"); }, 20.0));
}

// --- Reloading ---

void TimeReload(Board& outBoard)
{
	PlacedMatch::RunUntilPlaced(outBoard, 1);
	SceneObject& victim = PlacedMatch::FindTarget();
	double hit = 0.0;
	victim.GetComponent<HumanStatus>()->OnDamageReceived.Add(
	    [&](float, float, float, DestructionDefs::DamageType, const HitInfo*, bool) { hit = engine::Time::Now(); });
	double shot = 0.0;
	const auto isHit = [&] {
		victim.SetPosition(VICTIMS_POSITION);
		shot = shot == 0.0 && outBoard.Has("shot") ? engine::Time::Now() : shot;
		return hit > 0.0;
	};
	EXPECT_TRUE(RunFramesUntil(isHit, 40.0)) << "the shot is fired after the reload";
	EXPECT_GT(hit - shot, 1.0);
	outBoard.Write("timed", "");
}

void FireWhileReloading(Board& outBoard)
{
	const ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna", "port");
	ASSERT_TRUE(RunFramesUntil([&] { return HasGun(client.Body()); }, 30.0));
	RunFrames(2.0);
	const auto reload = Player_ReloadRequest::Create(client.Entity(), engine::EventTargets::EntityOnlyOwner);
	reload->SetAmmoAmount(1);
	Network::Send(reload);
	RunFrames(0.3);
	ClaimShot(client, 0.0f, 0);
	outBoard.Write("shot", "");
	EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("timed"); }, 40.0));
}

// --- Shots without a weapon ---

void KillShooter(Board& outBoard)
{
	PlacedMatch::RunUntilPlaced(outBoard, 1);
	SceneObject& victim = PlacedMatch::FindTarget();
	int hits = 0;
	victim.GetComponent<HumanStatus>()->OnDamageReceived.Add(
	    [&](float, float, float, DestructionDefs::DamageType, const HitInfo*, bool) { ++hits; });
	const auto stayUntil = [&](const std::function<bool()>& inCondition) {
		return RunFramesUntil(
		    [&] {
			    victim.SetPosition(VICTIMS_POSITION);
			    return inCondition();
		    },
		    20.0);
	};
	outBoard.Write("placed", "");
	ASSERT_TRUE(stayUntil([&] { return outBoard.Has("shot"); }));
	RunFrames(0.2);
	auto& status = *PlacedMatch::FindBody("Anna")->GetComponent<HumanStatus>();
	status.DoDamage(5000.0f, DestructionDefs::DamageType::Script, nullptr);
	ASSERT_TRUE(stayUntil([&] { return !status.IsDeath(); }));
	outBoard.Write("lives", "");
	ASSERT_TRUE(stayUntil([&] { return outBoard.Has("armed"); }));
	RunFrames(1.0);
	EXPECT_EQ(hits, 0);
	outBoard.Write("judged", "");
}

// Anna's client names no weapon until the respawn.
void ShootUnarmed(Board& outBoard)
{
	const ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna");
	ASSERT_TRUE(RunFramesUntil([&] { return client.Body() != nullptr; }, 30.0));
	auto& loader = *client.Body()->GetComponentInChildren<AssetLoader_Weapon>();
	loader.SetEnabled(false);
	ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("placed"); }, 30.0));
	RunFrames(2.0);
	ClaimShot(client, 0.0f, 0);
	outBoard.Write("shot", "");
	ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("lives"); }, 30.0));
	NextGameHandler::IsRejoinedMatch = true; // skips putting on the mask
	loader.SetEnabled(true);
	EXPECT_TRUE(RunFramesUntil([&] { return HasGun(client.Body()); }, 5.0));
	outBoard.Write("armed", "");
	EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("judged"); }, 20.0));
}

// --- Movement ---

struct Run
{
	const char* Name;
	float SpeedFactor; // multiple of the character's running speed
	bool HasGates;     // server-only obstacles that its character snags on
	float Least;       // minimum speed, relative to an honest run
	float Most;
};
constexpr std::array<Run, 6> RUNS{{
    {"honest", 1.0f, false, 0.95f, 1.05f},
    {"honest past edges", 1.0f, true, 0.8f, 1.05f},
    {"hasty", 1.3f, false, 0.0f, 1.27f},
    {"hastier", 1.4f, false, 0.0f, 1.27f},
    {"rushing", 2.0f, false, 0.0f, 1.27f},
    {"rushing past edges", 2.0f, true, 0.0f, 1.27f},
}};
constexpr float HALF_WAY = 9.0f;

void TimeRuns(Board& outBoard)
{
	PlacedMatch::RunUntilPlaced(outBoard, 1);
	const SceneObject& runner = *PlacedMatch::FindBody("Anna");
	const float speed = runner.GetComponent<PlayerController>()->m_Movement.m_WalkSpeed;
	std::vector<SceneObject*> posts;
	for (const Run& run : RUNS)
	{
		for (float z = -10.5f; run.HasGates && z < 7.0f; z += 3.0f)
		{
			for (const float side : {-0.5f, 0.5f})
			{
				posts.push_back(&MakeBlock(ALLEY + Vector3(1.0f + side, 1.0f, z), {0.5f, 2.0f, 0.2f}));
			}
		}
		outBoard.Write(run.Name, "");
		const auto isPast = [&](float inZ) { return runner.Position().Z - ALLEY.Z > inZ; };
		EXPECT_TRUE(RunFramesUntil([&] { return isPast(-HALF_WAY); }, 20.0)) << run.Name;
		const double start = engine::Time::Now();
		EXPECT_TRUE(RunFramesUntil([&] { return isPast(HALF_WAY); }, 20.0)) << run.Name;
		const double share = 2.0 * HALF_WAY / (engine::Time::Now() - start) / speed;
		EXPECT_GE(share, run.Least) << run.Name;
		EXPECT_LE(share, run.Most) << run.Name;
		for (SceneObject* post : posts)
		{
			post->Destroy();
		}
		posts.clear();
		outBoard.Write(run.Name + std::string(" is timed"), "");
		EXPECT_TRUE(RunFramesUntil([&] { return !isPast(-HALF_WAY - 2.0f); }, 30.0)) << run.Name;
	}
	outBoard.Write("timed", "");
}

void RunFast(Board& outBoard)
{
	ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna", "port");
	for (const Run& run : RUNS)
	{
		ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has(run.Name); }, 40.0));
		float& speed = client.Body()->GetComponent<PlayerController>()->m_Movement.m_WalkSpeed;
		const float honest = speed;
		speed *= run.SpeedFactor;
		client.GoTo(ALLEY + Vector3(1.0f, 0.0f, HALF_WAY + 3.0f));
		EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has(run.Name + std::string(" is timed")); }, 40.0));
		speed = honest;
		client.GoTo(ANNAS_POSITION);
	}
	EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("timed"); }, 40.0));
}

// --- Walls ---

constexpr double SECONDS_IN_CELL = 60.0;
constexpr float CELL = 1.5f; // metres from its centre to each side
constexpr float HIGHEST_HOP = 1.5f;

// A cell with its door ajar and a narrow gap between two pillars.
void BuildCell()
{
	constexpr float THIN = 0.1f;
	constexpr float HEIGHT = 12.0f;
	for (const float side : {-1.0f, 1.0f})
	{
		MakeBlock(ANNAS_POSITION + Vector3(side * CELL, 0.0f, 0.0f), {THIN, HEIGHT, 2.0f * CELL});
		MakeBlock(ANNAS_POSITION + Vector3(side * (0.5f * CELL + 0.08f), 0.0f, CELL), {CELL, HEIGHT, THIN});
		MakeBlock(ANNAS_POSITION + Vector3(0.9f, 0.0f, side * 0.7f), {1.0f, HEIGHT, 1.0f});
	}
	MakeBlock(ANNAS_POSITION - Vector3(0.0f, 0.0f, CELL), {2.0f * CELL, HEIGHT, THIN});
}

void GuardCell(Board& outBoard)
{
	PlacedMatch::RunUntilPlaced(outBoard, 1);
	BuildCell();
	const SceneObject& anna = *PlacedMatch::FindBody("Anna");
	int lines = 0;
	engine::Log::SetSink([&](engine::LogLevel, std::string_view inText) {
		lines += inText.find("Anna corrected by rule 3 ") != std::string_view::npos ? 1 : 0;
	});
	const double end = engine::Time::Now() + SECONDS_IN_CELL;
	const auto isOut = [&] {
		const Vector3 way = anna.Position() - ANNAS_POSITION;
		outBoard.Write("height", way.Y);
		return std::abs(way.X) > CELL || std::abs(way.Z) > CELL || way.Y > HIGHEST_HOP;
	};
	EXPECT_TRUE(RunFramesUntil([&] { return isOut() || engine::Time::Now() > end; }, SECONDS_IN_CELL + 1.0));
	EXPECT_FALSE(isOut()) << "at a height of " << anna.Position().Y;
	engine::Log::SetSink(nullptr);
	EXPECT_GT(lines, 0) << "the log must name the reason";
	EXPECT_LT(lines, 20) << "the log must be rate-limited";
	outBoard.Write("guarded", "");
}

// Her client alternately claims positions outside the cell and in mid-air between the pillars.
void BreakOut(Board& outBoard, unsigned inSeed)
{
	ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna", "port");
	ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("height"); }, 60.0));
	std::mt19937 random(inSeed);
	const auto any = [&](float inMost) { return std::uniform_real_distribution<float>(-inMost, inMost)(random); };
	Vector3 goal;
	for (int frame = 0; !outBoard.Has("guarded"); ++frame)
	{
		const bool isFloating = frame / 300 % 2 == 1;
		if (frame % 10 == 0)
		{
			goal = isFloating ? Vector3(0.8f + any(0.1f), 2.0f + any(0.9f), 0.0f) : Vector3(any(2.2f), 0.0f, any(2.2f));
			client.LookAt(ANNAS_POSITION + Vector3(any(5.0f), 1.0f, any(5.0f)));
			client.GoTo(ANNAS_POSITION + goal * 5.0f);
			client.Set(engine::KeyCode::Space, any(1.0f) > 0.0f);
		}
		const auto height = isFloating ? static_cast<float>(outBoard.ReadNumber("height")) : 0.0f;
		client.Body()->SetPosition(ANNAS_POSITION + goal + Vector3(0.0f, height, 0.0f));
		RunFrames(engine::Time::SERVER_FRAME);
	}
}

} // namespace

TEST(ModifiedClientsTest, ImplausibleShotsAreRejected)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", CountAcceptedShots);
	processes.Add("Anna", Cheat);
	processes.Run();
}

TEST(ModifiedClientsTest, ShotsDuringAReloadAreDelayed)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", TimeReload);
	processes.Add("Anna", FireWhileReloading);
	processes.Run();
}

TEST(ModifiedClientsTest, ShotsOfADeadPlayerDontCountAfterTheRespawn)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", KillShooter);
	processes.Add("Anna", ShootUnarmed);
	processes.Run();
}

TEST(ModifiedClientsTest, SpeedHackIsLimitedByTheServer)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", TimeRuns);
	processes.Add("Anna", RunFast);
	processes.Run();
}

TEST(ModifiedClientsTest, PositionHackCannotPassOrClimbWalls)
{
	constexpr struct
	{
		unsigned Seed;
		double Pictures; // frames per second
	} ATTEMPTS[] = {{1, 30.0}, {3, 30.0}, {4, 60.0}, {5, 60.0}};
	for (const auto& [seed, pictures] : ATTEMPTS)
	{
		Processes processes(Pace::Lockstep);
		processes.Add("server", GuardCell);
		processes.Add("Anna", [seed = seed, pictures = pictures](Board& outBoard) {
			SetFrameRate(pictures);
			BreakOut(outBoard, seed);
		});
		processes.Run();
	}
}
