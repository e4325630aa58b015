#include "tests/support/PlacedMatch.h"
#include "game/backend/account/WritableAccount.h"

#include "apps/scripted/ScriptedClient.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Scene.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "game/ai/framework/BrainManager_Component.h"
#include "game/backend/title/PfGameData.h"
#include "game/backend/title/TitleRecords.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/HumanGameData.h"
#include "game/characters/records/NetworkingEventSupport.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/match/NetHashLoader.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/match/policies/SpawningPolicy.h"
#include "game/net/NetworkSetUp.h"
#include "game/net/entities/combat/NetHumanState.h"
#include "game/net/entities/player/NetPlayerState.h"
#include "game/net/schema/NetScenes.h"
#include "game/net/schema/tokens/NetConnectToken.h"
#include "game/net/schema/tokens/PlayerToken.h"
#include "game/player/control/PlayerController.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/PlayerDataHolder.h"
#include "game/settings/options/SettingsManager.h"
#include "tests/support/GameServer.h"
#include "tests/support/LocalNetwork.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

#include <stdexcept>

namespace PlacedMatch
{

namespace
{

using ChangeOfBuild = std::function<void(ClassBuild&)>;

// Changes the builds before the players choose.
void ChangeBuilds(const ChangeOfBuild& inChange)
{
	for (const ClientHolder* client : ClientManager::Clients())
	{
		if (client->m_PlayerData == nullptr)
		{
			continue;
		}
		for (ClassBuild& build : client->m_PlayerData->ClassBuilds)
		{
			inChange(build);
		}
	}
}

void Run(Board& outBoard, int inPlayerCount, int inSecondsToChoose, const ChangeOfBuild& inChange)
{
	WritableAccount::Title.GameSettings.CharacterSelectionSecs = inSecondsToChoose;
	GameServer::Start(outBoard);
	if (!RunFramesUntil([&] { return ClientManager::ClientsCount() == inPlayerCount; }, 20.0))
	{
		return;
	}
	engine::Network::LoadScene(NetScenes::HarborBank);
	const auto isWaiting = [&inChange] {
		ChangeBuilds(inChange);
		return GameManager::Instance() != nullptr &&
		       GameManager::Instance()->GameMode()->GameState() == GameModeBase::GameModeState::WaitingForRound;
	};
	ASSERT_TRUE(RunFramesUntil(isWaiting, 20.0));
	GameManager::Instance()->GameMode()->SetSecondsLeft(0);
	// Otherwise the bots would come and join in.
	const auto holdBots = [] {
		StopBotBrains();
		return false;
	};
	RunFramesUntil(holdBots, 1.5);
	// Far apart, so that they don't get in each other's way on the street.
	for (const ClientHolder* client : ClientManager::Clients())
	{
		const float side = client->m_PlayerName == "Anna" ? 1.0f : -1.0f;
		auto& player = *client->m_PlayerSceneObject->GetComponent<PlayerController>();
		SpawningPolicy::SetStartingPositionAndRotation(player, 0.0f, ALLEY + engine::Vector3(side, 0.0f, -14.0f));
	}
}

} // namespace

void RunUntilPlaced(Board& outBoard, int inPlayerCount, int inSecondsToChoose)
{
	Run(outBoard, inPlayerCount, inSecondsToChoose, [](ClassBuild&) {});
}

void RunUntilPlaced(Board& outBoard, int inPlayerCount, const ChangeOfBuild& inChange)
{
	Run(outBoard, inPlayerCount, 1, inChange);
}

void RunUntilPlaced(Board& outBoard, int inPlayerCount, AbilityType inAbility, const AbilityCustomData& inFigures)
{
	WritableAccount::Title.AbilityCustomData.Set(std::string(engine::EnumName(inAbility)), inFigures);
	RunUntilPlaced(outBoard, inPlayerCount, [inAbility](ClassBuild& outBuild) { outBuild.AbilityType = inAbility; });
}

void StopBotBrains()
{
	BrainManager_Component::Instance()->StopBrainTicking();
}

engine::SceneObject* FindBody(const std::string& inName)
{
	for (const NetPlayerState* player : engine::FindComponents<NetPlayerState>())
	{
		const auto* token = dynamic_cast<const PlayerToken*>(player->Entity().AttachToken().get());
		if (token != nullptr && token->PlayerName == inName)
		{
			return player->PlayerObject();
		}
	}
	return nullptr;
}

engine::SceneObject& FindTarget()
{
	const MultiplayerDefs::Side side = FindBody("Anna")->GetComponent<PlayerGameData>()->MultiplayerSide();
	for (const NetHumanState* bot : engine::FindComponents<NetHumanState>())
	{
		engine::SceneObject* body = NetworkingEventSupport::GetSceneObjectFromNetEntity(&bot->Entity());
		if (body != nullptr && body->GetComponent<HumanGameData>()->MultiplayerSide() != side)
		{
			for (ObjectStatus* part : body->GetComponentsInChildren<ObjectStatus>(true))
			{
				part->m_RemoveHPSPWhenDamaged = false;
			}
			return *body;
		}
	}
	throw std::runtime_error("Anna has no enemy");
}

ScriptedClient& Join(const Board& inBoard, const std::string& inName, const std::string& inPortKey,
                     const std::string& inHash)
{
	Settings::SettingsManager::Init();
	SetUpNetwork();
	const engine::EndPoint server = LocalNetwork::StartClient(inBoard, inPortKey);
	engine::SceneObject& player = engine::SceneObject::Create("Player");
	player.SurviveSceneLoads();
	auto& client = player.AddComponent<ScriptedClient>();
	client.TakeControls();
	const auto token = std::make_shared<NetConnectToken>(
	    inName, inName, inHash.empty() ? NetHashLoader::LoadHashFromResource() : inHash);
	token->MatchmakingTicket = inName == "Boris" ? "B-side" : "A-side";
	client.Join(server, token);
	return client;
}

} // namespace PlacedMatch
