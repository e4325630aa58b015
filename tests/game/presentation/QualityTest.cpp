#include "engine/core/Scene.h"
#include "engine/render/LodGroup.h"
#include "engine/render/RenderQuality.h"
#include "game/presentation/quality/LODManagerComponent.h"
#include "game/settings/options/VideoSettings.h"
#include "tests/support/Frames.h"
#include "tests/support/LogLines.h"

#include <gtest/gtest.h>

#include <stdexcept>

using namespace engine;
using LODDefs::LOD;
using Settings::VideoSettings;

namespace
{

class LODManagerTest : public testing::Test
{
protected:
	void SetUp() override { m_Manager = SceneObject::Create("Quality").AddComponent<LodManager_Wrapper>(); }
	void TearDown() override { Scenes::Clear(); }

	Ref<LodManager_Wrapper> m_Manager;
};

} // namespace

TEST_F(LODManagerTest, EachQualityLevelCostsLessThanTheOneAbove)
{
	using Settings::BasicVideoQuality;
	const RenderQuality& now = RenderQuality::Current();
	RenderQuality before;
	LOD level = LOD::Ultra;
	for (const auto quality :
	     {BasicVideoQuality::Ultra, BasicVideoQuality::High, BasicVideoQuality::Medium, BasicVideoQuality::Low})
	{
		VideoSettings::m_Graphics.SetValue(quality);
		VideoSettings::UpdateGraphicsSettings();
		EXPECT_EQ(LODManager::CurrentModelLOD(), level);
		EXPECT_EQ(LODManager::CurrentShaderLOD(), level);
		EXPECT_EQ(LODManager::CurrentEffectLOD(), level);
		if (quality != BasicVideoQuality::Ultra)
		{
			EXPECT_LT(now.PixelLights, before.PixelLights);
			EXPECT_LE(now.Shadows, before.Shadows);
			EXPECT_LE(now.Antialiasing, before.Antialiasing);
			EXPECT_LT(now.Anisotropy, before.Anisotropy);
			EXPECT_GE(now.SkippedMips, before.SkippedMips);
			EXPECT_LE(now.HasEffects + now.HasMirrors + now.HasFineMeshes,
			          before.HasEffects + before.HasMirrors + before.HasFineMeshes);
		}
		before = now;
		level = static_cast<LOD>(static_cast<int>(level) - 1);
	}
	EXPECT_EQ(now.SkippedMips, 2);
	EXPECT_FLOAT_EQ(LodGroup::Bias(), 0.8f);
}

TEST_F(LODManagerTest, EventsAreRaisedForChangesOnly)
{
	std::string heard;
	m_Manager->OnModelLODChanged.Add([&](LOD inLOD) { heard += "m" + std::to_string(static_cast<int>(inLOD)); });
	m_Manager->OnEffectLODChanged.Add([&](LOD inLOD) { heard += "e" + std::to_string(static_cast<int>(inLOD)); });
	m_Manager->OnUseSSAOChanged.Add([&](bool inIsOn) { heard += inIsOn ? "S" : "s"; });
	m_Manager->SetCurrentModelLOD(LODManager::CurrentModelLOD());
	m_Manager->SetCurrentModelLOD(LOD::Medium);
	m_Manager->SetCurrentEffectLOD(LOD::Low);
	m_Manager->SetUseSSAO(false);
	m_Manager->SetUseSSAO(false);
	EXPECT_EQ(heard, "m2e1ss");
	EXPECT_THROW(LODManagerComponent::ConvertVideoQuality(static_cast<Settings::VideoQuality>(4)), std::out_of_range);
	EXPECT_THROW(LODManagerComponent::ConvertShaderQuality(static_cast<Settings::ShaderQuality>(400)),
	             std::out_of_range);
}

TEST_F(LODManagerTest, RegisteringAnEffectTwiceIsLogged)
{
	LogLines log;
	using Mode = LODManager::DepthTextureMode;
	m_Manager->RegisterForRenderMode(Mode::Depth, *m_Manager);
	m_Manager->RegisterForRenderMode(Mode::DepthNormals, *m_Manager);
	EXPECT_TRUE(log.Complaints().empty());
	m_Manager->RegisterForRenderMode(Mode::Depth, *m_Manager);
	EXPECT_EQ(log.Complaints().size(), 1u);
	EXPECT_THROW(m_Manager->RegisterForRenderMode(Mode::None, *m_Manager), std::out_of_range);
}

TEST(LODDefsTest, ObjectNameDefinesItsDetailLevels)
{
	const std::pair<const char*, std::vector<LOD>> cases[] = {
	    {"Wall", {LOD::Always}},
	    {"Wall###[G:LMH]", {LOD::Low, LOD::Medium, LOD::High}},
	    {"Wall###[a:l][g:hu]", {LOD::High, LOD::Ultra}},
	    {"Wall###[X:LM]", {LOD::Always}},
	};
	for (const auto& [name, levels] : cases)
	{
		EXPECT_EQ(LODDefs::GetLODs(name), levels) << name;
	}
	EXPECT_THROW(LODDefs::GetLODs("Wall###[G]"), std::out_of_range);
	EXPECT_THROW(LODDefs::GetLODs(""), std::out_of_range);
}
