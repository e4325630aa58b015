/*
 * Finds the image of an action's touch button and makes it visible or invisible through alpha
 * alone, so no object is activated or deactivated here.
 */
#include "game/hud/status/TouchButtonLook.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/input/actions/InputManager.h"

engine::Image* TouchButtonLook::Find(Settings::ActionControlType inAction)
{
	InputSystem::InputManager* input = InputSystem::InputManager::Instance();
	// Any link from manager to holder to button may be missing. The null is passed along to the
	// result, so callers have to check it.
	const InputSystem::InputManager::ButtonHolder* holder = input != nullptr ? input->GetButton(inAction) : nullptr;
	const InputSystem::TouchControls::ButtonBase* button = holder != nullptr ? holder->m_Button.Get() : nullptr;
	return button != nullptr ? button->Holder().GetComponentInChildren<engine::Image>(true) : nullptr;
}

void TouchButtonLook::SetUsable(engine::Image& outPlate, bool inIsUsable)
{
	ButtonImageUtilities::SetButtonImageAlpha(outPlate, inIsUsable);
	// Includes the icon on the button.
	if (auto* group = outPlate.GetComponent<engine::CanvasGroup>())
	{
		group->SetAlpha(inIsUsable ? 1.0f : 0.0f);
	}
}

void ButtonImageUtilities::SetButtonImageAlpha(engine::Image& outImage, bool inCanUse)
{
	outImage.SetAlpha(inCanUse ? 0.4f : 0.0f);
}
