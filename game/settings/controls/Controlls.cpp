#include "game/settings/controls/Controlls.h"

#include "game/settings/options/SettingsDataAccess.h"
#include "game/settings/options/SettingsValues.h"

#include "engine/core/Device.h"
#include "engine/core/EnumNames.h"
#include "engine/input/Input.h"

#include <algorithm>

namespace Settings
{

engine::Event<const std::string&> Controlls::OnJoystickConnected;
engine::Event<> Controlls::OnJoystickDisconnected;

namespace
{

template <class Visit>
void VisitStored(Visit inVisit)
{
	inVisit(Controlls::m_ShootMode, "m_ShootMode");
	inVisit(Controlls::m_AimSensitivity, "m_AimSensitivity");
	inVisit(Controlls::m_AimAcceleration, "m_AimAcceleration");
	inVisit(Controlls::m_AimSensitivityGamePad, "m_AimSensitivityGamePad");
	inVisit(Controlls::m_RunSensitivityGamePad, "m_RunSensitivityGamePad");
	inVisit(Controlls::m_AimSmoothing, "m_AimSmoothing");
	inVisit(Controlls::m_InvertVertical, "m_InvertVertical");
	inVisit(Controlls::m_FastTurn, "m_FastTurn");
	inVisit(Controlls::m_FreePad, "m_FreePad");
	inVisit(Controlls::m_ToggleCrouch, "m_ToggleCrouch");
	inVisit(Controlls::m_EnableControllers, "m_EnableControllers");
	inVisit(Controlls::m_HapticFeedback, "m_HapticFeedback");
	inVisit(Controlls::m_AutoAim, "m_AutoAim");
	inVisit(Controlls::m_SwitchTouchSides, "m_SwitchTouch"); // name in players' existing files
	inVisit(Controlls::m_Fire2Button, "m_Fire2Button");
}

// Default bindings by a part of the gamepad's name; the first match counts.
struct JoystickProfile
{
	std::string_view NamePart;
	std::string_view Resource;
};
constexpr JoystickProfile JOYSTICK_PROFILES[] = {
    {"Default", "DefaultControls"},
    {"DefaultPC", "DefaultPC"},
    {"NVIDIA Corporation NVIDIA Controller", "NvidiaControls"},
    {"IOS", "IosControls"},
};

template <class Descriptor>
Descriptor* Find(std::deque<Descriptor>& inControls, ActionControlType inType)
{
	const auto found = std::find_if(inControls.begin(), inControls.end(),
	                                [inType](const Descriptor& inControl) { return inControl.Type() == inType; });
	return found != inControls.end() ? &*found : nullptr;
}

} // namespace

TouchControlDescriptor* Controlls::GetTouchControl(ActionControlType inType)
{
	return Find(TouchControls, inType);
}

GameControlDescriptor* Controlls::GetControl(ActionControlType inType)
{
	return Find(GameControls, inType);
}

void Controlls::Init()
{
	m_EnableControllers.OnValueChanged.Add(&Controlls::ControllerEnableStateChanged);
	LoadDefaultTouchControls();
	LoadDefaultControls();
}

void Controlls::ControllerEnableStateChanged(bool inIsEnabled)
{
	engine::Log::Information(std::string("Controllers state set to ") + (inIsEnabled ? "True" : "False"));
	// The controls now return other bindings, although the stored ones are unchanged.
	for (const GameControlDescriptor& control : GameControls)
	{
		control.FireValueChanged();
	}
}

void Controlls::LoadDefaultTouchControls()
{
	const char* path = TouchControlDescriptor::IsBigScreen() ? DefaultTouchBigScreenAssetPath : DefaultTouchAssetPath;
	if (const std::optional<DataParsing::DataNode> defaults = SettingsDataAccess::LoadAsset(path))
	{
		LoadTouchControls(*defaults);
	}
}

void Controlls::LoadDefaultControls()
{
	if (const std::optional<DataParsing::DataNode> defaults =
	        SettingsDataAccess::LoadAsset(AssetPath + GetJoystickProfile()))
	{
		LoadGameControls(*defaults);
	}
	SetControlsChanged(false);
}

void Controlls::LoadTouchControls(const DataParsing::DataNode& inNode)
{
	const DataParsing::DataNode* node = inNode.FindNode("TouchControls");
	if (node == nullptr)
	{
		engine::Log::Warning("Can't find TouchControls node!");
		return;
	}
	for (const DataParsing::DataNode& child : *node)
	{
		const std::string name = child.Name.value_or("");
		const std::optional<ActionControlType> type = engine::EnumFromName<ActionControlType>(name);
		if (!type)
		{
			engine::Log::Warning("Unknown touch control type " + name);
		}
		else if (TouchControlDescriptor* control = GetTouchControl(*type))
		{
			control->LoadSettings(child);
		}
	}
}

bool Controlls::LoadGameControls(const DataParsing::DataNode& inNode)
{
	const DataParsing::DataNode* node = inNode.FindNode("GameControls");
	if (node == nullptr)
	{
		engine::Log::Error("Can't find GameControls node!");
		return false;
	}
	for (const DataParsing::DataNode& child : *node)
	{
		const std::string name = child.Name.value_or("");
		const std::optional<ActionControlType> type = engine::EnumFromName<ActionControlType>(name);
		if (!type)
		{
			engine::Log::Error("Unknown game control type " + name);
		}
		else if (GameControlDescriptor* control = GetControl(*type))
		{
			control->LoadSettings(child);
		}
		else
		{
			engine::Log::Error("Valid but unsupported touch control type " + name);
		}
	}
	return true;
}

void Controlls::SaveTouchControls(DataParsing::DataNode& outNode)
{
	DataParsing::DataNode& node = outNode.AddNode("TouchControls");
	for (const TouchControlDescriptor& control : TouchControls)
	{
		control.SaveSettings(node);
	}
}

void Controlls::SaveGameControls(DataParsing::DataNode& outNode)
{
	DataParsing::DataNode& node = outNode.AddNode("GameControls");
	for (const GameControlDescriptor& control : GameControls)
	{
		control.SaveSettings(node);
	}
}

void Controlls::LoadSettings(const DataParsing::DataNode* inNode)
{
	if (inNode != nullptr)
	{
		VisitStored(Loader(inNode));
		LoadTouchControls(*inNode);
		SetControlsChanged(LoadGameControls(*inNode));
	}
}

void Controlls::SaveSettings(DataParsing::DataNode* outNode)
{
	if (outNode != nullptr)
	{
		VisitStored(Saver(outNode));
		SaveTouchControls(*outNode);
		SaveGameControls(*outNode);
	}
}

std::string Controlls::GetJoystickProfile()
{
	DetectJoystick();
	if (engine::Device::Facts().Platform == engine::Platform::Ios)
	{
		return "IosControls";
	}
	// Desktops ignore the gamepad here, because they have a mouse as well.
	if (s_JoystickConnected && (engine::Device::IsMobile() || engine::Device::IsConsole()))
	{
		for (const JoystickProfile& profile : JOYSTICK_PROFILES)
		{
			if (s_CurrentJoystickName.find(profile.NamePart) != std::string::npos)
			{
				return std::string(profile.Resource);
			}
		}
	}
	return engine::Device::IsMobile() ? "DefaultControls" : "DefaultControlsPC";
}

bool Controlls::DetectJoystick()
{
	const std::vector<std::string>& names = engine::Input::GamepadNames();
	const std::string name = names.empty() ? "" : names.front();
	if (s_JoystickConnected ? name == s_CurrentJoystickName : name.empty())
	{
		return false;
	}
	s_JoystickConnected = !name.empty();
	if (s_JoystickConnected)
	{
		s_CurrentJoystickName = name;
		OnJoystickConnected(name);
	}
	else
	{
		OnJoystickDisconnected();
	}
	return true;
}

void Controlls::JoystickUpdater()
{
	if (!s_ControlsChanged && DetectJoystick() && !s_ControlsChanged)
	{
		LoadDefaultControls();
	}
}

bool Controlls::UsesGamepad()
{
	const std::vector<std::string>& names = engine::Input::GamepadNames();
	return engine::Device::IsMobile()
	           ? std::any_of(names.begin(), names.end(), [](const std::string& inName) { return !inName.empty(); })
	           : engine::Input::UsesGamepad();
}

bool Controlls::UsesTouch()
{
	return engine::Device::IsMobile() && !UsesGamepad();
}

void Controlls::CheckForGamepads()
{
	if (!engine::Input::GamepadNames().empty())
	{
		m_GamepadConnected.SetValue(UsesGamepad());
	}
}

} // namespace Settings
