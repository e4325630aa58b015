#include "apps/scripted/SampleAccount.h"
#include "apps/scripted/ScriptedInput.h"
#include "apps/scripted/UiDriver.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Device.h"
#include "engine/core/Resources.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "engine/input/Input.h"
#include "engine/render/Renderer.h"
#include "engine/render/Screen.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiManager.h"
#include "engine/ui/UiRect.h"
#include "game/ExecutionOrder.h"
#include "game/backend/account/WritableAccount.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/services/BackendService.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/messages/Messenger.h"
#include "game/menus/dialogs/UiDialog.h"
#include "game/menus/format/MenuNotices.h"
#include "game/menus/format/MenuPrices.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/shell/MainMenuManager.h"
#include "game/menus/shell/TutorialManager.h"
#include "game/settings/options/SettingsManager.h"

#include "tests/support/Frames.h"
#include "tests/support/LogLines.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <set>
#include <thread>

using engine::Scenes;
using engine::UiManager;

namespace
{

// The real main menu with the sample account.
class MainMenuTest : public testing::Test
{
protected:
	void SetUp() override
	{
		SetUpExecutionOrder();
		Settings::SettingsManager::Init();
		ASSERT_TRUE(SampleAccount::Load());
		WritableAccount::Player.TutorialPlayed = true;
	}
	void TearDown() override
	{
		Scenes::Clear();
		BackendService::SetCurrent(nullptr);
		WritableAccount::Reset();
	}

	static MainMenuManager& Open()
	{
		Scenes::Load("NewMainMenu");
		RunFrames(0.5, 1000.0);
		return *MainMenuManager::Instance();
	}
	static std::string OpenScreen(const MainMenuManager& inMenu)
	{
		for (const char* name : {"SetNameScreen", "WelcomeScreen", "EndSeason", "MainMenu", "PreLobbyCasual"})
		{
			if (inMenu.IsScreenOpen(name))
			{
				return name;
			}
		}
		return "another one";
	}
	static std::size_t CountNotices() { return engine::FindComponents<engine::UiNotice>().size(); }
};

// Returns the items of all lists of that name in an XML file.
std::vector<std::string> ItemsOf(const std::string& inList, const std::string& inPath)
{
	constexpr std::string_view BEGIN = "<Item>";
	std::ifstream file(inPath);
	const std::string text{std::istreambuf_iterator<char>(file), std::istreambuf_iterator<char>()};
	std::vector<std::string> items;
	for (std::size_t list = text.find("<" + inList + ">"); list != std::string::npos;
	     list = text.find("<" + inList + ">", list + 1))
	{
		const std::size_t end = text.find("</" + inList, list);
		for (std::size_t item = text.find(BEGIN, list); item < end; item = text.find(BEGIN, item + 1))
		{
			const std::size_t begin = item + BEGIN.size();
			items.push_back(text.substr(begin, text.find('<', begin) - begin));
		}
	}
	return items;
}

// Includes the text, because a list may be refilled at any moment with other cells in another order.
std::string NameOf(const engine::SceneObject& inElement)
{
	const auto* label = inElement.GetComponentInChildren<engine::Label>();
	return inElement.Parent()->Name() + "/" + inElement.Name() + (label != nullptr ? " " + label->Text() : "");
}

// Returns the elements of the present screen that arrow keys never reach.
std::vector<std::string> FindUnreached(ScriptedInput& outPlayer)
{
	using engine::EventSystem;
	const auto press = [&outPlayer](engine::KeyCode inKey) {
		outPlayer.Press(inKey, engine::Time::SERVER_FRAME);
		for (int i = 0; i < 3; ++i)
		{
			RunFrame();
		}
	};
	EventSystem::Select(nullptr);
	press(engine::KeyCode::DownArrow);
	std::vector<engine::Ref<engine::SceneObject>> reached;
	std::set<std::string> names;
	const auto note = [&] {
		engine::SceneObject* selected = EventSystem::Selected();
		if (selected != nullptr && names.insert(NameOf(*selected)).second)
		{
			reached.emplace_back(selected);
		}
	};
	note();
	for (std::size_t i = 0; i < reached.size(); ++i)
	{
		for (const engine::KeyCode key : {engine::KeyCode::UpArrow, engine::KeyCode::DownArrow,
		                                  engine::KeyCode::LeftArrow, engine::KeyCode::RightArrow})
		{
			EventSystem::Select(reached[i].Get());
			press(key);
			note();
		}
	}
	std::vector<std::string> unreached;
	for (const engine::Selectable* element : engine::Selectable::AllRunning())
	{
		const auto* list = element->GetComponentInParents<engine::ScrollView>();
		const bool isSeen =
		    element->IsClickable() || (list != nullptr && list->Hides(engine::UiRect::Get(element->Holder())));
		const bool isOffered = element->CanInteract() && element->Navigation().Mode != engine::NavigationMode::None;
		if (isSeen && isOffered && !names.contains(NameOf(element->Holder())))
		{
			unreached.push_back(NameOf(element->Holder()));
		}
	}
	return unreached;
}

} // namespace

