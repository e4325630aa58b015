#include "engine/core/ComponentType.h"
#include "engine/core/Scene.h"
#include "engine/render/BakedLight.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/RenderSettings.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "game/presentation/lighting/LightMapRegion.h"
#include "game/presentation/lighting/LightMapSwitcher.h"
#include "game/presentation/lighting/LightProbes.h"
#include "game/presentation/lighting/LumoraEffects.h"
#include "game/presentation/quality/LODManagerComponent.h"
#include "tests/support/Frames.h"
#include "tests/support/LogLines.h"
#include "tests/support/Screenshots.h"
#include "tests/support/TemplateText.h"

#include <gtest/gtest.h>

#include <stdexcept>

using namespace engine;
using namespace Lumora;

namespace
{

// A room with one wall and two lamps. Version 0 has both on, 1 the first alone, 2 none.
constexpr const char* ROOM = R"(
<Object name="Room">
	<Object name="Shaders"><LightMapManipulator_Wrapper><m_Shaders><Item>
		<m_SourceShaders><Item>Lit</Item></m_SourceShaders>
		<m_LumoraShaders><Item>LitBlended</Item><Item>LitBlended</Item><Item>LitBlended</Item></m_LumoraShaders>
	</Item></m_Shaders></LightMapManipulator_Wrapper></Object>
	<Object name="Wall"><MeshRenderer Lightmap="0" Material="Wall"/></Object>
	<Object name="Bulb"><MeshRenderer/></Object>
	<Object name="Lamp1"><Light Intensity="2"/></Object>
	<Object name="Lamp2"><Light Intensity="4"/></Object>
	<Object name="Region"><LightMapRegion_Wrapper>
		<m_LightGroups>
			<Item><m_Lights><Item>/Lamp1</Item></m_Lights></Item>
			<Item><m_Lights><Item>/Lamp2</Item></m_Lights><m_Renderers><Item>/Bulb</Item></m_Renderers></Item>
		</m_LightGroups>
		<m_LightMapVersionDefinitions>
			<Item m_WantBlendThis="BLENDED"><m_LightGroupCombination><Item>0</Item><Item>1</Item></m_LightGroupCombination></Item>
			<Item><m_LightGroupCombination><Item>0</Item></m_LightGroupCombination></Item>
			<Item m_WantBlendThis="BLENDED"/>
		</m_LightMapVersionDefinitions>
		<m_BuiltLightMapVersions><Item>
			<m_MeshRenderers><Item>/Wall</Item></m_MeshRenderers>
			<m_LightMapVersions><Item/><Item/><Item m_BlendingIndex="1"/></m_LightMapVersions>
		</Item></m_BuiltLightMapVersions>
	</LightMapRegion_Wrapper></Object>
</Object>)";

class LightMapRegionTest : public testing::Test
{
protected:
	void TearDown() override { Scenes::Clear(); }

	LightMapRegion& MakeRoom(const std::string& inIsBlended)
	{
		std::string text = ROOM;
		for (std::size_t at = text.find("BLENDED\""); at != std::string::npos; at = text.find("BLENDED\""))
		{
			text.replace(at, 7, inIsBlended);
		}
		Storage::Write("Wall.material", "<Material Shader=\"Lit\"/>");
		MakeTemplate("Room", text).Instantiate();
		return *FindObject("Region")->GetComponent<LightMapRegion>();
	}

	// Describes the lights: "+2" is on with an intensity of 2.
	static std::string Lamps()
	{
		std::string text;
		for (const char* name : {"Lamp1", "Lamp2"})
		{
			const auto* lamp = FindObject(name)->GetComponent<Light>();
			text += (lamp->IsEnabled() ? "+" : "-") + std::to_string(static_cast<int>(lamp->Intensity()));
		}
		return text + (FindObject("Bulb")->GetComponent<MeshRenderer>()->IsEnabled() ? " lit" : "");
	}
};

} // namespace

