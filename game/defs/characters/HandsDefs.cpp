/*
 * Joins two enumerator names with an underscore, so renaming an enumerator changes the result.
 */
#include "game/defs/characters/HandsDefs.h"

#include "engine/core/EnumNames.h"

std::string HandsDefs::GetHandsForCharacter(PlayerDefs::PlayerCharacter inCharacter, HandsType inHands)
{
	return std::string(engine::EnumName(inCharacter)) + "_" + std::string(engine::EnumName(inHands));
}
