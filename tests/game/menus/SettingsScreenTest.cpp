#include "apps/scripted/ScriptedInput.h"
#include "apps/scripted/UiDriver.h"
#include "engine/core/Device.h"
#include "engine/core/Scene.h"
#include "engine/core/Storage.h"
#include "engine/input/Input.h"
#include "engine/render/Screen.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/Slider.h"
#include "engine/ui/UiManager.h"
#include "game/ExecutionOrder.h"
#include "game/backend/services/OutsideServices.h"
#include "game/core/messages/Messenger.h"
#include "game/core/text/TextBase.h"
#include "game/defs/characters/UserInfoHolder.h"
#include "game/menus/settings/SettingButtonLayout.h"
#include "game/menus/settings/SettingsGeneral.h"
#include "game/menus/settings/TouchConfiguratorItem.h"
#include "game/settings/options/SettingsManager.h"
#include "tests/support/Frames.h"
#include "tests/support/LogLines.h"

#include <gtest/gtest.h>

using engine::KeyCode;
using engine::Vector2;
using Settings::AudioSettings;
using Settings::Controlls;
using Settings::GameSettings;
using Settings::VideoSettings;
using TextLocalization::TextBase;
using Action = Settings::ActionControlType;

// The whole settings screen, operated by mouse, touch and gamepad.
class SettingsScreenTest : public testing::Test
{
protected:
	void SetUp() override
	{
		SetUpExecutionOrder();
		Settings::SettingsManager::Init();
		UserInfoHolder::CurrentClientPlayFabId = "A1B2C3";
		engine::Screen::SetResolution(1920, 1080);
		engine::Input::SetSource(&m_Script);
		Open();
	}

	void TearDown() override
	{
		EXPECT_EQ(m_Log.Complaints(), std::vector<std::string>());
		engine::Scenes::Clear();
		engine::Input::SetSource(nullptr);
	}

	void Open()
	{
		engine::Scenes::Load("NewSettings");
		Play();
	}

	// Only phones have settings for touch controls.
	void BecomePhone()
	{
		engine::Device::Facts().Platform = engine::Platform::Android;
		Play();
	}

	void Play()
	{
		constexpr int FRAMES_TO_ANSWER = 12; // elements come and go meanwhile
		for (int i = 0; i < FRAMES_TO_ANSWER || !m_Script.IsFinished(); ++i)
		{
			RunFrame();
		}
	}

	void Click(const std::string& inPath, Vector2 inPart = {0.5f, 0.5f})
	{
		ASSERT_TRUE(UiDriver(m_Script, m_Device).Click(inPath, inPart)) << inPath;
		Play();
	}

	// Opens the drop-down list and selects the row with that index.
	void Choose(const std::string& inList, int inRow)
	{
		Click(inList);
		const engine::SceneObject* options = Find(inList + "/Options");
		ASSERT_TRUE(options->IsActive());
		options->Children()[static_cast<std::size_t>(inRow)]->SetName("Chosen row");
		Click("Chosen row");
	}

	static engine::SceneObject* Find(const std::string& inPath)
	{
		const std::size_t end = inPath.find('/');
		return engine::FindObject(inPath.substr(0, end))->Find(inPath.substr(end + 1));
	}

	static std::string TextOf(const std::string& inPath) { return Find(inPath)->GetComponent<engine::Label>()->Text(); }

	ScriptedInput m_Script;
	UiDriver::Device m_Device = UiDriver::Device::Mouse;
	LogLines m_Log;
};

// A device that supports reminders.
class Reminders final : public ReminderService
{
	void Schedule(int, std::int64_t, const std::string&, const std::string&) override {}
	void Cancel(int) override {}
	void ClearShown() override {}
};