TEST_F(LightMapRegionTest, ShowsOneVersion)
{
	LightMapRegion& region = MakeRoom("false");
	EXPECT_EQ(FindObject("Wall")->GetComponent<MeshRenderer>()->SharedMaterial()->Shader(), "Lit");
	region.SetVersion(1);
	EXPECT_EQ(Lamps(), "+2-0");
	region.SetVersion(2);
	EXPECT_EQ(Lamps(), "-0-0");
	region.SetVersion(0);
	EXPECT_EQ(Lamps(), "+2+4 lit");
}

TEST_F(LightMapRegionTest, BlendsVersionsByTheirWeight)
{
	LightMapRegion& region = MakeRoom("true");
	const std::shared_ptr<Material> wall = FindObject("Wall")->GetComponent<MeshRenderer>()->SharedMaterial();
	EXPECT_EQ(wall->Shader(), "LitBlended");
	EXPECT_EQ(Resources::Load<Material>("Wall")->Shader(), "Lit"); // the shared material is unchanged
	region.SetWeight(0, 0.5f);
	region.SetWeight(2, 0.25f);
	EXPECT_FLOAT_EQ(wall->GetFloat("_Weight0"), 0.5f);
	EXPECT_FLOAT_EQ(wall->GetFloat("_Weight1"), 0.25f);
	EXPECT_EQ(Lamps(), "+1+2 lit");
	region.SetWeight(0, 0.0f);
	EXPECT_EQ(Lamps(), "-0-0 lit");
	region.SetVersion(0);
	EXPECT_EQ(wall->Shader(), "Lit");
	region.SetWeight(0, 1.0f);
	EXPECT_EQ(wall->Shader(), "LitBlended");
}

TEST(LightProbeVersionTest, LastCoefficientIsLeftOut)
{
	LightProbeManipulator::LightProbeInfoVersions::Version version;
	std::vector<float>& stored = version.m_SphericalHarmonics.emplace_back().m_SphericalHarmonics;
	for (int i = 1; i <= 24; ++i)
	{
		stored.push_back(static_cast<float>(i));
	}
	version.CopySerializedSHtoEngineSH(1.0f);
	const auto& factors = version.SphericalHarmonics.at(0).Coefficients;
	EXPECT_EQ(factors[0][0], 1.0f);
	EXPECT_EQ(factors[1][0], 9.0f);
	EXPECT_EQ(factors[2][7], 24.0f);
	EXPECT_EQ(factors[2][8], 0.0f);

	LightProbe probe;
	probe.Coefficients[0][3] = probe.Coefficients[1][1] = probe.Coefficients[2][2] = 1.0f;
	EXPECT_EQ(LightProbesMath::DirectionOf(probe), Vector3(-0.325735f, -0.325735f, 0.325735f));
}

TEST(LightProbeManipulatorTest, ChangesOfAFrameAreAppliedAtItsEnd)
{
	const auto shared = std::make_shared<BakedLight>();
	LightProbes probes;
	probes.AddGrid({{}, Vector3::One(), {2, 1, 1}}, {LightProbe::FromAmbient({1.0f, 0.0f, 0.0f}), {}});
	shared->SetProbes(probes);
	SceneObject& scene = SceneObject::Create("Air");
	scene.AddComponent<RenderSettings>().Baked = shared;
	scene.AddComponent<LightProbeManipulator_Wrapper>();

	const LightProbe green = LightProbe::FromAmbient({0.0f, 1.0f, 0.0f});
	LightProbeManipulator::SetProbeCoefficients(1, green);
	EXPECT_EQ(RenderSettings::Current().Baked->Probes().Probes()[1], LightProbe());
	RunFrame();
	EXPECT_EQ(RenderSettings::Current().Baked->Probes().Probes()[1], green);
	EXPECT_EQ(RenderSettings::Current().Baked->Probes().Probes()[0], probes.Probes()[0]);
	EXPECT_EQ(shared->Probes().Probes()[1], LightProbe()) << "another scene uses the same light";

	LightProbe yellow = LightProbeManipulator::GetProbeCoefficients(0);
	LightProbeManipulator::AddCoefficients(0.5f, LightProbeManipulator::GetProbeCoefficients(1), yellow);
	EXPECT_EQ(yellow, LightProbe::FromAmbient({1.0f, 0.5f, 0.0f}));
	EXPECT_THROW(LightProbeManipulator::GetProbeCoefficients(2), std::out_of_range);
	Scenes::Clear();
}

