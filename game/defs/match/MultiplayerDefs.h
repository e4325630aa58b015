#pragma once

#include "game/defs/characters/PlayerCharacter.h"

#include <string_view>
#include <vector>

// Teams and sides of a match.
namespace MultiplayerDefs
{

enum class Side : int
{
	NoSide = 0,
	SideBlue = 1, // the police
	SideRed = 2   // the heisters
};

// Stays together for the whole match, while its side changes between the rounds.
enum class Team : int
{
	NoTeam = 0,
	Team1 = 1,
	Team2 = 2
};

enum class Specialization : int
{
	None = 0,
	Specialization1 = 1,
	Specialization2 = 2,
	Specialization3 = 3,
	Specialization4 = 4,
	Specialization5 = 5,
	Specialization6 = 6,
	Specialization7 = 7,
	Specialization8 = 8,
	Specialization9 = 9
};

inline constexpr const char* SWAT_PREFIX = "Swat_"; // unused: no name begins with either
inline constexpr const char* HEIST_PREFIX = "Heist_";

// Returns `NoSide` for characters that players can't choose.
Side GetSideFromCharacter(PlayerDefs::PlayerCharacter inCharacter);
Side GetOppositeSide(Side inSide);
Team GetOppositeTeam(Team inTeam);
// Convert between teams and sides for the current round, according to this process's `GameMode`. Only the server keeps
// that up to date: clients must not derive a side from a team.
Side GetSide(Team inTeam);
Team GetTeam(Side inSide);
// "Cop" or "Heister", for statistics and logs.
std::string_view GetFaction(Side inSide);

// Returns `Unknown` for `NoSide`.
PlayerDefs::PlayerCharacter RandomCharacter(Side inSide);
// The side's first character that is not taken; `Unknown` when all are.
PlayerDefs::PlayerCharacter GetCharacterFromSide(Side inSide, const std::vector<PlayerDefs::PlayerCharacter>& inTaken);

} // namespace MultiplayerDefs
