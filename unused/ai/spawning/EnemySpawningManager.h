#pragma once

#include "engine/core/Template.h"
#include "game/core/pools/SceneObjectPool.h"
#include "unused/ai/spawning/EnemyRespawnerDefs.h"

#include <optional>

namespace engine
{
template <class Record>
class RecordDescription;
}

class EnemyRespawner;
class EnemySpawningTrigger;
class PooledEnemy;

// Owns the object pools of a level's enemies. Counts how many of each type the triggers and respawners below it can
// need at once, and creates that many in advance.
class EnemySpawningManager final : public engine::Component
{
public:
	struct AssetNameHolder
	{
		std::string m_AssetName; // also the name that emitters use
		std::string m_AssetNameLowQuality;
		std::shared_ptr<engine::Template> Template; // null until it is loaded
		std::shared_ptr<SceneObjectPool<PooledEnemy>> Pool;
		std::optional<EnemyRespawnerDefs::PoseRestrictions> PoseRestriction;

		static void Describe(engine::RecordDescription<AssetNameHolder>& outRecord);
	};
	using Triggers = std::vector<EnemySpawningTrigger*>;
	using Respawners = std::vector<EnemyRespawner*>;

	// Raised when all types are loaded.
	engine::Event<> OnSpawningReady;

	// Returns the enabled manager, or nullptr.
	static EnemySpawningManager* ActiveSpawningManager() { return s_ActiveSpawningManager.Get(); }

	bool IsReady() const;
	// These throw for an unknown name. GetEnemyFromPool returns nullptr while all enemies of that type are in use.
	PooledEnemy* GetEnemyFromPool(const std::string& inName);
	std::optional<EnemyRespawnerDefs::PoseRestrictions> GetPoseRestriction(const std::string& inName) const;

	static int GetEnemiesCount(const std::string& inName, const Triggers& inTriggers, const Respawners& inRespawners);
	int GetTotalEnemyCount() const;

	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override;

private:
	void LoadTemplate(std::size_t inIndex, int inCount);
	void HandleTemplateLoaded(std::size_t inIndex, int inCount, const std::shared_ptr<engine::Template>& inTemplate);
	const AssetNameHolder* FindHolder(const std::string& inName) const;

	std::vector<AssetNameHolder> m_EnemyTemplateList;
	int m_LoadingID = 0;

	static inline engine::Ref<EnemySpawningManager> s_ActiveSpawningManager;
};
