#pragma once

#include "apps/scripted/ScriptedClient.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioOutput.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/NullAudioDevice.h"
#include "engine/audio/SoundEvent.h"
#include "engine/core/Scene.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/net/NetEntity.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/NetworkingEventSupport.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/net/schema/CharacterStates.h"
#include "game/player/viewmodel/WeaponController.h"
#include "game/player/viewmodel/WeaponSelector.h"
#include "game/weapons/bullets/ThrowingKnifeBullet.h"
#include "game/weapons/explosives/GrenadeBullet.h"
#include "tests/support/PlacedMatch.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

#include <cmath>
#include <map>
#include <memory>
#include <string>
#include <utility>

// What one process observes of Anna: how often she has performed each action, and her state. Written to the board as
// "server shots" or "Boris weapon", so that tests can compare the processes.
class Tally
{
public:
	Tally(Board& outBoard, std::string inWitness) : m_Board(outBoard), m_Witness(std::move(inWitness)) {}

	// Clients count her shots by their sound, the server by her ammunition.
	void Listen()
	{
		engine::AudioOutput::SetDevice(std::make_unique<engine::NullAudioDevice>());
		engine::AudioOutput::OnPlayback.Add([this](const engine::SoundEvent& inEvent) {
			if (inEvent.IsBeginning() && inEvent.Clip.Name().ends_with("_shot") && IsNearAnna(inEvent.Source))
			{
				Count("shots");
			}
		});
	}

	void Count(const std::string& inWhat) { Tell(inWhat, ++m_Counts[inWhat]); }

	void LookAfterFrame()
	{
		const engine::SceneObject* body = PlacedMatch::FindBody("Anna");
		if (body == nullptr)
		{
			return;
		}
		CountBeginning("jumps", body->Position().Y > 0.3f);
		Tell("x", body->Position().X);
		Tell("z", body->Position().Z);
		const HumanStatus* health = body->GetComponent<PlayerGameData>()->HumanState();
		Tell("health", health != nullptr ? std::round(health->ActualHP()) : 0.0);
		CountThrown<GrenadeBullet>();
		CountThrown<ThrowingKnifeBullet>();
		const auto* entity = NetworkingEventSupport::GetNetEntityFromTransform(body);
		if (entity != nullptr && entity->IsControllerOrOwner())
		{
			LookAtHands(*body->GetComponent<PlayerGameData>());
		}
		else if (entity != nullptr)
		{
			LookFromOutside(*entity->State<IB_PlayerState>());
		}
	}

private:
	struct Flight
	{
		engine::Vector3 Place;
		bool LeavesHer = false;
	};

	void Tell(const std::string& inWhat, double inValue) { m_Board.Write(m_Witness + " " + inWhat, inValue); }

	void CountBeginning(const std::string& inWhat, bool inIsSo)
	{
		if (inIsSo && !std::exchange(m_IsSo[inWhat], inIsSo))
		{
			Count(inWhat);
		}
		m_IsSo[inWhat] = inIsSo;
	}

	// For her own client and the server, which simulate her weapons.
	void LookAtHands(const PlayerGameData& inAnna)
	{
		const WeaponSelector* selector = inAnna.WeaponSelector();
		const WeaponController* weapon = selector != nullptr ? selector->GetCurrentWeaponController() : nullptr;
		const HumanStatus* health = inAnna.HumanState();
		Tell("dead", health != nullptr && health->IsDeath());
		Tell("aims", inAnna.IsAiming());
		Tell("runs", inAnna.IsSprinting());
		Tell("weapon", weapon != nullptr ? static_cast<int>(weapon->m_WeaponID) : 0);
		const WeaponItem* item = weapon != nullptr ? weapon->WeaponItem().get() : nullptr;
		const int rounds = item != nullptr ? item->AmmoCount() : 0;
		if (m_Witness != "server")
		{
			CountBeginning("reloads", inAnna.IsReloading());
		}
		else if (item != nullptr && item == m_Weapon && rounds != m_Rounds)
		{
			const bool isFull = rounds > m_Rounds && rounds == item->MagazineCapacity;
			Count(rounds == m_Rounds - 1 ? "shots" : isFull ? "reloads" : "other changes");
		}
		m_Weapon = item;
		m_Rounds = rounds;
		Tell("rounds", rounds);
	}

	void LookFromOutside(const IB_PlayerState& inState)
	{
		Tell("dead", inState.IsDeath());
		Tell("aims", inState.Aim());
		Tell("runs", inState.Run());
		CountBeginning("reloads", inState.Reload());
		Tell("weapon", inState.WeaponID());
	}

	// Counts projectiles that begin to fly near her. A knife may stick there until it is thrown again.
	template <class Thing>
	void CountThrown()
	{
		for (const Thing* thing : engine::FindComponents<Thing>(true))
		{
			Flight& flight = m_Flights[thing];
			const engine::Vector3 place = thing->Holder().Position();
			const bool flies = thing->Holder().IsActive() && engine::Distance(flight.Place, place) > 0.01f;
			const bool leavesHer = flies && IsNearAnna(thing);
			if (leavesHer && !flight.LeavesHer)
			{
				Count("throws");
			}
			flight = {place, leavesHer};
		}
	}

	static bool IsNearAnna(const engine::Component* inThing)
	{
		constexpr float NEAR = 6.0f;
		engine::SceneObject* body = PlacedMatch::FindBody("Anna");
		return inThing != nullptr && body != nullptr &&
		       (&inThing->Holder().Root() == &body->Root() ||
		        engine::Distance(inThing->Holder().Position(), body->Position()) < NEAR);
	}

	Board& m_Board;
	std::string m_Witness;
	std::map<std::string, int> m_Counts;
	std::map<std::string, bool> m_IsSo;
	std::map<const void*, Flight> m_Flights;
	const WeaponItem* m_Weapon = nullptr;
	int m_Rounds = 0;
};

// Runs the client of Boris, who looks around at that place and counts until "done" is on the board.
inline void StandBy(Board& outBoard, const engine::Vector3& inPlace)
{
	ScriptedClient& client = PlacedMatch::Join(outBoard, "Boris");
	ASSERT_TRUE(
	    RunFramesUntil([&] { return outBoard.Has("placed") && PlacedMatch::FindBody("Anna") != nullptr; }, 60.0));
	Tally tally(outBoard, "Boris");
	tally.Listen();
	const auto look = [&] {
		tally.LookAfterFrame();
		// Idle players are kicked.
		const auto aside = 5.0f * static_cast<float>(std::sin(engine::Time::Now()));
		client.LookAt(inPlace + engine::Vector3(aside, 1.0f, 0.0f));
		return outBoard.Has("done");
	};
	EXPECT_TRUE(RunFramesUntil(look, 1e6));
}
