#include "engine/core/ComponentType.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "game/characters/appearance/OutlineMesh.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/core/scene/Physics.h"
#include "game/presentation/cameras/CameraProfileManager.h"

#include "tests/game/characters/looks/BodyEffectsTest.h"
#include "tests/support/Frames.h"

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
