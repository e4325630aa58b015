// Bot backfill: a leaving player is replaced by a bot, and a joining player replaces one. All code that gives away or
// frees slots of a side is in this file.

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/net/NetEntity.h"
#include "game/backend/services/Metrics.h"
#include "game/characters/health/HumanStatus.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/match/bots/GameModeAIManager.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/match/modes/GameModeMetrics.h"
#include "game/server/builds/BotDataHolder.h"
#include "game/server/builds/ClassBuildSender.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/PlayerDataHolder.h"

#include <algorithm>

using MultiplayerDefs::Side;
using PlayerDefs::PlayerCharacter;

namespace
{

void ReportLeaver()
{
	using MultiplayerDefs::GetFaction;
	using MultiplayerDefs::Team;
	const int count = ClientManager::ClientsCount();
	Metrics::RoundEnd(GameModeMetrics::MatchID(), GameModeMetrics::RoundID(), GameDefs::GameMode::LevelToLoad(), count,
	                  "", std::string(GetFaction(MultiplayerDefs::GetSide(Team::Team1))),
	                  std::string(GetFaction(MultiplayerDefs::GetSide(Team::Team2))), 0, 0);
	Metrics::MatchEnd(GameModeMetrics::MatchID(), count, std::string(engine::EnumName(GameDefs::GameMode::ModeType())),
	                  0, "");
}

} // namespace

// --- Counts ---

int GameModeAIManager::CountBodies(Side inSide, const ClientHolder* inLeaver) const
{
	const std::vector<ClientHolder*> clients = ClientManager::Clients();
	return CountAIs(inSide) +
	       static_cast<int>(std::count_if(clients.begin(), clients.end(), [&](const ClientHolder* inClient) {
		       return inClient != inLeaver && inClient->m_PlayerSceneObject && inClient->m_PlayerData != nullptr &&
		              inClient->m_PlayerData->ActualSide == inSide;
	       }));
}

int GameModeAIManager::CountReservedSlots(Side inSide) const
{
	const std::vector<ClientHolder*> clients = ClientManager::Clients();
	return CountAIs(inSide) +
	       static_cast<int>(std::count_if(clients.begin(), clients.end(), [&](const ClientHolder* inClient) {
		       return inClient->m_PlayerData != nullptr && inClient->m_PlayerData->ActualSide == inSide &&
		              FindReplacementOf(*inClient) == nullptr;
	       }));
}

void GameModeAIManager::FillSide(Side inSide, int inTaken)
{
	for (; inTaken < SlotsOf(inSide); ++inTaken)
	{
		CreateAICharacter(inSide);
	}
}

void GameModeAIManager::FillSides()
{
	BotDataHolder::KeepInstance();
	FillSide(Side::SideRed, CountReservedSlots(Side::SideRed));
	FillSide(Side::SideBlue, CountReservedSlots(Side::SideBlue));
}

void GameModeAIManager::TrimSide(Side inSide, const ClientHolder* inSuccessor)
{
	while (CountBodies(inSide) > SlotsOf(inSide))
	{
		BotHolder* bot = FindBotToReplace(inSide, inSuccessor, true);
		if (bot == nullptr)
		{
			return;
		}
		RemoveAI(*bot);
	}
}

// Called when a round begins: missing players aren't waited for any more.
void GameModeAIManager::BalanceSides()
{
	if (ClientManager::ClientsCount() == 0)
	{
		return;
	}
	for (const Side side : {Side::SideRed, Side::SideBlue})
	{
		TrimSide(side);
		FillSide(side, CountBodies(side));
	}
}

// --- Leaving players ---

