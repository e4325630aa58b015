#include "game/hud/round/UseButtonUpdater.h"

#include "engine/core/Fields.h"
#include "game/hud/status/CrossUpdater.h"
#include "game/input/actions/InputManager.h"

using InputSystem::InputManager;

namespace
{
const engine::Registration<UseButtonUpdater> USE_BUTTON_REGISTRATION("UseButtonUpdater");
} // namespace

void UseButtonUpdater::SetTargetButtonState(UseButtonState inState, float inCurrentTime, float inMaxTime,
                                            const std::string& inInteractionText)
{
	if (m_THIS != nullptr)
	{
		m_THIS->m_ButtonState = inState;
		m_THIS->m_InteractionText = inInteractionText;
		m_THIS->HandleButtonState();
	}
	if (inState != UseButtonState::Disabled)
	{
		SetUseTimers(inCurrentTime, inMaxTime, inInteractionText);
	}
}

void UseButtonUpdater::SetUseTimers(float inCurrent, float inMax, const std::string& inInteractionText)
{
	if (m_THIS != nullptr)
	{
		m_THIS->OnUseTimerChange(inCurrent, inMax, inInteractionText);
	}
}

void UseButtonUpdater::HandleCreated()
{
	Button::HandleCreated();
	m_Usable = true;
	if (InputManager* input = InputManager::Instance())
	{
		input->RegisterForUsingEnabledEvents({this, &UseButtonUpdater::OnUsingEnabledChanged});
	}
}

void UseButtonUpdater::HandleEnabled()
{
	m_THIS = this;
	SetTargetButtonState(UseButtonState::Disabled, 0.0f, 0.0f, {});
	InputManager::ListenToButton(this, m_ActionControlType, &UseButtonUpdater::OnButtonPressed);
}

void UseButtonUpdater::HandleDisabled()
{
	m_THIS = m_THIS == this ? nullptr : m_THIS;
	// The interaction is no longer offered, so the crosshair returns.
	CrossUpdater::SetHidden(false);
}

void UseButtonUpdater::OnUsingEnabledChanged(bool inIsEnabled)
{
	m_Usable = inIsEnabled;
	HandleButtonState();
}

void UseButtonUpdater::HandleButtonState()
{
	const bool isOffered = m_ButtonState == UseButtonState::EnabledRed || m_ButtonState == UseButtonState::EnabledGreen;
	const bool isEnabled = isOffered && m_Usable;
	if (isEnabled)
	{
		Button::HandleEnabled();
	}
	else
	{
		Button::HandleDisabled();
		SetUseTimers(0.0f, 0.0f, {});
	}
	OnUseButtonEnabledChange(isEnabled, m_InteractionText);
	CrossUpdater::SetHidden(isEnabled);
}
