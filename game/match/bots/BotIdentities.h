#pragma once

#include <optional>
#include <string>
#include <vector>

namespace MultiplayerDefs
{
enum class Side : int;
}

// Names and icons of a round's bots: those that the lobby has shown, and random ones for more than eight.
class BotIdentities
{
public:
	static constexpr const char* DefaultBotName = "Bot";

	// By the bot's index in the lobby, or -1. Random names don't repeat until all have been used.
	std::string GetRandomName(int inLobbyIndex);
	static int GetRandomIcon(int inLobbyIndex);
	// Index in the lobby of the next bot for a side that has inCountOfSide characters. Teams keep their bots when the
	// sides are swapped. Returns -1 for `NoSide`.
	static int GetSideIndex(int inCountOfSide, MultiplayerDefs::Side inSide, bool inIsSidesSwitched);

private:
	std::optional<std::vector<std::string>> m_BotNames; // names that no bot has yet
};
