#include "game/menus/developer/DeveloperMenu.h"
#include "engine/core/Scene.h"
#include "engine/input/KeyCode.h"
#include "engine/net/BitStream.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiManager.h"
#include "game/ExecutionOrder.h"
#include "game/core/scene/BuildInformation.h"
#include "game/defs/match/DeveloperMenuHolder.h"
#include "game/defs/match/GameMode.h"
#include "game/server/lobby/LobbyManager.h"
#include "game/settings/options/SettingsManager.h"
#include "tests/support/Frames.h"
#include "tests/support/MenuScreens.h"
#include "tests/support/TemplateText.h"

#include <gtest/gtest.h>

using engine::FindObject;

class DeveloperMenuTest : public testing::Test
{
protected:
	void SetUp() override
	{
		SetUpExecutionOrder();
		Settings::SettingsManager::Init();
	}
	void TearDown() override { engine::Scenes::Clear(); }

	static bool Open()
	{
		engine::SceneObject::Create("Way").AddComponent<DeveloperMenuLoadingManager>().ShowDeveloperMenu();
		RunSeconds(0.2);
		return engine::Scenes::IsLoaded("DeveloperMenu");
	}
	template <class Control>
	static Control& Get(const char* inName)
	{
		return *FindObject(inName)->GetComponent<Control>();
	}
};

TEST_F(DeveloperMenuTest, OpensOnlyInDevelopmentBuilds)
{
	BuildKind::IsDevelopment = false;
	EXPECT_FALSE(Open());
	BuildKind::IsDevelopment = true;
	EXPECT_TRUE(Open());
}

TEST_F(DeveloperMenuTest, KeepsTheChosenSettingsAndStartsThatMatch)
{
	BuildKind::IsDevelopment = true;
	DeveloperMenuHolder::Instance().Scaling = DeveloperMenuHolder::ScalingMode::RenderTexture720;
	ASSERT_TRUE(Open());
	EXPECT_EQ(Get<engine::Label>("TextGameRes").Text(), "Game resolution: 720");
	Get<engine::Toggle>("ToggleGod").SetOn(true);
	Get<engine::Dropdown>("DropdownSide").SetValue(2);
	Get<engine::Dropdown>("DropdownLevel").SetValue(1);
	Get<engine::Button>("ButtonExit").Click();
	RunSeconds(0.2);
	ASSERT_FALSE(engine::Scenes::IsLoaded("DeveloperMenu"));
	ASSERT_TRUE(Open());
	EXPECT_TRUE(Get<engine::Toggle>("ToggleGod").IsOn());
	EXPECT_EQ(DeveloperMenuHolder::Instance().Side, MultiplayerDefs::Side::SideRed);

	Get<engine::Button>("ButtonLaunch").Click();
	EXPECT_EQ(LobbyManager::OverrideGameMode, "MRB");
	EXPECT_FALSE(GameDefs::GameMode::IsTutorial());
	Get<engine::Dropdown>("DropdownLevel").SetValue(4);
	Get<engine::Button>("ButtonLaunch").Click();
	EXPECT_EQ(LobbyManager::OverrideGameMode, "Tutorial");
	EXPECT_TRUE(GameDefs::GameMode::IsTutorial());
	Get<engine::Dropdown>("DropdownLevel").SetValue(0);
	Get<engine::Button>("ButtonLaunch").Click();
	EXPECT_EQ(LobbyManager::OverrideGameMode, "");
	EXPECT_FALSE(GameDefs::GameMode::IsTutorial());
}

TEST_F(DeveloperMenuTest, EscapeReturnsToTheMainMenu)
{
	BuildKind::IsDevelopment = true;
	MenuScreens menu;
	ASSERT_TRUE(menu.Open());
	menu.Click("MainMenu/Developers");
	menu.Click("MainMenu/Developers/Menu");
	ASSERT_TRUE(engine::Scenes::IsLoaded("DeveloperMenu"));
	const auto pressEscape = [&menu] {
		menu.Script().Press(engine::KeyCode::Escape, 0.05);
		menu.Play();
	};
	pressEscape();
	EXPECT_FALSE(engine::Scenes::IsLoaded("DeveloperMenu"));
	EXPECT_EQ(FindObject("Exit Notification"), nullptr);
	pressEscape();
	EXPECT_NE(FindObject("Exit Notification"), nullptr) << "in the main menu, Escape asks whether to quit";
}

TEST_F(DeveloperMenuTest, EscapeInTheLobbyReturnsToTheDeveloperMenu)
{
	BuildKind::IsDevelopment = true;
	MenuScreens menu;
	ASSERT_TRUE(menu.Open());
	engine::Scenes::Load("LobbyGUI", engine::SceneLoad::Additive);
	menu.Play();
	menu.Click("MainMenu/Developers");
	menu.Click("MainMenu/Developers/Menu");
	engine::UiManager::Show("Lobby");
	menu.Play();
	for (const bool isInLobby : {true, false})
	{
		menu.Script().Press(engine::KeyCode::Escape, 0.05);
		menu.Play();
		EXPECT_FALSE(engine::UiManager::IsVisible("Lobby"));
		EXPECT_EQ(engine::Scenes::IsLoaded("DeveloperMenu"), isInLobby);
	}
}

TEST_F(DeveloperMenuTest, CheatButtonsAreHiddenByDefault)
{
	engine::SceneObject& menu = *MakeTemplate("Cheats", R"(<Object name="Menu"><CheatButtonsActivator><CheatsToHide>
		<Item>Cheat</Item></CheatsToHide></CheatButtonsActivator><Object name="Cheat"/></Object>)")
	                                 .Instantiate();
	const engine::SceneObject& cheat = *menu.Find("Cheat");
	auto& activator = *menu.GetComponent<CheatButtonsActivator>();
	EXPECT_FALSE(cheat.IsActive());
	activator.SetActive();
	EXPECT_TRUE(cheat.IsActive());
	activator.SetActive();
	EXPECT_FALSE(cheat.IsActive());
	activator.SetActive();
	menu.SetActive(false);
	menu.SetActive(true);
	EXPECT_FALSE(cheat.IsActive());
}
