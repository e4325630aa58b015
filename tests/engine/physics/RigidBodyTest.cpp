#include "PhysicsScene.h"

#include "engine/core/ComponentType.h"
#include "engine/core/StepMotion.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Contact.h"
#include "engine/physics/Joints.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/RigidBody.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace engine;

namespace
{

RigidBody& AddCrate(const Vector3& inPosition, const Vector3& inSize = Vector3::One())
{
	BoxCollider& box = AddBox("Crate", inPosition, inSize, 23);
	return box.Holder().AddComponent<RigidBody>();
}

class ContactRecorder : public Component
{
public:
	void HandleContactBegan(const Contact& inContact) override
	{
		++Begun;
		Own = &inContact.Own.Holder();
		Other = &inContact.Other.Holder();
		Point = inContact.Points.front();
		Normal = inContact.Normal;
		At = Time::Now();
	}
	void HandleContactStays(const Contact&) override { ++Stayed; }

	int Begun = 0;
	int Stayed = 0;
	SceneObject* Own = nullptr;
	SceneObject* Other = nullptr;
	Vector3 Point;
	Vector3 Normal;
	double At = 0.0;
};
const Registration<ContactRecorder> CONTACT_RECORDER("ContactRecorder");

TEST(Bodies, FallingCrateLandsAndGoesToSleep)
{
	AddFloor();
	RigidBody& crate = AddCrate({0, 5.5f, 0});
	auto& recorder = crate.Holder().AddComponent<ContactRecorder>();
	const double start = Time::Now();
	RunSeconds(0.5);
	EXPECT_NEAR(crate.Velocity().Y, -9.81f * 0.5f, 0.1f);
	EXPECT_NEAR(crate.Holder().Position().Y, 5.5f - 9.81f * 0.125f, 0.1f);
	RunSeconds(3.0);
	EXPECT_NEAR(crate.Holder().Position().Y, 0.5f, 0.01f);
	EXPECT_NEAR(recorder.At - start, std::sqrt(2 * 5 / 9.81), 0.05);
	EXPECT_EQ(recorder.Begun, 1);
	EXPECT_GT(recorder.Stayed, 10);
	EXPECT_EQ(recorder.Other->Name(), "Floor");
	EXPECT_NEAR(recorder.Normal.Y, 1.0f, 1e-3f);
	EXPECT_NEAR(recorder.Point.Y, 0.0f, 0.01f);
	EXPECT_TRUE(crate.IsSleeping());
	EXPECT_EQ(crate.Velocity(), Vector3::Zero());

	const int stayed = recorder.Stayed;
	RunSeconds(0.5);
	EXPECT_EQ(recorder.Stayed, stayed) << "a sleeping crate gets no contact events";
}

TEST(Bodies, AreRenderedBetweenTwoStepsUnlessTheyAreTeleported)
{
	RigidBody& crate = AddCrate({0, 0, 0});
	crate.SetUsesGravity(false);
	crate.SetVelocity({6, 0, 0});
	SceneObject& lamp = SceneObject::Create("Lamp", &crate.Holder());
	lamp.SetLocalPosition({0, 1, 0});
	const auto render = [&] {
		const StepMotion::Rendering rendering(0.5f);
		return lamp.Position();
	};
	RunFrame();
	RunFrame();
	EXPECT_LT(Distance(render(), {0.35f, 1, 0}), 1e-4f);
	EXPECT_LT(Distance(lamp.Position(), {0.4f, 1, 0}), 1e-4f) << "for all code";
	crate.Holder().SetPosition({0, 9, 0});
	EXPECT_LT(Distance(render(), {0, 10, 0}), 1e-4f);
	RunFrame();
	EXPECT_LT(Distance(lamp.Position(), {0.2f, 10, 0}), 1e-4f) << "the physics has noticed";
}

TEST(Bodies, VelocitySetWhileInactiveSurvivesActivation)
{
	RigidBody& crate = AddCrate({0, 0, 0});
	crate.SetUsesGravity(false);
	crate.SetVelocity({9, 9, 9});
	Frame::Run(Time::SERVER_FRAME);
	for (int use = 0; use < 2; ++use)
	{
		crate.Holder().SetActive(false);
		EXPECT_EQ(crate.Velocity(), Vector3::Zero()) << "reset after the last use";
		crate.Holder().SetPose({0, 0, 0}, {});
		crate.SetVelocity({1, 0, 0});
		crate.AddForce({2, 0, 0}, ForceMode::VelocityChange);
		crate.SetAngularVelocity({0, 2, 0});
		crate.Holder().SetActive(true);
		RunSeconds(1.0);
		EXPECT_NEAR(crate.Holder().Position().X, 3.0f, 1e-3f);
		// Clockwise as seen from above, like all our rotations.
		EXPECT_GT(Dot(crate.Holder().Forward(), Quaternion::FromEuler({0, 112, 0}).Forward()), 0.99f);
		EXPECT_NEAR(crate.AngularVelocity().Y, 2.0f, 0.15f);
	}
	// A delayed throw: held as kinematic, given its velocity, then released.
	crate.SetKinematic(true);
	crate.SetVelocity({0, 0, 2});
	RunSeconds(0.5);
	EXPECT_NEAR(crate.Holder().Position().X, 3.0f, 1e-3f);
	crate.SetKinematic(false);
	RunSeconds(0.5);
	EXPECT_NEAR(crate.Holder().Position().Z, 1.0f, 0.02f);
}

TEST(Bodies, ForceModesDifferInMassAndTimeStep)
{
	const struct
	{
		ForceMode Mode;
		float Speed;
	} cases[] = {{ForceMode::Force, 2.0f / 60 / 4},
	             {ForceMode::Acceleration, 2.0f / 60},
	             {ForceMode::Impulse, 0.5f},
	             {ForceMode::VelocityChange, 2.0f}};
	for (const auto& check : cases)
	{
		RigidBody& crate = AddCrate({0, 0, 0});
		crate.SetMass(4.0f);
		crate.SetMaxAngularVelocity(100.0f);
		crate.SetUsesGravity(false);
		crate.AddForceAtPosition({0, 0, 2}, {1, 0, 0}, check.Mode);
		EXPECT_FLOAT_EQ(crate.Velocity().Z, check.Speed);
		// The moment of inertia of a cube is a sixth of its mass times its squared side.
		EXPECT_NEAR(crate.AngularVelocity().Y, -check.Speed * 6.0f, check.Speed * 0.05f);
		crate.Holder().SetActive(false);
	}
	RigidBody& near = AddCrate({1.5f, 0, 0});
	RigidBody& far = AddCrate({3, 0, 0});
	for (RigidBody* body : {&near, &far})
	{
		body->AddExplosionForce(10.0f, {0, 0, 0}, 2.0f, ForceMode::Impulse);
	}
	EXPECT_NEAR(near.Velocity().X, 5.0f, 1e-3f);
	EXPECT_EQ(far.Velocity(), Vector3::Zero());
}

TEST(Bodies, DragAndMaximumAngularVelocityApply)
{
	RigidBody& body = AddCrate({0, 0, 0});
	body.SetUsesGravity(false);
	body.SetDrag(10.0f);
	body.SetAngularDrag(0.0f);
	body.SetMaxAngularVelocity(3.0f);
	body.SetVelocity({1, 0, 0});
	body.AddTorque({0, 50, 0}, ForceMode::VelocityChange);
	RunSeconds(1.0 / 30.0);
	EXPECT_NEAR(body.Velocity().X, std::pow(1.0f - 10.0f / 60.0f, 2.0f), 1e-3f);
	EXPECT_NEAR(body.AngularVelocity().Length(), 3.0f, 1e-3f);
}

TEST(Bodies, ChildCollidersFormACompoundBody)
{
	AddFloor();
	// Compound body: a dumbbell that lies on its two ends, one of them a child object.
	RigidBody& body = AddCrate({0, 2, 0});
	body.Holder().GetComponent<BoxCollider>()->SetCenter({-2, 0, 0});
	BoxCollider& other = AddBox("End", {2, 2, 0}, {1, 1, 1}, 23);
	other.Holder().SetParent(&body.Holder());
	EXPECT_EQ(other.Body(), &body);
	RunSeconds(2.0);
	EXPECT_NEAR(body.Holder().Position().Y, 0.5f, 0.02f);
	EXPECT_NEAR(other.Holder().Position().Y, 0.5f, 0.02f);
	EXPECT_GT(body.Holder().Up().Y, 0.999f);

	// Without that end it tips over.
	other.SetEnabled(false);
	body.Holder().SetPose({0, 2, 0}, {});
	RunSeconds(2.0);
	EXPECT_NEAR(body.Holder().TransformPoint({-2, 0, 0}).Y, 0.5f, 0.02f);
}

TEST(Bodies, EachColliderOfABodyUsesItsOwnLayer)
{
	// A grenade passes through characters, except for a second collider that detects them.
	auto floor = std::make_shared<CollisionMesh>();
	floor->Vertices = {{-50, 0, -50}, {-50, 0, 50}, {50, 0, 50}, {50, 0, -50}};
	floor->Triangles = {0, 1, 2, 0, 2, 3};
	SceneObject::Create("Floor").AddComponent<MeshCollider>().SetMesh(floor);
	SceneObject& character = SceneObject::Create("Character");
	character.SetLayer(8);
	character.SetPosition({0, 1, 5});
	character.AddComponent<CharacterController>();
	for (const bool hasFeeler : {true, false})
	{
		RigidBody& grenade = AddCrate({0, 1.5f, 0}, {0.2f, 0.2f, 0.2f});
		grenade.Holder().SetLayer(25);
		BoxCollider& feeler = AddBox("Feeler", {0, 1.5f, 0}, {0.25f, 0.25f, 0.25f}, 24);
		feeler.Holder().SetParent(&grenade.Holder());
		feeler.SetEnabled(hasFeeler);
		auto& recorder = grenade.Holder().AddComponent<ContactRecorder>();
		grenade.SetVelocity({0, 0, 12});
		RunSeconds(0.45);
		EXPECT_EQ(recorder.Other, hasFeeler ? &character : nullptr);
		EXPECT_EQ(recorder.Own, hasFeeler ? &feeler.Holder() : nullptr);
		EXPECT_EQ(grenade.Holder().Position().Z < 5.0f, hasFeeler);
		RunSeconds(1.0);
		EXPECT_EQ(recorder.Other->Name(), "Floor");
		EXPECT_NEAR(grenade.Holder().Position().Y, hasFeeler ? 0.125f : 0.1f, 0.05f);
		grenade.Holder().SetActive(false);
	}
}

TEST(Bodies, SleepingBodyWakesWhenItsSupportIsRemoved)
{
	BoxCollider& floor = AddFloor();
	RigidBody& crate = AddCrate({0, 0.5f, 0});
	RunSeconds(1.5);
	ASSERT_TRUE(crate.IsSleeping());
	floor.SetEnabled(false);
	RunSeconds(0.5);
	EXPECT_LT(crate.Holder().Position().Y, 0.0f);
}

TEST(Bodies, KinematicBodiesPushOthersAndCharactersCauseContacts)
{
	AddFloor();
	RigidBody& crate = AddCrate({0, 0.5f, 0});
	RunSeconds(1.5);
	ASSERT_TRUE(crate.IsSleeping());
	RigidBody& door = AddCrate({-2, 1, 0}, {0.2f, 2, 2});
	door.SetKinematic(true);
	for (int i = 0; i < 60; ++i)
	{
		door.Holder().SetPosition({-2 + 2 * i / 60.0f, 1, 0});
		Frame::Run(Time::SERVER_FRAME);
	}
	EXPECT_GT(crate.Holder().Position().X, 0.5f);

	SceneObject& walker = SceneObject::Create("Walker");
	walker.SetPosition({crate.Holder().Position().X, 0, -3});
	walker.SetLayer(8);
	auto& character = walker.AddComponent<CharacterController>();
	character.SetCenter({0, 1, 0});
	auto& recorder = crate.Holder().AddComponent<ContactRecorder>();
	RunSeconds(1.0);
	recorder.Begun = 0;
	for (int i = 0; i < 90; ++i)
	{
		Frame::Run(Time::SERVER_FRAME);
		character.Move({0, -0.01f, 0.05f});
	}
	EXPECT_EQ(recorder.Begun, 1);
	EXPECT_EQ(recorder.Other, &walker);
	EXPECT_NEAR(crate.Holder().Position().Z - walker.Position().Z, 1.0f, 0.05f);
}

TEST(Bodies, FastSmallBodiesDoNotTunnelThroughWalls)
{
	AddBox("Wall", {0, 0, 5}, {4, 4, 0.1f});
	SceneObject& object = SceneObject::Create("Ball");
	object.SetLayer(25);
	object.AddComponent<SphereCollider>().SetRadius(0.05f);
	auto& ball = object.AddComponent<RigidBody>();
	ball.SetUsesGravity(false);
	ball.SetVelocity({0, 0, 40});
	auto& recorder = object.AddComponent<ContactRecorder>();
	RunSeconds(0.5);
	EXPECT_LT(object.Position().Z, 5.0f);
	EXPECT_EQ(recorder.Begun, 1);
}

TEST(Joints, LimbHangsFromItsJointWithinTheLimits)
{
	RigidBody& upper = AddCrate({0, 5, 0}, {0.2f, 1, 0.2f});
	upper.SetKinematic(true);
	RigidBody& lower = AddCrate({0, 4, 0}, {0.2f, 1, 0.2f});
	lower.Holder().SetParent(&upper.Holder());
	auto& joint = lower.Holder().AddComponent<CharacterJoint>();
	joint.SetAnchor({0, 0.5f, 0});
	joint.SetConnectedBody(&upper);
	RunSeconds(0.5);
	// Held sideways, it falls only as far as the joint's limit.
	upper.Holder().SetEuler({0, 0, 90});
	RunSeconds(3.0);
	const Vector3 anchor = lower.Holder().TransformPoint({0, 0.5f, 0});
	EXPECT_LT(Distance(anchor, upper.Holder().TransformPoint({0, -0.5f, 0})), 0.05f);
	EXPECT_NEAR(Angle(lower.Holder().Up(), upper.Holder().Up()), 40.0f, 8.0f);
	// The simulated pose must replace the one inherited from the parent, not add to it.
	upper.SetKinematic(false);
	RunSeconds(0.5);
	EXPECT_LT(upper.Holder().Position().Y, 4.5f);
	EXPECT_LT(Distance(lower.Holder().TransformPoint({0, 0.5f, 0}), upper.Holder().TransformPoint({0, -0.5f, 0})),
	          0.05f);
}

TEST(Joints, RagdollFallsSleepsAndReturnsToAnimation)
{
	AddFloor();
	// Nested bones, as in a character's skeleton: triggers while animated, solid as a ragdoll.
	constexpr int BONES = 5;
	std::vector<RigidBody*> bones;
	SceneObject& root = SceneObject::Create("Model");
	for (int i = 0; i < BONES; ++i)
	{
		SceneObject& bone = SceneObject::Create("Bone", i == 0 ? &root : &bones.back()->Holder());
		bone.SetPosition({0, 2.0f - 0.4f * i, 0});
		auto& capsule = bone.AddComponent<CapsuleCollider>();
		capsule.SetRadius(0.08f);
		capsule.SetHeight(0.4f);
		capsule.SetCenter({0, -0.2f, 0});
		capsule.SetTrigger(true);
		auto& body = bone.AddComponent<RigidBody>();
		body.SetKinematic(true);
		if (i > 0)
		{
			bone.AddComponent<CharacterJoint>().SetConnectedBody(bones.back());
		}
		bones.push_back(&body);
	}
	root.SetPosition({3, 0, 0});
	RunSeconds(0.2);
	for (RigidBody* bone : bones)
	{
		bone->SetKinematic(false);
		bone->GetComponent<Collider>()->SetTrigger(false);
		bone->Holder().SetLayer(26);
		bone->SetVelocity({1, 0, 0});
	}
	RunSeconds(6.0);
	for (int i = 0; i < BONES; ++i)
	{
		EXPECT_TRUE(bones[i]->IsSleeping());
		EXPECT_NEAR(bones[i]->Holder().Position().Y, 0.08f, 0.05f);
		EXPECT_NEAR(bones[i]->Holder().LocalPosition().Length(),
		            i == 0 ? bones[i]->Holder().LocalPosition().Length() : 0.4f, 0.01f);
	}
	for (RigidBody* bone : bones)
	{
		bone->SetKinematic(true);
		bone->Holder().SetLocalRotation({});
	}
	bones[0]->Holder().SetPosition({0, 2, 0});
	RunSeconds(0.5);
	EXPECT_NEAR(bones[4]->Holder().Position().Y, 0.4f, 0.02f) << "controlled by the animation again";
}

TEST(Joints, SpringPullsABodyAlong)
{
	RigidBody& body = AddCrate({0, 0, 0});
	body.SetUsesGravity(false);
	SceneObject& hand = SceneObject::Create("Hand");
	hand.SetPosition({0.5f, 0, 0});
	hand.AddComponent<RigidBody>().SetKinematic(true);
	auto& spring = hand.AddComponent<SpringJoint>();
	spring.SetSpring(1000.0f);
	spring.SetDamper(5.0f);
	spring.SetMaxDistance(1.0f);
	spring.SetConnectedBody(&body);
	RunSeconds(0.5);
	EXPECT_NEAR(body.Holder().Position().X, 0.0f, 1e-4f) << "within the length of the spring";
	body.SetDrag(10.0f);
	body.SetAngularDrag(5.0f);
	hand.SetPosition({5, 0, 0});
	RunSeconds(3.0);
	EXPECT_LT(Distance(body.Holder().TransformPoint({0.5f, 0, 0}), hand.Position()), 1.05f);
	spring.SetConnectedBody(nullptr);
	hand.SetPosition({20, 0, 0});
	RunSeconds(0.5);
	EXPECT_LT(body.Holder().Position().X, 7.0f);
}

} // namespace
