/*
 * Draws one coloured image over the screen and moves its colour towards a target at a constant
 * rate. The static functions find or create the instance and call StartFade, which stores the
 * target, the time left and the change per second. HandleLateUpdate then advances the colour frame
 * by frame and disables the component once the overlay is transparent. With m_AutoStart,
 * HandleStarted runs the same fade from the configured colours after a short wait.
 */
#include "game/presentation/cameras/ScreenFader.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiRect.h"

namespace
{

const engine::Registration<ScreenFader> SCREEN_FADER_REGISTRATION("ScreenFader");

// In front of all screens, including notices.
constexpr int CANVAS_ORDER = 2000;
// Skips the slow first frames of a scene.
constexpr int FRAMES_BEFORE_START = 5;

engine::Color Advance(const engine::Color& inFrom, const engine::Color& inDelta, float inSeconds)
{
	return {inFrom.R + inDelta.R * inSeconds, inFrom.G + inDelta.G * inSeconds, inFrom.B + inDelta.B * inSeconds,
	        inFrom.A + inDelta.A * inSeconds};
}

// Keeping the hue means that a fade to or from transparent changes opacity alone, without a shift
// through another colour.
engine::Color WithoutAlpha(const engine::Color& inColor)
{
	return {inColor.R, inColor.G, inColor.B, 0.0f};
}

} // namespace

ScreenFader& ScreenFader::CheckInstance()
{
	if (!m_THIS)
	{
		m_THIS = engine::SceneObject::Create("!ScreenFader").AddComponent<ScreenFader>();
	}
	return *m_THIS;
}

void ScreenFader::FadeIn(float inTime)
{
	ScreenFader& fader = CheckInstance();
	fader.StartFade(WithoutAlpha(fader.m_CurrentScreenOverlayColor), inTime);
}

void ScreenFader::FadeOutToColor(const engine::Color& inColor, float inTime)
{
	ScreenFader& fader = CheckInstance();
	// Equal colours mean that no fade is under way. The overlay then takes the new hue at alpha 0,
	// so that only its opacity rises. During a fade they differ, and the present colour is kept as
	// the start.
	if (fader.m_TargetColor == fader.m_CurrentScreenOverlayColor)
	{
		fader.SetScreenOverlayColor(WithoutAlpha(inColor));
	}
	fader.StartFade(inColor, inTime);
}

void ScreenFader::HandleCreated()
{
	engine::SceneObject& object = engine::SceneObject::Create("Overlay", &Holder());
	// A depth of 3 gives order 1997, behind a fader with depth 0 at 2000.
	object.AddComponent<engine::Canvas>().SetSortingOrder(CANVAS_ORDER - m_FadeGUIDepth);
	auto& overlay = object.AddComponent<engine::Image>();
	overlay.SetPointerTarget(false);
	// Transparent until a colour is set.
	overlay.SetColor({0.0f, 0.0f, 0.0f, 0.0f});
	m_Overlay = overlay;

	// Makes the two colours equal, so that a first FadeOutToColor sees an idle fader. The image
	// itself stays transparent.
	m_CurrentScreenOverlayColor = m_TargetColor;
	if (m_AutoStart)
	{
		SetScreenOverlayColor(m_StartingColor);
	}
	m_THIS = this;
}

void ScreenFader::HandleStarted()
{
	if (m_AutoStart)
	{
		StartTask(StartLater());
	}
}

engine::Task ScreenFader::StartLater()
{
	for (int i = 0; i < FRAMES_BEFORE_START; ++i)
	{
		co_await engine::NextFrame();
	}
	SetScreenOverlayColor(m_StartingColor);
	StartFade(m_TargetColor, m_FadeDuration);
}

void ScreenFader::HandleEnabled()
{
	m_Overlay->SetEnabled(true);
}

void ScreenFader::HandleDisabled()
{
	if (m_Overlay)
	{
		m_Overlay->SetEnabled(false);
	}
}

void ScreenFader::SetScreenOverlayColor(const engine::Color& inColor)
{
	m_CurrentScreenOverlayColor = inColor;
	m_Overlay->SetColor(inColor);
}

void ScreenFader::StartFade(const engine::Color& inTarget, float inTime)
{
	// HandleLateUpdate disables the component when the overlay is transparent, and a disabled one
	// has to be woken for a new fade.
	SetEnabled(true);
	m_FadeDuration = inTime;
	m_TargetColor = inTarget;
	m_SecondsLeft = inTime;
	// Applies the colour at once and avoids a division by zero below. m_SecondsLeft is not
	// positive here, so HandleLateUpdate sees no running fade.
	if (inTime <= 0.0f)
	{
		SetScreenOverlayColor(inTarget);
		return;
	}
	const engine::Color& current = m_CurrentScreenOverlayColor;
	// From alpha 1 to alpha 0 in 2 seconds gives -0.5 per second.
	m_DeltaColor = {(inTarget.R - current.R) / inTime, (inTarget.G - current.G) / inTime,
	                (inTarget.B - current.B) / inTime, (inTarget.A - current.A) / inTime};
}

void ScreenFader::StartFadeFrom(const engine::Color& inFrom, const engine::Color& inTarget, float inTime)
{
	SetScreenOverlayColor(inFrom);
	StartFade(inTarget, inTime);
}

void ScreenFader::HandleLateUpdate()
{
	// No fade is running if no seconds are left. With m_AutoStart, the starting colour stays until the fade begins.
	if (m_SecondsLeft > 0.0f)
	{
		// Ends by time, not by opacity, because both colours may be equally opaque.
		m_SecondsLeft -= engine::Time::Delta();
		if (m_SecondsLeft <= 1e-4f)
		{
			// Sets the exact target rather than a sum with rounding errors, because FadeOutToColor
			// compares the two colours for equality.
			SetScreenOverlayColor(m_TargetColor);
		}
		else
		{
			SetScreenOverlayColor(Advance(m_CurrentScreenOverlayColor, m_DeltaColor, engine::Time::Delta()));
		}
	}
	if (m_CurrentScreenOverlayColor.A <= 0.0f)
	{
		SetEnabled(false);
	}
}

void ScreenFader::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_FadeGUIDepth", &ScreenFader::m_FadeGUIDepth);
	outType.Field("m_StartingColor", &ScreenFader::m_StartingColor);
	outType.Field("m_TargetColor", &ScreenFader::m_TargetColor);
	outType.Field("m_FadeDuration", &ScreenFader::m_FadeDuration);
	outType.Field("m_AutoStart", &ScreenFader::m_AutoStart);
}
