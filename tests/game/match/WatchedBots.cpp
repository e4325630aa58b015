#include "tests/game/match/WatchedBots.h"

#include "apps/scripted/ScriptedClient.h"
#include "engine/animation/Animator.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/net/NetEntity.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/ai/framework/BrainManager_Component.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/NetworkingEventSupport.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/net/entities/combat/NetHumanState.h"
#include "game/weapons/holders/Weapon3PVManipulatorWithLoader.h"
#include "game/weapons/thirdperson/ShooterBase3PV.h"
#include "tests/support/PlacedMatch.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <string>
#include <vector>

using engine::SceneObject;
using Fetchwell::AssetLoading::AssetLoaders::Weapon3PVManipulatorWithLoader;

namespace
{

constexpr const char* GESTURES[] = {"Reload", "Grenade", "Aim", "Crouch", "Run"};

// Visible properties of a bot, by name.
using Looks = std::map<std::string, double>;

double GestureOf(const engine::Animator& inAnimator, const std::string& inName)
{
	return inName == "Grenade" ? inAnimator.GetInteger(inName) : inAnimator.GetBool(inName) ? 1.0 : 0.0;
}

// The properties that every process knows.
Looks LookAt(const SceneObject& inBot)
{
	Looks looks{{"height", inBot.Position().Y}, {"x", inBot.Position().X}, {"z", inBot.Position().Z}};
	if (const auto* animator = inBot.GetComponentInChildren<engine::Animator>())
	{
		for (const char* gesture : GESTURES)
		{
			looks[gesture] = GestureOf(*animator, gesture);
		}
	}
	return looks;
}

// What clients should see, according to the server, which renders nothing itself.
Looks WhatShouldBeSeen(const SceneObject& inBot)
{
	Looks looks = LookAt(inBot);
	const auto& hands = *inBot.GetComponent<Weapon3PVManipulatorWithLoader>();
	looks["gun"] = static_cast<int>(hands.WeaponToUse());
	// The brain withdraws its request before the gun is loaded.
	looks["Reload"] = hands.IsReloading() ? 1.0 : looks["Reload"];
	looks["guns"] = 1.0;
	looks["is visible"] = 1.0;
	looks["parts that dissolve"] = 0.0;
	looks["parts without an outline"] = 0.0;
	return looks;
}

Looks WhatIsSeen(const SceneObject& inBot)
{
	Looks looks = LookAt(inBot);
	bool isHeavy = false;
	for (const ShooterBase3PV* gun : inBot.GetComponentsInChildren<ShooterBase3PV>())
	{
		const auto parts = gun->Holder().GetComponentsInChildren<engine::Renderer>();
		if (std::ranges::any_of(parts, &engine::Renderer::IsEnabled))
		{
			looks["gun"] = static_cast<int>(gun->WeaponID());
			looks["guns"] += 1.0;
			isHeavy |= WeaponDefs::IsHeavyUnitsWeapon(gun->WeaponID());
		}
	}
	if (isHeavy)
	{
		// The animator is that of the hidden normal body, which isn't updated.
		for (const char* gesture : GESTURES)
		{
			looks.erase(gesture);
		}
	}
	looks["is visible"] = looks["parts that dissolve"] = looks["parts without an outline"] = 0.0;
	for (const engine::Renderer* part : inBot.GetComponentsInChildren<engine::Renderer>())
	{
		const std::string& name = part->Holder().Name();
		const bool isBody = name == "Body" && part->IsEnabled();
		const auto cloth = part->SharedMaterial();
		looks["is visible"] = isBody ? 1.0 : looks["is visible"];
		looks["parts that dissolve"] += name == "Dissolving" ? 1.0 : 0.0;
		looks["parts without an outline"] += isBody && !(cloth && cloth->HasProperty("_OutlineColor")) ? 1.0 : 0.0;
	}
	return looks;
}

using Bots = std::map<std::string, const SceneObject*>;

// By names that all processes share. Leaves out dead bots, and those that came back less than three seconds ago, whose
// look may still be changing.
Bots LivingBots()
{
	constexpr double SECONDS_TO_RETURN = 3.0;
	static std::map<std::string, double> since;
	Bots bots;
	for (const NetHumanState* bot : engine::FindComponents<NetHumanState>())
	{
		const SceneObject* body = NetworkingEventSupport::GetSceneObjectFromNetEntity(&bot->Entity());
		const std::string name = "bot " + std::to_string(bot->Entity().Id());
		if (body == nullptr || body->GetComponent<HumanStatus>()->IsDeath())
		{
			since.erase(name);
		}
		else if (engine::Time::Now() - since.try_emplace(name, engine::Time::Now()).first->second > SECONDS_TO_RETURN)
		{
			bots[name] = body;
		}
	}
	return bots;
}

// --- On the server ---

void KillRandomBot(engine::RandomSource& outRandom, const Bots& inBots)
{
	if (!inBots.empty())
	{
		const auto victim = std::next(inBots.begin(), outRandom.Range(0, static_cast<int>(inBots.size())));
		victim->second->GetComponent<HumanStatus>()->DoDamage(5000.0f, DestructionDefs::DamageType::Script, nullptr);
	}
}

void RunFight(Board& outBoard, std::uint64_t inSeed, double inSeconds)
{
	PlacedMatch::RunUntilPlaced(outBoard, 2);
	for (const char* player : {"Anna", "Boris"})
	{
		for (ObjectStatus* part : PlacedMatch::FindBody(player)->GetComponentsInChildren<ObjectStatus>(true))
		{
			part->m_RemoveHPSPWhenDamaged = false;
		}
	}
	BrainManager_Component::Instance()->StartBrainTicking();
	outBoard.Write("placed", "");
	engine::RandomSource random(inSeed);
	double nextDeath = 0.0;
	const auto fight = [&] {
		GameModeBase& mode = *GameManager::Instance()->GameMode();
		mode.SetSecondsLeft(170);
		const Bots bots = LivingBots();
		if (engine::Time::Now() > nextDeath)
		{
			nextDeath = engine::Time::Now() + random.Range(1.0f, 7.0f);
			KillRandomBot(random, bots);
		}
		for (const auto& [name, body] : bots)
		{
			for (const auto& [what, value] : WhatShouldBeSeen(*body))
			{
				outBoard.Write(name + " " + what, value);
			}
		}
		return !mode.IsRound(); // ends early once all safes are open
	};
	RunFramesUntil(fight, inSeconds);
	outBoard.Write("done", "");
}

// --- Watching clients ---

// Reports differences from the server that last longer than the latency explains.
class MismatchTracker
{
public:
	void Check(const std::string& inWhat, double inSeen, double inTrue)
	{
		constexpr double MAX_MISMATCH_SECONDS = 2.0;
		constexpr double NEAR = 1.5;
		constexpr double MAX_FRAME_SECONDS = 0.2;
		if (std::abs(inSeen - inTrue) < (IsPlace(inWhat) ? NEAR : 0.5))
		{
			m_Mismatches.erase(inWhat);
			return;
		}
		const double now = engine::Time::Now();
		Mismatch& mismatch = m_Mismatches[inWhat];
		// After a gap, for instance a death, the time starts again.
		mismatch.Since = now - mismatch.Last > MAX_FRAME_SECONDS ? now : mismatch.Since;
		mismatch.Last = now;
		if (now - mismatch.Since > MAX_MISMATCH_SECONDS)
		{
			ADD_FAILURE() << "For " << MAX_MISMATCH_SECONDS << " s " << inWhat << " has been " << inSeen
			              << ", where the server had " << inTrue << ", at " << now << " s";
			mismatch.Since = 1e9; // report it only once
		}
	}

private:
	static bool IsPlace(const std::string& inWhat)
	{
		return inWhat.ends_with(" x") || inWhat.ends_with(" z") || inWhat.ends_with(" height");
	}

