#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/EnumNames.h"
#include "engine/net/Network.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/pools/PooledSceneObject.h"
#include "game/defs/items/ItemFactory.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItemDescription.h"
#include "game/match/bots/Position.h"
#include "game/net/NetworkSetUp.h"
#include "game/weapons/thirdperson/OneShotShooter3PV.h"
#include "game/weapons/thirdperson/QuickShotShooter3PV.h"

#include "tests/game/weapons/ShooterTest.h"
#include "tests/game/weapons/ShootingRange.h"

#include <algorithm>

using engine::Vector3;
using FireMode = ShooterComponent3PV::FireMode;

TEST_F(ShooterTest, OneShotGunsKeepTheirFireRateAndFireAllPellets)
{
	HumanStatus& owner = PutHuman(Side::Team1, {});
	HumanStatus& enemy = PutHuman(Side::Team2, {0.0f, 0.0f, 2.0f});
	auto& gun = PutGun<OneShotShooter3PV>(owner, R"(OneShotShooter3PV m_WeaponID="SPAS12")");
	const int pellets = ItemFactory::Weapons::GetWeaponDescription(WeaponDefs::WeaponID::SPAS12)->m_Pellets;
	EXPECT_GT(pellets, 1);
	EXPECT_EQ(CountHits(enemy, gun, 1.1), 5 * pellets);
}

TEST_F(ShooterTest, AutomaticGunsFireTenTimesASecondOrAtTheirOwnRate)
{
	HumanStatus& owner = PutHuman(Side::Team1, {});
	HumanStatus& enemy = PutHuman(Side::Team2, {0.0f, 0.0f, 2.0f});
	EXPECT_NEAR(CountHits(enemy, PutGun<QuickShotShooter3PV>(owner, R"(QuickShotShooter3PV m_WeaponID="M16")"), 2.0),
	            20, 1);
	EXPECT_NEAR(CountHits(enemy,
	                      PutGun<QuickShotShooter3PV>(
	                          owner, R"(QuickShotShooter3PV m_WeaponID="M16" m_FireRateOverride="0.5")"),
	                      1.9),
	            4, 1);
}

TEST_F(ShooterTest, AutomaticGunSoundsAsFastAsItFires)
{
	const std::pair<const char*, float> cases[] = {{"-1", 0.1f}, {"0.0667", 0.0667f}, {"0.16", 0.16f}};
	for (const auto& [pause, seconds] : cases)
	{
		auto& gun = PutGun<QuickShotShooter3PV>(PutHuman(Side::Team1, {}),
		                                        R"(QuickShotShooter3PV m_WeaponID="M16" m_FireRateOverride=")" +
		                                            std::string(pause) + '"');
		const auto sources = gun.Holder().GetComponents<engine::AudioSource>();
		const auto loop = std::ranges::find_if(sources, &engine::AudioSource::IsLooping);
		ASSERT_NE(loop, sources.end());
		EXPECT_NEAR((*loop)->Clip()->Length(), seconds, 0.001f);
	}
}

// Clients play the guns of friends and enemies at different pitches.
TEST_F(ShooterTest, LastShotOfABurstSoundsWithoutAGap)
{
	SetUpNetwork();
	engine::Network::StartClient();
	RunFrame();
	auto& gun = PutGun<QuickShotShooter3PV>(PutHuman(Side::Team1, {}), R"(QuickShotShooter3PV m_WeaponID="M16")");
	const auto sources = gun.Holder().GetComponents<engine::AudioSource>();
	ASSERT_EQ(sources.size(), 2u);
	const engine::AudioSource& tail = *sources[0];
	const engine::AudioSource& loop = *sources[1];
	ASSERT_NE(loop.Pitch(), 1.0f);
	gun.BeginFire(Position(Vector3::Forward()), FireMode::Standart);
	RunSeconds(0.12);
	gun.StopFire(FireMode::Standart);
	const double lastShot = engine::AudioSource::ClockNow() - loop.PlaybackTime() / loop.Pitch();
	RunSeconds(0.2);
	EXPECT_FALSE(loop.IsPlaying());
	EXPECT_NEAR(tail.PlaybackTime(), (engine::AudioSource::ClockNow() - lastShot) * tail.Pitch(), 0.001);
}

