#pragma once

#include "engine/core/Event.h"
#include "game/core/scene/ComponentSingleton.h"
#include "game/net/schema/EventListeners.h"
#include "game/stats/records/MatchStatsToken.h"

#include <optional>

// A client's copy of the statistics: how both sides stand in this round, and what the server told at the end of the
// last one. It stands in the match's scene.
class MatchStatsHolderClient final : public Singletons::ComponentSingleton<MatchStatsHolderClient>
{
public:
	using AchievementType = MostValuablePlayerToken::Player::AchievementType;
	using TeamStats = std::vector<ClientGameRoundStatsHolder>; // Team1's first

	// The scores of the present round.
	engine::Event<> OnMatchStatsChanged;
	// The server has told how a round ended: with the teams, the player at this machine, and the round's seconds.
	engine::Event<const TeamStats&, const ClientIndividualStatsHolder&, float> OnClientMatchStatsChanged;

	// Changes nothing without a token.
	void ReceiveScoreFromServer(const MatchStatsToken* inToken);

	int HeistersTeam() const { return m_HeistersTeam; }
	void SetHeistersTeam(int inScore) { m_HeistersTeam = inScore; }
	int CopsTeam() const { return m_CopsTeam; }
	void SetCopsTeam(int inScore) { m_CopsTeam = inScore; }
	// To be called after the scores were set.
	void SetDirty() { OnMatchStatsChanged(); }

	// By the scores so far; by the reward once it has come.
	bool IsWinner() const { return m_IsWinner; }
	void SetIsWinner(bool inIsWinner) { m_IsWinner = inIsWinner; }
	// Of the whole match; it comes with the reward.
	AchievementType MatchAchievement() const { return m_MatchAchievement; }
	void SetMatchAchievement(AchievementType inType) { m_MatchAchievement = inType; }

	// None before the first round's end.
	const TeamStats* GetClientGameStats() const { return m_ClientGameStats ? &*m_ClientGameStats : nullptr; }

	// --- Without a match: nobody has won anything ---
	static std::vector<AchievementType> AchievementList();
	static bool DidThisClientWinTotal();
	// The last one that has ended. When it was level, the match so far counts.
	static bool DidThisClientWinRound();

	static bool TotalWinIsDraw(const ClientGameRoundStatsHolder& inLeft, const ClientGameRoundStatsHolder& inRight);
	// The enemies have no points from any safe.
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

// Takes the server's score message to the copy.
class MatchStateHolderClientEventListener final : public GlobalEventListener
{
public:
	void OnEvent(G_ScoreEvent& inEvent) override;
};
