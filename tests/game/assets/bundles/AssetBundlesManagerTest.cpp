#include "game/assets/bundles/AssetBundlesManager.h"

#include "engine/render/Material.h"
#include "engine/render/RenderSettings.h"
#include "engine/render/Texture.h"
#include "engine/ui/Image.h"
#include "game/assets/bundles/AssetBundlesList.h"
#include "game/assets/bundles/AssetBundlesSceneDataManager.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/settings/options/VideoSettings.h"

#include "tests/game/assets/bundles/AssetBundlesManagerTest.h"
#include "tests/support/Frames.h"
#include "tests/support/LogLines.h"
#include "tests/support/TemplateText.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using engine::Material;
using engine::SceneObject;
using ::testing::ElementsAre;

// Otherwise the pictures of a menu page would appear one after another.
TEST_F(AssetBundlesManagerTest, RequestsOfAFrameAreLoadedInTheNextOneByPriority)
{
	const auto red = Ask("Gui-Red", 300);
	const auto green = Ask("Gui-Green", 2000);
	const auto blue = Ask("Gui-Blue", 1000);
	std::vector<std::string> done;
	for (const auto& holder : {red, green, blue})
	{
		holder->Record()->AddListener([&done, path = holder->ResourcePath()] { done.push_back(path); });
	}
	RunFrame();
	EXPECT_THAT(done, ElementsAre("Gui/Green", "Gui/Blue", "Gui/Red"));
	EXPECT_NE(red->Asset(), nullptr);
}

TEST_F(AssetBundlesManagerTest, AssetIsKeptWhileAnyRequestHoldsIt)
{
	auto first = Ask("Gui-Red", 500);
	auto second = Ask("Gui-Red", 500);
	RunSeconds(0.3);
	ASSERT_NE(first->Asset(), nullptr);
	EXPECT_EQ(first->Asset(), second->Asset());
	const std::weak_ptr<Material> asset = first->Asset();

	first->Dispose();
	RunSeconds(1.0);
	EXPECT_FALSE(asset.expired());
	EXPECT_TRUE(Ask("Gui-Red", 500)->IsDone());
	second.reset();
	RunSeconds(1.0);
	EXPECT_TRUE(asset.expired());
	EXPECT_EQ(ResourceManager::Instance().Count(), 0u);
}

TEST_F(AssetBundlesManagerTest, AssetRequestedAgainDuringItsLoadIsDelivered)
{
	auto first = Ask("Gui-Red", 500);
	RunFrame();
	first->Dispose();
	const auto second = Ask("Gui-Red", 500);
	RunSeconds(0.5);
	EXPECT_TRUE(second->IsDone());
	EXPECT_NE(second->Asset(), nullptr);
}

// Player icons are, for example.
TEST_F(AssetBundlesManagerTest, OnePathCanBeLoadedAsTwoAssetTypes)
{
	const auto material = Ask("Gui-Red", 500);
	const auto sprite = AssetBundlesManager::Instance().RequestLoadAssetBundle<engine::Sprite>(500, "Gui-Red", true);
	RunSeconds(0.5);
	EXPECT_NE(material->Asset(), nullptr);
	EXPECT_TRUE(sprite->IsDone());
}

TEST_F(AssetBundlesManagerTest, MissingAssetReturnsNullAndDoesNotBlockOthers)
{
	const auto lost = Ask("Gui-Nowhere", 2000);
	const auto nameless = Ask("", 1500);
	const auto red = Ask("Gui-Red", 500);
	RunSeconds(0.5);
	EXPECT_TRUE(lost->IsDone());
	EXPECT_EQ(lost->Asset(), nullptr);
	EXPECT_TRUE(nameless->IsDone());
	EXPECT_NE(red->Asset(), nullptr);
	EXPECT_THAT(m_Log.Complaints(), ElementsAre("Failed to load asset at path: Gui/Nowhere",
	                                            "StartAssetBundleLoading: Invalid inResourceHolder path!"));
}

