/*
 * Turns raw touches into the pressed state of one on-screen button. HandleCreated registers the
 * button with both managers, and SetupButton places it from the stored layout and derives the
 * touch zone from the result. From then on UpdateInternal latches one finger that begins inside
 * the zone and releases it when that finger lifts. Visibility needs two things, being shown and
 * being placed, and both ShowPicture and SetupButton lead to the same check.
 */
#include "game/hud/touch/Button.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiRect.h"
#include "game/hud/touch/ButtonManager.h"
#include "game/hud/touch/TouchLayout.h"
#include "game/input/actions/InputManager.h"
#include "game/menus/format/GUIConversions.h"

#include <algorithm>

using Settings::Controlls;

namespace InputSystem::TouchControls
{

void Button::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Button", &Button::m_Button);
	outType.Field("m_ActionControlType", &Button::m_ActionControlType);
}

void Button::HandleCreated()
{
	if (!m_Button)
	{
		engine::Log::Error("m_Button is null! " + Holder().Name());
		SetEnabled(false);
		return;
	}
	m_ButtonSceneObject = m_Button->Holder();
	// Descends through first children by at most two levels and stops earlier if there are none.
	// Without children, the object of m_Button itself is the visible part.
	for (int depth = 0; depth < 2 && !m_ButtonSceneObject->Children().empty(); ++depth)
	{
		m_ButtonSceneObject = m_ButtonSceneObject->Children().front();
	}
	// Stays hidden until SetupButton has placed it.
	m_ButtonSceneObject->SetActive(false);
	if (InputManager* input = InputManager::Instance())
	{
		input->RegisterHUDControll(*this, m_ActionControlType);
	}
	else
	{
		engine::Log::Warning("No InputManager Instance!");
	}
	if (ButtonManager* buttons = ButtonManager::Instance())
	{
		buttons->RegisterHUDControll(*this, m_ActionControlType);
	}
	else
	{
		engine::Log::Warning("No ButtonManager Instance!");
	}
}

void Button::HandleEnabled()
{
	ShowPicture(true);
	// May be called twice in a row, but must not register twice.
	m_ShootModeSubscription.End();
	m_ShootModeSubscription.Add(Controlls::m_ShootMode.OnValueChanged, this, &Button::OnShootModeValueChanged);
	OnShootModeValueChanged(Controlls::m_ShootMode.Value());
}

void Button::HandleDisabled()
{
	ShowPicture(false);
	m_ShootModeSubscription.End();
	// Releases the finger, so that a button hidden while held does not stay pressed.
	ResetButton();
}

void Button::ShowPicture(bool inIsShown)
{
	m_IsShown = inIsShown;
	if (m_ButtonSceneObject)
	{
		m_ButtonSceneObject->SetActive(m_IsShown && m_IsPlaced);
	}
}

void Button::OnShootModeValueChanged(Controlls::ShootMode inMode)
{
	m_3DTouchEnabled = inMode == Controlls::ShootMode::Touch3D;
}

// --- Position ---

void Button::SetupButton()
{
	if (m_Descriptor == nullptr)
	{
		m_Descriptor = Controlls::GetTouchControl(m_ActionControlType);
		if (m_Descriptor == nullptr)
		{
			engine::Log::Error("Can't find touch control for " + Holder().Name());
		}
		else
		{
			// Reached only once, because the descriptor is kept. Later changes to the layout come
			// back through this subscription and place the button again.
			m_Descriptor->OnChange.Add(this, &Button::TouchDescriptorOnChange);
		}
	}
	if (m_Descriptor != nullptr)
	{
		TouchLayout::Place(*m_Button, *m_Descriptor);
	}
	// Set even if no descriptor was found, so the button then appears where the scene has it.
	m_IsPlaced = true;
	ShowPicture(m_IsShown);
	ResetButton();
	// Has to follow the placing, because the zone is computed from the button's current rectangle.
	SetupTouchZone();
}

void Button::SetupTouchZone()
{
	m_RecomputedTouchZone = GUIConversions::GetScreenRectFrom(*m_Button);
}

// --- Touches ---

void Button::UpdateInternal()
{
	// Comes before the loop, so that a finger which begins in this same frame can be latched right
	// away.
	if (HasLostFinger())
	{
		ResetButton();
	}
	for (const engine::Touch& touch : engine::Input::Touches())
	{
		// A hidden button leaves the touch to the controls below.
		if (m_IsShown && m_RecomputedTouchZone.Contains(touch.Position))
		{
			Handle3DTouch(touch);
			// Only a free button accepts a finger, and only at the start of its touch. A second
			// finger, or one that slides in from outside, is ignored.
			if (touch.Phase == engine::TouchPhase::Began && m_LastFingerId == -1)
			{
				LatchFinger(touch);
			}
		}
		const bool isLifted = touch.Phase == engine::TouchPhase::Ended || touch.Phase == engine::TouchPhase::Canceled;
		// Checked outside the zone test, so the button is also released when its finger lifts
		// elsewhere or while it is hidden.
		if (touch.FingerId == m_LastFingerId && isLifted)
		{
			ResetButton(touch);
			return;
		}
	}
}

// Turn buttons are not updated while another button is held, so they may miss that their finger was lifted. Its ID may
// already belong to another finger.
bool Button::HasLostFinger() const
{
	const std::vector<engine::Touch>& touches = engine::Input::Touches();
	// If finger 3 is latched and the list has touch 3 in phase Began, that is a new touch with a
	// reused ID, so the old one counts as lost.
	return m_LastFingerId != -1 && std::none_of(touches.begin(), touches.end(), [this](const engine::Touch& inTouch) {
		       return inTouch.FingerId == m_LastFingerId && inTouch.Phase != engine::TouchPhase::Began;
	       });
}

void Button::ResetButton()
{
	m_IsPressed = false;
	m_LastFingerId = -1;
}

void Button::LatchFinger(const engine::Touch& inTouch)
{
	m_LastFingerId = inTouch.FingerId;
	m_IsPressed = true;
}

} // namespace InputSystem::TouchControls
