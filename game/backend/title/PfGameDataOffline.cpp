#include "game/backend/title/PfGameDataOffline.h"

#include "game/defs/match/GameMode.h"

#include <algorithm>
#include <map>

Rarity PfGameDataOffline::GetRarity(std::string_view inName)
{
	static const std::map<std::string_view, Rarity> RARITIES = {
	    // Characters
	    {"Marlow", Rarity::Standard},
	    {"Rigby", Rarity::Standard},
	    {"NoraVance", Rarity::Standard},
	    {"OwenTrask", Rarity::Standard},
	    {"Kessel", Rarity::Rare},
	    {"LuciaMarr", Rarity::Rare},
	    {"Penrose", Rarity::Epic},
	    {"VictorHale", Rarity::Epic},
	    // Weapons
	    {"M16", Rarity::Standard},
	    {"AK74", Rarity::Standard},
	    {"SPAS12", Rarity::Standard},
	    {"Glock", Rarity::Standard},
	    {"Sentinel44", Rarity::Standard},
	    {"Vesper11", Rarity::Standard},
	    {"FragGrenade", Rarity::Rare},
	    {"Drummond60", Rarity::Rare},
	    {"G36", Rarity::Rare},
	    {"Volkov10G", Rarity::Rare},
	    {"Beretta", Rarity::Rare},
	    {"PaleComet", Rarity::Rare},
	    {"AK5", Rarity::Epic},
	    {"Valverde10", Rarity::Epic},
	    {"Rage", Rarity::Epic},
	    // Armours
	    {"FlakJacket", Rarity::Standard},
	    {"LightweightBallisticVest", Rarity::Standard},
	    {"CombinedTacticalVest", Rarity::Standard},
	    {"ImprovedCombinedTacticalVest", Rarity::Rare},
	    // Abilities
	    {"HealSelf", Rarity::Standard},
	    {"Bulldozer", Rarity::Standard},
	    {"Gravebreaker", Rarity::Standard},
	    {"SentryGun", Rarity::Rare},
	    {"AmmoDrop", Rarity::Rare},
	    {"TripMine", Rarity::Epic},
	};
	const auto found = RARITIES.find(inName);
	return found != RARITIES.end() ? found->second : Rarity::None;
}

std::pair<int, int> PfGameDataOffline::GetBotLevels(int inReferenceLevel)
{
	if (GameDefs::GameMode::ModeType() == GameDefs::GameMode::GameModeType::Regular)
	{
		constexpr int MOST_LEVELS = 20;
		constexpr int LAST_RANK = 16;
		const int rank = std::clamp(inReferenceLevel, 0, LAST_RANK);
		return {rank + 1, std::min(rank + 5, MOST_LEVELS)};
	}
	if (inReferenceLevel <= 10)
	{
		return {1, 1};
	}
	return inReferenceLevel <= 20 ? std::pair(2, 3) : std::pair(19, 20);
}

float PfGameDataOffline::GetBotsBoost(int inVictories)
{
	if (inVictories <= 10)
	{
		return 0.0f;
	}
	if (inVictories <= 30)
	{
		return 0.1f;
	}
	return inVictories <= 50 ? 0.15f : 0.2f;
}
