/*
 * Works through a queue of enemies as one wave. Enabling starts DoWave, which repeatedly drops
 * overdue entries, tests whether the front entry may come, picks a spawn point and hands the entry
 * to it. It ends when the queue is empty and no enemy is alive, or after the component is
 * disabled. The queue lives in the resource container and is prepared once, by whichever comes
 * first, HandleCreated or GetSpawningObjectCount. m_TaskID makes sure that only the latest task
 * goes on.
 */
#include "unused/ai/spawning/EnemyRespawner.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/net/Network.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/characters/records/BasicBrain.h"
#include "game/match/modes/BattleManager.h"
#include "game/server/roster/ClientManager.h"
#include "unused/ai/spawning/EmitterRespawner.h"
#include "unused/ai/spawning/EnemySpawningManager.h"
#include "unused/ai/spawning/RespawnerResourceContainer.h"
#include "unused/characters/models/PooledEnemy.h"

#include <algorithm>

using TriggerDefs::Message;

namespace
{

const engine::Registration<EnemyRespawner> ENEMY_RESPAWNER("EnemyRespawner");

constexpr float SECONDS_BETWEEN_CHECKS = 0.5f;

// The scripted boss of a level needs no action after spawning.
constexpr const char* SCRIPTED_BOSS = "Scripted_Boss";

bool FitsPose(EnemyDefs::TargetHumanPosition inPose, const EnemyRespawnerDefs::EnemyHolder& inHolder)
{
	using enum EnemyDefs::TargetHumanPosition;
	switch (inPose)
	{
	case LetAIDecideStartStanding:
	case LetAIDecideStartLieProne:
		return inHolder.m_CanStand || inHolder.m_CanLieProne;
	case Standing:
		return inHolder.m_CanStand;
	case LieProne:
		return inHolder.m_CanLieProne;
	}
	return false;
}

EmitterRespawnerBase::Players FindPlayers()
{
	// Team1's brains stand for the players. Without a manager the list is empty, and angle-limited
	// spawn points then depend on their cooldown alone.
	std::vector<BasicBrain*> brains;
	if (const TeamAIManager* manager = TeamAIManager_Component::Instance())
	{
		manager->GetBrains(TeamAIDefs::Side::Team1, brains);
	}
	EmitterRespawnerBase::Players players;
	for (const BasicBrain* brain : brains)
	{
		if (const engine::SceneObject* root = brain->Memory().RootTransform.Get())
		{
			players.push_back(root);
		}
	}
	return players;
}

int CountAlive()
{
	const TeamAIManager* manager = TeamAIManager_Component::Instance();
	return manager != nullptr ? manager->GetCountOfFightingEnemyBrains() : 0;
}

} // namespace

void EnemyRespawner::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_DelayBetweenSpawns", &EnemyRespawner::m_DelayBetweenSpawns);
	outType.Field("m_Emitters", &EnemyRespawner::m_Emitters);
}

// --- Before the wave ---

void EnemyRespawner::HandleCreated()
{
	m_ActionMapping.emplace(SCRIPTED_BOSS, [](PooledEnemy&, bool) {});
	for (const engine::Ref<EmitterRespawnerBase>& emitter : m_Emitters)
	{
		m_EmitterInfos.push_back({emitter});
	}
	PrepareWave();
	m_SpawningManager = GetComponentInParents<EnemySpawningManager>();
	if (!m_SpawningManager)
	{
		return;
	}
	// If this respawner is created late, the manager may be ready already.
	if (m_SpawningManager->IsReady())
	{
		HandleSpawningReady();
	}
	else
	{
		m_SpawningManager->OnSpawningReady.Add(this, &EnemyRespawner::HandleSpawningReady);
	}
}

// The manager may ask for the counts before this component is created.
void EnemyRespawner::PrepareWave()
{
	if (m_IsPrepared)
	{
		return;
	}
	m_IsPrepared = true;
	m_ResourceContainer = GetComponent<RespawnerResourceContainer>();
	if (m_ResourceContainer)
	{
		m_ResourceContainer->m_Wave.Prepare(m_Duration, ClientManager::ClientsCount());
	}
}

void EnemyRespawner::HandleSpawningReady()
{
	m_SpawningManager->OnSpawningReady.Remove(this, &EnemyRespawner::HandleSpawningReady);
	m_IsSpawningManagerIsReady = true;
	if (!m_ResourceContainer)
	{
		return;
	}
	for (EnemyHolder& holder : m_ResourceContainer->m_Wave.EnemyQueue)
	{
		// Without a restriction for the asset, the entry keeps the pose flags it has.
		if (const auto restriction = m_SpawningManager->GetPoseRestriction(holder.m_EnemyAssetName))
		{
			holder.m_CanStand = restriction->m_CanStand;
			holder.m_CanLieProne = restriction->m_CanLieProne;
		}
	}
}

int EnemyRespawner::GetSpawningObjectCount(const std::string& inAssetName)
{
	PrepareWave();
	return m_ResourceContainer ? m_ResourceContainer->m_Wave.CountAtOnce(inAssetName) : 0;
}

