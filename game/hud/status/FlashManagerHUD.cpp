#include "game/hud/status/FlashManagerHUD.h"

#include "engine/core/Fields.h"
#include "engine/maths/Scalar.h"
#include "engine/ui/Image.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/TimedObject.h"
#include "game/weapons/explosives/FlashGrenadeBullet.h"
#include "game/weapons/explosives/FlashGrenadeManager.h"

#include <algorithm>

namespace
{

const engine::Registration<FlashManagerHUD> FLASH_MANAGER_HUD_REGISTRATION("FlashManagerHUD");

constexpr float FADE_SECONDS = 1.0f;

// Returns 1 up to 60 degrees from the centre of the view, and 0 from 90 degrees on.
float LookingFactor(const engine::SceneObject& inPlayer, const engine::Vector3& inFlash)
{
	const engine::Vector3 way = (inFlash - inPlayer.Position()).Normalized();
	return engine::Clamp01(engine::Dot(inPlayer.Forward(), way) * 2.0f);
}

} // namespace

void FlashManagerHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_FlashImage", &FlashManagerHUD::m_FlashImage);
}

void FlashManagerHUD::HandleStarted()
{
	m_FlashImage->SetEnabled(false);
	StartTask(ListenToGrenades());
}

engine::Task FlashManagerHUD::ListenToGrenades()
{
	while (FlashGrenadeManager::Instance() == nullptr)
	{
		co_await engine::NextFrame();
	}
	FlashGrenadeManager& grenades = *FlashGrenadeManager::Instance();
	grenades.OnFlashEffectCreated.Add(this, &FlashManagerHUD::CreateFlashEffect);
	grenades.OnFlashEffectStopped.Add(this, &FlashManagerHUD::StopFlashEffect);
}

void FlashManagerHUD::CreateFlashEffect(FlashGrenadeBullet& inGrenade)
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	if (player == nullptr || player->HumanTransform() == nullptr)
	{
		return;
	}
	const float looking = LookingFactor(*player->HumanTransform(), inGrenade.Holder().Position());
	const float alpha = FlashGrenadeManager::GetDistanceMult(inGrenade) * looking;
	// A flash behind the player doesn't prolong an earlier one.
	if (alpha > 0.0f)
	{
		StartTask(Flash(alpha, inGrenade.Properties().SecondaryDamage, ++m_TaskID));
	}
}

void FlashManagerHUD::StopFlashEffect()
{
	m_LastMult = m_LastAlpha; // it may already be fading
	StartTask(Fade(++m_TaskID));
}

engine::Task FlashManagerHUD::Flash(float inAlpha, float inSeconds, int inTaskID)
{
	// A weaker flash doesn't end an earlier one.
	m_LastMult = std::max(inAlpha, m_LastAlpha);
	Show(m_LastMult);
	co_await engine::Seconds(inSeconds);
	co_await Fade(inTaskID);
}

engine::Task FlashManagerHUD::Fade(int inTaskID)
{
	const TimeManipulation::TimedObjectNotCompensate timer(FADE_SECONDS);
	while (inTaskID == m_TaskID && timer.Normalized() < 1.0f)
	{
		Show((1.0f - timer.Normalized01()) * m_LastMult);
		co_await engine::NextFrame();
	}
	if (inTaskID == m_TaskID)
	{
		m_LastMult = 0.0f;
		Show(0.0f);
	}
}

void FlashManagerHUD::Show(float inAlpha)
{
	m_LastAlpha = inAlpha;
	m_FlashImage->SetColor({1.0f, 1.0f, 1.0f, inAlpha});
	m_FlashImage->SetEnabled(inAlpha > 0.0f);
}
