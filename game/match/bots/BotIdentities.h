#pragma once

#include <optional>
#include <string>
#include <vector>

// Names and pictures for the bots of a round: those that the lobby showed, and others for more than eight.
class BotIdentities
{
public:
	static constexpr const char* DefaultBotName = "Bot";

	// By the bot's place in the lobby, -1 for none. The others' names are given once as long as there are any.
	std::string GetRandomName(int inLobbyIndex);
	static int GetRandomIcon(int inLobbyIndex);

private:
	std::optional<std::vector<std::string>> m_BotNames; // not given yet
};
