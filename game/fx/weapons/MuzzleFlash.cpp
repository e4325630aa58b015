#include "game/fx/weapons/MuzzleFlash.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/core/scene/Physics.h"
#include "game/presentation/quality/LODManager.h"

#include <algorithm>

using engine::Light;

namespace
{

const engine::Registration<MuzzleFlash> MUZZLE_FLASH_REGISTRATION("MuzzleFlash");

const engine::PropertyId& MuzzleColor()
{
	static const engine::PropertyId COLOR("_Color");
	return COLOR;
}

} // namespace

void MuzzleFlash::LightHolder::Describe(engine::RecordDescription<LightHolder>& outRecord)
{
	outRecord.Field("m_Light", &LightHolder::m_Light);
	outRecord.Field("m_InitialIntensity", &LightHolder::m_InitialIntensity);
	outRecord.Field("m_InitialRange", &LightHolder::m_InitialRange);
}

void MuzzleFlash::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_MuzzleFlashLights", &MuzzleFlash::m_MuzzleFlashLights);
	outType.Field("m_FlashDuration", &MuzzleFlash::m_FlashDuration);
	outType.Field("m_IsOnPlayersWeapon", &MuzzleFlash::m_IsOnPlayersWeapon);
}

void MuzzleFlash::HandleCreated()
{
	m_Renderer = GetComponent<engine::Renderer>();
	m_Material = m_Renderer ? m_Renderer->MaterialInstance() : nullptr;
	if (m_Renderer)
	{
		m_Renderer->SetEnabled(false);
	}
	if (m_Material != nullptr)
	{
		m_OriginalColor = m_Material->GetColor(MuzzleColor());
	}
	for (LightHolder& holder : m_MuzzleFlashLights)
	{
		holder.InitialLayerMask = holder.m_Light->LayerMask();
		holder.m_Light->SetMode(Light::LightMode::Automatic);
	}
}

void MuzzleFlash::HandleEnabled()
{
	if (!m_IsOnPlayersWeapon)
	{
		HandleEnemyWeaponQuality(LODManager::CurrentEffectLOD());
	}
	SwitchEverything(false);
}

void MuzzleFlash::HandleEnemyWeaponQuality(LODDefs::LOD inLevel)
{
	constexpr int SURROUNDINGS =
	    Physics::StaticObjects | Physics::Bit(Physics::DynamicBig) | Physics::Bit(Physics::DynamicMedium);
	const bool isGood = inLevel > LODDefs::LOD::Medium;
	for (LightHolder& holder : m_MuzzleFlashLights)
	{
		holder.m_Light->SetRange(holder.m_InitialRange * (isGood ? 2.0f : 1.0f));
		holder.m_Light->SetMode(Light::LightMode::Unimportant);
		holder.m_Light->SetLayerMask(holder.InitialLayerMask | (isGood ? SURROUNDINGS : 0));
	}
}

void MuzzleFlash::SetLightIntensityNormalized(float inShare)
{
	for (LightHolder& holder : m_MuzzleFlashLights)
	{
		holder.m_Light->SetIntensity(holder.m_InitialIntensity * inShare);
	}
}

void MuzzleFlash::SwitchEverything(bool inIsOn)
{
	if (m_Renderer)
	{
		m_Renderer->SetEnabled(inIsOn);
	}
	for (LightHolder& holder : m_MuzzleFlashLights)
	{
		holder.m_Light->SetEnabled(inIsOn);
	}
	if (inIsOn)
	{
		SetLightIntensityNormalized(1.0f);
	}
	if (m_Material != nullptr)
	{
		m_Material->SetColor(MuzzleColor(), m_OriginalColor);
	}
}

void MuzzleFlash::Roll()
{
	Holder().SetLocalRotation(Holder().LocalRotation() *
	                          engine::Quaternion::FromEuler(0.0f, 0.0f, engine::Random::Range(0.0f, 90.0f)));
}

// Servers don't render.
bool MuzzleFlash::CanFlash() const
{
	return m_Renderer && !NetworkingUtilities::IsServer();
}

void MuzzleFlash::Flash()
{
	if (CanFlash())
	{
		Roll();
		StartTask(StartFlash(++m_TaskID));
	}
}

void MuzzleFlash::StartFlashing(float inLightDecreaseNormalized)
{
	if (CanFlash())
	{
		Roll();
		SwitchEverything(true);
		StartTask(FlashLights(++m_TaskID, inLightDecreaseNormalized));
	}
}

void MuzzleFlash::StopFlashing()
{
	if (CanFlash())
	{
		StartTask(StartFlash(++m_TaskID));
	}
}

engine::Task MuzzleFlash::StartFlash(int inTaskID)
{
	SwitchEverything(true);
	float alpha = 1.0f;
	while (alpha > 0.0f)
	{
		co_await engine::NextFrame();
		if (inTaskID != m_TaskID)
		{
			co_return;
		}
		alpha -= engine::Time::Delta() / m_FlashDuration;
		SetLightIntensityNormalized(std::max(alpha, 0.0f));
		if (m_Material != nullptr)
		{
			engine::Color color = m_OriginalColor;
			color.A = std::max(alpha, 0.0f);
			m_Material->SetColor(MuzzleColor(), color);
		}
	}
	SwitchEverything(false);
}

engine::Task MuzzleFlash::FlashLights(int inTaskID, float inLowest)
{
	while (inTaskID == m_TaskID)
	{
		SetLightIntensityNormalized(engine::Random::Range(inLowest, 1.0f));
		co_await engine::NextFrame();
	}
}
