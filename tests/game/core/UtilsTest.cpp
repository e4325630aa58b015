#include "game/core/scene/Utils.h"
#include "game/core/data/ListExtension.h"
#include "game/core/maths/Math.h"
#include "game/core/scene/ScreenResolutionUtils.h"

#include "engine/core/Random.h"
#include "engine/core/SceneObject.h"
#include "engine/physics/Collider.h"
#include "engine/render/Screen.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <numbers>

using engine::Vector2;
using engine::Vector3;
using ::testing::ElementsAre;

TEST(Math, AnglesAreWrappedOnceAndClamped)
{
	struct Case
	{
		float Angle;
		Vector2 Limit;
		float Expected;
	};
	for (const Case& each : {Case{-400, {0, 0}, -40}, {370, {-80, 80}, 10}, {100, {-80, 80}, 80}, {-750, {0, 0}, -390}})
	{
		EXPECT_FLOAT_EQ(Math::NormalizeAndClampAngleDeg(each.Angle, each.Limit), each.Expected);
	}
	constexpr float PI = std::numbers::pi_v<float>;
	EXPECT_FLOAT_EQ(Math::GetAngle(Vector3::Forward(), Vector3::Right()), 1.5f * PI);
	EXPECT_FLOAT_EQ(Math::GetAngle(Vector3::Right(), Vector3::Forward()), 0.5f * PI);
	EXPECT_FLOAT_EQ(Math::GetAngle(Vector3::Forward(), Vector3::Forward() * -1.0f), PI);
}

TEST(Math, BoundingBoxRotatesWithItsObject)
{
	engine::SceneObject& object = engine::SceneObject::Create("Crate");
	object.SetPose({5, 0, 0}, engine::Quaternion::FromEuler(0, 90, 0));
	object.SetLocalScale({1, 2, 3});
	const engine::Bounds box = Math::GetBoundingBox(object);
	EXPECT_LT(Distance(box.Size(), {3, 2, 1}), 1e-4f);
	EXPECT_EQ(box.Center, (Vector3{5, 0, 0}));
}

TEST(Utils, RandomIndexFollowsTheWeights)
{
	EXPECT_EQ(Utils::RandomIndex({}), -1);
	EXPECT_EQ(Utils::RandomIndex({0, 0}), -1);
	EXPECT_EQ(Utils::RandomIndex({2}), 0);
	engine::Random::Seed(1);
	std::vector<int> counts(4);
	for (int i = 0; i < 4000; ++i)
	{
		++counts[static_cast<std::size_t>(Utils::RandomIndex({0, 1, 3, 0}))];
	}
	EXPECT_EQ(counts[0] + counts[3], 0);
	EXPECT_NEAR(counts[2], 3000, 150);
}

TEST(Utils, FindsDerivedComponentTypes)
{
	std::vector<std::string> names;
	for (const engine::ComponentType* type : Utils::FindAllDerivedClassTypes<engine::Collider>())
	{
		names.push_back(type->Name());
	}
	EXPECT_THAT(names, testing::IsSupersetOf({"BoxCollider", "SphereCollider", "CharacterController"}));
	EXPECT_THAT(names, testing::Not(testing::Contains("RigidBody")));
}

TEST(Utils, DeviceIdIsPersistent)
{
	const std::string id = Utils::GetDeviceUniqueIdentifier();
	EXPECT_EQ(id.size(), 16u);
	EXPECT_EQ(Utils::GetDeviceUniqueIdentifier(), id);
}

TEST(ScreenResolutionUtils, WidePhonesGetAWiderReferenceWidth)
{
	engine::Screen::SetResolution(1950, 900);
	EXPECT_FLOAT_EQ(ScreenResolutionUtils::GetReferenceWidth(), 2496.0f);
	EXPECT_NEAR(ScreenResolutionUtils::GetModelScaleFactor(), 0.8205f, 1e-4f);
	struct Case
	{
		int Width, Height;
		bool IsWide, IsSuperWide;
	};
	for (const Case& each : {Case{1920, 1080, true, false},
	                         {1700, 1000, true, false},
	                         {2436, 1125, false, true},
	                         {1870, 1000, true, false},
	                         {1024, 768, false, false}})
	{
		engine::Screen::SetResolution(each.Width, each.Height);
		EXPECT_EQ(ScreenResolutionUtils::IsWide(), each.IsWide) << each.Width;
		EXPECT_EQ(ScreenResolutionUtils::IsSuperWide(), each.IsSuperWide) << each.Width;
	}
	EXPECT_FLOAT_EQ(ScreenResolutionUtils::GetReferenceWidth(), 2496.0f) << "computed only once";
}

TEST(ListExtension, ResizeTruncatesOrFills)
{
	std::vector<int> list = {1, 2, 3};
	ListExtension::Resize(list, 5);
	EXPECT_THAT(list, ElementsAre(1, 2, 3, 0, 0));
	ListExtension::Resize(list, 1);
	ListExtension::Resize(list, 2, 9);
	EXPECT_THAT(list, ElementsAre(1, 9));
}
