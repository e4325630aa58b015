#include "PhysicsScene.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Scene.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/PhysicsLayers.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/RigidBody.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{

std::vector<std::string> g_Heard;

class TriggerRecorder : public Component
{
public:
	void HandleTriggerEntered(Collider& inOther) override
	{
		g_Heard.push_back(Holder().Name() + " +" + inOther.Holder().Name());
		if (SwitchOff != nullptr)
		{
			SwitchOff->SetActive(false);
		}
	}
	void HandleTriggerStays(Collider&) override { ++Stayed; }
	void HandleTriggerLeft(Collider& inOther) override
	{
		g_Heard.push_back(Holder().Name() + " -" + inOther.Holder().Name());
	}

	int Stayed = 0;
	SceneObject* SwitchOff = nullptr;
};
const Registration<TriggerRecorder> TRIGGER_RECORDER("TriggerRecorder");

std::vector<std::string> TakeHeard(int inFrames = 1)
{
	for (int i = 0; i < inFrames; ++i)
	{
		Frame::Run(Time::SERVER_FRAME);
	}
	return std::exchange(g_Heard, {});
}

TriggerRecorder& AddArea(const Vector3& inCenter = {}, int inLayer = 0)
{
	BoxCollider& box = AddBox("Area", inCenter, {4, 4, 4}, inLayer);
	box.SetTrigger(true);
	return box.Holder().AddComponent<TriggerRecorder>();
}

SceneObject& AddVisitor(const Vector3& inPosition, int inLayer = 8)
{
	SceneObject& visitor = SceneObject::Create("Visitor");
	visitor.SetPosition(inPosition);
	visitor.SetLayer(inLayer);
	visitor.AddComponent<CharacterController>();
	return visitor;
}

TEST(Triggers, ReportEnteringStayingAndLeaving)
{
	TriggerRecorder& area = AddArea();
	AddFloor(); // overlaps the area, but neither ever moves
	SceneObject& visitor = AddVisitor({10, 0, 0});
	EXPECT_THAT(TakeHeard(), IsEmpty());
	visitor.SetPosition({1, 0, 0});
	EXPECT_THAT(TakeHeard(), ElementsAre("Area +Visitor"));
	area.Stayed = 0;
	EXPECT_THAT(TakeHeard(5), IsEmpty());
	EXPECT_EQ(area.Stayed, 10) << "once per physics step";
	visitor.SetPosition({2.45f, 0, 0});
	EXPECT_THAT(TakeHeard(), IsEmpty());
	visitor.SetPosition({2.55f, 0, 0});
	EXPECT_THAT(TakeHeard(), ElementsAre("Area -Visitor"));
}

TEST(Triggers, ReportLeavingWhenTheOtherColliderVanishes)
{
	const struct
	{
		const char* How;
		void (*Vanish)(SceneObject&);
	} cases[] = {
	    {"destroyed", [](SceneObject& inVisitor) { inVisitor.Destroy(); }},
	    {"switched off", [](SceneObject& inVisitor) { inVisitor.SetActive(false); }},
	    {"collider off", [](SceneObject& inVisitor) { inVisitor.GetComponent<Collider>()->SetEnabled(false); }},
	    {"collider removed",
	     [](SceneObject& inVisitor) { inVisitor.RemoveComponent(*inVisitor.GetComponent<Collider>()); }},
	    {"other layer",
	     [](SceneObject& inVisitor) {
		     PhysicsLayers::DisableCollisions(1 << 0, 1 << 7);
		     inVisitor.SetLayer(7);
	     }},
	    {"layers parted", [](SceneObject&) { PhysicsLayers::DisableCollisions(1 << 0, 1 << 8); }},
	};
	AddArea();
	for (const auto& check : cases)
	{
		SceneObject& visitor = AddVisitor({1, 0, 0});
		EXPECT_THAT(TakeHeard(), ElementsAre("Area +Visitor")) << check.How;
		check.Vanish(visitor);
		EXPECT_THAT(TakeHeard(), ElementsAre("Area -Visitor")) << check.How;
		EXPECT_THAT(TakeHeard(2), IsEmpty()) << check.How;
	}
}

TEST(Triggers, ReportLeavingAfterTwoJumpsInOneFrame)
{
	AddArea();
	SceneObject& visitor = AddVisitor({10, 0, 0});
	EXPECT_THAT(TakeHeard(), IsEmpty());
	visitor.SetPosition({1, 0, 0});
	PhysicsWorld::BeginTouches(*visitor.GetComponent<Collider>());
	visitor.SetPosition({10, 0, 0});
	EXPECT_THAT(TakeHeard(), ElementsAre("Area +Visitor", "Area -Visitor"));
}

TEST(Triggers, DeactivatedAreaGetsNoEvents)
{
	// Otherwise it would get leave events right after the enter events.
	TriggerRecorder& area = AddArea();
	area.SwitchOff = &area.Holder();
	AddVisitor({0, 0, 0});
	EXPECT_THAT(TakeHeard(3), ElementsAre("Area +Visitor"));
	area.SwitchOff = nullptr;
	area.Holder().SetActive(true);
	EXPECT_THAT(TakeHeard(3), ElementsAre("Area +Visitor"));
	Scenes::Clear();
	EXPECT_THAT(g_Heard, IsEmpty()) << "destroying the scene raises no events";
}

TEST(Triggers, TriggersDetectEachOtherAndNotifyTheBody)
{
	// A probe like the camera's, in the volume of a sector.
	AddArea();
	SceneObject& probe = SceneObject::Create("Probe");
	probe.SetLayer(31);
	probe.SetPosition({10, 0, 0});
	probe.AddComponent<RigidBody>().SetKinematic(true);
	probe.AddComponent<TriggerRecorder>();
	SceneObject& part = SceneObject::Create("Part", &probe);
	part.SetLayer(31);
	part.AddComponent<SphereCollider>().SetTrigger(true);
	EXPECT_THAT(TakeHeard(), IsEmpty());
	probe.SetPosition({0, 0, 0});
	EXPECT_THAT(TakeHeard(), testing::UnorderedElementsAre("Area +Part", "Probe +Area"));
	probe.SetPosition({0, 9, 0});
	EXPECT_THAT(TakeHeard(), testing::UnorderedElementsAre("Area -Part", "Probe -Area"));
}

TEST(Triggers, DynamicBodyWithOnlyATriggerDetectsStaticColliders)
{
	// Ragdoll limbs detect the ground like this.
	AddFloor();
	SceneObject& limb = SceneObject::Create("Limb");
	limb.SetPosition({0, 2, 0});
	limb.SetLayer(24);
	auto& box = limb.AddComponent<BoxCollider>();
	box.SetTrigger(true);
	limb.AddComponent<RigidBody>().SetUsesGravity(false);
	limb.AddComponent<TriggerRecorder>();
	EXPECT_THAT(TakeHeard(), IsEmpty());
	limb.SetPosition({0, 0.4f, 0});
	EXPECT_THAT(TakeHeard(), ElementsAre("Limb +Floor"));
	EXPECT_FLOAT_EQ(limb.Position().Y, 0.4f);
}

} // namespace
