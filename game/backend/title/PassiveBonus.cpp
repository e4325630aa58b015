#include "game/backend/title/PassiveBonus.h"

#include "engine/core/EnumNames.h"
#include "game/backend/title/PfGameData.h"
#include "game/defs/items/LevelStats.h"

float PassiveBonus(PlayerDefs::PlayerCharacter inCharacter, int inLevel, PassiveAbilityType inType)
{
	const auto value = static_cast<float>(AbilityDefs::GetPassiveAbilityValue(inCharacter, inType));
	const Rarity rarity = PfGameData::GetRarity(std::string(engine::EnumName(inCharacter)));
	return LevelStats::GetAbilPref(inLevel, value, rarity) * 0.01f;
}
