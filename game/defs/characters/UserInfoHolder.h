#pragma once

#include <string>

// Who plays at this machine.
struct UserInfoHolder
{
	static constexpr int UsernameCharLimit = 20;

	static inline std::string CurrentClientPlayFabId; // the backend's id of the player; empty before the login
	static inline std::string UserName = "Unknown";
};
