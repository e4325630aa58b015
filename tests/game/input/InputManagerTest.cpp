/*
 * Feeds scripted keys, mouse, gamepad and touch input to the input manager frame by frame, then
 * checks which actions it reports and which movement and look values it holds. A test queues input
 * in the script or sets fields of a fake touch control, then runs some frames. The manager's
 * callbacks append to one shared list of changes, which is cleared before the frames and returned
 * after them. Bindings, platform facts and the input source are reached through static calls
 * instead of the fixture, so tests set the ones they depend on before running frames.
 */
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/input/actions/ControllRemapper.h"
#include "game/player/control/InputManager_Wrapper.h"
#include "game/settings/controls/Controlls.h"
#include "game/settings/options/SettingsManager.h"

#include "apps/scripted/ScriptedInput.h"
#include "engine/core/ComponentType.h"
#include "engine/core/Device.h"
#include "engine/core/Scene.h"
#include "engine/frame/Frame.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <set>

using namespace InputSystem;
using engine::KeyCode;
using engine::SceneObject;
using Settings::Controlls;
using ::testing::ElementsAre;
using ::testing::IsEmpty;
using Action = Settings::ActionControlType;

namespace
{

// The axes that gamepads have: two sticks, the d-pad and the triggers.
const std::set<std::string> GAMEPAD_AXES = {"Joy1 Axis 1", "Joy1 Axis 2", "Joy1 Axis 4", "Joy1 Axis 5",
                                            "Joy1 Axis 6", "Joy1 Axis 7", "Joy1 Axis 9", "Joy1 Axis 10"};

// Seconds per frame. A press of 0.1 seconds lasts about three frames, and ten frames cover a third
// of a second.
constexpr double FRAME = 1.0 / 30.0;

// Touch button whose state is set by the test. Layouts counts the requests to set up its touch
// zone, so a test can check both that and how often it happened.
struct TestButton final : TouchControls::ButtonBase
{
	void SetupTouchZone() override { ++Layouts; }
	bool IsPressed() const override { return Pressed; }

	bool Pressed = false;
	int Layouts = 0;
};
const engine::Registration<TestButton> BUTTON("TestButton");

// Touch stick with separate position and movement. The movement tests set Deflection, the look
// tests set Delta, and IsSpecial stands for the special action that makes a look stick fire.
struct TestStick final : TouchControls::JoyStickBase
{
	void SetupJoystick() override { ++Layouts; }
	engine::Vector2 Position() const override { return Deflection; }
	engine::Vector2 DeltaPosition() const override { return Delta; }
	bool IsDoingSpecialAction() const override { return IsSpecial; }

	engine::Vector2 Deflection;
	engine::Vector2 Delta;
	bool IsSpecial = false;
	int Layouts = 0;
};
const engine::Registration<TestStick> STICK("TestStick");

// Plain component that serves both as a listener and as the owner of input locks. Changes counts
// presses and releases alike, so one complete key press adds two.
struct TestOwner final : engine::Component
{
	void HandleButton(const InputDefs::ButtonStateInfo&) { ++Changes; }

	int Changes = 0;
};
const engine::Registration<TestOwner> OWNER("TestOwner");

} // namespace

class InputManagerTest : public testing::Test
{
protected:
	// The callbacks capture this, and the engine gets the address of Script, so both depend on the
	// fixture staying alive while frames run. The action name is captured as a string of its own
	// because the loop variable is gone when the callback runs.
	InputManagerTest() : Manager(SceneObject::Create("Input").AddComponent<InputManager_Wrapper>())
	{
		engine::Input::SetSource(&Script);
		for (const Action type : {Action::Fire, Action::Fire2, Action::Aim, Action::Jump, Action::Sprint, Action::Menu,
		                          Action::SwitchWeaponNext, Action::SwitchWeaponPrev})
		{
			Manager.RegisterButtonStateChanged(
			    type, [this, name = std::string(engine::EnumName(type))](const InputDefs::ButtonStateInfo& inState) {
				    // A phase other than Began is written as a release, so a press of Space reads
				    // "Jump+", "Jump-".
				    Heard.push_back(name + (inState.m_Phase == engine::TouchPhase::Began ? "+" : "-"));
			    });
		}
	}

