/*
 * Fires bullets at people, walls and shields, and checks the damage, the counted events, the
 * tracer and the reports of a hit. Most tests place targets along the z axis, call Shoot, which
 * launches a bullet and runs frames, and then read Lost. The loss adds up over several shots, so
 * an unchanged value means that the later shot did no harm. The cases that need a server run in a
 * separate process, where RangeOnServer is created and its body called by hand.
 */
#include "engine/net/Hitbox.h"
#include "engine/net/Network.h"
#include "engine/render/TrailRenderer.h"
#include "game/characters/health/HitInfo.h"
#include "game/defs/match/ScoreDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/net/NetworkSetUp.h"
#include "game/stats/records/MatchStatsHolder.h"
#include "game/weapons/bullets/BulletHitManager.h"
#include "game/weapons/bullets/BulletWithEffect.h"

#include "tests/game/weapons/BulletTest.h"
#include "tests/game/weapons/ShootingRange.h"
#include "tests/support/AllocationCount.h"
#include "tests/support/LocalNetwork.h"
#include "tests/support/Processes.h"

#include <gmock/gmock.h>

using DestructionDefs::DamageType;
using engine::Vector3;
using ScoreDefs::EventType;
using ::testing::ElementsAre;

namespace
{

// Not registered as a test of its own: BulletOnServerTest constructs it once the server runs, so
// that the fixture's objects are created on a server.
class RangeOnServer final : public BulletTest
{
public:
	void TestBody() override
	{
		HumanStatus& shooter = PutHuman(Side::Team1, {0.0f, 0.0f, -1.0f});
		HumanStatus& dead = PutHuman(Side::Team2, {0.0f, 0.0f, 4.0f});
		// With the hitboxes disabled, the bullet has to pass this body and reach the enemy 2 m
		// behind it.
		dead.Holder().AddComponent<engine::HitboxBody>().SetEnabled(false);
		HumanStatus& enemy = PutHuman(Side::Team2, {0.0f, 0.0f, 6.0f});
		Shoot(shooter, 1.2f);
		EXPECT_EQ(Lost(dead), 0.0f);
		EXPECT_GT(Lost(enemy), 0.0f);

		// Lag compensation: the shooter did not see the teammate who has run into the line of fire since.
		HumanStatus& mate = PutHuman(Side::Team1AI, {0.0f, 0.0f, -0.6f});
		auto& chest = mate.Holder().Find("Chest")->AddComponent<engine::Hitbox>();
		chest.Set(engine::Hitbox::BodyPart::Chest, {}, {0.5f, 0.6f, 0.3f});
		mate.Holder().AddComponent<engine::HitboxBody>().SetHitboxes({&chest});
		RunSeconds(0.2);
		// At this frame the teammate is 0.4 m from the shooter, near enough to be flown through.
		// By the launch he stands 2 m ahead and would stop a bullet that is tested against the
		// present.
		const int frame = engine::Network::ServerFrame();
		// A frame passes before the move, so that the remembered frame keeps the old position.
		RunFrame();
		mate.Holder().SetPosition({0.0f, 0.0f, 1.0f});
		RunSeconds(0.1);
		// The enemy was hurt by the first shot already, so the check is for a further loss.
		const float before = Lost(enemy);
		Launch(shooter, {0.0f, 1.2f, -1.0f}, Vector3::Forward(), frame);
		RunSeconds(1.0);
		EXPECT_GT(Lost(enemy), before);

		// Nor does the damage number belong where a runner was.
		HumanStatus& runner = PutHuman(Side::Team2, {5.0f, 0.0f, 3.0f});
		auto& body = runner.Holder().Find("Chest")->AddComponent<engine::Hitbox>();
		body.Set(engine::Hitbox::BodyPart::Chest, {}, {0.5f, 0.6f, 0.3f});
		runner.Holder().AddComponent<engine::HitboxBody>().SetHitboxes({&body});
		RunSeconds(0.2);
		const int seen = engine::Network::ServerFrame();
		RunFrame();
		runner.Holder().SetPosition({7.0f, 0.0f, 3.0f});
		RunSeconds(0.1);
		Vector3 hit;
		runner.OnDamageReceived.Add(
		    [&](float, float, float, DamageType, const HitInfo* inHit, bool) { hit = inHit->m_Position; });
		Launch(shooter, {5.0f, 1.2f, -1.0f}, Vector3::Forward(), seen);
		// The bullet is aimed at x = 5, where the runner was seen, but the position is reported at
		// x = 7, where he is now. The z value is the front of the chest: 3.0 less half of its 0.3
		// depth is 2.85.
		EXPECT_LT(Distance(hit, {7.0f, 1.2f, 2.85f}), 0.01f);
	}
};

} // namespace

