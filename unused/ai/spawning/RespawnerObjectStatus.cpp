/*
 * Turns the progress of an EnemyRespawner on the same object into health, starting from 1 HP at
 * each enable.
 */
#include "unused/ai/spawning/RespawnerObjectStatus.h"

#include "engine/core/ComponentType.h"
#include "engine/maths/Scalar.h"
#include "unused/ai/spawning/EnemyRespawner.h"

namespace
{
const engine::Registration<RespawnerObjectStatus> RESPAWNER_OBJECT_STATUS_REGISTRATION("RespawnerObjectStatus");
} // namespace

void RespawnerObjectStatus::HandleCreated()
{
	m_Respawner = GetComponent<EnemyRespawner>();
	SetMaximumHP(1.0f);
}

void RespawnerObjectStatus::HandleEnabled()
{
	SetActualSP(0.0f);
	SetActualHP(1.0f);
	SetIsDeath(false);
	if (m_Respawner)
	{
		Listen(m_Respawner->OnProgressChanged, &RespawnerObjectStatus::HandleProgress);
	}
}

void RespawnerObjectStatus::HandleProgress(float inProgress)
{
	// With a quarter of the wave gone, progress is 0.25 and 0.75 HP remain.
	SetHPDoDamage(engine::Clamp01(1.0f - inProgress));
}
