#pragma once

#include <optional>

// The player's rank at the backend.
struct ReceivedRankPoints
{
	int CurrentPoints = 0;
	int CurrentRankId = 0;
	int MaxRankId = 0;
};

// What the backend tells of the player at this machine.
struct PfPlayerData
{
	static inline std::optional<ReceivedRankPoints> RankPoints; // none before the login
	static inline int ElitePosition = 0;
	static inline int PlayerIconIndex = 17;
	static inline bool TutorialPlayed = false;
	static inline int EasyQuickMatchesCount = 0;
};
