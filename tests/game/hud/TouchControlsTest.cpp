/*
 * Plays scripted touches, key presses and gamepads into the engine and checks how the on-screen
 * controls and key hints answer. A script is set as the input source, frames are then run by hand,
 * and the results are read from the input manager, the sticks, the buttons or a label. The fixture
 * builds a small HUD from inline markup, while the template tests load the real layout and repeat
 * the setup themselves. Input source, settings, platform and language are global state, so a
 * script has to stay alive for as long as it is the source.
 */
#include "apps/scripted/ScriptedInput.h"
#include "engine/core/Device.h"
#include "engine/core/Scene.h"
#include "engine/frame/Frame.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "game/ExecutionOrder.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/text/TextBase.h"
#include "game/hud/markers/IndicatorHUDBase.h"
#include "game/hud/markers/MarkerExclusionArea.h"
#include "game/hud/round/UseButtonUpdater.h"
#include "game/hud/status/SmallWidgetsHUD.h"
#include "game/hud/touch/ButtonManager.h"
#include "game/hud/touch/Joystick.h"
#include "game/player/control/InputManager_Wrapper.h"
#include "game/presentation/cameras/CameraProfileManager.h"
#include "game/settings/controls/Controlls.h"
#include "game/settings/options/SettingsManager.h"
#include "tests/support/Frames.h"
#include "tests/support/TemplateText.h"

#include <gtest/gtest.h>

using namespace InputSystem;
using engine::SceneObject;
using engine::Vector2;
using Settings::Controlls;
using Action = Settings::ActionControlType;
using ShootMode = Controlls::ShootMode;

namespace
{

// Scripted durations are in seconds, so a touch of 0.3 lasts nine of these frames. The frame
// counts in the tests are chosen to match.
constexpr double FRAME = 1.0 / 30.0;
constexpr int WIDTH = 1280;
constexpr int HEIGHT = 720;

} // namespace

// A phone in landscape format, where a pixel is a canvas unit.
class TouchControlsTest : public testing::Test
{
protected:
	TouchControlsTest()
	{
		SetUpExecutionOrder();
		Settings::SettingsManager::Init();
		engine::Screen::SetResolution(WIDTH, HEIGHT);
		// The engine gets a pointer to the member, so the destructor has to take it back before
		// the script is gone.
		engine::Input::SetSource(&Script);
		Manager = SceneObject::Create("Input").AddComponent<InputManager_Wrapper>();
		SceneObject::Create("Buttons").AddComponent<ButtonManager>();
		// The ring is 120 units wide. Its radius of 60 is the finger travel that the stick test
		// expects to give full deflection.
		Hud = *MakeTemplate("Hud", R"(
<Object name="Hud"><Canvas/>
	<Object name="Move"><UiRect Size="200 200"/>
		<Object name="Ring"><UiRect Size="120 120"/><Image/></Object>
		<Object name="Knob"><UiRect Size="50 50"/><Image/></Object>
		<JoystickLeft m_JoystickTransformBackground="Ring" m_JoystickTransformForeground="Knob"
			m_JoystickImageBackground="Ring" m_JoystickImageForeground="Knob"/>
	</Object>
	<Object name="Look"><JoystickRight/></Object>
	<Object name="Jump"><UiRect/><Object name="Picture"><UiRect/><Image/></Object><JumpButton m_Button="." m_ActionControlType="Jump"/></Object>
	<Object name="Turn"><UiRect Anchors="Fill"/><Object name="Zone"><UiRect/></Object><TurnLeftButton m_Button="." m_ActionControlType="Turn180Left"/></Object>
</Object>)")
		           .Instantiate();
		// The new objects get two frames before a test sends its first touch.
		Run(2);
	}
	~TouchControlsTest() override { engine::Input::SetSource(nullptr); }

	static void Run(int inFrames)
	{
		for (int i = 0; i < inFrames; ++i)
		{
			engine::Frame::Run(FRAME);
		}
	}

