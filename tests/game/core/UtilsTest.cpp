#include "game/core/scene/Utils.h"
#include "game/core/data/ListExtension.h"
#include "game/core/maths/Math.h"
#include "game/core/scene/ScreenResolutionUtils.h"
#include "unused/core/maths/Planes.h"
#include "unused/core/scene/Checking.h"
#include "unused/core/text/StringConversion.h"

#include "engine/core/Random.h"
#include "engine/core/SceneObject.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "tests/support/TemplateText.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <numbers>
#include <stdexcept>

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

TEST(Utils, FormatsTimesAndRomanNumerals)
{
	EXPECT_EQ(Utils::FormatTime(75.25f), "01:15.250");
	EXPECT_EQ(Utils::FormatTime(59.9999f), "00:59.999");
	EXPECT_EQ(Utils::FormatTime(6000.0f), "100:00.000");
	const std::pair<int, const char*> numerals[] = {{1994, "MCMXCIV"}, {4, "IV"}, {88, "LXXXVIII"}, {0, ""}, {-5, ""}};
	for (const auto& [number, text] : numerals)
	{
		EXPECT_EQ(StringConversion::ToRomanNumerals(number), text);
	}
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

TEST(Utils, PlanesAndLines)
{
	const Vector3 slope = Vector3{0, 1, -1}.Normalized();
	EXPECT_FLOAT_EQ(Utils::GetYOnPlane(slope, {0, 2, 0}, 7, 3), 5.0f);
	EXPECT_EQ(Utils::GetYOnPlane(Vector3::Right(), {}, 0, 0), -1000.0f);
	EXPECT_FLOAT_EQ(Utils::GetDistance(Vector3::Up(), {0, 2, 0}, {5, 1, 5}), -1.0f);
	EXPECT_EQ(Utils::GetClosestPointOnPlane(Vector3::Up(), {0, 2, 0}, {5, 1, 5}), (Vector3{5, 2, 5}));
	EXPECT_EQ(Utils::GetClosestPointOnLine({1, 0}, {3, 0}, {5, 7}), (Vector2{3, 7}));
}

TEST(Utils, ScreenCoordinatesStartAtTheTop)
{
	EXPECT_EQ(Utils::World2Screen({1, 2, 3}), Vector2()) << "there is no camera";
	engine::Screen::SetResolution(800, 400);
	MakeTemplate("Camera", R"(<Object name="Camera"><Camera IsMain="true" FieldOfView="90"/></Object>)").Instantiate();
	// At a depth of 1, the view is two units high.
	const Vector2 point = Utils::World2Screen({0.5f, 0.5f, 1.0f});
	EXPECT_NEAR(point.X, 500.0f, 0.01f);
	EXPECT_NEAR(point.Y, 100.0f, 0.01f);
	const engine::Ray ray = Utils::Screen2WorldRay(point);
	EXPECT_NEAR(ray.Direction.Y, ray.Direction.Z * 0.5f, 1e-4f);
	Vector2 low, high;
	Utils::Calculate2DBB({{0, 0, 3}, {1, 1, 1}}, low, high);
	EXPECT_NEAR(low.X, 300.0f, 0.01f) << "the front of the box is 2 m away";
	EXPECT_NEAR(high.Y, 300.0f, 0.01f);
	Vector3 normal, origin;
	Utils::GetWorldPlaneFromScreen({0, 200}, {800, 200}, normal, origin);
	EXPECT_NEAR(std::abs(normal.Y), 1.0f, 1e-4f);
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

TEST(Checking, FailedNullCheckDisablesTheComponent)
{
	engine::SceneObject& object = engine::SceneObject::Create("Guard");
	engine::Camera& script = object.AddComponent<engine::Camera>();
	EXPECT_NO_THROW(Checking::NullCheck(&object, "The guard", &script));
	EXPECT_TRUE(script.IsEnabled());
	EXPECT_THAT([&] { Checking::NullCheck(nullptr, "The guard", &script); },
	            testing::ThrowsMessage<std::runtime_error>("The guard is null!"));
	EXPECT_FALSE(script.IsEnabled());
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