TEST_F(MainMenuTest, ArrowKeysReachEveryElementOfAScreen)
{
	ScriptedInput player;
	engine::Input::SetSource(&player);
	MainMenuManager& menu = Open();
	for (const char* screen :
	     {"MainMenu", "PreLobbyCasual", "LoadoutMain", "InventoryMain", "ShopMain", "ProMode", "InfamyUnlockInfo",
	      "PlayerProfile", "NewsMenu", "Friends", "RankInfo", "WelcomeScreen", "SetNameScreen"})
	{
		menu.StarScreen(screen);
		RunFrames(1.0, 1000.0);
		EXPECT_EQ(FindUnreached(player), std::vector<std::string>{}) << screen;
	}
	engine::Input::SetSource(nullptr);
}

TEST_F(MainMenuTest, FirstScreenDependsOnThePlayersProgress)
{
	struct Case
	{
		const char* Name;
		bool HasPlayedTutorial;
		int SeasonReward;
		const char* Screen;
	};
	for (const Case& c : {Case{"", false, -1, "SetNameScreen"}, Case{"Anna", false, 3, "WelcomeScreen"},
	                      Case{"Anna", true, 0, "EndSeason"}, Case{"Anna", true, -1, "MainMenu"}})
	{
		WritableAccount::Player.AccountInfo.TitleInfo.DisplayName = c.Name;
		WritableAccount::Player.TutorialPlayed = c.HasPlayedTutorial;
		WritableAccount::Title.SeasonReward->SeasonReward = c.SeasonReward;
		EXPECT_EQ(OpenScreen(Open()), c.Screen);
		EXPECT_TRUE(UiManager::IsVisible(c.Screen));
	}
	WritableAccount::Player.AccountInfo.TitleInfo.DisplayName = PfPlayerData::AccountInfo.PlayFabId;
	EXPECT_EQ(OpenScreen(Open()), "SetNameScreen") << "the backend's ID doesn't count as a name";
}

TEST_F(MainMenuTest, SeasonEndScreenAdvancesWithSpaceAndReturn)
{
	using engine::KeyCode;
	ScriptedInput player;
	engine::Input::SetSource(&player);
	WritableAccount::Title.SeasonReward->SeasonReward = 0;
	const MainMenuManager& menu = Open();
	for (const KeyCode key : {KeyCode::Space, KeyCode::Return})
	{
		EXPECT_EQ(OpenScreen(menu), "EndSeason");
		RunFrames(1.0, 1000.0);
		player.Press(key).Wait(0.1);
		RunFrames(1.0, 1000.0);
	}
	EXPECT_EQ(OpenScreen(menu), "MainMenu");
	engine::Input::SetSource(nullptr);
}

TEST_F(MainMenuTest, BackKeyLeadsToTheMainMenuFromEveryScreen)
{
	MainMenuManager& menu = Open();
	for (const char* screen : {"LoadoutMenu", "InventoryMain", "ShopMain", "ProMode", "InfamyUnlockInfo",
	                           "PlayerProfile", "LoadoutMain", "NewsMenu", "TutorialSteps"})
	{
		menu.StarScreen(screen);
		menu.OnBackButtonPressed();
		EXPECT_TRUE(menu.IsScreenOpen("MainMenu")) << screen;
	}
	menu.StarScreen("RankInfo");
	menu.OnBackButtonPressed();
	EXPECT_TRUE(menu.IsScreenOpen("PlayerProfile")) << "the screen that leads to the ranks";
	menu.OnBackButtonPressed();
	menu.OnBackButtonPressed();
	EXPECT_EQ(CountNotices(), 1u) << "asks whether to leave the game";
	menu.OnBackButtonPressed();
	RunFrames(0.5, 1000.0);
	EXPECT_EQ(CountNotices(), 0u);
}

