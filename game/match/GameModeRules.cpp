#include "game/match/GameModeRules.h"

#include "game/match/GameMode.h"
#include "game/server/ClientManager.h"
#include "game/server/MultiplayerDefs.h"

using MultiplayerDefs::Side;

Side GameModeRules::GetSideForNewPlayer(MatchmakingSide inSide)
{
	if (GameDefs::GameMode::ModeType() == GameDefs::GameMode::GameModeType::Horde)
	{
		return Side::SideRed;
	}
	int blue = ClientManager::CountClients(Side::SideBlue);
	int red = ClientManager::CountClients(Side::SideRed);
	return GetSideForNewPlayer(blue, red, inSide);
}

Side GameModeRules::GetSideForNewPlayer()
{
	int blue = ClientManager::CountClients(Side::SideBlue);
	int red = ClientManager::CountClients(Side::SideRed);
	return GetSideForNewPlayer(blue, red);
}

Side GameModeRules::GetSideForNewPlayer(int& outBlueCount, int& outRedCount, MatchmakingSide inSide)
{
	switch (inSide)
	{
	case MatchmakingSide::SideA:
		++outRedCount;
		return Side::SideRed;
	case MatchmakingSide::SideB:
		++outBlueCount;
		return Side::SideBlue;
	default:
		return GetSideForNewPlayer(outBlueCount, outRedCount);
	}
}

Side GameModeRules::GetSideForNewPlayer(int& outBlueCount, int& outRedCount)
{
	const bool isBlue = outBlueCount < outRedCount;
	++(isBlue ? outBlueCount : outRedCount);
	return isBlue ? Side::SideBlue : Side::SideRed;
}

MatchmakingSide GameModeRules::GetMatchmakingSideFromMultiplayerSide(Side inSide)
{
	switch (inSide)
	{
	case Side::SideRed:
		return MatchmakingSide::SideA;
	case Side::SideBlue:
		return MatchmakingSide::SideB;
	default:
		return MatchmakingSide::SideUnknown;
	}
}
