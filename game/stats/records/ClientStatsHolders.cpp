#include "game/stats/records/ClientGameRoundStatsHolder.h"
#include "game/stats/records/ClientIndividualStatsHolder.h"
#include "game/stats/records/StatsText.h"

std::string ClientGameRoundStatsHolder::ToString() const
{
	return StatsText::List({{"EnemiesKilled", m_KillsInRound},
	                        {"EnemiesScore", m_EnemiesScoreInRound},
	                        {"TeamScore", m_TeamScoreInRound},
	                        {"KillsAllRounds", m_KillsAllRounds},
	                        {"DeathsAllRounds", m_DeathsAllRounds},
	                        {"SafesOpenedAllRounds", m_SafesOpenedAllRounds},
	                        {"SafesSavedAllRounds", m_SafesSavedAllRounds},
	                        {"TeamScoreInRound", m_TeamScoreInRound},
	                        {"TeamScoreInPreviousRound", m_TeamScoreInPreviousRound}},
	                       " ");
}

std::string ClientIndividualStatsHolder::ToString() const
{
	return "ClientIndividualStatsHolder " + StatsText::List({{"Kills", m_Kills},
	                                                         {"Deaths", m_Deaths},
	                                                         {"AssistedKills", m_AssistedKills},
	                                                         {"HeadsShots", m_HeadShots},
	                                                         {"SuccessiveKills", m_SuccessiveKills},
	                                                         {"Drills", m_Drills},
	                                                         {"Jamms", m_Jamms},
	                                                         {"BulletsHit", m_BulletsHit},
	                                                         {"BulletsMissed", m_BulletsMissed},
	                                                         {"GrenadesThrown", m_GrenadesThrown},
	                                                         {"FirstDrill", m_FirstDrill},
	                                                         {"FirstKill", m_FirstKill},
	                                                         {"FastestRound", m_FastestRound}});
}
