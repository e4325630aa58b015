#include "game/assets/bundles/AssetBundlesManager.h"
#include "engine/core/Scene.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/ui/Image.h"
#include "game/assets/bundles/ResourceLoaders.h"
#include "unused/assets/bundles/RawImageAndMaterialLoaders.h"

#include "tests/game/assets/bundles/AssetBundlesManagerTest.h"
#include "tests/support/Frames.h"
#include "tests/support/LogLines.h"
#include "tests/support/OwnData.h"
#include "tests/support/TemplateText.h"

#include <gtest/gtest.h>

using engine::SceneObject;

TEST_F(AssetBundlesManagerTest, InterruptedResourceLoaderContinues)
{
	const engine::Template loader = MakeTemplate("Screen", R"(
<Object name="Screen">
	<MeshRenderer Mesh="Shapes/Box"/>
	<ResourceLoader_Material><m_ResourcesToLoad>
		<Item m_AssetBundle="Gui-Red.asset" m_MeshRenderer="." m_MaterialIndex="1"/>
		<Item m_AssetBundle="Gui-Nowhere" m_MeshRenderer="." m_MaterialIndex="0"/>
		<Item m_AssetBundle="Gui-Blue" m_MeshRenderer="." m_MaterialIndex="2"/>
	</m_ResourcesToLoad></ResourceLoader_Material>
</Object>)");
	SceneObject& screen = *loader.Instantiate();
	const auto& loading = *screen.GetComponent<ResourceLoader_Material>();
	while (screen.GetComponent<engine::MeshRenderer>()->SharedMaterials().empty())
	{
		RunFrame();
	}
	screen.SetActive(false);
	RunSeconds(1.0);
	EXPECT_EQ(loading.State(), ResourceLoaderCore::LoadingState::Loading);
	screen.SetActive(true);
	RunSeconds(1.0);
	EXPECT_EQ(loading.State(), ResourceLoaderCore::LoadingState::Loaded);
	const auto& materials = screen.GetComponent<engine::MeshRenderer>()->SharedMaterials();
	ASSERT_EQ(materials.size(), 3u);
	EXPECT_EQ(materials[0], nullptr);
	EXPECT_NE(materials[1], nullptr);
	EXPECT_NE(materials[2], nullptr);
}

TEST(ResourceLoaderTest, TextureIsShownAndAMissingOneClearsTheImage)
{
	ReplaceData("templates/Board.xml", R"(
<Object name="Board">
	<Object name="Element"><Image/></Object>
	<Object name="Raw"><RawImage/></Object>
	<Object name="Wall"><MeshRenderer Mesh="Shapes/Box" Material="Materials/Plain"/></Object>
	<ResourceLoader_ImageSprite><m_ResourcesToLoad>
		<Item m_AssetBundle="Gui-PlayerIcons-PlayerIcon_007" m_Image="Element"/>
	</m_ResourcesToLoad></ResourceLoader_ImageSprite>
	<ResourceLoader_RawImageTexture><m_ResourcesToLoad>
		<Item m_AssetBundle="Gui-PlayerIcons-PlayerIcon_007" m_RawImage="Raw"/>
	</m_ResourcesToLoad></ResourceLoader_RawImageTexture>
	<ResourceLoader_SpriteRenderer><m_ResourcesToLoad>
		<Item m_AssetBundle="Gui-PlayerIcons-PlayerIcon_007" m_SpriteRenderer="Wall"/>
	</m_ResourcesToLoad></ResourceLoader_SpriteRenderer>
</Object>)");
	SceneObject& board = *engine::Template::Load("Board").Instantiate();
	RunSeconds(1.0);
	auto& element = *engine::FindObject("Element")->GetComponent<engine::Image>();
	ASSERT_NE(element.Sprite(), nullptr);
	const std::shared_ptr<engine::Texture> icon = element.Sprite()->Texture();
	EXPECT_GT(icon->Width(), 1);
	EXPECT_EQ(engine::FindObject("Raw")->GetComponent<engine::RawImage>()->Texture(), icon);
	auto& wall = *engine::FindObject("Wall")->GetComponent<engine::MeshRenderer>();
	EXPECT_EQ(wall.MaterialInstance()->MainTexture(), icon);
	EXPECT_TRUE(board.GetComponent<ResourceLoader_ImageSprite>()->IsAllLoaded());
	EXPECT_TRUE(board.GetComponent<ResourceLoader_SpriteRenderer>()->IsAllLoaded());

	const LogLines log;
	auto& images = SceneObject::Create("Images").AddComponent<ResourceLoader_ImageSprite>();
	images.AddResource(&element, "Gui-Nowhere", AssetBundlePriority::PlayerFPV);
	auto& walls = SceneObject::Create("Walls").AddComponent<ResourceLoader_SpriteRenderer>();
	walls.AddResource(&wall, "Gui-Nowhere", AssetBundlePriority::PlayerFPV);
	EXPECT_FALSE(images.IsAllLoaded());
	RunSeconds(1.0);
	EXPECT_TRUE(images.IsAllLoaded() && walls.IsAllLoaded());
	EXPECT_EQ(element.Sprite(), nullptr);
	EXPECT_EQ(wall.MaterialInstance()->MainTexture(), nullptr);
}