	// Returns the changes of actions during these frames.
	std::vector<std::string> Run(int inFrames = 1)
	{
		// Changes reported between two runs are dropped here. A test that wants those, such as the
		// releases caused by a lock, has to read Heard before it runs more frames.
		Heard.clear();
		for (int i = 0; i < inFrames; ++i)
		{
			engine::Frame::Run(FRAME);
		}
		return Heard;
	}

	TestButton& AddButton(Action inType)
	{
		TestButton& button = SceneObject::Create("Button").AddComponent<TestButton>();
		Manager.RegisterHUDControll(button, inType);
		return button;
	}
	TestStick& AddStick(Action inDirection)
	{
		TestStick& stick = SceneObject::Create("Stick").AddComponent<TestStick>();
		Manager.RegisterHUDControll(stick, inDirection);
		return stick;
	}
	static TestOwner& AddOwner() { return SceneObject::Create("Owner").AddComponent<TestOwner>(); }

	ScriptedInput Script;
	std::vector<std::string> Heard;
	// Refers to a component that belongs to its scene object. Once a test has destroyed the holder
	// and run a frame, this reference must not be used again.
	InputManager_Wrapper& Manager;
};

TEST_F(InputManagerTest, KeysAndGamepadsTriggerActions)
{
	const struct
	{
		std::function<void(ScriptedInput&)> Play;
		// The exact changes in their order. An extra, missing or swapped change fails the case.
		std::vector<std::string> Heard;
	} cases[] = {
	    {[](auto& outScript) { outScript.Press(KeyCode::Space); }, {"Jump+", "Jump-"}},
	    {[](auto& outScript) { outScript.Press(engine::GamepadKey(1, 2)); }, {"Jump+", "Jump-"}},
	    {[](auto& outScript) { outScript.TurnWheel(1.0f); }, {"SwitchWeaponNext+", "SwitchWeaponNext-"}},
	    {[](auto& outScript) { outScript.TurnWheel(-1.0f); }, {"SwitchWeaponPrev+", "SwitchWeaponPrev-"}},
	    {[](auto& outScript) { outScript.MoveAxis("Joy1 Axis 10", 1.0f, 0.1); },
	     {"Fire+", "Fire2+", "Fire-", "Fire2-"}},
	    // Both keys at once count as one press.
	    {[](auto& outScript) { outScript.Press(KeyCode::Space, 0.1).Press(engine::GamepadKey(1, 2), 0.2); },
	     {"Jump+", "Jump-"}},
	};
	for (const auto& entry : cases)
	{
		entry.Play(Script);
		// Ten frames outlast the longest press of 0.2 seconds, so no key is still down when the
		// next case starts with the same manager.
		EXPECT_EQ(Run(10), entry.Heard);
	}
	// Registration reports a refusal through its return value, as for Crouch here.
	EXPECT_FALSE(Manager.RegisterButtonStateChanged(Action::Crouch, [](const auto&) {}));
}

TEST_F(InputManagerTest, ComponentsListenToAButtonUntilTheyAreDisabled)
{
	TestOwner& owner = AddOwner();
	InputManager::ListenToButton(&owner, Action::Jump, &TestOwner::HandleButton);
	Script.Press(KeyCode::Space);
	Run(10);
	EXPECT_EQ(owner.Changes, 2);
	// Disabling ends the subscription and enabling doesn't bring it back. The second press is
	// still heard by the fixture, but the owner's count stays at 2.
	owner.SetEnabled(false);
	owner.SetEnabled(true);
	Script.Press(KeyCode::Space);
	EXPECT_THAT(Run(10), ElementsAre("Jump+", "Jump-"));
	EXPECT_EQ(owner.Changes, 2);
}