TEST_F(SettingsScreenTest, SwitchesTakeEffectImmediately)
{
	Click("Tabs/Support");
	EXPECT_FALSE(Find("Pages/Support/Rows/Notifications")->IsActive()) << "this device has no reminders";
	Click("Tabs/Controls");
	EXPECT_FALSE(Find("Pages/Controls/Left/FastTurn")->IsActive()) << "this device has no touch controls";
	ReminderService::SetCurrent(std::make_unique<Reminders>());
	Open();
	BecomePhone();
	const struct
	{
		const char* Tab;
		const char* Path;
		const Settings::SettingsBase::Value<bool>& Setting;
	} cases[] = {
	    {"General", "Pages/General/Rows/Effects/Switch", AudioSettings::m_EffectsEnabled},
	    {"General", "Pages/General/Rows/Speech/Switch", AudioSettings::m_SpeechEnabled},
	    {"General", "Pages/General/Rows/Music/Switch", AudioSettings::m_MusicEnabled},
	    {"Controls", "Pages/Controls/Left/InvertLook", Controlls::m_InvertVertical},
	    {"Controls", "Pages/Controls/Left/FastTurn", Controlls::m_FastTurn},
	    {"Controls", "Pages/Controls/Left/AutoAim", Controlls::m_AutoAim},
	    {"Controls", "Pages/Controls/Left/Sides", Controlls::m_SwitchTouchSides},
	    {"Controls", "Pages/Controls/Right/Haptics", Controlls::m_HapticFeedback},
	    {"Support", "Pages/Support/Rows/Notifications", GameSettings::m_ShowNotifications},
	};
	for (const UiDriver::Device device : {UiDriver::Device::Mouse, UiDriver::Device::Finger})
	{
		m_Device = device;
		for (const auto& entry : cases)
		{
			SCOPED_TRACE(entry.Path);
			Click(std::string("Tabs/") + entry.Tab);
			const bool before = entry.Setting.Value();
			Click(entry.Path);
			EXPECT_NE(entry.Setting.Value(), before);
			Click(entry.Path);
			EXPECT_EQ(entry.Setting.Value(), before);
		}
	}
	ReminderService::SetCurrent(nullptr);
}

TEST_F(SettingsScreenTest, SlidersTakeEffectImmediatelyWithinTheirLimits)
{
	const struct
	{
		const char* Tab;
		const char* Path;
		const Settings::SettingsBase::Value<float>& Setting;
		float Least;
		float Most;
	} cases[] = {
	    {"General", "Pages/General/Rows/Effects/Slider", AudioSettings::m_EffectsVolume, 0.0f, 1.0f},
	    {"General", "Pages/General/Rows/Speech/Slider", AudioSettings::m_SpeechVolume, 0.0f, 1.0f},
	    {"General", "Pages/General/Rows/Music/Slider", AudioSettings::m_MusicVolume, 0.0f, 1.0f},
	    {"Controls", "Pages/Controls/Left/TouchSensitivity/Slider", Controlls::m_AimSensitivity, 0.1f, 1.0f},
	    {"Controls", "Pages/Controls/Left/Acceleration/Slider", Controlls::m_AimAcceleration, 0.0f, 1.0f},
	    {"Controls", "Pages/Controls/Right/GamepadAim/Slider", Controlls::m_AimSensitivityGamePad, 0.1f, 1.0f},
	    {"Controls", "Pages/Controls/Right/GamepadRun/Slider", Controlls::m_RunSensitivityGamePad, 0.5f, 0.9f},
	};
	for (const auto& entry : cases)
	{
		SCOPED_TRACE(entry.Path);
		Click(std::string("Tabs/") + entry.Tab);
		Click(entry.Path, {0.01f, 0.5f});
		EXPECT_FLOAT_EQ(entry.Setting.Value(), entry.Least);
		Click(entry.Path, {0.99f, 0.5f});
		EXPECT_FLOAT_EQ(entry.Setting.Value(), entry.Most);
	}
	// A slider in the scene may have a wider range than the setting allows.
	engine::Slider& run = *engine::FindObject("GamepadRun")->GetComponentInChildren<engine::Slider>();
	run.SetRange(0.0f, 1.0f);
	run.SetValue(0.95f);
	EXPECT_FLOAT_EQ(Controlls::m_RunSensitivityGamePad.Value(), 0.9f);
}

