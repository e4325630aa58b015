/*
 * Carries a cloud function call for a player's slots from the request to the flags of its result.
 * The flags are cleared before sending, so a reused result does not look finished during the wait.
 * m_OperationFinished is set last: once it is true, the other fields are final.
 */
#include "unused/backend/safes/SlotFunction.h"

#include "engine/core/Log.h"
#include "game/backend/account/PfBridge.h"
#include "game/backend/services/ActionResults.h"
#include "game/backend/services/BackendService.h"
#include "game/defs/characters/UserInfoHolder.h"

#include <stdexcept>

engine::Task RunSlotFunction(std::string inFunction, Json inParameter, std::shared_ptr<PlayFabSafeSyncResult> outResult,
                             std::string inPlayFabId, std::function<void(const Json&)> inRead)
{
	if (outResult == nullptr)
	{
		co_return;
	}
	const std::string player = !inPlayFabId.empty() ? inPlayFabId : UserInfoHolder::CurrentClientPlayFabId;
	if (player.empty())
	{
		throw std::invalid_argument("PlayFabId is missing");
	}
	outResult->m_OperationFinished = false;
	outResult->m_OperationSuccessful = false;
	inParameter.Set("PlayFabId", player);
	const CloudScriptRequest request{inFunction, std::move(inParameter)};
	const auto answer = std::make_shared<PlayFabActionResult<CloudScriptResult>>();
	const PendingAction<CloudScriptResult> action(answer);
	BackendService::Current().ExecuteCloudScript(request, action.OnResult(), action.OnError());
	engine::Until isOver(action.IsOver());
	co_await isOver;
	// The call itself can succeed although the function refused. The result is dereferenced only
	// after success has been checked.
	if (answer->m_IsSuccessful && !PfBridge::IsRefused(*answer->m_ActionResult))
	{
		// An exception from the reader must not leave the coroutine, or m_OperationFinished would
		// stay false.
		try
		{
			if (inRead)
			{
				inRead(answer->m_ActionResult->FunctionResult);
			}
			outResult->m_OperationSuccessful = true;
		}
		catch (const std::exception& error)
		{
			engine::Log::Warning(inFunction + ": " + error.what());
		}
	}
	outResult->m_OperationFinished = true;
}