// Presses keys, mouse buttons and gamepad controls, one after the other and some at once.
TEST_F(InputManagerTest, EveryDesktopControlTriggersItsAction)
{
	Settings::SettingsManager::Init();
	std::set<Action> pressed;
	for (const Settings::GameControlDescriptor& control : Controlls::GameControls)
	{
		// The phase is ignored, so a release puts the action into the set just as a press does.
		Manager.RegisterButtonStateChanged(control.Type(),
		                                   [&pressed, type = control.Type()](const auto&) { pressed.insert(type); });
	}
	Script.Press(KeyCode::W, 1.0).Press(KeyCode::LeftShift, 0.8).Wait(0.3).Press(KeyCode::D, 0.4);
	Script.Press(KeyCode::Space).Wait(0.5).Press(KeyCode::R).Wait(0.2).Press(KeyCode::G).Wait(0.2).Press(KeyCode::E);
	// Sixty frames are two seconds, while the waits above add up to 1.2 seconds. The last short
	// press is therefore over before the set is cleared; otherwise its release would turn up in
	// the next group.
	Run(60);
	EXPECT_THAT(pressed,
	            testing::UnorderedElementsAre(Action::MoveForward, Action::MoveRight, Action::Sprint, Action::Jump,
	                                          Action::Reload, Action::Explosion, Action::UseInteraction));
	pressed.clear();
	// A negative vertical movement of the mouse counts as looking up, hence AimUp below.
	Script.MoveMouse({600.0f, -150.0f}, 0.5).Wait(0.3).Press(KeyCode::MouseLeft, 0.4);
	Script.Wait(0.5).Press(KeyCode::MouseRight, 0.3).Wait(0.4).TurnWheel(1.0f);
	Run(60);
	EXPECT_THAT(pressed, testing::UnorderedElementsAre(Action::AimUp, Action::AimRight, Action::Fire, Action::Fire2,
	                                                   Action::Aim, Action::SwitchWeaponNext));
	pressed.clear();
	// Pushing the left stick forward gives negative values on axis 2, so -0.8 must trigger
	// MoveForward.
	Script.PlugGamepad(1, "Scripted gamepad").MoveAxis("Joy1 Axis 2", -0.8f, 0.6);
	Script.Wait(0.3).MoveAxis("Joy1 Axis 4", 1.0f, 0.4).MoveAxis("Joy1 Axis 10", 1.0f, 0.3);
	Script.Wait(0.4).Press(engine::GamepadKey(1, 0)).Wait(0.1).Press(engine::GamepadKey(1, 2));
	Run(60);
	EXPECT_THAT(pressed, testing::UnorderedElementsAre(Action::MoveForward, Action::AimRight, Action::Fire,
	                                                   Action::Fire2, Action::Jump, Action::Reload));
}

TEST_F(InputManagerTest, RebindingTakesEffectInTheNextFrame)
{
	Controlls::GetControl(Action::Jump)->SetKeyCode2(KeyCode::MouseLeft);
	Script.Press(KeyCode::Space).Press(KeyCode::MouseLeft);
	// Both inputs go down together, yet the two frames report a single press and release.
	EXPECT_THAT(Run(2), ElementsAre("Jump+", "Jump-"));
	// On a touch screen every tap looks like a click.
	Script.Tap(0, {5, 5}, 0.2).Press(KeyCode::MouseLeft, 0.1);
	// The click of 0.1 seconds falls within the touch of 0.2 seconds. It must not count as Jump,
	// although the mouse button is now bound to it.
	EXPECT_THAT(Run(10), IsEmpty());
}

TEST_F(InputManagerTest, ReboundDirectionsMoveAndLookTheirOwnWay)
{
	const struct
	{
		Action Direction;
		const char* Axis;
		// Tells which half of the axis triggers the direction. The test plays the axis with the
		// same sign, so for MoveBackward an axis value of -1 times a multiplier of -1 gives a full
		// push of 1.
		int Multiplier;
		engine::Vector2 Move;
		engine::Vector2 Look;
	} cases[] = {
	    {Action::MoveForward, "Joy1 Axis 7", 1, {0, 1}, {}}, // the directional pad, where up is positive
	    {Action::MoveBackward, "Joy1 Axis 7", -1, {0, -1}, {}},
	    {Action::MoveLeft, "Joy1 Axis 9", 1, {-1, 0}, {}}, // a trigger
	    {Action::AimLeft, "Joy1 Axis 10", 1, {}, {-1, 0}},
	    {Action::AimUp, "Joy1 Axis 7", 1, {}, {0, 1}},
	};
	// Reduces a value to -1, 0 or 1, because looking is scaled by speed and frame time and only
	// its direction matters here. For -0.2 the result is 0 - 1 = -1.
	const auto sign = [](const InputDefs::AxisInfo& inAxis) {
		return static_cast<float>((inAxis.m_ActualValue > 0.0f) - (inAxis.m_ActualValue < 0.0f));
	};
	for (const auto& entry : cases)
	{
		// Drops the binding of the previous case. Without this, MoveForward would still listen to
		// axis 7 when AimUp is tried on it, and the player would walk as well as look.
		Controlls::LoadDefaultControls();
		Settings::GameControlDescriptor& control = *Controlls::GetControl(entry.Direction);
		control.SetJoyStickAxis1(entry.Axis);
		control.SetJoyStickAxisMultiplier1(entry.Multiplier);
		Script.MoveAxis(entry.Axis, static_cast<float>(entry.Multiplier), 0.1);
		Run(2);
		const InputDefs::DoubleAxisInfo& move = Manager.GetMoveAxisInfo();
		const InputDefs::DoubleAxisInfo& look = Manager.GetAimAxisInfo();
		EXPECT_EQ(engine::Vector2(sign(move.m_AxisHorizontal), sign(move.m_AxisVertical)), entry.Move) << entry.Axis;
		EXPECT_EQ(engine::Vector2(sign(look.m_AxisHorizontal), sign(look.m_AxisVertical)), entry.Look) << entry.Axis;
		// Lets the axis movement of 0.1 seconds end, so the next case starts at rest.
		Run(10);
	}
}

