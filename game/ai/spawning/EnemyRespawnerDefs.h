#pragma once

#include "engine/core/Trackable.h"
#include "game/defs/weapons/WeaponDefs.h"

#include <string>

class EmitterRespawnerBase;

namespace EnemyRespawnerDefs
{

// What the body of a kind of enemy can do.
struct PoseRestrictions
{
	bool m_CanStand = false;
	bool m_CanLieProne = false;
};

// An emitter that could let the next enemy in.
struct EmitterInfo
{
	EmitterRespawnerBase* m_Emitter = nullptr;
	float m_Dist2ToPlayer = -1.0f; // to the last player tested
};

// An enemy who waits for his turn.
struct EnemyHolder
{
	bool m_IsBlockedByEvent = false;
	int m_LiveEnemiesToContinueSpawning = 0; // he comes while at most so many are alive
	bool m_SpawnNear = false;
	bool m_SpawnFarAway = false;
	std::string m_EnemyAssetName;
	WeaponDefs::WeaponID m_WeaponID = WeaponDefs::WeaponID::Hands;
	bool m_CanStand = true;
	bool m_CanLieProne = true;
	int m_LevelAdd = 0;
	double m_ValidTimeStamp = -1.0; // too late for him after that; below 0: never
	bool m_ForceReward = false;
};

} // namespace EnemyRespawnerDefs
