#include "game/server/host/NetGameStateEventListener.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/net/Connection.h"
#include "engine/net/Network.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/net/schema/SelectionEvents.h"
#include "game/net/schema/tokens/ChosenBuildToken.h"
#include "game/net/schema/tokens/NetDisconnectToken.h"
#include "game/server/roster/ClientManager.h"

using MultiplayerDefs::Side;
using PlayerDefs::PlayerCharacter;

namespace
{

const engine::Registration<NetGameStateEventListener>
    NET_GAME_STATE_EVENT_LISTENER_REGISTRATION("NetGameStateEventListener");
const engine::Registration<NetSceneLoadedEventListener>
    NET_SCENE_LOADED_EVENT_LISTENER_REGISTRATION("NetSceneLoadedEventListener");
const engine::Registration<ClientReady> CLIENT_READY_REGISTRATION("ClientReady");

constexpr const char* INVALID_DATA = "Error_Disconnected_Invalid_Client_Data";
constexpr double SECONDS_BETWEEN_REMINDERS = 2.0;

} // namespace

// --- Sent by the server ---

void NetGameStateEventListener::SendTeamAssignedEvent(MultiplayerDefs::Team inTeam, engine::Connection& inClient)
{
	const auto event = CHS_TeamAssignedEvent::Create(&inClient);
	event->SetTeamIndex(static_cast<int>(inTeam));
	engine::Network::Send(event);
}

void NetGameStateEventListener::SendShowSelectionEvent(Side inSide, const std::vector<PlayerCharacter>& inCharacters,
                                                       engine::Connection& inClient)
{
	engine::Log::Information("Sending Show Selection Event...");
	const auto event = CHS_ShowSelectionEvent::Create(&inClient);
	event->SetActualSide(static_cast<int>(inSide));
	event->SetSlot0(static_cast<int>(inCharacters.at(0)));
	event->SetSlot1(static_cast<int>(inCharacters.at(1)));
	event->SetSlot2(static_cast<int>(inCharacters.at(2)));
	event->SetSlot3(static_cast<int>(inCharacters.at(3)));
	engine::Network::Send(event);
}

void NetGameStateEventListener::SendConfirmationEvent(bool inResult, engine::Connection& inClient)
{
	const auto event = CHS_SelectionConfirmationEvent::Create(&inClient);
	event->SetResult(inResult);
	engine::Network::Send(event);
}

void NetGameStateEventListener::SendChosenBuildEvent(int inPlayerIndex, const std::string& inPlayFabId,
                                                     const std::string& inName, int inIconId, bool inIsReady,
                                                     const ClassBuild& inBuild, engine::Connection& inClient)
{
	engine::Log::Information("Sending Chosen Build Event...");
	const auto event = CHS_ChosenBuildEvent::Create(&inClient);
	event->SetData(
	    std::make_shared<ChosenBuildToken>(inPlayerIndex, inPlayFabId, inName, inIconId, inIsReady, inBuild));
	engine::Network::Send(event);
}

// --- Sent by clients ---

void NetGameStateEventListener::SendRequestEvent(int inCharacterIndex)
{
	const auto event = CHS_SelectionRequestEvent::Create(engine::EventTargets::OnlyServer);
	event->SetCharacterIndex(inCharacterIndex);
	engine::Network::Send(event);
}

void NetGameStateEventListener::SendClientReadyEvent()
{
	engine::Network::Send(CHS_ClientReadyEvent::Create(engine::EventTargets::OnlyServer));
}

// --- Received ---

void NetGameStateEventListener::OnEvent(CHS_TeamAssignedEvent& inEvent)
{
	if (GameModeBase* mode = GameManager::CurrentGameMode())
	{
		mode->SetTeam(static_cast<MultiplayerDefs::Team>(inEvent.TeamIndex()));
	}
}

void NetGameStateEventListener::OnEvent(CHS_ShowSelectionEvent& inEvent)
{
	if (GameModeBase* mode = GameManager::CurrentGameMode())
	{
		mode->OnCHSShowSelectionReceived(
		    static_cast<Side>(inEvent.ActualSide()),
		    {static_cast<PlayerCharacter>(inEvent.Slot0()), static_cast<PlayerCharacter>(inEvent.Slot1()),
		     static_cast<PlayerCharacter>(inEvent.Slot2()), static_cast<PlayerCharacter>(inEvent.Slot3())});
	}
}

void NetGameStateEventListener::OnEvent(CHS_SelectionConfirmationEvent& inEvent)
{
	if (GameModeBase* mode = GameManager::CurrentGameMode())
	{
		mode->OnCHSConfirmationReceived(inEvent.Result());
	}
}

void NetGameStateEventListener::OnEvent(CHS_SelectionRequestEvent& inEvent)
{
	GameModeBase* mode = GameManager::CurrentGameMode();
	if (mode == nullptr || inEvent.RaisedBy() == nullptr)
	{
		return;
	}
	if (ClientManager::GetClient(inEvent.RaisedBy()) == nullptr)
	{
		engine::Log::Warning("Disconnecting a client: it selects a character, but has not been accepted");
		ClientManager::DisconnectClient(inEvent.RaisedBy(), NetDisconnectToken(INVALID_DATA));
		return;
	}
	try
	{
		mode->OnCHSRequestReceived(inEvent.CharacterIndex(), *inEvent.RaisedBy());
	}
	catch (const std::exception& error)
	{
		engine::Log::Exception("NetGameStateEventListener", error);
		ClientManager::DisconnectClient(inEvent.RaisedBy(), NetDisconnectToken(INVALID_DATA));
	}
}

void NetGameStateEventListener::OnEvent(CHS_ChosenBuildEvent& inEvent)
{
	const auto token = std::dynamic_pointer_cast<const ChosenBuildToken>(inEvent.Data());
	if (token != nullptr && GameManager::CurrentGameMode() != nullptr)
	{
		GameManager::CurrentGameMode()->OnCHSChosenBuildReceived(*token);
	}
}

void NetSceneLoadedEventListener::SceneLoadRemoteDone(engine::Connection& inClient)
{
	engine::Log::Information("Received Client Ready Event.");
	StartTask(TellMatch(inClient));
}

engine::Task NetSceneLoadedEventListener::TellMatch(engine::Ref<engine::Connection> inClient)
{
	// A client that rejoins a running match may have loaded the map before its ticket is redeemed.
	engine::Until isAdmitted([inClient] { return !inClient || ClientManager::GetClient(inClient.Get()) != nullptr; });
	co_await isAdmitted;
	GameModeBase* mode = GameManager::CurrentGameMode();
	if (!inClient || mode == nullptr)
	{
		co_return;
	}
	try
	{
		mode->OnCHSClientReadyReceived(*inClient);
	}
	catch (const std::exception& error)
	{
		engine::Log::Exception("NetSceneLoadedEventListener", error);
		inClient->Disconnect(std::make_shared<NetDisconnectToken>(INVALID_DATA));
	}
}

void ClientReady::HandleStarted()
{
	if (!NetworkingUtilities::HasAuthority())
	{
		StartTask(Remind());
	}
}

engine::Task ClientReady::Remind()
{
	while (GameManager::CurrentGameMode() == nullptr)
	{
		co_await engine::NextFrame();
	}
	// The player may leave before they have a team.
	while (engine::Network::IsClient() && GameManager::CurrentGameMode() != nullptr &&
	       GameManager::CurrentGameMode()->Team() == MultiplayerDefs::Team::NoTeam)
	{
		NetGameStateEventListener::SendClientReadyEvent();
		co_await engine::Seconds(SECONDS_BETWEEN_REMINDERS);
	}
}
