/*
 * Sorts the game's controls into ordinary and double-tap holders, attaches touch buttons as they
 * register, and passes on the frame update. HandleCreated has to build the holders before a button
 * registers, because RegisterHUDControll only fills holders that it finds. Ordinary buttons are
 * updated first, since their pressed state decides whether the others get a turn.
 */
#include "game/hud/touch/ButtonManager.h"

#include "engine/core/ComponentType.h"
#include "game/hud/touch/Button.h"
#include "game/settings/controls/Controlls.h"

#include <algorithm>

using Action = Settings::ActionControlType;

namespace InputSystem
{

namespace
{

const engine::Registration<ButtonManager> BUTTON_MANAGER_REGISTRATION("ButtonManager");

bool IsDoubleTap(Action inType)
{
	return inType == Action::Turn180Left || inType == Action::Turn180Right;
}

} // namespace

void ButtonManager::HandleCreated()
{
	ComponentSingleton::HandleCreated();
	for (const Settings::GameControlDescriptor& control : Settings::Controlls::GameControls)
	{
		auto holder = std::make_unique<ButtonHolder>(control);
		(IsDoubleTap(holder->m_ButtonType) ? m_DoubleTapButtons : m_Buttons).push_back(std::move(holder));
	}
}

void ButtonManager::RegisterHUDControll(TouchControls::ButtonBase& inButton, Action inType)
{
	const Holders& holders = IsDoubleTap(inType) ? m_DoubleTapButtons : m_Buttons;
	const auto found = std::find_if(holders.begin(), holders.end(),
	                                [inType](const auto& inHolder) { return inHolder->m_ButtonType == inType; });
	// A button whose action has no holder is dropped silently and receives no updates from here.
	if (found != holders.end())
	{
		(*found)->m_Button = inButton;
	}
}

void ButtonManager::HandleUpdate()
{
	if (!Update(m_Buttons))
	{
		Update(m_DoubleTapButtons);
	}
}

bool ButtonManager::Update(const Holders& inHolders)
{
	bool isAnyPressed = false;
	for (const std::unique_ptr<ButtonHolder>& holder : inHolders)
	{
		// Holders store the base type, which may be empty or another kind of control. Both give
		// nullptr and are skipped.
		auto* button = dynamic_cast<TouchControls::Button*>(holder->m_Button.Get());
		if (button != nullptr && button->IsEnabled())
		{
			button->UpdateInternal();
			// Does not stop at the first pressed button, because the rest still have to process
			// their touches.
			isAnyPressed |= button->IsPressed();
		}
	}
	return isAnyPressed;
}

} // namespace InputSystem
