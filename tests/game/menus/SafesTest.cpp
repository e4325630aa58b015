#include "apps/scripted/SampleAccount.h"
#include "apps/scripted/ScriptedInput.h"
#include "apps/scripted/UiDriver.h"
#include "engine/animation/Animator.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioOutput.h"
#include "engine/audio/NullAudioDevice.h"
#include "engine/audio/SoundEvent.h"
#include "engine/core/ClockOverrides.h"
#include "engine/core/Scene.h"
#include "engine/input/Input.h"
#include "engine/render/Screen.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "engine/ui/UiNotice.h"
#include "game/ExecutionOrder.h"
#include "game/backend/account/WritableAccount.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/services/BackendService.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/messages/Messenger.h"
#include "game/menus/dialogs/UiDialog.h"
#include "game/menus/safes/MenuCards.h"
#include "game/menus/safes/MenuDrill.h"
#include "game/menus/safes/SafeRewardManager.h"
#include "game/menus/safes/UiSafe.h"
#include "game/menus/shell/BackToMenu.h"
#include "game/menus/shell/MainMenuManager.h"
#include "game/menus/shell/TutorialManager.h"
#include "game/settings/options/SettingsManager.h"
#include "tests/support/Frames.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <numeric>

using engine::SceneObject;
using engine::Scenes;
using engine::UiManager;

namespace
{

constexpr std::int64_t MINUTE = 60'000;

// The player's safes in the real menu: the first has been drilled, the second is being drilled, the third is waiting,
// and the fourth slot is free.
class SafesTest : public testing::Test
{
protected:
	void SetUp() override
	{
		SetUpExecutionOrder();
		Settings::SettingsManager::Init();
		engine::Screen::SetResolution(1920, 1080);
		engine::Input::SetSource(&m_Script);
		ASSERT_TRUE(SampleAccount::Load());
		Scenes::Load("NewMainMenu");
		RunSeconds(1.5);
	}
	void TearDown() override
	{
		Scenes::Clear();
		BackendService::SetCurrent(nullptr);
		WritableAccount::Reset();
		engine::Input::SetSource(nullptr);
	}

	static bool RunUntil(const std::function<bool()>& inCondition, double inSeconds)
	{
		for (double left = inSeconds; !inCondition() && left > 0.0; left -= engine::Time::SERVER_FRAME)
		{
			RunFrame();
		}
		return inCondition();
	}
	void Click(const std::string& inPath)
	{
		ASSERT_TRUE(UiDriver(m_Script).Click(inPath)) << inPath;
		RunUntil([this] { return m_Script.IsFinished(); }, 5.0);
		RunSeconds(0.3);
	}
	void GoOnByGamepad()
	{
		m_Script.Press(engine::GamepadKey(0, 1), 0.05).Wait(0.1);
		RunUntil([this] { return m_Script.IsFinished(); }, 5.0);
	}
	void TapBesideAll()
	{
		m_Script.PutMouse({960.0f, 700.0f}).Wait(0.1).Press(engine::KeyCode::MouseLeft, 0.05).Wait(0.1);
		RunUntil([this] { return m_Script.IsFinished(); }, 5.0);
	}
	static SceneObject* Find(const std::string& inPath) { return engine::FindObject("/Screen")->Find(inPath); }
	static std::string TextAt(const std::string& inPath) { return Find(inPath)->GetComponent<engine::Label>()->Text(); }
	static bool IsDrilling()
	{
		const auto* drill = engine::FindComponent<MenuDrill>();
		return drill != nullptr && drill->IsDrilling();
	}
	static std::size_t CountCards() { return Find("SafeReward/Cards/Row")->Children().size(); }

	static std::int64_t PurseAmount()
	{
		std::string text = TextAt("MainMenuWealth/Cash/Amount");
		std::erase(text, ',');
		return std::stoll(text);
	}

	static std::int64_t Gold() { return PfPlayerData::BalanceOf("GO"); }
	static std::int64_t Cash() { return PfPlayerData::BalanceOf("CA"); }
	// Reloads the balances and expects them unchanged.
	static void ExpectBackendBalances()
	{
		const std::int64_t gold = Gold();
		const std::int64_t cash = Cash();
		WritableAccount::Player.VirtualCurrency.Clear();
		PfPlayerData::ReloadGoods();
		RunSeconds(0.2);
		EXPECT_EQ(Gold(), gold);
		EXPECT_EQ(Cash(), cash);
	}

