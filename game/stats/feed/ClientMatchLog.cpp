#include "game/stats/feed/ClientMatchLog.h"

#include "engine/core/ComponentType.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/stats/feed/MessageManager.h"
#include "game/stats/records/MatchStatsHolderClient.h"
#include "game/stats/results/GameReward.h"

#include <cmath>

using engine::Log;
using MultiplayerDefs::Side;

namespace
{

const engine::Registration<ClientMatchLog> CLIENT_MATCH_LOG_REGISTRATION("ClientMatchLog");

void LogKill(const std::string& inKiller, Side inKillerSide, const std::string& inVictim, Side inVictimSide,
             WeaponDefs::WeaponID inWeapon)
{
	const auto name = [](const std::string& inName, Side inSide) {
		return inName + " (" + std::string(MultiplayerDefs::GetFaction(inSide)) + ")";
	};
	Log::Information("Kill: " + name(inKiller, inKillerSide) + " > " + name(inVictim, inVictimSide) + ", " +
	                 std::string(engine::EnumName(inWeapon)));
}

} // namespace

void ClientMatchLog::HandleStarted()
{
	MessageManager::RegisterForMessage({this, &ClientMatchLog::HandleKill});
	MessageManager::RegisterForMessage({this, &ClientMatchLog::HandleOwnDeath});
	if (MatchStatsHolderClient* stats = MatchStatsHolderClient::Instance())
	{
		stats->OnMatchStatsChanged.Add(this, &ClientMatchLog::HandleScores);
		stats->OnClientMatchStatsChanged.Add(this, &ClientMatchLog::HandleRound);
	}
	if (GameReward* reward = GameReward::Instance())
	{
		reward->OnRewardReceived.Add(this, &ClientMatchLog::HandleReward);
	}
}

void ClientMatchLog::HandleKill(const SystemMessageHolder& inMessage)
{
	LogKill(inMessage.Source, inMessage.SouceSide, inMessage.Target, inMessage.TargetSide, inMessage.WeaponId);
}

// The victim's client gets only this message, not the entry of the kill feed.
void ClientMatchLog::HandleOwnDeath(const PersonalMessageHolder& inMessage)
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	const std::string name = player != nullptr ? player->PlayerName() : "";
	const Side side = player != nullptr ? player->MultiplayerSide() : Side::NoSide;
	if (!inMessage.IsNameVictim)
	{
		LogKill(inMessage.Name, inMessage.Side, name, side, inMessage.WeaponId);
	}
	else if (inMessage.Name == MessageManager::YOURSELF)
	{
		LogKill(name, side, name, side, inMessage.WeaponId);
	}
}

void ClientMatchLog::HandleScores()
{
	const MatchStatsHolderClient& stats = *MatchStatsHolderClient::Instance();
	const std::pair<int, int> scores(stats.HeistersTeam(), stats.CopsTeam());
	if (scores != m_LastScores)
	{
		m_LastScores = scores;
		Log::Information("Score: heisters " + std::to_string(scores.first) + ", police " +
		                 std::to_string(scores.second));
	}
}

void ClientMatchLog::HandleRound(const std::vector<ClientGameRoundStatsHolder>& inTeams,
                                 const ClientIndividualStatsHolder&, float inRoundTime)
{
	std::string text = "Round over after " + std::to_string(std::lround(inRoundTime)) + " s";
	for (std::size_t i = 0; i < inTeams.size(); ++i)
	{
		const ClientGameRoundStatsHolder& team = inTeams[i];
		text += "; Team" + std::to_string(i + 1) + ": " + std::to_string(team.m_TeamScoreInRound) + " points, " +
		        std::to_string(team.TotalScore()) + " in all, " + std::to_string(team.m_KillsInRound) + " kills";
	}
	Log::Information(text);
	Log::Information(MatchStatsHolderClient::DidThisClientWinTotal() ? "This player's team is ahead"
	                                                                 : "This player's team is behind");
}

void ClientMatchLog::HandleReward(bool inIsWon, int, int)
{
	const auto achievement = MatchStatsHolderClient::Instance() != nullptr
	                             ? MatchStatsHolderClient::Instance()->MatchAchievement()
	                             : GameReward::AchievementType::None;
	Log::Information((inIsWon ? "Match won" : "Match lost") +
	                 (achievement != GameReward::AchievementType::None
	                      ? ", best player: " + std::string(engine::EnumName(achievement))
	                      : std::string()));
}
