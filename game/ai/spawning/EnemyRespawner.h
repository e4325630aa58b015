#pragma once

#include "game/ai/spawning/EnemyEmitter.h"

#include <deque>
#include <map>

class EmitterRespawnerBase;
class EnemySpawningManager;
class RespawnerResourceContainer;

// Sends a wave of enemies into the level, one after the other, as the players get the better of them, and never where
// the last one came from.
class EnemyRespawner final : public EnemySpawningTriggerMessageReceiver
{
public:
	static constexpr float BLOCK_EMITTER_DURATION = 4.0f;

	engine::Event<> OnSpawningFinished;
	// The share of the wave that is neither waiting nor alive any more.
	engine::Event<float> OnProgressChanged;

	// The most of that kind that its wave can have alive at once.
	int GetSpawningObjectCount(const std::string& inAssetName) override;
	int GetEnemiesLeft() const;
	// Counts for a wave that is not prepared yet.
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
	std::deque<EnemyHolder>& Queue() const; // only with a wave

	Candidates GetAvailableEmitters(const EnemyHolder& inHolder) const;
	bool SpawnOne(const Candidates& inCandidates, const EnemyHolder& inHolder);
	void AddBlockingTimeStamps(const EmitterRespawnerBase& inEmitter);
	void Block(const EmitterRespawnerBase& inEmitter);

	// --- From the level ---
	float m_DelayBetweenSpawns = 1.0f;
	std::vector<engine::Ref<EmitterRespawnerBase>> m_Emitters;

	// --- While playing ---
	engine::Ref<EnemySpawningManager> m_SpawningManager;
	engine::Ref<RespawnerResourceContainer> m_ResourceContainer;
	std::vector<EmitterInfo> m_EmitterInfos;
	std::map<std::string, InstanceAction> m_ActionMapping; // by kind, for each that has come in
	float m_Duration = -1.0f;                              // below 0: groups take their time
	int m_EventsReceived = 0;                              // that no group has waited for yet
	bool m_IsPrepared = false;
	bool m_IsSpawningManagerIsReady = false;
	bool m_WantToRun = false;
	int m_TaskID = 0;
};
