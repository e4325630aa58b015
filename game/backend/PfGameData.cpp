#include "game/backend/PfGameData.h"

#include "game/backend/PfGameDataOffline.h"

Rarity PfGameData::GetRarity(const std::string& inName)
{
	const Rarity rarity = PfGameDataOffline::GetRarity(inName);
	return rarity != Rarity::None ? rarity : Rarity::Standard;
}
