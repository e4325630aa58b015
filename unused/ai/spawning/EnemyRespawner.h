#pragma once

#include "unused/ai/spawning/EnemyEmitter.h"

#include <deque>
#include <map>

class EmitterRespawnerBase;
class EnemySpawningManager;
class RespawnerResourceContainer;

// Wave spawner: spawns the enemies of a wave one after another, as the players kill them. Avoids spawn points that were
// just used.
class EnemyRespawner final : public EnemySpawningTriggerMessageReceiver
{
public:
	static constexpr float BLOCK_EMITTER_DURATION = 4.0f;

	engine::Event<> OnSpawningFinished;
	// Share of the wave that is neither waiting nor alive any more.
	engine::Event<float> OnProgressChanged;

	// Returns how many enemies of that type its wave can have alive at once.
	int GetSpawningObjectCount(const std::string& inAssetName) override;
	int GetEnemiesLeft() const;
	// Only affects a wave that isn't prepared yet.
	void SetDuration(float inSeconds) { m_Duration = inSeconds; }
	const std::vector<engine::Ref<EmitterRespawnerBase>>& Emitters() const { return m_Emitters; }

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	void OnTriggerMessage(TriggerDefs::Message inMessage, engine::SceneObject* inSource) override;

private:
	using EnemyHolder = EnemyRespawnerDefs::EnemyHolder;
	using Candidates = std::vector<EnemyRespawnerDefs::EmitterInfo>;
	using InstanceAction = void (*)(PooledEnemy&, bool inForceReward);

	struct EmitterInfo
	{
		engine::Ref<EmitterRespawnerBase> m_Emitter;
		double m_BlockedTimeStamp = 0.0;
	};

	void PrepareWave();
	void HandleSpawningReady();

	engine::Task DoWave(int inTaskID);
	void Finish();
	void ReportProgress(int inAlive, int inTotal);
	void DropTimedOutHolders();
	bool CanSpawnNext(int inAlive) const;
	bool SpawnNext();
	std::deque<EnemyHolder>& Queue() const; // only with a m_ResourceContainer

	Candidates GetAvailableEmitters(const EnemyHolder& inHolder) const;
	bool SpawnOne(const Candidates& inCandidates, const EnemyHolder& inHolder);
	void AddBlockingTimeStamps(const EmitterRespawnerBase& inEmitter);
	void Block(const EmitterRespawnerBase& inEmitter);

	// --- From the level ---
	float m_DelayBetweenSpawns = 1.0f;
	std::vector<engine::Ref<EmitterRespawnerBase>> m_Emitters;

	// --- State ---
	engine::Ref<EnemySpawningManager> m_SpawningManager;
	engine::Ref<RespawnerResourceContainer> m_ResourceContainer;
	std::vector<EmitterInfo> m_EmitterInfos;
	std::map<std::string, InstanceAction> m_ActionMapping; // called after spawning, by enemy type
	float m_Duration = -1.0f;                              // below 0: groups have no time limit
	int m_EventsReceived = 0;                              // not yet used by a group
	bool m_IsPrepared = false;
	bool m_IsSpawningManagerIsReady = false;
	bool m_WantToRun = false;
	int m_TaskID = 0;
};
