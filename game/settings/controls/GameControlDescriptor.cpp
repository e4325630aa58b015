/*
 * Holds the bindings of one action and moves them to and from the settings file. The setters and
 * loading pass key codes through `TranslateCode` before storing them, and then raise `OnChange`.
 * The filter for disabled gamepads works on reading only, so switching gamepads off and on again
 * loses nothing. Saving writes the stored values, not the filtered ones.
 */
#include "game/settings/controls/GameControlDescriptor.h"

#include "game/core/data/DataNode.h"
#include "game/settings/controls/Controlls.h"

#include "engine/core/Device.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"

namespace Settings
{

namespace
{

using engine::KeyCode;

// Names of an axis binding's fields in the settings file.
struct AxisKeys
{
	const char* Name;
	const char* Multiplier;
	const char* DeadZone;
	const char* Sensitivity;
};
// The numbering is uneven: the first axis has no digit in its name and multiplier, but has one in
// dead zone and sensitivity. Loading and saving share these tables, and a changed string would
// leave values in existing files unread.
constexpr AxisKeys AXIS_1 = {"m_JoystickAxis", "m_JoystickAxisMultiplier", "m_DeadZone1", "m_Sensitivity1"};
constexpr AxisKeys AXIS_2 = {"m_JoystickAxis2", "m_JoystickAxisMultiplier2", "m_DeadZone2", "m_Sensitivity2"};

// A missing name becomes empty, which means not bound. A missing sensitivity becomes 1.
AxisBinding LoadAxis(const DataParsing::DataNode& inNode, const AxisKeys& inKeys)
{
	return {.Name = inNode.FindValue(inKeys.Name).value_or(""),
	        .Multiplier = inNode.FindIntValue(inKeys.Multiplier),
	        .DeadZone = inNode.FindFloatValue(inKeys.DeadZone),
	        .Sensitivity = inNode.FindFloatValue(inKeys.Sensitivity, 1.0f)};
}

// An unbound axis writes none of its four fields, so its multiplier, dead zone and sensitivity are
// not kept either.
void SaveAxis(const AxisBinding& inAxis, const AxisKeys& inKeys, DataParsing::DataNode& outNode)
{
	if (!inAxis.Name.empty())
	{
		outNode.AddString(inKeys.Name, inAxis.Name);
		outNode.AddInt(inKeys.Multiplier, inAxis.Multiplier);
		outNode.AddFloat(inKeys.DeadZone, inAxis.DeadZone);
		outNode.AddFloat(inKeys.Sensitivity, inAxis.Sensitivity);
	}
}

KeyCode LoadKey(const DataParsing::DataNode& inNode, const char* inName)
{
	const std::string text = inNode.FindValue(inName).value_or("");
	const KeyCode key = engine::KeyCodeFromName(text);
	// `None` results from a missing field, from the stored name of `None` and from unknown text.
	// Only the last is an error.
	if (key == KeyCode::None && !text.empty() && text != engine::KeyCodeName(KeyCode::None))
	{
		engine::Log::Error("Can't parse " + text + " as KeyCode");
	}
	return GameControlDescriptor::TranslateCode(key);
}

void SaveKey(KeyCode inKey, const char* inName, DataParsing::DataNode& outNode)
{
	// As stored: a disabled gamepad keeps its bindings.
	if (inKey != KeyCode::None)
	{
		outNode.AddString(inName, engine::KeyCodeName(inKey));
	}
}

} // namespace

// Takes the bindings as given, without `TranslateCode`, and raises no event.
GameControlDescriptor::GameControlDescriptor(ActionControlType inType, std::string inLocalizedName,
                                             std::string inLocalizedGroup, ControlBindings inBindings,
                                             bool inIsHiddenFromConfig)
    : m_LocalizedName(std::move(inLocalizedName)), m_LocalizedGroup(std::move(inLocalizedGroup)), m_Type(inType),
      m_HiddenFromConfig(inIsHiddenFromConfig), m_Bindings(std::move(inBindings))
{
}

// Stores first, so that listeners already read the new value. The event is raised even if the
// value is the same as before.
template <class Value>
void GameControlDescriptor::Change(Value& outStored, Value inValue)
{
	outStored = std::move(inValue);
	FireValueChanged();
}

void GameControlDescriptor::SetKeyCode1(KeyCode inKeyCode)
{
	Change(m_Bindings.KeyCode1, TranslateCode(inKeyCode));
}

void GameControlDescriptor::SetKeyCode2(KeyCode inKeyCode)
{
	Change(m_Bindings.KeyCode2, TranslateCode(inKeyCode));
}

void GameControlDescriptor::SetJoyStickAxis1(std::string inName)
{
	Change(m_Bindings.Axis1.Name, std::move(inName));
}

void GameControlDescriptor::SetJoyStickAxis2(std::string inName)
{
	Change(m_Bindings.Axis2.Name, std::move(inName));
}

void GameControlDescriptor::SetJoyStickAxisMultiplier1(int inMultiplier)
{
	Change(m_Bindings.Axis1.Multiplier, inMultiplier);
}

void GameControlDescriptor::SetJoyStickAxisMultiplier2(int inMultiplier)
{
	Change(m_Bindings.Axis2.Multiplier, inMultiplier);
}

KeyCode GameControlDescriptor::TranslateCode(KeyCode inKeyCode)
{
	if (!engine::Device::IsConsole())
	{
		return inKeyCode;
	}
	if (engine::IsMouseButton(inKeyCode))
	{
		return KeyCode::None;
	}
	// Codes below the gamepad range give a negative number and pass unchanged. Others are moved to
	// gamepad 0 with the same button: if a gamepad had 20 buttons, offset 43 would become 43 % 20
	// = 3.
	const int button = static_cast<int>(inKeyCode) - static_cast<int>(KeyCode::GamepadButton0);
	return button < 0 ? inKeyCode : engine::GamepadKey(0, button % engine::GAMEPAD_BUTTONS);
}

KeyCode GameControlDescriptor::CheckKeyCodeForEnabledController(KeyCode inKeyCode)
{
	// The condition groups as (not a gamepad button, or gamepads enabled), so keyboard keys and
	// mouse buttons always pass.
	return !engine::IsGamepadButton(inKeyCode) || Controlls::m_EnableControllers.Value() ? inKeyCode : KeyCode::None;
}

const std::string& GameControlDescriptor::ReturnAxisIfControllerEnabled(const std::string& inAxis)
{
	// Static, because the method returns a reference that must outlive the call. For the same
	// reason the result must not be kept longer than the argument.
	static const std::string NONE;
	return inAxis.starts_with("Mouse") || Controlls::m_EnableControllers.Value() ? inAxis : NONE;
}

void GameControlDescriptor::LoadSettings(const DataParsing::DataNode& inNode)
{
	m_Bindings.KeyCode1 = LoadKey(inNode, "m_KeyCode1");
	m_Bindings.KeyCode2 = LoadKey(inNode, "m_KeyCode2");
	m_Bindings.Axis1 = LoadAxis(inNode, AXIS_1);
	m_Bindings.Axis2 = LoadAxis(inNode, AXIS_2);
	// Raised once after all four bindings are replaced, so listeners never see a mix of old and
	// new ones.
	FireValueChanged();
}

void GameControlDescriptor::SaveSettings(DataParsing::DataNode& outParent) const
{
	DataParsing::DataNode& node = outParent.AddNode(std::string(engine::EnumName(m_Type)));
	const bool isBound = m_Bindings.KeyCode1 != KeyCode::None || m_Bindings.KeyCode2 != KeyCode::None ||
	                     !m_Bindings.Axis1.Name.empty() || !m_Bindings.Axis2.Name.empty();
	if (!isBound)
	{
		// Empty nodes are not stored, and without a node the action would get its default binding back.
		node.AddString("m_KeyCode1", engine::KeyCodeName(KeyCode::None));
	}
	// `SaveKey` skips `None`, so it adds no second "m_KeyCode1" to the entry written above for an
	// unbound action.
	SaveKey(m_Bindings.KeyCode1, "m_KeyCode1", node);
	SaveKey(m_Bindings.KeyCode2, "m_KeyCode2", node);
	SaveAxis(m_Bindings.Axis1, AXIS_1, node);
	SaveAxis(m_Bindings.Axis2, AXIS_2, node);
}

std::string GameControlDescriptor::ToString() const
{
	// Shows the stored bindings, even while gamepads are disabled. An unbound axis leaves an empty
	// place after its comma.
	return std::string(engine::EnumName(m_Type)) + ":" + engine::KeyCodeName(m_Bindings.KeyCode1) + "," +
	       engine::KeyCodeName(m_Bindings.KeyCode2) + "," + m_Bindings.Axis1.Name + "," + m_Bindings.Axis2.Name;
}

} // namespace Settings
