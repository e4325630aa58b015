/*
 * Gives a gamepad action a new button or axis direction and keeps the labels in step with the
 * bindings. Remap opens the panel and notes the axis values at that moment; HandleUpdate then
 * polls, buttons before axes, until an input is found or the time runs out. ButtonSwap or AxisSwap
 * exchanges bindings in the shared Controlls list, and EndSwap starts the task that shows the
 * result and closes the panel. HandleCreated must have filled the label maps before a label is
 * looked up. CursorLock is independent of all this and toggles the mouse lock.
 */
#include "game/input/actions/ControllRemapper.h"

#include "engine/core/Device.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "game/core/text/TextBase.h"
#include "game/settings/controls/Controlls.h"

#include <algorithm>
#include <cmath>
#include <iterator>

using engine::GamepadKey;
using engine::Input;
using engine::KeyCode;
using engine::Log;
using Settings::Controlls;
using Settings::GameControlDescriptor;

namespace
{

const engine::Registration<ControllRemapper> CONTROLL_REMAPPER("ControllRemapper");
const engine::Registration<CursorLock> CURSOR_LOCK("CursorLock");

// Buttons 0 to 15 are polled, which can be more than the label table in use has entries.
constexpr int BUTTONS = 16;
// Seconds the panel waits for an input.
constexpr double INPUT_TIMEOUT = 5.0;
constexpr double SECONDS_OF_RESULT = 1.0;
// Minimum deflection, also from the initial value: worn sticks do not rest at the centre.
constexpr float PUSH = 0.5f;

// The index is the button number given to GamepadKey, so the order matters: entry 4 labels button
// 4, "[LB]".
constexpr const char* XBOX_BUTTONS[] = {"[A]", "[B]", "[X]", "[Y]", "[LB]", "[RB]", "[SL]", "[ST]", "[LS]", "[RS]"};
constexpr const char* NIMBUS_BUTTONS[] = {"[Start]",     "[B1]",        "[B2]", "[B3]", "[DPad UP]", "[DPad RIGHT]",
                                          "[DPad DOWN]", "[DPad LEFT]", "[L1]", "[R1]", "[L2]",      "[R2]",
                                          "[Y]",         "[B]",         "[A]",  "[X]"};

// Positive belongs to a multiplier of 1 and Negative to -1. In the table below, axis 2 with -1 is
// "[LS UP]".
struct AxisLabels
{
	const char* Positive;
	const char* Negative;
};
// Labels of a gamepad's axes, from axis 1 on. Axes 9 and 10 are the single triggers; axis 3 combines both. Phones use
// the same numbers.
constexpr AxisLabels XBOX_AXES[] = {{"[LS RIGHT]", "[LS LEFT]"},
                                    {"[LS DOWN]", "[LS UP]"},
                                    {"[LT]", "[RT]"},
                                    {"[RS RIGHT]", "[RS LEFT]"},
                                    {"[RS DOWN]", "[RS UP]"},
                                    {"[PAD RIGHT]", "[PAD LEFT]"},
                                    {"[PAD UP]", "[PAD DOWN]"},
                                    {"[8+]", "[8-]"},
                                    {"[LT]", "[9-]"},
                                    {"[RT]", "[10-]"}};
// Here each D-pad direction has an axis of its own, 5 to 8, while in the table above axes 6 and 7
// cover two directions each.
constexpr AxisLabels NIMBUS_AXES[] = {
    {"[LS RIGHT]", "[LS LEFT]"}, {"[LS DOWN]", "[LS UP]"}, {"[RS RIGHT]", "[RS LEFT]"},
    {"[RS DOWN]", "[RS UP]"},    {"[DPad UP]", "[5-]"},    {"[DPad RIGHT]", "[6-]"},
    {"[DPad DOWN]", "[7-]"},     {"[DPad LEFT]", "[8-]"},  {"[LB]", "[9-]"},
    {"[10+]", "[10-]"},          {"[11]", "[-11]"}};

// Order in which the axes are checked: the single triggers before the combined one.
constexpr int AXIS_ORDER[] = {9, 10, 1, 2, 3, 4, 5, 6, 7, 8};

// Shown instead of an empty text, so an action without a known binding still has a visible label.
constexpr const char* NO_LABEL = "Null";
constexpr const char* NO_INPUT = "[...]";

// Translates the direction in a label such as "[LS UP]".
std::string Translated(const std::string& inLabel)
{
	const std::size_t blank = inLabel.find(' ');
	// Labels without a direction, such as "[A]", stay as they are.
	if (blank == std::string::npos)
	{
		return inLabel;
	}
	// Takes the text between the blank and the closing bracket. For "[LS UP]" the blank is at 3
	// and the size is 7, so 2 characters from position 4 give "UP", and the text key is
	// "Gamepad_UP".
	const std::string direction = inLabel.substr(blank + 1, inLabel.size() - blank - 2);
	const auto text = TextLocalization::TextBase::GetRaw("Gamepad_" + direction);
	// Without a text for the direction, the label stays untranslated.
	return text ? inLabel.substr(0, blank + 1) + *text + "]" : inLabel;
}

// Serves both label maps, whose keys are a key code or an axis name. An unknown key gives "Null"
// and does not add an entry.
template <class Table, class Label>
std::string LabelIn(const Table& inTable, const Label& inKey)
{
	const auto found = inTable.find(inKey);
	return found != inTable.end() ? Translated(found->second) : NO_LABEL;
}

void SetAxis(GameControlDescriptor& outControl, const std::string& inName, int inMultiplier)
{
	outControl.SetJoyStickAxis1(inName);
	outControl.SetJoyStickAxisMultiplier1(inMultiplier);
}

// Copies the binding to the second fire control. Otherwise the old button would still fire.
void CopyBindingToSecondFire()
{
	// This runs after each swap, not just when Fire was selected, because Fire may also have
	// received a new binding as the action that gave up its button. The first key and first axis
	// are copied; the second ones stay.
	const Settings::ControlBindings fire = Controlls::GetControl(Settings::ActionControlType::Fire)->Stored();
	GameControlDescriptor& second = *Controlls::GetControl(Settings::ActionControlType::Fire2);
	second.SetKeyCode1(fire.KeyCode1);
	SetAxis(second, fire.Axis1.Name, fire.Axis1.Multiplier);
}

// Called before and after a swap, so the log shows which bindings moved. `inOther` is null if no
// action was using the new input; its entry is then empty.
void LogActions(const char* inWhen, const GameControlDescriptor* inOther, const GameControlDescriptor& inTarget)
{
	Log::Information("Button Of Joystick {} Action: {}", inWhen, inOther != nullptr ? inOther->ToString() : "");
	Log::Information("Button Of Panel {} Action: {}", inWhen, inTarget.ToString());
}

} // namespace

