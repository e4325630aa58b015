// How players enter a match, on the server: character selection before each round, rejoining after a lost connection,
// and respawning.

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/net/Connection.h"
#include "engine/net/NetEntity.h"
#include "game/defs/match/GameMode.h"
#include "game/match/bots/GameModeAIManager.h"
#include "game/match/modes/CharacterSelection.h"
#include "game/match/modes/GameModeBase.h"
#include "game/match/modes/GameModeClients.h"
#include "game/match/modes/GameModeRules.h"
#include "game/match/policies/CreationPolicy.h"
#include "game/match/policies/InvulnerabilityPolicy.h"
#include "game/match/policies/RevivePolicy.h"
#include "game/match/policies/SpawningPolicy.h"
#include "game/net/schema/tokens/ChosenBuildToken.h"
#include "game/net/schema/tokens/NetDisconnectToken.h"
#include "game/server/diagnostics/ServerConnectionWatchdog.h"
#include "game/server/host/NextGameHandler.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/PlayerDataHolder.h"
#include "game/stats/analytics/ClientLeaveWatcher.h"
#include "game/stats/feed/DeathHandling.h"
#include "game/stats/records/MatchStatsHolder.h"
#include "game/stats/results/GameReward.h"
#include "game/stats/results/MostValuablePlayerLoader.h"

#include <stdexcept>

using GameDefs::GameMode;
using MultiplayerDefs::Side;

namespace
{

ClientHolder& GetClient(const engine::Connection& inConnection)
{
	ClientHolder* client = ClientManager::GetClient(&inConnection);
	if (client == nullptr)
	{
		throw std::runtime_error("Invalid Client! " + std::to_string(inConnection.Id()));
	}
	return *client;
}

} // namespace

// --- Joining and leaving ---

void GameModeBase::OnClientJoined(ClientHolder& inClient)
{
	const ClientLeaveWatcher* results = ClientLeaveWatcher::Instance();
	if (inClient.m_Rejoined)
	{
		GameModeRules::RebalanceOnRejoin(inClient);
	}
	else if (results != nullptr && results->IsMatchFinished())
	{
		// The client was disconnected before it had played, and has no part in the results that are shown now.
		ClientManager::DisconnectClient(inClient.m_Connection.Get(),
		                                NetDisconnectToken("Error_Disconnected_Match_Ended"));
	}
	else
	{
		StartTask(CreateJoinedClient(inClient));
	}
}

engine::Task GameModeBase::CreateJoinedClient(engine::Ref<ClientHolder> inClient)
{
	co_await m_CreationPolicy->CreateClientData(inClient);
}

void GameModeBase::OnClientStartCreating(ClientHolder& inClient)
{
	const engine::Ref<engine::SceneObject>& body = inClient.m_PlayerSceneObject;
	GameModeAIManager* const bots = GameModeAIManager::Instance();
	const auto place = bots != nullptr ? bots->OnClientStartCreating(inClient) : std::nullopt;
	if (place)
	{
		// The bot may be in a fight, which the player can't see yet.
		StartTask(m_InvulnerabilityPolicy->WatchInvulnerability(body));
	}
	StartTask(place ? m_SpawningPolicy->SpawnClientInternal(body, true, place->Position, place->Rotation)
	                : m_SpawningPolicy->SpawnClient(body));
	m_GameModeClients->AddPlayer(*inClient.m_PlayerSceneObject, inClient.m_Connection.Get());
	m_IsClientCreated = true;
}

void GameModeBase::OnClientLeaved(ClientHolder& inClient)
{
	engine::Log::Information("OnClientLeaved");
	StartTask(EndWhenEmpty());
	m_GameModeClients->RemovePlayer(inClient.m_PlayerSceneObject.Get());
	m_CharacterSelection->Remove(inClient);
}

// --- Character selection ---

void GameModeBase::OnCHSClientReadyReceived(engine::Connection& inConnection)
{
	ClientHolder& client = GetClient(inConnection);
	if (!m_CharacterSelection->AddReady(client))
	{
		return;
	}
	if (m_GameState == GameModeState::Stats)
	{
		// The client selects a character together with all others, once the sides are swapped.
		client.m_Rejoined = false;
		if (GameMode::IsCasual())
		{
			// There is no second round: the other clients already have their results.
			SendResultsToLateClient(client);
		}
		return;
	}
	if (m_GameState == GameModeState::End)
	{
		SendResultsToLateClient(client);
	}
	CharacterSelection::LogStep("OnCHSClientReadyReceived", &inConnection);
	StartTask(client.m_Rejoined ? CreateRejoinedClient(client) : RespondClient(client));
}

void GameModeBase::SendResultsToLateClient(ClientHolder& outClient) const
{
	if (const MatchStatsHolder* stats = MatchStatsHolder::Instance())
	{
		stats->SendStatisticToClient(outClient, static_cast<float>(m_RoundTime));
	}
	if (GameReward* reward = GameReward::Instance())
	{
		reward->SendRewardToLateClient(outClient);
	}
	MostValuablePlayerLoader::SendAwardToLateClient(*outClient.m_Connection);
}

bool GameModeBase::IsReady(const engine::Ref<ClientHolder>& inClient) const
{
	return ClientEligible(inClient.Get()) && m_CharacterSelection->IsReady(*inClient);
}

