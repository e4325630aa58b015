#include "game/match/respawn/PlayerRespawnPoint.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/match/modes/GameModeData.h"

namespace
{

const engine::Registration<PlayerRespawnPoint> PLAYER_RESPAWN_POINT_REGISTRATION("PlayerRespawnPoint");

} // namespace

void PlayerRespawnPoint::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_UseCount", &PlayerRespawnPoint::m_UseCount);
	outType.Field("m_RespawnerType", &PlayerRespawnPoint::m_RespawnerType);
}

bool PlayerRespawnPoint::IsValidGameMode(MultiplayerDefs::Side inSide) const
{
	switch (m_RespawnerType)
	{
	case RespawnerType::SinglePlayerOrCoop:
		return !GameModeData::IsPvpMultiplayer();
	case RespawnerType::PVP:
		return GameModeData::IsPvpMultiplayer();
	case RespawnerType::TeamBlue:
		return inSide == MultiplayerDefs::Side::SideBlue;
	case RespawnerType::TeamRed:
		return inSide == MultiplayerDefs::Side::SideRed;
	}
	return true;
}

bool PlayerRespawnPoint::CanBeUsed(MultiplayerDefs::Side inSide, bool inCountTime) const
{
	return !IsUsedUp() && IsValidGameMode(inSide) && (!inCountTime || engine::Time::Now() > m_BlockingTimeStamp);
}