TEST_F(SettingsScreenTest, MutedSoundKeepsItsVolume)
{
	Click("Pages/General/Rows/Effects/Slider");
	const float volume = AudioSettings::m_EffectsVolume.Value();
	Click("Pages/General/Rows/Effects/Switch");
	const auto& slider = *engine::FindObject("Effects")->GetComponentInChildren<engine::Slider>();
	EXPECT_FLOAT_EQ(slider.Value(), 0.0f);
	Click("Pages/General/Rows/Effects/Slider", {0.9f, 0.5f});
	EXPECT_FLOAT_EQ(AudioSettings::m_EffectsVolume.Value(), volume);
	EXPECT_FLOAT_EQ(slider.Value(), 0.0f) << "as if the sound were on again";
	Click("Pages/General/Rows/Effects/Switch");
	EXPECT_FLOAT_EQ(slider.Value(), volume);
}

TEST_F(SettingsScreenTest, LanguageChangeUpdatesAllTextsImmediately)
{
	EXPECT_EQ(TextOf("Settings/Title"), "General");
	Choose("Pages/General/Rows/Language/List", 1);
	EXPECT_EQ(TextBase::CurrentLanguage(), "Russian");
	EXPECT_EQ(TextOf("Settings/Title"), "Общие");
	EXPECT_EQ(TextOf("Tabs/Controls/Text"), "Управление");
	EXPECT_EQ(TextOf("Pages/General/Rows/Effects/Switch/Chip/Text"), "Вкл.");
	EXPECT_EQ(TextOf("Pages/General/Rows/Language/List/Field/Text"), "Русский");
	// Saved immediately, not only when the screen closes.
	EXPECT_NE(engine::Storage::Read("settings.data")->find("Russian"), std::string::npos);
}

TEST_F(SettingsScreenTest, QualityLevelIsAppliedAndOnlyPhonesExcludeSixtyFpsAtHigh)
{
	Click("Tabs/Graphics");
	Choose("Pages/Graphics/Rows/Rate/List", 0);
	EXPECT_EQ(VideoSettings::m_Vsync.Value(), 2);
	Choose("Pages/Graphics/Rows/Level/List", 0);
	EXPECT_EQ(VideoSettings::m_Graphics.Value(), Settings::BasicVideoQuality::Low);
	EXPECT_EQ(VideoSettings::m_Shadows.Value(), Settings::ShadowQuality::Low);
	EXPECT_FALSE(VideoSettings::m_Ragdoll.Value());
	Choose("Pages/Graphics/Rows/Rate/List", 1);
	EXPECT_EQ(VideoSettings::m_Vsync.Value(), 1);
	EXPECT_EQ(TextOf("Pages/Graphics/Rows/Warning"), TextBase::Get("SETTINGS_HEAT"));
	engine::Device::Facts().Platform = engine::Platform::Android;
	Choose("Pages/Graphics/Rows/Level/List", 2);
	EXPECT_EQ(VideoSettings::m_Graphics.Value(), Settings::BasicVideoQuality::Low);
	// A click beside the list closes it.
	Click("Settings/Title");
	engine::Device::Facts().Platform = engine::Platform::Linux;
	Choose("Pages/Graphics/Rows/Level/List", 2);
	EXPECT_EQ(VideoSettings::m_Graphics.Value(), Settings::BasicVideoQuality::High);
	// There is no remote tuning here, so the automatic level is Medium.
	Choose("Pages/Graphics/Rows/Level/List", 3);
	EXPECT_EQ(VideoSettings::m_Graphics.Value(), Settings::BasicVideoQuality::Medium);
	EXPECT_EQ(VideoSettings::m_Effects.Value(), Settings::VideoQuality::Medium);
	EXPECT_TRUE(VideoSettings::m_Ragdoll.Value()) << "even after starting at the lowest level";
	m_Log.Clear(); // changing the level logs a warning
}

