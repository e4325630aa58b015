#include "game/backend/player/PlayFabServerPlayerData.h"

engine::Task PlayFabServerPlayerData::FinishServerGame(Result, std::string, bool)
{
	co_return;
}

engine::Task PlayFabServerPlayerData::FinishServerGameCasual(Result, std::string, bool)
{
	co_return;
}

engine::Task PlayFabServerPlayerData::FinishServerGameTutorial(Result, std::string, bool)
{
	co_return;
}
