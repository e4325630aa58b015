#include "engine/core/Resources.h"
#include "engine/core/Scene.h"
#include "engine/render/Camera.h"
#include "engine/render/LodGroup.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/OcclusionBudget.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Renderer.h"
#include "engine/render/Screen.h"
#include "engine/render/TrailRenderer.h"
#include "tests/support/Frames.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <tuple>

using namespace engine;

namespace
{

ParticleSystem& CreateSparks(float inDuration, bool inIsLooping)
{
	SceneObject& object = SceneObject::Create("Sparks");
	object.SetActive(false);
	auto& sparks = object.AddComponent<ParticleSystem>();
	sparks.SetDuration(inDuration);
	sparks.SetLooping(inIsLooping);
	sparks.SetStartLifetime(0.5f, 1.0f);
	object.SetActive(true);
	return sparks;
}

} // namespace

TEST(Camera, ConvertsBetweenWorldAndScreenCoordinates)
{
	Screen::SetResolution(1000, 500);
	SceneObject& object = SceneObject::Create("Eye");
	auto& camera = object.AddComponent<Camera>();
	camera.SetEnabled(false);
	camera.SetFieldOfView(90.0f);
	object.SetPosition({10.0f, 2.0f, 0.0f});
	object.SetEuler({0.0f, 90.0f, 0.0f});

	// Five metres ahead, one up and one to the right of a camera that looks along x.
	const Vector3 seen = camera.WorldToScreen({15.0f, 3.0f, -1.0f});
	EXPECT_NEAR(seen.X, 550.0f, 0.01f);
	EXPECT_NEAR(seen.Y, 300.0f, 0.01f);
	EXPECT_NEAR(seen.Z, 5.0f, 1e-4f);
	EXPECT_LT((camera.ScreenToWorld(seen) - Vector3{15.0f, 3.0f, -1.0f}).Length(), 1e-4f);
	EXPECT_LT(camera.WorldToScreen({5.0f, 2.0f, 0.0f}).Z, 0.0f);

	const Ray ray = camera.ScreenToRay({seen.X, seen.Y});
	EXPECT_LT(Cross(ray.Direction, Vector3{5.0f, 1.0f, -1.0f}.Normalized()).Length(), 1e-4f);

	camera.SetViewport({0.5f, 0.0f, 0.5f, 1.0f});
	EXPECT_NEAR(camera.WorldToScreen({15.0f, 2.0f, 0.0f}).X, 750.0f, 0.01f);
}

// Like first-person hands, which are modelled stretched out and then hold a weapon in front of the camera.
TEST(SkinnedRenderer, BoundsFollowTheBones)
{
	const auto mesh = std::make_shared<Mesh>();
	std::vector<MeshVertex> vertices(2);
	vertices[0].Position = {-0.5f, 0.0f, -9.0f};
	vertices[1].Position = {0.5f, 0.0f, -9.0f};
	std::vector<std::uint32_t> indices = {0, 1, 0};
	mesh->SetGeometry(vertices, indices, {});
	mesh->SetBones({{"Left", {}}, {"Right", {}}});
	SceneObject& body = SceneObject::Create("Body");
	SceneObject& left = SceneObject::Create("Left", &body);
	SceneObject& right = SceneObject::Create("Right", &body);
	auto& skin = SceneObject::Create("Skin", &body).AddComponent<SkinnedRenderer>();
	skin.SetMesh(mesh);

	left.SetPosition({1.0f, 2.0f, 5.0f});
	right.SetPosition({2.0f, 2.0f, 5.0f});
	EXPECT_EQ(skin.Bounds().Center, (Vector3{1.5f, 2.0f, 5.0f}));
	EXPECT_GE(skin.Bounds().HalfExtents.X, 0.5f);
}