	ScriptedInput Script;
	engine::Ref<InputManager_Wrapper> Manager;
	engine::Ref<SceneObject> Hud;
};

// Follows one player through life, death and restart, and reads the visibility from the canvas
// group beside the OnlyInPlayHUD.
TEST_F(TouchControlsTest, ButtonsAreHiddenWhileThePlayerIsDead)
{
	using Camera = CameraProfileManagerBase::CameraType;
	SceneObject& anna = SceneObject::Create("Anna");
	anna.SetPosition({100.0f, 0.0f, 100.0f});
	anna.AddComponent<PlayerData>();
	auto& player = anna.AddComponent<PlayerGameData>();
	auto& status = anna.AddComponent<PlayerStatus>();
	// The game data is linked to the same status that is killed and restarted below.
	player.SetPlayerState(&status);
	auto& cameras = anna.AddComponent<CameraProfileManager>();
	cameras.RegisterCameraType(Camera::Player, anna.AddComponent<engine::Camera>());
	cameras.ActivateCamera(Camera::Player);
	SceneObject& controls = SceneObject::Create("Controls");
	const auto& group = controls.AddComponent<engine::CanvasGroup>();
	controls.AddComponent<OnlyInPlayHUD>();
	// The group is captured by reference, so the alpha is read after the three frames and not when
	// the lambda is made.
	const auto areSeen = [&group] {
		Run(3);
		return group.Alpha() > 0.0f;
	};
	EXPECT_TRUE(areSeen());
	status.ForceDeath(0.0f, DestructionDefs::DamageType::Script, nullptr);
	EXPECT_FALSE(areSeen());
	status.Restart();
	EXPECT_TRUE(areSeen());
}

TEST_F(TouchControlsTest, MovementStickIsCenteredWhereTheTouchBegins)
{
	const auto& stick = *Hud->GetComponentInChildren<TouchControls::JoystickLeft>();
	// Each drag starts at 200, 300. Moving 60 pixels right gives 1, moving 120 is still limited to
	// 1, and 30 along both axes gives 0.5 on each.
	const struct
	{
		Vector2 To;
		Vector2 Position;
	} cases[] = {{{260, 300}, {1.0f, 0.0f}}, {{320, 300}, {1.0f, 0.0f}}, {{230, 330}, {0.5f, 0.5f}}};
	for (const auto& entry : cases)
	{
		Script.Drag(0, {200, 300}, entry.To, 1.0);
		Vector2 farthest;
		// The drag takes 30 frames. The other ten come after the finger is lifted, so the stick
		// must be back at zero by the end of the loop.
		for (int i = 0; i < 40; ++i)
		{
			Run(1);
			// The final position is always expected to be zero, so the largest deflection on the
			// way is kept for the comparison.
			farthest = stick.Position().Length() > farthest.Length() ? stick.Position() : farthest;
		}
		// A drag of 60 pixels in 30 frames moves 2 pixels a frame, or 0.033 of the radius. The
		// tolerance therefore allows the last step to be missed.
		EXPECT_NEAR(farthest.X, entry.Position.X, 0.04f);
		EXPECT_NEAR(farthest.Y, entry.Position.Y, 0.04f);
		EXPECT_EQ(stick.Position(), Vector2());
	}
	// The other half of the screen turns the camera.
	Script.Drag(0, {900, 300}, {960, 300}, 0.2);
	Run(6);
	EXPECT_EQ(stick.Position(), Vector2());
}

TEST_F(TouchControlsTest, CameraTurnsByTheDistanceOfADrag)
{
	const auto& stick = *Hud->GetComponentInChildren<TouchControls::JoystickRight>();
	Script.Drag(0, {800, 300}, {1100, 300}, FRAME * 3);
	Run(3);
	// The drag covers 300 pixels in three frames, so 100 in each. Scaled by 0.0005 and the aspect
	// ratio of 1280 to 720, that is about 0.089.
	EXPECT_NEAR(stick.DeltaPosition().X, 100.0f * 0.0005f * WIDTH / HEIGHT, 1e-3f);
	// The value is the movement of a frame and not a sum, so it falls back to zero once the finger
	// is gone.
	Run(3);
	EXPECT_EQ(stick.DeltaPosition(), Vector2());
}

