#pragma once

#include "game/defs/items/Rarity.h"

#include <map>
#include <string>
#include <vector>

// What the backend tells of the game as a whole. As long as it has told nothing, the game's own tables answer.
class PfGameData
{
public:
	// Title data for matches.
	struct GameSettingsData
	{
		int RoundTimeSecs = 180;
		int EasyQuickMatchesCount = 10;
		int LoadingTimeout = 40; // seconds
		int CharacterSelectionSecs = 15;
		int InvulnerabilitySecs = 5;
		float RookieGameHealthMult = 0.6f;
		int DamageLess = 30;
		int DamageMore = 40;
		float BotAimLatencyPenalization = 0.4f;
		bool UseBotAimLatency = true;
	};

	// An entry of the backend's catalogue, with what its character prefers; names of other entries.
	struct TokenData
	{
		std::string ItemID;
		std::string Mask;
		std::string Ability;
		std::vector<std::string> Primary;
		std::vector<std::string> Secondary;
	};

	static GameSettingsData& GameSettings();
	// Empty until the backend has sent it.
	static std::map<std::string, TokenData>& TokensData();
	// By its name in the catalogue or the item's, in capitals or not. None when there is no such entry.
	static const TokenData* GetTokensData(const std::string& inName);

	// How far bots may have levelled their items, by their players' rank in regular matches, else by what those have
	// won.
	static int GetLevelLow(int inReferenceLevel);
	static int GetLevelHigh(int inReferenceLevel);
	// What the weaker side's bots get on top, by the other side's victories.
	static float GetBoostMultiplier(int inVictories);

	// Of a character or item by its id's name; `Standard` for what is nowhere listed.
	static Rarity GetRarity(const std::string& inName);
};