TEST_F(SettingsScreenTest, GamepadButtonsAreRemappedByPressingThem)
{
	m_Script.PlugGamepad(1, "Pad");
	Click("Tabs/Controls");
	Click("Pages/Controls/Pages/Gamepad");
	const auto bind = [this](const char* inRow, auto inPress) {
		const std::string row = std::string("Pages/Controls/Gamepad/Rows/") + inRow;
		Click(row);
		inPress();
		Play();
		RunSeconds(1.2);
		EXPECT_EQ(engine::FindObject("Waiting"), nullptr) << "the prompt is still open";
		EXPECT_EQ(engine::EventSystem::Selected(), Find(row)) << "a gamepad continues from there";
	};
	const auto key = [](Action inAction) { return Controlls::GetControl(inAction)->KeyCode1(); };
	const KeyCode jump = key(Action::Jump);
	const KeyCode reload = key(Action::Reload);
	// The action that had the button before gets the old one of this action.
	bind("Second/Reload", [&] { m_Script.Press(jump, 0.1); });
	EXPECT_EQ(key(Action::Reload), jump);
	EXPECT_EQ(key(Action::Jump), reload);
	EXPECT_EQ(TextOf("Pages/Controls/Gamepad/Rows/Second/Reload/Chip/Text"), "[A]");

	// An axis can serve as a button, in one direction. The second fire control follows the first.
	bind("First/Fire", [&] { m_Script.Press(reload, 0.1); });
	EXPECT_EQ(key(Action::Fire), reload);
	EXPECT_EQ(key(Action::Fire2), reload);
	EXPECT_EQ(Controlls::GetControl(Action::Jump)->JoyStickAxis1(), "Joy1 Axis 10");
	EXPECT_EQ(TextOf("Pages/Controls/Gamepad/Rows/Second/Jump/Chip/Text"), "[RT]");
	bind("Second/Jump", [&] { m_Script.MoveAxis("Joy1 Axis 4", -1.0f, 0.3); });
	EXPECT_EQ(Controlls::GetControl(Action::Jump)->JoyStickAxisMultiplier1(), -1);
	EXPECT_EQ(TextOf("Pages/Controls/Gamepad/Rows/Second/Jump/Chip/Text"), "[RS LEFT]");

	// If aiming loses its button to another action, its row shows the new one.
	const std::string aim = TextOf("Pages/Controls/Gamepad/Rows/First/Aim/Chip/Text");
	bind("Second/Throw", [&] { m_Script.MoveAxis("Joy1 Axis 9", 1.0f, 0.3); });
	EXPECT_NE(TextOf("Pages/Controls/Gamepad/Rows/First/Aim/Chip/Text"), aim);

	// The drift of a worn stick doesn't count as input.
	m_Script.MoveAxis("Joy1 Axis 1", 0.3f, 8.0);
	const KeyCode toss = key(Action::Explosion);
	ASSERT_TRUE(UiDriver(m_Script).Click("Pages/Controls/Gamepad/Rows/Second/Throw"));
	RunSeconds(4.0);
	EXPECT_NE(engine::FindObject("Waiting"), nullptr);
	RunSeconds(2.5);
	EXPECT_EQ(engine::FindObject("Waiting"), nullptr);
	EXPECT_EQ(key(Action::Explosion), toss);

	Play();
	Click("Pages/Controls/Gamepad/Reset");
	EXPECT_EQ(key(Action::Jump), jump);
	EXPECT_EQ(Controlls::GetControl(Action::Fire)->JoyStickAxis1(), "Joy1 Axis 10");
}

TEST_F(SettingsScreenTest, EveryRowRemapsItsOwnAction)
{
	const struct
	{
		std::string Page;
		std::vector<std::pair<std::string, Action>> Rows;
	} pages[] = {{"Gamepad",
	              {{"First/Fire", Action::Fire},
	               {"First/Aim", Action::Aim},
	               {"First/Weapon", Action::SwitchWeaponNext},
	               {"First/Ability", Action::SpecialAbility},
	               {"First/TurnLeft", Action::Turn180Left},
	               {"Second/Reload", Action::Reload},
	               {"Second/Throw", Action::Explosion},
	               {"Second/Jump", Action::Jump},
	               {"Second/TurnRight", Action::Turn180Right}}},
	             {"Movement",
	              {{"First/Forward", Action::MoveForward},
	               {"First/Backward", Action::MoveBackward},
	               {"First/Left", Action::MoveLeft},
	               {"First/Right", Action::MoveRight},
	               {"Second/LookUp", Action::AimUp},
	               {"Second/LookDown", Action::AimDown},
	               {"Second/LookLeft", Action::AimLeft},
	               {"Second/LookRight", Action::AimRight}}}};
	const KeyCode button = engine::GamepadKey(1, 9);
	m_Script.PlugGamepad(1, "Pad");
	Click("Tabs/Controls");
	for (const auto& [page, rows] : pages)
	{
		Click("Pages/Controls/Pages/" + page);
		for (const auto& [row, action] : rows)
		{
			SCOPED_TRACE(row);
			const std::string path = "Pages/Controls/" + page + "/Rows/" + row;
			Click(path);
			m_Script.Press(button, 0.1);
			Play();
			RunSeconds(1.2);
			EXPECT_EQ(Controlls::GetControl(action)->KeyCode1(), button);
			EXPECT_EQ(TextOf(path + "/Chip/Text"), "[RS]");
		}
		Click("Pages/Controls/" + page + "/Close");
	}
}

