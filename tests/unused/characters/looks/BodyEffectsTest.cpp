#include "engine/core/ComponentType.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "game/characters/appearance/OutlineMesh.h"
#include "game/core/scene/Physics.h"
#include "game/presentation/cameras/CameraProfileManager.h"
#include "unused/characters/appearance/CloakingDevice.h"

#include "tests/game/characters/looks/BodyEffectsTest.h"
#include "tests/support/Frames.h"
#include "tests/support/TemplateText.h"

#include <gmock/gmock.h>

using ::testing::ElementsAre;
using State = CloakingDevice::State;

TEST(CloakingDeviceTest, TogglesAndAlsoHidesItemsPutOnLater)
{
	engine::SceneObject& body = MakeBody();
	auto& device = body.AddComponent<CloakingDevice>();
	std::vector<State> states;
	device.OnStateChanged.Add([&states](State inState) { states.push_back(inState); });
	EXPECT_EQ(device.GetState(), State::On);
	RunSeconds(0.3); // the outline has instantiated its materials by now
	EXPECT_EQ(SkinOf(body)->GetFloat("_Cutoff"), 1.0f);
	device.TurnOff();
	device.TurnOff();
	RunSeconds(0.5);
	EXPECT_NEAR(SkinOf(body)->GetFloat("_Cutoff"), 0.4f, 0.05f);
	device.TurnOn();
	RunSeconds(1.2);
	EXPECT_THAT(states, ElementsAre(State::GoingOff, State::GoingOn, State::On));
	engine::SceneObject& hat = engine::SceneObject::Create("Hat", &body);
	hat.AddComponent<engine::MeshRenderer>().SetSharedMaterial(engine::Resources::Load<engine::Material>("Skin"));
	RunSeconds(2.2);
	EXPECT_EQ(hat.GetComponent<engine::Renderer>()->SharedMaterial()->GetFloat("_Cutoff"), 1.0f);
}

TEST(MotionsTest, TrainRepeatsItsMovement)
{
	const engine::SceneObject& line = *MakeTemplate("Line", R"(<Object name="Line">
		<Object name="Train" position="0 1 0"><MovementAnimation m_PointA="../A" m_PointB="../B" m_OffSet="0 1 0" m_MovementSpeed="10"/></Object>
		<Object name="A"/><Object name="B" position="0 0 10"/></Object>)")
	                                       .Instantiate();
	const engine::SceneObject& train = *line.Find("Train");
	for (int round = 0; round < 3; ++round)
	{
		RunSeconds(0.5);
		EXPECT_NEAR(train.Position().Z, 5.0f, 1.5f) << round;
		EXPECT_EQ(train.Position().Y, 1.0f);
		RunSeconds(0.56); // to the end, and a moment at the beginning
	}
}

TEST(MotionsTest, BillboardTurnsWithItsCamera)
{
	const engine::SceneObject& place = *MakeTemplate("Place", R"(<Object name="Place">
		<Object name="Eye"><Camera/></Object><Object name="Sign"><CameraFacingBillboard m_Camera="../Eye"/></Object></Object>)")
	                                        .Instantiate();
	const engine::Quaternion turned = engine::Quaternion::FromEuler(20.0f, 130.0f, 0.0f);
	place.Find("Eye")->SetRotation(turned);
	RunFrame();
	EXPECT_LT(Distance(place.Find("Sign")->Forward(), turned * engine::Vector3::Forward()), 0.001f);
	place.Find("Eye")->Destroy();
	RunFrame();
	RunFrame();
}
