/*
 * Picks the winning team by total score, with the best player as the tie-break, and delivers the
 * outcome to the clients. On the server, `SendRewardsToClients` fixes the outcome in `m_Result`,
 * which late clients and `IsClientWinner` use from then on. Each client gets its own task, which
 * reports the match to the backend, waits a limited time for the answer and then sends the event.
 * On the client, the listener hands that event to `ReceiveRewardFromServer`, which stores the
 * outcome and notifies the subscribers.
 */
#include "game/stats/results/GameReward.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/net/Connection.h"
#include "engine/net/Network.h"
#include "game/backend/player/PlayFabServerPlayerData.h"
#include "game/defs/match/GameMode.h"
#include "game/net/schema/ResultEvents.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/PlayerDataHolder.h"
#include "game/stats/records/MatchStatsHolder.h"
#include "game/stats/records/MatchStatsHolderClient.h"
#include "game/stats/results/MostValuablePlayerLoader.h"
#include "game/stats/results/StatsSender.h"

#include <algorithm>

using GameDefs::GameMode;
using MultiplayerDefs::Side;
using MultiplayerDefs::Team;

namespace
{

const engine::Registration<GameReward> GAME_REWARD_REGISTRATION("GameReward");
const engine::Registration<GameRewardEventListener> GAME_REWARD_EVENT_LISTENER_REGISTRATION("GameRewardEventListener");

constexpr double SECONDS_FOR_ANSWER = 5.0;

} // namespace

// --- Winners ---

GameReward::Winners GameReward::GetWinners(const TeamStats& inTeams)
{
	// `at` throws if there are fewer than two teams.
	const int score1 = inTeams.at(0).TotalScore();
	const int score2 = inTeams.at(1).TotalScore();
	if (score1 == score2)
	{
		return HandleDraw();
	}
	return {score1 > score2 ? Team::Team1 : Team::Team2, {}};
}

// Tie-break: the team of the best player wins. Without players there is no winner.
GameReward::Winners GameReward::HandleDraw()
{
	for (const MostValuablePlayerLoader::BestPlayerData& player :
	     MostValuablePlayerLoader::CompileBestPlayerDataList(Side::NoSide))
	{
		// The player's own team, whichever side it plays at the moment.
		const Team team = MatchStatsHolder::TeamOf(player.m_ID);
		// The list starts with the best player. One without a team can't decide the match, so the
		// next best is tried.
		if (team != Team::NoTeam)
		{
			return {team, player.m_AchievementList};
		}
	}
	return {};
}

// In a casual match Team1 ends on SideBlue and Team2 on SideRed. In other modes it is the reverse:
// for Team1 the comparison is true == false, which gives SideRed.
Side GameReward::LastSideOf(Team inTeam)
{
	if (inTeam == Team::NoTeam)
	{
		return Side::NoSide;
	}
	// Only a casual match ends without a swap.
	return (inTeam == Team::Team1) == GameMode::IsCasual() ? Side::SideBlue : Side::SideRed;
}

bool GameReward::IsClientWinner(const TeamStats& inTeams, Side inSide)
{
	// Once decided, the winner stays the same, even if players rejoin or leave afterwards.
	const GameReward* reward = Instance();
	const Team winner = reward != nullptr && reward->m_Result ? reward->m_Result->Won.Team : GetWinners(inTeams).Team;
	// Without a winner `LastSideOf` returns `NoSide`, so a player without a side would match it
	// and count as a winner if the first check were missing.
	return inSide != Side::NoSide && inSide == LastSideOf(winner);
}

// --- On the server ---

