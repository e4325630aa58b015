/*
 * Sets off grenades, flashes, barrels and mines near people, and checks who is hurt and by how
 * much, when a fuse or a contact fires, and how thrown objects fly. PutGrenade creates an
 * activated grenade without gravity, which stays where it is put until a test explodes it, starts
 * its fuse or gives it a velocity. Losses add up over several explosions, so the later checks
 * include the earlier damage.
 */
#include "engine/core/Time.h"
#include "engine/physics/RigidBody.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/match/modes/GameModeData.h"
#include "game/weapons/bots/GrenadeThrow.h"
#include "game/weapons/explosives/BallisticUtilities.h"
#include "game/weapons/explosives/FlashGrenadeBullet.h"
#include "game/weapons/explosives/GrenadeBullet.h"
#include "game/weapons/thirdperson/ObjectThrower3PV.h"

#include "tests/game/weapons/ShootingRange.h"

#include <gmock/gmock.h>

#include <stdexcept>

using engine::Vector3;

namespace
{

class ExplosionTest : public ShootingRange
{
protected:
	// Damage is 100 up to inFalloffMin and drops to nothing at inFalloffMax. The larger distance
	// comes first here, but second in SetProperties. inFields is pasted into the grenade's element
	// as further attributes.
	GrenadeBullet& PutGrenade(const Vector3& inPosition, float inFalloffMax, float inFalloffMin,
	                          const char* inFields = "")
	{
		engine::SceneObject& object =
		    *MakeTemplate("Grenade",
		                  std::string(R"(
<Object name="Grenade" layer="25"><GrenadeBullet )") +
		                      inFields +
		                      R"(/><RigidBody UsesGravity="false"/><SphereCollider Radius="0.05"/></Object>)")
		         .Instantiate(inPosition, {});
		auto& grenade = *object.GetComponent<GrenadeBullet>();
		grenade.SetProperties(0.0f, 0.0f, 0.0f, inFalloffMin, inFalloffMax, 0.0f, 100.0f, 0.0f);
		grenade.Activate();
		return grenade;
	}
};

} // namespace

TEST_F(ExplosionTest, HurtsOnlyCharactersInItsLineOfSight)
{
	// Far outside the radius of 6 m, so the thrower only serves to give the grenade a side.
	HumanStatus& thrower = PutHuman(Side::Team1, {50.0f, 0.0f, 0.0f});
	HumanStatus& near = PutHuman(Side::Team2, {0.0f, 0.0f, 1.5f});
	HumanStatus& far = PutHuman(Side::Team1, {0.0f, 0.0f, -4.0f});
	HumanStatus& hidden = PutHuman(Side::Team2, {0.0f, 0.0f, 3.0f});
	PutWall(2.0f);
	GrenadeBullet& grenade = PutGrenade({}, 6.0f, 2.0f);
	grenade.SetOwnerBrain(BrainOf(thrower));
	grenade.Explode({}, false);
	EXPECT_NEAR(Lost(near), 100.0f, 0.1f);
	// At 4 m, (6 - 4) / (6 - 2) = 0.5 of the damage is left.
	EXPECT_NEAR(Lost(far), 50.0f, 0.6f) << "teammates as well, at half the radius";
	// At 3 m this person would lose 75, were it not for the wall at 2 m.
	EXPECT_EQ(Lost(hidden), 0.0f);
	grenade.Explode({}, false);
	EXPECT_NEAR(Lost(near), 100.0f, 0.1f) << "it explodes only once";
}

TEST_F(ExplosionTest, DoesNotHurtCharactersOnAnotherFloor)
{
	HumanStatus& below = PutHuman(Side::Team2, {0.0f, 0.0f, 2.0f});
	HumanStatus& above = PutHuman(Side::Team2, {0.0f, 4.0f, 2.0f});
	// The floor reaches from 3.7 to 4.0 m, so the upper person stands on it and the first grenade
	// lies just above it. Both people are within the 5 m of full damage, and only the floor can
	// make a difference.
	MakeTemplate("Floor", R"(<Object name="Floor"><BoxCollider Size="20 0.3 20"/></Object>)")
	    .Instantiate({0.0f, 3.85f, 0.0f}, {});
	RunFrame();
	PutGrenade({0.0f, 4.05f, 0.0f}, 6.0f, 5.0f).Explode({}, false);
	EXPECT_EQ(Lost(below), 0.0f);
	EXPECT_NEAR(Lost(above), 100.0f, 0.1f);
	// On a shelf and in the air: there, the raised start of its line of sight is inside the floor above, or beyond it.
	for (const float height : {2.4f, 3.0f})
	{
		const float lost = Lost(below);
		PutGrenade({0.0f, height, 0.0f}, 6.0f, 5.0f).Explode({}, false);
		// The lower person loses another 100 at each height, while the upper one stays at the
		// first 100.
		EXPECT_NEAR(Lost(below), lost + 100.0f, 0.1f) << height;
		EXPECT_NEAR(Lost(above), 100.0f, 0.1f) << height;
	}
}

