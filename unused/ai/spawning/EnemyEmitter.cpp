/*
 * Turns a request for an enemy into a placed and equipped one. SpawnEnemy refuses on clients and
 * when too few clients are connected, then starts a task that waits for the manager's pool. Once
 * the pool gives an enemy, the task places and activates it, sets up its level, controller, memory
 * and weapon, and only then reports it through OnEnemyEmitted and the caller's callback. Derived
 * emitters hook in through OnEnemyEmitted and SetupHumanMemory.
 */
#include "unused/ai/spawning/EnemyEmitter.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/net/Network.h"
#include "game/ai/controllers/EnemyInitializer.h"
#include "game/ai/controllers/HumanController.h"
#include "game/ai/framework/HumanMemory.h"
#include "game/ai/memory/BodyRecords.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/server/roster/ClientManager.h"
#include "game/weapons/holders/Weapon3PVManipulatorWithLoader.h"
#include "unused/ai/nodes/moving/POIItem.h"
#include "unused/ai/spawning/EnemySpawningManager.h"
#include "unused/characters/models/PooledEnemy.h"

using Fetchwell::AssetLoading::AssetLoaders::Weapon3PVManipulatorWithLoader;
using WeaponDefs::WeaponID;

namespace
{

const engine::Registration<EnemyEmitter> ENEMY_EMITTER("EnemyEmitter");

// Without multiplayer the count is 0, so a minimum of 0 still lets enemies appear and a minimum of
// 1 doesn't.
int CountClients()
{
	return NetworkingUtilities::IsMultiplayerRunning() ? ClientManager::ClientsCount() : 0;
}

} // namespace

void EnemyEmitterBase::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_StateAfterSpawn", &EnemyEmitterBase::m_StateAfterSpawn);
	outType.Field("m_MovementSpeed", &EnemyEmitterBase::m_MovementSpeed);
	outType.Field("m_WeaponToEquip", &EnemyEmitterBase::m_WeaponToEquip);
	outType.Field("m_BlockStandUpTime", &EnemyEmitterBase::m_BlockStandUpTime);
	outType.Field("m_AttackAfterSpawn", &EnemyEmitterBase::m_AttackAfterSpawn);
	outType.Field("m_BlockJumping", &EnemyEmitterBase::m_BlockJumping);
	outType.Field("m_PutInScript", &EnemyEmitterBase::m_PutInScript);
	outType.Field("m_LevelIncrease", &EnemyEmitterBase::m_LevelIncrease);
	outType.Field("m_MinimalClientsCountToSpawn", &EnemyEmitterBase::m_MinimalClientsCountToSpawn);
}

void EnemyEmitterBase::HandleCreated()
{
	// A manager that was set before creation is kept; otherwise one is looked for among the
	// parents.
	m_SpawningManager = m_SpawningManager ? m_SpawningManager : GetComponentInParents<EnemySpawningManager>();
}

void EnemyEmitterBase::HandleDestroyed()
{
	// The enemy was detached from this object when it was spawned, so it has to be deactivated
	// here explicitly.
	if (m_LastSpawnedEnemy)
	{
		m_LastSpawnedEnemy->Deactivate(true);
	}
	m_LastSpawnedEnemy = nullptr;
}

void EnemyEmitterBase::SetSpawningManager(EnemySpawningManager* inManager)
{
	m_SpawningManager = inManager;
}

void EnemyEmitterBase::SpawnEnemy(const std::string& inAssetName, const AfterSpawn& inAfterSpawn)
{
	if (engine::Network::IsClient())
	{
		engine::Log::Error("Spawning on client!");
		return;
	}
	if (CountClients() >= m_MinimalClientsCountToSpawn)
	{
		StartTask(SpawnWhenAvailable(inAssetName, inAfterSpawn));
	}
}