void GameReward::SendRewardsToClients()
{
	const MatchStatsHolder* stats = MatchStatsHolder::Instance();
	// Without statistics two default teams stand in, as `GetWinners` needs two. Their scores are
	// equal, so the tie-break decides.
	const Winners winners = GetWinners(stats != nullptr ? stats->GameMatchStats().GetTeamStats() : TeamStats(2));
	const std::vector<AchievementType>& list = winners.Achievements;
	// Drawn once for the whole match, so all clients are sent the same achievement. After a clear
	// win the list is empty and it is `None`.
	const AchievementType achievement =
	    list.empty() ? AchievementType::None
	                 : list[static_cast<std::size_t>(engine::Random::Range(0, static_cast<int>(list.size())))];
	// Has to be set before the loop, because `SendRewardTo` reads it without a check.
	m_Result = Result{winners, achievement};
	for (ClientHolder* client : ClientManager::Clients())
	{
		SendRewardTo(*client);
	}
}

void GameReward::SendRewardToLateClient(ClientHolder& inClient)
{
	// Before the end of the match there is nothing to send.
	if (m_Result)
	{
		SendRewardTo(inClient);
	}
}

void GameReward::SendRewardTo(ClientHolder& inClient)
{
	// Clients that are still joining have earned nothing.
	if (inClient.m_PlayerData != nullptr)
	{
		StartTask(
		    SendMessageToClient(inClient, m_Result->Won.HasWon(inClient.m_PlayerData->Team), m_Result->Achievement));
	}
}

engine::Task GameReward::SendMessageToClient(engine::Ref<ClientHolder> inClient, bool inIsWon,
                                             AchievementType inAchievement)
{
	const std::string id = inClient->m_PlayFabID;
	// Shared with the report, which may still write to it after this task has given up waiting and
	// ended.
	const auto result = std::make_shared<PlayFabFinishServerGameResult>();
	const engine::TaskHandle report = StartTask(
	    PlayFabServerPlayerData::ReportMatch(result, id, inIsWon, StatsSender::GetProfileStats(*inClient, false)));
	// The player's last screens wait for this message, so don't wait too long for the backend. The report continues
	// without it.
	engine::Until isAnswered([report, end = engine::Time::Now() + SECONDS_FOR_ANSWER] {
		return !report.IsRunning() || engine::Time::Now() >= end;
	});
	co_await isAnswered;
	if (!inClient || !inClient->m_Connection)
	{
		co_return; // the player has left meanwhile
	}
	// Without a usable answer the message still goes out with the outcome and the achievement, but
	// with the placeholders for the safe and the points.
	const bool isKnown = result->m_IsSuccessful && result->m_PlayFabFinishServerGameInfoHolder;
	const auto event = G_SafeWonEvent::Create(inClient->m_Connection.Get());
	event->SetWon(inIsWon);
	event->SetSafeID(isKnown ? result->m_PlayFabFinishServerGameInfoHolder->SafeId : NO_SAFE);
	event->SetRankPoints(isKnown ? result->m_PlayFabFinishServerGameInfoHolder->RankPoints : UNKNOWN_RANK_POINTS);
	event->SetAchievementType(static_cast<int>(inAchievement));
	engine::Log::Warning("Safe Send: " + std::string(inIsWon ? "True" : "False") +
	                     ", SafeID: " + std::to_string(event->SafeID()) + ", to player " + id +
	                     ", RankPoints: " + std::to_string(event->RankPoints()));
	engine::Network::Send(event);
}

// --- On a client ---

void GameReward::ReceiveRewardFromServer(bool inIsWon, int inSafeId, int inRankPoints, AchievementType inAchievement)
{
	if (MatchStatsHolderClient* stats = MatchStatsHolderClient::Instance())
	{
		stats->SetIsWinner(inIsWon);
		stats->SetMatchAchievement(inAchievement);
	}
	// Set before the event is raised, so that subscribers who ask `IsRewardReceived` already get
	// true.
	m_RewardReceived = true;
	OnRewardReceived(inIsWon, inSafeId, inRankPoints);
}

void GameRewardEventListener::OnEvent(G_SafeWonEvent& inEvent)
{
	if (GameReward* reward = GameReward::Instance())
	{
		reward->ReceiveRewardFromServer(inEvent.Won(), inEvent.SafeID(), inEvent.RankPoints(),
		                                static_cast<GameReward::AchievementType>(inEvent.AchievementType()));
	}
}
