/*
 * Binds writable references to the player and title data; `Reset` overwrites both with default
 * values.
 */
#include "game/backend/account/WritableAccount.h"

#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"

constinit PlayerFields& WritableAccount::Player = PfPlayerData::s_Data;
constinit TitleFields& WritableAccount::Title = PfGameData::s_Data;

void WritableAccount::Reset()
{
	Player = {};
	Title = {};
}
