/*
 * Detects a double tap by comparing a new touch with the time and positions that LatchFinger and
 * ResetButton stored for the last one, and places the turn buttons at the right edge.
 */
#include "game/hud/touch/TurnButtons.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Time.h"
#include "engine/render/Screen.h"
#include "engine/ui/UiRect.h"

using Settings::Controlls;

namespace InputSystem::TouchControls
{

namespace
{

const engine::Registration<TurnLeftButton> TURN_LEFT_BUTTON_REGISTRATION("TurnLeftButton");
const engine::Registration<TurnRightButton> TURN_RIGHT_BUTTON_REGISTRATION("TurnRightButton");

constexpr double DOUBLE_TAP_SECONDS = 0.25;
// 10 pixels on a screen 1024 pixels wide.
constexpr float MAX_DRIFT = 1.0f / 102.4f; // fraction of the screen width
constexpr float TURN_BUTTON_WIDTH = 512.0f;

} // namespace

void DoubleTapButton::LatchFinger(const engine::Touch& inTouch)
{
	if (!Controlls::m_FastTurn.Value())
	{
		return;
	}
	m_LastFingerId = inTouch.FingerId;
	const double now = engine::Time::Now();
	// Both still belong to the last tap, since m_TouchPosition is updated below. A swipe therefore
	// does not count as a first tap.
	const float drift = (m_TouchEndPosition - m_TouchPosition).Length();
	if (now - m_TimeStamp < DOUBLE_TAP_SECONDS && drift <= static_cast<float>(engine::Screen::Width()) * MAX_DRIFT)
	{
		m_IsPressed = true;
	}
	m_TouchPosition = inTouch.Position;
	m_TimeStamp = now;
}

void DoubleTapButton::ResetButton(const engine::Touch& inTouch)
{
	m_IsPressed = false;
	m_LastFingerId = -1;
	m_TouchEndPosition = inTouch.Position;
}

void DoubleTapButton::PlaceAtRight(float inX)
{
	if (!m_Button || Controlls::m_SwitchTouchSides.Value())
	{
		return;
	}
	// Anchors and pivot on the right edge make inX an offset from it: 0 is flush with the edge,
	// -512 leaves room for the other button.
	m_Button->SetAnchors({1.0f, 0.0f}, {1.0f, 1.0f});
	m_Button->SetPivot({1.0f, 0.5f});
	m_Button->SetAnchoredPosition({inX, m_Button->AnchoredPosition().Y});
}

void TurnLeftButton::HandleCreated()
{
	Button::HandleCreated();
	PlaceAtRight(-TURN_BUTTON_WIDTH);
}

void TurnRightButton::HandleCreated()
{
	Button::HandleCreated();
	PlaceAtRight(0.0f);
}

} // namespace InputSystem::TouchControls