// The strings are separate from the C++ names: after a member is renamed, whatever looks it up by
// string still needs the old one.
void ControllRemapper::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_MappingButtonsPanel", &ControllRemapper::m_MappingButtonsPanel);
	outType.Field("m_LoadingIcon", &ControllRemapper::m_LoadingIcon);
	outType.Field("m_TextSuccess", &ControllRemapper::m_TextSuccess);
	outType.Field("m_TextTimeOut", &ControllRemapper::m_TextTimeOut);
	outType.Field("m_InputButton", &ControllRemapper::m_InputButton);
	outType.Field("m_FireButton", &ControllRemapper::m_FireButton);
	outType.Field("m_AimButton", &ControllRemapper::m_AimButton);
	outType.Field("m_ReloadButton", &ControllRemapper::m_ReloadButton);
	outType.Field("m_GrenadeButton", &ControllRemapper::m_GrenadeButton);
	outType.Field("m_JumpButton", &ControllRemapper::m_JumpButton);
	outType.Field("m_AbilityButton", &ControllRemapper::m_AbilityButton);
	outType.Field("m_SwitchWeaponButton", &ControllRemapper::m_SwitchWeaponButton);
	outType.Field("m_TurnLeftButton", &ControllRemapper::m_TurnLeftButton);
	outType.Field("m_TurnRightButton", &ControllRemapper::m_TurnRightButton);
	outType.Field("m_MoveForwardStick", &ControllRemapper::m_MoveForwardStick);
	outType.Field("m_MoveBackwardStick", &ControllRemapper::m_MoveBackwardStick);
	outType.Field("m_MoveLeftStick", &ControllRemapper::m_MoveLeftStick);
	outType.Field("m_MoveRightStick", &ControllRemapper::m_MoveRightStick);
	outType.Field("m_AimUpStick", &ControllRemapper::m_AimUpStick);
	outType.Field("m_AimDownStick", &ControllRemapper::m_AimDownStick);
	outType.Field("m_AimLeftStick", &ControllRemapper::m_AimLeftStick);
	outType.Field("m_AimRightStick", &ControllRemapper::m_AimRightStick);

	outType.Operation("FireButtonRemap", &ControllRemapper::FireButtonRemap);
	outType.Operation("ReloadButtonRemap", &ControllRemapper::ReloadButtonRemap);
	outType.Operation("GrenadeButtonRemap", &ControllRemapper::GrenadeButtonRemap);
	outType.Operation("JumpButtonRemap", &ControllRemapper::JumpButtonRemap);
	outType.Operation("SpecialAbilityButtonRemap", &ControllRemapper::SpecialAbilityButtonRemap);
	outType.Operation("SwitchWeaponButtonRemap", &ControllRemapper::SwitchWeaponButtonRemap);
	outType.Operation("Aim", &ControllRemapper::Aim);
	outType.Operation("Turn180Left", &ControllRemapper::Turn180Left);
	outType.Operation("Turn180Right", &ControllRemapper::Turn180Right);
	outType.Operation("MoveForward", &ControllRemapper::MoveForward);
	outType.Operation("MoveBackward", &ControllRemapper::MoveBackward);
	outType.Operation("MoveLeft", &ControllRemapper::MoveLeft);
	outType.Operation("MoveRight", &ControllRemapper::MoveRight);
	outType.Operation("AimUp", &ControllRemapper::AimUp);
	outType.Operation("AimDown", &ControllRemapper::AimDown);
	outType.Operation("AimLeft", &ControllRemapper::AimLeft);
	outType.Operation("AimRight", &ControllRemapper::AimRight);
	outType.Operation("ResetButtons", &ControllRemapper::ResetButtons);
}

