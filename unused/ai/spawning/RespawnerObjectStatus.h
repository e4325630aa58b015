#pragma once

#include "game/characters/health/ObjectStatus.h"

class EnemyRespawner;

// Shows what is left of a wave as health. Dies with the last enemy of the wave.
class RespawnerObjectStatus final : public ObjectStatus
{
public:
	void HandleCreated() override;
	void HandleEnabled() override;

private:
	void HandleProgress(float inProgress);

	engine::Ref<EnemyRespawner> m_Respawner;
};
