#pragma once

namespace MultiplayerDefs
{
enum class Side : int;
}

enum class MatchmakingSide : int;
struct ClientHolder;

// Team balancing (auto-balance): a new player gets the side requested by matchmaking, or the one with fewer players.
class GameModeRules
{
public:
	static constexpr int SlotsPerSide = 4;

	// Uses the counts of the roster. The side in a ticket is that of the first round.
	static MultiplayerDefs::Side GetSideForNewPlayer(MatchmakingSide inSide);
	static MultiplayerDefs::Side GetSideForNewPlayer();
	// Uses the given counts, and adds the player to them.
	static MultiplayerDefs::Side GetSideForNewPlayer(int& outBlueCount, int& outRedCount, MatchmakingSide inSide);
	static MultiplayerDefs::Side GetSideForNewPlayer(int& outBlueCount, int& outRedCount);

	// For a rejoining player, whose slot may have been taken: changes their side if it is too full.
	static void RebalanceOnRejoin(const ClientHolder& inClient);

	static MatchmakingSide GetMatchmakingSideFromMultiplayerSide(MultiplayerDefs::Side inSide);
};
