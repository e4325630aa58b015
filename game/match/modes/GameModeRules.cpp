#include "game/match/modes/GameModeRules.h"

#include "game/defs/match/GameMode.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/PlayerDataHolder.h"

using MultiplayerDefs::Side;

Side GameModeRules::GetSideForNewPlayer(MatchmakingSide inSide)
{
	if (GameDefs::GameMode::ModeType() == GameDefs::GameMode::GameModeType::Horde)
	{
		return Side::SideRed;
	}
	int blue = ClientManager::CountClients(Side::SideBlue);
	int red = ClientManager::CountClients(Side::SideRed);
	const bool isSwitched = GameDefs::GameMode::IsSidesSwitched();
	return GetSideForNewPlayer(blue, red, isSwitched ? ClientManager::GetOppositeMatchmakingSide(inSide) : inSide);
}

Side GameModeRules::GetSideForNewPlayer()
{
	int blue = ClientManager::CountClients(Side::SideBlue);
	int red = ClientManager::CountClients(Side::SideRed);
	return GetSideForNewPlayer(blue, red);
}

Side GameModeRules::GetSideForNewPlayer(int& outBlueCount, int& outRedCount, MatchmakingSide inSide)
{
	// Clients send their tickets themselves. If too many claim the same side, the rest are distributed.
	if (inSide == MatchmakingSide::SideA && outRedCount < SlotsPerSide)
	{
		++outRedCount;
		return Side::SideRed;
	}
	if (inSide == MatchmakingSide::SideB && outBlueCount < SlotsPerSide)
	{
		++outBlueCount;
		return Side::SideBlue;
	}
	return GetSideForNewPlayer(outBlueCount, outRedCount);
}

Side GameModeRules::GetSideForNewPlayer(int& outBlueCount, int& outRedCount)
{
	const bool isBlue = outBlueCount < outRedCount;
	++(isBlue ? outBlueCount : outRedCount);
	return isBlue ? Side::SideBlue : Side::SideRed;
}

void GameModeRules::RebalanceOnRejoin(const ClientHolder& inClient)
{
	PlayerDataHolder* data = inClient.m_PlayerData.get();
	if (data != nullptr && ClientManager::CountClients(data->ActualSide) > SlotsPerSide)
	{
		data->ActualSide = MultiplayerDefs::GetOppositeSide(data->ActualSide);
		data->Team = MultiplayerDefs::GetTeam(data->ActualSide);
	}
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