TEST_F(TouchControlsTest, DoubleTapOrPressureFiresDependingOnTheShootMode)
{
	const auto& stick = *Hud->GetComponentInChildren<TouchControls::JoystickRight>();
	// Taps with one finger, then holds another in the same place with the given pressure. The
	// touches take at most 0.65 seconds and the loop runs for one, so the action must also have
	// ended afterwards.
	const auto tapTwice = [&](double inPause, float inPressure) {
		Script.Tap(0, {900, 300}, 0.05).Wait(inPause).Drag(1, {900, 300}, {900, 300}, 0.3, inPressure);
		bool hasFired = false;
		for (int i = 0; i < 30; ++i)
		{
			Run(1);
			hasFired |= stick.IsDoingSpecialAction();
		}
		EXPECT_FALSE(stick.IsDoingSpecialAction());
		return hasFired;
	};
	// The double tap counts with a pause of 0.2 but not of 0.3. In Touch3D mode the pressure
	// decides: 1 is too little even with the short pause, and 4 is enough even with the long one.
	const struct
	{
		ShootMode Mode;
		double Pause;
		float Pressure;
		bool HasFired;
	} cases[] = {{ShootMode::DoubleTap, 0.2, 1.0f, true},
	             {ShootMode::DoubleTap, 0.3, 1.0f, false},
	             {ShootMode::Button, 0.2, 1.0f, false},
	             {ShootMode::Touch3D, 0.2, 1.0f, false},
	             {ShootMode::Touch3D, 0.3, 4.0f, true}};
	for (const auto& entry : cases)
	{
		// The mode is changed while the stick already exists, so the stick has to follow the
		// setting at run time.
		Controlls::m_ShootMode.SetValue(entry.Mode);
		EXPECT_EQ(tapTwice(entry.Pause, entry.Pressure), entry.HasFired)
		    << static_cast<int>(entry.Mode) << " after " << entry.Pause;
	}
}

TEST_F(TouchControlsTest, ButtonStaysPressedUntilTheFingerIsLifted)
{
	const engine::Vector2 button = {WIDTH * 0.5f, HEIGHT * 0.5f};
	// The button is moved first and its touch zone is set up afterwards, because the test touches
	// the new place in the middle of the screen.
	Hud->Find("Jump")->SetLocalPosition({});
	Hud->GetComponentInChildren<TouchControls::ButtonBase>()->SetupTouchZone();
	Script.Drag(0, button, {900, 600}, 0.3);
	// After five of nine frames the finger is more than halfway to its goal, but still down, and
	// that keeps the button pressed.
	Run(5);
	EXPECT_TRUE(Manager->IsButtonPressed(Action::Jump));
	// This makes 13 frames, or 0.43 seconds, so the finger has been lifted after 0.3.
	Run(8);
	EXPECT_FALSE(Manager->IsButtonPressed(Action::Jump));
	// Sliding a finger onto the button doesn't press it.
	Script.Drag(0, {900, 600}, button, 0.3);
	Run(8);
	EXPECT_FALSE(Manager->IsButtonPressed(Action::Jump));
}

