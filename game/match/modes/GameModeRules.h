#pragma once

namespace MultiplayerDefs
{
enum class Side : int;
}

enum class MatchmakingSide : int;
struct ClientHolder;

// On which side a player plays first: as matchmaking says, or where fewer are.
class GameModeRules
{
public:
	static constexpr int SlotsPerSide = 4;

	// By the roster. A ticket means the side of the first round.
	static MultiplayerDefs::Side GetSideForNewPlayer(MatchmakingSide inSide);
	static MultiplayerDefs::Side GetSideForNewPlayer();
	// By counts, which take the player in.
	static MultiplayerDefs::Side GetSideForNewPlayer(int& outBlueCount, int& outRedCount, MatchmakingSide inSide);
	static MultiplayerDefs::Side GetSideForNewPlayer(int& outBlueCount, int& outRedCount);

	// For a player who returns: somebody else may have his place on a side that is full.
	static void RebalanceOnRejoin(const ClientHolder& inClient);

	static MatchmakingSide GetMatchmakingSideFromMultiplayerSide(MultiplayerDefs::Side inSide);
};