void GameModeAIManager::OnClientLeaved(ClientHolder& inClient)
{
	engine::Log::Warning("OnClientLeaved");
	if (inClient.m_PlayerData == nullptr)
	{
		engine::Log::Error("------ OnClientLeaved   |   inClientHolder.m_PlayerData == null   |   {:.2f}",
		                   engine::Time::Now());
		return;
	}
	const GameModeBase* const mode = GameManager::CurrentGameMode();
	if (mode == nullptr || mode->IsRoundOver())
	{
		return; // the next round creates new bots
	}
	// A player who drops again while rejoining still has a stand-in bot.
	const Side side = inClient.m_PlayerData->ActualSide;
	if (FindReplacementOf(inClient) == nullptr && CountBodies(side, &inClient) < SlotsOf(side))
	{
		Replace(inClient);
	}
	KeepBotOf(inClient);
	ReportLeaver();
}

// If the player leaves before playing, the bot that was to go for them stays, and teammates must see it again.
void GameModeAIManager::KeepBotOf(const ClientHolder& inLeaver)
{
	for (const std::unique_ptr<BotHolder>& bot : m_BotHolders)
	{
		if (bot->m_Successor == &inLeaver)
		{
			bot->m_BuildRemoved = false;
			bot->m_Successor = nullptr;
			StartTask(SendAIBuilds(*bot));
		}
	}
}

void GameModeAIManager::Replace(ClientHolder& inClient)
{
	if (!inClient.m_PlayerSceneObject)
	{
		// No error: they left while choosing a character.
		engine::Log::Warning("------ OnClientLeaved   |   inClientHolder.m_PlayerSceneObject == null. Creating "
		                     "replacement AI...   |   {:.2f}",
		                     engine::Time::Now());
	}
	const auto info = std::make_shared<DissconnectInfo>(
	    inClient.m_PlayerSceneObject ? DissconnectInfo::GetDissconnectInfoFromPlayerData(inClient)
	                                 : DissconnectInfo::GetDissconnectInfoFromNewData(inClient));
	CreateAICharacter(info);
}

void GameModeAIManager::CreateAICharacter(const std::shared_ptr<DissconnectInfo>& inInfo)
{
	using WeaponDefs::WeaponID;
	PlayerDataHolder& data = *inInfo->PlayerDataHolder;
	const PlayerCharacter character = data.ActualPlayerCharacter;
	ClassBuild* const build = data.ActualBuild();
	if (character == PlayerCharacter::Unknown || build == nullptr)
	{
		engine::Log::Warning("CreateAICharacter NOT creating: " + std::string(engine::EnumName(character)));
		return;
	}
	engine::Log::Warning("CreateAICharacter: " + std::string(engine::EnumName(character)));
	if (build->PlayerCharacter != character)
	{
		engine::Log::Warning("CreateAICharacter ActualPlayerCharacter does not match class build character");
		build->PlayerCharacter = character;
	}
	if (WeaponDefs::CanWeaponAim(build->PrimaryID))
	{
		build->PrimaryID = WeaponID::M16; // bots don't use sniper rifles
	}
	auto bot = std::make_unique<BotHolder>();
	bot->m_Name = inInfo->PlayerName;
	bot->m_AIIconID = inInfo->PlayerIconID;
	bot->m_ClassBuild = *build;
	bot->m_Team = data.Team;
	bot->m_IsFromPlayer = inInfo->IsFromPlayer;
	bot->m_DissconnectInfo = inInfo;
	CreateEntity(std::move(bot), character);
}

// A stand-in bot continues with the player's health. Not if the player was in a heavy form, which has more than a bot
// may keep.
void GameModeAIManager::SetSoldierStatus(const BotHolder& inBot)
{
	const DissconnectInfo& info = *inBot.m_DissconnectInfo;
	if (!inBot.m_IsFromPlayer || info.IsBulldozer || !inBot.m_SoldierStatus)
	{
		return;
	}
	HumanStatus& status = *inBot.m_SoldierStatus;
	status.SetMaximumHP(info.MaximumHp);
	status.SetActualHP(info.IsDeath ? info.MaximumHp : info.ActualHp);
	status.SetMaximumSP(info.MaximumSp);
	status.SetActualSP(info.IsDeath ? info.MaximumSp : info.ActualSp);
}

// --- Joining players ---

