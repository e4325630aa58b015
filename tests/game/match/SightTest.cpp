// What players see of a map: bullet holes lie on visible surfaces, and there is a visible way in from every spawn
// point.

#include "engine/core/Scene.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/abilities/deployables/TripMineProjectile.h"
#include "game/core/scene/Physics.h"
#include "game/fx/impacts/SoundParticleMaterial.h"
#include "game/match/respawn/PlayerRespawnPoint.h"
#include "game/match/triggers/MovingDoor.h"

#include "engine/render/Window.h"

#include "tests/game/match/AllMaps.h"
#include "tests/game/match/search/DrawnWorld.h"
#include "tests/support/Frames.h"

#include <gmock/gmock.h>

#include <cmath>
#include <map>
#include <random>

using engine::PhysicsWorld;
using engine::SceneObject;
using engine::Vector3;

namespace
{

constexpr float CLOSE = 0.4f; // metres; between a railing's collider and its bars

class SightTest : public testing::TestWithParam<std::string>
{
protected:
	void SetUp() override
	{
		// Models are only loaded if there is a window.
		engine::WindowOptions options;
		options.IsOffscreen = true;
		ASSERT_TRUE(engine::Window::Open(options));
		engine::Scenes::Load(GetParam());
		RunSeconds(0.2);
		DrawnWorld::AddAll(DrawnWorld::Glass::Stops);
		RunFrame();
	}

	void TearDown() override
	{
		engine::Scenes::Clear();
		engine::Window::Close();
	}

	// Returns a random eye position above the ground, or std::nullopt if something is in the way.
	std::optional<Vector3> ChooseEye()
	{
		const Vector3 above{Pick(32.0f, 88.0f), 2.4f, Pick(32.0f, 88.0f)};
		const auto ground = PhysicsWorld::Raycast({above, -Vector3::Up()}, 3.0f, Physics::StaticObjects);
		const Vector3 eye = ground ? ground->Point + Vector3{0.0f, 1.6f, 0.0f} : above;
		return ground && ground->Normal.Y > 0.9f && PhysicsWorld::OverlapSphere(eye, 0.3f).empty() ? std::optional(eye)
		                                                                                           : std::nullopt;
	}
	// Whether a player at that spawn point has the place in view, with nothing in front of it.
	static bool IsInView(const SceneObject& inStart, const Vector3& inPlace)
	{
		constexpr float THICKNESS = 0.5f; // metres; belongs to the place itself
		constexpr float NARROW = 0.75f;   // cosine: the middle 80 degrees of the view
		const Vector3 eye = inStart.Position() + Vector3{0.0f, 1.6f, 0.0f};
		const Vector3 way = inPlace - eye;
		return Dot(way.Normalized(), inStart.Forward()) > NARROW &&
		       !PhysicsWorld::Raycast({eye, way.Normalized()}, way.Length() - THICKNESS, 1 << DrawnWorld::LAYER);
	}
	float Pick(float inLeast, float inMost)
	{
		return inLeast + (inMost - inLeast) * static_cast<float>(m_Chance() % 10000u) / 10000.0f;
	}

	std::mt19937 m_Chance{1};
};

bool LeavesHole(const engine::RayHit& inHit)
{
	const auto* surface = inHit.Collider->GetComponent<SoundParticleMaterial>();
	return surface != nullptr && surface->DoDecal();
}

} // namespace

