#include "engine/core/ComponentType.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "game/characters/appearance/OutlineMesh.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/core/scene/Physics.h"
#include "game/presentation/cameras/CameraProfileManager.h"
#include "unused/characters/appearance/CloakingDevice.h"

#include "tests/support/Frames.h"
#include "tests/support/TemplateText.h"

#include <gmock/gmock.h>

using ::testing::ElementsAre;
using State = CloakingDevice::State;

namespace
{

constexpr const char* BODY =
    R"(<Object name="Body"><ObjectStatusWrapper/><Object name="Skin"><MeshRenderer Material="Skin"/></Object>
	<OutlineMesh><m_Meshes><Item>Skin</Item></m_Meshes></OutlineMesh></Object>)";

engine::SceneObject& MakeBody()
{
	engine::Storage::Write("Skin.material",
	                       R"(<Material Shader="Lit"><Floats><Item Name="_Cutoff" Value="0"/></Floats></Material>)");
	return *MakeTemplate("Body", BODY).Instantiate();
}

std::shared_ptr<engine::Material> SkinOf(const engine::SceneObject& inBody)
{
	return inBody.Find("Skin")->GetComponent<engine::Renderer>()->SharedMaterial();
}

} // namespace

TEST(OutlineMeshTest, TeammateIsOutlinedWhileAlive)
{
	engine::SceneObject& first = MakeBody();
	engine::SceneObject& second = *engine::Template::Load("Body").Instantiate();
	RunSeconds(0.2);
	EXPECT_NE(SkinOf(first), SkinOf(second)) << "outlines must not share a skin";
	EXPECT_EQ(SkinOf(first)->OverrideTag("RenderType"), "Outline");
	const engine::SceneObject& skin = *first.Find("Skin");
	EXPECT_EQ(skin.Layer(), Physics::Friend);
	auto* status = first.GetComponent<ObjectStatus>();
	status->DoDamage(1000.0f, DestructionDefs::DamageType::Script, nullptr);
	EXPECT_EQ(skin.Layer(), Physics::Default);
	status->Restart();
	EXPECT_EQ(skin.Layer(), Physics::Friend);
}

// Otherwise the head behind it shines through, like a teammate behind a wall.
TEST(OutlineMeshTest, HairHasTheOutlineOfItsBody)
{
	for (const char* name : {"Characters/3PV_Character_NoraVance", "Characters/Scripted_LuciaMarr"})
	{
		engine::SceneObject& body = *engine::Template::Load(name).Instantiate();
		body.SetActive(true);
		RunSeconds(0.2);
		for (const char* part : {"Body", "Hips/Spine/Chest/Neck/Head/Tail"})
		{
			const auto* renderer = body.Find(part)->GetComponent<engine::Renderer>();
			EXPECT_EQ(renderer->SharedMaterial()->OverrideTag("RenderType"), "Outline") << name << " " << part;
		}
	}
}

TEST(OutlineMeshTest, InvulnerabilityGlowRestartedDuringItsFadeStays)
{
	engine::SceneObject& body = MakeBody();
	auto* outline = body.GetComponent<OutlineMesh>();
	RunSeconds(0.2);
	const auto glows = [&] { return SkinOf(body)->IsKeywordEnabled("INVULNERABILITY_ON"); };
	outline->SetInvulnerability(true);
	outline->SetInvulnerability(false);
	RunSeconds(0.3);
	EXPECT_TRUE(glows());
	outline->SetInvulnerability(true);
	RunSeconds(1.0);
	EXPECT_TRUE(glows());
	EXPECT_EQ(SkinOf(body)->GetFloat("_EmmisionGlobalIntensity"), 1.0f);
	outline->SetInvulnerability(false);
	RunSeconds(0.6);
	EXPECT_FALSE(glows());
}

TEST(OutlineMeshTest, ItemsPutOnLaterGlowAndFadeWithTheBody)
{
	engine::SceneObject& body = MakeBody();
	auto* outline = body.GetComponent<OutlineMesh>();
	RunSeconds(0.2);
	outline->SetInvulnerability(true);
	engine::SceneObject& vest = engine::SceneObject::Create("Vest", &body);
	vest.AddComponent<engine::MeshRenderer>().SetSharedMaterial(engine::Resources::Load<engine::Material>("Skin"));
	auto& another = vest.AddComponent<OutlineMesh>();
	another.m_Meshes.emplace_back(vest.GetComponent<engine::Renderer>());
	another.Reset();
	RunSeconds(0.2);
	const auto glows = [](const engine::SceneObject& inObject) {
		return inObject.GetComponent<engine::Renderer>()->SharedMaterial()->IsKeywordEnabled("INVULNERABILITY_ON");
	};
	EXPECT_TRUE(glows(vest));
	// Reset creates new material instances during the fade, which the fade doesn't update.
	outline->SetInvulnerability(false);
	another.SetInvulnerability(false);
	outline->Reset();
	RunSeconds(1.0);
	EXPECT_FALSE(glows(vest));
	EXPECT_FALSE(glows(*body.Find("Skin")));
}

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
