#include "game/characters/records/AI_ID.h"

#include "engine/core/EnumNames.h"

std::string AI_ID::ToString() const
{
	return "[" + std::to_string(ID) + "|" + std::string(engine::EnumName(Side)) + "]";
}
