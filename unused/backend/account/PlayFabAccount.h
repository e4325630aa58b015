#pragma once

#include "engine/core/Task.h"
#include "game/backend/services/ActionResults.h"

#include <functional>

// Accounts with an email address and a password.
class PlayFabAccount
{
public:
	static constexpr std::size_t MAX_NAME_LENGTH = 25;

	// The email address, truncated to MAX_NAME_LENGTH, becomes the display name.
	static engine::Task CreateAccount(std::shared_ptr<PlayFabCreateAccountActionResult> outResult, std::string inEmail,
	                                  std::string inPassword);
	static engine::Task ResetPassword(std::shared_ptr<PlayFabResetPasswordActionResult> outResult, std::string inEmail);
	// Does not wait for the response. An error is stored in outResult.
	static void ChangeDisplayName(std::shared_ptr<PlayFabActionResultBase> outResult, const std::string& inName);
};

// Signs the player in to the platform's social service.
class GooglePlayGamesLogin
{
public:
	static void Login(const std::function<void(bool)>& inOnDone);
	static void Logout();
};
