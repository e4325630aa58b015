#include "game/net/entities/player/CheatWatcher.h"

#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "engine/net/InterpolationClock.h"
#include "engine/net/Network.h"
#include "game/defs/items/ItemFactory.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/net/NetworkSetUp.h"
#include "tests/support/LocalNetwork.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <limits>

using WeaponDefs::WeaponID;

namespace
{

// Returns how many shots the server accepts at inHaste times the weapon's fire rate. inNameFrame returns the frame that
// the client names; it is called once per frame.
int CountAccepted(WeaponID inWeapon, float inHaste,
                  const std::function<int()>& inNameFrame = &engine::Network::ServerFrame)
{
	const std::shared_ptr<WeaponItem> item = ItemFactory::Weapons::CreateWeapon(inWeapon, 1, "", 0);
	FireCheatWatcher watcher;
	const int pellets = std::max<int>(item->Pellets, 1);
	int accepted = 0;
	float due = 0.0f;
	for (int frame = 0; frame < 300; ++frame)
	{
		engine::Frame::Run(engine::Time::SERVER_FRAME);
		const int named = inNameFrame();
		due += item->RoundsPerMinute / 60.0f / 30.0f * inHaste;
		for (; due >= 1.0f; due -= 1.0f)
		{
			for (int i = 0; i < pellets; ++i)
			{
				FireCheatWatcherHolder shot;
				shot.m_ServerFrame = named;
				shot.m_WeaponItem = item;
				accepted += watcher.IsEventValid(shot) ? 1 : 0;
			}
		}
	}
	return accepted / pellets;
}

// Runs on a server, because the checks use its frame numbers.
void CheckLimits(Board& outBoard)
{
	SetUpNetwork();
	LocalNetwork::StartServer(outBoard);
	for (const WeaponID weapon :
	     {WeaponID::M16, WeaponID::Vesper11, WeaponID::Glock, WeaponID::SPAS12, WeaponID::Kestrel77})
	{
		SCOPED_TRACE(static_cast<int>(weapon));
		const int honest = CountAccepted(weapon, 1.0f);
		const float pace = ItemFactory::Weapons::CreateWeapon(weapon, 1, "", 0)->RoundsPerMinute;
		EXPECT_GE(honest, static_cast<int>(pace / 6.0f) - 1) << "all legitimate shots are accepted";
		EXPECT_LT(CountAccepted(weapon, 3.0f), honest * 3 / 2);
		EXPECT_EQ(CountAccepted(weapon, 1.0f, [] { return engine::Network::ServerFrame() + 40; }), 0)
		    << "the time is in the future";
		// While packets are missing, the client's picture stands still.
		engine::InterpolationClock clock;
		const auto nameWithGaps = [&clock] {
			constexpr int LATENCY = 4; // frames, both ways together
			constexpr int GAP = 6;
			const int frame = engine::Network::ServerFrame();
			clock.Advance(1.0);
			if (frame % 30 >= GAP)
			{
				clock.HandleArrival(frame - LATENCY);
			}
			return static_cast<int>(std::lround(clock.Draw()));
		};
		EXPECT_EQ(CountAccepted(weapon, 1.0f, nameWithGaps), honest) << "with gaps in the connection";
	}
	// Shots with forged frame numbers must not use up the allowance of honest ones.
	const std::shared_ptr<WeaponItem> item = ItemFactory::Weapons::CreateWeapon(WeaponID::M16, 1, "", 0);
	FireCheatWatcher watcher;
	for (int i = 0; i < 100; ++i)
	{
		EXPECT_FALSE(watcher.IsEventValid({{std::numeric_limits<int>::max()}, item}));
		EXPECT_FALSE(watcher.IsEventValid({{std::numeric_limits<int>::min()}, item}));
	}
	EXPECT_TRUE(watcher.IsEventValid({{engine::Network::ServerFrame()}, item}));
	// Speed hack: positions far ahead of the server's, with current and with old frame numbers.
	for (const int age : {0, 40})
	{
		RunCheatWatcher legs(25.0f, 7.7f);
		int steps = 0;
		for (int i = 0; i < 30; ++i)
		{
			engine::Frame::Run(engine::Time::SERVER_FRAME);
			steps += legs.IsEventValid({{engine::Network::ServerFrame() - age}, {2.9f, 0.0f, 0.0f}}) ? 1 : 0;
		}
		EXPECT_LT(steps, 15) << age << " frames old";
	}
	// A client that was corrected and is in the right place is accepted again, but may send no more commands than
	// others.
	RunCheatWatcher legs(25.0f, 7.7f);
	const auto step = [&legs](float inOffset) {
		return legs.IsEventValid({{engine::Network::ServerFrame()}, {inOffset, 0.0f, 0.0f}});
	};
	int steps = 0;
	for (; step(2.9f); ++steps)
	{
	}
	EXPECT_TRUE(step(0.0f));
	for (; step(0.0f); ++steps)
	{
	}
	EXPECT_LT(steps, 60) << "a second";
	// Clearing the watcher, as weapon switches do, must not allow more shots.
	int accepted = 0;
	for (int shot = 0; shot < 300; ++shot)
	{
		if (shot % 30 == 0)
		{
			watcher.Clear();
		}
		accepted += watcher.IsEventValid({{engine::Network::ServerFrame() - 31}, item}) ? 1 : 0;
	}
	EXPECT_LT(accepted, 35);
}

} // namespace

TEST(CheatWatcherTest, FireRateAndMovementAreLimited)
{
	Processes processes;
	processes.Add("server", CheckLimits);
	processes.Run();
}
