#pragma once

#include "game/hud/touch/Button.h"
#include "game/input/actions/InputDefs.h"

#include <string>

// Touch button for the use action. Objects in reach set its state. While it is enabled, it replaces the crosshair. A
// screen may have none.
class UseButtonUpdater final : public InputSystem::TouchControls::Button
{
public:
	enum class UseButtonState : int
	{
		Disabled = 0,
		EnabledRed = 1,
		EnabledGreen = 2,
		Hidden = 3
	};

	// Seconds held, seconds needed, and the text of the interaction.
	engine::Event<float, float, const std::string&> OnUseTimerChange;
	// Raised on each update, even if nothing has changed.
	engine::Event<bool, const std::string&> OnUseButtonEnabledChange;

	static void SetTargetButtonState(UseButtonState inState, float inCurrentTime, float inMaxTime,
	                                 const std::string& inInteractionText);
	static void SetUseTimers(float inCurrent, float inMax, const std::string& inInteractionText);

	static void Describe(engine::TypeDescription& outType) { Button::Describe(outType); }
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

private:
	void HandleButtonState();
	void OnUsingEnabledChanged(bool inIsEnabled);
	// The objects in reach read the button themselves.
	void OnButtonPressed(const InputSystem::InputDefs::ButtonStateInfo&) {}

	static inline UseButtonUpdater* m_THIS = nullptr; // the enabled one

	UseButtonState m_ButtonState = UseButtonState::Disabled;
	std::string m_InteractionText;
	bool m_Usable = true; // whether the player can use anything at all
};
