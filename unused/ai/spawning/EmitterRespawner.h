#pragma once

#include "game/ai/cover/CoverDefs.h"
#include "unused/ai/spawning/EnemyEmitter.h"

// Spawn point for the enemies of a wave. Has a cooldown after each of them.
class EmitterRespawnerBase : public EnemyEmitterBase
{
public:
	using Players = std::vector<const engine::SceneObject*>;

	// outDist2 receives the squared distance to the last player tested, or -1.
	virtual bool CanEmit(const Players& inPlayers, float& outDist2) const;
	// Whether inSource is far enough away.
	bool CheckDistance(const engine::SceneObject& inSource, float& outDist2) const;
	bool CheckTime() const;
	const std::vector<engine::Ref<EmitterRespawnerBase>>& NeighborEmitters() const { return m_NeighborEmitters; }

	// Throws, like OnTriggerMessage: only respawners use this spawn point.
	int GetSpawningObjectCount(const std::string& inAssetName) override;

	static void Describe(engine::TypeDescription& outType);

protected:
	void OnTriggerMessage(TriggerDefs::Message inMessage, engine::SceneObject* inSource) override;
	void OnEnemyEmitted(const std::string& inAssetName, PooledEnemy& inEnemy) override;

private:
	float m_MinimalRange = 5.0f; // metres
	float m_BlockEmit = 5.0f;    // seconds
	std::vector<engine::Ref<EmitterRespawnerBase>> m_NeighborEmitters;
	double m_NextAvailableEmit = 0.0;
};

// Spawn point behind a corner. Available while all players are in its angular ranges.
class EnemyEmitterAngleLimited final : public EmitterRespawnerBase
{
public:
	bool CanEmit(const Players& inPlayers, float& outDist2) const override;

	static void Describe(engine::TypeDescription& outType);

private:
	std::vector<CoverDefs::RangeWithDistance> m_Ranges;
};