TEST_F(ExplosionTest, UnderAParkedCarHurtsPeopleBesideIt)
{
	HumanStatus& beside = PutHuman(Side::Team2, {0.0f, 0.0f, 1.7f});
	HumanStatus& behindWall = PutHuman(Side::Team2, {0.0f, 0.0f, -1.7f});
	PutWall(-1.2f);
	// The car's underside is at 0.65 - 0.425 = 0.225 m, above the grenade at 0.05 m. Its side ends
	// at z = 0.92, so the blast has to get out from under it to reach the person at 1.7 m. The
	// wall at -1.2 m still protects the one behind it.
	MakeTemplate("Car", R"(<Object name="Car"><BoxCollider Size="4.46 0.85 1.84"/></Object>)")
	    .Instantiate({0.0f, 0.65f, 0.0f}, {});
	RunFrame();
	PutGrenade({0.0f, 0.05f, 0.0f}, 6.0f, 5.0f).Explode({}, false);
	EXPECT_NEAR(Lost(beside), 100.0f, 0.1f);
	EXPECT_EQ(Lost(behindWall), 0.0f);
}

TEST_F(ExplosionTest, FlashBlindsPlayersOnlyInItsLineOfSight)
{
	const HumanStatus& human = PutHuman(Side::Team2, {});
	human.Holder().AddComponent<PlayerGameData>().SetHumanBrain(dynamic_cast<HumanBrain*>(&BrainOf(human)));
	const engine::Template flash = MakeTemplate("Flash", R"(
<Object name="Flash"><FlashGrenadeBullet/><RigidBody UsesGravity="false"/><SphereCollider Radius="0.05"/></Object>)");
	// Uses a new grenade for each call, as one that has exploded can't do so again. The event
	// stands for a blinded player: it must stay away once the wall is between them.
	const auto isBlinded = [&flash] {
		auto& grenade = *flash.Instantiate({0.0f, 0.0f, 3.0f}, {})->GetComponent<FlashGrenadeBullet>();
		RunFrame();
		bool isBlinded = false;
		grenade.OnFlashExplosion.Add([&](FlashGrenadeBullet&) { isBlinded = true; });
		grenade.Explode({}, false);
		return isBlinded;
	};
	EXPECT_TRUE(isBlinded());
	PutWall(1.5f);
	EXPECT_FALSE(isBlinded());
}

TEST_F(ExplosionTest, OwnerAndFriendsAreSparedIfRequested)
{
	HumanStatus& source = PutHuman(Side::Team1, {0.0f, 0.0f, 0.0f});
	HumanStatus& friendly = PutHuman(Side::Team1AI, {1.0f, 0.0f, 0.0f});
	HumanStatus& enemy = PutHuman(Side::Team2, {-3.0f, 0.0f, 0.0f});
	const ExplosionProperties explosion{.Radius = 4.0f, .Damage = 100.0f};
	const auto blow = [&](bool inSelf, bool inFriends) {
		ExplosiveObject::DamageSurroundings(&BrainOf(source), source.Holder(), explosion, inSelf, inFriends,
		                                    WeaponDefs::WeaponID::Tripmine);
	};
	// The friend is nearer than the enemy, so only the flags can explain why the friend is spared.
	// The second call sets both, and each of the two then loses the full 100.
	blow(false, false);
	EXPECT_EQ(Lost(source), 0.0f);
	EXPECT_EQ(Lost(friendly), 0.0f);
	EXPECT_NEAR(Lost(enemy), 50.0f, 1.0f);
	blow(true, true);
	EXPECT_NEAR(Lost(source), 100.0f, 0.1f);
	EXPECT_NEAR(Lost(friendly), 100.0f, 0.1f);
}

TEST_F(ExplosionTest, SetsOffOtherExplosivesWhereTheyAre)
{
	HumanStatus& victim = PutHuman(Side::Team2, {0.0f, 0.0f, 12.0f});
	const engine::Template barrel = MakeTemplate("Barrel", R"(
<Object name="Barrel"><ObjectStatusWrapper m_HP="10" m_SP="0"/><ExplosiveObject m_ObjectStatus="." m_Radius="5"/></Object>)");
	// The grenade reaches 5 m: the first barrel, but not the second at 6 m. Each barrel sets off
	// the next, 3 m on, and only the last is within 5 m of the victim at 12 m. Any explosion that
	// happened at the wrong place would break the chain.
	for (const float z : {3.0f, 6.0f, 9.0f})
	{
		auto& explosive = *barrel.Instantiate({0.0f, 0.0f, z}, {})->GetComponent<ExplosiveObject>();
		explosive.SetBulletProperties({.SecondaryDamage = 100.0f});
		explosive.Activate();
	}
	RunFrame();
	PutGrenade({}, 5.0f, 1.0f).Explode({}, false);
	EXPECT_GT(Lost(victim), 0.0f) << "three barrels away";
}