TEST(LodManagerTest, RemovesOnlyTheDirectionsFromTheLightmaps)
{
	const auto shared = std::make_shared<BakedLight>();
	const auto color = std::make_shared<Texture>(1, 1);
	shared->SetLightmaps({{color, std::make_shared<Texture>(1, 1), true}, {color, nullptr, false}});
	SceneObject& scene = SceneObject::Create("Air");
	scene.AddComponent<RenderSettings>().Baked = shared;
	RenderSettings::HasLightDirections = true;
	SceneObject::Create("Quality").AddComponent<LodManager_Wrapper>().RemoveDirectionLightmaps();
	EXPECT_FALSE(RenderSettings::HasLightDirections);
	const std::vector<Lightmap>& now = RenderSettings::Current().Baked->Lightmaps();
	ASSERT_EQ(now.size(), 2u);
	EXPECT_EQ(now[0].Direction, nullptr);
	EXPECT_EQ(now[0].Color, color);
	EXPECT_TRUE(now[0].HasSun);
	EXPECT_NE(shared->Lightmaps()[0].Direction, nullptr) << "another scene uses the same light";
	Scenes::Clear();
}

TEST(LumoraEffectStrobeTest, FlashesForItsDuration)
{
	const Template strobe = MakeTemplate("Strobe", R"(<Object name="Strobe"><Light Intensity="3"/>
		<LumoraEffectStrobeDynamicLight m_OnRandomRange="0" m_OffRandomRange="0" m_Duration="3.5"/></Object>)");
	SceneObject* object = strobe.Instantiate();
	const auto* light = object->GetComponent<Light>();
	std::string seen;
	for (int i = 0; i < 8; ++i)
	{
		RunSeconds(0.5);
		seen += light->IsEnabled() ? "+" : "-";
		RunSeconds(0.5);
	}
	// On at 0 and 3 s, off at 1 and 4 s, and on for good at 6 s.
	EXPECT_EQ(seen, "+--+--++");
	Scenes::Clear();
}

// LightMapSwitcher with a path, which otherwise the scene sets.
class YardstickLevels final : public LightMapSwitcher
{
public:
	YardstickLevels() { m_Path = "Yardstick"; }
};
const Registration<YardstickLevels> YARDSTICK_LEVELS("YardstickLevels");

class LightMapSwitcherTest : public ScreenshotTest
{
};

TEST_F(LightMapSwitcherTest, LowerLevelsUseCoarserLightmaps)
{
	auto& quality = SceneObject::Create("Quality").AddComponent<LodManager_Wrapper>();
	quality.SetCurrentEffectLOD(LODDefs::LOD::Medium);
	SceneObject& scene = SceneObject::Create("Air");
	scene.SetActive(false);
	scene.AddComponent<RenderSettings>().Baked = Resources::Load<BakedLight>("Lightmaps/Yardstick");
	scene.SetActive(true);
	SceneObject::Create("Levels").AddComponent<YardstickLevels>();
	RunFrame();
	const auto width = [] { return RenderSettings::Current().Baked->Lightmaps().at(0).Color->Width(); };
	const std::size_t probes = RenderSettings::Current().Baked->Probes().Positions().size();
	const int own = Resources::Load<BakedLight>("Lightmaps/Yardstick")->Lightmaps().at(0).Color->Width();
	const int medium = width();
	EXPECT_LT(medium, own);
	quality.SetCurrentEffectLOD(LODDefs::LOD::Low);
	EXPECT_LT(width(), medium);
	EXPECT_GE(width(), own / 2); // otherwise patches of sunlight would blur
	quality.SetCurrentEffectLOD(LODDefs::LOD::Ultra);
	EXPECT_EQ(width(), own);
	EXPECT_EQ(RenderSettings::Current().Baked->Probes().Probes().size(), probes);
	EXPECT_GT(probes, 0u);
}