// Random shots from all over the map. Box colliders are larger than the columns and cars that they stand for, so some
// shots hit a corner outside the visible object. But if nearly all bullet holes of a collider float in the air, it is
// an invisible wall.
TEST_P(SightTest, BulletHolesLieOnVisibleSurfaces)
{
	constexpr int SHOTS = 4000;
	struct Holes
	{
		int All = 0;
		int Floating = 0;
	};
	std::map<const engine::Collider*, Holes> holes;
	for (int shots = 0; shots < SHOTS;)
	{
		const std::optional<Vector3> eye = ChooseEye();
		if (!eye)
		{
			continue;
		}
		++shots;
		const float turn = Pick(0.0f, 6.2832f);
		const engine::Ray shot{*eye, Vector3{std::sin(turn), Pick(-0.15f, 0.3f), std::cos(turn)}.Normalized()};
		const auto hit = PhysicsWorld::Raycast(shot, 200.0f, Physics::ShotsByPlayerHitAll);
		if (hit && LeavesHole(*hit))
		{
			const auto drawn = PhysicsWorld::Raycast(shot, 200.0f, 1 << DrawnWorld::LAYER);
			++holes[hit->Collider].All;
			holes[hit->Collider].Floating += !drawn || drawn->Distance > hit->Distance + CLOSE ? 1 : 0;
		}
	}
	EXPECT_GT(holes.size(), 30u);
	std::vector<std::string> unseen;
	for (const auto& [collider, count] : holes)
	{
		if (count.All > 20 && count.Floating * 10 > count.All * 9)
		{
			unseen.push_back(collider->Holder().Parent()->Name() + "/" + collider->Holder().Name() + ": " +
			                 std::to_string(count.Floating) + " of " + std::to_string(count.All));
		}
	}
	EXPECT_THAT(unseen, testing::IsEmpty());
}

// A door, or a sign that leads to it.
TEST_P(SightTest, WayInIsVisibleFromEverySpawnPoint)
{
	const SceneObject* holder = engine::FindObject("Signs");
	const std::vector<SceneObject*> signs = holder != nullptr ? holder->Children() : std::vector<SceneObject*>();
	for (const PlayerRespawnPoint* point : engine::FindComponents<PlayerRespawnPoint>(true))
	{
		const SceneObject& start = point->Holder();
		bool isSeen = false;
		for (const MovingDoor* door : engine::FindComponents<MovingDoor>())
		{
			const SceneObject& frame = door->Holder();
			isSeen = isSeen || (IsInView(start, frame.TransformPoint({-0.8f, 2.0f, 0.0f})) &&
			                    IsInView(start, frame.TransformPoint({0.8f, 2.0f, 0.0f})));
		}
		for (const SceneObject* sign : signs)
		{
			const Vector3 way = sign->Position() - start.Position();
			isSeen = isSeen || (Dot(way.Normalized(), sign->Forward()) > 0.45f && IsInView(start, sign->Position()));
		}
		EXPECT_TRUE(isSeen) << start.Name();
	}
}

// The collider of stairs is a slope, which lies below parts of the visible steps.
TEST_P(SightTest, NoStepHidesAMineThatLiesOnStairs)
{
	constexpr float HEIGHT = 0.085f; // metres, of the mine
	constexpr float HALF_WIDTH = 0.13f;
	constexpr float STEP = 0.35f;
	const Vector3 up = Vector3::Up();
	const auto isVisible = [&](const Vector3& inPlace) {
		return !PhysicsWorld::Raycast({inPlace + up * STEP, -up}, STEP, 1 << DrawnWorld::LAYER);
	};
	for (float x = 32.0f; x < 88.0f; x += 0.2f)
	{
		for (float z = 32.0f; z < 88.0f; z += 0.2f)
		{
			for (const engine::RayHit& hit :
			     PhysicsWorld::RaycastAll({{x, 8.0f, z}, -up}, 8.1f, Physics::StaticObjects))
			{
				if (hit.Normal.Y > 0.99f || hit.Normal.Y < 0.75f)
				{
					continue; // no stairs
				}
				const Vector3 top = TripMineProjectile::PlaceBelow(hit.Point) + up * HEIGHT;
				const Vector3 corners[] = {{HALF_WIDTH, 0.0f, HALF_WIDTH}, {HALF_WIDTH, 0.0f, -HALF_WIDTH}};
				EXPECT_TRUE(isVisible(top + corners[0]) || isVisible(top - corners[0]) || isVisible(top + corners[1]) ||
				            isVisible(top - corners[1]))
				    << top.X << ' ' << top.Y << ' ' << top.Z;
			}
		}
	}
}

INSTANTIATE_TEST_SUITE_P(Maps, SightTest, testing::ValuesIn(AllMaps()),
                         [](const auto& inInfo) { return inInfo.param; });
