#pragma once

#include <string>

// Who plays at this machine.
struct UserInfoHolder
{
	static constexpr int UsernameCharLimit = 20; // changes nothing: SetNameScreen.xml and the backend do

	static inline std::string CurrentClientPlayFabId; // the backend's id of the player; empty before the login
	static inline std::string UserName = "Unknown";
};
