/*
 * Tests the movements behind the menus: a camera that turns between two sides, characters that
 * move to their loadout places and back, and a camera that circles a target. Each test starts a
 * movement, runs simulated time and compares the pose within a tolerance. The first two repeat
 * their round to show that a finished movement can be started again.
 */
#include "engine/core/Scene.h"
#include "engine/maths/Scalar.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "tests/support/Frames.h"
#include "tests/support/TemplateText.h"
#include "unused/menus/loadouts/turntable/CameraRotator.h"
#include "unused/menus/loadouts/turntable/CharacterPositioning.h"
#include "unused/menus/loadouts/turntable/SceneRotator.h"

#include <gtest/gtest.h>

#include <cmath>

using engine::DeltaAngle;
using engine::SceneObject;
using engine::Vector3;

TEST(MenuCamerasTest, SceneRotatesToEitherSideAndStops)
{
	SceneObject& eye = SceneObject::Create("Eye");
	// The eye begins at 180 degrees, the heister's side, so the first request has nowhere to go
	// and the second reverses it at once.
	eye.SetEuler({0.0f, 180.0f, 0.0f});
	auto& rotator = eye.AddComponent<SceneRotator>();
	RunSeconds(0.1);
	for (int i = 0; i < 2; ++i)
	{
		rotator.RotateToHeister();
		// A change of direction must not leave two competing rotations.
		rotator.RotateToCop();
		RunSeconds(8.0);
		// DeltaAngle measures the short way round: an angle of 359.9 is 0.1 away from 0, where a
		// plain difference would fail.
		EXPECT_NEAR(DeltaAngle(eye.Euler().Y, 0.0f), 0.0f, 0.2f);
		EXPECT_EQ(rotator.Side(), MultiplayerDefs::Side::SideBlue);
		// Half a second later the angle must be the same, which shows that the rotation has ended
		// and does not just pass through the right value.
		const float rest = eye.Euler().Y;
		RunSeconds(0.5);
		EXPECT_NEAR(DeltaAngle(eye.Euler().Y, rest), 0.0f, 0.01f);
		rotator.RotateToHeister();
		RunSeconds(8.0);
		EXPECT_NEAR(DeltaAngle(eye.Euler().Y, 180.0f), 0.0f, 0.2f);
	}
}

TEST(MenuCamerasTest, CharactersMoveToTheLoadoutsAndBack)
{
	// Each clip moves Body from its start to an end place within one second, 2 along X or 3 along
	// Z. The clips are stored before the template is built because its players refer to them by
	// name.
	engine::Storage::Write("Places.clips", R"(<Clips>
		<Clip Name="CopPlace" Length="1"><Bone Name="Body"><Key Time="0"/><Key Time="1" Position="2 0 0"/></Bone></Clip>
		<Clip Name="HeisterPlace" Length="1"><Bone Name="Body"><Key Time="0"/><Key Time="1" Position="0 0 3"/></Bone></Clip></Clips>)");
	SceneObject& room = *MakeTemplate("Room", R"(<Object name="Room"><CharacterPositioning/>
		<Object name="Cop"><ClipPlayer Clips="Places" PlaysOnWake="false"/><CharacterPlace m_Side="SideBlue"/><Object name="Body"/></Object>
		<Object name="Heister"><ClipPlayer Clips="Places" PlaysOnWake="false"/><CharacterPlace m_Side="SideRed"/><Object name="Body"/></Object></Object>)")
	                         .Instantiate();
	auto& positioning = *room.GetComponent<CharacterPositioning>();
	const Vector3 cop = room.Find("Cop/Body")->LocalPosition();
	const auto way = [&room](const char* inPath) { return room.Find(inPath)->LocalPosition(); };
	RunFrame();
	for (int i = 0; i < 2; ++i)
	{
		positioning.LoadoutPosition();
		RunSeconds(0.3);
		// A repeated request must not start the movement again. After 0.45 seconds in all, Body
		// has to be past 1.6 of its 2 units, which the 0.15 seconds since this call could hardly
		// achieve.
		positioning.LoadoutPosition(); // while they are moving
		RunSeconds(0.15);
		EXPECT_GT(way("Cop/Body").X, 1.6f);
		EXPECT_GT(way("Heister/Body").Z, 2.4f);
		// The way back starts before the characters have been given time to rest, and has to bring
		// them near their start equally fast.
		positioning.MainMenuPosition();
		RunSeconds(0.45);
		EXPECT_LT(engine::Distance(way("Cop/Body"), cop), 0.4f);
		EXPECT_LT(way("Heister/Body").Z, 0.6f);
	}
}

TEST(MenuCamerasTest, CameraOrbitsItsTarget)
{
	// Seen from the target, the eye is 1 up and 4 back along Z. Height and horizontal distance are
	// the two values that an orbit must keep.
	SceneObject& room = *MakeTemplate("Room", R"(<Object name="Room"><Object name="Target" position="1 1 1"/>
		<Object name="Eye" position="1 2 -3"><CameraRotator m_Target="../Target"/></Object></Object>)")
	                         .Instantiate();
	const SceneObject& eye = *room.Find("Eye");
	const Vector3 target = room.Find("Target")->Position();
	// Without a request the camera stays at the place the layout gives it.
	RunSeconds(0.5);
	EXPECT_NEAR(engine::Distance(eye.Position(), {1.0f, 2.0f, -3.0f}), 0.0f, 0.01f);
	eye.GetComponent<CameraRotator>()->RotateToCop();
	RunSeconds(5.0);
	const Vector3 way = eye.Position() - target;
	EXPECT_NEAR(way.Y, 1.0f, 0.1f);
	EXPECT_NEAR(std::hypot(way.X, way.Z), 4.0f, 0.1f);
	// Z has gone from -4 to nearly +4, the opposite side. With the radius still 4, the camera is
	// on its circle and has not stopped on a straight line through the target.
	EXPECT_GT(way.Z, 3.5f);
}
