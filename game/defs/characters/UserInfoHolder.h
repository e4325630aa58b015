#pragma once

#include <string>

// The local player's account.
struct UserInfoHolder
{
	static constexpr int UsernameCharLimit = 20; // unused: SetNameScreen.xml and the backend set the limit

	static inline std::string CurrentClientPlayFabId; // the backend's id of the player; empty before the login
	static inline std::string UserName = "Unknown";
};
