#pragma once

#include "engine/core/Component.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/weapons/holders/IWeaponPreloadSource.h"
#include "unused/ai/spawning/EnemyRespawnerDefs.h"

#include <deque>

namespace engine
{
template <class Record>
class RecordDescription;
}

// The wave of the EnemyRespawner on the same object.
class RespawnerResourceContainer final : public engine::Component, public IWeaponPreloadSource
{
public:
	// Enemies that spawn one after another.
	struct Group
	{
		struct AssetNameHolder
		{
			std::string m_AssetName;
			WeaponDefs::WeaponID m_WeaponToEquip = WeaponDefs::WeaponID::Hands;
			bool m_ForceReward = false;
			bool m_OnlyOnceInWave = false;

			static void Describe(engine::RecordDescription<AssetNameHolder>& outRecord);
		};

		bool m_IsBlockedByEvent = false; // the first one waits for a trigger event
		int m_Count = 7;
		int m_EntryCount = 0;              // maximum enemies alive when the first one spawns
		float m_EntryTimeOverride = -1.0f; // previous group expires after this share of duration
		int m_MaxAtOnce = 7;
		int m_LevelAdd = 0;
		bool m_SpawnNear = false;
		bool m_SpawnFarAway = false;
		std::vector<AssetNameHolder> m_Assets; // used in rotation

		static void Describe(engine::RecordDescription<Group>& outRecord);
	};

	struct Wave
	{
		int m_MaxAtOnceLimit = 10;
		float m_IncreaseMaxAtOncePerClient = 0.5f;
		float m_CountPerClientMultiplier = 1.1f;
		std::vector<Group> m_GroupList;
		std::deque<EnemyRespawnerDefs::EnemyHolder> EnemyQueue;

		int GetTotalMaxAtOnce(int inClients) const;
		int GetMaxAtOnce(const Group& inGroup, int inClients) const;
		int GetEnemiesCount(const Group& inGroup, int inClients) const;
		// Fills the queue again. With a duration, a group expires when the next one is due.
		void Prepare(float inDuration, int inClients);
		// Returns how many enemies of that type can be alive at once.
		int CountAtOnce(const std::string& inAssetName) const;

		static void Describe(engine::RecordDescription<Wave>& outRecord);
	};

	Wave m_Wave;

	std::vector<std::vector<WeaponDefs::WeaponID>> WeaponsToPreload() const override;

	static void Describe(engine::TypeDescription& outType);
};