void ControllRemapper::HandleCreated()
{
	// Generic because the tables differ in length, and std::size needs the real array type to find
	// it.
	const auto choose = [this](const auto& inButtons, const auto& inAxes) {
		for (int i = 0; i < static_cast<int>(std::size(inButtons)); ++i)
		{
			m_ButtonsDescription[GamepadKey(1, i)] = inButtons[i];
		}
		for (int i = 0; i < static_cast<int>(std::size(inAxes)); ++i)
		{
			// Index 2 gives the keys "Joy1 Axis 3" and "Joy1 Axis -3". AxisLabel must build its
			// keys in the same way.
			m_AxesDescription[m_AxisName + std::to_string(i + 1)] = inAxes[i].Positive;
			m_AxesDescription[m_AxisName + std::to_string(-(i + 1))] = inAxes[i].Negative;
		}
	};
	const engine::Platform platform = engine::Device::Facts().Platform;
	if (platform == engine::Platform::Ios)
	{
		choose(NIMBUS_BUTTONS, NIMBUS_AXES);
		Log::Information("NIMBUS CONTROL LOAD Dictionary");
		return;
	}
	choose(XBOX_BUTTONS, XBOX_AXES);
	Log::Information(platform == engine::Platform::Android   ? "ANDROID XBOX CONTROL LOAD Dictionary"
	                 : platform == engine::Platform::Windows ? "XBOX PC CONTROL LOAD Dictionary"
	                                                         : "Load Default XBOX PC Dictionary");
}

// Reads the bindings anew for all the labels, as one swap can change two actions. It must run
// after a change of bindings, or the page shows the old ones.
void ControllRemapper::SetButtonsLabels()
{
	const std::pair<engine::Label*, Action> labels[] = {
	    {m_FireButton.Get(), Action::Fire},
	    {m_AimButton.Get(), Action::Aim},
	    {m_ReloadButton.Get(), Action::Reload},
	    {m_GrenadeButton.Get(), Action::Explosion},
	    {m_JumpButton.Get(), Action::Jump},
	    {m_AbilityButton.Get(), Action::SpecialAbility},
	    {m_SwitchWeaponButton.Get(), Action::SwitchWeaponNext},
	    {m_TurnLeftButton.Get(), Action::Turn180Left},
	    {m_TurnRightButton.Get(), Action::Turn180Right},
	    {m_MoveForwardStick.Get(), Action::MoveForward},
	    {m_MoveBackwardStick.Get(), Action::MoveBackward},
	    {m_MoveLeftStick.Get(), Action::MoveLeft},
	    {m_MoveRightStick.Get(), Action::MoveRight},
	    {m_AimUpStick.Get(), Action::AimUp},
	    {m_AimDownStick.Get(), Action::AimDown},
	    {m_AimLeftStick.Get(), Action::AimLeft},
	    {m_AimRightStick.Get(), Action::AimRight},
	};
	for (const auto& [label, action] : labels)
	{
		// A label that is not set is skipped, so a page may leave some out.
		if (label != nullptr)
		{
			label->SetText(FindButtonLabel(action));
		}
	}
}

