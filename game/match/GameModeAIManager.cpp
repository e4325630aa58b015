#include "game/match/GameModeAIManager.h"

#include "engine/core/ComponentType.h"
#include "game/server/MultiplayerDefs.h"

using MultiplayerDefs::Side;

namespace
{

const engine::Registration<GameModeAIManager> REGISTRATION("GameModeAIManager");

} // namespace

int GameModeAIManager::GetSideIndex(int inCountOfSide, Side inSide, bool inIsSidesSwitched)
{
	constexpr int PLACES_OF_SIDE = 4;
	if (inCountOfSide > PLACES_OF_SIDE || inSide == Side::NoSide)
	{
		return -1;
	}
	const bool isFirstTeam = (inSide == Side::SideBlue) != inIsSidesSwitched;
	return 2 * inCountOfSide + (isFirstTeam ? 1 : 0);
}
