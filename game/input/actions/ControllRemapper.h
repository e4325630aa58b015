#pragma once

#include "engine/core/Component.h"
#include "engine/input/KeyCode.h"
#include "game/settings/controls/ActionControlType.h"

#include <array>
#include <map>
#include <string>

namespace engine
{
class Label;
}

namespace Settings
{
class GameControlDescriptor;
}

// Key rebinding for the first gamepad: the player selects an action, then presses the new button or axis. If another
// action was using it, that one gets the old binding. The buttons of its panel call its operations.
class ControllRemapper final : public engine::Component
{
public:
	// Whether it waits for a new binding. Other code must ignore gamepad buttons meanwhile.
	static bool IsWaitingForInput();
	// Returns the label of that button on most gamepads, or an empty string for other keys.
	static std::string NameOnGamepad(engine::KeyCode inKey);
	// Returns the label of one direction of a stick or trigger, such as "Joy1 Axis 10"; empty for the mouse.
	static std::string NameOnGamepad(const std::string& inAxis, int inMultiplier);

	void FireButtonRemap() { Remap(Action::Fire); }
	void ReloadButtonRemap() { Remap(Action::Reload); }
	void GrenadeButtonRemap() { Remap(Action::Explosion); }
	void JumpButtonRemap() { Remap(Action::Jump); }
	void SpecialAbilityButtonRemap() { Remap(Action::SpecialAbility); }
	void SwitchWeaponButtonRemap() { Remap(Action::SwitchWeaponNext); }
	void Aim() { Remap(Action::Aim); }
	void Turn180Left() { Remap(Action::Turn180Left); }
	void Turn180Right() { Remap(Action::Turn180Right); }
	void MoveForward() { Remap(Action::MoveForward); }
	void MoveBackward() { Remap(Action::MoveBackward); }
	void MoveLeft() { Remap(Action::MoveLeft); }
	void MoveRight() { Remap(Action::MoveRight); }
	void AimUp() { Remap(Action::AimUp); }
	void AimDown() { Remap(Action::AimDown); }
	void AimLeft() { Remap(Action::AimLeft); }
	void AimRight() { Remap(Action::AimRight); }
	// Restores the default bindings of this platform.
	void ResetButtons();

	void SetButtonsLabels();
	// Returns "Null" if there is no label.
	std::string FindButtonLabel(Settings::ActionControlType inAction) const;

	void HandleCreated() override;
	void HandleStarted() override { SetButtonsLabels(); }
	void HandleUpdate() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	using Action = Settings::ActionControlType;
	using ButtonsDescription = std::map<engine::KeyCode, std::string>;
	using AxesDescription = std::map<std::string, std::string>;

	void Remap(Action inAction);
	void SetMappingPanel();
	void ButtonSwap(engine::KeyCode inKeyCode);
	void AxisSwap(const std::string& inAxis, int inMultiplier);
	bool TakeButton();
	bool TakeAxis();
	std::string AxisLabel(const std::string& inAxis, int inMultiplier) const;
	void EndSwap(const std::string& inLabel);
	engine::Task MappingSuccessful();
	engine::Task MappingFail();
	void ClosePanel();

	engine::Ref<engine::SceneObject> m_MappingButtonsPanel; // visible while waiting, and a second longer
	engine::Ref<engine::SceneObject> m_LoadingIcon;
	engine::Ref<engine::SceneObject> m_TextSuccess;
	engine::Ref<engine::SceneObject> m_TextTimeOut;
	engine::Ref<engine::Label> m_InputButton; // the new binding

	engine::Ref<engine::Label> m_FireButton;
	engine::Ref<engine::Label> m_AimButton;
	engine::Ref<engine::Label> m_ReloadButton;
	engine::Ref<engine::Label> m_GrenadeButton;
	engine::Ref<engine::Label> m_JumpButton;
	engine::Ref<engine::Label> m_AbilityButton;
	engine::Ref<engine::Label> m_SwitchWeaponButton;
	engine::Ref<engine::Label> m_TurnLeftButton;
	engine::Ref<engine::Label> m_TurnRightButton;
	engine::Ref<engine::Label> m_MoveForwardStick;
	engine::Ref<engine::Label> m_MoveBackwardStick;
	engine::Ref<engine::Label> m_MoveLeftStick;
	engine::Ref<engine::Label> m_MoveRightStick;
	engine::Ref<engine::Label> m_AimUpStick;
	engine::Ref<engine::Label> m_AimDownStick;
	engine::Ref<engine::Label> m_AimLeftStick;
	engine::Ref<engine::Label> m_AimRightStick;

	static constexpr int AXES = 10;
	std::string m_AxisName = "Joy1 Axis ";
	ButtonsDescription m_ButtonsDescription;
	AxesDescription m_AxesDescription;

	bool m_WaitingForButton = false;
	double m_WaitTimeLimit = 0.0;
	std::int64_t m_FirstFrame = 0;       // ignores the press that has opened the panel
	std::array<float, AXES> m_Resting{}; // axis values when the panel opened
	Action m_CurrentType{};
	engine::Ref<engine::SceneObject> m_Selected; // selected again afterwards
};

// Locks the cursor in the window or unlocks it when L is pressed; Escape always unlocks it.
class CursorLock final : public engine::Component
{
public:
	void HandleUpdate() override;
	void HandleDestroyed() override { Lock(false); }

private:
	void Lock(bool inIsLocked);

	bool m_IsLocked = false;
};
