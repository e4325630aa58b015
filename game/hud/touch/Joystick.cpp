/*
 * Turns touches into a stick deflection for movement and into deltas for the view. Each frame,
 * HandleUpdate latches a finger that begins in the touch zone, then hands its positions to
 * HandlePositionChange until the finger is lifted or movement is locked. JoystickLeft and
 * JoystickRight keep the results in members that are read through their getters. A stick is free
 * while m_LastFingerId is -1, which ResetJoystick restores. SetTouchScreens has to run before
 * ComputeTouchZone, which converts its screen fractions to pixels.
 */
#include "game/hud/touch/Joystick.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/render/Screen.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiRect.h"
#include "game/hud/touch/TouchLayout.h"
#include "game/input/actions/InputManager.h"
#include "game/menus/format/GUIConversions.h"
#include "game/settings/options/GameSettings.h"

#include <algorithm>
#include <limits>

using engine::Vector2;
using Settings::Controlls;

namespace InputSystem::TouchControls
{

namespace
{

const engine::Registration<JoystickLeft> JOYSTICK_LEFT_REGISTRATION("JoystickLeft");
const engine::Registration<JoystickRight> JOYSTICK_RIGHT_REGISTRATION("JoystickRight");

constexpr float HARD_PRESS = 4.0f;
constexpr double SECOND_TAP_SECONDS = 0.25;
constexpr double MIN_SPECIAL_FIRE = 0.15;
constexpr double FADE_IN_SECONDS = 0.1;
constexpr double FADE_OUT_SECONDS = 0.3;
constexpr engine::Color OPAQUE_WHITE{1.0f, 1.0f, 1.0f, 1.0f};
// Has the same white as OPAQUE_WHITE, so a fade between them changes only the alpha.
constexpr engine::Color CLEAR_WHITE{1.0f, 1.0f, 1.0f, 0.0f};

} // namespace

// --- Joystick ---

void Joystick::HandleCreated()
{
	if (InputManager* input = InputManager::Instance())
	{
		input->RegisterHUDControll(*this, GetControllType());
	}
	else
	{
		engine::Log::Warning("No InputManager Instance!");
	}
}

void Joystick::SetupJoystick()
{
	ResetJoystick();
	ComputeTouchZone();
}

void Joystick::HandleEnabled()
{
	Listen(Controlls::m_ShootMode.OnValueChanged, &Joystick::OnShootingModeChanged);
	OnShootingModeChanged(Controlls::m_ShootMode.Value());
	ResetJoystick();
}

void Joystick::HandleDisabled()
{
	ResetJoystick();
}

void Joystick::OnShootingModeChanged(Controlls::ShootMode inMode)
{
	m_3DTouchEnabled = inMode == Controlls::ShootMode::Touch3D;
}

void Joystick::ComputeTouchZone()
{
	// On a 2000 x 1000 screen, the zone {0.5, 0, 0.5, 1} becomes {1000, 0, 1000, 1000}.
	const auto width = static_cast<float>(engine::Screen::Width());
	const auto height = static_cast<float>(engine::Screen::Height());
	m_RecomputedTouchZone = {m_TouchZone.X * width, m_TouchZone.Y * height, m_TouchZone.Width * width,
	                         m_TouchZone.Height * height};
}

void Joystick::HandleUpdate()
{
	InputManager* input = InputManager::Instance();
	if (input == nullptr || input->InputLocking() == nullptr)
	{
		return;
	}
	for (const engine::Touch& touch : engine::Input::Touches())
	{
		if (!input->InputLocking()->m_MovingEnabled.Value())
		{
			ResetJoystick();
			return;
		}
		// The zone matters only for latching and pressure. A finger that is already latched is
		// followed beyond its edge.
		if (m_RecomputedTouchZone.Contains(touch.Position))
		{
			Handle3DTouch(touch);
			if (touch.Phase == engine::TouchPhase::Began && m_LastFingerId == -1)
			{
				LatchFinger(touch);
			}
		}
		if (touch.FingerId != m_LastFingerId)
		{
			continue;
		}
		if (touch.Phase == engine::TouchPhase::Ended || touch.Phase == engine::TouchPhase::Canceled)
		{
			ResetJoystick();
			return;
		}
		// A finger latched in this pass gets here too, with a delta of zero, because LatchFinger
		// has just stored its position.
		HandlePositionChange(touch.FingerId, touch.Phase, touch.Position, touch.Position - m_PreviousTouchPosition);
		m_PreviousTouchPosition = touch.Position;
	}
}

void Joystick::LatchFinger(const engine::Touch& inTouch)
{
	m_LastFingerId = inTouch.FingerId;
	m_PreviousTouchPosition = inTouch.Position;
}

void Joystick::Handle3DTouch(const engine::Touch& inTouch)
{
	const bool isHard = inTouch.Pressure >= HARD_PRESS;
	if (m_3DTouchEnabled && isHard != m_Is3DTouchRunning)
	{
		HandleSpecialShooting(isHard);
		m_Is3DTouchRunning = isHard;
	}
}

// --- Movement ---

void JoystickLeft::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_JoystickTransformBackground", &JoystickLeft::m_JoystickTransformBackground);
	outType.Field("m_JoystickTransformForeground", &JoystickLeft::m_JoystickTransformForeground);
	outType.Field("m_JoystickImageBackground", &JoystickLeft::m_JoystickImageBackground);
	outType.Field("m_JoystickImageForeground", &JoystickLeft::m_JoystickImageForeground);
}