TEST_F(InputManagerTest, DisabledTouchButtonMutesItsActionButAHiddenOneDoesNot)
{
	TestButton& button = AddButton(Action::Jump);
	button.Pressed = true;
	EXPECT_THAT(Run(), ElementsAre("Jump+"));
	button.Pressed = false;
	Script.Hold(KeyCode::Space);
	// The key takes over in the frame in which the touch button is let go. The action stays
	// pressed throughout, so nothing is reported.
	EXPECT_THAT(Run(), IsEmpty());
	button.SetEnabled(false);
	// Space is still held, but the disabled button mutes the action, which ends with a release.
	EXPECT_THAT(Run(), ElementsAre("Jump-"));
	button.SetEnabled(true);
	// Using a gamepad hides the touch controls, which must not mute the gamepad's own action.
	button.Holder().SetActive(false);
	EXPECT_THAT(Run(), ElementsAre("Jump+"));
	button.SetEnabled(false);
	button.Holder().Destroy();
	// While disabled, the button mutes Jump once more. After its destruction nothing mutes the
	// action, and the held key presses it again in the second frame.
	EXPECT_THAT(Run(2), ElementsAre("Jump-", "Jump+"));
}

TEST_F(InputManagerTest, CategoryIsUnlockedByItsLastOwner)
{
	InputLocking& locking = *Manager.InputLocking();
	TestOwner& first = AddOwner();
	TestOwner& second = AddOwner();
	const TestButton& fire = AddButton(Action::Fire);
	std::vector<bool> heard;
	Manager.RegisterForShootingEnabledEvents([&](bool inIsEnabled) { heard.push_back(inIsEnabled); });

	Manager.BlockShooting(true, first);
	Manager.BlockShooting(true, first);
	Manager.BlockShooting(true, second);
	EXPECT_FALSE(locking.IsButtonEnabled(Action::Fire));
	// An owner counts once however often it locks: this single call undoes both locks of the first
	// owner, and only the second owner's lock remains.
	Manager.BlockShooting(false, first);
	EXPECT_FALSE(locking.m_ShootingEnabled.Value());
	EXPECT_FALSE(fire.IsEnabled());
	const TestButton& later = AddButton(Action::Fire); // as after the change of sides
	// A button registered during a lock must start out disabled, or a new touch control would get
	// around the lock.
	EXPECT_FALSE(later.IsEnabled());
	Manager.BlockShooting(false, second);
	EXPECT_TRUE(later.IsEnabled());
	// Only the first lock and the last unlock are reported. The repeated lock, the second owner's
	// lock and the first unlock change nothing for listeners.
	EXPECT_THAT(heard, ElementsAre(false, true));

	// The lock of a destroyed owner stays until another owner unlocks.
	Manager.BlockShootingWithoutHidingButtons(true, first);
	// This kind of lock leaves the touch button enabled and mutes only the action behind it, so
	// the two flags differ.
	EXPECT_TRUE(locking.IsButtonEnabled(Action::Fire));
	EXPECT_FALSE(Manager.GetButton(Action::Fire)->m_IsEnabled);
	first.Holder().Destroy();
	Run();
	EXPECT_FALSE(locking.m_ShootingEnabled.Value());
	// The second owner holds no lock at this point, yet its unlock clears the one left by the
	// destroyed owner.
	Manager.BlockShooting(false, second);
	EXPECT_TRUE(locking.m_ShootingEnabled.Value());
}