TEST(Renderer, MaterialIsInstantiatedOnlyOnce)
{
	const auto shared = std::make_shared<Material>("Lit");
	auto& one = SceneObject::Create("One").AddComponent<MeshRenderer>();
	auto& other = SceneObject::Create("Other").AddComponent<MeshRenderer>();
	one.SetSharedMaterials({shared});
	other.SetSharedMaterials({shared});

	one.MaterialInstance()->SetMainColor({1.0f, 0.0f, 0.0f, 1.0f});
	EXPECT_EQ(one.MaterialInstance(), one.SharedMaterial());
	EXPECT_EQ(one.SharedMaterial()->MainColor(), (Color{1.0f, 0.0f, 0.0f, 1.0f}));
	EXPECT_EQ(other.SharedMaterial()->MainColor(), Color());

	one.SetSharedMaterial(shared);
	EXPECT_NE(one.MaterialInstance(), shared);
}

TEST(ParticleSystem, PlayingStateFollowsTheClock)
{
	ParticleSystem& once = CreateSparks(2.0f, false);
	ParticleSystem& forever = CreateSparks(2.0f, true);
	ParticleSystem& stopped = CreateSparks(2.0f, true);
	RunSeconds(1.5);
	stopped.StopEmitting();
	EXPECT_TRUE(stopped.IsPlaying());
	EXPECT_FALSE(stopped.IsEmitting());
	RunSeconds(1.2);
	EXPECT_FALSE(stopped.IsPlaying());
	EXPECT_TRUE(once.IsPlaying()); // the last particles are still alive
	EXPECT_NEAR(forever.PlaybackTime(), 0.7f, 1e-3f);
	RunSeconds(0.5);
	EXPECT_FALSE(once.IsPlaying());
	EXPECT_TRUE(forever.IsPlaying());

	once.Play();
	EXPECT_TRUE(once.IsPlaying());
	once.Holder().SetActive(false);
	EXPECT_FALSE(once.IsPlaying());
}

TEST(ParticleSystem, EmitsAtItsRateWhenParticlesAreRead)
{
	ParticleSystem& sparks = CreateSparks(10.0f, true);
	sparks.SetStartLifetime(1.0f, 1.0f);
	sparks.SetEmissionRate(50.0f);
	RunSeconds(3.0);
	EXPECT_NEAR(static_cast<double>(sparks.Particles().size()), 50.0, 3.0);
	sparks.Clear();
	EXPECT_TRUE(sparks.Particles().empty());
}

TEST(ParticleSystem, EmitsItsBurstsInEveryLoop)
{
	ParticleSystem& sparks = CreateSparks(0.25f, true);
	sparks.SetEmissionRate(0.0f);
	sparks.SetStartLifetime(10.0f, 10.0f);
	sparks.SetBursts({{0.0f, 1}, {0.2f, 1}});
	EXPECT_EQ(sparks.Particles().size(), 1u) << "in the first frame";
	for (int i = 0; i < 10; ++i)
	{
		RunSeconds(0.1);
		sparks.Particles();
	}
	EXPECT_EQ(sparks.Particles().size(), 8u);
}

TEST(TrailRenderer, KeepsThePathOfItsLength)
{
	SceneObject& object = SceneObject::Create("Bullet");
	auto& trail = object.AddComponent<TrailRenderer>();
	trail.SetLength(0.5f);
	for (int i = 0; i < 10; ++i)
	{
		object.SetPosition({static_cast<float>(i), 0.0f, 0.0f});
		RunSeconds(0.1);
		TrailRenderer::FollowAll();
	}
	EXPECT_NEAR(trail.Points().front().Position.X, 4.0f, 0.01f);
	EXPECT_EQ(trail.Points().back().Position, object.Position());
	// A reused pooled bullet must not draw a line from its last position.
	object.SetActive(false);
	object.SetPosition({100.0f, 0.0f, 0.0f});
	object.SetActive(true);
	TrailRenderer::FollowAll();
	EXPECT_EQ(trail.Points().size(), 1u);
}

