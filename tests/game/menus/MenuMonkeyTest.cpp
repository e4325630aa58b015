// Monkey test of the menus: after random clicks, touches, keys, texts and gamepad buttons, while the backend responds
// late, the menus still work and show what the backend has.

#include "engine/core/ClockOverrides.h"
#include "engine/core/Random.h"
#include "engine/input/KeyCode.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiManager.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/core/scene/BuildInformation.h"
#include "game/core/text/NumberText.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/loadouts/builds/UiLoadoutBuildConfig.h"
#include "game/menus/loadouts/builds/UiLoadoutWidgets.h"
#include "game/menus/shell/MainMenuManager.h"
#include "tests/support/FuzzIterations.h"
#include "tests/support/MenuScreens.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <vector>

using engine::KeyCode;
using engine::SceneObject;
using engine::Selectable;

namespace
{

constexpr int VISITS = 150;    // pages that are opened in a round
constexpr int INPUTS = 12;     // on each of them
constexpr int PAUSE = 200;     // frames after which all responses have arrived and all animations have ended
constexpr int MAX_SCREENS = 8; // from any page back to the main menu

struct Page
{
	std::vector<std::string> Clicks; // from the main menu
	std::string Shown;
};

const Page PAGES[] = {
    {{}, "Screen/MainMenu"},
    {{"MainMenu/OpenPlayerProfile"}, "Screen/PlayerProfile"},
    {{"MainMenu/Friends"}, "Screen/Friends"},
    {{"MainMenu/OpenSettingsMenu", "Tabs/Controls"}, "Pages/Controls"},
    {{"MainMenu/OpenSettingsMenu", "Tabs/Controls", "Pages/Controls/Pages/Gamepad"}, "Pages/Controls/Gamepad"},
    {{"MainMenuBar/Places/Inventory"}, "Screen/InventoryMain"},
    {{"MainMenuBar/Places/Shop"}, "Screen/ShopMain"},
    {{"MainMenuBar/Places/Loadouts", "Heisters/Column/CharacterButton"}, "LoadoutBuildConfig/Build"},
    {{"MainMenuBar/Places/Loadouts", "Heisters/Column/CharacterButton", "LoadoutBuildConfig/Tabs/Looks",
      "LoadoutBuildConfig/Looks/Panel/Items/Grid/Content/LoadoutCell",
      "LoadoutBuildConfig/Looks/Panel/Items/Grid/Chosen/Full/Narrow/Info"},
     "LoadoutBuildConfig/Looks/Palette"},
};

constexpr KeyCode ARROWS[] = {KeyCode::UpArrow, KeyCode::DownArrow, KeyCode::LeftArrow, KeyCode::RightArrow};
constexpr const char* AXES[] = {"Joy1 Axis 1", "Joy1 Axis 2", "Joy1 Axis 5", "Joy1 Axis 6", "Joy1 Axis 7"};
constexpr const char* TEXTS[] = {"Pim", " ", "<b>\u00c4,", "more than fits into any field of the menu"};

std::string PathOf(const SceneObject& inObject)
{
	return (inObject.Parent() != nullptr ? PathOf(*inObject.Parent()) + "/" : "") + inObject.Name();
}

// Whether the element ends the menu: it quits the game, starts a match or the tutorial, or changes the language.
bool IsWayOut(const SceneObject& inElement)
{
	const std::string path = PathOf(inElement);
	return std::ranges::any_of(std::vector{"Accept - Button", "Tutorial", "Battle", "Language"},
	                           [&](const char* inName) { return path.find(inName) != std::string::npos; });
}

std::vector<const Selectable*> FindPressable()
{
	std::vector<const Selectable*> found;
	std::ranges::copy_if(Selectable::AllRunning(), std::back_inserter(found),
	                     [](const Selectable* inEach) { return inEach->CanInteract() && inEach->IsClickable(); });
	return found;
}

bool IsScreenOpen(const char* inName)
{
	return MainMenuManager::Instance()->IsScreenOpen(inName);
}

} // namespace