	// Expects the whole opening of a safe, until the menu is back.
	void ExpectSafeOpening(const std::string& inScene, std::size_t inLeastCards = 2, bool inHasGamepad = false)
	{
		ASSERT_TRUE(RunUntil([&] { return Scenes::IsLoaded(inScene); }, 3.0)) << inScene;
		ASSERT_TRUE(RunUntil([] { return UiManager::IsVisible("SafeReward") && CountCards() > 0; }, 12.0));
		EXPECT_GE(CountCards(), inLeastCards);
		EXPECT_LT(PurseAmount(), Cash()) << "the safe's money isn't counted yet";
		EXPECT_FALSE(Find("SafeReward/Hint")->IsActive()) << "a tap doesn't continue yet";
		TapBesideAll();
		EXPECT_TRUE(UiManager::IsVisible("SafeReward")) << "the cards are still being dealt";
		RunSeconds(3.0);
		EXPECT_TRUE(Find("SafeReward/Hint")->IsActive());
		inHasGamepad ? GoOnByGamepad() : TapBesideAll();
		RunSeconds(0.8);
		EXPECT_EQ(PurseAmount(), Cash());
		EXPECT_TRUE(MainMenuManager::Instance()->IsScreenOpen("MainMenu"));
		EXPECT_FALSE(Scenes::IsLoaded("Safes"));
		EXPECT_FALSE(Scenes::IsLoaded(inScene));
		EXPECT_EQ(Scenes::Active().Name(), "NewMainMenu");
	}

	ScriptedInput m_Script;
};

} // namespace

TEST_F(SafesTest, DrilledSafeOpensAndPaysTheBackendsReward)
{
	EXPECT_TRUE(Find("MainMenu/Safes/Safe1/Ready")->IsActive());
	const std::int64_t gold = Gold();
	const std::int64_t cash = Cash();
	Click("MainMenu/Safes/Safe1");
	ExpectSafeOpening("safe_tarrowin_1");
	const auto* hero = engine::FindObject("/Stage/Models/Heister")->GetComponentInChildren<engine::Animator>();
	ASSERT_NE(hero, nullptr);
	EXPECT_GE(hero->GetInteger("Menu_idle"), 2) << "holds the pistol of a pose for two weapons";
	EXPECT_GE(Gold(), gold) << "it has cost nothing";
	EXPECT_GT(Cash(), cash);
	ExpectBackendBalances();
	EXPECT_TRUE(Find("MainMenu/Safes/Safe1/Empty")->IsActive());
	EXPECT_FALSE(Find("MainMenu/Safes/Safe1/Picture")->IsActive());

	// The next safe that the player wins appears in that slot.
	WritableAccount::Player.SafeSlots[0] = {.Id = 2, .Rank = 0};
	UiSafe::SetDirty();
	RunSeconds(0.2);
	EXPECT_TRUE(Find("MainMenu/Safes/Safe1/Locked")->IsActive());
	EXPECT_TRUE(Find("MainMenu/Safes/Safe1/Picture")->IsActive());
}

TEST_F(SafesTest, TapSkipsTheDrilling)
{
	const auto secondsToCards = [this](bool inIsSkipped) {
		MainMenuManager::Instance()->GetComponent<TutorialManager>()->OpenWelcomeReward();
		EXPECT_TRUE(RunUntil(&IsDrilling, 8.0));
		const double begin = engine::Time::Now();
		if (inIsSkipped)
		{
			TapBesideAll();
		}
		EXPECT_TRUE(RunUntil([] { return UiManager::IsVisible("SafeReward") && CountCards() > 0; }, 12.0));
		const double seconds = engine::Time::Now() - begin;
		RunSeconds(4.0);
		TapBesideAll();
		RunSeconds(0.8);
		EXPECT_TRUE(MainMenuManager::Instance()->IsScreenOpen("MainMenu"));
		EXPECT_FALSE(Scenes::IsLoaded("Safes"));
		return seconds;
	};
	const double whole = secondsToCards(false);
	EXPECT_LT(secondsToCards(true), 0.5 * whole);
}

