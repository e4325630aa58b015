/*
 * Checks small helpers for text, plane geometry, screen projection and null checks against values
 * that can be worked out by hand. The projection test depends on its order: it first asks without
 * a camera, then sets the resolution and creates one.
 */
#include "game/core/scene/Utils.h"
#include "engine/core/SceneObject.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "unused/core/maths/Planes.h"
#include "unused/core/scene/Checking.h"
#include "unused/core/text/StringConversion.h"

#include "tests/support/TemplateText.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <stdexcept>

using engine::Vector2;
using engine::Vector3;

TEST(Utils, FormatsTimesAndRomanNumerals)
{
	EXPECT_EQ(Utils::FormatTime(75.25f), "01:15.250");
	// Milliseconds are cut off, since rounding would give 01:00.000.
	EXPECT_EQ(Utils::FormatTime(59.9999f), "00:59.999");
	EXPECT_EQ(Utils::FormatTime(6000.0f), "100:00.000");
	const std::pair<int, const char*> numerals[] = {{1994, "MCMXCIV"}, {4, "IV"}, {88, "LXXXVIII"}, {0, ""}, {-5, ""}};
	for (const auto& [number, text] : numerals)
	{
		EXPECT_EQ(StringConversion::ToRomanNumerals(number), text);
	}
}

TEST(Utils, PlanesAndLines)
{
	const Vector3 slope = Vector3{0, 1, -1}.Normalized();
	// The plane through (0, 2, 0) satisfies y = 2 + z, so z = 3 gives 5 whatever x is.
	EXPECT_FLOAT_EQ(Utils::GetYOnPlane(slope, {0, 2, 0}, 7, 3), 5.0f);
	// A vertical plane has no single height, so a fixed value is returned.
	EXPECT_EQ(Utils::GetYOnPlane(Vector3::Right(), {}, 0, 0), -1000.0f);
	// The distance is signed: the point lies one below the plane.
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
	// 400 pixels cover two units, so 0.5 is 100 pixels: right of the centre at 400, and up from
	// 200 to 100.
	EXPECT_NEAR(point.X, 500.0f, 0.01f);
	EXPECT_NEAR(point.Y, 100.0f, 0.01f);
	const engine::Ray ray = Utils::Screen2WorldRay(point);
	EXPECT_NEAR(ray.Direction.Y, ray.Direction.Z * 0.5f, 1e-4f);
	Vector2 low, high;
	Utils::Calculate2DBB({{0, 0, 3}, {1, 1, 1}}, low, high);
	// At a depth of 2 the view is four units high, so one unit is 100 pixels and the left edge is
	// at 400 - 100.
	EXPECT_NEAR(low.X, 300.0f, 0.01f) << "the front of the box is 2 m away";
	EXPECT_NEAR(high.Y, 300.0f, 0.01f);
	Vector3 normal, origin;
	Utils::GetWorldPlaneFromScreen({0, 200}, {800, 200}, normal, origin);
	EXPECT_NEAR(std::abs(normal.Y), 1.0f, 1e-4f);
}

TEST(Checking, FailedNullCheckDisablesTheComponent)
{
	engine::SceneObject& object = engine::SceneObject::Create("Guard");
	engine::Camera& script = object.AddComponent<engine::Camera>();
	EXPECT_NO_THROW(Checking::NullCheck(&object, "The guard", &script));
	EXPECT_TRUE(script.IsEnabled());
	// The check has to disable the script before it throws, as the exception leaves the function.
	EXPECT_THAT([&] { Checking::NullCheck(nullptr, "The guard", &script); },
	            testing::ThrowsMessage<std::runtime_error>("The guard is null!"));
	EXPECT_FALSE(script.IsEnabled());
}
