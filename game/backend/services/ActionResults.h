#pragma once

#include "game/backend/protocol/CommunityRecords.h"

#include <memory>

// The result of a task that sends a backend request. The caller creates it, passes it to the task and reads it once the
// task has ended.
struct PlayFabActionResultBase
{
	bool m_IsSuccessful = false;
	std::optional<BackendError> m_Error;
};

template <class T>
struct PlayFabActionResult : PlayFabActionResultBase
{
	std::optional<T> m_ActionResult;
};

using PlayFabLoginActionResult = PlayFabActionResult<LoginResult>;
using PlayFabCreateAccountActionResult = PlayFabActionResult<RegisterUserResult>;
using PlayFabResetPasswordActionResult = PlayFabActionResult<NoRecord>;
using PlayFabGetInventoryResult = PlayFabActionResult<std::vector<ItemInstance>>;
using PlayFabGetUserDataResult = PlayFabActionResult<UserDataResult>;
using PlayFabGetPlayerCombinedInfoResult = PlayFabActionResult<CombinedInfoResult>;
using PlayFabMatchMakeResult = PlayFabActionResult<MatchmakeResult>;
using PlayFabGetGamesResult = PlayFabActionResult<CurrentGamesResult>;

// The result of joining a match.
struct ConnectToGameResult : PlayFabActionResultBase
{
	std::string m_ErrorMessage; // for the player or the log; may be empty
	bool m_IsGivenUp = false;   // cancelled by the player; show no message
};

// The two callbacks of a request, which fill such a result. They share it, because the request may outlive the waiting
// task.
template <class T>
class PendingAction
{
public:
	explicit PendingAction(std::shared_ptr<PlayFabActionResult<T>> outResult) : m_Result(std::move(outResult)) {}

	auto OnResult() const
	{
		return [result = m_Result, isOver = m_IsOver](const T& inResult) {
			result->m_ActionResult = inResult;
			result->m_IsSuccessful = true;
			*isOver = true;
		};
	}
	auto OnError() const
	{
		return [result = m_Result, isOver = m_IsOver](const BackendError& inError) {
			result->m_Error = inError;
			result->m_IsSuccessful = false;
			*isOver = true;
		};
	}
	// For `engine::Until`.
	auto IsOver() const
	{
		return [isOver = m_IsOver] { return *isOver; };
	}

private:
	std::shared_ptr<PlayFabActionResult<T>> m_Result;
	std::shared_ptr<bool> m_IsOver = std::make_shared<bool>(false);
};
