#pragma once

#include "engine/core/Component.h"

namespace MultiplayerDefs
{
enum class Side : int;
}

// Spawn point: players and bots enter a round and respawn here, facing in its direction.
class PlayerRespawnPoint final : public engine::Component
{
public:
	enum class RespawnerType : int
	{
		SinglePlayerOrCoop = 0,
		PVP = 1,
		TeamBlue = 2,
		TeamRed = 3
	};

	bool IsValidGameMode(MultiplayerDefs::Side inSide) const;
	// With inCountTime, also requires that the last use was long enough ago.
	bool CanBeUsed(MultiplayerDefs::Side inSide, bool inCountTime) const;
	bool IsUsedUp() const { return m_UseCount == 0; }
	void DecreaseUseCount() { --m_UseCount; }
	// Game time until which it counts as recently used.
	void SetBlockingTimestamp(double inTime) { m_BlockingTimeStamp = inTime; }

	static void Describe(engine::TypeDescription& outType);

private:
	int m_UseCount = -1; // negative: unlimited
	RespawnerType m_RespawnerType = RespawnerType::SinglePlayerOrCoop;
	double m_BlockingTimeStamp = 0.0;
};
