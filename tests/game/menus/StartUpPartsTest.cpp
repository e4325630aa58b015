// Small components that run when scenes of the menu start.

#include "tests/game/menus/StartUpPartsTest.h"
#include "engine/core/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/assets/startup/LoadingScreen.h"
#include "tests/support/Frames.h"

#include <gtest/gtest.h>

using engine::SceneObject;
using engine::Scenes;

TEST_F(StartUpPartsTest, LoadingScreenContinuesAnInterruptedFade)
{
	Scenes::Load("LevelLoader");
	RunSeconds(0.1);
	LoadingScreen& screen = *LoadingScreen::Instance();
	const auto* picture = engine::FindObject("/LevelLoader/Screen/Picture")->GetComponent<engine::CanvasGroup>();
	screen.Show(true);
	screen.Show(false);
	RunSeconds(0.25);
	const float before = picture->Alpha();
	ASSERT_LT(before, 0.7f);
	LoadingScreen::ActivateCamera(); // the main menu has loaded
	screen.Show(false);
	RunFrame();
	EXPECT_LE(picture->Alpha(), before);
	RunSeconds(0.6);
	EXPECT_FALSE(LoadingScreen::IsShown());
}

TEST_F(StartUpPartsTest, BackgroundImagesAlternate)
{
	const SceneObject& part = MakePart(R"(<Object name="Part"><Canvas/><Object name="Picture"><UiRect/><Image/></Object>
		<ABsBGs m_Image="Picture"><m_Sprites><Item>UI/Shapes/SmallCut</Item><Item>UI/Shapes/Down</Item></m_Sprites></ABsBGs></Object>)");
	const auto& image = *part.Find("Picture")->GetComponent<engine::Image>();
	RunFrame();
	const auto first = image.Sprite();
	ASSERT_NE(first, nullptr);
	RunSeconds(10.0);
	EXPECT_EQ(image.Sprite(), first);
	RunSeconds(1.0);
	const auto second = image.Sprite();
	EXPECT_NE(second, first);
	EXPECT_NE(second, nullptr);
	RunSeconds(10.5);
	EXPECT_EQ(image.Sprite(), first);
}