TEST_F(TouchControlsTest, DoubleTapTurnsThePlayerAround)
{
	// The slip moves the first touch away from its start before it is lifted. The press is
	// collected over 20 frames, because it need not last until the end of the loop.
	const auto tapTwice = [&](double inPause, Vector2 inSlip) {
		Script.Drag(0, {100, 600}, Vector2(100, 600) + inSlip, 0.03).Wait(inPause).Tap(1, {100, 600}, 0.1);
		bool isTurning = false;
		for (int i = 0; i < 20; ++i)
		{
			Run(1);
			isTurning |= Manager->IsButtonPressed(Action::Turn180Left);
		}
		return isTurning;
	};
	// Only the first of these cases turns. A pause of 0.3 is too long, and a first touch that
	// slides 40 pixels is no tap.
	EXPECT_TRUE(tapTwice(0.2, {}));
	EXPECT_FALSE(tapTwice(0.3, {}));
	EXPECT_FALSE(tapTwice(0.2, {40, 0}));
	// With the setting off, the same taps that turned the player before must do nothing.
	Controlls::m_FastTurn.SetValue(false);
	EXPECT_FALSE(tapTwice(0.2, {}));
}

// Turn buttons ignore all touches while another button is held.
TEST_F(TouchControlsTest, DoubleTapStillTurnsAfterUsingAnotherButton)
{
	const Vector2 button{WIDTH * 0.5f, HEIGHT * 0.5f};
	const Vector2 walk{100, 600};
	Hud->Find("Jump")->SetLocalPosition({});
	Hud->GetComponentInChildren<TouchControls::ButtonBase>()->SetupTouchZone();
	// Finger 0 has just been used for walking, while finger 2 is new. Both must work, so nothing
	// remembered about an earlier touch may block the turn.
	for (const int nextFinger : {0, 2})
	{
		// One finger rests on the walking side and another holds the jump button, and only then
		// does the double tap follow.
		Script.Drag(0, walk, walk, 0.3).Wait(0.1).Drag(1, button, button, 0.4).Wait(0.8);
		Script.Tap(nextFinger, walk, 0.05).Wait(0.15).Tap(nextFinger, walk, 0.1);
		bool isTurning = false;
		for (int i = 0; i < 50; ++i)
		{
			Run(1);
			isTurning |= Manager->IsButtonPressed(Action::Turn180Left);
		}
		EXPECT_TRUE(isTurning) << "with finger " << nextFinger;
	}
}

// Uses the game's own touch layout.
TEST(TouchControlsTemplateTest, DoubleTapTurnsOnlyOnTheMovementSide)
{
	SetUpExecutionOrder();
	Settings::SettingsManager::Init();
	engine::Screen::SetResolution(WIDTH, HEIGHT);
	ScriptedInput script;
	engine::Input::SetSource(&script);
	auto& manager = SceneObject::Create("Input").AddComponent<InputManager_Wrapper>();
	for (const bool isMovingLeft : {true, false})
	{
		// The side is set before the layout is instantiated, so each round gets a fresh layout for
		// its setting.
		Controlls::m_SwitchTouchSides.SetValue(isMovingLeft);
		const engine::Ref<SceneObject> controls = engine::Template::Load("HUD/TouchControls").Instantiate();
		ASSERT_TRUE(controls);
		engine::Frame::Run(FRAME);
		// Two places on each half of the screen, at 128, 512, 768 and 1152 pixels.
		for (const float part : {0.1f, 0.4f, 0.6f, 0.9f})
		{
			const Vector2 place{part * WIDTH, 0.8f * HEIGHT};
			script.Tap(0, place, 0.05).Wait(0.15).Tap(0, place, 0.1);
			bool isTurning = false;
			for (int i = 0; i < 30; ++i)
			{
				engine::Frame::Run(FRAME);
				// Either direction counts, since the test is about the side of the screen and not
				// about which way the player turns.
				isTurning |=
				    manager.IsButtonPressed(Action::Turn180Left) || manager.IsButtonPressed(Action::Turn180Right);
			}
			// With movement on the right, 0.9 gives false == false, so a turn is expected, and 0.4
			// gives true == false, so none is.
			EXPECT_EQ(isTurning, (part < 0.5f) == isMovingLeft) << part << (isMovingLeft ? " left" : " right");
		}
		// The old layout is destroyed and a frame is run before the next one is made, so that it
		// can't react to the taps of the next round.
		controls->Destroy();
		engine::Frame::Run(FRAME);
	}
	// The setting is static and outlives the test, so it is set back for the tests that follow.
	Controlls::m_SwitchTouchSides.SetValue(true);
	engine::Input::SetSource(nullptr);
}

