#include "game/match/policies/ScorePolicy.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/match/ScoreDefs.h"
#include "game/match/bots/GameModeAIManager.h"
#include "game/match/heist/Drill.h"
#include "game/match/heist/VaultDoor.h"
#include "game/match/modes/GameModeBase.h"
#include "game/match/modes/HumanGameModeData.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/PlayerDataHolder.h"
#include "game/stats/analytics/ServerMetrics.h"
#include "game/stats/feed/DeathHandling.h"
#include "game/stats/records/MatchStatsHolder.h"

#include <optional>

using DrillState = Drill::DrillState;
using DrillDifficulty = Drill::DrillDifficulty;
using MultiplayerDefs::Side;
using ScoreDefs::EventType;

namespace
{

std::optional<EventType> DrilledEvent(DrillDifficulty inDifficulty)
{
	switch (inDifficulty)
	{
	case DrillDifficulty::Standard:
		return EventType::SafeStandardDrilled;
	case DrillDifficulty::Premium:
		return EventType::SafePremiumDrilled;
	default:
		return std::nullopt;
	}
}

// Whether the safe was used in this round and the heisters haven't opened it.
bool IsDefended(const Drill& inDrill)
{
	switch (inDrill.State())
	{
	case DrillState::Waiting:
	case DrillState::Drilling:
	case DrillState::Jammed:
	case DrillState::Jamming:
	case DrillState::Placing:
		return true;
	default:
		return false;
	}
}

} // namespace

ScorePolicy::ScorePolicy(engine::Component& outOwner) : GameModePolicy(outOwner)
{
	for (Drill* drill : engine::FindComponents<Drill>(true))
	{
		m_Drills.emplace_back(drill);
		if (NetworkingUtilities::IsServer())
		{
			drill->OnDrillStateChanged.Add(this, &ScorePolicy::OnDrillStateChanged);
		}
	}
}

void ScorePolicy::Release()
{
	GameModePolicy::Release();
	Restart();
}

void ScorePolicy::Restart()
{
	for (const engine::Ref<Drill>& drill : m_Drills)
	{
		if (drill)
		{
			drill->OnDrillStateChanged.Remove(this, &ScorePolicy::OnDrillStateChanged);
		}
	}
}

void ScorePolicy::OnDrillStateChanged(Drill& inDrill)
{
	MatchStatsHolder* stats = MatchStatsHolder::Instance();
	if (stats == nullptr)
	{
		return;
	}
	if (inDrill.State() == DrillState::Drilling || inDrill.State() == DrillState::Jammed)
	{
		stats->UpdateStatisticsSafeInteraction(inDrill.PlayersUsingInteraction());
	}
	m_FinishedCount += inDrill.State() == DrillState::Finished ? 1 : 0;
	const std::optional<EventType> event = DrilledEvent(inDrill.Difficulty());
	if (inDrill.State() == DrillState::Finished && event)
	{
		OnDrillStateFinished(inDrill.PlayersEverUsedInteraction(), *event, inDrill.DrillIndex());
	}
}

void ScorePolicy::OnDrillStateFinished(const PlayerIds& inPlayers, EventType inEvent, int inDrillIndex)
{
	for (const std::string& id : inPlayers)
	{
		MatchStatsHolder::Instance()->UpdatePlayerCounters(id, inEvent);
		if (const ClientHolder* client = ClientManager::GetClient(id))
		{
			ServerMetrics::PointsEarned(client->m_Connection.Get(), ScoreDefs::GetScore(inEvent),
			                            std::string(engine::EnumName(inEvent)));
		}
	}
	UpdateScore(inEvent, Side::SideRed, inDrillIndex);
}

void ScorePolicy::UpdateScore(EventType inEvent, Side inSide, int inDrillIndex)
{
	MatchStatsHolder* stats = MatchStatsHolder::Instance();
	if (stats == nullptr)
	{
		return;
	}
	if (inDrillIndex < 0)
	{
		UpdateClients(inEvent, inSide);
		UpdateAIs(inEvent, inSide);
		return;
	}
	const int points = ScoreDefs::GetScore(inEvent);
	engine::Log::Warning("UpdateSide " + std::to_string(points) + "|" + std::string(engine::EnumName(inSide)) + "|" +
	                     std::to_string(inDrillIndex));
	// Other events also give points, but a safe is opened or defended only once.
	if (inEvent == EventType::SafeStandardDrilled || inEvent == EventType::SafePremiumDrilled)
	{
		stats->UpdateStatisticsSafes(inSide);
	}
	stats->UpdateScoreSafes(inSide, points, inDrillIndex);
}