TEST_F(InputManagerTest, BlockingReleasesActionsImmediately)
{
	TestOwner& owner = AddOwner();
	int moves = 0;
	Manager.MoveFBLR_DoubleAxisChanged.Add([&](const InputDefs::DoubleAxisInfo&) { ++moves; });
	Manager.GetButton(Action::Menu)->m_KeyCode2 = KeyCode::Escape;
	Script.Hold(KeyCode::Space).Hold(KeyCode::Escape).Hold(KeyCode::W);
	EXPECT_THAT(Run(2), ElementsAre("Menu+", "Jump+"));
	EXPECT_EQ(Manager.GetMoveAxisInfo().m_AxisVertical.m_ActualValue, 1.0f);

	// The list is cleared by hand because the next check concerns what happens during the call of
	// BlockAll, before another frame runs.
	Heard.clear();
	moves = 0;
	Manager.BlockAll(true, owner);
	// Menu is held as well but isn't released, so it keeps working under the lock that stops Jump
	// and movement.
	EXPECT_THAT(Heard, ElementsAre("Jump-"));
	EXPECT_EQ(moves, 1);
	EXPECT_EQ(Manager.GetMoveAxisInfo().m_AxisVertical.m_ActualValue, 0.0f);
	EXPECT_THAT(Run(2), IsEmpty());
	Manager.BlockAll(false, owner);
	// Space was never let go. Unlocking therefore starts the action anew without another key
	// press.
	EXPECT_THAT(Run(), ElementsAre("Jump+"));
}

TEST_F(InputManagerTest, ConstantMovementIsReportedOnceMore)
{
	std::vector<float> deltas;
	Manager.MoveFBLR_DoubleAxisChanged.Add(
	    [&](const InputDefs::DoubleAxisInfo& inMove) { deltas.push_back(inMove.m_AxisHorizontal.m_DeltaValue); });
	Script.Hold(KeyCode::D);
	Run(4);
	// The value goes from 0 to 1, a change of 1. One more report with a change of 0 tells
	// listeners that the movement is now steady, and the remaining frames are silent.
	EXPECT_THAT(deltas, ElementsAre(1.0f, 0.0f));
	Script.Hold(KeyCode::A); // left wins
	Run(4);
	// D is still held, so the value goes straight from 1 to -1, a change of -2, again followed by
	// one report of 0.
	EXPECT_THAT(deltas, ElementsAre(1.0f, 0.0f, -2.0f, 0.0f));
}

TEST_F(InputManagerTest, FullyPushedStickSprints)
{
	TestStick& stick = AddStick(Action::MoveForward);
	// The cases build on each other, one frame apiece. Sprinting starts at 0.9, goes on silently
	// at 1.0 and ends at 0.85, so the threshold lies above 0.85 and not above 0.9.
	const std::pair<float, std::vector<std::string>> cases[] = {
	    {0.85f, {}}, {0.9f, {"Sprint+"}}, {1.0f, {}}, {0.85f, {"Sprint-"}}, {0.95f, {"Sprint+"}}};
	for (const auto& [deflection, heard] : cases)
	{
		stick.Deflection = {0.0f, deflection};
		EXPECT_EQ(Run(), heard) << deflection;
		EXPECT_FLOAT_EQ(Manager.GetMoveAxisInfo().m_AxisVertical.m_ActualValue, deflection);
	}
	// Releasing the stick ends only the sprint of the stick, not that of the key.
	Script.Hold(KeyCode::LeftShift);
	Run();
	stick.Deflection = {};
	// The stick was at 0.95 when the key joined in, so sprinting was already on. A "Sprint-" here
	// would mean that the stick had ended the key's sprint.
	EXPECT_THAT(Run(2), IsEmpty());
}

