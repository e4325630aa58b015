#pragma once

#include "game/backend/Rarity.h"

#include <string>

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

	static GameSettingsData& GameSettings();

	// Of a character or item by its id's name; `Standard` for what is nowhere listed.
	static Rarity GetRarity(const std::string& inName);
};
