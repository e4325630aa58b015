/*
 * Fills one object pool for each enemy type that the level's spawners use. When enabled, it works
 * out how many of a type are needed and requests the template; a loaded template becomes a pool,
 * and the one that completes the list raises OnSpawningReady. From then on enemies are taken by
 * name, which is the full quality name even if the low quality model was loaded. Load callbacks
 * address the template list by index, so HandleDisabled, which empties that list, also has to
 * invalidate pending loads through m_LoadingID.
 */
#include "unused/ai/spawning/EnemySpawningManager.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "game/assets/loading/AssetManager.h"
#include "game/characters/animation/HumanAnimator.h"
#include "game/presentation/quality/LODManager.h"
#include "game/weapons/holders/ArmoryManager.h"
#include "unused/ai/spawning/EnemyRespawner.h"
#include "unused/ai/spawning/EnemySpawningTrigger.h"
#include "unused/characters/models/PooledEnemy.h"

#include <algorithm>
#include <array>
#include <stdexcept>

using Fetchwell::AssetLoading::ArmoryManager;

namespace
{

const engine::Registration<EnemySpawningManager> ENEMY_SPAWNING_MANAGER("EnemySpawningManager");

// Characters of a level's story who don't fight.
constexpr std::array m_NotEnemyList{"Scripted_Clerk", "Scripted_Customer", "Scripted_Director", "Scripted_Courier"};

} // namespace

void EnemySpawningManager::AssetNameHolder::Describe(engine::RecordDescription<AssetNameHolder>& outRecord)
{
	// Only the two names come from the level. Template, Pool and PoseRestriction are filled in
	// while loading.
	outRecord.Field("m_AssetName", &AssetNameHolder::m_AssetName);
	outRecord.Field("m_AssetNameLowQuality", &AssetNameHolder::m_AssetNameLowQuality);
}

void EnemySpawningManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_EnemyTemplateList", &EnemySpawningManager::m_EnemyTemplateList);
}

// --- Counting ---

int EnemySpawningManager::GetEnemiesCount(const std::string& inName, const Triggers& inTriggers,
                                          const Respawners& inRespawners)
{
	// The result is the largest single demand, not the sum of all. If two triggers need 3 and 5 of
	// a type and a respawner needs 4, it is 5.
	int most = 0;
	for (const EnemySpawningTrigger* trigger : inTriggers)
	{
		int sum = 0;
		for (const auto& receiver : trigger->MessageReceivers())
		{
			// A respawner wired to a trigger is left out of the trigger's sum, because the loop
			// below rates respawners on their own. Empty slots add 0.
			const bool counts = receiver && dynamic_cast<EnemyRespawner*>(receiver.Get()) == nullptr;
			sum += counts ? receiver->GetSpawningObjectCount(inName) : 0;
		}
		most = std::max(most, sum);
	}
	for (EnemyRespawner* respawner : inRespawners)
	{
		most = std::max(most, respawner->GetSpawningObjectCount(inName));
	}
	return most;
}

int EnemySpawningManager::GetTotalEnemyCount() const
{
	const Triggers triggers = Holder().GetComponentsInChildren<EnemySpawningTrigger>(true);
	const Respawners respawners = Holder().GetComponentsInChildren<EnemyRespawner>(true);
	// Adds up the peaks of the separate types. These peaks may belong to different triggers, so
	// the total can exceed what is alive at any one moment.
	int total = 0;
	for (const AssetNameHolder& holder : m_EnemyTemplateList)
	{
		const bool isEnemy =
		    std::find(m_NotEnemyList.begin(), m_NotEnemyList.end(), holder.m_AssetName) == m_NotEnemyList.end();
		total += isEnemy ? GetEnemiesCount(holder.m_AssetName, triggers, respawners) : 0;
	}
	return total;
}

// --- Loading ---

void EnemySpawningManager::HandleEnabled()
{
	const Triggers triggers = Holder().GetComponentsInChildren<EnemySpawningTrigger>(true);
	const Respawners respawners = Holder().GetComponentsInChildren<EnemyRespawner>(true);
	for (std::size_t i = 0; i < m_EnemyTemplateList.size(); ++i)
	{
		const std::string& name = m_EnemyTemplateList[i].m_AssetName;
		const int count = GetEnemiesCount(name, triggers, respawners);
		if (count > 0)
		{
			LoadTemplate(i, count);
		}
		else
		{
			engine::Log::Error("Enemy template not loaded, no spawner uses it: " + name);
		}
	}
	ArmoryManager::SetSpawningManager(this);
	s_ActiveSpawningManager = this;
}

