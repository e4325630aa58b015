#pragma once

#include "game/ai/cover/CoverDefs.h"
#include "game/ai/spawning/EnemyEmitter.h"

// Where the enemies of a wave come in. It rests after each of them.
class EmitterRespawnerBase : public EnemyEmitterBase
{
public:
	using Players = std::vector<const engine::SceneObject*>;

	// Also tells the squared distance to the last player tested, or -1.
	virtual bool CanEmit(const Players& inPlayers, float& outDist2) const;
	// Not right before their eyes.
	bool CheckDistance(const engine::SceneObject& inSource, float& outDist2) const;
	bool CheckTime() const;
	const std::vector<engine::Ref<EmitterRespawnerBase>>& NeighborEmitters() const { return m_NeighborEmitters; }

	// A respawner alone uses it: these throw.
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

// One behind a corner: it works while every player is where its ranges allow it.
class EnemyEmitterAngleLimited final : public EmitterRespawnerBase
{
public:
	bool CanEmit(const Players& inPlayers, float& outDist2) const override;

	static void Describe(engine::TypeDescription& outType);

private:
	std::vector<CoverDefs::RangeWithDistance> m_Ranges;
};
