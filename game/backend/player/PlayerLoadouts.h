#pragma once

#include "game/backend/player/LoadoutData.h"
#include "game/backend/player/PlayerRecords.h"

// The player's builds, one a character: what of `PfPlayerData` has to do with them. Screens change them here and save
// them afterwards.
class PlayerLoadouts
{
public:
	static void GetPlayerLoadouts();
	static void ProcessGetPlayerLoadouts(const Json& inResult);
	static void SaveLoadouts();
	// None for a character that the player does not own.
	static LoadoutBuildData* EditBuild(const std::string& inCharacter);
	static void SetBuild(const std::string& inCharacter, const LoadoutBuildData& inBuild);

	// A card as the match takes it; of a card that he does not own the lowest level.
	static LoadoutItem GetNewLoadoutItem(const std::string& inItemId);
	static void ConvertBuildDataIntoLoadoutData(const LoadoutBuildData& inBuild, LoadoutData& outData);
	static int GetTotalPowerFromBuild(const LoadoutBuildData& inBuild);
	// The same character with the strongest things that he owns. Among equals the present one stays.
	static LoadoutBuildData GetBestEquipForLoadout(const LoadoutBuildData& inBuild);
	static std::string GetBetterItem(const InventoryItem& inItem, const InventoryItem& inOther, bool inIsKeepingOther);

	// What names an item that the title no longer has takes the last fitting card that the player owns.
	static void CheckLockedTokensInBuilds();
};
