/*
 * Calls the cloud functions that concern a server's players and hands their answers to the
 * callers. RunServerFunction makes the request and repeats it. Reports about a finished match run
 * on MatchReports, a component of their own that counts them, while the question for loadouts runs
 * within the caller's task and has a far shorter time limit. Both pass the answer through a shared
 * optional: if it is still empty at the end, the caller's result is left untouched.
 */
#include "game/backend/player/PlayFabServerPlayerData.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "game/backend/matchmaking/NMMServerSettings.h"
#include "game/backend/services/BackendService.h"
#include "game/core/data/JsonRecord.h"
#include "game/defs/match/GameMode.h"

#include <map>

using engine::Log;

namespace
{

// Seconds after which requests are no longer repeated.
constexpr double PROFILE_TIMEOUT = 5.0; // the player is waiting to join
// The backend remembers a match for that long.
constexpr double REPORT_TIMEOUT = 30.0 * 60.0;
constexpr double SECONDS_BETWEEN_ATTEMPTS = 2.0;

// Runs a cloud function that only servers may call. Repeats the request until there is a response or inShouldRetry
// returns false. outAnswer stays empty if the backend refuses or does not respond.
engine::Task RunServerFunction(std::string inName, Json inParameter, std::function<bool()> inShouldRetry,
                               std::shared_ptr<std::optional<Json>> outAnswer)
{
	const CloudScriptRequest request{inName, std::move(inParameter)};
	// The condition is tested after an attempt, so at least one request is made.
	do
	{
		// Each attempt has its own result, so a failed one leaves nothing behind for the next.
		const auto result = std::make_shared<PlayFabActionResult<CloudScriptResult>>();
		const PendingAction<CloudScriptResult> action(result);
		BackendService::Current().ExecuteCloudScript(request, action.OnResult(), action.OnError());
		engine::Until isOver(action.IsOver());
		co_await isOver;
		if (result->m_IsSuccessful)
		{
			// A request can succeed while the function itself fails or returns an "Error" field.
			// Both count as a refusal, which is a response and therefore ends the repeats.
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
		// The pause comes before the test of the time limit. If requests fail at once, a limit of
		// 5 seconds allows attempts at about 0, 2 and 4 seconds; at 6 the test ends the loop.
		co_await engine::Seconds(SECONDS_BETWEEN_ATTEMPTS);
	} while (inShouldRetry());
}

// The end is fixed when this is called, not at the first test, so the time of the first request
// counts too.
std::function<bool()> IsSoonerThan(double inSeconds)
{
	return [end = engine::Time::Now() + inSeconds] { return engine::Time::Now() < end; };
}

// Delivers the server's reports, until the backend has responded. Survives the end of the match's scene.
class MatchReports final : public engine::Component
{
public:
	// Creates the component on first use, on an object that outlasts the match's scene.
	static MatchReports& Instance()
	{
		if (!s_Instance)
		{
			engine::SceneObject& holder = engine::SceneObject::Create("MatchReports");
			holder.SurviveSceneLoads();
			s_Instance = holder.AddComponent<MatchReports>();
		}
		return *s_Instance;
	}
	// Does not go through Instance, so that merely asking creates nothing.
	static bool IsEmpty() { return !s_Instance || s_Instance->m_Pending == 0; }

	// Not a coroutine, so the report gets its number at the call, in the order of the calls, and
	// not when its task first runs.
	engine::Task Deliver(std::string inFunction, std::string inPlayerId, Json inParameter,
	                     std::shared_ptr<std::optional<Json>> outAnswer)
	{
		// A player who leaves is reported at once, but may rejoin and win. An older report must not arrive after a
		// newer one.
		const int number = ++m_Latest[inPlayerId];
		// Example: a player leaves (report 1), then rejoins and wins (report 2). The latest number
		// is now 2, so report 1 fails its next test and is not sent again. Other players' numbers
		// are not affected.
		const auto shouldRetry = [this, inPlayerId, number, isInTime = IsSoonerThan(REPORT_TIMEOUT)] {
			return m_Latest[inPlayerId] == number && isInTime();
		};
		return Count(
		    RunServerFunction(std::move(inFunction), std::move(inParameter), shouldRetry, std::move(outAnswer)));
	}

	// Wraps a task so that IsEmpty sees it as pending until it ends, whether it was answered,
	// refused or given up.
	engine::Task Count(engine::Task inTelling)
	{
		++m_Pending;
		co_await std::move(inTelling);
		--m_Pending;
	}

private:
	static inline engine::Ref<MatchReports> s_Instance;

	int m_Pending = 0;
	std::map<std::string, int> m_Latest; // latest report's number, by player
};
const engine::Registration<MatchReports> MATCH_REPORTS("MatchReports");

} // namespace

// The texts are the field names in the cloud function's answer and have to stay equal to them; the
// C++ names are free to differ, as "Loadouts" shows below.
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

// inTelling is called at once and receives the surviving component. Its task is counted, but gets
// no number per player and has to do its own repeats.
engine::TaskHandle PlayFabServerPlayerData::Tell(const std::function<engine::Task(engine::Component&)>& inTelling)
{
	MatchReports& reports = MatchReports::Instance();
	return reports.StartTask(reports.Count(inTelling(reports)));
}

bool PlayFabServerPlayerData::HasPendingReports()
{
	return !MatchReports::IsEmpty();
}

engine::Task PlayFabServerPlayerData::FinishGame(std::string inFunction, Result outResult, std::string inPlayerId,
                                                 bool inIsWon, Json inStats)
{
	// Without a backend or a lobby there is nothing to report to or about.
	if (BackendService::Current().Address().empty() || NMMServerSettings::LobbyId.empty())
	{
		co_return;
	}
	const auto answer = std::make_shared<std::optional<Json>>();
	Json parameter = Json::Object{{"PlayerId", inPlayerId}, {"LobbyId", NMMServerSettings::LobbyId}, {"Won", inIsWon}};
	// Missing statistics are sent as an empty object instead of null.
	parameter.Set("Stats", inStats.IsNull() ? Json(Json::Object()) : std::move(inStats));
	MatchReports& reports = MatchReports::Instance();
	// Started as a separate task on the other component, so stopping this one does not stop the
	// report. The answer is shared because the report may outlive this task.
	const engine::TaskHandle report =
	    reports.StartTask(reports.Deliver(std::move(inFunction), inPlayerId, std::move(parameter), answer));
	co_await report;
	if (*answer)
	{
		PlayFabServerPlayerData::PlayFabFinishServerGameInfoHolder info;
		JsonRecord::Read(**answer, info);
		outResult->m_PlayFabFinishServerGameInfoHolder = info;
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
	// Tested first, so the tutorial's function is chosen whatever IsCasual says.
	if (GameDefs::GameMode::IsTutorial())
	{
		return FinishServerGameTutorial(std::move(outResult), std::move(inPlayerId), true, std::move(inStats));
	}
	return GameDefs::GameMode::IsCasual()
	           ? FinishServerGameCasual(std::move(outResult), std::move(inPlayerId), inIsWon, std::move(inStats))
	           : FinishServerGame(std::move(outResult), std::move(inPlayerId), inIsWon, std::move(inStats));
}

// This is not one of the counted reports: HasPendingReports does not know of it.
engine::Task PlayFabServerPlayerData::GetPlayerLoadoutsServer(std::shared_ptr<PlayFabGetPlayerLoadouts> outResult,
                                                              std::string inPlayerId)
{
	if (BackendService::Current().Address().empty())
	{
		co_return;
	}
	const auto answer = std::make_shared<std::optional<Json>>();
	engine::Task asking = RunServerFunction("GetPlayerLoadoutsServer", Json::Object{{"PlayerId", inPlayerId}},
	                                        IsSoonerThan(PROFILE_TIMEOUT), answer);
	co_await std::move(asking);
	if (*answer)
	{
		JsonRecord::Read(**answer, *outResult);
		outResult->m_IsSuccessful = true;
	}
}
