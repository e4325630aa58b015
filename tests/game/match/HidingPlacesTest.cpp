/*
 * Shoots rays through the maps to check what stops bullets, grenades and walking players, and
 * throws one real grenade. The tests on HidingPlacesTest run once for each map, which its SetUp
 * loads on the server of HeistScene. The two on HeistScene itself load the one map they are about.
 * The layer mask given to a ray decides whose way it stands for.
 */
#include "engine/physics/PhysicsLayers.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/RigidBody.h"
#include "game/core/scene/Physics.h"
#include "game/match/heist/Drill.h"
#include "game/match/heist/Van.h"
#include "game/player/shooters/ThrowingShooters.h"
#include "game/weapons/explosives/GrenadeBullet.h"

#include "tests/game/match/AllMaps.h"
#include "tests/game/match/HeistScene.h"

using engine::Vector3;

// Cover stops bullets and grenades.
class HidingPlacesTest : public HeistScene, public testing::WithParamInterface<std::string>
{
protected:
	static bool IsFree(const Vector3& inFrom, const Vector3& inTo, int inLayers)
	{
		const Vector3 way = inTo - inFrom;
		// The length ends the ray at inTo, so that things behind the goal don't count.
		return !engine::PhysicsWorld::Raycast({inFrom, way}, way.Length(), inLayers);
	}

	void SetUp() override
	{
		HeistScene::SetUp();
		engine::Network::LoadScene(GetParam());
		Run(0.1);
	}
};

TEST_P(HidingPlacesTest, CeilingsOverSafesStopGrenades)
{
	constexpr float HEAD = 1.8f;
	constexpr float SKY = 16.0f;
	for (const Drill* drill : engine::FindComponents<Drill>())
	{
		const Vector3 who = drill->Holder().Position();
		// A ray straight up from head height beside the safe must meet something before 16 m.
		EXPECT_FALSE(IsFree({who.X, HEAD, who.Z}, {who.X, SKY, who.Z}, Physics::Obstacles))
		    << drill->Holder().Parent()->Name();
	}
}

TEST_P(HidingPlacesTest, ThinObjectsStopBulletsButFewOfThemStopPlayers)
{
	struct Shot
	{
		std::string Map;
		const char* Through;
		Vector3 From;
		Vector3 To;
		// Most of these objects let people walk on, though they stop a shot.
		bool StopsPeople = false;
	};
	const engine::SceneObject& van = engine::FindComponent<Van>()->Holder();
	// Turns places relative to the van into places in the scene, so the same two shots fit
	// wherever a map has put it. A negative inAhead lies behind it: from -3.2 to -2.0 the ray runs
	// 1.2 m forward.
	const auto behindVan = [&van](float inSide, float inAhead) { return van.TransformPoint({inSide, 1.5f, inAhead}); };
	const Shot shots[] = {
	    {GetParam(), "the van's left door", behindVan(-1.4f, -3.2f), behindVan(-1.4f, -2.0f)},
	    {GetParam(), "the van's right door", behindVan(1.4f, -3.2f), behindVan(1.4f, -2.0f)},
	    {"HarborBank", "a till", {56.55f, 1.45f, 59.0f}, {56.55f, 1.45f, 61.0f}},
	    {"HarborBank", "a car's roof", {68.5f, 1.63f, 38.0f}, {68.5f, 1.63f, 41.0f}},
	    {"StripMall", "the wall beside the stairs", {29.0f, 2.3f, 57.3f}, {30.0f, 2.3f, 57.3f}},
	    {"StripMall", "a palm", {57.0f, 1.7f, 41.0f}, {59.0f, 1.7f, 41.0f}, true},
	    {"MeridianBank", "the fountain's ring", {60.0f, 2.95f, 39.5f}, {60.0f, 2.95f, 41.5f}},
	};
	// The layers that a character of the layer Friend bumps into, as set in the physics.
	const int walking = static_cast<int>(engine::PhysicsLayers::CollisionMask(Physics::Friend));
	for (const Shot& shot : shots)
	{
		// Shots that belong to other maps are skipped; those at the van carry the current map's
		// name and always run.
		if (shot.Map == GetParam())
		{
			EXPECT_FALSE(IsFree(shot.From, shot.To, Physics::ShotsByPlayerHitAll)) << shot.Through;
			// The same line is tried again for walkers: the palm must block them too, the others
			// must leave the line free.
			EXPECT_EQ(IsFree(shot.From, shot.To, walking), !shot.StopsPeople) << shot.Through;
		}
	}
}

TEST_F(HeistScene, BulletsPassCloselyBesideARoundColumn)
{
	engine::Network::LoadScene("HarborBank");
	Run(0.1);
	// Sends a ray diagonally past the column, with inBeside metres between its line and the axis.
	// It starts 1 m before the column and ends 1 m past it. The diagonal matters: a square
	// collider with a half width of 0.4 would reach out 0.57 there and stop the ray at 0.45, which
	// a round one lets pass.
	const auto isFree = [](float inBeside) {
		const Vector3 column{53.5f, 1.5f, 60.0f};
		const Vector3 way = Vector3{1.0f, 0.0f, 1.0f}.Normalized();
		const Vector3 from = column + Cross(Vector3::Up(), way) * inBeside - way;
		return !engine::PhysicsWorld::Raycast({from, way}, 2.0f, Physics::ShotsByPlayerHitAll);
	};
	EXPECT_FALSE(isFree(0.3f));
	EXPECT_TRUE(isFree(0.45f));
}

// The invisible walls that keep players off a roof let grenades pass.
TEST_F(HeistScene, GrenadesFlyFromTheGalleryOverTheShopsOfStripMall)
{
	engine::Network::LoadScene("StripMall");
	Run(0.1);
	// A turn by 130 degrees points towards +X and -Z, hence the two comparisons at the end: within
	// a second the grenade must get more than 6 m along both axes.
	const auto rotation = engine::Quaternion::FromEuler({-10.0f, 130.0f, 0.0f});
	engine::SceneObject& grenade =
	    *engine::Template::Load("Entities/FragGrenade").Instantiate({75.4f, 5.6f, 62.2f}, rotation);
	grenade.GetComponent<GrenadeBullet>()->Activate();
	grenade.GetComponent<engine::RigidBody>()->SetVelocity(
	    GrenadeShooter::VelocityOfThrow(rotation * Vector3::Forward(), true));
	Run(1.0);
	EXPECT_GT(grenade.Position().X, 82.0f);
	EXPECT_LT(grenade.Position().Z, 56.0f);
}

INSTANTIATE_TEST_SUITE_P(Maps, HidingPlacesTest, testing::ValuesIn(AllMaps()),
                         [](const auto& inInfo) { return inInfo.param; });