TEST_F(InputManagerTest, TouchTurnsByDistanceAndGamepadBySpeed)
{
	TestStick& stick = AddStick(Action::AimUp);
	stick.Delta = {0.1f, -0.3f};
	Run();
	// The reference stays valid and shows the values of the latest frame, so it isn't fetched
	// again after the second run.
	const InputDefs::DoubleAxisInfo& look = Manager.GetAimAxisInfo();
	EXPECT_FLOAT_EQ(look.m_AxisHorizontal.m_ActualValue, 0.4f);
	// For touch, the raw value is 20 times the distance moved on both axes here: 0.1 gives 2 and
	// -0.3 gives -6.
	EXPECT_FLOAT_EQ(look.m_AxisHorizontal.m_JoystickRawValue, 2.0f);
	EXPECT_FLOAT_EQ(look.m_AxisVertical.m_ActualValue, -1.0f);
	EXPECT_FLOAT_EQ(look.m_AxisVertical.m_JoystickRawValue, -6.0f);

	stick.Delta = {};
	Script.MoveAxis("Joy1 Axis 4", -0.6f, 1.0).MoveAxis("Joy1 Axis 5", 0.6f, 1.0);
	Run();
	// Gamepad speed grows with the square of the deflection. The expected values use the axis as
	// the engine reads it in this frame, and one rate serves both axes because they are pushed
	// equally far.
	const float rate = std::pow(engine::Input::RawAxis("Joy1 Axis 5"), 2.0f);
	// Guards the checks below, which would also hold for a stick that hasn't moved at all.
	EXPECT_GT(rate, 0.2f);
	// Speed times frame length: a rate of 0.36 would turn by 0.36 * 5 / 30 = 0.06 per frame.
	// Vertically, three quarters of that remain, 0.045, and a positive axis 5 looks down. The raw
	// value leaves out the frame time.
	EXPECT_FLOAT_EQ(look.m_AxisHorizontal.m_ActualValue, -rate * 5.0f / 30.0f);
	EXPECT_FLOAT_EQ(look.m_AxisVertical.m_ActualValue, -rate * 0.75f * 5.0f / 30.0f);
	EXPECT_FLOAT_EQ(look.m_AxisVertical.m_JoystickRawValue, -rate * 0.75f);
}

TEST_F(InputManagerTest, WithoutAutomaticFireEitherFireButtonFires)
{
	TestStick& stick = AddStick(Action::AimUp);
	AddButton(Action::Fire);
	TestButton& second = AddButton(Action::Fire2);
	second.Pressed = true;
	// Either touch button triggers both fire actions, so listeners to Fire and Fire2 hear the same
	// shots.
	EXPECT_THAT(Run(), ElementsAre("Fire+", "Fire2+"));
	second.Pressed = false;
	EXPECT_THAT(Run(), ElementsAre("Fire-", "Fire2-"));
	stick.IsSpecial = true;
	EXPECT_THAT(Run(), ElementsAre("Fire+", "Fire2+"));
	// A lock ends the special action, too.
	Manager.BlockShooting(true, AddOwner());
	// Run drops whatever the lock reported at once. The empty list shows that the stick, whose
	// special action is still on, doesn't press the fire actions again.
	EXPECT_THAT(Run(), IsEmpty());
}

TEST_F(InputManagerTest, SniperRifleAimsWhileTheButtonIsHeldAndFiresOnRelease)
{
	AddStick(Action::AimUp);
	TestButton& fire = AddButton(Action::Fire);
	PlayerGameData& player = SceneObject::Create("Player").AddComponent<PlayerGameData>();
	player.SetCurrentWeapon(WeaponDefs::WeaponID::Morrow55);
	const struct
	{
		// Thirty frames are one second and long enough to aim. Three frames are a tenth of a
		// second and count as a tap, which never aims.
		int HeldFrames;
		std::vector<std::string> WhileHeld;
		std::vector<std::string> OnceReleased;
		std::vector<std::string> Later;
	} cases[] = {
	    {30, {"Aim+"}, {"Fire+", "Fire2+"}, {"Aim-", "Fire-", "Fire2-"}},
	    {3, {}, {"Fire+", "Fire2+"}, {"Fire-", "Fire2-"}}, // a tap fires from the hip
	};
	for (const auto& entry : cases)
	{
		fire.Pressed = true;
		EXPECT_EQ(Run(entry.HeldFrames), entry.WhileHeld);
		fire.Pressed = false;
		// The shot begins within four frames of the release and is still on at their end. Its
		// release, and that of Aim after a long hold, follow in the next ten frames, so the next
		// case starts with no action pressed.
		EXPECT_EQ(Run(4), entry.OnceReleased);
		EXPECT_EQ(Run(10), entry.Later);
	}
}

