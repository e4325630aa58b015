#pragma once

#include "engine/core/Task.h"

#include <memory>
#include <optional>
#include <string>

struct PlayFabFinishServerGameResult;

// What a match server tells the backend of its players.
class PlayFabServerPlayerData
{
public:
	// What the match has changed for a player.
	struct PlayFabFinishServerGameInfoHolder
	{
		int DivisionMoved = 0;
		int Rank = 0;
		int RankPoints = 0; // all that he has now
		int SafeId = 0;
		int SafeRank = 0;
	};
	using Result = std::shared_ptr<PlayFabFinishServerGameResult>;

	// A player has ended a match of that kind. Each task ends when the backend has answered, and fills the result;
	// without a backend it ends at once, and the result stays unsuccessful.
	static engine::Task FinishServerGame(Result outResult, std::string inPlayerId, bool inIsWon);
	static engine::Task FinishServerGameCasual(Result outResult, std::string inPlayerId, bool inIsWon);
	static engine::Task FinishServerGameTutorial(Result outResult, std::string inPlayerId, bool inIsWon);
};

struct PlayFabFinishServerGameResult
{
	bool m_IsSuccessful = false;
	std::optional<PlayFabServerPlayerData::PlayFabFinishServerGameInfoHolder> m_PlayFabFinishServerGameInfoHolder;
};