// A friend's invitation may interrupt the opening at any moment, and so may the purse once the cards are dealt, when no
// other button works.
TEST_F(SafesTest, OpeningASafeCanBeInterruptedAtAnyMoment)
{
	const auto follow = [] { UiManager::SendGameEvent("OpenCasualPrelobby"); };
	const auto isDealt = [] { return UiManager::IsVisible("SafeReward") && CountCards() > 0; };
	MainMenuManager& menu = *MainMenuManager::Instance();
	const struct
	{
		const char* Moment;
		std::function<bool()> HasCome;
		std::function<void()> Leave;
		const char* Screen;
	} cases[] = {
	    {"before it loads", [] { return true; }, follow, "PreLobbyCasual"},
	    {"in the frame in which it loads", [] { return true; },
	     [&] {
		     menu.StartTask([](std::function<void()> inFollow) -> engine::Task {
			     co_await engine::Seconds(0.5);
			     inFollow();
		     }(follow));
		     RunSeconds(1.0);
	     },
	     "PreLobbyCasual"},
	    {"while it is drilled", &IsDrilling, follow, "PreLobbyCasual"},
	    {"after the blast", [&] { return Scenes::IsLoaded("Safes") && !IsDrilling(); }, follow, "PreLobbyCasual"},
	    {"at the cards", isDealt, follow, "PreLobbyCasual"},
	    {"by his purse", isDealt, [this] { Click("MainMenuWealth/Gold"); }, "ShopMain"},
	    {"to a match", isDealt, [&menu] { menu.StarScreen("None"); }, "None"},
	};
	for (const auto& c : cases)
	{
		SCOPED_TRACE(c.Moment);
		menu.GetComponent<TutorialManager>()->OpenWelcomeReward();
		ASSERT_TRUE(RunUntil(c.HasCome, 20.0));
		c.Leave();
		RunSeconds(2.0);
		EXPECT_TRUE(menu.IsScreenOpen(c.Screen));
		EXPECT_FALSE(Scenes::IsLoaded("Safes") || Scenes::IsLoaded("safe_tarrowin_1"));
		EXPECT_FALSE(UiManager::IsVisible("SafeLoading"));
		EXPECT_EQ(Scenes::Active().Name(), "NewMainMenu");
		EXPECT_NE(engine::FindObject("Stage"), nullptr) << "the 3D stage behind the menu";
		menu.OnGameEvent("OpenMainMenu");
		RunSeconds(1.0);
		EXPECT_EQ(PurseAmount(), Cash());
	}
	Click("MainMenu/Safes/Safe1");
	ExpectSafeOpening("safe_tarrowin_1");
}

TEST_F(SafesTest, LateRewardOfAnAbandonedSafeIsIgnored)
{
	const auto open = [] {
		Messenger<int>::Broadcast(Messages::SetSafeReward, 1);
		UiManager::SendGameEvent("OpenSafeReward");
		RunSeconds(0.1);
	};
	const auto answer = [](int inCash) {
		Messenger<OpenedSafeData>::Broadcast(Messages::OpenSafeRewardReceived, {0, inCash, 0, {}});
	};
	const auto& reward = *engine::FindComponent<SafeRewardManager>();
	open();
	UiManager::SendGameEvent("OpenCasualPrelobby");
	answer(40);
	UiManager::SendGameEvent("OpenMainMenu");
	RunSeconds(1.0);
	EXPECT_EQ(PurseAmount(), Cash());
	open();
	UiManager::SendGameEvent("OpenCasualPrelobby");
	open();
	answer(40);
	EXPECT_FALSE(reward.ReceivedCards());
	answer(50);
	ASSERT_TRUE(reward.ReceivedCards());
	EXPECT_EQ(reward.ReceivedCards()->NumCash, 50);
}

TEST_F(SafesTest, OpenSafeAsksForNoPressBeforeItsContentsArrive)
{
	Messenger<int>::Broadcast(Messages::SetSafeReward, 1);
	UiManager::SendGameEvent("OpenSafeReward");
	ASSERT_TRUE(RunUntil([] { return UiManager::IsVisible("SafeReward"); }, 12.0));
	RunSeconds(0.5);
	EXPECT_FALSE(Find("SafeReward/Hint")->IsActive());
}

// Even if a slow machine renders few frames.
TEST_F(SafesTest, DrillSoundHasNoGap)
{
	engine::AudioOutput::SetDevice(std::make_unique<engine::NullAudioDevice>());
	float startEnds = 0.0f;
	float loopBegins = -1.0f;
	const engine::Callback<void(const engine::SoundEvent&)> note = [&](const engine::SoundEvent& inEvent) {
		const std::string& name = inEvent.Clip.Name();
		startEnds =
		    name.find("cash_drill_start") != std::string::npos && inEvent.IsBeginning() ? inEvent.Left : startEnds;
		loopBegins =
		    name.find("cash_drill_loop") != std::string::npos && inEvent.IsBeginning() ? -inEvent.Seconds : loopBegins;
	};
	engine::AudioOutput::OnPlayback.Add(note);
	Click("MainMenu/Safes/Safe1");
	ExpectSafeOpening("safe_tarrowin_1");
	engine::AudioOutput::OnPlayback.Remove(note);
	engine::AudioOutput::SetDevice(nullptr);
	EXPECT_GT(startEnds, 0.1f);
	EXPECT_NEAR(loopBegins, startEnds, 0.001f);
}

