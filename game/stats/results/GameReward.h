#pragma once

#include "engine/core/Event.h"
#include "game/core/scene/ComponentSingleton.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/net/schema/EventListeners.h"
#include "game/stats/records/ClientGameRoundStatsHolder.h"
#include "game/stats/results/MostValuablePlayerToken.h"

#include <optional>
#include <vector>

struct ClientHolder;

// Decides who has won. At the end of a match the server sends each player their reward, and the client keeps it for the
// screens that follow. Part of the match's scene.
class GameReward final : public Singletons::ComponentSingleton<GameReward>
{
public:
	using AchievementType = MostValuablePlayerToken::Player::AchievementType;
	using TeamStats = std::vector<ClientGameRoundStatsHolder>; // Team1 first

	// Sent if the backend has not responded: the player's points stay as they were.
	static constexpr int UNKNOWN_RANK_POINTS = -1;
	static constexpr int NO_SAFE = -1;

	// On a client: whether the player's team has won, the safe, and the player's rank points or `UNKNOWN_RANK_POINTS`.
	engine::Event<bool, int, int> OnRewardReceived;

	struct Winners
	{
		MultiplayerDefs::Team Team = MultiplayerDefs::Team::NoTeam;
		std::vector<AchievementType> Achievements; // the best player's, if the score is tied

		bool HasWon(MultiplayerDefs::Team inTeam) const
		{
			return inTeam != MultiplayerDefs::Team::NoTeam && inTeam == Team;
		}
	};

	// Determines the winners by the points of both rounds.
	static Winners GetWinners(const TeamStats& inTeams);
	// The side on which a team plays the match's last round.
	static MultiplayerDefs::Side LastSideOf(MultiplayerDefs::Team inTeam);
	// Whether the players who end the match on that side have won.
	static bool IsClientWinner(const TeamStats& inTeams, MultiplayerDefs::Side inSide);

	void SendRewardsToClients();
	// For a player who rejoins when the others already have theirs: their last screen waits for it.
	void SendRewardToLateClient(ClientHolder& inClient);

	void ReceiveRewardFromServer(bool inIsWon, int inSafeId, int inRankPoints, AchievementType inAchievement);
	// Also false without a match.
	static bool IsRewardReceived() { return Instance() != nullptr && Instance()->m_RewardReceived; }

private:
	struct Result
	{
		Winners Won;
		AchievementType Achievement;
	};

	void SendRewardTo(ClientHolder& inClient);
	static Winners HandleDraw();
	engine::Task SendMessageToClient(engine::Ref<ClientHolder> inClient, bool inIsWon, AchievementType inAchievement);

	std::optional<Result> m_Result; // on the server, once the match has ended
	bool m_RewardReceived = false;
};

// Passes the server's reward message to `GameReward`.
class GameRewardEventListener final : public GlobalEventListener
{
public:
	void OnEvent(G_SafeWonEvent& inEvent) override;
};
