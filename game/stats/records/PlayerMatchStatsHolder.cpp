/*
 * Collects a player's counters round by round and derives the figures of the match from them. The
 * event handlers change the record of a single round. The match record stores no totals: each
 * query walks `m_Rounds` again, so it includes the round in progress. `Sum` and `Earliest` take
 * the counter as a member pointer, which lets the short getters in the header share their loops.
 */
#include "game/stats/records/PlayerMatchStatsHolder.h"

#include "engine/core/EnumNames.h"
#include "game/defs/match/GameMode.h"
#include "game/stats/records/StatsText.h"

#include <algorithm>
#include <cmath>
#include <iterator>

using GameDefs::GameMode;

void PlayerRoundStatsHolder::OnKill(int inRoundTime)
{
	++Kills;
	++m_SuccessiveKills;
	// 0 means that there was no kill yet, so later kills don't change the time: kills at 12 and 30
	// leave 12.
	FirstKill = FirstKill == 0 ? inRoundTime : FirstKill;
	// Needs the streak already raised above. Three kills, a death and two kills leave the best at
	// 3, since `OnDeath` clears only the running streak.
	SuccessiveKillsBest = std::max(SuccessiveKillsBest, m_SuccessiveKills);
}

void PlayerRoundStatsHolder::OnDeath()
{
	++Deaths;
	m_SuccessiveKills = 0;
}

void PlayerRoundStatsHolder::OnSafeDrilled(int inRoundTime)
{
	++SafesOpened;
	FirstDrill = FirstDrill == 0 ? inRoundTime : FirstDrill;
}

std::string PlayerRoundStatsHolder::ToString() const
{
	return "PlayerRoundStatsHolder PlayerSide: " + std::string(engine::EnumName(PlayerSide)) + ", " +
	       StatsText::List({{"Kills", Kills},
	                        {"Deaths", Deaths},
	                        {"AssistedKills", AssistedKills},
	                        {"HeadShots", HeadShots},
	                        {"SuccessiveKillsBest", SuccessiveKillsBest},
	                        {"SafesOpened", SafesOpened},
	                        {"Jamms", Jamms},
	                        {"BulletHit", BulletsHit},
	                        {"BulletsMissed", BulletsMissed},
	                        {"GrenadesThrown", GrenadesThrown},
	                        {"FirstDrill", FirstDrill},
	                        {"FirstKill", FirstKill},
	                        {"RoundDuration", RoundDuration}}) +
	       ", RoundFinished: " + (RoundFinished ? "True" : "False");
}

const PlayerRoundStatsHolder* PlayerMatchStatsHolder::GetRoundStats(MultiplayerDefs::Side inSide) const
{
	const auto found = std::find_if(m_Rounds.begin(), m_Rounds.end(), [&](const PlayerRoundStatsHolder& inRound) {
		return inRound.PlayerSide == inSide;
	});
	// Points into `m_Rounds`, so adding a round can invalidate it.
	return found != m_Rounds.end() ? &*found : nullptr;
}

int PlayerMatchStatsHolder::Sum(int PlayerRoundStatsHolder::*inCounter) const
{
	int sum = 0;
	for (const PlayerRoundStatsHolder& round : m_Rounds)
	{
		sum += round.*inCounter;
	}
	return sum;
}

int PlayerMatchStatsHolder::Earliest(int PlayerRoundStatsHolder::*inTime) const
{
	int earliest = 0;
	for (const PlayerRoundStatsHolder& round : m_Rounds)
	{
		const int time = round.*inTime;
		// Zeros are skipped: 0, 45 and 30 give 30, and nothing but zeros gives 0.
		earliest = time != 0 && (earliest == 0 || time < earliest) ? time : earliest;
	}
	return earliest;
}

int PlayerMatchStatsHolder::SumDamageDone() const
{
	float sum = 0.0f;
	for (const PlayerRoundStatsHolder& round : m_Rounds)
	{
		sum += round.DamageDone;
	}
	// Rounded once at the end, so that fractions add up: 0.4 and 0.4 give 1, while rounding each
	// round would give 0.
	return static_cast<int>(std::lround(sum));
}

int PlayerMatchStatsHolder::BestKillStreak() const
{
	int best = 0;
	for (const PlayerRoundStatsHolder& round : m_Rounds)
	{
		best = std::max(best, round.SuccessiveKillsBest);
	}
	return best;
}

int PlayerMatchStatsHolder::FastestRound() const
{
	// A temporary record of the finished rounds lets `Earliest` do the search; if there are none,
	// the result is 0.
	PlayerMatchStatsHolder finished;
	std::copy_if(m_Rounds.begin(), m_Rounds.end(), std::back_inserter(finished.m_Rounds),
	             [](const PlayerRoundStatsHolder& inRound) { return inRound.RoundFinished; });
	return finished.Earliest(&PlayerRoundStatsHolder::RoundDuration);
}

bool PlayerMatchStatsHolder::MatchFinished() const
{
	// A regular match needs two rounds. `std::all_of` is true for an empty list, so in other modes
	// a record without rounds counts as finished.
	const bool isRegular = GameMode::ModeType() == GameMode::GameModeType::Regular;
	return (!isRegular || m_Rounds.size() >= 2) &&
	       std::all_of(m_Rounds.begin(), m_Rounds.end(),
	                   [](const PlayerRoundStatsHolder& inRound) { return inRound.RoundFinished; });
}

bool PlayerMatchStatsHolder::IsFirstBlood() const
{
	return std::any_of(m_Rounds.begin(), m_Rounds.end(),
	                   [](const PlayerRoundStatsHolder& inRound) { return inRound.IsFirstBlood; });
}

std::string PlayerMatchStatsHolder::ToString() const
{
	return "PlayerMatchStatsHolder PlayerName: " + PlayerName + ", PlayerID: " + PlayerID +
	       ", Team: " + std::string(engine::EnumName(PlayerTeam)) + ", m_Rounds.Count: " + std::to_string(RoundCount());
}
