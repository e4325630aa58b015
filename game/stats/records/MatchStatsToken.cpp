/*
 * Serializes the end-of-round message in both directions. `Write` and `Read` walk the same tables
 * of member pointers, so the numbers keep one order on both sides. The packet carries no names or
 * tags, so each step of `Write` needs its counterpart at the same place in `Read`. The player's
 * own numbers come first, then the teams, and then the round time, the outcome and the
 * achievements. Each list is preceded by its length.
 */
#include "game/stats/records/MatchStatsToken.h"

#include "engine/net/BitStream.h"

#include <algorithm>
#include <iterator>

namespace
{

// The numbers in the order of serialization. m_IsFirstBlood is written between the two lists.
constexpr int ClientIndividualStatsHolder::*INDIVIDUAL_NUMBERS[] = {
    &ClientIndividualStatsHolder::m_Kills,           &ClientIndividualStatsHolder::m_Deaths,
    &ClientIndividualStatsHolder::m_AssistedKills,   &ClientIndividualStatsHolder::m_HeadShots,
    &ClientIndividualStatsHolder::m_SuccessiveKills, &ClientIndividualStatsHolder::m_Drills,
    &ClientIndividualStatsHolder::m_Jamms,           &ClientIndividualStatsHolder::m_BulletsHit,
    &ClientIndividualStatsHolder::m_BulletsMissed,   &ClientIndividualStatsHolder::m_GrenadesThrown,
    &ClientIndividualStatsHolder::m_FirstDrill,      &ClientIndividualStatsHolder::m_FirstKill,
    &ClientIndividualStatsHolder::m_FastestRound,    &ClientIndividualStatsHolder::m_DamageDoneAllRounds};
constexpr int ClientIndividualStatsHolder::*INDIVIDUAL_SAFES[] = {
    &ClientIndividualStatsHolder::m_SafesSavedAllRounds, &ClientIndividualStatsHolder::m_SafesStartedAllRounds};

constexpr int ClientGameRoundStatsHolder::*TEAM_NUMBERS[] = {&ClientGameRoundStatsHolder::m_KillsInRound,
                                                             &ClientGameRoundStatsHolder::m_EnemiesScoreInRound,
                                                             &ClientGameRoundStatsHolder::m_KillsAllRounds,
                                                             &ClientGameRoundStatsHolder::m_EnemyKillsAllRounds,
                                                             &ClientGameRoundStatsHolder::m_DeathsAllRounds,
                                                             &ClientGameRoundStatsHolder::m_SafesOpenedAllRounds,
                                                             &ClientGameRoundStatsHolder::m_SafesSavedAllRounds,
                                                             &ClientGameRoundStatsHolder::m_TeamScoreInRound,
                                                             &ClientGameRoundStatsHolder::m_TeamScoreInPreviousRound};

// `Count` is deduced from the table, so a new entry is written and read without a change to the
// loops. Both ends of a connection need the same tables.
template <class Record, std::size_t Count>
void WriteNumbers(engine::BitWriter& outPacket, const Record& inRecord, int Record::*const (&inNumbers)[Count])
{
	for (const auto number : inNumbers)
	{
		outPacket.WriteInt(inRecord.*number);
	}
}

template <class Record, std::size_t Count>
void ReadNumbers(engine::BitReader& inPacket, Record& outRecord, int Record::*const (&inNumbers)[Count])
{
	for (const auto number : inNumbers)
	{
		outRecord.*number = inPacket.ReadInt();
	}
}

} // namespace

void MatchStatsToken::Write(engine::BitWriter& outPacket) const
{
	WriteNumbers(outPacket, IndividualStats, INDIVIDUAL_NUMBERS);
	outPacket.WriteBool(IndividualStats.m_IsFirstBlood);
	WriteNumbers(outPacket, IndividualStats, INDIVIDUAL_SAFES);

	outPacket.WriteInt(static_cast<int>(GameStats.size()));
	for (const ClientGameRoundStatsHolder& team : GameStats)
	{
		// The length is sent as one byte, so at most 255 scores fit. Of 300 scores the first 255
		// are written and the length says 255, which keeps `Read` aligned with the numbers that
		// follow.
		const std::size_t safes = std::min<std::size_t>(team.m_SafesScore.size(), 255);
		outPacket.WriteByte(static_cast<int>(safes));
		std::for_each_n(team.m_SafesScore.begin(), safes, [&](int inScore) { outPacket.WriteInt(inScore); });
		WriteNumbers(outPacket, team, TEAM_NUMBERS);
	}

	outPacket.WriteFloat(RoundTime);
	outPacket.WriteBool(m_RoundWinner);
	outPacket.WriteInt(static_cast<int>(m_AchievementList.size()));
	for (const AchievementType achievement : m_AchievementList)
	{
		outPacket.WriteInt(static_cast<int>(achievement));
	}
}

void MatchStatsToken::Read(engine::BitReader& inPacket)
{
	// Members of `IndividualStats` that `Write` leaves out keep the values they had before the
	// call.
	ReadNumbers(inPacket, IndividualStats, INDIVIDUAL_NUMBERS);
	IndividualStats.m_IsFirstBlood = inPacket.ReadBool();
	ReadNumbers(inPacket, IndividualStats, INDIVIDUAL_SAFES);

	// The argument is the smallest size of one team in bits, without any safe scores: 8 for the
	// length byte and 32 for each of the nine numbers, 8 + 32 * 9 = 296. It has to follow any
	// other change to what is written per team.
	GameStats.resize(static_cast<std::size_t>(inPacket.ReadCount(8 + 32 * std::size(TEAM_NUMBERS))));
	for (ClientGameRoundStatsHolder& team : GameStats)
	{
		// Sized first, so that `std::generate` reads exactly as many scores as were written; a
		// length of 0 reads none.
		team.m_SafesScore.resize(static_cast<std::size_t>(inPacket.ReadByte()));
		std::generate(team.m_SafesScore.begin(), team.m_SafesScore.end(), [&] { return inPacket.ReadInt(); });
		ReadNumbers(inPacket, team, TEAM_NUMBERS);
	}

	RoundTime = inPacket.ReadFloat();
	m_RoundWinner = inPacket.ReadBool();
	// An achievement takes one number of 32 bits, hence the 32.
	m_AchievementList.resize(static_cast<std::size_t>(inPacket.ReadCount(32)));
	std::generate(m_AchievementList.begin(), m_AchievementList.end(),
	              [&] { return static_cast<AchievementType>(inPacket.ReadInt()); });
}
