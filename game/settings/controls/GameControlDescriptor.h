#pragma once

#include "game/settings/controls/ActionControlType.h"

#include "engine/core/Event.h"
#include "engine/input/KeyCode.h"

#include <string>

namespace DataParsing
{
class DataNode;
}

namespace Settings
{

// An axis of the input layer; the action is pressed while its value times the multiplier is above 0.
struct AxisBinding
{
	std::string Name{}; // empty: not bound
	int Multiplier = 0;
	// Only kept for the settings file: the input layer applies the dead zone.
	float DeadZone = 0.05f;
	float Sensitivity = 1.0f;
};

// Up to two keys and two axes for the same action.
struct ControlBindings
{
	engine::KeyCode KeyCode1 = engine::KeyCode::None;
	engine::KeyCode KeyCode2 = engine::KeyCode::None;
	AxisBinding Axis1{};
	AxisBinding Axis2{};
};

// Key and axis bindings of an action. While gamepads are disabled, their bindings read as empty.
class GameControlDescriptor
{
public:
	using GameControlDelegate = engine::Callback<void(const GameControlDescriptor&)>;

	engine::Event<const GameControlDescriptor&> OnChange;

	GameControlDescriptor(ActionControlType inType, std::string inLocalizedName, std::string inLocalizedGroup,
	                      ControlBindings inBindings = {}, bool inIsHiddenFromConfig = false);
	GameControlDescriptor(const GameControlDescriptor&) = delete;
	GameControlDescriptor& operator=(const GameControlDescriptor&) = delete;

	ActionControlType Type() const { return m_Type; }
	const std::string& LocalizedName() const { return m_LocalizedName; }
	bool IsHiddenFromConfig() const { return m_HiddenFromConfig; }

	engine::KeyCode KeyCode1() const { return CheckKeyCodeForEnabledController(m_Bindings.KeyCode1); }
	engine::KeyCode KeyCode2() const { return CheckKeyCodeForEnabledController(m_Bindings.KeyCode2); }
	const std::string& JoyStickAxis1() const { return ReturnAxisIfControllerEnabled(m_Bindings.Axis1.Name); }
	const std::string& JoyStickAxis2() const { return ReturnAxisIfControllerEnabled(m_Bindings.Axis2.Name); }
	int JoyStickAxisMultiplier1() const { return m_Bindings.Axis1.Multiplier; }
	int JoyStickAxisMultiplier2() const { return m_Bindings.Axis2.Multiplier; }
	// The stored bindings, even while gamepads are disabled.
	const ControlBindings& Stored() const { return m_Bindings; }

	// Each raises `OnChange`.
	void SetKeyCode1(engine::KeyCode inKeyCode);
	void SetJoyStickAxis1(std::string inName);
	void SetJoyStickAxisMultiplier1(int inMultiplier);
	void FireValueChanged() const { OnChange(*this); }

	// On consoles, drops mouse buttons and accepts any gamepad.
	static engine::KeyCode TranslateCode(engine::KeyCode inKeyCode);
	static engine::KeyCode CheckKeyCodeForEnabledController(engine::KeyCode inKeyCode);
	static const std::string& ReturnAxisIfControllerEnabled(const std::string& inAxis);

	// Replaces all bindings; those that the node lacks are removed.
	void LoadSettings(const DataParsing::DataNode& inNode);
	void SaveSettings(DataParsing::DataNode& outParent) const;
	std::string ToString() const;

	// --- Not called yet ---
	const std::string& LocalizedGroup() const { return m_LocalizedGroup; }
	void SetKeyCode2(engine::KeyCode inKeyCode);
	void SetJoyStickAxis2(std::string inName);
	void SetJoyStickAxisMultiplier2(int inMultiplier);

private:
	template <class Value>
	void Change(Value& outStored, Value inValue);

	std::string m_LocalizedName;
	std::string m_LocalizedGroup;
	ActionControlType m_Type;
	bool m_HiddenFromConfig;
	ControlBindings m_Bindings;
};

} // namespace Settings