engine::Task GameModeBase::RespondClient(engine::Ref<ClientHolder> inClient)
{
	const engine::Ref<engine::Connection> connection = inClient->m_Connection;
	CharacterSelection::LogStep("RespondClient Start", connection.Get());
	if (!m_CharacterSelection->IsReady(*inClient))
	{
		CharacterSelection::LogStep("RespondClient Ready not received", connection.Get());
		co_return;
	}
	while (inClient && inClient->m_PlayerData == nullptr)
	{
		co_await engine::NextFrame();
	}
	if (!ClientEligible(inClient.Get()))
	{
		co_return;
	}
	CharacterSelection::LogStep("RespondClient After data ready", connection.Get());
	m_CharacterSelection->Begin(*inClient);
	const bool isSwitched = GameMode::IsSidesSwitched();
	co_await engine::Seconds(SecondsOfCharacterSelection());
	if (isSwitched != GameMode::IsSidesSwitched())
	{
		// A client that came at the very end of a round is already selecting for the next one.
		co_return;
	}
	if (!ClientEligible(inClient.Get()))
	{
		engine::Log::Error("Client was probably disconnected prior to this exception while waiting in character "
		                   "selection.\nInvalid Client! ");
		co_return;
	}
	m_CharacterSelection->End(*inClient);
	CreateSynchronizationObject(true, *inClient);
}

void GameModeBase::OnCHSRequestReceived(int inCharacterIndex, engine::Connection& inConnection)
{
	m_CharacterSelection->Request(inCharacterIndex, GetClient(inConnection));
}

bool GameModeBase::ClientEligible(const ClientHolder* inClient)
{
	return inClient != nullptr && ClientManager::GetClient(inClient->m_Connection.Get()) != nullptr;
}

void GameModeBase::CreateSynchronizationObject(bool inResult, ClientHolder& outClient)
{
	if (inResult && m_GameState != GameModeState::Stats)
	{
		CharacterSelection::LogStep("OnCHSRequestReceived Creating character", outClient.m_Connection.Get());
		m_CreationPolicy->CreateSynchronizationObject(outClient);
	}
}

engine::Task GameModeBase::CreateRejoinedClient(engine::Ref<ClientHolder> inClient)
{
	m_CharacterSelection->Restore(*inClient);
	// Others are still selecting. If no player is, the match waits for this one.
	while (!m_IsClientCreated && m_CharacterSelection->IsRunning())
	{
		co_await engine::NextFrame();
	}
	if (!ClientEligible(inClient.Get()))
	{
		co_return;
	}
	const auto wait = [&](const char* inStep, int inSeconds) {
		CharacterSelection::LogStep((inStep + std::to_string(inSeconds)).c_str(), inClient->m_Connection.Get());
		return engine::Seconds(inSeconds);
	};
	if (m_GameState == GameModeState::WaitingForRound)
	{
		engine::Seconds rest = wait("CreateRejoinedClient wait_seconds 1: ", m_SecondsLeft);
		co_await rest;
	}
	if (m_GameState == GameModeState::WaitingForRoundTwo)
	{
		// The others have been selecting since this countdown began.
		engine::Seconds rest = wait("CreateRejoinedClient wait_seconds 2: ",
		                            SecondsOfCharacterSelection() + m_SecondsLeft - m_SecondsAtStartRoundTwo);
		co_await rest;
	}
	if (ClientEligible(inClient.Get()))
	{
		CreateSynchronizationObject(true, *inClient);
	}
}

// --- Character selection, on a client ---

void GameModeBase::OnCHSShowSelectionReceived(Side inSide, const std::vector<PlayerDefs::PlayerCharacter>& inCharacters)
{
	// Only players whom the server takes for new ones select a character. They put on a mask first.
	NextGameHandler::IsRejoinedMatch = false;
	CHSShowSelectionReceived(inSide, inCharacters);
}

void GameModeBase::OnCHSConfirmationReceived(bool inResult)
{
	CHSConfirmationReceived(inResult);
}

void GameModeBase::OnCHSChosenBuildReceived(const ChosenBuildToken& inToken)
{
	CHSChosenBuildReceived(inToken);
}

// --- Death and respawn ---

void GameModeBase::OnPlayerDied(engine::SceneObject& inBody, const HitInfo* inHit, engine::Connection* inConnection,
                                std::vector<engine::Ref<BasicBrain>>& outAttackers)
{
	StartTask(HandleRespawn(inBody));
	DeathHandling::ShowPlayerKillMessage(inBody, inHit, inConnection);
	DeathHandling::RecordDeath(inBody, inHit, outAttackers);
}

engine::Task GameModeBase::HandleRespawn(engine::Ref<engine::SceneObject> inBody)
{
	const engine::Ref<ClientHolder> client = ClientManager::GetClient(inBody.Get());
	if (!client || client->m_PlayerData == nullptr)
	{
		co_return;
	}
	co_await engine::Seconds(RevivePolicy::SecondsOfRespawn(client->m_PlayerData->ActualSide));
	const ServerConnectionWatchdog* watchdog = ServerConnectionWatchdog::Instance();
	while (client && inBody && watchdog != nullptr && !watchdog->IsClientConnectionOk(*client))
	{
		co_await engine::NextFrame();
		watchdog = ServerConnectionWatchdog::Instance();
	}
	if (!client || !inBody || IsRoundOver())
	{
		co_return;
	}
	StartTask(m_InvulnerabilityPolicy->WatchInvulnerability(inBody));
	co_await m_SpawningPolicy->SpawnClient(inBody);
}
