/*
 * Plays a one-shot or looping scale-and-fade on the image of its own object. Play starts a linear
 * tween that feeds Show with the elapsed part from 0 to 1, and the image is disabled again when
 * the tween completes or Stop ends it.
 */
#include "game/hud/status/ScreenEffect.h"

#include "engine/core/Fields.h"
#include "engine/maths/Scalar.h"
#include "engine/ui/Graphic.h"

namespace
{
const engine::Registration<ScreenEffect> SCREEN_EFFECT_REGISTRATION("ScreenEffect");
} // namespace

void ScreenEffect::Describe(engine::TypeDescription& outType)
{
	outType.Field("Seconds", &ScreenEffect::m_Seconds);
	outType.Field("StartScale", &ScreenEffect::m_StartScale);
	outType.Field("EndScale", &ScreenEffect::m_EndScale);
	outType.Field("IsLooping", &ScreenEffect::m_IsLooping);
}

void ScreenEffect::HandleCreated()
{
	m_Picture = GetComponent<engine::Graphic>();
	// Show multiplies this alpha, so it has to be read before the first Play overwrites it.
	m_Alpha = m_Picture->Alpha();
	if (!IsPlaying())
	{
		m_Picture->SetEnabled(false);
	}
}

void ScreenEffect::Play()
{
	if (!Holder().IsActive() || !m_Picture)
	{
		return;
	}
	m_Run.Stop();
	m_Picture->SetEnabled(true);
	Show(0.0f);
	m_Run = engine::Tween::Number(0.0f, 1.0f, static_cast<double>(m_Seconds), [this](float inPart) { Show(inPart); });
	m_Run.SetEase(engine::Ease::Linear).SetTarget(*this).SetLoops(m_IsLooping ? -1 : 1);
	m_Run.OnCompleted([this] { m_Picture->SetEnabled(false); });
}

void ScreenEffect::Stop()
{
	m_Run.Stop();
	if (m_Picture)
	{
		m_Picture->SetEnabled(false);
	}
}

void ScreenEffect::Show(float inPart)
{
	const float scale = engine::Lerp(m_StartScale, m_EndScale, engine::ApplyEase(engine::Ease::CubicOut, inPart));
	Holder().SetLocalScale({scale, scale, 1.0f});
	// The fade starts slowly: at half time, 1 - 0.5 * 0.5 still leaves 75% of the original alpha.
	m_Picture->SetAlpha(m_Alpha * (1.0f - inPart * inPart));
}
