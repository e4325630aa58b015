// Small components that run when scenes of the menu start.

#include "unused/menus/startup/StartUpParts.h"
#include "engine/core/Scene.h"
#include "engine/core/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiManager.h"
#include "game/assets/startup/LoadingScreen.h"
#include "tests/support/Frames.h"
#include "tests/support/LogLines.h"
#include "tests/support/OwnData.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using engine::SceneObject;
using engine::Scenes;

namespace
{

class StartUpPartsTest : public testing::Test
{
protected:
	~StartUpPartsTest() override { Scenes::Clear(); }

	static SceneObject& MakePart(const std::string& inText)
	{
		ReplaceData("templates/Menu/StartUpPart.xml", inText);
		return *engine::Template::Load("Menu/StartUpPart").Instantiate();
	}

	LogLines m_Log;
};

} // namespace

TEST_F(StartUpPartsTest, SceneLoaderLoadsAdditionalScenes)
{
	for (const char* scene : {"Hints", "Lobby3"})
	{
		ReplaceData(std::string("scenes/") + scene + ".xml", R"(<Scene><Object name="Companion"/></Scene>)");
	}
	MakePart(
	    R"(<Object name="Part"><SceneLoaderManager><m_LevelsToLoad><Item>Hints</Item><Item>Lobby3</Item></m_LevelsToLoad>
		</SceneLoaderManager><AutomaticGameStarter/></Object>)");
	RunSeconds(0.3);
	EXPECT_TRUE(Scenes::IsLoaded("Hints") && Scenes::IsLoaded("Lobby3"));
	EXPECT_NE(engine::FindObject("Part"), nullptr) << "the scenes are loaded additively";
	EXPECT_THAT(m_Log.Complaints(), testing::IsEmpty());
}

TEST_F(StartUpPartsTest, OnlyNewPlayersAreAskedForAName)
{
	for (const bool isNew : {false, true})
	{
		NewPlayerHandler::SetIsNewPlayer(isNew);
		SceneObject::Create("Handler").AddComponent<NewPlayerHandler>();
		RunSeconds(0.3);
		EXPECT_EQ(Scenes::IsLoaded("PopUp_Name"), isNew);
		EXPECT_EQ(engine::UiManager::IsVisible("PopUp_Name"), isNew);
	}
}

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