TEST_F(MainMenuTest, BackKeyClosesTheTopmostElement)
{
	ScriptedInput player;
	engine::Input::SetSource(&player);
	MainMenuManager& menu = Open();
	const auto press = [&player] {
		player.Press(engine::KeyCode::Escape).Wait(0.1);
		RunFrames(1.0, 1000.0);
	};
	struct Case
	{
		const char* Notice;
		std::size_t LeftNotices;
		const char* Screen;
	};
	for (const Case& c : {Case{"Error Notification", 0, "ShopMain"}, Case{"Rejoin_Info_Popup", 1, "ShopMain"},
	                      Case{"Size Notification", 1, "ShopMain"}, Case{"MainMenu_Notification", 1, "MainMenu"}})
	{
		menu.StarScreen("ShopMain");
		const engine::Ref<engine::UiNotice> notice = UiManager::ShowNotice({.Template = c.Notice});
		press();
		EXPECT_EQ(CountNotices(), c.LeftNotices) << c.Notice;
		EXPECT_TRUE(menu.IsScreenOpen(c.Screen)) << c.Notice;
		if (notice)
		{
			notice->Hide();
			RunFrames(0.5, 1000.0);
		}
	}
	// The back key also closes screens that are otherwise closed by a tap outside.
	menu.StarScreen("Friends");
	press();
	EXPECT_TRUE(menu.IsScreenOpen("MainMenu"));
	press();
	EXPECT_EQ(CountNotices(), 0u) << "too soon after opening the main menu";
	RunFrames(4.0, 1000.0);
	press();
	EXPECT_EQ(CountNotices(), 1u) << "asks whether to leave the game";
	menu.StarScreen("None"); // the party's leader has found a match
	RunFrames(0.5, 1000.0);
	EXPECT_EQ(CountNotices(), 0u);
	NewMenus::Utils::NoGoldPopup();
	UiManager::ShowNotice({.Template = "Error Notification"});
	Scenes::Load("LevelLoader");
	RunFrames(0.5, 1000.0);
	EXPECT_EQ(CountNotices(), 1u) << "only errors stay open over a match";
	engine::Input::SetSource(nullptr);
}

TEST_F(MainMenuTest, BackKeyClosesNoticesWithASound)
{
	ScriptedInput player;
	engine::Input::SetSource(&player);
	Open();
	UiManager::ShowNotice({.Template = "Exit Notification"});
	player.Press(engine::KeyCode::Escape).Wait(0.1);
	RunFrames(0.1, 1000.0);
	EXPECT_TRUE(UiManager::Container().GetComponent<engine::AudioSource>()->IsPlaying());
	engine::Input::SetSource(nullptr);
}

TEST_F(MainMenuTest, SkippingTheTutorialStillGivesTheWelcomeSafe)
{
	ScriptedInput player;
	engine::Input::SetSource(&player);
	WritableAccount::Player.TutorialPlayed = false;
	WritableAccount::Player.AdvisorCompleted = false;
	for (const char* advisor : {"WelcomeReward", "MainMenu"})
	{
		WritableAccount::Player.AdvisorCompletion[advisor] = 0;
	}
	MainMenuManager& menu = Open();
	ASSERT_TRUE(menu.IsScreenOpen("WelcomeScreen"));
	menu.OnButtonClicks("Skip Tutorial");
	menu.OnGameEvent("OpenMainMenu");
	RunFrames(0.5, 1.0);
	const engine::Ref<UiDialog> dialog = engine::FindComponent<UiDialog>();
	ASSERT_TRUE(dialog);
	player.Press(engine::KeyCode::Escape).Wait(0.1);
	RunFrames(0.5, 1.0);
	EXPECT_EQ(CountNotices(), 0u) << "the back key must not skip a dialog";
	dialog->CloseDialog();
	RunFrames(0.5, 1.0);
	EXPECT_TRUE(menu.IsScreenOpen("None")) << "a safe opens";
	engine::Input::SetSource(nullptr);
}

