/*
 * Flickers baked or real-time lighting, and sets the state in which a region starts. The strobe
 * base class runs a coroutine that alternates between an on and an off action; its subclasses
 * decide whether these change a version's weight, the shown version or the intensity of lights.
 * Runs are told apart by m_TaskID: enabling and disabling both increase it, and a run whose own
 * number is out of date ends without touching the lighting again. The initial-state components
 * have no timing and write straight to their region.
 */
#include "game/presentation/lighting/LumoraEffects.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/render/Light.h"
#include "game/presentation/lighting/LightMapRegion.h"

namespace Lumora::LumoraEffects
{

namespace
{
const engine::Registration<LumoraEffectStrobeBlending> STROBE_BLENDING_REGISTRATION("LumoraEffectStrobeBlending");
const engine::Registration<LumoraEffectStrobeSwitcher> STROBE_SWITCHER_REGISTRATION("LumoraEffectStrobeSwitcher");
const engine::Registration<LumoraEffectStrobeDynamicLight>
    STROBE_DYNAMIC_LIGHT_REGISTRATION("LumoraEffectStrobeDynamicLight");
const engine::Registration<LumoraEffectSetInitialStateBlending>
    INITIAL_STATE_BLENDING_REGISTRATION("LumoraEffectSetInitialStateBlending");
const engine::Registration<LumoraEffectSetInitialStateSwitcher>
    INITIAL_STATE_SWITCHER_REGISTRATION("LumoraEffectSetInitialStateSwitcher");
} // namespace

// --- Strobe ---

void LumoraEffectStrobe::DoOneShot()
{
	// Enabling the component leads to HandleEnabled, which starts the run. A call while it is
	// enabled neither restarts nor prolongs the strobe.
	if (!IsEnabled())
	{
		SetEnabled(true);
	}
}

void LumoraEffectStrobe::HandleEnabled()
{
	// Increments first, so the new run holds the current number, and an earlier run that is still
	// waiting finds its own outdated.
	StartTask(StartStrobe(++m_TaskID));
}

engine::Task LumoraEffectStrobe::StartStrobe(int inTaskID)
{
	const double end = engine::Time::Now() + m_Duration;
	// The time is only checked between cycles, so the last cycle is always played out. With 1 s
	// on, 2 s off, no random range and a duration of 5 s, cycles start at about 0 and 3 s, and the
	// strobe ends at about 6 s.
	while (inTaskID == m_TaskID && (m_Duration <= 0.0f || engine::Time::Now() <= end))
	{
		DoOnAction();
		// With the default values, this waits between 0.5 and 1.5 s.
		co_await engine::Seconds(m_OnTime + engine::Random::Range(-m_OnRandomRange, m_OnRandomRange));
		// The component may have been disabled or restarted during the wait. Without this check,
		// the old run would switch off lighting that now belongs to a newer run, or that should
		// stay frozen.
		if (inTaskID != m_TaskID)
		{
			co_return;
		}
		DoOffAction();
		co_await engine::Seconds(m_OffTime + engine::Random::Range(-m_OffRandomRange, m_OffRandomRange));
	}
	// Only a run that reached its duration sets the final state; a replaced one must leave it
	// alone. Without a duration, the loop ends only by replacement, so m_FinishOn has no effect.
	if (inTaskID == m_TaskID)
	{
		m_FinishOn ? DoOnAction() : DoOffAction();
	}
}

void LumoraEffectStrobeBlending::DoOnAction()
{
	m_LightMapRegion->SetWeight(m_LightMapIndex, m_OnWeight);
}

void LumoraEffectStrobeBlending::DoOffAction()
{
	m_LightMapRegion->SetWeight(m_LightMapIndex, m_OffWeight);
}

void LumoraEffectStrobeSwitcher::DoOnAction()
{
	m_LightMapRegion->SetVersion(m_LightMapOnIndex);
}

void LumoraEffectStrobeSwitcher::DoOffAction()
{
	m_LightMapRegion->SetVersion(m_LightMapOffIndex);
}

void LumoraEffectStrobeDynamicLight::HandleCreated()
{
	if (m_Lights.empty())
	{
		// Remembers the intensities before the strobe changes them. The off intensity of 0 makes
		// DoOffAction disable these lights completely.
		for (engine::Light* light : Holder().GetComponentsInChildren<engine::Light>())
		{
			m_Lights.push_back({light, light->Intensity(), 0.0f});
		}
	}
}

void LumoraEffectStrobeDynamicLight::DoOnAction()
{
	for (const LightInfo& info : m_Lights)
	{
		// Entries whose light isn't set or no longer exists are skipped.
		if (info.m_Light)
		{
			info.m_Light->SetIntensity(info.m_OnIntensity);
			// Needed because DoOffAction may have disabled the light.
			info.m_Light->SetEnabled(true);
		}
	}
}

void LumoraEffectStrobeDynamicLight::DoOffAction()
{
	for (const LightInfo& info : m_Lights)
	{
		if (info.m_Light)
		{
			info.m_Light->SetIntensity(info.m_OffIntensity);
			// An off intensity above 0 only dims: 0.5 keeps the light enabled at 0.5, while 0
			// disables it.
			info.m_Light->SetEnabled(info.m_OffIntensity > 0.0f);
		}
	}
}

// --- Initial state ---

void LumoraEffectSetInitialStateBlending::HandleStarted()
{
	// Gives all listed versions the same weight. This component doesn't touch the weights of the
	// others.
	for (const int version : m_VersionsToSet)
	{
		m_LightMapRegion->SetWeight(version, m_InitialWeight);
	}
}

void LumoraEffectSetInitialStateSwitcher::HandleEnabled()
{
	// Also runs whenever the component is enabled again, which puts the region back to this
	// version.
	m_LightMapRegion->SetVersion(m_VersionToSet);
}

// --- Data files ---

void LumoraEffectStrobe::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_OnTime", &LumoraEffectStrobe::m_OnTime);
	outType.Field("m_OnRandomRange", &LumoraEffectStrobe::m_OnRandomRange);
	outType.Field("m_OffTime", &LumoraEffectStrobe::m_OffTime);
	outType.Field("m_OffRandomRange", &LumoraEffectStrobe::m_OffRandomRange);
	outType.Field("m_Duration", &LumoraEffectStrobe::m_Duration);
	outType.Field("m_FinishOn", &LumoraEffectStrobe::m_FinishOn);
}

