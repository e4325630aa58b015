#include "PhysicsScene.h"

#include "engine/physics/CharacterController.h"
#include "engine/physics/PhysicsWorld.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace engine;

namespace
{

// The origin is at the feet, as with the game's characters.
CharacterController& AddCharacter(const Vector3& inPosition)
{
	SceneObject& object = SceneObject::Create("Character");
	object.SetPosition(inPosition);
	object.SetLayer(8);
	auto& character = object.AddComponent<CharacterController>();
	character.SetRadius(0.3f);
	character.SetHeight(1.8f);
	character.SetCenter({0, 0.9f, 0});
	return character;
}

// Moves as the game does: while grounded, with one frame of gravity downwards. Returns how many moves ended on the
// ground.
int Walk(CharacterController& ioCharacter, const Vector3& inVelocity, double inSeconds)
{
	int grounded = 0;
	float fall = 0.0f;
	bool isGrounded = true;
	for (int i = 0; i < std::lround(inSeconds * 30.0); ++i)
	{
		constexpr float FRAME = 1.0f / 30.0f;
		fall = (isGrounded ? 0.0f : fall) - 9.81f * FRAME;
		Frame::Run(Time::SERVER_FRAME);
		isGrounded = ioCharacter.Move(Vector3{inVelocity.X, fall, inVelocity.Z} * FRAME);
		grounded += isGrounded ? 1 : 0;
	}
	return grounded;
}

TEST(Character, LandsOnTheGroundAndReportsItsActualVelocity)
{
	AddFloor();
	CharacterController& character = AddCharacter({0, 0.1f, 0});
	Frame::Run(Time::SERVER_FRAME);
	EXPECT_FALSE(character.Move({0, -0.05f, 0}));
	EXPECT_NEAR(character.Velocity().Y, -1.5f, 1e-3f);
	EXPECT_TRUE(character.Move({0, -1.0f, 0}));
	EXPECT_NEAR(character.Holder().Position().Y, 0.0f, 0.005f);

	EXPECT_TRUE(character.Move({0.1f, -0.01f, 0}));
	EXPECT_NEAR(character.Velocity().X, 3.0f, 1e-3f);
	EXPECT_NEAR(character.Velocity().Y, 0.0f, 0.1f);
	character.Move({});
	EXPECT_EQ(character.Velocity(), Vector3::Zero());
}

TEST(Character, SlidesAlongAWallAndStopsInACorner)
{
	AddFloor();
	AddBox("Wall", {5, 1, 0}, {1, 2, 40});
	AddBox("Across", {0, 1, 10}, {40, 2, 1});
	CharacterController& character = AddCharacter({0, 0, 0});
	Walk(character, {3, 0, 3}, 2.0);
	EXPECT_NEAR(character.Holder().Position().X, 4.2f, 0.01f);
	EXPECT_NEAR(character.Holder().Position().Z, 6.0f, 0.02f) << "the wall doesn't slow it down";
	EXPECT_NEAR(character.Velocity().X, 0.0f, 0.05f);
	Walk(character, {3, 0, 3}, 3.0);
	EXPECT_NEAR(character.Holder().Position().X, 4.2f, 0.01f);
	EXPECT_NEAR(character.Holder().Position().Z, 9.2f, 0.01f);
	EXPECT_NEAR(character.Velocity().Length(), 0.0f, 0.05f);
}

TEST(Character, ClimbsStepsUpToItsStepOffset)
{
	const struct
	{
		float Height;
		float SpeedZ;
		bool IsClimbed;
	} cases[] = {{0.2f, 3.0f, true},   {0.29f, 0.5f, true}, {0.29f, 6.0f, true},
	             {0.35f, 3.0f, false}, {1.0f, 3.0f, false}, {3.0f, 6.0f, false}};
	AddFloor();
	float x = 0.0f;
	for (const auto& check : cases)
	{
		x += 5.0f;
		AddBox("Step", {x, check.Height * 0.5f, 10.0f}, {4, check.Height, 18});
		CharacterController& character = AddCharacter({x, 0, 0});
		Walk(character, {0, 0, check.SpeedZ}, 4.5f / check.SpeedZ);
		const Vector3 position = character.Holder().Position();
		EXPECT_NEAR(position.Y, check.IsClimbed ? check.Height : 0.0f, 0.01f) << check.Height;
		EXPECT_NEAR(position.Z, check.IsClimbed ? 4.5f : 0.7f, 0.1f) << check.Height;
	}
}

TEST(Character, StaysGroundedOnStairsAndSlopes)
{
	AddFloor();
	for (int i = 0; i < 10; ++i)
	{
		AddBox("Stair", {0, 0.1f * (i + 1), 2.0f + 0.3f * i + 10.0f}, {4, 0.2f * (i + 1), 20});
	}
	CharacterController& onStairs = AddCharacter({0, 0, 0});
	EXPECT_EQ(Walk(onStairs, {0, 0, 4}, 2.0), 60);
	EXPECT_NEAR(onStairs.Holder().Position().Y, 2.0f, 0.01f);
	EXPECT_GE(Walk(onStairs, {0, 0, -4}, 2.0), 57);
	EXPECT_NEAR(onStairs.Holder().Position().Y, 0.0f, 0.01f);

	// Ramps of 30 and 60 degrees.
	AddBox("Ramp", {10, 0, 5}, {4, 0.2f, 10}).Holder().SetEuler({-30, 0, 0});
	AddBox("Steep", {20, 0, 5}, {4, 0.2f, 10}).Holder().SetEuler({-60, 0, 0});
	CharacterController& onRamp = AddCharacter({10, 0, 3});
	EXPECT_EQ(Walk(onRamp, {0, 0, 4}, 1.0), 30);
	EXPECT_NEAR(onRamp.Holder().Position().Z, 7.0f, 0.05f) << "no slower than on flat ground";
	EXPECT_NEAR(onRamp.Holder().Position().Y, 2.0f * std::tan(0.5236f) + 0.16f, 0.06f);
	EXPECT_EQ(Walk(onRamp, {0, 0, -4}, 0.5), 15);
	CharacterController& onSteep = AddCharacter({20, 0, 3});
	Walk(onSteep, {0, 0, 4}, 1.0);
	EXPECT_LT(onSteep.Holder().Position().Y, 0.05f);
}

TEST(Character, WalksOnMeshesWithoutCatchingOnTheirEdges)
{
	// A floor of many triangles.
	CollisionMesh mesh;
	constexpr int SIZE = 20;
	for (int z = 0; z <= SIZE; ++z)
	{
		for (int x = 0; x <= SIZE; ++x)
		{
			mesh.Vertices.push_back({x - 10.0f, 0.0f, z - 5.0f});
		}
	}
	for (int z = 0; z < SIZE; ++z)
	{
		for (int x = 0; x < SIZE; ++x)
		{
			const int corner = z * (SIZE + 1) + x;
			mesh.Triangles.insert(mesh.Triangles.end(), {corner, corner + SIZE + 1, corner + SIZE + 2, corner,
			                                             corner + SIZE + 2, corner + 1});
		}
	}
	SceneObject::Create("Floor").AddComponent<MeshCollider>().SetMesh(std::make_shared<CollisionMesh>(std::move(mesh)));
	ASSERT_TRUE(PhysicsWorld::Raycast({{0.3f, 2, 0.2f}, {0, -1, 0}}, 5.0f)) << "the mesh faces up";
	CharacterController& character = AddCharacter({0, 0, 0});
	EXPECT_EQ(Walk(character, {2.1f, 0, 4.7f}, 2.0), 60);
	EXPECT_NEAR(character.Holder().Position().X, 4.2f, 0.01f);
	EXPECT_NEAR(character.Holder().Position().Z, 9.4f, 0.01f);
	EXPECT_NEAR(character.Holder().Position().Y, 0.0f, 0.01f);
}

TEST(Character, TeleportingAndCrouchingTakeEffectInTheNextMove)
{
	AddFloor();
	AddBox("Ceiling", {0, 1.6f, 10}, {4, 1.0f, 4}); // 1.1 above the floor
	CharacterController& character = AddCharacter({0, 0, 0});
	Walk(character, {0, 0, 6}, 2.0);
	EXPECT_NEAR(character.Holder().Position().Z, 7.7f, 0.02f);
	character.SetHeight(0.9f);
	character.SetCenter({0, 0.45f, 0});
	Walk(character, {0, 0, 6}, 0.5);
	EXPECT_NEAR(character.Holder().Position().Z, 10.7f, 0.02f);

	character.Holder().SetPosition({20, 0, 0});
	character.Move({0, 0, 0.1f});
	EXPECT_NEAR(character.Holder().Position().X, 20.0f, 1e-4f);
	EXPECT_NEAR(character.Holder().Position().Z, 0.1f, 1e-4f);
	character.SetEnabled(false);
	character.Move({0, 0, 5});
	EXPECT_NEAR(character.Holder().Position().Z, 0.1f, 1e-4f);
}

TEST(Character, SimpleMoveAppliesGravity)
{
	AddFloor();
	CharacterController& character = AddCharacter({0, 5, 0});
	int frames = 0;
	while (!character.IsGrounded() && frames < 100)
	{
		Frame::Run(Time::SERVER_FRAME);
		character.SimpleMove({});
		++frames;
	}
	EXPECT_NEAR(frames / 30.0, std::sqrt(2 * 5 / 9.81), 0.07);
	character.SimpleMove({3, 100, 0});
	EXPECT_NEAR(character.Holder().Position().X, 0.1f, 1e-3f);
	EXPECT_NEAR(character.Holder().Position().Y, 0.0f, 0.01f);
}

TEST(Character, DoesNotTunnelThroughThinWalls)
{
	AddFloor();
	AddBox("Wall", {0, 1, 5}, {20, 2, 0.02f});
	CharacterController& character = AddCharacter({0, 0, 0});
	character.Move({0, 0, 50});
	EXPECT_LT(character.Holder().Position().Z, 5.0f);
}

} // namespace