int EnemyRespawner::GetEnemiesLeft() const
{
	return m_ResourceContainer ? static_cast<int>(m_ResourceContainer->m_Wave.EnemyQueue.size()) : 0;
}

void EnemyRespawner::OnTriggerMessage(Message inMessage, engine::SceneObject*)
{
	switch (inMessage)
	{
	case Message::On:
		// Each On message pays for one entry that is blocked by an event.
		++m_EventsReceived;
		break;
	case Message::Off:
		SetEnabled(false);
		break;
	case Message::Oneshot:
		SetEnabled(true);
		break;
	default:
		break;
	}
}

void EnemyRespawner::HandleEnabled()
{
	if (engine::Network::IsClient())
	{
		SetEnabled(false);
		return;
	}
	// On messages that came before the enabling don't count for this wave.
	m_EventsReceived = 0;
	for (const engine::Ref<EmitterRespawnerBase>& emitter : m_Emitters)
	{
		if (emitter)
		{
			emitter->SetSpawningManager(m_SpawningManager.Get());
		}
		else
		{
			engine::Log::Error("Emitter is null! " + LogName());
		}
	}
	m_WantToRun = true;
	// The raised number shows an older task that is still waiting that it is outdated.
	StartTask(DoWave(++m_TaskID));
}

void EnemyRespawner::HandleDisabled()
{
	// The running task sees this flag after its pause and then finishes the wave.
	m_WantToRun = false;
	if (BattleManager* battle = BattleManager::Instance())
	{
		battle->UnregisterSpawner(*this);
	}
}

// --- The wave ---

engine::Task EnemyRespawner::DoWave(int inTaskID)
{
	OnProgressChanged(0.0f);
	co_await engine::NextFrame();
	while (!m_IsSpawningManagerIsReady && m_WantToRun && inTaskID == m_TaskID)
	{
		co_await engine::NextFrame();
	}
	if (BattleManager* battle = BattleManager::Instance(); battle != nullptr && m_WantToRun && inTaskID == m_TaskID)
	{
		battle->RegisterSpawner(*this);
	}
	// Read once after the wait, as the base for the progress. After a restart it is just what is
	// left in the queue.
	const int total = GetEnemiesLeft();
	// Disabling and enabling the respawner starts a new task, which ends this one.
	while (inTaskID == m_TaskID)
	{
		// Done first, so that the front entry tested below isn't an overdue one.
		DropTimedOutHolders();
		int alive = CountAlive();
		const bool canSpawn = CanSpawnNext(alive);
		const bool hasSpawned = canSpawn && SpawnNext();
		// The new enemy arrives some frames later and isn't in CountAlive yet. Without the 1, the
		// last entry could give 0 queued plus 0 alive, and the wave would finish before its enemy
		// is there.
		alive += hasSpawned ? 1 : 0;
		if (hasSpawned || !canSpawn)
		{
			ReportProgress(alive, total);
		}
		const float pause = hasSpawned ? m_DelayBetweenSpawns : SECONDS_BETWEEN_CHECKS;
		co_await engine::Seconds(pause);
		// Uses the alive count from before the pause. The number is tested first, so that an
		// outdated task doesn't finish the wave of a newer one.
		if (inTaskID == m_TaskID && (!m_WantToRun || GetEnemiesLeft() + alive == 0))
		{
			Finish();
			break;
		}
	}
}

// Reached after disabling too, so listeners get the end and full progress even with entries left
// in the queue.
void EnemyRespawner::Finish()
{
	if (BattleManager* battle = BattleManager::Instance())
	{
		battle->UnregisterSpawner(*this);
	}
	OnSpawningFinished();
	OnProgressChanged(1.0f);
}

// An empty wave is finished from the start.
void EnemyRespawner::ReportProgress(int inAlive, int inTotal)
{
	// With 10 at the start, 4 queued and 2 alive, the progress is 1 - 6 / 10 = 0.4. The alive
	// count isn't limited to this wave, so the sum can exceed the total; the clamp then gives 0.
	const auto left = static_cast<float>(GetEnemiesLeft() + inAlive);
	OnProgressChanged(inTotal > 0 ? engine::Clamp01(1.0f - left / static_cast<float>(inTotal)) : 1.0f);
}

void EnemyRespawner::DropTimedOutHolders()
{
	// A negative time stamp means no limit. Only the front is examined, so an overdue entry behind
	// a valid one stays until it gets there.
	const auto isTooLate = [](const EnemyHolder& inHolder) {
		return inHolder.m_ValidTimeStamp >= 0.0 && inHolder.m_ValidTimeStamp < engine::Time::Now();
	};
	while (GetEnemiesLeft() > 0 && isTooLate(Queue().front()))
	{
		Queue().pop_front();
	}
}