// The use button is hidden, because nothing is in reach.
TEST(TouchControlsTemplateTest, HiddenButtonBlocksNeitherTouchesNorMarkers)
{
	SetUpExecutionOrder();
	Settings::SettingsManager::Init();
	engine::Screen::SetResolution(WIDTH, HEIGHT);
	ScriptedInput script;
	engine::Input::SetSource(&script);
	auto& manager = SceneObject::Create("Input").AddComponent<InputManager_Wrapper>();
	SceneObject& controls = *engine::Template::Load("HUD/TouchControls").Instantiate();
	engine::Frame::Run(FRAME);
	const auto& use = *controls.GetComponentInChildren<UseButtonUpdater>(true);
	// The place is worked out from the holder although the button is hidden. It serves both
	// checks, the one for markers and the one for touches.
	const engine::Rect place = IndicatorHUDBase::PlaceOnScreen(use.Holder());
	for (const engine::Rect& taken : MarkerExclusionArea::AvoidedAreas({}, nullptr))
	{
		EXPECT_FALSE(taken.Contains(place.Center()));
	}
	// Touches count Y from the opposite edge to the screen rectangle, so a center at 200 is
	// touched at 520.
	script.Tap(0, {place.Center().X, HEIGHT - place.Center().Y}, 0.2);
	for (int i = 0; i < 10; ++i)
	{
		engine::Frame::Run(FRAME);
		EXPECT_FALSE(manager.IsButtonPressed(Action::UseInteraction));
	}
	engine::Input::SetSource(nullptr);
}

// The game looks for gamepads every two seconds, and then fades the buttons.
TEST(TouchControlsTemplateTest, TouchControlsAreHiddenWhileAGamepadIsConnected)
{
	SetUpExecutionOrder();
	Settings::SettingsManager::Init();
	// The platform is a global fact, so it is set back to Linux at the end.
	engine::Device::Facts().Platform = engine::Platform::Android;
	engine::Screen::SetResolution(WIDTH, HEIGHT);
	ScriptedInput script;
	engine::Input::SetSource(&script);
	auto& manager = SceneObject::Create("Input").AddComponent<InputManager_Wrapper>();
	const SceneObject& controls = *engine::Template::Load("HUD/TouchControls").Instantiate()->Find("Controls");
	engine::Frame::Run(FRAME);
	// The position is a fraction of the screen, copied while the button is shown. It can still be
	// tapped there after the controls are hidden.
	const Vector2 jump = Controlls::GetTouchControl(Action::Jump)->Position();
	const auto jumps = [&] {
		script.Tap(0, {jump.X * WIDTH, jump.Y * HEIGHT}, 0.2);
		bool isJumping = false;
		for (int i = 0; i < 15; ++i)
		{
			engine::Frame::Run(FRAME);
			isJumping |= manager.IsButtonPressed(Action::Jump);
		}
		return isJumping;
	};
	// The rounds alternate, so the controls must come back after a gamepad is removed and hide
	// again when it returns.
	for (const char* gamepad : {"", "Pad", "", "Pad"})
	{
		script.PlugGamepad(1, gamepad);
		// Four seconds cover a whole search interval and leave time for the fade.
		RunSeconds(4.0);
		const bool isTouched = *gamepad == '\0';
		EXPECT_EQ(controls.Find("Buttons")->IsActive(), isTouched);
		EXPECT_EQ(controls.Find("Sticks")->IsActive(), isTouched);
		EXPECT_EQ(controls.Find("Buttons")->GetComponent<engine::CanvasGroup>()->Alpha() > 0.9f, isTouched);
		EXPECT_EQ(jumps(), isTouched);
	}
	engine::Device::Facts().Platform = engine::Platform::Linux;
	engine::Input::SetSource(nullptr);
}

