#include "game/backend/PfGameData.h"

#include "game/backend/PfGameDataOffline.h"

PfGameData::GameSettingsData& PfGameData::GameSettings()
{
	static GameSettingsData settings;
	return settings;
}

Rarity PfGameData::GetRarity(const std::string& inName)
{
	const Rarity rarity = PfGameDataOffline::GetRarity(inName);
	return rarity != Rarity::None ? rarity : Rarity::Standard;
}