TEST(SpriteLoader, FindsPlayerIconsAndClearsMissingSprites)
{
	EXPECT_EQ(SpriteLoader::GetPlayerIconPath(7), "Gui-PlayerIcons-PlayerIcon_007");
	EXPECT_EQ(SpriteLoader::GetPlayerIconPath(1234), "Gui-PlayerIcons-PlayerIcon_1234");
	const engine::Texture wide(256, 128);
	EXPECT_FLOAT_EQ(SpriteLoader::GetAspectRation(&wide), 2.0f);
	EXPECT_FLOAT_EQ(SpriteLoader::GetAspectRation(nullptr), 1.0f);

	// A missing sprite clears the image.
	LogLines log;
	SceneObject& element = SceneObject::Create("Icon");
	auto& image = element.AddComponent<engine::Image>();
	image.SetSprite(std::make_shared<engine::Sprite>(engine::Texture::White()));
	SpriteLoader::RequestHolder holder;
	image.StartTask(SpriteLoader::LoadRankSprite(image, holder, "rank_emblem_", 9, AssetBundlePriority::PlayerFPV));
	RunSeconds(0.5);
	EXPECT_EQ(image.Sprite(), nullptr);
	EXPECT_EQ(holder.Request()->ResourcePath(), "Gui/HUD/Rank/rank_emblem_9");
	EXPECT_TRUE(log.Has("Failed to load Sprite: Gui-HUD-Rank-rank_emblem_9"));
}

TEST_F(AssetBundlesManagerTest, SceneDataIsLoadedByShaderQuality)
{
	const engine::Template level = MakeTemplate("Level", R"(<Object name="Level"><AssetBundlesSceneDataManager>
		<m_LightmapBundles>
			<Item m_BundleName="Far" m_LightmapIndex="0"/>
			<Item m_BundleName="Near" m_LightmapIndex="0" m_IsDirectional="true"/>
		</m_LightmapBundles>
		<m_TextureBundles><Item m_BundleName="Wall"/><Item m_BundleName="Bumps" m_IsNormalMap="true"/></m_TextureBundles>
	</AssetBundlesSceneDataManager></Object>)");
	const auto lost = [&](Settings::ShaderQuality inQuality) {
		Settings::VideoSettings::m_Shaders.SetValue(inQuality);
		SceneObject& object = *level.Instantiate();
		EXPECT_FALSE(object.GetComponent<AssetBundlesSceneDataManager>()->m_IsLoaded);
		RunSeconds(1.0);
		EXPECT_TRUE(object.GetComponent<AssetBundlesSceneDataManager>()->m_IsLoaded);
		object.Destroy();
		RunFrame();
		std::string names;
		for (const std::string& line : m_Log.Complaints())
		{
			constexpr std::string_view LOST = "Failed to load resource: ";
			names += line.starts_with(LOST) ? line.substr(LOST.size()) + " " : "";
		}
		m_Log.Clear();
		return names;
	};
	EXPECT_EQ(lost(Settings::ShaderQuality::Medium), "Far Wall ");
	EXPECT_FALSE(engine::RenderSettings::HasLightDirections);
	EXPECT_EQ(lost(Settings::ShaderQuality::High), "Far Near Wall Bumps ");
	EXPECT_TRUE(engine::RenderSettings::HasLightDirections);
}

TEST(AssetBundlesListTest, PlatformListKeepsTheVersionInAFilePerBuild)
{
	AssetBundlesList list;
	list.m_BuildType = "Linux/Server/Test";
	list.m_Version = 31;
	list.m_AssetBundleHolders = {{"Maps", 1.5f, 4}};
	const AssetBundlesList again = AssetBundlesList::FromJson(list.ToJson());
	EXPECT_EQ(again.m_AssetBundleHolders.at(0).m_Name, "Maps");
	const AssetBundlesListPlatform tools(again);
	EXPECT_EQ(tools.GetFilePath(), "../AssetBundlesLists/Linux_Server_Test.txt");
	EXPECT_EQ(AssetBundlesListPlatform::FromJson(tools.ToJson()).m_Version, 31);
}