	struct Mismatch
	{
		double Since = 0.0;
		double Last = -1.0;
	};
	std::map<std::string, Mismatch> m_Mismatches;
};

void WatchFight(Board& outBoard, const std::string& inName)
{
	ScriptedClient& client = PlacedMatch::Join(outBoard, inName);
	RunFramesUntilWritten(outBoard, "placed", 60.0);
	MismatchTracker mismatches;
	const auto look = [&] {
		for (const auto& [name, body] : LivingBots())
		{
			for (const auto& [what, value] : WhatIsSeen(*body))
			{
				const std::string key = name + " " + what;
				mismatches.Check(key, value, outBoard.Has(key) ? outBoard.ReadNumber(key) : value);
			}
		}
		// Idle players are kicked.
		const auto sway = 5.0f * static_cast<float>(std::sin(engine::Time::Now()));
		client.LookAt(PlacedMatch::ALLEY + engine::Vector3(sway, 1.0f, 0.0f));
		return outBoard.Has("done");
	};
	EXPECT_TRUE(RunFramesUntil(look, 1e6));
}

} // namespace

void WatchBots(std::uint64_t inSeed, double inSeconds)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [&](Board& outBoard) { RunFight(outBoard, inSeed, inSeconds); });
	for (const std::string name : {"Anna", "Boris"})
	{
		processes.Add(name, [name](Board& outBoard) { WatchFight(outBoard, name); });
	}
	processes.Run(3600.0);
}
