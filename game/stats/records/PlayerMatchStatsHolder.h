#pragma once

#include "game/defs/characters/ClassBuild.h"
#include "game/defs/match/MultiplayerDefs.h"

#include <optional>
#include <string>
#include <vector>

// A player's statistics of one round. Times are seconds into the round, 0 if it never happened.
struct PlayerRoundStatsHolder
{
	explicit PlayerRoundStatsHolder(MultiplayerDefs::Side inSide) : PlayerSide(inSide) {}

	int m_SuccessiveKills = 0; // since the last death
	int Kills = 0;
	int Deaths = 0;
	int AssistedKills = 0;
	int HeadShots = 0;
	double LastHeadShot = -1.0; // game time
	int SuccessiveKillsBest = 0;
	int SafesOpened = 0; // whose drill the player had worked on
	int Jamms = 0;
	int BulletsHit = 0;
	int BulletsMissed = 0;
	int GrenadesThrown = 0;
	int FirstDrill = 0;
	int FirstKill = 0;
	int RoundDuration = 0;
	bool RoundFinished = false; // the player was there at its end
	std::optional<::ClassBuild> ClassBuild;
	float DamageDone = 0.0f;   // float, as many hits do less than 1
	bool IsFirstBlood = false; // first kill of the whole round
	int SafesSaved = 0;
	int SafesStarted = 0;
	MultiplayerDefs::Side PlayerSide; // `NoSide` in a round that the player missed

	void OnKill(int inRoundTime);
	void OnDeath();
	void OnSafeDrilled(int inRoundTime);

	std::string ToString() const;
};

// Statistics of a player or bot in the whole match. Players who rejoin keep their record.
struct PlayerMatchStatsHolder
{
	bool IsValid = true; // currently in the match
	std::string PlayerName;
	std::string PlayerID; // backend ID, or the bot's ID
	MultiplayerDefs::Team PlayerTeam = MultiplayerDefs::Team::NoTeam;
	std::vector<PlayerRoundStatsHolder> m_Rounds;

	// Returns nullptr before the first round.
	PlayerRoundStatsHolder* ActualRoundStats() { return m_Rounds.empty() ? nullptr : &m_Rounds.back(); }
	int RoundCount() const { return static_cast<int>(m_Rounds.size()); }
	void AddNewRound(MultiplayerDefs::Side inSide) { m_Rounds.emplace_back(inSide); }
	// Returns the first round on that side, or nullptr.
	const PlayerRoundStatsHolder* GetRoundStats(MultiplayerDefs::Side inSide) const;

	int SumKills() const { return Sum(&PlayerRoundStatsHolder::Kills); }
	int SumDeaths() const { return Sum(&PlayerRoundStatsHolder::Deaths); }
	int SumAssistKills() const { return Sum(&PlayerRoundStatsHolder::AssistedKills); }
	int SumHeadShots() const { return Sum(&PlayerRoundStatsHolder::HeadShots); }
	int SumBulletsHit() const { return Sum(&PlayerRoundStatsHolder::BulletsHit); }
	int SumBulletsMissed() const { return Sum(&PlayerRoundStatsHolder::BulletsMissed); }
	int SumGrenadesThrown() const { return Sum(&PlayerRoundStatsHolder::GrenadesThrown); }
	int SumSafesStarted() const { return Sum(&PlayerRoundStatsHolder::SafesStarted); }
	int SumSafesJammed() const { return Sum(&PlayerRoundStatsHolder::Jamms); }
	int SumSafesSaved() const { return Sum(&PlayerRoundStatsHolder::SafesSaved); }
	int SumDamageDone() const;
	int MatchDuration() const { return Sum(&PlayerRoundStatsHolder::RoundDuration); }

	int BestKillStreak() const;
	// 0 if it never happened.
	int BestFirstDrill() const { return Earliest(&PlayerRoundStatsHolder::FirstDrill); }
	int BestFirstKill() const { return Earliest(&PlayerRoundStatsHolder::FirstKill); }
	int FastestRound() const; // of the rounds that the player finished
	bool MatchFinished() const;
	bool IsFirstBlood() const;

	std::string ToString() const;

	// --- Not called yet ---
	int SumSafesOpened() const { return Sum(&PlayerRoundStatsHolder::SafesOpened); }

private:
	int Sum(int PlayerRoundStatsHolder::*inCounter) const;
	int Earliest(int PlayerRoundStatsHolder::*inTime) const;
};
