#include "game/backend/title/PfGameDataOffline.h"

#include "game/defs/items/LevelStats.h"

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

const std::vector<std::vector<int>>& PfGameDataOffline::RankIdBotsLevel()
{
	static const auto ROWS = [] {
		constexpr int RANKS = 17;
		std::vector<std::vector<int>> rows;
		for (int rank = 0; rank < RANKS; ++rank)
		{
			rows.push_back({rank + 1, std::min(rank + 5, LevelStats::MAX_LVL)});
		}
		return rows;
	}();
	return ROWS;
}

const std::vector<std::vector<int>>& PfGameDataOffline::ACVBotsLevel()
{
	static const std::vector<std::vector<int>> ROWS = {{0, 10, 1, 1}, {11, 20, 2, 3}, {21, 10000000, 19, 20}};
	return ROWS;
}

const std::vector<std::vector<float>>& PfGameDataOffline::BotsBoost()
{
	static const std::vector<std::vector<float>> ROWS = {
	    {0.0f, 10.0f, 0.0f}, {11.0f, 30.0f, 0.1f}, {31.0f, 50.0f, 0.15f}, {51.0f, 10000000.0f, 0.2f}};
	return ROWS;
}