TEST(KeyHintHUDTest, ShowsTheButtonOfTheDeviceInUse)
{
	// The folder is remembered because it has to be set again after each template made in the loop
	// below.
	const std::string data = engine::Resources::DataFolder();
	TextLocalization::TextBase::Instance(); // loads its tables from there
	Settings::SettingsManager::Init();
	const SceneObject& hint =
	    *MakeTemplate("Hint", R"(<Object name="Hint"><UiRect/><Label/><KeyHintHUD m_Action="Jump"/></Object>)")
	         .Instantiate();
	const auto& label = *hint.GetComponent<engine::Label>();
	EXPECT_EQ(label.Text(), "Space");
	ScriptedInput script;
	engine::Input::SetSource(&script);
	// The press matters as well as the plugging in, since the hint shows the device that was used
	// last.
	script.PlugGamepad(1, "Pad").Press(engine::GamepadKey(1, 3)).Wait(FRAME);
	engine::Frame::Run(FRAME);
	engine::Frame::Run(FRAME);
	EXPECT_EQ(label.Text(), "A");
	// W isn't the key of this hint. Using the keyboard at all is enough to bring back its caption.
	script.Press(engine::KeyCode::W).Wait(FRAME);
	engine::Frame::Run(FRAME);
	engine::Frame::Run(FRAME);
	EXPECT_EQ(label.Text(), "Space") << "the gamepad is no longer in use";
	engine::Input::SetSource(nullptr);

	struct Case
	{
		const char* Language;
		const char* Action;
		const char* Caption;
	};
	// Names of keys such as the space bar are translated, while letters and digits stay as they
	// are.
	for (const Case& row : {Case{"English", "WeaponPrimary", "1"}, Case{"English", "Sprint", "Left Shift"},
	                        Case{"Russian", "Jump", "Пробел"}, Case{"Russian", "Reload", "R"}})
	{
		const engine::Template made =
		    MakeTemplate(row.Caption, std::string(R"(<Object name="Hint"><UiRect/><Label/><KeyHintHUD m_Action=")") +
		                                  row.Action + R"("/></Object>)");
		// The order matters: the template is made, the folder is restored, the language is chosen
		// from its tables, and only then is the hint created.
		engine::Resources::SetDataFolder(data);
		TextLocalization::TextBase::SetCurrentLanguage(row.Language);
		const SceneObject& other = *made.Instantiate();
		EXPECT_EQ(other.GetComponent<engine::Label>()->Text(), row.Caption);
	}
	TextLocalization::TextBase::SetCurrentLanguage("English");
}

TEST(KeyHintHUDTest, FollowsTheKeyboardLayout)
{
	// An input source that sends no input and only answers which key a layout has in a given
	// place. In the French layout W becomes Z, and other keys stay the same.
	struct Keyboard final : engine::InputSource
	{
		void Feed(engine::InputFeed&) override {}
		engine::KeyCode KeyInLayout(engine::KeyCode inKey) const override
		{
			return IsFrench && inKey == engine::KeyCode::W ? engine::KeyCode::Z : inKey;
		}
		bool IsFrench = true;
	};
	Keyboard keyboard;
	engine::Input::SetSource(&keyboard);
	Settings::SettingsManager::Init();
	const SceneObject& hint =
	    *MakeTemplate("Hint", R"(<Object name="Hint"><UiRect/><Label/><KeyHintHUD m_Action="MoveForward"/></Object>)")
	         .Instantiate();
	const auto& label = *hint.GetComponent<engine::Label>();
	EXPECT_EQ(label.Text(), "Z");
	// The hint isn't created again, so it has to notice the new layout by itself within one frame.
	keyboard.IsFrench = false;
	engine::Frame::Run(FRAME);
	EXPECT_EQ(label.Text(), "W") << "the keyboard layout has changed";
}
