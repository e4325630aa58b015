#pragma once

#include "game/settings/controls/ActionControlType.h"
#include "game/settings/controls/GameControlDescriptor.h"
#include "game/settings/controls/TouchControlDescriptor.h"
#include "game/settings/options/SettingsBase.h"

#include <deque>
#include <string>

namespace Settings
{

// How the player steers: the control options, the layout of the on-screen controls, and the keys and gamepad
// buttons of every action.
class Controlls final : public SettingsBase
{
public:
	enum class ShootMode
	{
		Button = 0,   // with the on-screen fire button
		Touch3D = 1,  // by pressing hard on the look stick
		DoubleTap = 2 // by tapping twice on the look side
	};

	static constexpr const char* AssetPath = "Settings/";
	static constexpr const char* DefaultTouchAssetPath = "Settings/DefaultTouch";
	static constexpr const char* DefaultTouchBigScreenAssetPath = "Settings/DefaultTouchBigScreen";

	static inline Value<bool> m_GamepadConnected{false}; // not stored
	static inline Value<ShootMode> m_ShootMode{ShootMode::Button};
	static inline Value<float> m_AimSensitivity{0.5f};
	static inline Value<float> m_AimAcceleration{0.25f};
	static inline Value<float> m_AimSensitivityGamePad{0.5f};
	static inline Value<float> m_RunSensitivityGamePad{0.5f};
	static inline Value<float> m_AimSmoothing{0.25f};
	static inline Value<bool> m_AutoAim{true};
	static inline Value<bool> m_InvertVertical{false};
	static inline Value<bool> m_FastTurn{true};
	static inline Value<bool> m_FreePad{true};
	static inline Value<bool> m_ToggleAim{false}; // not stored
	static inline Value<bool> m_ToggleCrouch{true};
	static inline Value<bool> m_EnableControllers{true};
	static inline Value<bool> m_HapticFeedback{true};
	static inline Value<bool> m_SwitchTouchSides{true}; // the movement stick is on the left
	static inline Value<bool> m_Fire2Button{false};

	// The first eight game controls are the directions of moving and looking, in the order of `ActionControlType`.
	static std::deque<TouchControlDescriptor> TouchControls;
	static std::deque<GameControlDescriptor> GameControls;
	// None when the action has no such control.
	static TouchControlDescriptor* GetTouchControl(ActionControlType inType);
	static GameControlDescriptor* GetControl(ActionControlType inType);

	static engine::Event<const std::string&> OnJoystickConnected; // with its name
	static engine::Event<> OnJoystickDisconnected;

	// Once, by the settings manager: puts the default layout and the default bindings in force.
	static void Init();

	static void LoadDefaultTouchControls();
	static void LoadDefaultControls();
	static void LoadTouchControls(const DataParsing::DataNode& inNode);
	static bool LoadGameControls(const DataParsing::DataNode& inNode);
	static void SaveTouchControls(DataParsing::DataNode& outNode);
	static void SaveGameControls(DataParsing::DataNode& outNode);

	// Whether the bindings in force are the player's own.
	static bool ControlsChanged() { return s_ControlsChanged; }
	static void SetControlsChanged(bool inIsChanged) { s_ControlsChanged = inIsChanged; }

	// The resource with the default bindings for this platform and gamepad.
	static std::string GetJoystickProfile();
	// Looks which gamepad is plugged in; true when that has changed.
	static bool DetectJoystick();
	// Follows a change of the gamepad with its default bindings, unless the player has bindings of his own.
	static void JoystickUpdater();
	// Whether the player steers by one. On a phone that is plugged in, it takes the place of the buttons for thumbs; on
	// a desktop it may lie beside the keys, and must not change how the mouse turns.
	static bool UsesGamepad();
	static bool UsesTouch();
	// Keeps `m_GamepadConnected` as `UsesGamepad` says. On devices that never had a gamepad it stays as it is.
	static void CheckForGamepads();
	static bool JoystickConnected() { return s_JoystickConnected; }
	static const std::string& CurrentJoystickName() { return s_CurrentJoystickName; }

	void LoadSettings(const DataParsing::DataNode* inNode) override;
	void SaveSettings(DataParsing::DataNode* outNode) override;

private:
	static void ControllerEnableStateChanged(bool inIsEnabled);

	static inline bool s_ControlsChanged = false;
	static inline bool s_JoystickConnected = false;
	static inline std::string s_CurrentJoystickName;
};

} // namespace Settings
