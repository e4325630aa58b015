/*
 * Checks two parts that load scenes on their own after being created: one loads a list of scenes
 * beside the present one, the other opens the name dialog for new players. Both get 0.3 seconds to
 * finish.
 */
#include "unused/menus/startup/StartUpParts.h"
#include "engine/core/Scene.h"
#include "engine/ui/UiManager.h"

#include "tests/game/menus/StartUpPartsTest.h"
#include "tests/support/Frames.h"
#include "tests/support/OwnData.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using engine::SceneObject;
using engine::Scenes;

TEST_F(StartUpPartsTest, SceneLoaderLoadsAdditionalScenes)
{
	// Gives both scenes minimal content before the part that loads them exists.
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
	// The order matters: nothing unloads PopUp_Name between the rounds, so the round that expects
	// it to be absent comes first.
	for (const bool isNew : {false, true})
	{
		NewPlayerHandler::SetIsNewPlayer(isNew);
		SceneObject::Create("Handler").AddComponent<NewPlayerHandler>();
		RunSeconds(0.3);
		EXPECT_EQ(Scenes::IsLoaded("PopUp_Name"), isNew);
		EXPECT_EQ(engine::UiManager::IsVisible("PopUp_Name"), isNew);
	}
}
