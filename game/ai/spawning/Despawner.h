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

// Whoever enters its volume leaves a part of the level behind: nobody comes in there any more, and those who came last
// are gone, unless they stand where they are still seen.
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
		engine::Ref<engine::SceneObject> m_Origin; // its place and scale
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
	int m_TriggerCount = 1; // how often it works

	std::vector<engine::Ref<EnemyEmitterBase>> m_EmittersToDisable;
	std::vector<engine::Ref<EnemyRespawner>> m_RespawnersToDisable;
};
