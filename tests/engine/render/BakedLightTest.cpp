#include "engine/render/BakedLight.h"
#include "engine/core/Resources.h"
#include "engine/core/Storage.h"
#include "engine/render/Window.h"

#include "tests/support/LogLines.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace engine;

namespace
{

// Coefficients of uniform red ambient light, in the text format of the file.
std::string Red(float inLight)
{
	const LightProbe probe = LightProbe::FromAmbient({inLight, 0.0f, 0.0f});
	std::string numbers;
	for (const auto& color : probe.Coefficients)
	{
		for (const float factor : color)
		{
			numbers += std::to_string(factor) + " ";
		}
	}
	return numbers + "\n";
}

class BakedLightTest : public testing::Test
{
protected:
	void SetUp() override
	{
		Resources::SetDataFolder(Storage::Folder() + "/data");
		WindowOptions options;
		options.IsOffscreen = true;
		ASSERT_TRUE(Window::Open(options));
	}
	void TearDown() override { Window::Close(); }

	static std::shared_ptr<BakedLight> Load(const std::string& inName, const std::string& inText)
	{
		Storage::Write("data/" + inName + ".light", inText);
		return Resources::Load<BakedLight>(inName);
	}

	// Red irradiance of a surface that faces up.
	static float RedAt(const BakedLight& inLight, const Vector3& inPoint)
	{
		const auto planes = inLight.Probes().At(inPoint).LinearIrradiance();
		return planes[0][1] + planes[0][3];
	}
};

} // namespace

TEST_F(BakedLightTest, InterpolatesBetweenTheSurroundingProbes)
{
	// A hall with a grid of four probes, and a closet in it with a probe of its own.
	const LogLines log;
	const std::shared_ptr<BakedLight> light =
	    Load("Hall", "<Light><Probes><Item Origin='0 1 0' Step='4 2 2' Counts='2 1 2' Values='" + Red(1.0f) +
	                     Red(3.0f) + Red(1.0f) + Red(3.0f) + "'/><Item Origin='1 1 1' Counts='1 1 1' Values='" +
	                     Red(9.0f) + "'/></Probes></Light>");
	EXPECT_THAT(light->Probes().Positions(), testing::ElementsAre(Vector3{0, 1, 0}, Vector3{4, 1, 0}, Vector3{0, 1, 2},
	                                                              Vector3{4, 1, 2}, Vector3{1, 1, 1}));
	const struct
	{
		Vector3 Point;
		float Red;
	} cases[] = {
	    {{0, 1, 0}, 1.0f}, {{2, 1, 1}, 2.0f}, {{3, 1, 0.5f}, 2.5f}, {{9, 5, -3}, 3.0f}, {{1, 1, 1}, 9.0f},
	};
	for (const auto& [point, red] : cases)
	{
		EXPECT_NEAR(RedAt(*light, point), red, 1e-4f) << point.X << " " << point.Z;
	}
	EXPECT_THAT(log.Complaints(), testing::IsEmpty());
}

TEST_F(BakedLightTest, ProbeLightIsDirectional)
{
	// Light from the direction (1, 0, 0), as the spherical harmonics that a baker would compute for a narrow light.
	LightProbe probe;
	probe.Coefficients[1] = {0.282095f, 0.0f, 0.0f, -0.488603f, 0.0f, 0.0f, -0.315392f, 0.0f, 0.546274f};
	const auto planes = probe.LinearIrradiance();
	const auto& [x, y, z, even] = planes[1];
	EXPECT_GT(x, even);
	EXPECT_FLOAT_EQ(y, 0.0f);
	EXPECT_FLOAT_EQ(z, 0.0f);
}

TEST_F(BakedLightTest, FindsTheSmallestReflectionProbeAroundAPoint)
{
	Storage::Write("data/Around.png", std::string("\x89PNG\r\n\x1a\n\0\0\0\rIHDR\0\0\2\0\0\0\1\0", 24));
	const std::shared_ptr<BakedLight> light =
	    Load("Rooms", "<Light><Rooms><Item Min='-50 0 -50' Max='50 30 50' Panorama='Around'/>"
	                  "<Item Min='0 0 0' Max='8 6 8' Panorama='Around'/></Rooms></Light>");
	EXPECT_EQ(light->FindReflectionProbe({4, 1, 4}), 1);
	EXPECT_EQ(light->FindReflectionProbe({9, 1, 4}), 0);
	EXPECT_EQ(light->FindReflectionProbe({4, 31, 4}), -1);
}

TEST_F(BakedLightTest, ErrorsNameTheDamagedFile)
{
	const std::string grid = "<Light><Probes><Item Counts='2 1 1' Values='";
	const std::vector<std::string> files = {
	    "<Light",
	    grid + "1 2 3'/></Probes></Light>",
	    grid + Red(1.0f) + "'/></Probes></Light>",
	    grid + Red(1.0f) + "nan" + Red(1.0f).substr(8) + "'/></Probes></Light>",
	    "<Light><Lightmaps><Item Color='Lost'/></Lightmaps></Light>",
	    "<Light><Lightmaps><Item/></Lightmaps></Light>",
	};
	for (std::size_t i = 0; i < files.size(); ++i)
	{
		const LogLines log;
		const std::string name = "Damaged" + std::to_string(i);
		const std::shared_ptr<BakedLight> light = Load(name, files[i]);
		EXPECT_TRUE(light->Probes().IsEmpty());
		EXPECT_TRUE(light->Lightmaps().empty());
		EXPECT_THAT(log.Complaints(), testing::ElementsAre(testing::HasSubstr(name + ".light:"))) << i;
	}
}
