/*
 * Adds a charging glow to the base muzzle flash, played and stopped by its owner through an
 * optional particle system. Enabling the component runs the base class first and then stops the
 * glow, so it starts without one.
 */
#include "unused/fx/weapons/MuzzleFlashWithPreWarm.h"

#include "engine/core/Fields.h"
#include "engine/render/ParticleSystem.h"

namespace
{
const engine::Registration<MuzzleFlashWithPreWarm> PRE_WARM_REGISTRATION("MuzzleFlashWithPreWarm");
} // namespace

void MuzzleFlashWithPreWarm::Describe(engine::TypeDescription& outType)
{
	MuzzleFlash::Describe(outType);
	outType.Field("m_PreWarmParticleSystem", &MuzzleFlashWithPreWarm::m_PreWarmParticleSystem);
}

void MuzzleFlashWithPreWarm::HandleEnabled()
{
	MuzzleFlash::HandleEnabled();
	StopPreWarm();
}

void MuzzleFlashWithPreWarm::StartPreWarm()
{
	if (m_PreWarmParticleSystem)
	{
		m_PreWarmParticleSystem->Play();
	}
}

void MuzzleFlashWithPreWarm::StopPreWarm()
{
	if (m_PreWarmParticleSystem)
	{
		m_PreWarmParticleSystem->Stop();
	}
}
