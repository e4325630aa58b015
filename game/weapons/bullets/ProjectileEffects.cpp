#include "game/weapons/bullets/ProjectileEffects.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/TrailRenderer.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/core/scene/TimedObject.h"
#include "game/weapons/bullets/Bullet.h"

using TimeManipulation::TimedObjectNotCompensate;

namespace
{

const engine::Registration<TrailStretch> TRAIL_STRETCH_REGISTRATION("TrailStretch");
const engine::Registration<TurnLightAfterHit> TURN_LIGHT_REGISTRATION("TurnLightAfterHit");
const engine::Registration<TurnRendererAfterHit> TURN_RENDERER_REGISTRATION("TurnRendererAfterHit");

const engine::PropertyId COLOR("_Color");

} // namespace

// --- The trail ---

void TrailStretch::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_StartWidthIncreaseMultiplier", &TrailStretch::m_StartWidthIncreaseMultiplier);
	outType.Field("m_EndWidthIncreaseMultiplier", &TrailStretch::m_EndWidthIncreaseMultiplier);
}

void TrailStretch::HandleCreated()
{
	m_TrailRenderer = GetComponent<engine::TrailRenderer>();
	m_Material = m_TrailRenderer->MaterialInstance();
	m_OriginalStartWidth = m_TrailRenderer->StartWidth();
	m_OriginalEndWidth = m_TrailRenderer->EndWidth();
	m_OriginalColor = m_Material != nullptr ? m_Material->GetColor(COLOR) : engine::Color();
}

void TrailStretch::HandleEnabled()
{
	// Servers don't render.
	if (!NetworkingUtilities::IsServer())
	{
		StartTask(Stretch(++m_TaskID));
	}
}

engine::Task TrailStretch::Stretch(int inTaskID)
{
	const TimedObjectNotCompensate timer(m_TrailRenderer->Length());
	for (float passed = 0.0f; inTaskID == m_TaskID && passed < 1.0f;)
	{
		passed = timer.Normalized01();
		if (m_Material != nullptr)
		{
			m_Material->SetColor(COLOR, {m_OriginalColor.R, m_OriginalColor.G, m_OriginalColor.B, 1.0f - passed});
		}
		m_TrailRenderer->SetStartWidth(m_OriginalStartWidth *
		                               engine::Lerp(1.0f, m_StartWidthIncreaseMultiplier, passed));
		m_TrailRenderer->SetEndWidth(m_OriginalEndWidth * engine::Lerp(1.0f, m_EndWidthIncreaseMultiplier, passed));
		co_await engine::NextFrame();
	}
}

// --- Fading after a hit ---

void FadeAfterHit::HandleCreated()
{
	m_Bullet = GetComponent<Bullet>();
}

void FadeAfterHit::HandleEnabled()
{
	if (NetworkingUtilities::IsServer())
	{
		return;
	}
	Show();
	SetShare(1.0f);
	if (m_Bullet)
	{
		Listen(m_Bullet->OnBulletHit, &FadeAfterHit::HandleHit);
	}
}

void FadeAfterHit::HandleDisabled()
{
	++m_TaskID;
}

void FadeAfterHit::Show()
{
	TargetSceneObject()->SetActive(true);
}

void FadeAfterHit::HandleHit(Bullet&, const DestructionDefs::RaycastHit*, bool)
{
	TargetSceneObject()->SetActive(true);
	StartTask(Fade(++m_TaskID));
}

engine::Task FadeAfterHit::Fade(int inTaskID)
{
	const TimedObjectNotCompensate timer(m_Duration);
	for (float passed = 0.0f; passed < 1.0f;)
	{
		passed = timer.Normalized01();
		SetShare(1.0f - passed);
		co_await engine::NextFrame();
		// A newer fade has taken over, or the bullet has been disabled.
		if (inTaskID != m_TaskID)
		{
			co_return;
		}
	}
	TargetSceneObject()->SetActive(false);
}

void TurnLightAfterHit::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_TargetLight", &TurnLightAfterHit::m_TargetLight);
	outType.Field("m_Duration", &TurnLightAfterHit::m_Duration);
}

void TurnLightAfterHit::HandleCreated()
{
	FadeAfterHit::HandleCreated();
	m_OriginalIntensity = m_TargetLight->Intensity();
}

engine::SceneObject* TurnLightAfterHit::TargetSceneObject() const
{
	return &m_TargetLight->Holder();
}

void TurnLightAfterHit::SetShare(float inShare)
{
	m_TargetLight->SetIntensity(inShare * m_OriginalIntensity);
}

void TurnRendererAfterHit::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_TargetRenderer", &TurnRendererAfterHit::m_TargetRenderer);
	outType.Field("m_Duration", &TurnRendererAfterHit::m_Duration);
	outType.Field("m_TurnOnAfter", &TurnRendererAfterHit::m_TurnOnAfter);
}

void TurnRendererAfterHit::HandleCreated()
{
	FadeAfterHit::HandleCreated();
	m_TargetMaterial = m_TargetRenderer->MaterialInstance();
	m_OriginalColor = m_TargetMaterial != nullptr ? m_TargetMaterial->GetColor(COLOR) : engine::Color();
	TargetSceneObject()->SetActive(false);
}

engine::SceneObject* TurnRendererAfterHit::TargetSceneObject() const
{
	return &m_TargetRenderer->Holder();
}

void TurnRendererAfterHit::SetShare(float inShare)
{
	if (m_TargetMaterial != nullptr)
	{
		engine::Color color = m_OriginalColor;
		color.A *= inShare;
		m_TargetMaterial->SetColor(COLOR, color);
	}
}

void TurnRendererAfterHit::Show()
{
	if (m_TurnOnAfter > 0.0f)
	{
		TargetSceneObject()->SetActive(false);
		StartTask(ShowLater(++m_TaskID));
	}
	else
	{
		FadeAfterHit::Show();
	}
}

engine::Task TurnRendererAfterHit::ShowLater(int inTaskID)
{
	co_await engine::Seconds(m_TurnOnAfter);
	if (inTaskID == m_TaskID)
	{
		TargetSceneObject()->SetActive(true);
	}
}
