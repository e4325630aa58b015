#pragma once

#include "game/settings/controls/ActionControlType.h"
#include "game/settings/controls/GameControlDescriptor.h"
#include "game/settings/controls/TouchControlDescriptor.h"
#include "game/settings/options/SettingsBase.h"

#include <deque>
#include <string>

namespace Settings
{

// Control settings: options, the layout of the on-screen controls, and the key and gamepad bindings of every action.
class Controlls final : public SettingsBase
{
public:
	enum class ShootMode
	{
		Button = 0,   // fires with the on-screen button
		Touch3D = 1,  // fires when the look stick is pressed hard
		DoubleTap = 2 // fires after a double tap on the look side
	};

	static constexpr const char* AssetPath = "Settings/";
	static constexpr const char* DefaultTouchAssetPath = "Settings/DefaultTouch";
	static constexpr const char* DefaultTouchBigScreenAssetPath = "Settings/DefaultTouchBigScreen";

	static inline Value<bool> m_GamepadConnected{false}; // on desktops: in use; not stored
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
	// Return nullptr if the action has no such control.
	static TouchControlDescriptor* GetTouchControl(ActionControlType inType);
	static GameControlDescriptor* GetControl(ActionControlType inType);

	static engine::Event<const std::string&> OnJoystickConnected; // the gamepad's name
	static engine::Event<> OnJoystickDisconnected;

	// Called once by the settings manager: loads the default layout and the default bindings.
	static void Init();

	static void LoadDefaultTouchControls();
	static void LoadDefaultControls();
	static void LoadTouchControls(const DataParsing::DataNode& inNode);
	static bool LoadGameControls(const DataParsing::DataNode& inNode);
	static void SaveTouchControls(DataParsing::DataNode& outNode);
	static void SaveGameControls(DataParsing::DataNode& outNode);

	// Whether the bindings are the player's own, not defaults.
	static void SetControlsChanged(bool inIsChanged) { s_ControlsChanged = inIsChanged; }

	// Resource name of the default bindings for this platform and gamepad.
	static std::string GetJoystickProfile();
	// Checks which gamepad is connected. Returns true if that has changed.
	static bool DetectJoystick();
	// Loads the default bindings of a newly connected gamepad, unless the player has their own.
	static void JoystickUpdater();
	// Whether the player uses a gamepad. On phones, a connected one replaces the touch controls. On desktops it may be
	// connected but unused, and then must not affect how the mouse turns.
	static bool UsesGamepad();
	static bool UsesTouch();
	// Updates `m_GamepadConnected` from `UsesGamepad`. Does nothing on devices that never had a gamepad.
	static void CheckForGamepads();

	void LoadSettings(const DataParsing::DataNode* inNode) override;
	void SaveSettings(DataParsing::DataNode* outNode) override;

	// --- Not called yet ---
	static bool ControlsChanged() { return s_ControlsChanged; }
	static bool JoystickConnected() { return s_JoystickConnected; }
	static const std::string& CurrentJoystickName() { return s_CurrentJoystickName; }

private:
	static void ControllerEnableStateChanged(bool inIsEnabled);

	static inline bool s_ControlsChanged = false;
	static inline bool s_JoystickConnected = false;
	static inline std::string s_CurrentJoystickName;
};

} // namespace Settings
