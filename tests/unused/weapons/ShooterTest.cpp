#include "engine/audio/AudioClip.h"
#include "game/characters/health/HitInfo.h"
#include "game/defs/weapons/WeaponItemDescription.h"
#include "game/match/bots/Position.h"
#include "game/weapons/explosives/ExplosiveObject.h"
#include "unused/weapons/thirdperson/ChainsawShooter3PV.h"
#include "unused/weapons/thirdperson/ChargedShooter3PV.h"
#include "unused/weapons/thirdperson/UncommonShooters3PV.h"

#include "tests/game/weapons/ShooterTest.h"
#include "tests/game/weapons/ShootingRange.h"

using FireMode = ShooterComponent3PV::FireMode;

TEST_F(ShooterTest, ChainsawSpeedsUpAndCutsOnlyNearTargets)
{
	HumanStatus& owner = PutHuman(Side::Team1, {});
	HumanStatus& enemy = PutHuman(Side::Team2, {0.0f, 0.0f, 1.5f});
	auto& saw = PutGun<ChainsawShooter3PV>(owner, R"(ChainsawShooter3PV m_WeaponID="M16" m_BaseFireRate="0.1"
		m_StartingSound="shot" m_IdleLoopSound="shot" m_StoppingSound="shot" m_FleshMaterialSound="shot")");
	EXPECT_NEAR(CountHits(enemy, saw, 1.5), 9, 2);
	enemy.Holder().SetPosition({0.0f, 0.0f, 4.0f});
	EXPECT_EQ(CountHits(enemy, saw, 1.0), 0);
}

TEST_F(ShooterTest, NextArrowAppearsOnTheBowAfterAWhile)
{
	HumanStatus& owner = PutHuman(Side::Team1, {});
	HumanStatus& enemy = PutHuman(Side::Team2, {0.0f, 0.0f, 2.0f});
	auto& bow = PutGun<BowShooter3PV>(owner, R"(BowShooter3PV m_WeaponID="Glock" m_Projectile="Muzzle")");
	const engine::SceneObject& arrow = *bow.Holder().Find("Muzzle");
	EXPECT_EQ(CountHits(enemy, bow, 0.2), 1);
	EXPECT_FALSE(arrow.IsActive());
	RunSeconds(0.6);
	EXPECT_TRUE(arrow.IsActive());
}

TEST_F(ShooterTest, ChargedWeaponFiresOnceCharged)
{
	HumanStatus& owner = PutHuman(Side::Team1, {});
	HumanStatus& enemy = PutHuman(Side::Team2, {0.0f, 0.0f, 2.0f});
	auto& gun = PutGun<QuickShotShooterCharged3PV>(
	    owner, R"(QuickShotShooterCharged3PV m_ChargeSound="shot"/><QuickShotShooter3PV m_WeaponID="M16")");
	int hits = 0;
	enemy.OnDamageReceived.Add([&](float, float, float, DestructionDefs::DamageType, const HitInfo*, bool) { ++hits; });
	const auto hold = [&](double inSeconds) {
		gun.BeginFire(*enemy.Holder().Find("Chest"), FireMode::Standart);
		RunSeconds(inSeconds);
		gun.StopFire(FireMode::Standart);
		RunSeconds(0.3);
		return std::exchange(hits, 0);
	};
	EXPECT_EQ(hold(0.3), 0) << "released too early";
	EXPECT_NEAR(hold(1.5), 10, 1);
}

TEST_F(ShooterTest, LauncherProjectileHurtsAllCharactersAround)
{
	HumanStatus& owner = PutHuman(Side::Team1, {});
	HumanStatus& near = PutHuman(Side::Team2, {0.0f, 0.0f, 19.5f});
	HumanStatus& far = PutHuman(Side::Team2, {0.0f, 0.0f, 10.0f});
	PutWall(20.5f);
	auto& gun = PutGun<GrenadeLauncherShooter3PV>(
	    owner, R"(GrenadeLauncherShooter3PV m_WeaponID="M16" m_ExplosiveDamageMultiplier="50")",
	    R"(<ExplosiveObject m_Radius="4"/>)");
	// Past the near victim, into the wall.
	auto* shot = dynamic_cast<ExplosiveObject*>(gun.CreateBullet({1.5f, 1.2f, 19.0f}, {}, 0.0f));
	ASSERT_NE(shot, nullptr);
	EXPECT_EQ(shot->OwnerBrain(), &BrainOf(owner));
	EXPECT_EQ(shot->Properties().SecondaryDamage, 50.0f);
	EXPECT_EQ(Lost(near), 0.0f);
	shot->Explode(shot->Holder().Position(), false);
	EXPECT_GT(Lost(near), 10.0f);
	EXPECT_LT(Lost(near), 50.0f);
	EXPECT_EQ(Lost(far), 0.0f);
}