std::string ControllRemapper::FindButtonLabel(Action inAction) const
{
	const GameControlDescriptor& control = *Controlls::GetControl(inAction);
	const auto button = m_ButtonsDescription.find(control.KeyCode1());
	// A labelled button takes precedence; the axis is looked at only if the key has no entry in
	// the map.
	return button != m_ButtonsDescription.end() ? Translated(button->second)
	                                            : AxisLabel(control.JoyStickAxis1(), control.JoyStickAxisMultiplier1());
}

// "Joy1 Axis 3" with -1 has the number "3" and becomes the key "Joy1 Axis -3". An empty name or an
// axis of another device leaves the number empty; that key is not in the map, so the result is
// "Null".
std::string ControllRemapper::AxisLabel(const std::string& inAxis, int inMultiplier) const
{
	const bool isOfGamepad = inAxis.starts_with(m_AxisName);
	const std::string number = isOfGamepad ? inAxis.substr(m_AxisName.size()) : std::string();
	return LabelIn(m_AxesDescription, m_AxisName + (inMultiplier < 0 ? "-" : "") + number);
}

void ControllRemapper::Remap(Action inAction)
{
	// While the panel is open, a further request is dropped. Otherwise it would change the action
	// for which the player is already choosing an input.
	if (m_MappingButtonsPanel->IsActiveSelf())
	{
		return;
	}
	m_CurrentType = inAction;
	SetMappingPanel();
}

// Goes by the panel and not by m_WaitingForButton, so it stays true while the result is shown and
// the new button may still be held.
bool ControllRemapper::IsWaitingForInput()
{
	const auto remappers = engine::FindComponents<ControllRemapper>();
	return std::any_of(remappers.begin(), remappers.end(), [](const ControllRemapper* inRemapper) {
		return inRemapper->m_MappingButtonsPanel->IsActiveSelf();
	});
}

// Uses one fixed table on all platforms and needs no component, unlike FindButtonLabel, which
// depends on the maps of HandleCreated.
std::string ControllRemapper::NameOnGamepad(KeyCode inKey)
{
	for (int i = 0; i < static_cast<int>(std::size(XBOX_BUTTONS)); ++i)
	{
		if (GamepadKey(1, i) == inKey)
		{
			const std::string label = XBOX_BUTTONS[i];
			return label.substr(1, label.size() - 2); // without its brackets
		}
	}
	return {};
}

std::string ControllRemapper::NameOnGamepad(const std::string& inAxis, int inMultiplier)
{
	for (int i = 0; i < static_cast<int>(std::size(XBOX_AXES)); ++i)
	{
		// Being static, this cannot read m_AxisName, so the prefix is repeated here and must match
		// it.
		if (inAxis == "Joy1 Axis " + std::to_string(i + 1))
		{
			// "Joy1 Axis 3" with -1 finds "[RT]" at index 2 and returns "RT". A multiplier of 0
			// counts as positive.
			const std::string label = Translated(inMultiplier < 0 ? XBOX_AXES[i].Negative : XBOX_AXES[i].Positive);
			return label.substr(1, label.size() - 2);
		}
	}
	return {};
}

// Prepares all that HandleUpdate relies on: the deadline, the first frame to poll and the resting
// values. It can be used again after each attempt, since it also hides the result texts of the
// previous one.
void ControllRemapper::SetMappingPanel()
{
	m_WaitTimeLimit = engine::Time::Now() + INPUT_TIMEOUT;
	m_FirstFrame = engine::Time::FrameCount() + 1;
	for (int axis = 1; axis <= AXES; ++axis)
	{
		// Axis numbers start at 1 and the array at 0, so axis 10 is kept at index 9.
		m_Resting[static_cast<std::size_t>(axis - 1)] = Input::RawAxis(m_AxisName + std::to_string(axis));
	}
	m_InputButton->SetText(NO_INPUT);
	m_LoadingIcon->SetActive(true);
	m_TextTimeOut->SetActive(false);
	m_TextSuccess->SetActive(false);
	m_MappingButtonsPanel->SetActive(true);
	m_WaitingForButton = true;
	// Otherwise the new button would also press the selected element of the screen.
	m_Selected = engine::EventSystem::Selected();
	engine::EventSystem::Select(nullptr);
}

