/*
 * Looks up the rarity of characters, weapons, armours and abilities in one constant table, without
 * any request to the backend. The match is exact and case-sensitive: "Rage" gives `Epic`, while
 * "rage" is not found and gives `None`.
 */
#include "game/backend/PfGameDataOffline.h"

#include <map>

Rarity PfGameDataOffline::GetRarity(std::string_view inName)
{
	// Built once, at the first call. The keys are views of string literals, which live as long as
	// the program, so a lookup copies no text. All four groups share one set of names; of two
	// entries with the same name, the map would keep just the first.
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