TEST_F(ExplosionTest, ExplodesAfterItsFuseOrOnALaterContact)
{
	// Hangs in the air with nothing to touch, so the fuse alone can set it off.
	GrenadeBullet& fused = PutGrenade({0.0f, 5.0f, 0.0f}, 4.0f, 1.0f);
	double exploded = 0.0;
	fused.OnExplosion.Add([&] { exploded = engine::Time::Now(); });
	const double start = engine::Time::Now();
	fused.SetAutoExplode(1.3f);
	fused.DeactivateSafetyLock();
	RunSeconds(3.0);
	EXPECT_NEAR(exploded - start, 1.3, 0.04);

	PutWall(2.0f);
	// Both listeners write to this variable, so the time of the first explosion has to be cleared.
	exploded = 0.0;
	GrenadeBullet& thrown = PutGrenade({}, 4.0f, 1.0f);
	thrown.OnExplosion.Add([&] { exploded = engine::Time::Now(); });
	const double throwing = engine::Time::Now();
	thrown.Rigidbody()->SetVelocity({0.0f, 0.0f, 3.0f});
	RunSeconds(2.0);
	// The grenade gets no fuse. Its surface has 2 - 0.05 = 1.95 m to go at 3 m/s, which is 0.65 s
	// or slightly less, depending on how thick the wall is.
	EXPECT_NEAR(exploded - throwing, 0.64, 0.08);
}

TEST_F(ExplosionTest, SpitHurtsLessThanAGrenadeButPushes)
{
	auto* brain = dynamic_cast<HumanBrain*>(&BrainOf(PutHuman(Side::Team1AI, {})));
	const auto propertiesOf = [&](GrenadeThrow::ObjectType inType) {
		GrenadeBullet& thrown = PutGrenade({0.0f, 1.5f, 0.0f}, 4.0f, 1.0f);
		GrenadeThrow::ThrowAtTarget(thrown, {0.0f, 0.0f, 5.0f}, brain, inType, false);
		EXPECT_GT(thrown.Rigidbody()->Velocity().Z, 5.0f) << "towards the target";
		return thrown.Properties();
	};
	const BulletProperties grenade = propertiesOf(GrenadeThrow::ObjectType::Grenade);
	const BulletProperties spit = propertiesOf(GrenadeThrow::ObjectType::BloodSpit);
	EXPECT_GT(grenade.SecondaryDamage, 0.0f);
	// Compared with the grenade's own damage, so that value can be tuned without changing this
	// test. The ratio and the push of 6 are fixed.
	EXPECT_NEAR(spit.SecondaryDamage, grenade.SecondaryDamage * 0.1f, 0.01f);
	EXPECT_EQ(grenade.SecondaryForce, 0.0f);
	EXPECT_EQ(spit.SecondaryForce, 6.0f);
}

TEST(ObjectThrower3PVTest, RecognizesGrenadesAndTheirMultipliers)
{
	using WeaponDefs::WeaponID;
	auto& thrower = engine::SceneObject::Create("Hand").AddComponent<ObjectThrower3PV>();
	// The first element names its type, because the braced ones after it can't be deduced on their
	// own.
	for (const auto& [thrown, isGrenade] :
	     {std::pair(WeaponID::FragGrenade, true), {WeaponID::FlashGrenade, true}, {WeaponID::ThrowingKnife, false}})
	{
		thrower.SetThrowable(thrown, 1);
		EXPECT_EQ(thrower.HasGrenade(), isGrenade) << static_cast<int>(thrown);
	}
	using Type = GrenadeThrow::ObjectType;
	for (const Type type : {Type::Grenade, Type::BloodSpit})
	{
		// Spit has the same multipliers as a grenade, so its lower damage doesn't come from here.
		EXPECT_EQ(ObjectThrower3PV::GetDamageAndExplosionMultiplier(type).Damage, 1.0f);
		EXPECT_EQ(ObjectThrower3PV::GetDamageAndExplosionMultiplier(type).ExplosionForce, 0.0f);
	}
	// A type without an entry must throw instead of yielding some default.
	EXPECT_THROW(ObjectThrower3PV::GetDamageAndExplosionMultiplier(static_cast<Type>(2)), std::out_of_range);
}

TEST(BallisticUtilitiesTest, ThrownObjectsReachTheirTarget)
{
	for (const Vector3& target : {Vector3{10.0f, 0.0f, 0.0f}, {0.0f, 3.0f, 4.0f}, {0.0f, 5.0f, 0.0f}})
	{
		// The time of flight is the distance over the speed of 5: 2 s for the first target and 1 s
		// for the others. The last one is straight above the start, so there is no horizontal
		// direction to work with.
		const float time = target.Length() / 5.0f;
		EXPECT_LT(engine::Distance(BallisticUtilities::GetPositionForGivenTime({}, target, time, 5.0f), target), 1e-3f);
	}
	EXPECT_EQ(BallisticUtilities::GetSuggestedImpulse(2.5f), 5.0f);
	EXPECT_EQ(BallisticUtilities::GetPointsOnCurve({}, {10.0f, 0.0f, 0.0f}, 4.0f, 10.0f).size(), 6u);
	// It must end for any value that the network may deliver.
	EXPECT_LT(BallisticUtilities::GetPointsOnCurve({}, {10.0f, 0.0f, 0.0f}, 1e30f, 10.0f).size(), 2000u);
}