// Takes copies, since the task goes on for frames after the caller's arguments may be gone.
engine::Task EnemyEmitterBase::SpawnWhenAvailable(std::string inAssetName, AfterSpawn inAfterSpawn)
{
	co_await engine::NextFrame();
	PooledEnemy* enemy = m_SpawningManager ? m_SpawningManager->GetEnemyFromPool(inAssetName) : nullptr;
	// Tries again every second frame. The manager is tested each time because it can disappear
	// during a wait, which is the only way out of the loop without an enemy.
	while (m_SpawningManager && enemy == nullptr)
	{
		co_await engine::NextFrame();
		co_await engine::NextFrame();
		enemy = m_SpawningManager ? m_SpawningManager->GetEnemyFromPool(inAssetName) : nullptr;
	}
	if (enemy == nullptr)
	{
		co_return;
	}
	m_LastSpawnedEnemy = enemy;
	enemy->Holder().SetParent(nullptr);
	// Placed before Activate, so the enemy is already at the spawn point when it becomes active.
	enemy->Holder().SetPose(Holder().Position(), Holder().Rotation());
	enemy->Activate();
	SetupEnemy(*enemy);
	SetupWeapon(*enemy);
	// Comes last, so that listeners and the callback receive an enemy whose state and weapon have
	// been handled.
	OnEnemyEmitted(inAssetName, *enemy);
	inAfterSpawn(*enemy);
}

void EnemyEmitterBase::SetupEnemy(PooledEnemy& outEnemy)
{
	auto* initializer = outEnemy.GetComponent<EnemyInitializer>();
	if (initializer == nullptr)
	{
		return;
	}
	initializer->SetupEnemy(m_LevelIncrease);
	// Other controllers only get the level set above.
	if (auto* controller = dynamic_cast<HumanController*>(initializer->AIController()))
	{
		SetupHumanController(*controller);
	}
}

void EnemyEmitterBase::SetupHumanController(HumanController& outController)
{
	outController.SetPose(m_StateAfterSpawn);
	outController.SetMoveSpeed(m_MovementSpeed);
	SetupHumanMemory(outController);
}

void EnemyEmitterBase::SetupHumanMemory(HumanController& outController)
{
	HumanMemory* const memory = outController.MemorySpecific();
	if (memory == nullptr)
	{
		return;
	}
	auto& script = memory->Script;
	script.BlockStandUpAfterSpawn = m_BlockStandUpTime;
	script.BlockJumping = m_BlockJumping;
	script.ScriptOverride = m_PutInScript;
	script.StartingPosition = Holder().Position();
	memory->Status.IsInIdle = !m_AttackAfterSpawn;
	auto& targets = memory->Targets;
	// The enemy comes from a pool, so recommendations from an earlier use are cleared.
	targets.RecommendedTarget = nullptr;
	targets.RecommendedTargetDesirability = 0.0f;
	if (targets.RecommendedMovePositionDistance != nullptr)
	{
		targets.RecommendedMovePositionDistance->SetIsValid(false);
	}
	targets.SetRecommendedMovePosition({});
}

void EnemyEmitterBase::SetupWeapon(PooledEnemy& outEnemy) const
{
	// With these two values there is nothing to equip.
	if (m_WeaponToEquip == WeaponID::Error || m_WeaponToEquip == WeaponID::Hands)
	{
		return;
	}
	if (auto* weapons = outEnemy.GetComponentInChildren<Weapon3PVManipulatorWithLoader>(true))
	{
		weapons->UseWeapon(m_WeaponToEquip);
	}
	else
	{
		engine::Log::Error("Fatal error: SetupWeapon(" + std::string(engine::EnumName(m_WeaponToEquip)) +
		                   ") - no Weapon3PVManipulatorWithLoader!");
	}
}

void EnemyEmitter::Describe(engine::TypeDescription& outType)
{
	EnemyEmitterBase::Describe(outType);
	outType.Field("m_EnemyAssetName", &EnemyEmitter::m_EnemyAssetName);
}

void EnemyEmitter::HandleCreated()
{
	EnemyEmitterBase::HandleCreated();
	m_POIItem = GetComponent<POIItem>();
}

void EnemyEmitter::OnTriggerMessage(TriggerDefs::Message inMessage, engine::SceneObject*)
{
	// Other messages are ignored.
	if (inMessage == TriggerDefs::Message::Oneshot)
	{
		SpawnEnemy();
	}
}

void EnemyEmitter::SetupHumanMemory(HumanController& outController)
{
	// The base goes first, then the item found beside the emitter is added. The memory is tested
	// again because the base returns silently without it.
	EnemyEmitterBase::SetupHumanMemory(outController);
	if (m_POIItem && outController.MemorySpecific() != nullptr)
	{
		outController.MemorySpecific()->Script.ActualPOI = m_POIItem;
	}
}
