#pragma once

#include "engine/core/Component.h"

#include <vector>

namespace engine
{
template <class Record>
class RecordDescription;
}

class EnemyEmitterBase;
class EnemyRespawner;
class EnemySpawningTrigger;
class PooledEnemy;

// Trigger volume at the end of a part of the level. Disables that part's spawners and removes their last enemies,
// except in m_ExcludeShapes, where these can still be seen.
class Despawner final : public engine::Component
{
public:
	enum class Shape : int
	{
		Sphere = 0,
		Cone = 1, // an upright cylinder
		BoundingBox = 2
	};
	struct ExcludeShape
	{
		engine::Ref<engine::SceneObject> m_Origin; // position and scale of the shape
		Shape m_Shape = Shape::Sphere;

		static void Describe(engine::RecordDescription<ExcludeShape>& outRecord);
	};

	void AddRespawner(EnemyRespawner& inRespawner) { m_RespawnersToDisable.emplace_back(inRespawner); }
	void HandleDeSpawn();
	static void DeSpawn(PooledEnemy& outEnemy);
	static bool IsInside(const ExcludeShape& inShape, const engine::SceneObject& inTransform);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleTriggerEntered(engine::Collider&) override { HandleDeSpawn(); }

private:
	void GatherEmitters();
	[[noreturn]] void Refuse(const char* inProblem);

	// --- From the level ---
	std::vector<engine::Ref<EnemySpawningTrigger>> m_SpawningTriggers;
	std::vector<engine::Ref<EnemyRespawner>> m_Respawners;
	std::vector<ExcludeShape> m_ExcludeShapes;
	int m_TriggerCount = 1; // how many times it works

	std::vector<engine::Ref<EnemyEmitterBase>> m_EmittersToDisable;
	std::vector<engine::Ref<EnemyRespawner>> m_RespawnersToDisable;
};
