#pragma once

#include <vector>

// Factions of all characters with a brain: which sides are enemies or friends. In a match, the players of the two teams
// and the bots that help them have separate sides.
namespace TeamAIDefs
{

enum class Side : int
{
	Team1 = 0,
	Team2 = 1,
	Team1AI = 2,
	Team1SoloAI = 3,
	Team2AI = 4,
	Team2SoloAI = 5,
	Neutral = 6,
	Zombies = 7,
	Soldiers = 8,
	Androids = 9,
	Drones = 10
};

inline constexpr int SIDE_COUNT = 11;

// Not symmetric: the other side may be neutral.
const std::vector<Side>& GetEnemiesOfSide(Side inSide);
const std::vector<Side>& GetFriendliesOfSide(Side inSide);
bool IsEnemy(Side inOfSide, Side inOther);

} // namespace TeamAIDefs
