#pragma once

// Who plays with whom.
namespace MultiplayerDefs
{

enum class Side : int
{
	NoSide = 0,
	SideBlue = 1, // the police
	SideRed = 2   // the heisters
};

// Stays together for the whole match, while the side that it plays changes between the rounds.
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

} // namespace MultiplayerDefs