bool EnemyRespawner::CanSpawnNext(int inAlive) const
{
	if (GetEnemiesLeft() == 0)
	{
		return false;
	}
	const EnemyHolder& next = Queue().front();
	// The limit is inclusive: with 2, an entry still comes while 2 are alive, which makes 3.
	return (!next.m_IsBlockedByEvent || m_EventsReceived > 0) && inAlive <= next.m_LiveEnemiesToContinueSpawning;
}

bool EnemyRespawner::SpawnNext()
{
	const EnemyHolder next = Queue().front();
	// Without a spawn point the entry stays in front and its event isn't spent, so a later check
	// can try it again.
	if (!SpawnOne(GetAvailableEmitters(next), next))
	{
		return false;
	}
	m_EventsReceived -= next.m_IsBlockedByEvent ? 1 : 0;
	Queue().pop_front();
	return true;
}

// Needs the resource container. Callers rely on GetEnemiesLeft being above 0, which it can't be
// without one.
std::deque<EnemyRespawnerDefs::EnemyHolder>& EnemyRespawner::Queue() const
{
	return m_ResourceContainer->m_Wave.EnemyQueue;
}

// --- Spawn points ---

EnemyRespawner::Candidates EnemyRespawner::GetAvailableEmitters(const EnemyHolder& inHolder) const
{
	const EmitterRespawnerBase::Players players = FindPlayers();
	Candidates candidates;
	// Uses blocked spawn points only if no other is available.
	for (const bool takesBlocked : {false, true})
	{
		for (const EmitterInfo& info : m_EmitterInfos)
		{
			EmitterRespawnerBase* const emitter = info.m_Emitter.Get();
			float dist2 = -1.0f;
			// The second pass lifts only this respawner's block; the pose and the emitter's own
			// conditions still apply.
			if ((takesBlocked || engine::Time::Now() >= info.m_BlockedTimeStamp) && emitter != nullptr &&
			    FitsPose(emitter->StateAfterSpawn(), inHolder) && emitter->CanEmit(players, dist2))
			{
				candidates.push_back({emitter, dist2});
			}
		}
		if (!candidates.empty())
		{
			break;
		}
	}
	if (inHolder.m_SpawnFarAway || inHolder.m_SpawnNear)
	{
		// Stable, so equal distances keep the order of m_Emitters. If both flags are set, far away
		// wins.
		std::stable_sort(candidates.begin(), candidates.end(), [&](const auto& inA, const auto& inB) {
			return inHolder.m_SpawnFarAway ? inA.m_Dist2ToPlayer > inB.m_Dist2ToPlayer
			                               : inA.m_Dist2ToPlayer < inB.m_Dist2ToPlayer;
		});
	}
	return candidates;
}

bool EnemyRespawner::SpawnOne(const Candidates& inCandidates, const EnemyHolder& inHolder)
{
	if (inCandidates.empty())
	{
		return false;
	}
	const bool isSorted = inHolder.m_SpawnNear || inHolder.m_SpawnFarAway;
	const int index = isSorted ? 0 : engine::Random::Range(0, static_cast<int>(inCandidates.size()));
	EmitterRespawnerBase& emitter = *inCandidates[static_cast<std::size_t>(index)].m_Emitter;
	// The emitter reads level and weapon when the enemy arrives, frames later, so they stay set
	// after this call.
	emitter.SetLevelIncrease(inHolder.m_LevelAdd);
	emitter.SetWeaponToEquip(inHolder.m_WeaponID);
	const auto action = m_ActionMapping.find(inHolder.m_EnemyAssetName);
	EnemyEmitterBase::AfterSpawn afterSpawn;
	if (action != m_ActionMapping.end())
	{
		// Copies the action and the flag, because the callback runs after this method has
		// returned.
		afterSpawn = [act = action->second, isForced = inHolder.m_ForceReward](PooledEnemy& inEnemy) {
			act(inEnemy, isForced);
		};
	}
	emitter.SpawnEnemy(inHolder.m_EnemyAssetName, afterSpawn);
	// Blocks at once, since the emitter's own cooldown starts only when the enemy arrives.
	AddBlockingTimeStamps(emitter);
	return true;
}

void EnemyRespawner::AddBlockingTimeStamps(const EmitterRespawnerBase& inEmitter)
{
	Block(inEmitter);
	for (const engine::Ref<EmitterRespawnerBase>& neighbor : inEmitter.NeighborEmitters())
	{
		if (neighbor)
		{
			Block(*neighbor);
		}
	}
}

void EnemyRespawner::Block(const EmitterRespawnerBase& inEmitter)
{
	const auto info = std::find_if(m_EmitterInfos.begin(), m_EmitterInfos.end(),
	                               [&](const EmitterInfo& inInfo) { return inInfo.m_Emitter.Get() == &inEmitter; });
	// Neighbors that aren't in m_Emitters have no entry here, so they are logged and not blocked.
	if (info != m_EmitterInfos.end())
	{
		info->m_BlockedTimeStamp = engine::Time::Now() + BLOCK_EMITTER_DURATION;
	}
	else
	{
		engine::Log::Error("Fatal error: Invalid Emitter [" + inEmitter.LogName() + "]");
	}
}
