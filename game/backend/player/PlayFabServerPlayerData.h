#pragma once

#include "engine/core/Task.h"
#include "game/backend/player/LoadoutData.h"
#include "game/backend/services/ActionResults.h"

#include <functional>

// What a match server tells the backend of its players, and asks of them. Each task ends when the backend has answered
// and fills the result; without a backend the result stays unsuccessful.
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

		void Members(JsonMembers& ioMembers);
	};
	struct PlayFabFinishServerGameResult : PlayFabActionResultBase
	{
		std::optional<PlayFabFinishServerGameInfoHolder> m_PlayFabFinishServerGameInfoHolder;
	};
	using Result = std::shared_ptr<PlayFabFinishServerGameResult>;

	// A player has ended a match of that kind. What he did in it are numbers by name; they add to his profile. The
	// report is repeated until the backend has answered, whatever becomes of the task.
	static engine::Task FinishServerGame(Result outResult, std::string inPlayerId, bool inIsWon, Json inStats);
	static engine::Task FinishServerGameCasual(Result outResult, std::string inPlayerId, bool inIsWon, Json inStats);
	static engine::Task FinishServerGameTutorial(Result outResult, std::string inPlayerId, bool inIsWon, Json inStats);

	// The one of the three that fits the match. The tutorial counts as won whatever the score.
	static engine::Task ReportMatch(Result outResult, std::string inPlayerId, bool inIsWon, Json inStats);
	// Whatever else the server has to tell before it ends, on a component that outlives the match's scene.
	static engine::TaskHandle Tell(const std::function<engine::Task(engine::Component& inRunner)>& inTelling);
	// Reports that the backend has not answered yet. A server that ends now loses them.
	static bool HasPendingReports();

	struct PlayFabGetPlayerLoadouts : PlayFabActionResultBase
	{
		std::vector<LoadoutData> m_LoadoutsData; // the heisters' first
		int RankID = 0;
		int ACVP = 0; // casual victories, less defeats
		int AccumulatedVictories = 0;
		std::string Name; // empty until he has chosen one
		std::string Icon; // its number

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
