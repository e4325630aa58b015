#pragma once

#include "game/hud/touch/Button.h"
#include "game/input/actions/InputDefs.h"

#include <string>

// The use button on the screen. Things in reach tell it what there is to do; while it is there, it takes the
// crosshair's place. A screen may be without one.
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

	// Seconds held, and needed, and what for.
	engine::Event<float, float, const std::string&> OnUseTimerChange;
	// Told at each look, also when nothing has changed.
	engine::Event<bool, const std::string&> OnUseButtonEnabledChange;

	static void SetTargetButtonState(UseButtonState inState, float inCurrentTime, float inMaxTime,
	                                 const std::string& inInteractionText);
	static void SetUseTimers(float inCurrent, float inMax, const std::string& inInteractionText);

	static void Describe(engine::TypeDescription& outType) { Button::Describe(outType); }
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;
	void HandleDestroyed() override;

private:
	void HandleButtonState();
	void OnUsingEnabledChanged(bool inIsEnabled);
	// What is held is read by the things themselves.
	void OnButtonPressed(const InputSystem::InputDefs::ButtonStateInfo&) {}

	static inline UseButtonUpdater* m_THIS = nullptr; // the one that is switched on

	UseButtonState m_ButtonState = UseButtonState::Disabled;
	std::string m_InteractionText;
	bool m_Usable = true; // the player may use things at all
};