TEST_F(InputManagerTest, MouseAimsAndShootsOnADesktop)
{
	Settings::SettingsManager::Init();
	Controlls::m_EnableControllers.SetValue(false);
	const InputDefs::DoubleAxisInfo& look = Manager.GetAimAxisInfo();
	const double frames[] = {1.0 / 30.0, 1.0 / 60.0};
	engine::Vector2 ways[2];
	for (int i = 0; i < 2; ++i)
	{
		Script.MoveMouse({500, -200}, 0.5).Press(KeyCode::MouseLeft, 0.1).Press(KeyCode::MouseRight, 0.1);
		// Frames of varying length are run directly here, not through Run, so the list has to be
		// cleared by hand.
		Heard.clear();
		// Covers about one second at either rate. Rounding of the sum may add a frame, which does
		// no harm because the mouse stops after half a second.
		for (double time = 0.0; time < 1.0; time += frames[i])
		{
			engine::Frame::Run(frames[i]);
			// Look values are the turn of a single frame. Their sum is the whole turn, which can
			// be compared between frame rates.
			ways[i] += {look.m_AxisHorizontal.m_ActualValue, look.m_AxisVertical.m_ActualValue};
		}
		EXPECT_THAT(Heard, ElementsAre("Fire+", "Fire2+", "Aim+", "Fire-", "Fire2-", "Aim-"));
	}
	// To the right and up, by the same angle at any frame rate.
	EXPECT_EQ(look.m_AxisHorizontal.m_JoystickRawValue, 0.0f); // no aim assist
	// The mouse turns by 0.0006 per unit: 500 units give 0.3 and 200 units give 0.12.
	EXPECT_NEAR(ways[0].X, 0.3f, 0.01f);
	EXPECT_NEAR(ways[0].Y, 0.12f, 0.01f);
	EXPECT_NEAR((ways[0] - ways[1]).Length(), 0.0f, 1e-4f);
}

TEST_F(InputManagerTest, GamepadWorksWithEveryProfile)
{
	const std::pair<engine::Platform, const char*> cases[] = {
	    {engine::Platform::Linux, "Some Pad"},
	    {engine::Platform::Linux, "Default Pad"},
	    {engine::Platform::Android, "NVIDIA Corporation NVIDIA Controller"},
	    {engine::Platform::Ios, "Some Pad"},
	};
	for (const auto& [platform, name] : cases)
	{
		engine::Device::Facts().Platform = platform;
		Script.PlugGamepad(1, name);
		// The gamepad has to be noticed before the default controls are loaded, since the bindings
		// depend on it.
		Run(2);
		Controlls::LoadDefaultControls();
		const std::string profile = Controlls::GetJoystickProfile();

		Script.MoveAxis("Joy1 Axis 1", 1.0f, 0.3).MoveAxis("Joy1 Axis 2", -1.0f, 0.3);
		Script.MoveAxis("Joy1 Axis 4", 1.0f, 0.3).MoveAxis("Joy1 Axis 5", 1.0f, 0.3);
		// Five frames are a sixth of a second, so the sticks are still pushed for 0.3 seconds when
		// the values are read below. Unlike the touch stick, a fully pushed gamepad stick starts
		// no sprint.
		EXPECT_THAT(Run(5), IsEmpty()) << profile;
		EXPECT_EQ(Manager.GetMoveAxisInfo().m_AxisHorizontal.m_ActualValue, 1.0f) << profile;
		// Axis 2 at -1 means forward, which the manager reports as 1. Axis 5 at 1 means looking
		// down and gives a negative value.
		EXPECT_EQ(Manager.GetMoveAxisInfo().m_AxisVertical.m_ActualValue, 1.0f) << profile;
		EXPECT_GT(Manager.GetAimAxisInfo().m_AxisHorizontal.m_ActualValue, 0.0f) << profile;
		EXPECT_LT(Manager.GetAimAxisInfo().m_AxisVertical.m_ActualValue, 0.0f) << profile;
		Run(10);
		Script.MoveAxis("Joy1 Axis 10", 1.0f, 0.1);
		EXPECT_THAT(Run(10), ElementsAre("Fire+", "Fire2+", "Fire-", "Fire2-")) << profile;

		// No binding may use a button that gamepads don't have.
		for (const Settings::GameControlDescriptor& control : Controlls::GameControls)
		{
			// Keyboard keys and mouse buttons pass. A gamepad button must be one of the numbers 0
			// to 9 of the first gamepad.
			const bool isAtHand =
			    !engine::IsGamepadButton(control.KeyCode1()) ||
			    (control.KeyCode1() >= engine::GamepadKey(1, 0) && control.KeyCode1() <= engine::GamepadKey(1, 9));
			EXPECT_TRUE(isAtHand) << profile << " " << control.ToString();
			// A control without an axis has an empty name, which is allowed.
			EXPECT_TRUE(control.JoyStickAxis1().empty() || GAMEPAD_AXES.contains(control.JoyStickAxis1()))
			    << profile << " " << control.ToString();
		}
	}
}

