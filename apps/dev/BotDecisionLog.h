#pragma once

#include <map>
#include <string>

// Logs what each bot decides: the running desires of its behaviour tree, whenever they change.
class BotDecisionLog
{
public:
	// Call it each frame while a round is played.
	void Look();

private:
	std::map<int, std::string> m_Last; // by the ID of the body
};
