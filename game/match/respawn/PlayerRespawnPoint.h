#pragma once

#include "engine/core/Component.h"

namespace MultiplayerDefs
{
enum class Side : int;
}

// A place where players and bots enter a round and return after their death; they look where it looks.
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
	// Also asks whether the latest use is long enough ago, if wanted.
	bool CanBeUsed(MultiplayerDefs::Side inSide, bool inCountTime) const;
	bool IsUsedUp() const { return m_UseCount == 0; }
	void DecreaseUseCount() { --m_UseCount; }
	// Game time until which it counts as just used.
	void SetBlockingTimestamp(double inTime) { m_BlockingTimeStamp = inTime; }

	static void Describe(engine::TypeDescription& outType);

private:
	int m_UseCount = -1; // below 0 there is no end to it
	RespawnerType m_RespawnerType = RespawnerType::SinglePlayerOrCoop;
	double m_BlockingTimeStamp = 0.0;
};