TEST_F(BulletTest, DamageFallsWithTheDistanceAndRisesForHeadshots)
{
	HumanStatus& shooter = PutHuman(Side::Team1, {0.0f, 0.0f, -1.0f});
	struct Case
	{
		float Distance, Height, Damage;
	};
	// Damage stays at 40 up to 10 m and at 20 from 30 m on. Between them it falls by (40 - 20) /
	// (30 - 10) = 1 per metre, so 20 m gives 30. A height of 1.7 m meets the head and doubles the
	// result, and 110 m is beyond the range of 100 m.
	for (const Case& given : {Case{5.0f, 1.2f, 40.0f}, Case{20.0f, 1.2f, 30.0f}, Case{60.0f, 1.2f, 20.0f},
	                          Case{5.0f, 1.7f, 80.0f}, Case{60.0f, 1.7f, 40.0f}, Case{110.0f, 1.2f, 0.0f}})
	{
		HumanStatus& victim = PutHuman(Side::Team2, {0.0f, 0.0f, given.Distance});
		Shoot(shooter, given.Height);
		EXPECT_NEAR(Lost(victim), given.Damage, 0.3f) << "at " << given.Distance << " m, " << given.Height << " m high";
		// The victims share one line of fire, so each must be gone before the next is placed.
		victim.Holder().Destroy();
		RunFrame();
	}
}

TEST_F(BulletTest, StopsAtFriendsWithoutDamage)
{
	HumanStatus& shooter = PutHuman(Side::Team1, {0.0f, 0.0f, -1.0f});
	HumanStatus& bot = PutHuman(Side::Team1AI, {0.0f, 0.0f, 5.0f});
	HumanStatus& enemy = PutHuman(Side::Team2AI, {0.0f, 0.0f, 8.0f});
	Shoot(shooter, 1.2f);
	EXPECT_EQ(Lost(bot), 0.0f);
	EXPECT_EQ(Lost(enemy), 0.0f);
	// A friend who stops the bullet counts as a miss, and as a single event.
	EXPECT_THAT(s_Counted, ElementsAre(EventType::BulletMissed));
	// With the bot out of the way, the enemy at 8 m is still within the distance of full damage.
	bot.Holder().SetPosition({5.0f, 0.0f, 5.0f});
	Shoot(shooter, 1.2f);
	EXPECT_EQ(Lost(enemy), 40.0f);
	EXPECT_EQ(s_Counted.back(), EventType::BulletHit);
}

// Such a friend isn't rendered either, or they would fill the whole screen.
TEST_F(BulletTest, FliesThroughAFriendWhoOverlapsTheShooter)
{
	HumanStatus& shooter = PutHuman(Side::Team1, {0.0f, 0.0f, -0.3f});
	HumanStatus& enemy = PutHuman(Side::Team2, {0.0f, 0.0f, 5.0f});
	// The bot is 0.7 m from the shooter here and is ignored. At 0.9 m, below, it stops the bullet.
	HumanStatus& bot = PutHuman(Side::Team1AI, {0.0f, 0.0f, 0.4f});
	Shoot(shooter, 1.2f);
	EXPECT_EQ(Lost(enemy), 40.0f);
	bot.Holder().SetPosition({0.0f, 0.0f, 0.6f});
	Shoot(shooter, 1.2f);
	EXPECT_EQ(Lost(enemy), 40.0f) << "the teammate is visible, and stops the bullet";
	bot.Holder().Destroy();
	RunFrame();
	engine::SceneObject& gun = *MakeTemplate("Sentry", R"(
<Object name="Sentry" position="0 0 0.4" layer="25"><ObjectStatusWrapper/><BoxCollider Center="0 0.7 0" Size="0.4 1.4 0.4"/>
	<Object name="Brain"><HumanBrain_Component m_Type="Drone"/></Object></Object>)")
	                                .Instantiate();
	// The gun stands where the ignored bot stood. It has to be on the shooter's side, or the test
	// would not show that a friendly gun is treated differently from a friendly person.
	TeamAIManager_Component::Instance()->ChangeBrainSide(
	    *gun.GetComponentInChildren<HumanBrain_Component>()->GetBrain(), Side::Team1AI);
	Shoot(shooter, 1.2f);
	EXPECT_EQ(Lost(enemy), 40.0f) << "the sentry gun is visible, too";
	gun.Destroy();
	RunFrame();
	Shoot(shooter, 1.2f);
	EXPECT_EQ(Lost(enemy), 80.0f);
}

