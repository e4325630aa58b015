#pragma once

#include "game/defs/characters/EnemyDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/match/triggers/MessageReceiver.h"
#include "unused/ai/spawning/EnemyRespawnerDefs.h"

class EnemySpawningManager;
class HumanController;
class POIItem;
class PooledEnemy;

// Base of the components that an EnemySpawningTrigger activates.
class EnemySpawningTriggerMessageReceiver : public MessageReceiver
{
public:
	engine::Event<PooledEnemy&> OnEnemySpawned;

	bool IsEnabled() const override { return engine::Component::IsEnabled(); }
	// Returns how many enemies of that type it can have in the level at once.
	virtual int GetSpawningObjectCount(const std::string& inAssetName) = 0;
	void FireEnemySpawnedEvent(PooledEnemy& inEnemy) { OnEnemySpawned(inEnemy); }
};

// Spawn point of enemies, with their initial state. Takes them from the object pools of its manager.
class EnemyEmitterBase : public EnemySpawningTriggerMessageReceiver
{
public:
	using AfterSpawn = engine::Callback<void(PooledEnemy&)>;

	// Spawns the enemy some frames later, as soon as the pool has one. Not on clients.
	void SpawnEnemy(const std::string& inAssetName, const AfterSpawn& inAfterSpawn);
	PooledEnemy* GetLastSpawnedObject() const { return m_LastSpawnedEnemy.Get(); }
	void SetSpawningManager(EnemySpawningManager* inManager);
	void SetupHumanController(HumanController& outController);

	EnemyDefs::TargetHumanPosition StateAfterSpawn() const { return m_StateAfterSpawn; }
	WeaponDefs::WeaponID WeaponToEquip() const { return m_WeaponToEquip; }
	void SetWeaponToEquip(WeaponDefs::WeaponID inWeapon) { m_WeaponToEquip = inWeapon; }
	void SetLevelIncrease(int inLevel) { m_LevelIncrease = inLevel; }

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleDestroyed() override;

protected:
	virtual void OnEnemyEmitted(const std::string& inAssetName, PooledEnemy& inEnemy) = 0;
	virtual void SetupHumanMemory(HumanController& outController);

private:
	engine::Task SpawnWhenAvailable(std::string inAssetName, AfterSpawn inAfterSpawn);
	void SetupEnemy(PooledEnemy& outEnemy);
	void SetupWeapon(PooledEnemy& outEnemy) const;

	// --- From the level ---
	EnemyDefs::TargetHumanPosition m_StateAfterSpawn = EnemyDefs::TargetHumanPosition::LetAIDecideStartStanding;
	EnemyDefs::TargetHumanMoveSpeed m_MovementSpeed = EnemyDefs::TargetHumanMoveSpeed::LetAIDecide;
	WeaponDefs::WeaponID m_WeaponToEquip = WeaponDefs::WeaponID::Hands;
	float m_BlockStandUpTime = 5.0f; // seconds
	bool m_AttackAfterSpawn = false; // otherwise they are idle until alerted
	bool m_BlockJumping = false;
	bool m_PutInScript = false;
	int m_LevelIncrease = 0;
	int m_MinimalClientsCountToSpawn = 0;

	// --- State ---
	engine::Ref<EnemySpawningManager> m_SpawningManager;
	engine::Ref<PooledEnemy> m_LastSpawnedEnemy;
};

// Spawns enemies of one type, one for each message.
class EnemyEmitter final : public EnemyEmitterBase
{
public:
	using EnemyEmitterBase::SpawnEnemy;
	void SpawnEnemy() { SpawnEnemy(m_EnemyAssetName, {}); }
	int GetSpawningObjectCount(const std::string& inAssetName) override { return inAssetName == m_EnemyAssetName; }

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

protected:
	void OnTriggerMessage(TriggerDefs::Message inMessage, engine::SceneObject* inSource) override;
	void OnEnemyEmitted(const std::string&, PooledEnemy& inEnemy) override { FireEnemySpawnedEvent(inEnemy); }
	void SetupHumanMemory(HumanController& outController) override;

private:
	std::string m_EnemyAssetName;
	engine::Ref<POIItem> m_POIItem; // where spawned enemies start; may be null
};
