#pragma once

#include <string>
#include <vector>

namespace MultiplayerDefs
{
enum class Side : int;
}

// Names and icons for bots. In the second round each team's bots are called as in the first; what was given is kept
// from match to match.
class BotIdentities
{
public:
	static constexpr const char* DefaultBotName = "Bot";

	// Names are given once as long as there are any.
	void LoadNames();
	std::string GetRandomName(MultiplayerDefs::Side inSide);
	static int GetRandomIcon(MultiplayerDefs::Side inSide);

private:
	std::vector<std::string> m_BotNames;
};
