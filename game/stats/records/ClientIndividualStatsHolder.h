#pragma once

#include "game/defs/characters/ClassBuild.h"

#include <optional>
#include <string>

// A player's statistics of the whole match.
struct ClientIndividualStatsHolder
{
	int m_Kills = 0;
	int m_Deaths = 0;
	int m_AssistedKills = 0;
	int m_HeadShots = 0;
	int m_SuccessiveKills = 0;
	int m_Drills = 0; // drills started, like m_SafesStartedAllRounds
	int m_Jamms = 0;
	int m_BulletsHit = 0;
	int m_BulletsMissed = 0;
	int m_GrenadesThrown = 0;
	int m_FirstDrill = 0; // seconds into the round; 0: never
	int m_FirstKill = 0;
	int m_FastestRound = 0;
	std::optional<ClassBuild> m_Heister; // nullopt: never played that side
	std::optional<ClassBuild> m_Enforcer;
	int m_MatchDuration = 0;
	bool m_MatchFinished = false;
	int m_DamageDoneAllRounds = 0;
	bool m_IsFirstBlood = false;
	int m_SafesSavedAllRounds = 0;
	int m_SafesStartedAllRounds = 0;
	bool m_IsWinner = false;
	bool m_IsHeisterWinner = false;
	bool m_IsEnforcerWinner = false;

	std::string ToString() const;
};