TEST_F(ShooterTest, SingleShotOfAnAutomaticGunIsHeardOnce)
{
	auto& gun = PutGun<QuickShotShooter3PV>(PutHuman(Side::Team1, {}),
	                                        R"(QuickShotShooter3PV m_WeaponID="Selenko" m_FireRateOverride="0.0667")");
	gun.BeginFire(Position(Vector3::Forward()), FireMode::Standart);
	const double start = engine::AudioSource::ClockNow();
	RunSeconds(0.06);
	gun.StopFire(FireMode::Standart);
	RunSeconds(0.2);
	const engine::AudioSource& tail = *gun.GetComponent<engine::AudioSource>();
	EXPECT_NEAR(tail.PlaybackTime(), engine::AudioSource::ClockNow() - start, 0.001);
}

TEST_F(ShooterTest, OtherPlayersPistolsSoundWithEachQuickClick)
{
	SetUpNetwork();
	engine::Network::StartClient();
	RunFrame();
	auto& gun = PutGun<OneShotShooter3PV>(PutHuman(Side::Team1, {}), R"(OneShotShooter3PV m_WeaponID="Glock")");
	int shots = 0;
	gun.SetOnShotFired([&] { ++shots; });
	for (int i = 0; i < 6; ++i)
	{
		gun.BeginFire(Position(Vector3::Forward()), FireMode::Standart);
		RunSeconds(0.07);
		gun.StopFire(FireMode::Standart);
		RunSeconds(0.1);
	}
	EXPECT_EQ(shots, 6);
}

// Dead characters are hidden when they get the guns for their respawn.
TEST_F(ShooterTest, AutomaticGunCanBeSetUpForAHiddenOwner)
{
	HumanStatus& owner = PutHuman(Side::Team1, {});
	HumanStatus& enemy = PutHuman(Side::Team2, {0.0f, 0.0f, 2.0f});
	owner.Holder().SetActive(false);
	auto& gun = PutGun<QuickShotShooter3PV>(owner, R"(QuickShotShooter3PV m_WeaponID="M16")");
	owner.Holder().SetActive(true);
	RunSeconds(0.1);
	EXPECT_NEAR(CountHits(enemy, gun, 1.0), 10, 1);
}

// A client may receive the first shots of a heavy unit before its model is loaded.
TEST_F(ShooterTest, InactiveGunCanFireABullet)
{
	HumanStatus& owner = PutHuman(Side::Team1, {});
	owner.Holder().SetActive(false);
	auto& gun = PutGun<OneShotShooter3PV>(owner, R"(OneShotShooter3PV m_WeaponID="SPAS12")");
	EXPECT_NE(gun.CreateBullet({0.0f, 1.2f, 0.3f}, {}), nullptr);
}

// Bots get their guns while the player is still choosing a character.
TEST_F(ShooterTest, EnemyGunIsRecognizedByPlayersWhoSpawnLater)
{
	HumanStatus& owner = PutHuman(Side::Team1, {});
	HumanStatus& player = PutHuman(Side::Team2, {0.0f, 0.0f, 2.0f});
	auto& gun = PutGun<QuickShotShooter3PV>(owner, R"(QuickShotShooter3PV m_WeaponID="M16")");
	EXPECT_FALSE(gun.IsEnemy());
	auto& data = player.Holder().AddComponent<PlayerGameData>();
	data.SetHumanBrain(dynamic_cast<HumanBrain&>(BrainOf(player)));
	CountHits(player, gun, 0.3);
	EXPECT_TRUE(gun.IsEnemy());
}

