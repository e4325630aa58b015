/*
 * Runs the bubble through two phases that follow the component's enabled state. Enabling starts
 * particles and hum at once, arcs after one second and the growth after two. Disabling stops all
 * that and, if the object itself is still active, fades the colours, plays a single sound and
 * hides the bubble. Delayed steps are tasks that carry a number, and they act only if m_TaskID
 * still has that number when they wake up.
 */
#include "unused/ai/spawning/TeleportBubble.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/render/Material.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Renderer.h"
#include "unused/fx/weapons/ElectricArc.h"

#include <stdexcept>

using engine::Color;
using engine::Tween;
using engine::Vector3;

namespace
{

const engine::Registration<TeleportBubble> TELEPORT_BUBBLE("TeleportBubble");

constexpr float SWELLS_AFTER = 2.0f;
constexpr float SWELLING_SECONDS = 0.5f;
constexpr float SMALLEST = 0.01f;
constexpr float HIDDEN_SCALE = 0.001f;
constexpr float HUM_SECONDS = 1.0f;
constexpr float ARCS_AFTER = 1.0f;
constexpr float FADE_SECONDS = 1.0f;
constexpr float HIDDEN_AFTER = 2.0f;
constexpr Color WHITE{1.0f, 1.0f, 1.0f, 1.0f};
constexpr Color NOTHING{0.0f, 0.0f, 0.0f, 0.0f};

// The identifiers are created on the first call and then shared by reading and writing, so index i
// means the same colour in both.
const std::array<engine::PropertyId, 3>& ColorIds()
{
	static const std::array<engine::PropertyId, 3> s_Ids{"_Color", "_Color2", "_Color3"};
	return s_Ids;
}

} // namespace

void TeleportBubble::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_BubbleTransform", &TeleportBubble::m_BubbleTransform);
	outType.Field("m_ParticleSystem", &TeleportBubble::m_ParticleSystem);
	outType.Field("m_AudioSourceLoop", &TeleportBubble::m_AudioSourceLoop);
	outType.Field("m_AudioSourceShot", &TeleportBubble::m_AudioSourceShot);
	outType.Field("m_ElectricEffectArea", &TeleportBubble::m_ElectricEffectArea);
}

void TeleportBubble::HandleCreated()
{
	if (!m_BubbleTransform || !m_ParticleSystem || !m_AudioSourceLoop || !m_AudioSourceShot || !m_ElectricEffectArea)
	{
		SetEnabled(false);
		throw std::runtime_error("[" + Holder().Name() +
		                         "]: a transform, particle system or audio source of the bubble is not set");
	}
	// Scale and colours have to be read before the bubble is shrunk below, as they are the values
	// that each later activation returns to.
	m_OriginalScale = m_BubbleTransform->LocalScale();
	auto* renderer = m_BubbleTransform->GetComponent<engine::Renderer>();
	m_BubbleMaterial = renderer != nullptr ? renderer->MaterialInstance() : nullptr;
	for (std::size_t i = 0; i < m_OriginalColors.size() && m_BubbleMaterial != nullptr; ++i)
	{
		m_OriginalColors[i] = m_BubbleMaterial->GetColor(ColorIds()[i]);
	}
	StopEverything();
	m_BubbleTransform->SetActive(false);
	m_BubbleTransform->SetLocalScale(Vector3::One() * HIDDEN_SCALE);
}

void TeleportBubble::StopEverything()
{
	// Outdates a waiting ShowArcs or HideBubble, which can't be stopped directly.
	++m_TaskID;
	m_ParticleSystem->Stop();
	m_AudioSourceLoop->Stop();
	m_AudioSourceLoop->SetVolume(0.0f);
	m_ElectricEffectArea->SetEnabled(false);
	m_AudioTween.Stop();
	m_ScaleTween.Stop();
}

void TeleportBubble::HandleEnabled()
{
	// A fade from an earlier disabling may still be running and would overwrite the restored
	// colours.
	m_ColorTween.Stop();
	SetColors(m_OriginalColors);
	m_ParticleSystem->Play();
	m_BubbleTransform->SetActive(true);
	// Each value is a share of the original scale. The growth runs from second 2 to second 2.5 and
	// passes about 0.505 halfway.
	m_ScaleTween = Tween::Number(SMALLEST, 1.0f, SWELLING_SECONDS,
	                             [this](float inValue) { m_BubbleTransform->SetLocalScale(m_OriginalScale * inValue); })
	                   .SetDelay(SWELLS_AFTER)
	                   .SetEase(engine::Ease::QuadInOut)
	                   .SetTarget(*this);
	m_AudioTween = Tween::Number(m_AudioSourceLoop->Volume(), 1.0f, HUM_SECONDS, [this](float inValue) {
		               m_AudioSourceLoop->SetVolume(inValue);
	               }).SetTarget(*this);
	m_AudioSourceLoop->Play();
	StartTask(ShowArcs(++m_TaskID));
}

engine::Task TeleportBubble::ShowArcs(int inTaskID)
{
	co_await engine::Seconds(ARCS_AFTER);
	if (inTaskID == m_TaskID)
	{
		m_ElectricEffectArea->SetEnabled(true);
	}
}

void TeleportBubble::HandleDisabled()
{
	StopEverything();
	// With the whole object inactive there is nothing to show, so the burst is skipped.
	if (!Holder().IsActive())
	{
		return;
	}
	m_ColorTween.Stop();
	m_ColorTween = Tween::Number(0.0f, 1.0f, FADE_SECONDS, [this](float inShare) { Fade(inShare); })
	                   .SetEase(engine::Ease::QuadInOut)
	                   .SetTarget(*this);
	m_AudioSourceShot->Play();
	StartTask(HideBubble(++m_TaskID));
}

void TeleportBubble::Fade(float inShare)
{
	// The first colour starts from white instead of its original, which makes the bubble flash. At
	// a share of 0.5 it is half white and half transparent.
	SetColors({engine::Lerp(WHITE, NOTHING, inShare), engine::Lerp(m_OriginalColors[1], NOTHING, inShare),
	           engine::Lerp(m_OriginalColors[2], NOTHING, inShare)});
}

void TeleportBubble::SetColors(const std::array<Color, 3>& inColors)
{
	for (std::size_t i = 0; i < inColors.size() && m_BubbleMaterial != nullptr; ++i)
	{
		m_BubbleMaterial->SetColor(ColorIds()[i], inColors[i]);
	}
}

engine::Task TeleportBubble::HideBubble(int inTaskID)
{
	co_await engine::Seconds(HIDDEN_AFTER);
	// The wait lasts a second longer than the fade. If the component was enabled again meanwhile,
	// the number differs and the bubble stays visible.
	if (inTaskID == m_TaskID)
	{
		m_BubbleTransform->SetActive(false);
	}
}
