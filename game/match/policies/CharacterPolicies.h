#pragma once

#include "game/match/policies/GameModePolicy.h"

namespace MultiplayerDefs
{
enum class Side : int;
}
struct ClientHolder;
struct PlayerDataHolder;

// Turns a player's selection among the four characters of a side into the build and character that they play.
class CharacterSelectionPolicy final : public GameModePolicy
{
public:
	using GameModePolicy::GameModePolicy;

	// The index is 0 to 3. Replaces a locked build by the next unlocked one of the side. Throws without a client, or if
	// the side has no such build.
	static void AssignCharactersToPlayer(MultiplayerDefs::Side inSide, int inIndex, ClientHolder* outClient);
};

// Swaps the sides of all players between the rounds. Also those of disconnected players, who may rejoin.
class CharacterSwitchPolicy final : public GameModePolicy
{
public:
	using GameModePolicy::GameModePolicy;

	void SwicthCharacters();
	static void SwitchSide(PlayerDataHolder* outData);
	static void SwitchDisconnected();
};
