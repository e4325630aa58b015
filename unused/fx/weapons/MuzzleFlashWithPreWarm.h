#pragma once

#include "game/fx/weapons/MuzzleFlash.h"

namespace engine
{
class ParticleSystem;
}

// Muzzle flash of a weapon that glows while it charges.
class MuzzleFlashWithPreWarm final : public MuzzleFlash
{
public:
	void StartPreWarm();
	void StopPreWarm();

	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;

private:
	engine::Ref<engine::ParticleSystem> m_PreWarmParticleSystem;
};
