/*
 * Sends account requests to the backend service and logs in to the platform's social service. The
 * two account tasks hand their result object to a PendingAction, pass its callbacks along with the
 * request and sleep until it is over. Callers then read the outcome from that shared result
 * object. The social login reports through a callback instead.
 */
#include "unused/backend/account/PlayFabAccount.h"

#include "engine/core/Log.h"
#include "engine/core/Unicode.h"
#include "game/backend/services/BackendService.h"
#include "game/backend/services/OutsideServices.h"
#include "game/core/text/TextValues.h"

#include <functional>

using engine::Log;

engine::Task PlayFabAccount::CreateAccount(std::shared_ptr<PlayFabCreateAccountActionResult> outResult,
                                           std::string inEmail, std::string inPassword)
{
	// Lower case here and in ResetPassword, so both requests use the same spelling however the
	// user typed it.
	const std::string email = DataParsing::ToLower(inEmail);
	const PendingAction<RegisterUserResult> action(outResult);
	BackendService::Current().RegisterPlayFabUser({.TitleId = BackendService::Current().TitleId(),
	                                               .Email = email,
	                                               .Password = inPassword,
	                                               .RequireBothUsernameAndEmail = false},
	                                              action.OnResult(), action.OnError());
	engine::Until isOver(action.IsOver());
	co_await isOver;
	// The result can be read only after the wait, since the callbacks fill it in.
	if (outResult->m_IsSuccessful)
	{
		// This request isn't awaited. The task can end before the reply, and a late failure still
		// changes m_Error.
		ChangeDisplayName(outResult, email);
	}
}

engine::Task PlayFabAccount::ResetPassword(std::shared_ptr<PlayFabResetPasswordActionResult> outResult,
                                           std::string inEmail)
{
	const PendingAction<NoRecord> action(outResult);
	BackendService::Current().SendAccountRecoveryEmail(
	    {.TitleId = BackendService::Current().TitleId(), .Email = DataParsing::ToLower(inEmail)}, action.OnResult(),
	    action.OnError());
	engine::Until isOver(action.IsOver());
	co_await isOver;
}

void PlayFabAccount::ChangeDisplayName(std::shared_ptr<PlayFabActionResultBase> outResult, const std::string& inName)
{
	BackendService::Current().UpdateUserTitleDisplayName(
	    {std::string(engine::TruncateUtf16(inName, MAX_NAME_LENGTH))},
	    [](const DisplayNameRecord& inResult) {
		    Log::Information("UpdateUserTitleDisplayName: " + inResult.DisplayName);
	    },
	    [outResult](const BackendError& inError) {
		    Log::Information("UpdateUserTitleDisplayName Error: " + inError.Message);
		    outResult->m_Error = inError;
	    });
}

void GooglePlayGamesLogin::Login(const std::function<void(bool)>& inOnDone)
{
	SocialService* platform = SocialService::Current();
	if (platform == nullptr)
	{
		// Without a social service the callback runs at once, before Login returns.
		inOnDone(false);
		return;
	}
	// The callback is copied, as the reference may be gone when the login ends. An empty error
	// text is reported as success.
	platform->LogIn([inOnDone](const std::string& inError) { inOnDone(inError.empty()); });
}

void GooglePlayGamesLogin::Logout()
{
	if (SocialService* platform = SocialService::Current())
	{
		platform->LogOut();
	}
}