TEST_F(SafesTest, GoldOpensASafeImmediatelyAndFreesTheDrill)
{
	Click("MainMenu/Safes/Safe2");
	ASSERT_TRUE(UiManager::IsVisible("OpenSafeSlot"));
	EXPECT_TRUE(Find("OpenSafeSlot/Panel/Running")->IsActive());
	const std::int64_t cash = Cash();
	Click("OpenSafeSlot/Panel/OpenNow");
	EXPECT_EQ(PurseAmount(), cash) << "counts the reward before the safe opens";
	ExpectSafeOpening("safe_tarrowin_2", 2, true);
	EXPECT_EQ(engine::FindComponent<engine::UiNotice>(), nullptr) << "the same press must not open the exit dialog";
	ExpectBackendBalances();

	Click("MainMenu/Safes/Safe3");
	ASSERT_TRUE(Find("OpenSafeSlot/Panel/StartDrill")->IsActive());
	Click("OpenSafeSlot/Panel/StartDrill");
	EXPECT_TRUE(MainMenuManager::Instance()->IsScreenOpen("MainMenu"));
	EXPECT_EQ(UiSafe::CalculateState(2), UiSafe::SafeState::OnCountDown);
	EXPECT_TRUE(Find("MainMenu/Safes/Safe3/Running")->IsActive());
}

TEST_F(SafesTest, SafeStaysClosedWithoutEnoughGold)
{
	WritableAccount::Player.VirtualCurrency["GO"] = 1;
	Click("MainMenu/Safes/Safe3");
	Click("OpenSafeSlot/Panel/OpenNow");
	RunSeconds(1.0);
	EXPECT_EQ(Gold(), 1);
	EXPECT_EQ(PfPlayerData::SafeSlots[2].Id, 3);
	EXPECT_FALSE(Scenes::IsLoaded("Safes"));
	EXPECT_FALSE(engine::FindComponents<engine::UiNotice>().empty()) << "a notice offers gold";
}

TEST_F(SafesTest, SafeUnknownToTheBackendReturnsToTheMenuWithAMessage)
{
	WritableAccount::Player.SafeSlots[3] = {.Id = 4, .Rank = 0};
	WritableAccount::Player.Drilling.Slot3 = true;
	UiSafe::SetDirty();
	RunSeconds(0.2);
	Click("MainMenu/Safes/Safe4");
	RunSeconds(2.0);
	EXPECT_FALSE(engine::FindComponents<engine::UiNotice>().empty());
	EXPECT_TRUE(MainMenuManager::Instance()->IsScreenOpen("MainMenu"));
	EXPECT_FALSE(Scenes::IsLoaded("Safes"));
	EXPECT_TRUE(Find("MainMenu/Safes/Safe4/Empty")->IsActive());
	ExpectBackendBalances();

	// The player's other safes can still be opened.
	engine::FindComponent<engine::UiNotice>()->Hide();
	RunSeconds(0.5);
	Click("MainMenu/Safes/Safe1");
	ExpectSafeOpening("safe_tarrowin_1");
}

TEST_F(SafesTest, LastFreeSafeOpensAfterADialog)
{
	Click("MainMenu/FreeSafeButton");
	auto* dialog = engine::FindComponent<UiDialog>();
	ASSERT_NE(dialog, nullptr);
	dialog->ShowNext();
	ExpectSafeOpening("safe_tarrowin_0");
	ExpectBackendBalances();
	EXPECT_TRUE(Find("MainMenu/FreeSafeButton/Waits")->IsActive()) << "the next free safe isn't ready";
}

TEST_F(SafesTest, BackKeyLeavesTheLastFreeSafeForLater)
{
	engine::ClockOverrides::UseFrameTimeForRealSeconds();
	Click("MainMenu/FreeSafeButton");
	RunSeconds(0.5);
	GoOnByGamepad();
	RunSeconds(1.0);
	EXPECT_EQ(engine::FindComponent<UiDialog>(), nullptr);
	EXPECT_TRUE(MainMenuManager::Instance()->IsScreenOpen("MainMenu"));
	EXPECT_FALSE(Find("MainMenu/FreeSafeButton/Waits")->IsActive());
}