TEST_F(MainMenuTest, ExplanationOfTheControlsLeadsBackToTheSettings)
{
	ScriptedInput player;
	engine::Input::SetSource(&player);
	engine::Screen::SetResolution(1920, 1080);
	MainMenuManager& menu = Open();
	const auto click = [&player](const char* inPath) {
		RunFrames(0.7, 1000.0);
		ASSERT_TRUE(UiDriver(player).Click(inPath)) << inPath;
		RunFrames(0.7, 1000.0);
	};
	const auto shownPage = [] {
		std::string shown;
		for (const std::string& name : UiManager::VisibleNames())
		{
			shown += name.starts_with("Tutorial_Step_") ? name.substr(14) + " " : "";
		}
		return shown;
	};
	for (const auto& [platform, pages] :
	     {std::pair(engine::Platform::Linux, "1 1_2 1_3 2 2_2 2_4 3 "), {engine::Platform::Android, "2 "}})
	{
		engine::Device::Facts().Platform = platform;
		menu.OnButtonClicks("OpenSettingsMenu");
		click("Tabs/Controls");
		click("Pages/Controls/Right/HowTo");
		std::string seen;
		for (int i = 0; i < 20 && !UiManager::IsVisible("Settings"); ++i)
		{
			seen += shownPage();
			std::this_thread::sleep_for(std::chrono::milliseconds(1001)); // the shortest time of a page
			click("Tutorial_Steps/Shade");
		}
		EXPECT_EQ(seen, pages);
		EXPECT_TRUE(UiManager::IsVisible("Settings"));
		menu.OnBackButtonPressed();
		RunFrames(1.0, 1000.0);
		EXPECT_TRUE(menu.IsScreenOpen("MainMenu")) << "the back key works again";
	}
	engine::Device::Facts().Platform = engine::Platform::Linux;
	engine::Input::SetSource(nullptr);
}

