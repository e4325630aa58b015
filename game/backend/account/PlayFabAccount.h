#pragma once

#include "engine/core/Task.h"
#include "game/backend/services/ActionResults.h"

#include <functional>

// Accounts with a mail address and a password.
class PlayFabAccount
{
public:
	static constexpr std::size_t MAX_NAME_LENGTH = 25;

	// Its name is the mail address, as much as fits.
	static engine::Task CreateAccount(std::shared_ptr<PlayFabCreateAccountActionResult> outResult, std::string inEmail,
	                                  std::string inPassword);
	static engine::Task ResetPassword(std::shared_ptr<PlayFabResetPasswordActionResult> outResult, std::string inEmail);
	// Nobody waits for it; an error goes to the record.
	static void ChangeDisplayName(std::shared_ptr<PlayFabActionResultBase> outResult, const std::string& inName);
};

// Signs the player in to the social platform of his phone.
class GooglePlayGamesLogin
{
public:
	static void Login(const std::function<void(bool)>& inOnDone);
	static void Logout();
};
