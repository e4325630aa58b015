#include "game/defs/match/TeamAIDefs.h"

#include <algorithm>
#include <array>

namespace TeamAIDefs
{

namespace
{

using enum Side;

using SideList = std::vector<Side>;

// By side. Searches go through the lists in this order.
const std::array<SideList, SIDE_COUNT>& EnemyTable()
{
	static const SideList OF_TEAM1{Team2, Team2AI, Team2SoloAI, Zombies, Soldiers, Androids, Drones};
	static const SideList OF_TEAM2{Team1, Team1AI, Team1SoloAI, Zombies, Soldiers, Androids, Drones};
	// Zombies, soldiers, androids and drones don't attack the players of team 1, although these attack them.
	static const std::array<SideList, SIDE_COUNT> TABLE{
	    OF_TEAM1,
	    OF_TEAM2,
	    OF_TEAM1,
	    OF_TEAM1,
	    OF_TEAM2,
	    OF_TEAM2,
	    SideList{Zombies, Soldiers, Androids, Drones},
	    SideList{Team2, Team1AI, Team1SoloAI, Team2AI, Team2SoloAI, Soldiers, Androids, Drones},
	    SideList{Team2, Team1AI, Team1SoloAI, Team2AI, Team2SoloAI, Zombies, Androids, Drones},
	    SideList{Team2, Team1AI, Team1SoloAI, Team2AI, Team2SoloAI, Zombies, Soldiers, Drones},
	    SideList{Team2, Team1AI, Team1SoloAI, Team2AI, Team2SoloAI, Zombies, Soldiers, Androids}};
	return TABLE;
}

} // namespace

const std::vector<Side>& GetEnemiesOfSide(Side inSide)
{
	return EnemyTable()[static_cast<std::size_t>(inSide)];
}

const std::vector<Side>& GetFriendliesOfSide(Side inSide)
{
	static const SideList IN_TEAM1{Team1, Team1AI};
	static const SideList IN_TEAM2{Team2, Team2AI};
	static const SideList NOBODY;
	switch (inSide)
	{
	case Team1:
	case Team1AI:
		return IN_TEAM1;
	case Team2:
	case Team2AI:
		return IN_TEAM2;
	default:
		return NOBODY;
	}
}

bool IsEnemy(Side inOfSide, Side inOther)
{
	const SideList& enemies = GetEnemiesOfSide(inOfSide);
	return std::find(enemies.begin(), enemies.end(), inOther) != enemies.end();
}

} // namespace TeamAIDefs