void EnemySpawningManager::LoadTemplate(std::size_t inIndex, int inCount)
{
	using Fetchwell::AssetLoading::AssetManager;
	const AssetNameHolder& holder = m_EnemyTemplateList[inIndex];
	const LODDefs::LOD quality = LODManager::CurrentModelLOD();
	const std::string& asset = quality == LODDefs::LOD::Low ? holder.m_AssetNameLowQuality : holder.m_AssetName;
	// The load can finish after this manager was disabled. The captured id then no longer equals
	// m_LoadingID, and the result is dropped before inIndex is used on the emptied list.
	const auto onLoaded = [self = engine::Ref(this), id = m_LoadingID, inIndex,
	                       inCount](std::shared_ptr<engine::Template> inTemplate) {
		if (self && self->m_LoadingID == id)
		{
			self->HandleTemplateLoaded(inIndex, inCount, inTemplate);
		}
	};
	try
	{
		AssetManager::GetAssetFromResource<engine::Template>(AssetManager::AssetType::Characters, asset, quality,
		                                                     AssetManager::Priority::High, onLoaded);
	}
	catch (const std::exception& error)
	{
		// Catching here lets the loop in HandleEnabled go on with the remaining types.
		engine::Log::Error(error.what());
	}
}

void EnemySpawningManager::HandleTemplateLoaded(std::size_t inIndex, int inCount,
                                                const std::shared_ptr<engine::Template>& inTemplate)
{
	AssetNameHolder& holder = m_EnemyTemplateList[inIndex];
	if (inTemplate == nullptr)
	{
		engine::Log::Error("Failed to load: " + holder.m_AssetName);
		return;
	}
	holder.Template = inTemplate;
	// Destroying a pool also destroys its container.
	engine::SceneObject& container = engine::SceneObject::Create("Pool_" + holder.m_AssetName, &Holder());
	// Poses are read from a created enemy's animator, so each new enemy of the type writes the
	// same entry again. The index is checked because the list may have been emptied since.
	const auto onCreated = [self = engine::Ref(this), inIndex, name = holder.m_AssetName](PooledEnemy& inEnemy) {
		inEnemy.ResourceName = name;
		const auto* animator = inEnemy.GetComponentInChildren<HumanAnimator>(true);
		if (self && animator != nullptr && inIndex < self->m_EnemyTemplateList.size())
		{
			const PartMovement::Movement& movement = animator->MovementData();
			self->m_EnemyTemplateList[inIndex].PoseRestriction = {movement.m_CanStand, movement.m_CanLieProne};
		}
	};
	holder.Pool = SceneObjectPool<PooledEnemy>::CreatePool(inCount, {*inTemplate}, &container, this, onCreated);
	// Template and Pool are both set by now, so a listener can acquire enemies straight away.
	// Types may finish loading in any order.
	if (IsReady())
	{
		OnSpawningReady();
	}
}

bool EnemySpawningManager::IsReady() const
{
	// std::all_of is true for an empty range, so the empty list is ruled out first. One entry
	// without a template, whether it failed or is still loading, keeps the manager from being
	// ready.
	return !m_EnemyTemplateList.empty() &&
	       std::all_of(m_EnemyTemplateList.begin(), m_EnemyTemplateList.end(),
	                   [](const AssetNameHolder& inHolder) { return inHolder.Template != nullptr; });
}

void EnemySpawningManager::HandleDisabled()
{
	s_ActiveSpawningManager = nullptr;
	++m_LoadingID;
	for (const AssetNameHolder& holder : m_EnemyTemplateList)
	{
		// Types whose template has not arrived have no pool yet.
		if (holder.Pool != nullptr)
		{
			holder.Pool->DestroyPool();
		}
	}
	m_EnemyTemplateList.clear();
	ArmoryManager::SetSpawningManager(nullptr);
}

// --- Access ---

const EnemySpawningManager::AssetNameHolder* EnemySpawningManager::FindHolder(const std::string& inName) const
{
	// The result points into m_EnemyTemplateList and is valid only until that list changes. Use it
	// at once and don't store it.
	const auto found = std::find_if(m_EnemyTemplateList.begin(), m_EnemyTemplateList.end(),
	                                [&](const AssetNameHolder& inHolder) { return inHolder.m_AssetName == inName; });
	return found != m_EnemyTemplateList.end() ? &*found : nullptr;
}

// The result is also nullptr while the type has no pool yet, so a caller can't tell "still
// loading" from "all in use" by it.
PooledEnemy* EnemySpawningManager::GetEnemyFromPool(const std::string& inName)
{
	const AssetNameHolder* holder = FindHolder(inName);
	if (holder == nullptr)
	{
		throw std::invalid_argument("Invalid name " + inName);
	}
	// An empty pool would create another enemy.
	return holder->Pool != nullptr && holder->Pool->Count() > 0 ? holder->Pool->Acquire() : nullptr;
}

// Stays empty until the pool has created an enemy of this type that has a HumanAnimator.
std::optional<EnemyRespawnerDefs::PoseRestrictions>
EnemySpawningManager::GetPoseRestriction(const std::string& inName) const
{
	const AssetNameHolder* holder = FindHolder(inName);
	if (holder == nullptr)
	{
		throw std::invalid_argument("Invalid name: " + inName);
	}
	return holder->PoseRestriction;
}
