#pragma once

#include "engine/core/Component.h"

#include <vector>

class EnemyEmitter;
class EnemyRespawner;
class ObjectStatus;

// Calls a respawner's next group each time the health of a strong enemy falls below the next threshold.
class ShiftRespawnerBasedOnEnemyHP final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override { ++m_TaskID; }

private:
	engine::Task WatchHealth(int inTaskID);
	bool IsBelowMark();
	void CallNextGroup();

	engine::Ref<EnemyRespawner> m_Respawner;
	engine::Ref<EnemyEmitter> m_EnemyEmitter; // whose last enemy is watched
	std::vector<float> m_Ranges{0.7f, 0.5f, 0.25f};

	engine::Ref<ObjectStatus> m_Status; // of the first enemy seen
	std::size_t m_ActualIndex = 0;
	int m_TaskID = 0;
};