class MenuMonkeyTest : public testing::Test, protected MenuScreens
{
protected:
	void SetUp() override
	{
		engine::ClockOverrides::UseFrameTimeForRealSeconds();
		engine::ClockOverrides::BlockFramesOnRequests();
		BuildKind::IsDevelopment = false; // players have no developer menu
		ASSERT_TRUE(Open());
		engine::Log::SetSink([this](engine::LogLevel inLevel, std::string_view inText) {
			// The monkey may look at items that the player doesn't own.
			const bool isExpected = inText.ends_with("Can't show skin grid.");
			EXPECT_TRUE(inLevel != engine::LogLevel::Error || isExpected) << inText << " after " << m_Inputs;
		});
	}

	void PlayRound(std::uint64_t inSeed)
	{
		m_Random = engine::RandomSource(inSeed);
		for (int i = 0; i < VISITS && !HasFailure(); ++i)
		{
			VisitAnyPage();
		}
	}

private:
	void VisitAnyPage()
	{
		m_Inputs.clear();
		const Page& page = Any(PAGES);
		for (const std::string& element : page.Clicks)
		{
			Click(element);
		}
		ASSERT_TRUE(Find(page.Shown)->IsActive()) << page.Shown;
		for (int i = 0; i < INPUTS; ++i)
		{
			SampleAccount::DelayResponses(m_Random.Range(0, 2) * m_Random.Range(0.0f, 1.5f));
			PressSomething();
			Play(m_Random.Range(0, 3) == 0 ? 45 : m_Random.Range(0, 14));
		}
		const testing::ScopedTrace trace(__FILE__, __LINE__, "On " + page.Shown + ": " + m_Inputs);
		ExpectWorkingScreen();
		ExpectWayHome();
		ExpectBalanceOfBackend();
	}

	// --- Random input ---

	template <class T, int Count>
	const T& Any(const T (&inAll)[Count])
	{
		return inAll[m_Random.Range(0, Count)];
	}

	void PressSomething()
	{
		const int kind = m_Random.Range(0, 12);
		if (kind == 0)
		{
			Press(KeyCode::Escape);
		}
		else if (kind == 1)
		{
			Script().Type(Any(TEXTS)).Wait(0.1);
			Press(KeyCode::Return);
		}
		else if (kind < 4)
		{
			ChooseByKeys();
		}
		else if (kind < 6)
		{
			ChooseByGamepad();
		}
		else if (kind < 8)
		{
			TouchSomething();
		}
		else
		{
			ClickSomething();
		}
	}

	void Press(KeyCode inKey)
	{
		m_Inputs += engine::KeyCodeName(inKey) + ", ";
		Script().Press(inKey, 0.05).Wait(0.1);
		Play(0);
	}

	void ChooseByKeys()
	{
		for (int i = m_Random.Range(1, 4); i > 0; --i)
		{
			Press(Any(ARROWS));
		}
		const SceneObject* selected = engine::EventSystem::Selected();
		if (selected != nullptr && !IsWayOut(*selected))
		{
			Press(KeyCode::Return);
		}
	}

	void ChooseByGamepad()
	{
		Script().PlugGamepad(1, m_Random.Range(0, 6) == 0 ? "" : "Pad");
		for (int i = m_Random.Range(1, 4); i > 0; --i)
		{
			const char* axis = Any(AXES);
			m_Inputs += std::string(axis) + ", ";
			Script().MoveAxis(axis, m_Random.Range(0, 2) == 0 ? 1.0f : -1.0f, 0.05).Wait(0.1);
			Play(0);
		}
		const SceneObject* selected = engine::EventSystem::Selected();
		const int button = m_Random.Range(0, 4) == 0 ? m_Random.Range(1, 10) : 0;
		if (button != 0 || (selected != nullptr && !IsWayOut(*selected)))
		{
			Press(engine::GamepadKey(1, button));
		}
	}

