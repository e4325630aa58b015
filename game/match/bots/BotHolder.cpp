#include "game/match/bots/BotHolder.h"

#include "game/defs/characters/Portraits.h"

int BotHolder::Portrait() const
{
	return PlayerDefs::GetPortrait(m_ClassBuild.PlayerCharacter, m_ClassBuild.MaskID);
}