void ControllRemapper::HandleUpdate()
{
	// If the panel opens in frame 100, polling starts in frame 101.
	if (!m_WaitingForButton || engine::Time::FrameCount() < m_FirstFrame)
	{
		return;
	}
	if (m_WaitTimeLimit < engine::Time::Now())
	{
		// Cleared before the task starts, so that later frames do not start it again while it
		// shows the result.
		m_WaitingForButton = false;
		StartTask(MappingFail());
	}
	// Input in the last frame still counts.
	if (!TakeButton())
	{
		TakeAxis();
	}
}

// The lowest number wins if several buttons go down in the same frame. The result tells
// HandleUpdate to leave the axes alone, so a button that also moves an axis, as a trigger may, is
// bound as a button.
bool ControllRemapper::TakeButton()
{
	for (int button = 0; button < BUTTONS; ++button)
	{
		if (Input::WentDown(GamepadKey(1, button)))
		{
			ButtonSwap(GamepadKey(1, button));
			Log::Information("Joystick Button {}", button);
			return true;
		}
	}
	return false;
}

// Takes the first axis in AXIS_ORDER that was pushed far enough, and binds the direction along
// with it.
bool ControllRemapper::TakeAxis()
{
	for (const int axis : AXIS_ORDER)
	{
		const std::string name = m_AxisName + std::to_string(axis);
		const float value = Input::RawAxis(name);
		float& resting = m_Resting[static_cast<std::size_t>(axis - 1)];
		// Both conditions are needed. A stick that rests at 0.2 is not taken at 0.6, a change of
		// just 0.4, but is at 0.8. A trigger held at 1 and then released has changed by 1, but its
		// value of 0 fails the second test.
		if (std::abs(value - resting) >= PUSH && std::abs(value) >= PUSH)
		{
			// Only the sign is kept: a value of -0.7 is bound as -1.
			AxisSwap(name, value > 0.0f ? 1 : -1);
			Log::Information("Joystick Axis {}", axis);
			return true;
		}
		// An axis that was held at the start counts once it was released.
		resting = std::abs(value) < std::abs(resting) ? value : resting;
	}
	return false;
}

// Gives the button to the current action and hands that action's former binding, be it a key or an
// axis, to the action that had the button. Nothing is handed over if the button was free.
void ControllRemapper::ButtonSwap(KeyCode inKeyCode)
{
	Log::Information("Button Swap");
	m_WaitingForButton = false;
	GameControlDescriptor* other = nullptr;
	for (GameControlDescriptor& control : Controlls::GameControls)
	{
		// Keeps the first match in the list; later ones do not replace it.
		other = other == nullptr && control.Stored().KeyCode1 == inKeyCode ? &control : other;
	}
	GameControlDescriptor& target = *Controlls::GetControl(m_CurrentType);
	LogActions("Prev", other, target);
	// A copy, taken before the axis is cleared below, because the other action may have to receive
	// that axis.
	const Settings::ControlBindings old = target.Stored();
	// Without a key, the action was bound to an axis at most. That axis is removed, or it would
	// still trigger the action beside the new button.
	if (target.KeyCode1() == KeyCode::None)
	{
		SetAxis(target, {}, 0);
	}
	// If the player presses the button that the action already has, the action finds itself here
	// and there is nothing to exchange.
	if (other != nullptr && other != &target)
	{
		// If Jump has button 0, Reload has button 2 and the player presses 2 for Jump, Reload gets
		// 0 here and Jump gets 2 below. If Jump had an axis instead, Reload's key becomes None and
		// it gets that axis. The target's key must therefore still be the old one at this point.
		other->SetKeyCode1(target.KeyCode1());
		if (target.KeyCode1() == KeyCode::None)
		{
			SetAxis(*other, old.Axis1.Name, old.Axis1.Multiplier);
		}
	}
	target.SetKeyCode1(inKeyCode);
	LogActions("New", other, target);
	// A button beyond the label table, such as 12 with the Xbox labels, is bound all the same but
	// shown as "Null".
	EndSwap(LabelIn(m_ButtonsDescription, inKeyCode));
}

