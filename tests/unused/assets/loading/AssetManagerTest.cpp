#include "game/assets/loading/AssetManager.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Scene.h"
#include "game/presentation/quality/LODManagerComponent.h"
#include "unused/assets/loading/AssetLoader.h"
#include "unused/assets/loading/WeaponParts.h"

#include "tests/game/assets/loading/AssetManagerTest.h"
#include "tests/support/Frames.h"
#include "tests/support/TemplateText.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using engine::SceneObject;
using engine::Template;
using Fetchwell::AssetLoading::AssetManager;
using LODDefs::LOD;
using ::testing::IsEmpty;

TEST_F(AssetManagerTest, LoaderFillsItsObjectOnlyAtTheQualitiesInItsName)
{
	WriteBundle("Bundles/Characters/Statue.engine3d", {{"templates/Statue.xml", "<Object name=\"Marble\"/>"}});
	WriteBundle("Bundles/Weapons/Paint.engine3d", {{"Paint.txt", "white"}});
	auto& quality = SceneObject::Create("Quality").AddComponent<LodManager_Wrapper>();
	RunFrame();
	quality.SetCurrentModelLOD(LOD::High);
	const Template place = MakeTemplate("Place", R"(
<Object name="Place###[G:MH]"><AssetLoader_SceneObject m_AssetType="Characters" m_AssetName="Statue"/></Object>)");
	SceneObject& object = *place.Instantiate();
	auto& loader = *object.GetComponent<Fetchwell::AssetLoading::AssetLoader_SceneObject>();
	const auto statue = [] {
		RunSeconds(1.0);
		return engine::FindObject("Marble");
	};
	ASSERT_NE(statue(), nullptr);
	EXPECT_EQ(statue()->Parent(), &object);
	loader.SetEnabled(false);
	EXPECT_FALSE(object.Children().at(0)->IsActive());
	loader.SetEnabled(true);
	quality.SetCurrentModelLOD(LOD::Low);
	EXPECT_EQ(statue(), nullptr) << "nothing is loaded at this quality";
	quality.SetCurrentModelLOD(LOD::Medium);
	EXPECT_NE(statue(), nullptr);
	object.Destroy();
	EXPECT_EQ(statue(), nullptr);
	EXPECT_THAT(m_Log.Complaints(), IsEmpty());
}

TEST_F(AssetManagerTest, ClipThatLoadsLateStartsIfItsSourceIsEnabled)
{
	// A silent clip of 64 samples.
	const std::string sound =
	    std::string("RIFF\x64\0\0\0WAVEfmt \x10\0\0\0\1\0\1\0\xE8\3\0\0\xE8\3\0\0\1\0\x08\0data\x40\0\0\0", 44) +
	    std::string(64, '\x80');
	WriteBundle("Bundles/Characters/Statue.engine3d", {{"Statue.wav", sound}});
	WriteBundle("Bundles/Weapons/Paint.engine3d", {{"Paint.txt", "white"}});
	auto& quality = SceneObject::Create("Quality").AddComponent<LodManager_Wrapper>();
	RunFrame();
	SceneObject& object = *MakeTemplate("Speaker", R"(
<Object name="Speaker"><AudioSource Loop="true"/><AssetLoader_AudioClip m_AssetType="Characters" m_AssetName="Statue"/></Object>)")
	                           .Instantiate();
	auto& source = *object.GetComponent<engine::AudioSource>();
	EXPECT_FALSE(source.IsEnabled()) << "the clip isn't loaded yet";
	source.SetEnabled(true);
	RunSeconds(1.0);
	ASSERT_NE(source.Clip(), nullptr);
	EXPECT_EQ(source.Clip()->SampleCount(), 64);
	EXPECT_TRUE(source.IsPlaying());
	quality.SetCurrentEffectLOD(LOD::Low);
	EXPECT_EQ(source.Clip(), nullptr);
	RunSeconds(1.0);
	EXPECT_NE(source.Clip(), nullptr) << "the clip is loaded again";
}

TEST(WeaponPartsTest, PathHoldersAreComparedByValue)
{
	using Holder = Weapons::WeaponParts::WeaponPartHolder;
	using Comparer = Holder::PathsHolderComparer;
	const Holder::PathsHolder barrel{"Body/Barrel", "Barrel"};
	const Holder::PathsHolder same = barrel;
	const Holder::PathsHolder other{"Body/Barrel", "Rail"};
	EXPECT_TRUE(Comparer::Equals(&barrel, &same) && Comparer::Equals(nullptr, nullptr));
	EXPECT_FALSE(Comparer::Equals(&barrel, &other) || Comparer::Equals(&barrel, nullptr));
	EXPECT_EQ(Comparer::GetHashCode(&barrel), Comparer::GetHashCode(&same));
	EXPECT_EQ(Comparer::GetHashCode(nullptr), 0u);
}
