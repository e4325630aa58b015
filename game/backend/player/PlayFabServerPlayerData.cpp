#include "game/backend/player/PlayFabServerPlayerData.h"

#include "engine/core/Log.h"
#include "game/backend/matchmaking/NMMServerSettings.h"
#include "game/backend/services/BackendService.h"
#include "game/core/data/JsonRecord.h"
#include "game/defs/match/GameMode.h"

using engine::Log;

namespace
{

constexpr int ATTEMPTS = 3;
constexpr double SECONDS_BETWEEN_ATTEMPTS = 2.0;

// Runs a function that only servers may call. No answer when it refuses or nobody is there.
engine::Task RunServerFunction(std::string inName, Json inParameter, std::shared_ptr<std::optional<Json>> outAnswer)
{
	const CloudScriptRequest request{inName, std::move(inParameter)};
	for (int attempt = 1; attempt <= ATTEMPTS; ++attempt)
	{
		const auto result = std::make_shared<PlayFabActionResult<CloudScriptResult>>();
		const PendingAction<CloudScriptResult> action(result);
		BackendService::Current().ExecuteCloudScript(request, action.OnResult(), action.OnError());
		engine::Until isOver(action.IsOver());
		co_await isOver;
		if (result->m_IsSuccessful)
		{
			const Json* refusal = result->m_ActionResult->FunctionResult.Find("Error");
			if (result->m_ActionResult->Error || refusal != nullptr)
			{
				Log::Warning("The backend refuses " + inName);
				co_return;
			}
			*outAnswer = result->m_ActionResult->FunctionResult;
			co_return;
		}
		Log::Warning(inName + ": " + result->m_Error->GenerateErrorReport());
		if (attempt < ATTEMPTS)
		{
			co_await engine::Seconds(SECONDS_BETWEEN_ATTEMPTS);
		}
	}
}

} // namespace

void PlayFabServerPlayerData::PlayFabFinishServerGameInfoHolder::Members(JsonMembers& ioMembers)
{
	ioMembers("DivisionMoved", DivisionMoved);
	ioMembers("Rank", Rank);
	ioMembers("RankPoints", RankPoints);
	ioMembers("SafeId", SafeId);
	ioMembers("SafeRank", SafeRank);
}

void PlayFabServerPlayerData::PlayFabGetPlayerLoadouts::Members(JsonMembers& ioMembers)
{
	ioMembers("Loadouts", m_LoadoutsData);
	ioMembers("RankID", RankID);
	ioMembers("ACVP", ACVP);
	ioMembers("AccumulatedVictories", AccumulatedVictories);
	ioMembers("Name", Name);
	ioMembers("Icon", Icon);
}

engine::Task PlayFabServerPlayerData::FinishGame(std::string inFunction, Result outResult, std::string inPlayerId,
                                                 bool inIsWon, Json inStats)
{
	if (BackendService::Current().Address().empty() || NMMServerSettings::LobbyId.empty())
	{
		co_return;
	}
	struct Pending // also when the task is ended from outside
	{
		Pending() { ++s_PendingReports; }
		~Pending() { --s_PendingReports; }
	};
	const Pending pending;
	const auto answer = std::make_shared<std::optional<Json>>();
	Json parameter = Json::Object{{"PlayerId", inPlayerId}, {"LobbyId", NMMServerSettings::LobbyId}, {"Won", inIsWon}};
	parameter.Set("Stats", inStats.IsNull() ? Json(Json::Object()) : std::move(inStats));
	engine::Task asking = RunServerFunction(inFunction, std::move(parameter), answer);
	co_await std::move(asking);
	if (*answer)
	{
		JsonRecord::Read(**answer, outResult->m_PlayFabFinishServerGameInfoHolder.emplace());
		outResult->m_IsSuccessful = true;
	}
}

engine::Task PlayFabServerPlayerData::FinishServerGame(Result outResult, std::string inPlayerId, bool inIsWon,
                                                       Json inStats)
{
	return FinishGame("FinishServerGame", std::move(outResult), std::move(inPlayerId), inIsWon, std::move(inStats));
}

engine::Task PlayFabServerPlayerData::FinishServerGameCasual(Result outResult, std::string inPlayerId, bool inIsWon,
                                                             Json inStats)
{
	return FinishGame("FinishServerGameCasual", std::move(outResult), std::move(inPlayerId), inIsWon,
	                  std::move(inStats));
}

engine::Task PlayFabServerPlayerData::FinishServerGameTutorial(Result outResult, std::string inPlayerId, bool inIsWon,
                                                               Json inStats)
{
	return FinishGame("FinishServerGameTutorial", std::move(outResult), std::move(inPlayerId), inIsWon,
	                  std::move(inStats));
}

engine::Task PlayFabServerPlayerData::ReportMatch(Result outResult, std::string inPlayerId, bool inIsWon, Json inStats)
{
	if (GameDefs::GameMode::IsTutorial())
	{
		return FinishServerGameTutorial(std::move(outResult), std::move(inPlayerId), true, std::move(inStats));
	}
	return GameDefs::GameMode::IsCasual()
	           ? FinishServerGameCasual(std::move(outResult), std::move(inPlayerId), inIsWon, std::move(inStats))
	           : FinishServerGame(std::move(outResult), std::move(inPlayerId), inIsWon, std::move(inStats));
}

engine::Task PlayFabServerPlayerData::GetPlayerLoadoutsServer(std::shared_ptr<PlayFabGetPlayerLoadouts> outResult,
                                                              std::string inPlayerId)
{
	if (BackendService::Current().Address().empty())
	{
		co_return;
	}
	const auto answer = std::make_shared<std::optional<Json>>();
	engine::Task asking = RunServerFunction("GetPlayerLoadoutsServer", Json::Object{{"PlayerId", inPlayerId}}, answer);
	co_await std::move(asking);
	if (*answer)
	{
		JsonRecord::Read(**answer, *outResult);
		outResult->m_IsSuccessful = true;
	}
}
