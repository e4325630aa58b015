#pragma once

#include "game/match/policies/GameModePolicy.h"

namespace MultiplayerDefs
{
enum class Side : int;
}
struct ClientHolder;
struct PlayerDataHolder;

// Turns the choice of one of a side's four characters into the build and the character that a player takes there.
class CharacterSelectionPolicy final : public GameModePolicy
{
public:
	using GameModePolicy::GameModePolicy;

	// Index 0 to 3. Of a locked build the next one of the side that is not; throws without a client, or when its side
	// has no such build.
	static void AssignCharactersToPlayer(MultiplayerDefs::Side inSide, int inIndex, ClientHolder* outClient);
};

// Between the rounds everybody changes sides; those who left do so, too, since they may return.
class CharacterSwitchPolicy final : public GameModePolicy
{
public:
	using GameModePolicy::GameModePolicy;

	void SwicthCharacters();
	static void SwitchSide(PlayerDataHolder* outData);
	static void SwitchDisconnected();
};
