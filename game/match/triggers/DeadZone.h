#pragma once

#include "game/presentation/sectors/SectorComponent.h"

#include <memory>

namespace engine
{
class AudioClip;
}

// Kill zone (kill volume) for characters out of bounds: kills those that fall into it.
class DeadZone final : public SectorComponent
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleTriggerEntered(engine::Collider& inOther) override;

private:
	std::shared_ptr<engine::AudioClip> m_Sound; // heard where a character falls in
	bool m_KillPlayer = true;
	bool m_KillEnemy = true;
	int m_LayerMask = 0;
};