// Counterpart of ButtonSwap for an axis: the current action gets the axis direction, and its
// former key or axis goes to the action that had this direction.
void ControllRemapper::AxisSwap(const std::string& inAxis, int inMultiplier)
{
	Log::Information("Axes Swap");
	m_WaitingForButton = false;
	GameControlDescriptor* other = nullptr;
	for (GameControlDescriptor& control : Controlls::GameControls)
	{
		// The direction is compared too, so the two halves of a stick can belong to different
		// actions, such as MoveLeft and MoveRight.
		const bool isSame = control.JoyStickAxis1() == inAxis && control.JoyStickAxisMultiplier1() == inMultiplier;
		other = other == nullptr && isSame ? &control : other;
	}
	GameControlDescriptor& target = *Controlls::GetControl(m_CurrentType);
	LogActions("Prev", other, target);
	const Settings::ControlBindings old = target.Stored();
	// Both old values must be read before the target is written to, since they decide below what
	// the other action receives.
	const KeyCode oldKey = target.KeyCode1();
	SetAxis(target, inAxis, inMultiplier);
	if (oldKey != KeyCode::None)
	{
		// An action has either a key or an axis after the swap. A key left here would also take
		// precedence in FindButtonLabel.
		target.SetKeyCode1(KeyCode::None);
	}
	if (other != nullptr && other != &target)
	{
		if (oldKey != KeyCode::None)
		{
			// If Fire had button 5 and takes the axis direction of Aim, Aim gets button 5 and
			// loses its axis. Had Fire been on an axis, Aim would get that axis and keep its key
			// as it is.
			other->SetKeyCode1(oldKey);
			SetAxis(*other, {}, 0);
		}
		else
		{
			SetAxis(*other, old.Axis1.Name, old.Axis1.Multiplier);
		}
	}
	LogActions("New", other, target);
	EndSwap(AxisLabel(inAxis, inMultiplier));
}

// Shared end of both swaps. The bindings must be final by now, as they are copied here and then
// read for the labels.
void ControllRemapper::EndSwap(const std::string& inLabel)
{
	CopyBindingToSecondFire();
	// From now on the bindings are the player's own, so that another gamepad does not load its defaults.
	Controlls::SetControlsChanged(true);
	m_InputButton->SetText(inLabel);
	StartTask(MappingSuccessful());
}

engine::Task ControllRemapper::MappingSuccessful()
{
	m_LoadingIcon->SetActive(false);
	m_TextSuccess->SetActive(true);
	// Relabels the whole page, because the action that gave up its input has a new binding as
	// well.
	SetButtonsLabels();
	co_await engine::Seconds(SECONDS_OF_RESULT);
	// Removes the label of this binding, which would otherwise stay in the text of the closed
	// panel.
	m_InputButton->SetText(NO_INPUT);
	ClosePanel();
}

// Shows the time-out text for a second and then closes the panel, without touching a binding.
engine::Task ControllRemapper::MappingFail()
{
	m_LoadingIcon->SetActive(false);
	m_TextTimeOut->SetActive(true);
	co_await engine::Seconds(SECONDS_OF_RESULT);
	ClosePanel();
}

void ControllRemapper::ClosePanel()
{
	m_MappingButtonsPanel->SetActive(false);
	// Restores the selection only if nothing else was selected meanwhile and the former element
	// still exists. There may also have been no selection when the panel opened.
	if (m_Selected && engine::EventSystem::Selected() == nullptr)
	{
		engine::EventSystem::Select(m_Selected.Get());
	}
}

void ControllRemapper::HandleDisabled()
{
	// The player has left the page; the panel must not still wait when they return.
	m_WaitingForButton = false;
	// The panel may already be gone when this component is disabled, for example while the scene
	// is torn down.
	if (m_MappingButtonsPanel)
	{
		m_MappingButtonsPanel->SetActive(false);
	}
}

void ControllRemapper::ResetButtons()
{
	Controlls::LoadDefaultControls();
	// The labels do not follow the bindings by themselves.
	SetButtonsLabels();
}

// --- The mouse ---

void CursorLock::Lock(bool inIsLocked)
{
	Input::SetCursorLocked(inIsLocked);
	// Remembers the last request, which the next press of L inverts.
	m_IsLocked = inIsLocked;
}

void CursorLock::HandleUpdate()
{
	if (Input::WentDown(KeyCode::L))
	{
		Lock(!m_IsLocked);
	}
	// Checked after L, so pressing both in one frame ends with the cursor unlocked.
	if (Input::WentDown(KeyCode::Escape))
	{
		Lock(false);
	}
}