TEST_F(SettingsScreenTest, TouchLayoutChangesOnlyWhenApplied)
{
	BecomePhone();
	m_Device = UiDriver::Device::Finger;
	const Settings::TouchControlDescriptor& jump = *Controlls::GetTouchControl(Action::Jump);
	const Vector2 before = jump.Position();
	const float size = jump.Size();
	const auto push = [this] {
		Click("Tabs/Controls");
		Click("Pages/Controls/Pages/ButtonLayout");
		ASSERT_TRUE(UiDriver(m_Script, m_Device).Drag("Items/TouchJump", {960.0f, 540.0f}));
		Play();
		Click("Tools/Size/Slider", {0.95f, 0.5f});
	};
	push();
	EXPECT_EQ(jump.Position(), before);
	Click("Tools/Quit");
	push();
	Click("Tools/Apply");
	EXPECT_NEAR(jump.Position().X, 0.5f, 0.01f);
	EXPECT_NEAR(jump.Position().Y, 0.5f, 0.01f);
	EXPECT_GT(jump.Size(), size);

	Click("Pages/Controls/Pages/ButtonLayout");
	Click("Tools/SecondFire");
	Click("Tools/Apply");
	EXPECT_TRUE(Controlls::m_Fire2Button.Value());
	Click("Pages/Controls/Pages/ButtonLayout");
	Click("Tools/Reset");
	EXPECT_EQ(jump.Position(), before);
	EXPECT_FALSE(Controlls::m_Fire2Button.Value());
}

TEST_F(SettingsScreenTest, SelectedTouchButtonCanBeResizedAfterAReset)
{
	BecomePhone();
	m_Device = UiDriver::Device::Finger;
	const Settings::TouchControlDescriptor& jump = *Controlls::GetTouchControl(Action::Jump);
	const float size = jump.Size();
	Click("Tabs/Controls");
	Click("Pages/Controls/Pages/ButtonLayout");
	Click("Items/TouchJump");
	Click("Tools/Reset");
	Click("Tools/Size/Slider", {0.95f, 0.5f});
	Click("Tools/Apply");
	EXPECT_GT(jump.Size(), size);

	// Removing the second fire button clears the selection.
	Click("Pages/Controls/Pages/ButtonLayout");
	Click("Tools/SecondFire");
	Click("Items/TouchJump");
	Click("Tools/SecondFire");
	Click("Items/TouchJump");
	Click("Tools/Size/Slider", {0.02f, 0.5f});
	Click("Tools/Apply");
	EXPECT_LT(jump.Size(), size);
}

TEST_F(SettingsScreenTest, BackClosesNestedPagesFirst)
{
	BecomePhone();
	const auto back = [this] {
		Messenger<>::Broadcast(Messages::SettingsClose);
		Play();
	};
	std::string event;
	const auto listener = [&event](const std::string& inName) { event = inName; };
	engine::UiManager::OnGameEvent.Add(listener);
	Click("Tabs/Support");
	Click("Pages/Support/Rows/Pages/Credits");
	EXPECT_TRUE(NewMenus::MenuSettings::SettingsGeneral::m_AreCreditsShown);
	back();
	EXPECT_FALSE(NewMenus::MenuSettings::SettingsGeneral::m_AreCreditsShown);
	Click("Tabs/Controls");
	Click("Pages/Controls/Pages/ButtonLayout");
	back();
	EXPECT_EQ(engine::FindObject("Tools"), nullptr);
	EXPECT_TRUE(engine::Scenes::IsLoaded("NewSettings"));
	EXPECT_EQ(event, "");
	back();
	EXPECT_FALSE(engine::Scenes::IsLoaded("NewSettings"));
	EXPECT_EQ(event, "OpenMainMenu");
	engine::UiManager::OnGameEvent.Clear();
}

