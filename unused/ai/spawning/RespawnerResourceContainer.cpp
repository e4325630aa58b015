/*
 * Expands the level's description of a wave into a flat queue with one holder per enemy. Prepare
 * scales the group sizes and limits by the number of clients and gives each holder the number of
 * living enemies at which it may still spawn. CountAtOnce then reads these limits back from the
 * queue, so it needs a prepared wave and returns 0 for an empty queue.
 */
#include "unused/ai/spawning/RespawnerResourceContainer.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"

#include <algorithm>
#include <cmath>

using EnemyRespawnerDefs::EnemyHolder;

namespace
{

const engine::Registration<RespawnerResourceContainer> RESPAWNER_RESOURCE_CONTAINER("RespawnerResourceContainer");

// Rounds halves to even.
int ToNearest(float inValue)
{
	// So 2.5 becomes 2 and 3.5 becomes 4, in the default rounding mode.
	return static_cast<int>(std::nearbyint(inValue));
}

} // namespace

void RespawnerResourceContainer::Group::AssetNameHolder::Describe(engine::RecordDescription<AssetNameHolder>& outRecord)
{
	outRecord.Field("m_AssetName", &AssetNameHolder::m_AssetName);
	outRecord.Field("m_WeaponToEquip", &AssetNameHolder::m_WeaponToEquip);
	outRecord.Field("m_ForceReward", &AssetNameHolder::m_ForceReward);
	outRecord.Field("m_OnlyOnceInWave", &AssetNameHolder::m_OnlyOnceInWave);
}

void RespawnerResourceContainer::Group::Describe(engine::RecordDescription<Group>& outRecord)
{
	outRecord.Field("m_IsBlockedByEvent", &Group::m_IsBlockedByEvent);
	outRecord.Field("m_Count", &Group::m_Count);
	outRecord.Field("m_EntryCount", &Group::m_EntryCount);
	outRecord.Field("m_EntryTimeOverride", &Group::m_EntryTimeOverride);
	outRecord.Field("m_MaxAtOnce", &Group::m_MaxAtOnce);
	outRecord.Field("m_LevelAdd", &Group::m_LevelAdd);
	outRecord.Field("m_SpawnNear", &Group::m_SpawnNear);
	outRecord.Field("m_SpawnFarAway", &Group::m_SpawnFarAway);
	outRecord.Field("m_Assets", &Group::m_Assets);
}

void RespawnerResourceContainer::Wave::Describe(engine::RecordDescription<Wave>& outRecord)
{
	outRecord.Field("m_MaxAtOnceLimit", &Wave::m_MaxAtOnceLimit);
	outRecord.Field("m_IncreaseMaxAtOncePerClient", &Wave::m_IncreaseMaxAtOncePerClient);
	outRecord.Field("m_CountPerClientMultiplier", &Wave::m_CountPerClientMultiplier);
	outRecord.Field("m_GroupList", &Wave::m_GroupList);
}

void RespawnerResourceContainer::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Wave", &RespawnerResourceContainer::m_Wave);
}

std::vector<std::vector<WeaponDefs::WeaponID>> RespawnerResourceContainer::WeaponsToPreload() const
{
	std::vector<std::vector<WeaponDefs::WeaponID>> groups;
	for (const Group& group : m_Wave.m_GroupList)
	{
		std::vector<WeaponDefs::WeaponID>& weapons = groups.emplace_back();
		for (const Group::AssetNameHolder& asset : group.m_Assets)
		{
			weapons.push_back(asset.m_WeaponToEquip);
		}
	}
	return groups;
}

int RespawnerResourceContainer::Wave::GetTotalMaxAtOnce(int inClients) const
{
	// With a limit of 4, an increase of 0.5 and 3 clients, 1.5 rounds to 2 and the total is 6. A
	// single client adds nothing, as 0.5 rounds to 0.
	return m_MaxAtOnceLimit + ToNearest(m_IncreaseMaxAtOncePerClient * static_cast<float>(inClients));
}

int RespawnerResourceContainer::Wave::GetMaxAtOnce(const Group& inGroup, int inClients) const
{
	return inGroup.m_MaxAtOnce + ToNearest(static_cast<float>(inClients) * m_IncreaseMaxAtOncePerClient);
}

int RespawnerResourceContainer::Wave::GetEnemiesCount(const Group& inGroup, int inClients) const
{
	// Each client adds the part of the multiplier above 1. A count of 4 with a multiplier of 1.5
	// and 2 clients gives 4 * 2 = 8.
	const float increase = (m_CountPerClientMultiplier - 1.0f) * static_cast<float>(inClients) + 1.0f;
	return ToNearest(static_cast<float>(inGroup.m_Count) * increase);
}

void RespawnerResourceContainer::Wave::Prepare(float inDuration, int inClients)
{
	EnemyQueue.clear();
	const int total = GetTotalMaxAtOnce(inClients);
	for (std::size_t g = 0; g < m_GroupList.size(); ++g)
	{
		const Group& group = m_GroupList[g];
		// A group expires when the next one is due, so the last has no limit. With a duration of
		// 60 and a next entry of 0.5, that is 30 seconds after this call.
		const bool isLimited = inDuration > 0.0f && g + 1 < m_GroupList.size();
		const double validUntil =
		    isLimited ? engine::Time::Now() + m_GroupList[g + 1].m_EntryTimeOverride * inDuration : -1.0;
		const std::size_t assetCount = group.m_Assets.size();
		const auto count =
		    static_cast<std::size_t>(assetCount > 0 ? std::max(GetEnemiesCount(group, inClients), 0) : 0);
		for (std::size_t i = 0; i < count; ++i)
		{
			const Group::AssetNameHolder& asset = group.m_Assets[i % assetCount];
			// Skipped entries are not replaced. Assets A and B with a count of 5 give A B A B A,
			// but A B A A if B is allowed only once.
			if (i >= assetCount && asset.m_OnlyOnceInWave)
			{
				continue;
			}
			const int groupLimit = GetMaxAtOnce(group, inClients) - 1;
			// The limits are one below the maximum because the new enemy is added to those alive.
			// The first enemy of a group can wait for fewer, and with an m_EntryCount of 0 it
			// waits until nobody is left.
			const int limit = i == 0 ? std::min(group.m_EntryCount, groupLimit) : groupLimit;
			EnemyHolder& holder = EnemyQueue.emplace_back();
			holder.m_IsBlockedByEvent = i == 0 && group.m_IsBlockedByEvent;
			holder.m_LiveEnemiesToContinueSpawning = std::min(limit, total - 1);
			holder.m_SpawnNear = group.m_SpawnNear;
			holder.m_SpawnFarAway = group.m_SpawnFarAway;
			holder.m_EnemyAssetName = asset.m_AssetName;
			holder.m_WeaponID = asset.m_WeaponToEquip;
			holder.m_LevelAdd = group.m_LevelAdd;
			holder.m_ValidTimeStamp = validUntil;
			holder.m_ForceReward = asset.m_ForceReward;
		}
	}
}

int RespawnerResourceContainer::Wave::CountAtOnce(const std::string& inAssetName) const
{
	int count = 0;
	int most = 0;
	for (const EnemyHolder& holder : EnemyQueue)
	{
		// Replays the queue at its fullest: before a spawn, no more than the holder's limit can be
		// alive. Four enemies of this type with limits 2, 2, 2, 0 give counts of 1, 2, 3, 1, so
		// the result is 3.
		count = std::min(count, holder.m_LiveEnemiesToContinueSpawning);
		count += holder.m_EnemyAssetName == inAssetName ? 1 : 0;
		most = std::max(most, count);
	}
	return most;
}
