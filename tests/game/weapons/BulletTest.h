/*
 * Provides the shooting range with a pool of bullets and a statistics holder that writes down
 * events instead of counting them. Launch configures and activates a bullet, and Shoot also runs
 * frames until it has landed. Events end up in s_Counted, which outlives a test and is therefore
 * cleared by the fixture's constructor.
 */
#pragma once

#include "engine/core/ComponentType.h"
#include "game/core/pools/SceneObjectPool.h"
#include "game/defs/match/ScoreDefs.h"
#include "game/server/roster/ClientInfo.h"
#include "game/stats/records/MatchStatsHolder.h"

#include "tests/game/weapons/ShootingRange.h"

inline std::vector<ScoreDefs::EventType> s_Counted;

class StatsRecorderForBullets final : public MatchStatsHolder
{
public:
	// Doesn't call the base class, so a test sees the plain order of events and needs no connected
	// players.
	void UpdatePlayerCounters(const std::string&, ScoreDefs::EventType inEvent) override
	{
		s_Counted.push_back(inEvent);
	}
};
inline const engine::Registration<StatsRecorderForBullets> STATS_RECORDER_FOR_BULLETS("StatsRecorderForBullets");

// Tests rely on these numbers: damage falls from 40 at 10 m to 20 at 30 m.
constexpr BulletProperties RIFLE{.Speed = 100.0f,
                                 .MaxDistance = 100.0f,
                                 .DamageMax = 40.0f,
                                 .DamageMin = 20.0f,
                                 .FalloffDistanceMin = 10.0f,
                                 .FalloffDistanceMax = 30.0f,
                                 .CriticalDamageMultiplier = 2.0f};

class BulletTest : public ShootingRange
{
protected:
	BulletTest()
	{
		m_Pool = SceneObjectPool<Bullet>::CreatePool(2, {MakeTemplate("Shot", R"(
<Object name="Shot"><BulletWithEffect/><Object name="Trail"><TrailRenderer Length="0.1"/></Object></Object>)")});
		engine::SceneObject::Create("Book").AddComponent<StatsRecorderForBullets>();
		s_Counted.clear();
		RunFrame();
		RunFrame();
	}

	// Fires a bullet, along the z axis by default, and runs for a second.
	void Shoot(HumanStatus& inShooter, float inHeight, const engine::Vector3& inDirection = engine::Vector3::Forward(),
	           float inX = 0.0f)
	{
		Launch(inShooter, {inX, inHeight, 0.0f}, inDirection);
		// At 100 m/s, a second covers the whole range of 100 m.
		RunSeconds(1.0);
	}
	// inFrame is the server frame that the shooter saw (lag compensation).
	Bullet& Launch(HumanStatus& inShooter, const engine::Vector3& inFrom, const engine::Vector3& inDirection,
	               int inFrame = 0)
	{
		// The reference is to a pooled bullet, which may serve another shot once it is
		// deactivated. All properties are set before Activate starts the flight.
		Bullet& bullet = *m_Pool->Acquire();
		bullet.SetBulletPosition(inFrom, engine::Quaternion::LookRotation(inDirection));
		bullet.SetBulletProperties(RIFLE);
		bullet.SetWeaponID(WeaponDefs::WeaponID::M16);
		bullet.SetOwnerBrain(BrainOf(inShooter));
		bullet.SetClientInfo(std::make_shared<ClientInfo>(ClientInfo{inFrame}));
		bullet.Activate();
		return bullet;
	}

	std::shared_ptr<SceneObjectPool<Bullet>> m_Pool;
};