void JoystickLeft::HandleCreated()
{
	Joystick::HandleCreated();
	Controlls::m_FreePad.OnValueChanged.Add(this, &JoystickLeft::FreePadOnValueChanged);
	m_IsFreePad = Controlls::m_FreePad.Value();
	SetTouchScreens();
}

void JoystickLeft::HandleStarted()
{
	SetupJoystick();
	// Read only after SetupJoystick, which may place the ring's parent by the player's layout and
	// so move the ring.
	m_JoystickOriginalPosition = m_JoystickTransformBackground->Holder().Position();
}

void JoystickLeft::HandleEnabled()
{
	// Set before the base call, because that resets the stick, and ResetJoystick starts a fade
	// only while this is true.
	m_IsEnabled = true;
	Joystick::HandleEnabled();
	EnableImages(true);
}

void JoystickLeft::HandleDisabled()
{
	// Cleared first, so that the reset in the base call starts no fade on images about to be
	// disabled.
	m_IsEnabled = false;
	Joystick::HandleDisabled();
	EnableImages(false);
}

void JoystickLeft::EnableImages(bool inIsEnabled)
{
	for (const engine::Ref<engine::Image>& image : {m_JoystickImageBackground, m_JoystickImageForeground})
	{
		if (image)
		{
			image->SetEnabled(inIsEnabled);
		}
	}
}

void JoystickLeft::SetTouchScreens()
{
	m_TouchZone = {Controlls::m_SwitchTouchSides.Value() ? 0.0f : 0.5f, 0.0f, 0.5f, 1.0f};
}

void JoystickLeft::SetupJoystick()
{
	// Looked up once. TouchDescriptorOnChange calls this method again, and without the check each
	// change would add another listener.
	if (m_Descriptor == nullptr)
	{
		m_Descriptor = Controlls::GetTouchControl(Settings::ActionControlType::MoveJoystick);
		if (m_Descriptor == nullptr)
		{
			engine::Log::Error("Can't find touch control for " + Holder().Name());
		}
		else
		{
			m_Descriptor->OnChange.Add(this, &JoystickLeft::TouchDescriptorOnChange);
		}
	}
	engine::SceneObject* around = m_JoystickTransformBackground->Holder().Parent();
	if (m_Descriptor != nullptr && around != nullptr)
	{
		if (engine::UiRect* rect = engine::UiRect::Find(*around))
		{
			TouchLayout::Place(*rect, *m_Descriptor);
		}
	}
	ResetJoystick();
	ComputeTouchZone();
}

void JoystickLeft::FreePadOnValueChanged(bool inIsFree)
{
	m_IsFreePad = inIsFree;
	// ComputeTouchZone measures the ring where it stands, so the ring first goes back to its
	// original place.
	m_JoystickTransformBackground->Holder().SetPosition(m_JoystickOriginalPosition);
	ComputeTouchZone();
	ResetJoystick();
	// With a fixed pad, ResetJoystick may have moved the ring to the start position of the last
	// touch.
	m_JoystickTransformBackground->Holder().SetPosition(m_JoystickOriginalPosition);
}

void JoystickLeft::ComputeTouchZone()
{
	const engine::Rect ring = GUIConversions::GetScreenRectFrom(*m_JoystickTransformBackground);
	if (m_IsFreePad)
	{
		Joystick::ComputeTouchZone();
	}
	else
	{
		m_RecomputedTouchZone = ring;
	}
	m_JoystickImageHalfSize = {ring.Width * 0.5f, ring.Height * 0.5f};
}

void JoystickLeft::LatchFinger(const engine::Touch& inTouch)
{
	Joystick::LatchFinger(inTouch);
	// Deflection is measured from here. A free pad starts at zero under the finger; a fixed one is
	// deflected at once if the finger lands off centre.
	m_StartPosition = m_IsFreePad ? inTouch.Position : m_RecomputedTouchZone.Center();
	if (m_IsFreePad)
	{
		SetColor(OPAQUE_WHITE, FADE_IN_SECONDS);
	}
}

void JoystickLeft::HandlePositionChange(int, engine::TouchPhase, Vector2 inPosition, Vector2)
{
	ComputeAndMoveJoystick(inPosition);
}

