#include "game/characters/health/HumanUtilities.h"

#include "game/characters/records/PlayerGameData.h"

bool HumanUtilities::CheckIfCop(const HumanGameData* inHuman)
{
	return inHuman != nullptr && inHuman->MultiplayerSide() == MultiplayerDefs::Side::SideBlue;
}

bool HumanUtilities::LocalIsCop()
{
	return CheckIfCop(PlayerGameData::CurrentClient());
}