void ScorePolicy::UpdateClients(EventType inEvent, Side inSide)
{
	for (const ClientHolder* client : ClientManager::Clients())
	{
		if (client->m_PlayerData == nullptr || client->m_PlayerData->ActualSide == inSide)
		{
			MatchStatsHolder::Instance()->UpdatePlayerCounters(client->m_PlayFabID, inEvent);
		}
	}
}

void ScorePolicy::UpdateAIs(EventType inEvent, Side inSide)
{
	const GameModeAIManager* manager = GameModeAIManager::Instance();
	if (manager == nullptr)
	{
		return;
	}
	for (const BotHolder* bot : manager->GetAllAIs())
	{
		if (bot && MultiplayerDefs::GetSideFromCharacter(bot->m_CharacterID) == inSide)
		{
			MatchStatsHolder::Instance()->UpdatePlayerCounters(bot->m_AIID, inEvent);
		}
	}
}

void ScorePolicy::RoundEndBonus()
{
	MatchStatsHolder* stats = MatchStatsHolder::Instance();
	if (stats == nullptr)
	{
		return;
	}
	for (const engine::Ref<Drill>& drill : m_Drills)
	{
		const std::optional<EventType> event = DrilledEvent(drill->Difficulty());
		if (!IsDefended(*drill))
		{
			continue;
		}
		if (event)
		{
			UpdateScore(*event, Side::SideBlue, drill->DrillIndex());
		}
		stats->UpdateStatisticsSafesIndividual(Side::SideBlue, drill->PlayersEverUsedInteraction());
	}
	m_FinishedCount = 0;
	m_BagsCount = 0;
}

void ScorePolicy::DrillStateDrilling(Drill& inDrill)
{
	const bool isPremium = inDrill.Difficulty() == DrillDifficulty::Premium;
	UpdateScore(isPremium ? EventType::SafePremiumStarted : EventType::SafeStandardStarted, Side::SideRed,
	            inDrill.DrillIndex());
}

void ScorePolicy::DrillStateJammed(Drill& inDrill)
{
	if (!inDrill.IsAutoJam())
	{
		const bool isPremium = inDrill.Difficulty() == DrillDifficulty::Premium;
		UpdateScore(isPremium ? EventType::SafePremiumJammed : EventType::SafeStandardJammed, Side::SideBlue,
		            inDrill.DrillIndex());
	}
}

void ScorePolicy::OnScoreTimeChanged(Drill& inDrill)
{
	if (inDrill.State() == DrillState::Jammed && !inDrill.IsAutoJam())
	{
		UpdateScore(EventType::Drilling, Side::SideBlue, inDrill.DrillIndex());
	}
	else if (inDrill.State() == DrillState::Drilling)
	{
		UpdateScore(EventType::Drilling, Side::SideRed, inDrill.DrillIndex());
	}
}

void ScorePolicy::OnVanContentCountChanged(int, DrillDifficulty inSafe)
{
	++m_BagsCount;
	UpdateScore(inSafe == DrillDifficulty::Premium ? EventType::SafePremiumBag : EventType::SafeStandardBag,
	            Side::SideRed, -1);
}

void ScorePolicy::DeffendedAllSafes()
{
	engine::Log::Information("m_FinishedCount: " + std::to_string(m_FinishedCount));
	if (m_FinishedCount == 0)
	{
		UpdateScore(EventType::AllDefended, Side::SideBlue, -1);
	}
}

void ScorePolicy::StolenAllLoot()
{
	const auto* mode = dynamic_cast<const GameModeBase*>(m_Component.Get());
	int sum = 0;
	for (const engine::Ref<Drill>& drill : mode != nullptr ? mode->ChosenDrills() : m_Drills)
	{
		sum += drill->Vault() != nullptr ? drill->Vault()->ContentCount() : 0;
	}
	engine::Log::Information("sum: " + std::to_string(sum) + " m_BagsCount: " + std::to_string(m_BagsCount));
	if (sum == m_BagsCount)
	{
		UpdateScore(EventType::AllOpened, Side::SideRed, -1);
	}
}

void ScorePolicy::UpdateStats(engine::SceneObject& inDead, const HitInfo* inHit,
                              const std::vector<engine::Ref<BasicBrain>>& inAttackers)
{
	DeathHandling::UpdateStats(inDead, inHit, inAttackers);
	UpdateStatsByBag(inDead);
}

void ScorePolicy::UpdateStatsByBag(engine::SceneObject& inDead)
{
	const auto* data = inDead.GetComponent<HumanGameModeData>();
	const VaultDoor* safe = data != nullptr ? data->BagSafe() : nullptr;
	if (safe != nullptr && safe->Difficulty() != DrillDifficulty::None)
	{
		const bool isPremium = safe->Difficulty() == DrillDifficulty::Premium;
		UpdateScore(isPremium ? EventType::SafePremiumBag : EventType::SafeStandardBag, Side::SideBlue, -1);
	}
}