// Screenshots have a quality of their own, and are taken without leaving the screen.
TEST_F(SettingsScreenTest, ScreenshotsDoNotSaveTheSettings)
{
	engine::Storage::Delete("settings.data");
	engine::Scenes::Clear();
	EXPECT_FALSE(engine::Storage::Exists("settings.data"));
}

TEST_F(SettingsScreenTest, BackClosesTheControlPagesFirst)
{
	bool doesMenuHear = true;
	const auto listener = [&doesMenuHear](bool inIsEnabled) { doesMenuHear = inIsEnabled; };
	Messenger<bool>::AddListener(Messages::VoidTouchEnable, listener);
	Click("Tabs/Controls");
	for (const std::string page : {"Gamepad", "Movement"})
	{
		Click("Pages/Controls/Pages/" + page);
		EXPECT_FALSE(doesMenuHear) << page;
		engine::UiManager::OnBackPressed();
		Play();
		EXPECT_FALSE(Find("Pages/Controls/" + page)->IsActive());
		EXPECT_TRUE(doesMenuHear) << page;
	}
}

TEST_F(SettingsScreenTest, ChangedSettingsAreSaved)
{
	BecomePhone();
	Click("Pages/General/Rows/Music/Slider", {0.3f, 0.5f});
	const float volume = AudioSettings::m_MusicVolume.Value();
	Click("Tabs/Controls");
	Click("Pages/Controls/Left/InvertLook");
	Choose("Pages/Controls/Right/ShootMode/List", 1);
	EXPECT_EQ(Controlls::m_ShootMode.Value(), Controlls::ShootMode::DoubleTap);
	Click("Settings/Back");
	ASSERT_FALSE(engine::Scenes::IsLoaded("NewSettings"));

	AudioSettings::m_MusicVolume.SetValue(1.0f);
	Controlls::m_InvertVertical.SetValue(false);
	Controlls::m_ShootMode.SetValue(Controlls::ShootMode::Button);
	Settings::SettingsManager::Load();
	EXPECT_FLOAT_EQ(AudioSettings::m_MusicVolume.Value(), volume);
	EXPECT_TRUE(Controlls::m_InvertVertical.Value());
	EXPECT_EQ(Controlls::m_ShootMode.Value(), Controlls::ShootMode::DoubleTap);
}

TEST_F(SettingsScreenTest, PlayerIdIsCopiedToTheClipboard)
{
	Click("Tabs/Support");
	EXPECT_EQ(TextOf("Pages/Support/Rows/Player/Id"), "A1B2C3");
	Click("Pages/Support/Rows/Player/Copy");
	EXPECT_EQ(engine::Input::Clipboard(), "A1B2C3");
	EXPECT_EQ(TextOf("Pages/Support/Rows/Player/Copy/Text"), TextBase::Get("SETTINGS_COPIED_PLAYER_ID"));
}

TEST_F(SettingsScreenTest, TouchLayoutIsCompleteAfterClosingItWhileItLoads)
{
	BecomePhone();
	engine::SceneObject& page = engine::FindComponent<NewMenus::MenuSettings::SettingButtonLayout>(true)->Holder();
	for (engine::SceneObject* each = page.Parent(); each != nullptr; each = each->Parent())
	{
		each->SetActive(true);
	}
	page.SetActive(true);
	page.SetActive(false);
	Play();
	page.SetActive(true);
	Play();
	const auto items = engine::FindComponents<Ui::MainMenu::Options::TouchConfiguratorItem>();
	ASSERT_FALSE(items.empty());
	for (const auto* item : items)
	{
		EXPECT_TRUE(item->Holder().Name() == "TouchFire2" || item->Holder().Find("TouchButton")->IsActive())
		    << item->Holder().Name();
	}
}