TEST(LodGroup, ShowsTheLevelForTheDistanceToTheCamera)
{
	SceneObject& eye = SceneObject::Create("Eye");
	auto& camera = eye.AddComponent<Camera>();
	camera.SetFieldOfView(90.0f);
	SceneObject& object = SceneObject::Create("Tree");
	auto& fine = object.AddComponent<MeshRenderer>();
	auto& coarse = object.AddComponent<MeshRenderer>();
	auto& group = object.AddComponent<LodGroup>();
	group.SetLevels({{0.25f, {fine}}, {0.05f, {coarse}}});
	// At a distance of 1, the view is 2 high, so the object of size 1 fills half of it.
	for (const auto& [distance, showsFine, showsCoarse] :
	     {std::tuple{1.0f, true, false}, std::tuple{5.0f, false, true}, std::tuple{50.0f, false, false}})
	{
		object.SetPosition({0.0f, 0.0f, distance});
		LodGroup::Apply(camera);
		EXPECT_EQ(!fine.IsHiddenByLevel, showsFine) << distance;
		EXPECT_EQ(!coarse.IsHiddenByLevel, showsCoarse) << distance;
	}
	LodGroup::ApplyCoarsest();
	EXPECT_TRUE(fine.IsHiddenByLevel);
	EXPECT_FALSE(coarse.IsHiddenByLevel);
	group.SetEnabled(false);
	EXPECT_FALSE(fine.IsHiddenByLevel || coarse.IsHiddenByLevel);
}

class MeshShapes : public testing::TestWithParam<const char*>
{
};

TEST_P(MeshShapes, IsOneUnitLargeWithNormalsPointingOutwards)
{
	const std::shared_ptr<Mesh> mesh = Resources::Load<Mesh>(std::string("Shapes/") + GetParam());
	ASSERT_NE(mesh, nullptr);
	const Vector3 size = mesh->Bounds().Size();
	EXPECT_NEAR(std::max({size.X, size.Y, size.Z}), 1.0f, 0.02f);
	const std::vector<MeshVertex>& vertices = mesh->Vertices();
	const std::vector<std::uint32_t>& indices = mesh->Indices();
	for (std::size_t i = 0; i + 2 < indices.size(); i += 3)
	{
		const MeshVertex& a = vertices[indices[i]];
		const MeshVertex& b = vertices[indices[i + 1]];
		const MeshVertex& c = vertices[indices[i + 2]];
		// Normals must point to the rendered side.
		EXPECT_GT(Dot(Cross(b.Position - a.Position, c.Position - a.Position), a.Normal + b.Normal + c.Normal), 0.0f);
	}
}

INSTANTIATE_TEST_SUITE_P(BuiltIn, MeshShapes, testing::Values("Box", "Sphere", "Cylinder", "Cone", "Quad", "Plane"));

TEST(OcclusionBudget, LeavesOutOcclusionForGoodOnceTheGpuIsTooSlow)
{
	OcclusionBudget budget;
	const struct
	{
		const char* Situation;
		double GpuMilliseconds; // for each frame
		double Seconds;
		bool HasTime;
	} steps[] = {
	    {"a driver that can't measure it", 0.0, 10.0, false},
	    {"without room for it", 13.0, 10.0, false},
	    {"with room for it", 8.0, 3.0, true},
	    {"slower with it, but in time", 14.0, 10.0, true},
	    {"a single slow frame", 80.0, 1.0 / 60.0, true},
	    {"a busy scene", 14.0, 10.0, true},
	    {"too late", 17.0, 5.0, false},
	    {"an empty scene", 3.0, 60.0, false},
	};
	const auto run = [&](double inGpuMilliseconds, double inSeconds, double inFramesPerSecond) {
		for (double seconds = 0.0; seconds < inSeconds; seconds += 1.0 / inFramesPerSecond)
		{
			budget.HandleFrame(inGpuMilliseconds / 1000.0, 1.0 / inFramesPerSecond);
		}
		return budget.HasTime();
	};
	for (const auto& step : steps)
	{
		EXPECT_EQ(run(step.GpuMilliseconds, step.Seconds, 60.0), step.HasTime) << step.Situation;
	}
	EXPECT_TRUE(run(17.0, 5.0, 30.0)) << "at half the frame rate";
	EXPECT_FALSE(run(34.0, 5.0, 30.0));
	budget.Reset();
	EXPECT_TRUE(run(3.0, 5.0, 30.0)) << "at a lower resolution";
}