void JoystickLeft::ComputeAndMoveJoystick(Vector2 inPosition)
{
	// Deflection is in units of the ring's half width and is cut to length 1. With a half width of
	// 100 pixels, an offset of (30, 40) gives (0.3, 0.4), while (300, 400) gives (3, 4) with
	// length 5 and ends as (0.6, 0.8). A width of zero gives no deflection instead of a division
	// by zero.
	const float halfSize = m_JoystickImageHalfSize.X;
	const Vector2 deflection = halfSize > 0.0f ? (inPosition - m_StartPosition) / halfSize : Vector2();
	m_Position = deflection.Length() > 1.0f ? deflection / deflection.Length() : deflection;
	MoveWithJoystick(m_StartPosition + m_Position * halfSize);
}

void JoystickLeft::MoveWithJoystick(Vector2 inKnob)
{
	GUIConversions::SetScreenPosition(*m_JoystickTransformBackground, m_StartPosition);
	GUIConversions::SetScreenPosition(*m_JoystickTransformForeground, inKnob);
}

void JoystickLeft::ResetJoystick()
{
	m_LastFingerId = -1;
	m_Position = {};
	// A zero start means that no finger has been latched yet. Otherwise, passing the start itself
	// gives zero deflection and puts the knob back in the middle.
	if (!m_IsFreePad && m_StartPosition != Vector2())
	{
		ComputeAndMoveJoystick(m_StartPosition);
	}
	if (m_IsEnabled)
	{
		SetColor(m_IsFreePad ? CLEAR_WHITE : OPAQUE_WHITE, FADE_OUT_SECONDS);
	}
}

void JoystickLeft::SetColor(const engine::Color& inColor, double inDuration)
{
	// Ends a fade that is still running, so that two tweens do not write to the same images. The
	// new one starts from the current colour, without a jump.
	m_ColorTween.Stop();
	m_ColorTween = engine::Tween::Colors(m_JoystickImageBackground->Color(), inColor, inDuration,
	                                     [this](const engine::Color& inNow) {
		                                     m_JoystickImageBackground->SetColor(inNow);
		                                     m_JoystickImageForeground->SetColor(inNow);
	                                     })
	                   .SetTarget(*this);
}

// --- View ---

void JoystickRight::HandleCreated()
{
	Joystick::HandleCreated();
	m_ScreenAspect = engine::Screen::Aspect();
	if (InputManager* input = InputManager::Instance())
	{
		input->RegisterForShootingEnabledEvents({this, &JoystickRight::ShootingEnabledOnValueChanged});
	}
	SetTouchScreens();
}

void JoystickRight::SetTouchScreens()
{
	m_TouchZone = {Controlls::m_SwitchTouchSides.Value() ? 0.5f : 0.0f, 0.0f, 0.5f, 1.0f};
}

void JoystickRight::ShootingEnabledOnValueChanged(bool inIsEnabled)
{
	if (!inIsEnabled)
	{
		ResetJoystick();
	}
}

void JoystickRight::ResetJoystick()
{
	m_LastFingerId = -1;
	// Otherwise DeltaPosition would go on returning the last movement after the finger is lifted.
	m_DeltaPosition = {};
	HandleSpecialShooting(false);
}

void JoystickRight::LatchFinger(const engine::Touch& inTouch)
{
	Joystick::LatchFinger(inTouch);
	const double now = engine::Time::Now();
	// The time of the previous latch is still stored here. With automatic fire, taps at 10.0 and
	// 10.2 seconds are 0.2 apart and start special fire, which lasts until ResetJoystick.
	if (!m_3DTouchEnabled && now - m_LastLatchTimestamp < SECOND_TAP_SECONDS)
	{
		HandleSpecialShooting(true);
	}
	m_LastLatchTimestamp = now;
}

void JoystickRight::HandlePositionChange(int, engine::TouchPhase, Vector2, Vector2 inDelta)
{
	// Replaces the last delta rather than adding to it. With an aspect of 2, a move of 20 pixels
	// gives 0.02 across but 0.01 up or down.
	m_DeltaPosition = {inDelta.X * SENSITIVITY_MULTIPLIER * m_ScreenAspect, inDelta.Y * SENSITIVITY_MULTIPLIER};
}

bool JoystickRight::IsDoingSpecialAction() const
{
	return m_SpecialFireTimeStamp > engine::Time::Now();
}

void JoystickRight::HandleSpecialShooting(bool inWants)
{
	if (!Settings::GameSettings::AutoFire())
	{
		return;
	}
	if (inWants)
	{
		// The clock never reaches this value, so the action lasts until a call with false ends it.
		m_SpecialFireTimeStamp = std::numeric_limits<double>::max();
	}
	else
	{
		m_SpecialFireTimeStamp = IsDoingSpecialAction() ? GetSpecialActionTimeStamp() : -1.0;
	}
}

// Always in the past, so that firing ends immediately.
double JoystickRight::GetSpecialActionTimeStamp() const
{
	return std::min(m_LastLatchTimestamp + MIN_SPECIAL_FIRE, engine::Time::Now()) - 0.001;
}

} // namespace InputSystem::TouchControls
