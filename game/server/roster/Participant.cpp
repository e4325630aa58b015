#include "game/server/roster/Participant.h"

#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/NetworkingEventSupport.h"
#include "game/match/bots/GameModeAIManager.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/PlayerDataHolder.h"

namespace
{

Participant PlayerOrBot(const ClientHolder* inClient, const engine::SceneObject* inBody)
{
	const BotHolder* bot = inClient == nullptr ? GameModeAIManager::GetBot(inBody) : nullptr;
	return inClient != nullptr ? Participant(*inClient) : bot != nullptr ? Participant(*bot) : Participant();
}

} // namespace

Participant::Participant() : Name(ClientManager::UnknownClient)
{
}

Participant::Participant(const ClientHolder& inClient)
    : Id(inClient.m_PlayFabID), Name(inClient.m_PlayerName), IconId(inClient.m_PlayerIconID),
      Body(inClient.m_PlayerSceneObject.Get()), Client(&inClient)
{
	if (const PlayerDataHolder* data = inClient.m_PlayerData.get())
	{
		Side = data->ActualSide;
		Character = data->ActualPlayerCharacter;
		Build = data->ActualBuild();
	}
}

Participant::Participant(const BotHolder& inBot)
    : Id(inBot.m_AIID), Name(inBot.m_Name), IconId(inBot.Portrait()), Side(inBot.m_Side),
      Character(inBot.m_CharacterID), Build(&inBot.m_ClassBuild), Body(inBot.m_AICharacterSceneObject.Get())
{
}

Participant Participant::Of(const engine::SceneObject* inBody)
{
	return PlayerOrBot(ClientManager::GetClient(inBody), inBody);
}

Participant Participant::Of(const BasicBrain* inBrain)
{
	return PlayerOrBot(ClientManager::GetClient(NetworkingEventSupport::GetNetEntityFromBrain(inBrain)),
	                   inBrain != nullptr ? inBrain->Memory().RootTransform.Get() : nullptr);
}

std::vector<Participant> Participant::All()
{
	std::vector<Participant> all;
	for (const ClientHolder* client : ClientManager::Clients())
	{
		all.emplace_back(*client);
	}
	const GameModeAIManager* bots = GameModeAIManager::Instance();
	for (const BotHolder* bot : bots != nullptr ? bots->GetAllAIs() : std::vector<BotHolder*>())
	{
		all.emplace_back(*bot);
	}
	return all;
}