TEST_F(InputManagerTest, SticksHaveTheSameNamesOnAPhone)
{
	for (const engine::Platform platform : {engine::Platform::Linux, engine::Platform::Android})
	{
		engine::Device::Facts().Platform = platform;
		Controlls::LoadDefaultControls();
		// A new remapper is created after the defaults of the platform are loaded, so its labels
		// come from those bindings. The labels must agree although the platforms differ.
		const ControllRemapper& remapper = SceneObject::Create("Remapper").AddComponent<ControllRemapper>();
		EXPECT_EQ(remapper.FindButtonLabel(Action::AimUp), "[RS UP]");
		EXPECT_EQ(remapper.FindButtonLabel(Action::AimLeft), "[RS LEFT]");
		EXPECT_EQ(remapper.FindButtonLabel(Action::Turn180Right), "[PAD RIGHT]");
	}
}

TEST_F(InputManagerTest, GamepadsAndTheirBindingsAreDetectedDuringAMatch)
{
	Controlls::LoadDefaultControls();
	engine::Device::Facts().Platform = engine::Platform::Ios;
	// An empty name unplugs the gamepad, so the cases go from none to connected and back.
	const std::pair<const char*, bool> cases[] = {{"", false}, {"Some Pad", true}, {"", false}};
	for (const auto& [name, isConnected] : cases)
	{
		Script.PlugGamepad(2, name);
		Run(2);
		EXPECT_EQ(Controlls::m_GamepadConnected.Value(), isConnected);
	}
	// On desktops, a gamepad may be plugged in but unused. Then it must not change how the mouse turns and how fast W
	// walks.
	engine::Device::Facts().Platform = engine::Platform::Linux;
	Script.PlugGamepad(2, "Some Pad");
	for (const KeyCode key : {KeyCode::W, engine::GamepadKey(2, 0), KeyCode::MouseLeft})
	{
		Script.Press(key);
		Run(2);
		// On a desktop the flag follows the device used last: W leaves it off, the gamepad button
		// sets it and the mouse click clears it again.
		EXPECT_EQ(Controlls::m_GamepadConnected.Value(), engine::IsGamepadButton(key));
	}
	Script.PlugGamepad(2, "");
	engine::Device::Facts().Platform = engine::Platform::Ios;

	// The window reports gamepads only after the settings have been loaded.
	EXPECT_EQ(Controlls::GetControl(Action::Reload)->KeyCode2(), KeyCode::R);
	Script.PlugGamepad(1, "Some Pad");
	Run(2);
	Manager.Holder().Destroy();
	// Lets the old manager go before its successor is created. From here on, Manager must not be
	// used.
	Run();
	SceneObject::Create("Next match").AddComponent<InputManager_Wrapper>();
	// Creating the next manager has chosen the bindings anew, this time with a gamepad present, so
	// R is no longer the second key.
	EXPECT_EQ(Controlls::GetControl(Action::Reload)->KeyCode2(), KeyCode::None);
}

TEST_F(InputManagerTest, TouchControlsAreLaidOutAgainAfterTwoSeconds)
{
	TestButton& button = AddButton(Action::Jump);
	TestStick& stick = AddStick(Action::AimRight);
	TestStick& ignored = AddStick(Action::AimJoystick);
	// 59 frames take 1.97 seconds, just short of the limit. The three frames below bring the total
	// to 2.07 seconds, and each registered control except the ignored stick must be laid out
	// exactly once.
	Run(59);
	EXPECT_EQ(button.Layouts + stick.Layouts, 0);
	Run(3);
	EXPECT_EQ(button.Layouts, 1);
	EXPECT_EQ(stick.Layouts, 1);
	EXPECT_EQ(ignored.Layouts, 0);
}

TEST_F(InputManagerTest, DestroyedManagerNeitherBlocksNorReports)
{
	TestOwner& owner = AddOwner();
	Manager.Holder().Destroy();
	Run();
	EXPECT_EQ(InputManager::Instance(), nullptr);
	// The controls outlive the manager and can still be rebound. Neither the new binding nor the
	// key press may reach the callbacks registered with the destroyed manager.
	Controlls::GetControl(Action::Jump)->SetKeyCode2(KeyCode::J);
	Script.Press(KeyCode::J);
	EXPECT_THAT(Run(2), IsEmpty());
	static_cast<void>(owner);
}
