#pragma once

#include "game/defs/characters/PlayerCharacter.h"
#include "game/net/schema/EventListeners.h"

#include <string>
#include <vector>

namespace MultiplayerDefs
{
enum class Side : int;
enum class Team : int;
} // namespace MultiplayerDefs
struct ClassBuild;

// Network events of the character selection, between the server's game mode and the clients'. Part of every map.
class NetGameStateEventListener final : public GlobalEventListener
{
public:
	static void SendTeamAssignedEvent(MultiplayerDefs::Team inTeam, engine::Connection& inClient);
	static void SendShowSelectionEvent(MultiplayerDefs::Side inSide,
	                                   const std::vector<PlayerDefs::PlayerCharacter>& inCharacters,
	                                   engine::Connection& inClient);
	static void SendConfirmationEvent(bool inResult, engine::Connection& inClient);
	// Index -1 removes the player's card.
	static void SendChosenBuildEvent(int inPlayerIndex, const std::string& inPlayFabId, const std::string& inName,
	                                 int inIconId, bool inIsReady, const ClassBuild& inBuild,
	                                 engine::Connection& inClient);
	// To the server.
	static void SendRequestEvent(int inCharacterIndex);
	static void SendClientReadyEvent();

	void OnEvent(CHS_TeamAssignedEvent& inEvent) override;
	void OnEvent(CHS_ShowSelectionEvent& inEvent) override;
	void OnEvent(CHS_SelectionConfirmationEvent& inEvent) override;
	void OnEvent(CHS_SelectionRequestEvent& inEvent) override;
	void OnEvent(CHS_ChosenBuildEvent& inEvent) override;
};

// Notifies the server's game mode of each client that has loaded the map.
class NetSceneLoadedEventListener final : public GlobalEventListener
{
public:
	void SceneLoadRemoteDone(engine::Connection& inClient) override;

private:
	engine::Task TellMatch(engine::Ref<engine::Connection> inClient);
};

// Sends `CHS_ClientReadyEvent` until this client has a team. Nothing handles it: the server uses
// `NetSceneLoadedEventListener`.
class ClientReady final : public engine::Component
{
public:
	void HandleStarted() override;

private:
	engine::Task Remind();
};
