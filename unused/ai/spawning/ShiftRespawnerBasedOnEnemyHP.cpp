/*
 * Checks once a second whether the last enemy of an emitter has lost enough health and, if so,
 * switches a respawner on and sends it a trigger message. m_ActualIndex outlives disabling, so a
 * threshold already passed isn't used again. Enabling and disabling both raise m_TaskID, which
 * ends an older loop at its next check.
 */
#include "unused/ai/spawning/ShiftRespawnerBasedOnEnemyHP.h"

#include "engine/core/Fields.h"
#include "game/characters/health/ObjectStatus.h"
#include "unused/ai/spawning/EnemyRespawner.h"
#include "unused/characters/models/PooledEnemy.h"

namespace
{
const engine::Registration<ShiftRespawnerBasedOnEnemyHP> SHIFT_RESPAWNER("ShiftRespawnerBasedOnEnemyHP");
} // namespace

void ShiftRespawnerBasedOnEnemyHP::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Respawner", &ShiftRespawnerBasedOnEnemyHP::m_Respawner);
	outType.Field("m_EnemyEmitter", &ShiftRespawnerBasedOnEnemyHP::m_EnemyEmitter);
	outType.Field("m_Ranges", &ShiftRespawnerBasedOnEnemyHP::m_Ranges);
}

void ShiftRespawnerBasedOnEnemyHP::HandleEnabled()
{
	StartTask(WatchHealth(++m_TaskID));
}

engine::Task ShiftRespawnerBasedOnEnemyHP::WatchHealth(int inTaskID)
{
	while (inTaskID == m_TaskID && m_ActualIndex < m_Ranges.size())
	{
		if (IsBelowMark())
		{
			CallNextGroup();
		}
		// One threshold is handled per pass, so a drop from full health to 20% calls the three
		// default groups a second apart.
		co_await engine::Seconds(1.0f);
	}
}

bool ShiftRespawnerBasedOnEnemyHP::IsBelowMark()
{
	const PooledEnemy* enemy = m_EnemyEmitter ? m_EnemyEmitter->GetLastSpawnedObject() : nullptr;
	if (enemy != nullptr && !m_Status)
	{
		m_Status = enemy->GetComponent<ObjectStatus>();
	}
	// The comparison is strict: with a maximum of 200 and a share of 0.5, exactly 100 health
	// doesn't count yet.
	return enemy != nullptr && m_Status && m_Status->ActualHP() < m_Ranges[m_ActualIndex] * m_Status->MaximumHP();
}

void ShiftRespawnerBasedOnEnemyHP::CallNextGroup()
{
	++m_ActualIndex;
	if (m_Respawner)
	{
		m_Respawner->SetEnabled(true);
		m_Respawner->FireTriggerMessage(TriggerDefs::Message::On, &Holder());
	}
}
