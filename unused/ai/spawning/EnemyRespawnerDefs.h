#pragma once

#include "engine/core/Trackable.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/defs/weapons/WeaponID.h"

#include <string>

class EmitterRespawnerBase;

namespace EnemyRespawnerDefs
{

// The poses that a type of enemy can take.
struct PoseRestrictions
{
	bool m_CanStand = false;
	bool m_CanLieProne = false;
};

// A spawn point that is available for the next enemy.
struct EmitterInfo
{
	EmitterRespawnerBase* m_Emitter = nullptr;
	float m_Dist2ToPlayer = -1.0f; // to the last player tested
};

// An enemy in the queue of a wave.
struct EnemyHolder
{
	bool m_IsBlockedByEvent = false;
	int m_LiveEnemiesToContinueSpawning = 0; // spawns while at most that many are alive
	bool m_SpawnNear = false;
	bool m_SpawnFarAway = false;
	std::string m_EnemyAssetName;
	WeaponDefs::WeaponID m_WeaponID = WeaponDefs::WeaponID::Hands;
	bool m_CanStand = true;
	bool m_CanLieProne = true;
	int m_LevelAdd = 0;
	double m_ValidTimeStamp = -1.0; // dropped after that; below 0: never
	bool m_ForceReward = false;
};

} // namespace EnemyRespawnerDefs
