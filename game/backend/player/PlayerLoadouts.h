#pragma once

#include "game/backend/player/LoadoutData.h"
#include "game/backend/player/PlayerRecords.h"

struct ClassBuild;

// The player's loadouts, one per character; part of `PfPlayerData`. Screens change them here and save them afterwards.
class PlayerLoadouts
{
public:
	static void GetPlayerLoadouts();
	static void ProcessGetPlayerLoadouts(const Json& inResult);
	static void SaveLoadouts();
	// Returns nullptr if the player has no loadout for that character.
	static LoadoutBuildData* EditBuild(const std::string& inCharacter);
	static void SetBuild(const std::string& inCharacter, const LoadoutBuildData& inBuild);

	// A card as the match needs it. Cards that the player does not own have level 1.
	static LoadoutItem GetNewLoadoutItem(const std::string& inItemId);
	static void ConvertBuildDataIntoLoadoutData(const LoadoutBuildData& inBuild, LoadoutData& outData);
	// Sum over all items but the mask: their levels, plus an offset for rarity.
	static int GetTotalPowerFromBuild(const LoadoutBuildData& inBuild);
	static int GetTotalPowerFromBuild(const ClassBuild& inBuild);
	// Returns the same character with the strongest cards that the player owns. Among equals the current one stays.
	// Resets skins and pose.
	static LoadoutBuildData GetBestEquipForLoadout(const LoadoutBuildData& inBuild);
	static std::string GetBetterItem(const InventoryItem& inItem, const InventoryItem& inOther, bool inIsKeepingOther);

	// Replaces items that the title no longer has by the last fitting card that the player owns.
	static void CheckLockedTokensInBuilds();
};
