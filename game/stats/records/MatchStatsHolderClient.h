#pragma once

#include "engine/core/Event.h"
#include "game/core/scene/ComponentSingleton.h"
#include "game/net/schema/EventListeners.h"
#include "game/stats/records/MatchStatsToken.h"

#include <optional>

// A client's copy of the match statistics: the scores of this round, and the server's summary of the last one. Part of
// the match's scene.
class MatchStatsHolderClient final : public Singletons::ComponentSingleton<MatchStatsHolderClient>
{
public:
	using AchievementType = MostValuablePlayerToken::Player::AchievementType;
	using TeamStats = std::vector<ClientGameRoundStatsHolder>; // Team1 first

	// The scores of the current round have changed.
	engine::Event<> OnMatchStatsChanged;
	// The server has sent the result of a round: both teams, the local player, and the round's duration in seconds.
	engine::Event<const TeamStats&, const ClientIndividualStatsHolder&, float> OnClientMatchStatsChanged;

	// Ignores a null token.
	void ReceiveScoreFromServer(const MatchStatsToken* inToken);

	int HeistersTeam() const { return m_HeistersTeam; }
	void SetHeistersTeam(int inScore) { m_HeistersTeam = inScore; }
	int CopsTeam() const { return m_CopsTeam; }
	void SetCopsTeam(int inScore) { m_CopsTeam = inScore; }
	// Call it after setting the scores.
	void SetDirty() { OnMatchStatsChanged(); }

	// According to the scores so far; once the reward has arrived, the final result.
	bool IsWinner() const { return m_IsWinner; }
	void SetIsWinner(bool inIsWinner) { m_IsWinner = inIsWinner; }
	// For the whole match; sent with the reward.
	AchievementType MatchAchievement() const { return m_MatchAchievement; }
	void SetMatchAchievement(AchievementType inType) { m_MatchAchievement = inType; }

	// Returns nullptr before the end of the first round.
	const TeamStats* GetClientGameStats() const { return m_ClientGameStats ? &*m_ClientGameStats : nullptr; }

	// --- Without a match there is no winner ---
	static std::vector<AchievementType> AchievementList();
	static bool DidThisClientWinTotal();
	// The last finished round. If it was a draw, the match so far counts.
	static bool DidThisClientWinRound();

	static bool TotalWinIsDraw(const ClientGameRoundStatsHolder& inLeft, const ClientGameRoundStatsHolder& inRight);
	// The enemies have no points for safes.
	static bool DidThisClientWinRoundPerfect(const ClientGameRoundStatsHolder& inTeam1,
	                                         const ClientGameRoundStatsHolder& inTeam2);

private:
	std::optional<TeamStats> m_ClientGameStats;
	ClientIndividualStatsHolder m_ClientIndividualStats;
	int m_HeistersTeam = 0;
	int m_CopsTeam = 0;
	bool m_IsWinner = false;
	AchievementType m_MatchAchievement = AchievementType::None;
	std::vector<AchievementType> m_AchievementList;
};

// Passes the server's score message to `MatchStatsHolderClient`.
class MatchStateHolderClientEventListener final : public GlobalEventListener
{
public:
	void OnEvent(G_ScoreEvent& inEvent) override;
};