TEST_F(MainMenuTest, OnlyALongPauseRestartsTheGame)
{
	constexpr std::int64_t MINUTE = 60'000;
	constexpr std::int64_t START = 1'000'000;
	Open();
	MainMenuManager::RestartAfterLongPause(true, START);
	MainMenuManager::RestartAfterLongPause(false, START + 1'000);
	MainMenuManager::RestartAfterLongPause(false, START + 10 * MINUTE);
	EXPECT_FALSE(MainMenuManager::IsRestarting()) << "the previous pause has ended";
	MainMenuManager::RestartAfterLongPause(true, START);
	Open();
	MainMenuManager::RestartAfterLongPause(false, START + 10 * MINUTE);
	EXPECT_FALSE(MainMenuManager::IsRestarting()) << "there was a match in between";
	for (const std::int64_t excess : {0, 1})
	{
		MainMenuManager::RestartAfterLongPause(true, START);
		MainMenuManager::RestartAfterLongPause(false, START + 4 * MINUTE + excess);
		EXPECT_EQ(MainMenuManager::IsRestarting(), excess > 0);
	}
}

TEST_F(MainMenuTest, CharacterAppearsFullyDressed)
{
	Scenes::Load("NewMainMenu");
	std::size_t first = 0;
	std::size_t parts = 0;
	for (int i = 0; i < 60; ++i)
	{
		RunFrame();
		const engine::SceneObject* hero = engine::FindObject("/Stage/Models/Heister");
		const bool isSeen = hero != nullptr && hero->Position().Y < 1.0f;
		parts = isSeen ? hero->GetComponentsInChildren<engine::Renderer>().size() : 0;
		first = first == 0 ? parts : first;
	}
	EXPECT_GT(first, 0u);
	EXPECT_EQ(first, parts);
}

TEST_F(MainMenuTest, CharactersDoNotMeetOnTheWayBackFromTheLoadouts)
{
	MainMenuManager& menu = Open();
	menu.OnGameEvent("OpenLoadoutMain");
	RunFrames(1.5, 60.0);
	menu.OnGameEvent("MenuBarMainMenu");
	const engine::SceneObject& hero = *engine::FindObject("/Stage/Models/Heister");
	const engine::SceneObject& others = *engine::FindObject("/Stages/Turntable");
	for (int i = 0; i < 60; ++i)
	{
		RunFrame();
		// Left edges of a 16:9 view at their distances.
		EXPECT_FALSE(hero.Position().X > -2.4f && others.Position().X > -2.7f) << "in frame " << i;
	}
	EXPECT_NEAR(hero.Position().X, -0.5f, 0.01f);
}

TEST_F(MainMenuTest, NameFieldStaysFocusedAfterAnInvalidName)
{
	WritableAccount::Player.AccountInfo.TitleInfo.DisplayName = "";
	Open();
	const engine::SceneObject& panel = *engine::FindObject("Screen")->Find("SetNameScreen/Panel");
	auto* field = panel.Find("Name Field")->GetComponent<engine::InputField>();
	field->SetText("ab");
	field->EndEditing(); // as a click beside it does
	panel.Find("Name OK")->GetComponent<engine::Button>()->Click();
	EXPECT_TRUE(field->IsEditing());
}

TEST_F(MainMenuTest, NameScreenTellsThatTheBackendCannotBeReached)
{
	WritableAccount::Player.AccountInfo.TitleInfo.DisplayName = "";
	Open();
	BackendService::SetCurrent(nullptr);
	const engine::SceneObject& panel = *engine::FindObject("Screen")->Find("SetNameScreen/Panel");
	panel.Find("Name Field")->GetComponent<engine::InputField>()->SetText("Robin");
	panel.Find("Name OK")->GetComponent<engine::Button>()->Click();
	RunFrames(0.1, 1000.0);
	EXPECT_EQ(panel.Find("Problem")->GetComponent<engine::Label>()->Text(), "No connection");
}

TEST_F(MainMenuTest, GamepadPlayerIsOfferedAGeneratedName)
{
	WritableAccount::Player.AccountInfo.TitleInfo.DisplayName = "";
	Open();
	ScriptedInput player;
	engine::Input::SetSource(&player);
	player.PlugGamepad(1, "Pad").Wait(0.2);
	for (const int button : {1, 0}) // back changes nothing
	{
		player.Press(engine::GamepadKey(1, button), 0.05).Wait(0.2);
	}
	const engine::SceneObject& panel = *engine::FindObject("Screen")->Find("SetNameScreen/Panel");
	const auto* field = panel.Find("Name Field")->GetComponent<engine::InputField>();
	for (int i = 0; i < 60; ++i)
	{
		engine::Frame::Run(1.0 / 60.0);
	}
	EXPECT_TRUE(field->Text().starts_with("Player")) << field->Text();
	// A second press accepts the name.
	for (const int button : {1, 0})
	{
		player.Press(engine::GamepadKey(1, button), 0.05).Wait(0.2);
	}
	RunSeconds(0.5);
	EXPECT_FALSE(field->IsEditing());
	engine::Input::SetSource(nullptr);
}

TEST_F(MainMenuTest, MenuBarShowsTheNameOfTheSelectedTab)
{
	MainMenuManager& menu = Open();
	const auto* name = engine::FindObject("Screen")->Find("MainMenuBar/Selector/Name")->GetComponent<engine::Label>();
	const std::string home = name->Text();
	menu.OnGameEvent("MenuBarShop");
	EXPECT_NE(name->Text(), home);
	menu.OnGameEvent("OpenMainMenu"); // as after opening a safe of the shop
	EXPECT_EQ(name->Text(), home);
}

TEST_F(MainMenuTest, OpeningAScreenHidesOtherScreensButNoMessages)
{
	MainMenuManager& menu = Open();
	NewMenus::Utils::ShowNotification("Notification_NoPrelobby");
	UiDialogManager::ShowPopup("AdvisorDialog", "Title", "Message", {}, {});
	RunFrames(0.5, 1.0);
	menu.StarScreen("None");
	RunFrames(0.5, 1000.0);
	EXPECT_FALSE(UiManager::IsVisible("MainMenu"));
	EXPECT_FALSE(UiManager::IsVisible("MainMenuBar"));
	EXPECT_EQ(UiManager::VisibleNames().size(), 3u) << "the message, and the dialog's frame and page";
}

TEST_F(MainMenuTest, EventsWithoutAScreenAreBroadcast)
{
	MainMenuManager& menu = Open();
	int heard = 0;
	Messenger<>::AddListener(Messages::SafesRecalculate, [&heard] { ++heard; });
	for (const char* name : {"SafesRecalculate", "safesrecalculate", "None", "", "NoSuchThing"})
	{
		menu.OnGameEvent(name);
		menu.OnButtonClicks(name);
	}
	EXPECT_EQ(heard, 4);
	menu.OnGameEvent("MenuBarShop");
	EXPECT_TRUE(menu.IsScreenOpen("ShopMain"));
	EXPECT_TRUE(menu.IsInterruptableScene());
}

// A wrong name does nothing, and would go unnoticed.
TEST_F(MainMenuTest, EventAndElementNamesInTheDataExist)
{
	MainMenuManager& menu = Open();
	const LogLines log;
	int events = 0;
	int elements = 0;
	for (const char* folder : {"/templates", "/scenes"})
	{
		for (const auto& entry :
		     std::filesystem::recursive_directory_iterator(engine::Resources::DataFolder() + folder))
		{
			const std::string path = entry.path().string();
			if (entry.path().extension() != ".xml")
			{
				continue;
			}
			for (const std::string& event : ItemsOf("GameEvents", path))
			{
				EXPECT_TRUE(menu.KnowsGameEvent(event)) << event << " in " << path;
				menu.OnGameEvent(event); // complains if it opens an unknown screen
				++events;
			}
			for (const std::string& element : ItemsOf("UiElements", path))
			{
				EXPECT_FALSE(UiManager::Find(element).empty()) << element << " in " << path;
				++elements;
			}
		}
	}
	EXPECT_EQ(log.Complaints(), std::vector<std::string>{});
	EXPECT_GT(events, 10);
	EXPECT_GT(elements, 30);
}

TEST_F(MainMenuTest, DialogReportsEachPageAndItsClosing)
{
	Open();
	int turns = 0;
	int closings = 0;
	const auto show = [&](std::size_t inPages) {
		turns = closings = 0;
		UiDialogManager::ShowPopup(
		    "AdvisorDialog", "Title", std::vector<std::string>(inPages, "Message"), [&turns] { ++turns; },
		    [&closings] { ++closings; });
		RunFrames(0.5, 1.0);
		return engine::FindComponent<UiDialog>();
	};
	engine::Ref<UiDialog> dialog = show(3);
	for (int press = 0; press < 3; ++press)
	{
		dialog->ShowNext();
		dialog->ShowNext(); // double click
		RunFrames(0.5, 1.0);
	}
	EXPECT_EQ(turns, 2);
	EXPECT_EQ(closings, 1);
	EXPECT_FALSE(dialog);

	dialog = show(1);
	dialog->ShowNext();
	RunFrames(0.5, 1.0);
	EXPECT_EQ(turns, 1);
	EXPECT_EQ(closings, 1);
	dialog = show(1);
	dialog->CloseDialog();
	RunFrames(0.5, 1.0);
	EXPECT_EQ(turns, 0);
	EXPECT_EQ(closings, 1);
}

TEST_F(MainMenuTest, PriceTextsShowWhetherThePlayerCanPay)
{
	WritableAccount::Player.VirtualCurrency["GO"] = 100;
	const std::string enough = NewMenus::Utils::StrGetGoldInColor(100);
	EXPECT_EQ(enough, NewMenus::Utils::GetText("GoldOk", "100"));
	EXPECT_EQ(NewMenus::Utils::StrGetGoldInColor(101), NewMenus::Utils::GetText("GoldNoOk", "101"));
	WritableAccount::Player.VirtualCurrency["CA"] = 0;
	EXPECT_TRUE(NewMenus::Utils::StrGetCashInColor(1234567, true).ends_with("<sprite name=cash>"));
}
