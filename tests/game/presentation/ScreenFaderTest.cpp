#include "game/presentation/cameras/ScreenFader.h"
#include "engine/core/Scene.h"
#include "engine/ui/Image.h"
#include "tests/support/Frames.h"
#include "tests/support/TemplateText.h"

#include <gtest/gtest.h>

using namespace engine;

namespace
{

constexpr Color BLACK{0.0f, 0.0f, 0.0f, 1.0f};

} // namespace

TEST(ScreenFaderTest, FadesOverItsDurationAndClears)
{
	EXPECT_EQ(FindObject("!ScreenFader"), nullptr);
	ScreenFader::FadeIn(0.0f);
	RunSeconds(0.05);
	ScreenFader& fader = ScreenFader::CheckInstance();
	EXPECT_EQ(fader.Holder().Name(), "!ScreenFader");
	EXPECT_FALSE(fader.IsEnabled());

	ScreenFader::FadeToBlack(0.4f);
	EXPECT_EQ(ScreenFader::GetActualColor().A, 0.0f);
	RunSeconds(0.2);
	const Color half = ScreenFader::GetActualColor();
	EXPECT_NEAR(half.A, 0.5f, 0.01f);
	// Restarting the fade on the way must not make the colour jump.
	ScreenFader::FadeToBlack(0.4f);
	EXPECT_EQ(ScreenFader::GetActualColor(), half);
	RunSeconds(0.4);
	EXPECT_EQ(ScreenFader::GetActualColor(), BLACK);
	EXPECT_EQ(fader.GetComponentInChildren<Image>()->Color(), BLACK);
}

TEST(ScreenFaderTest, SceneThatFadesFromBlackIsNotVisibleBefore)
{
	MakeTemplate("Curtain", R"(<Object name="Curtain">
		<ScreenFader m_AutoStart="true" m_StartingColor="#000000" m_TargetColor="#00000000" m_FadeDuration="1"/></Object>)")
	    .Instantiate();
	for (int i = 0; i < 5; ++i)
	{
		RunFrame();
		EXPECT_EQ(ScreenFader::GetActualColor(), BLACK) << i;
	}
	RunSeconds(1.2);
	EXPECT_EQ(ScreenFader::GetActualColor().A, 0.0f);
	Scenes::Clear();
}

TEST(ScreenFaderTest, InterpolatesEvenlyBetweenOpaqueColors)
{
	ScreenFader& fader = ScreenFader::CheckInstance();
	fader.StartFadeFrom(BLACK, {1.0f, 1.0f, 1.0f, 1.0f}, 1.0f);
	RunSeconds(0.5);
	EXPECT_NEAR(ScreenFader::GetActualColor().R, 0.5f, 0.01f);
	RunSeconds(0.5);
	EXPECT_EQ(ScreenFader::GetActualColor().R, 1.0f);
	EXPECT_TRUE(fader.IsEnabled());
}