TEST_F(ShooterTest, EmptyMagazineAllowsReloading)
{
	HumanStatus& owner = PutHuman(Side::Team1, {});
	HumanStatus& enemy = PutHuman(Side::Team2, {0.0f, 0.0f, 2.0f});
	auto& gun = PutGun<OneShotShooter3PV>(
	    owner, R"(OneShotShooter3PV m_WeaponID="Glock" m_AmmoCount="2" m_ForceOverrideFireRate="0")");
	EXPECT_EQ(CountHits(enemy, gun, 1.0), 1) << "one hit per command";
	EXPECT_FALSE(gun.CanReload());
	CountHits(enemy, gun, 1.0);
	EXPECT_TRUE(gun.CanReload());
	gun.BeginReload();
	EXPECT_TRUE(gun.IsReloading() && !gun.CanShoot());
	gun.StopReload();
	EXPECT_TRUE(!gun.IsReloading() && gun.CanShoot());
	CountHits(enemy, gun, 1.0);
	EXPECT_FALSE(gun.CanReload());
}

namespace
{

// Remembers the game's data folder before ShootingRange replaces it.
struct GameData
{
	std::string Folder = engine::Resources::DataFolder();
};

class BotsGunsTest : GameData, public ShootingRange
{
protected:
	BotsGunsTest() { engine::Resources::SetDataFolder(Folder); }
};

} // namespace

TEST_F(BotsGunsTest, FireRateMagazineAndPelletsMatchTheCatalogue)
{
	constexpr double SECONDS = 12.0;         // enough to empty each magazine
	constexpr double FASTEST_FINGER = 165.0; // shots per minute; faster guns are automatic
	constexpr int AUTOMATIC = 600;
	HumanStatus& owner = PutHuman(Side::Team1, {});
	HumanStatus& enemy = PutHuman(Side::Team2, {0.0f, 0.0f, 1.5f});
	enemy.m_RemoveHPSPWhenDamaged = false;
	int hits = 0;
	WeaponDefs::WeaponID named{}; // the weapon shown in the kill feed
	enemy.OnDamageReceived.Add([&](float, float, float, DestructionDefs::DamageType, const HitInfo* inHit, bool) {
		++hits;
		named = inHit->m_WeaponID;
	});
	int guns = 0;
	for (const auto& [id, item] : ItemFactory::Weapons::GetWeaponItemDescriptions())
	{
		const std::string name(engine::EnumName(id));
		if (!engine::Resources::Exists("templates/Weapons/3PV_Weapon_" + name))
		{
			continue;
		}
		engine::SceneObject& held = *engine::Template::Load("Weapons/3PV_Weapon_" + name).Instantiate(&owner.Holder());
		held.SetPosition({0.0f, 1.2f, 0.2f});
		held.GetComponent<PooledSceneObject>()->Activate();
		if (auto* gun = held.GetComponent<ShooterBase3PV>())
		{
			++guns;
			gun->SetupShooter(BrainOf(owner), nullptr);
			RunSeconds(0.1);
			hits = 0;
			int magazine = 0;
			gun->OnCanReloadChanged.Add([&](bool inCanReload) {
				if (inCanReload && magazine == 0)
				{
					magazine = hits / item->m_Pellets + 1; // the last round is still to come
				}
			});
			gun->BeginFire(*enemy.Holder().Find("Chest"), FireMode::Standart);
			RunSeconds(SECONDS);
			gun->StopFire(FireMode::Standart);
			RunSeconds(0.5);
			const double rate = hits / SECONDS * 60.0 / item->m_Pellets;
			const double aShot = 60.0 / SECONDS;
			const double least = item->m_RPM < AUTOMATIC ? std::min<double>(item->m_RPM, FASTEST_FINGER) : item->m_RPM;
			EXPECT_GT(rate, least * 0.97 - aShot) << name;
			EXPECT_LT(rate, item->m_RPM * 1.03 + aShot) << name;
			EXPECT_EQ(magazine, item->m_MagazineCapacity) << name;
			EXPECT_EQ(named, id) << name;
		}
		held.Destroy();
	}
	EXPECT_GT(guns, 15);
}
