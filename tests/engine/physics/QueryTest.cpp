#include "PhysicsScene.h"

#include "engine/core/Resources.h"
#include "engine/physics/PhysicsWorld.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <limits>

using namespace engine;

namespace
{

constexpr float FAR = std::numeric_limits<float>::infinity();

std::string NameOf(const std::optional<RayHit>& inHit)
{
	return inHit ? inHit->Collider->Holder().Name() : "";
}

// A pyramid without a base, two metres wide and one high.
std::shared_ptr<CollisionMesh> MakeRoof()
{
	CollisionMesh mesh;
	mesh.Vertices = {{-1, 0, -1}, {1, 0, -1}, {1, 0, 1}, {-1, 0, 1}, {0, 1, 0}};
	mesh.Triangles = {0, 4, 1, 1, 4, 2, 2, 4, 3, 3, 4, 0};
	return std::make_shared<CollisionMesh>(std::move(mesh));
}

template <class Shape>
Shape& AddShape(const std::string& inName, const Vector3& inPosition)
{
	SceneObject& object = SceneObject::Create(inName);
	object.SetPosition(inPosition);
	return object.AddComponent<Shape>();
}

TEST(Queries, RayHitsEveryKindOfCollider)
{
	AddBox("Box", {0, 0, 0}, {2, 2, 2}).Holder().SetEuler({0, 45, 0});
	AddShape<SphereCollider>("Sphere", {10, 0, 0}).SetRadius(1.5f);
	auto& capsule = AddShape<CapsuleCollider>("Capsule", {20, 0, 0});
	capsule.SetAxis(CapsuleCollider::CapsuleAxis::Z);
	capsule.SetHeight(4.0f);
	auto& hull = AddShape<MeshCollider>("Hull", {30, 0, 0});
	hull.SetMesh(MakeRoof());
	hull.SetConvex(true);
	auto& roof = AddShape<MeshCollider>("Roof", {40, 0, 0});
	roof.SetMesh(MakeRoof());
	AddShape<MeshCollider>("Drawn", {50, 0, 0}).SetMesh(Resources::Load<CollisionMesh>("Shapes/Box"));
	roof.Holder().SetLocalScale({1, 3, 1});

	const struct
	{
		float X;
		float Distance;
		const char* Name;
		Vector3 Normal;
	} cases[] = {
	    {0.0f, 10.0f - std::sqrt(2.0f), "Box", {0, 0, 0}}, // on an edge: either normal will do
	    {0.5f, 10.0f - std::sqrt(2.0f) + 0.5f, "Box", Vector3{1, 0, -1}.Normalized()},
	    {10.0f, 8.5f, "Sphere", {0, 0, -1}},
	    {20.0f, 8.0f, "Capsule", {0, 0, -1}},
	    {30.0f, 9.5f, "Hull", Vector3{0, 1, -1}.Normalized()},
	    {40.0f, 9.0f + 0.5f / 3.0f, "Roof", Vector3{0, 1, -3}.Normalized()},
	    {50.2f, 9.5f, "Drawn", {0, 0, -1}},
	};
	for (const auto& check : cases)
	{
		const float height = check.Name == std::string("Hull") || check.Name == std::string("Roof") ? 0.5f : 0.0f;
		const auto hit = PhysicsWorld::Raycast({{check.X, height, -10}, {0, 0, 3}}, FAR);
		ASSERT_EQ(NameOf(hit), check.Name);
		EXPECT_NEAR(hit->Distance, check.Distance, 1e-3f) << check.Name;
		EXPECT_NEAR(hit->Point.Z, check.Distance - 10.0f, 1e-3f) << check.Name;
		if (check.Normal != Vector3::Zero())
		{
			EXPECT_LT(Distance(hit->Normal, check.Normal), 1e-3f) << check.Name;
		}
	}
}

TEST(Queries, RayIgnoresItsStartColliderTriggersAndMaskedLayers)
{
	AddBox("Own", {0, 0, 0}, {2, 2, 2});
	AddBox("Trigger", {0, 0, 3}, {1, 1, 1}).SetTrigger(true);
	AddBox("Glass", {0, 0, 5}, {1, 1, 1}, 12);
	AddBox("Sector", {0, 0, 7}, {1, 1, 1}, 31);
	AddBox("Wall", {0, 0, 9}, {1, 1, 1});
	const Ray ray{{0, 0, 0}, {0, 0, 1}};
	constexpr int SECTOR = std::numeric_limits<int>::min(); // bit 31

	EXPECT_EQ(NameOf(PhysicsWorld::Raycast(ray, FAR)), "Glass");
	EXPECT_EQ(NameOf(PhysicsWorld::Raycast(ray, FAR, 1)), "Wall");
	EXPECT_EQ(NameOf(PhysicsWorld::Raycast(ray, FAR, SECTOR)), "Sector");
	EXPECT_EQ(NameOf(PhysicsWorld::Raycast(ray, 8.4f, 1)), "") << "too short";
	EXPECT_EQ(NameOf(PhysicsWorld::Raycast(ray, FAR, 0)), "");

	std::vector<std::string> names;
	for (const RayHit& hit : PhysicsWorld::RaycastAll(ray, FAR))
	{
		names.push_back(hit.Collider->Holder().Name());
	}
	EXPECT_THAT(names, testing::ElementsAre("Glass", "Sector", "Wall"));
}

TEST(Queries, QueriesSeeChangesImmediately)
{
	SceneObject& parent = SceneObject::Create("Parent");
	BoxCollider& box = AddBox("Box", {0, 0, 5}, {1, 1, 1});
	box.Holder().SetParent(&parent);
	const Ray ray{{0, 0, 0}, {0, 0, 1}};
	const auto distance = [&] {
		PhysicsWorld::Raycast(ray, FAR, 2); // a query updates only the colliders of its layers
		const auto hit = PhysicsWorld::Raycast(ray, FAR, 1);
		return hit ? hit->Distance : -1.0f;
	};
	EXPECT_FLOAT_EQ(distance(), 4.5f);
	box.Holder().SetPosition({0, 0, 7});
	EXPECT_FLOAT_EQ(distance(), 6.5f);
	parent.SetPosition({0, 0, 10});
	EXPECT_FLOAT_EQ(distance(), 16.5f) << "moved by its parent";
	box.SetSize({1, 1, 3});
	EXPECT_FLOAT_EQ(distance(), 15.5f);
	box.Holder().SetLayer(4);
	EXPECT_FLOAT_EQ(distance(), -1.0f);
	box.Holder().SetLayer(0);
	box.SetEnabled(false);
	EXPECT_FLOAT_EQ(distance(), -1.0f);
	box.SetEnabled(true);
	EXPECT_FLOAT_EQ(distance(), 15.5f);
	parent.SetActive(false);
	EXPECT_FLOAT_EQ(distance(), -1.0f);
}

TEST(Queries, NanPositionDoesNotHideOtherColliders)
{
	AddBox("Wall", {0, 0, 5}, {1, 1, 1});
	BoxCollider& lost = AddBox("Lost", {0, 0, 9}, {1, 1, 1});
	const Ray ray{{0, 0, 0}, {0, 0, 1}};
	EXPECT_EQ(PhysicsWorld::RaycastAll(ray, FAR).size(), 2u);
	lost.Holder().SetPosition({0, std::numeric_limits<float>::quiet_NaN(), 0});
	EXPECT_EQ(NameOf(PhysicsWorld::Raycast(ray, FAR)), "Wall");
	lost.Holder().SetPosition({0, 0, 9});
	EXPECT_EQ(PhysicsWorld::RaycastAll(ray, FAR).size(), 2u);
}

TEST(Queries, OverlapSphereFindsTouchingColliders)
{
	AddBox("Near", {1, 0, 0}, {1, 1, 1});
	AddBox("Corner", {1, 1, 1}, {1, 1, 1}).Holder().SetPosition({1.2f, 1.2f, 1.2f});
	AddBox("Around", {0, 0, 0}, {20, 20, 20}, 23);
	auto& roof = AddShape<MeshCollider>("Roof", {-1.2f, 0, 0});
	roof.SetMesh(MakeRoof());
	const auto names = [](float inRadius, int inMask) {
		std::vector<std::string> found;
		for (const Collider* collider : PhysicsWorld::OverlapSphere({0, 0, 0}, inRadius, inMask))
		{
			found.push_back(collider->Holder().Name());
		}
		return found;
	};
	EXPECT_THAT(names(0.1f, -1), testing::UnorderedElementsAre("Around"));
	EXPECT_THAT(names(0.6f, 1), testing::UnorderedElementsAre("Near", "Roof"));
	EXPECT_THAT(names(1.1f, 1), testing::UnorderedElementsAre("Near", "Roof")) << "the corner is 1.21 away";
	EXPECT_THAT(names(1.3f, 1), testing::UnorderedElementsAre("Near", "Roof", "Corner"));
}

TEST(Queries, CapsuleCastStopsAtGapsNarrowerThanTheCapsule)
{
	AddFloor();
	AddBox("Left", {-1, 1, 5}, {1.2f, 2, 1});
	AddBox("Right", {1, 1, 5}, {1.2f, 2, 1});
	const auto cast = [](float inRadius) {
		return PhysicsWorld::CapsuleCast({0, inRadius + 0.2f, 0}, {0, 1.6f - inRadius, 0}, inRadius, {0, 0, 1}, 10.0f,
		                                 1);
	};
	EXPECT_EQ(NameOf(cast(0.3f)), "");
	const auto wide = cast(0.5f);
	ASSERT_TRUE(wide);
	// The gap is 0.8 wide: the round front enters it by 0.2.
	EXPECT_NEAR(wide->Distance, 4.5f - 0.3f, 1e-3f);
	EXPECT_NEAR(wide->Point.Z, 4.5f, 1e-3f);
}

} // namespace