BotHolder* GameModeAIManager::FindReplacementOf(const ClientHolder& inClient) const
{
	const auto found = std::find_if(m_BotHolders.begin(), m_BotHolders.end(), [&](const auto& inBot) {
		return !inClient.m_PlayFabID.empty() && inBot->m_DissconnectInfo->PlayFabID == inClient.m_PlayFabID;
	});
	return found != m_BotHolders.end() ? found->get() : nullptr;
}

BotHolder* GameModeAIManager::FindBotToReplace(Side inSide, const ClientHolder* inSuccessor, bool inIsToGo) const
{
	const PlayerCharacter character =
	    inSuccessor != nullptr ? inSuccessor->m_PlayerData->ActualPlayerCharacter : PlayerCharacter();
	BotHolder* best = nullptr;
	int bestRank = 0;
	for (const std::unique_ptr<BotHolder>& bot : m_BotHolders)
	{
		const bool isPossible = bot->m_Side == inSide && (inIsToGo || !bot->m_BuildRemoved);
		const int marked = bot->m_Successor == inSuccessor ? 4 : 3;
		const int rank = !isPossible ? 0 : bot->m_BuildRemoved ? marked : bot->m_CharacterID == character ? 2 : 1;
		if (rank > bestRank)
		{
			best = bot.get();
			bestRank = rank;
		}
	}
	return best;
}

std::optional<GameModeAIManager::SpawnPose> GameModeAIManager::OnClientStartCreating(const ClientHolder& inClient)
{
	std::optional<SpawnPose> place;
	if (BotHolder* own = FindReplacementOf(inClient))
	{
		// The player doesn't take the bot's place if the bot is dead, or if the player was moved to the other side
		// because their own was full.
		const engine::SceneObject* const body = own->m_AICharacterSceneObject.Get();
		const bool isAlive = own->m_SoldierStatus && !own->m_SoldierStatus->IsDeath();
		const bool isOnSameSide = inClient.m_PlayerData != nullptr && own->m_Side == inClient.m_PlayerData->ActualSide;
		if (body != nullptr && isAlive && isOnSameSide && DissconnectInfo::IsInLevel(body->Position()))
		{
			place = SpawnPose{body->Position(), body->Rotation()};
		}
		RemoveAI(*own);
	}
	if (inClient.m_PlayerData != nullptr)
	{
		TrimSide(inClient.m_PlayerData->ActualSide, &inClient);
	}
	return place;
}

void GameModeAIManager::OnClientJoined(ClientHolder& inClient)
{
	StartTask(SendBuildRemoval(inClient));
}

// Tells the side immediately which bot the joining player will replace.
engine::Task GameModeAIManager::SendBuildRemoval(engine::Ref<ClientHolder> inClient)
{
	while (inClient && inClient->m_PlayerData == nullptr)
	{
		co_await engine::NextFrame();
	}
	if (!inClient)
	{
		co_return;
	}
	BotHolder* bot = FindReplacementOf(*inClient);
	if (bot == nullptr)
	{
		const Side side = inClient->m_PlayerData->ActualSide;
		const int count = co_await CountClients(side);
		const bool isFull = CountAIs(side) + count > SlotsOf(side);
		bot = inClient && isFull ? FindBotToReplace(side, inClient.Get(), false) : nullptr;
	}
	if (bot != nullptr)
	{
		bot->m_BuildRemoved = true;
		bot->m_Successor = inClient;
		ClassBuildSender::SendAIRemoveBuildToOthers(*bot);
	}
}

// Waits for clients whose data haven't arrived yet.
engine::TaskOf<int> GameModeAIManager::CountClients(Side inSide)
{
	int count = 0;
	std::vector<engine::Ref<ClientHolder>> clients;
	for (ClientHolder* client : ClientManager::Clients())
	{
		clients.emplace_back(client);
	}
	for (const engine::Ref<ClientHolder>& client : clients)
	{
		while (client && client->m_PlayerData == nullptr)
		{
			co_await engine::NextFrame();
		}
		count += client && client->m_PlayerData->ActualSide == inSide ? 1 : 0;
	}
	co_return count;
}