	// Returns the centre of an element, or the corner of the screen if there is none.
	engine::Vector2 FindAnyElement()
	{
		std::vector<const Selectable*> elements = FindPressable();
		std::erase_if(elements, [](const Selectable* inEach) { return IsWayOut(inEach->Holder()); });
		if (elements.empty())
		{
			return {};
		}
		const int count = static_cast<int>(elements.size());
		const Selectable& element = *elements[static_cast<std::size_t>(m_Random.Range(0, count))];
		m_Inputs += PathOf(element.Holder()) + ", ";
		return element.ScreenArea().Center();
	}

	// With one finger or two, which may slide to another element.
	void TouchSomething()
	{
		for (int finger = m_Random.Range(0, 2); finger >= 0; --finger)
		{
			const engine::Vector2 place = FindAnyElement();
			const engine::Vector2 end = m_Random.Range(0, 3) == 0 ? FindAnyElement() : place;
			Script().Drag(finger, place, end, m_Random.Range(0.03f, 0.3f));
		}
		Script().Wait(0.3);
	}

	void ClickSomething() { Script().PutMouse(FindAnyElement()).Wait(0.05).Press(KeyCode::MouseLeft, 0.05).Wait(0.05); }

	// --- Checks ---

	void ExpectWorkingScreen()
	{
		Play(PAUSE);
		if (IsScreenOpen("None")) // a safe is blown open
		{
			Play(PAUSE);
		}
		EXPECT_FALSE(engine::UiManager::AreClicksDisabled());
		EXPECT_TRUE(!FindPressable().empty() || IsScreenOpen("SafeReward")) << "there, any key continues";
		for (const Selectable* element : Selectable::AllRunning())
		{
			EXPECT_FALSE(element->IsPressed()) << PathOf(element->Holder());
		}
		if (IsScreenOpen("LoadoutBuildConfig"))
		{
			ExpectSlotsToShowTheBuild();
		}
	}

	static void ExpectSlotsToShowTheBuild()
	{
		const SceneObject& page = *Find("LoadoutBuildConfig/Build");
		const LoadoutBuildData& build = page.GetComponent<UiLoadoutBuildConfig>()->CurrentBuild();
		for (const auto* slot : page.GetComponentsInChildren<UiLoadoutBuildItem>())
		{
			EXPECT_EQ(slot->ItemId(), build.*BuildSlot::Find(slot->ItemCategory)->Item) << slot->Holder().Name();
		}
	}

	// Whether the main menu is open, with no notice over it.
	static bool IsHome()
	{
		const SceneObject& button = *Find("Screen/MainMenuBar/Places/Loadouts");
		return IsScreenOpen("MainMenu") && button.GetComponent<Selectable>()->IsClickable();
	}

	void ExpectWayHome()
	{
		for (int i = 0; i < MAX_SCREENS && !IsHome(); ++i)
		{
			// The back key doesn't close this screen.
			Press(IsScreenOpen("InfamyUnlock Popup") ? KeyCode::Return : KeyCode::Escape);
			Play(PAUSE / 4);
		}
		EXPECT_TRUE(IsHome()) << testing::PrintToString(engine::UiManager::VisibleNames());
	}

	void ExpectBalanceOfBackend()
	{
		const std::string cash = TextAt("MainMenuWealth/Cash/Amount");
		const std::string gold = TextAt("MainMenuWealth/Gold/Amount");
		PfPlayerData::ReloadGoods();
		Play(PAUSE);
		const auto read = [](const std::string& inCurrency) {
			return FormatNumber(static_cast<double>(*PfPlayerData::VirtualCurrency.Find(inCurrency)), 0);
		};
		EXPECT_EQ(cash, read(GlobalStrings::CashCode));
		EXPECT_EQ(gold, read(GlobalStrings::GoldCode));
	}

	engine::RandomSource m_Random{0};
	std::string m_Inputs; // since the page was opened
};

// Continues with other input for HEIST_FUZZ_SECONDS.
TEST_F(MenuMonkeyTest, MenusWorkAfterRandomInput)
{
	for (FuzzIterations rounds; rounds.Next() && !HasFailure();)
	{
		PlayRound(rounds.Seed());
	}
}