TEST_F(SafesTest, WelcomeSafeContainsTheStarterItems)
{
	MainMenuManager::Instance()->GetComponent<TutorialManager>()->OpenWelcomeReward();
	// A primary weapon, a pistol and an ability for each side, and a throwable.
	ExpectSafeOpening("safe_tarrowin_1", 7);
}

// The price on the screen depends on the remaining minutes.
TEST_F(SafesTest, RunningDrillShowsRemainingTimeAndPrice)
{
	engine::Label& text = SceneObject::Create("Text").AddComponent<engine::Label>();
	const struct
	{
		std::int64_t Left;
		int Cost;
		const char* Text;
	} cases[] = {{59'999, 0, "0 min 59 s"}, // part of the second passes before the check
	             {10 * MINUTE + 59'900, 1, "10 min 59 s"},
	             {11 * MINUTE + 900, 2, "11 min 0 s"},
	             {60 * MINUTE + 900, 6, "1 h 0 min"},
	             {-1, 0, "0 min 0 s"}};
	for (const auto& c : cases)
	{
		const std::int64_t whole = PfGameData::SafesData[2].DrillTimeMs;
		WritableAccount::Player.Drilling.StartTime = PfGameData::ServerTime->GetTimeMs() - whole + c.Left;
		int cost = -1;
		EXPECT_EQ(UiSafe::SetDrillTime(text, 2, cost), c.Left < 0) << c.Text;
		EXPECT_EQ(cost, c.Cost) << c.Text;
		if (c.Left != 59'999) // a millisecond may have passed
		{
			EXPECT_EQ(text.Text(), c.Text);
		}
	}
}

TEST_F(SafesTest, SafePageUpdatesTheRemainingTime)
{
	Click("MainMenu/Safes/Safe2");
	const std::int64_t whole = PfGameData::SafesData[2].DrillTimeMs;
	const auto timeAfter = [&](std::int64_t inLeft) {
		WritableAccount::Player.Drilling.StartTime = PfGameData::ServerTime->GetTimeMs() - whole + inLeft;
		RunFrame();
		return TextAt("OpenSafeSlot/Panel/Running/Time");
	};
	EXPECT_EQ(timeAfter(11 * MINUTE + 900), "11 min 0 s");
	EXPECT_EQ(timeAfter(59'900), "0 min 59 s");
	EXPECT_EQ(timeAfter(-1), "0 min 0 s");
}

TEST_F(SafesTest, LeavingTheCardsUnloadsTheirScenes)
{
	const std::vector<std::string> scenes = {"Safes", "SafeCards", "safe_tarrowin_0"};
	for (const std::string& scene : scenes)
	{
		Scenes::Load(scene, engine::SceneLoad::Additive);
	}
	BackToMenu::m_SafeLevel = scenes.back();
	for (const char* element : {"MainMenu", "MainMenuBar", "MainMenuWealth"})
	{
		UiManager::Hide(element);
	}
	RunSeconds(0.5);
	ASSERT_TRUE(std::all_of(scenes.begin(), scenes.end(), &Scenes::IsLoaded));
	engine::FindComponent<MenuCardsHolder>()->OnExitClicked();
	RunSeconds(0.3);
	EXPECT_TRUE(Scenes::IsLoaded("SafeCards")) << "stays until the menu is back";
	RunSeconds(0.4);
	EXPECT_TRUE(std::none_of(scenes.begin(), scenes.end(), &Scenes::IsLoaded));
	EXPECT_TRUE(UiManager::IsVisible("MainMenu") && UiManager::IsVisible("MainMenuWealth"));
}

TEST(MenuCardsTest, ExitButtonAppearsOnceAllCardsAreTurned)
{
	SceneObject& holder = *engine::Template::Load("Safes/Cards").Instantiate();
	auto& cards = *holder.GetComponent<MenuCardsHolder>();
	RunFrame();
	cards.StartTask(cards.RotateCards());
	RunSeconds(8.5);
	EXPECT_FALSE(holder.Find("Way out")->IsActive());
	RunSeconds(1.0);
	EXPECT_TRUE(holder.Find("Way out")->IsActive());
	Scenes::Clear();
}