void LumoraEffectStrobeBlending::Describe(engine::TypeDescription& outType)
{
	// Adds the timing fields of the base class. Without this call, they couldn't be set from the
	// data and would keep their defaults.
	LumoraEffectStrobe::Describe(outType);
	outType.Field("m_OnWeight", &LumoraEffectStrobeBlending::m_OnWeight);
	outType.Field("m_OffWeight", &LumoraEffectStrobeBlending::m_OffWeight);
	outType.Field("m_LightMapRegion", &LumoraEffectStrobeBlending::m_LightMapRegion);
	outType.Field("m_LightMapIndex", &LumoraEffectStrobeBlending::m_LightMapIndex);
}

void LumoraEffectStrobeSwitcher::Describe(engine::TypeDescription& outType)
{
	LumoraEffectStrobe::Describe(outType);
	outType.Field("m_LightMapRegion", &LumoraEffectStrobeSwitcher::m_LightMapRegion);
	outType.Field("m_LightMapOffIndex", &LumoraEffectStrobeSwitcher::m_LightMapOffIndex);
	outType.Field("m_LightMapOnIndex", &LumoraEffectStrobeSwitcher::m_LightMapOnIndex);
}

void LumoraEffectStrobeDynamicLight::LightInfo::Describe(engine::RecordDescription<LightInfo>& outRecord)
{
	outRecord.Field("m_Light", &LightInfo::m_Light);
	outRecord.Field("m_OnIntensity", &LightInfo::m_OnIntensity);
	outRecord.Field("m_OffIntensity", &LightInfo::m_OffIntensity);
}

void LumoraEffectStrobeDynamicLight::Describe(engine::TypeDescription& outType)
{
	LumoraEffectStrobe::Describe(outType);
	outType.Field("m_Lights", &LumoraEffectStrobeDynamicLight::m_Lights);
}

void LumoraEffectSetInitialStateBlending::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_LightMapRegion", &LumoraEffectSetInitialStateBlending::m_LightMapRegion);
	outType.Field("m_VersionsToSet", &LumoraEffectSetInitialStateBlending::m_VersionsToSet);
	outType.Field("m_InitialWeight", &LumoraEffectSetInitialStateBlending::m_InitialWeight);
}

void LumoraEffectSetInitialStateSwitcher::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_LightMapRegion", &LumoraEffectSetInitialStateSwitcher::m_LightMapRegion);
	outType.Field("m_VersionToSet", &LumoraEffectSetInitialStateSwitcher::m_VersionToSet);
}

} // namespace Lumora::LumoraEffects
