#pragma once

#include "game/defs/characters/ClassBuild.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/defs/weapons/WeaponDataHolder.h"

#include <vector>

// The server's data of a player or bot in the running match. It outlives the player's connection: players who rejoin
// keep it.
struct PlayerDataHolder
{
	PlayerDataHolder();

	WeaponDataHolder m_BigWeapon;
	WeaponDataHolder m_SmallWeapon;
	WeaponDataHolder m_SpecialWeapon;
	WeaponDataHolder m_Explosives;

	// The characters chosen for each side, and the one played now.
	PlayerDefs::PlayerCharacter PlayerCharacterTeamBlue{};
	PlayerDefs::PlayerCharacter PlayerCharacterTeamRed{};
	PlayerDefs::PlayerCharacter ActualPlayerCharacter{};

	MultiplayerDefs::Side ActualSide = MultiplayerDefs::Side::NoSide; // in this round
	MultiplayerDefs::Team Team = MultiplayerDefs::Team::NoTeam;

	std::vector<ClassBuild> ClassBuilds; // heisters at 0 to 3, police at 4 to 7
	int ActualBuildIndex = 0;
	bool IsValid = false; // the builds are loaded
	// Returns nullptr if the index is invalid.
	ClassBuild* ActualBuild();
	const ClassBuild* ActualBuild() const;

	// The player's strength, to which bots are matched: RankID in regular matches, ACVP in all others.
	int RankID = 0;
	int ACVP = 0;
	int AccumulatedVictories = 0;
};
