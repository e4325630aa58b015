#pragma once

#include "game/defs/characters/ClassBuild.h"
#include "game/stats/records/ClientIndividualStatsHolder.h"
#include "game/stats/results/MostValuablePlayerToken.h"

#include <string>
#include <vector>

namespace MultiplayerDefs
{
enum class Side : int;
}

// Finds the best players of the match, on the server.
class MostValuablePlayerLoader
{
public:
	using AchievementType = MostValuablePlayerToken::Player::AchievementType;

	static constexpr int SafeMultiplier = 2;

	struct BestPlayerData
	{
		std::string m_ID; // at the backend, or the bot's
		std::string m_Name;
		int m_SpriteIndex = 0;
		ClassBuild m_Build;
		int m_Score = 0;
		ClientIndividualStatsHolder m_ClientStats;
		// Others see the last one: the greatest.
		std::vector<AchievementType> m_AchievementList;
	};

	// Players and bots of that side, or everybody for `NoSide`, best first.
	static std::vector<BestPlayerData> CompileBestPlayerDataList(MultiplayerDefs::Side inSide);

	// STAND-IN: shows them to everybody, once there is a screen for it.
	static void SendMostValuablePlayerMessage() {}
};