TEST_F(BulletTest, FliesThroughItsShooter)
{
	// Bullets start at z = 0, so this shooter stands in the path of their own shot.
	HumanStatus& shooter = PutHuman(Side::Team1, {0.0f, 0.0f, 1.0f});
	HumanStatus& enemy = PutHuman(Side::Team2, {0.0f, 0.0f, 5.0f});
	Shoot(shooter, 1.2f);
	EXPECT_EQ(Lost(shooter), 0.0f);
	EXPECT_EQ(Lost(enemy), 40.0f);
	EXPECT_THAT(s_Counted, ElementsAre(EventType::BulletHit));
}

TEST_F(BulletTest, TracerBeginsAtTheMuzzleOfACharacterWhoFiresFromTheEyes)
{
	engine::SceneObject& muzzle = engine::SceneObject::Create("Muzzle");
	muzzle.SetPosition({0.2f, 1.4f, 0.6f});
	// Set up by hand instead of with Launch, because the muzzle has to be known before Activate.
	Bullet& bullet = *m_Pool->Acquire();
	bullet.SetBulletPosition({0.0f, 1.6f, 0.0f}, {});
	bullet.SetBulletProperties(RIFLE);
	bullet.SetShootTransform(muzzle);
	bullet.Activate();
	const auto& path = bullet.GetComponentInChildren<engine::TrailRenderer>()->Points();
	ASSERT_FALSE(path.empty());
	EXPECT_EQ(path.front().Position, muzzle.Position());
}

TEST_F(BulletTest, PenetratesThinObjectsWithLessDamage)
{
	HumanStatus& shooter = PutHuman(Side::Team1, {0.0f, 0.0f, -1.0f});
	HumanStatus& enemy = PutHuman(Side::Team2, {0.0f, 0.0f, 5.0f});
	engine::SceneObject& wall = *MakeTemplate("Planks", R"(
<Object name="Planks" position="0 0 3"><BoxCollider Size="9 9 0.1"/><SoundParticleMaterial m_Material="Wood" m_Penetration="0.5"/></Object>)")
	                                 .Instantiate();
	Shoot(shooter, 1.2f);
	// The planks let half through: 40 * 0.5 = 20. The later shot at stone must leave this sum as
	// it is.
	EXPECT_NEAR(Lost(enemy), 20.0f, 0.1f);
	wall.Destroy();
	PutWall(3.0f);
	RunFrame();
	Shoot(shooter, 1.2f);
	EXPECT_NEAR(Lost(enemy), 20.0f, 0.1f) << "stone stops the bullet";
}

TEST_F(BulletTest, RicochetsAtGrazingAngles)
{
	HumanStatus& shooter = PutHuman(Side::Team1, {0.0f, 0.0f, -1.0f});
	HumanStatus& enemy = PutHuman(Side::Team2, {0.0f, 0.0f, 8.0f});
	engine::SceneObject& shield = *MakeTemplate("Field", R"(
<Object name="Field" position="2.05 0 4"><BoxCollider Size="0.1 9 9"/><SoundParticleMaterial m_Material="ForceField"/></Object>)")
	                                   .Instantiate();
	// The face of the field is at x = 2.05 - 0.05 = 2. A bullet that meets it at z = 4 is mirrored
	// back to x = 0 at z = 8, where the enemy stands. The way is about 8.9 m, which is short
	// enough for full damage.
	Shoot(shooter, 1.2f, {2.0f, 0.0f, 4.0f});
	EXPECT_NEAR(Lost(enemy), 40.0f, 0.1f);
	shield.GetComponent<SoundParticleMaterial>()->Holder().Destroy();
	RunFrame();
	Shoot(shooter, 1.2f, {2.0f, 0.0f, 4.0f});
	// Without the field, the same shot misses, which proves that the first one arrived by the
	// bounce.
	EXPECT_NEAR(Lost(enemy), 40.0f, 0.1f);
}

