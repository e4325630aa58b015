#pragma once

#include "engine/core/Task.h"
#include "game/backend/player/LoadoutData.h"
#include "game/backend/services/ActionResults.h"

#include <functional>

// A match server's backend requests about its players. Each task ends when the backend has responded, or when it gives
// up, and fills the result. Without a backend the result stays unsuccessful.
class PlayFabServerPlayerData
{
public:
	// What the match has changed for a player.
	struct PlayFabFinishServerGameInfoHolder
	{
		int DivisionMoved = 0;
		int Rank = 0;
		int RankPoints = 0; // new total
		int SafeId = 0;
		int SafeRank = 0;

		void Members(JsonMembers& ioMembers);
	};
	struct PlayFabFinishServerGameResult : PlayFabActionResultBase
	{
		std::optional<PlayFabFinishServerGameInfoHolder> m_PlayFabFinishServerGameInfoHolder;
	};
	using Result = std::shared_ptr<PlayFabFinishServerGameResult>;

	// Reports the end of a player's match. inStats: numbers by name, which are added to the player's statistics. The
	// report is repeated until the backend responds, even if the task is stopped.
	static engine::Task FinishServerGame(Result outResult, std::string inPlayerId, bool inIsWon, Json inStats);
	static engine::Task FinishServerGameCasual(Result outResult, std::string inPlayerId, bool inIsWon, Json inStats);
	static engine::Task FinishServerGameTutorial(Result outResult, std::string inPlayerId, bool inIsWon, Json inStats);

	// Calls the one of these three that fits the match. The tutorial always counts as won.
	static engine::Task ReportMatch(Result outResult, std::string inPlayerId, bool inIsWon, Json inStats);
	// Runs any other report that the server must deliver before it exits, on a component that survives scene loads.
	static engine::TaskHandle Tell(const std::function<engine::Task(engine::Component& inRunner)>& inTelling);
	// Whether the backend has not yet responded to some reports. They are lost if the server exits now.
	static bool HasPendingReports();

	struct PlayFabGetPlayerLoadouts : PlayFabActionResultBase
	{
		std::vector<LoadoutData> m_LoadoutsData; // heisters first
		int RankID = 0;
		int ACVP = 0; // casual victories minus defeats
		int AccumulatedVictories = 0;
		std::string Name; // empty until the player has chosen one
		std::string Icon; // icon index

		void Members(JsonMembers& ioMembers);
	};
	static engine::Task GetPlayerLoadoutsServer(std::shared_ptr<PlayFabGetPlayerLoadouts> outResult,
	                                            std::string inPlayerId);

private:
	static engine::Task FinishGame(std::string inFunction, Result outResult, std::string inPlayerId, bool inIsWon,
	                               Json inStats);
};
using PlayFabFinishServerGameResult = PlayFabServerPlayerData::PlayFabFinishServerGameResult;
using PlayFabGetPlayerLoadouts = PlayFabServerPlayerData::PlayFabGetPlayerLoadouts;
