#include "game/characters/appearance/ArmorLinker.h"

#include "engine/render/Material.h"
#include "engine/render/Renderer.h"

#include <gtest/gtest.h>

using engine::SceneObject;

// Otherwise teammates flash green when their vest appears.
TEST(ArmorLinkerTest, ArmourHidesTheOutlineOfTheBodyAtOnce)
{
	SceneObject& body = *engine::Template::Load("Bodies/Person").Instantiate();
	body.SetActive(true);
	auto& skin = *body.GetComponent<SkinnedMeshPointer>()->SkinnedMesheRenderer();
	const std::size_t count = body.GetComponentsInChildren<engine::SkinnedRenderer>().size();
	ArmorLinker::CreateArmorPart(skin, body, engine::Template::Load("Weapons/3PV_Armor_Woman_FlakJacket"), 0);
	const std::vector<engine::SkinnedRenderer*> all = body.GetComponentsInChildren<engine::SkinnedRenderer>();
	ASSERT_GT(all.size(), count);
	EXPECT_EQ(all.back()->SharedMaterial()->OverrideTag("RenderType"), "Outline");
}