TEST_F(BulletTest, ReportsItsResultOnce)
{
	HumanStatus& shooter = PutHuman(Side::Team1, {0.0f, 0.0f, -1.0f});
	PutWall(20.0f);
	std::vector<std::string> story;
	for (int i = 0; i < 2; ++i)
	{
		// The first bullet meets the wall at 20 m. The second starts behind it and ends after its
		// 100 m, which take 1 s, so the 1.5 s below are enough for both.
		Bullet& bullet = Launch(shooter, {0.0f, 1.0f, i == 0 ? 0.0f : 30.0f}, Vector3::Forward());
		const engine::Event<Bullet&, const Bullet::RaycastHit*, bool>::Listener listener(
		    [&](Bullet&, const Bullet::RaycastHit* inHit, bool inIsHandled) {
			    story.push_back((inHit != nullptr ? inHit->transform->Name() : "nothing") +
			                    (inIsHandled ? ", stopped" : ""));
		    });
		bullet.OnBulletHit.Add(listener);
		RunSeconds(1.5);
		// Bullets go back to a pool, so a listener left behind could report a later flight as
		// well.
		bullet.OnBulletHit.Remove(listener);
		EXPECT_FALSE(bullet.IsActivated());
	}
	EXPECT_THAT(story, ElementsAre("Wall, stopped", "nothing"));
}

TEST_F(BulletTest, AllocatesLittleOnceItsPoolIsWarm)
{
	HumanStatus& shooter = PutHuman(Side::Team1, {0.0f, 0.0f, -1.0f});
	PutWall(20.0f);
	RunSeconds(1.0);
	const auto fire = [&] {
		Launch(shooter, {0.0f, 1.0f, 0.0f}, Vector3::Forward());
		RunSeconds(0.5);
	};
	fire();
	fire();
	// Idle frames may allocate too. They are measured over the same half second as a shot, and the
	// shot may add 8 allocations to that.
	std::size_t before = AllocationCount();
	RunSeconds(0.5);
	const std::size_t idle = AllocationCount() - before;
	before = AllocationCount();
	fire();
	EXPECT_LE(AllocationCount() - before, idle + 8);
}

TEST(BulletHitManagerTest, ReportsHeadshotsButNotHitsOnShieldsAndTheDead)
{
	auto& manager = engine::SceneObject::Create("Manager").AddComponent<BulletHitManager>();
	std::vector<bool> told;
	manager.OnBulletHit.Add([&](WeaponDefs::WeaponID, bool inIsCritical) { told.push_back(inIsCritical); });
	engine::SceneObject& body = *MakeTemplate("Parts", R"(
<Object name="Body"><HumanStatus/>
	<Object name="Head"><BodyPartStatus m_BoneType="Head" m_RootBodyPartStatus=".."/></Object>
	<Object name="Arm"><BodyPartStatus m_BoneType="LeftUpperArm" m_RootBodyPartStatus=".."/></Object>
	<Object name="Shield" layer="12"><ObjectStatusWrapper/></Object>
</Object>)")
	                                 .Instantiate();
	const HitInfo hit(nullptr, nullptr, {}, {}, {}, WeaponDefs::WeaponID::M16);
	for (const char* part : {"Head", "Arm", "Shield"})
	{
		manager.FireBulletHit(*body.Find(part)->GetComponent<ObjectStatus>(), hit);
	}
	// The head is critical and the arm is not. The shield adds no entry.
	EXPECT_THAT(told, ElementsAre(true, false));
	body.GetComponent<HumanStatus>()->SetIsDeath(true);
	manager.FireBulletHit(*body.Find("Head")->GetComponent<ObjectStatus>(), hit);
	EXPECT_EQ(told.size(), 2u);
}

TEST(BulletOnServerTest, FliesThroughTheDead)
{
	Processes processes;
	processes.Add("server", [](Board& outBoard) {
		SetUpNetwork();
		LocalNetwork::StartServer(outBoard);
		// The order matters: the fixture's constructor creates the pool and the statistics, and
		// must find the server running.
		RangeOnServer().TestBody();
	});
	processes.Run();
}
