#include "game/net/entities/BareMatch.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/net/Connection.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "game/net/entities/NetPlayerState.h"
#include "game/net/entities/SceneBlockersManager.h"
#include "game/net/schema/NetTemplates.h"
#include "game/net/schema/SelectionEvents.h"
#include "game/net/schema/tokens/PlayerToken.h"
#include "game/server/ClientManager.h"

using PlayerDefs::PlayerCharacter;

namespace
{

const engine::Registration<BareMatch> REGISTRATION("BareMatch");

constexpr PlayerCharacter CHARACTERS[] = {PlayerCharacter::Marlow, PlayerCharacter::Rigby, PlayerCharacter::Penrose,
                                          PlayerCharacter::Kessel};

} // namespace

void BareMatch::Describe(engine::TypeDescription& outType)
{
	outType.Field("SpawnPoints", &BareMatch::m_SpawnPoints);
}

void BareMatch::HandleStarted()
{
	if (SceneBlockersManager* blockers = SceneBlockersManager::Instance())
	{
		blockers->TurnSceneBlockersOn(false);
	}
}

void BareMatch::SceneLoadRemoteDone(engine::Connection& inClient)
{
	const ClientHolder* client = ClientManager::GetClient(&inClient);
	if (client == nullptr)
	{
		return;
	}
	engine::Log::Information("Received Client Ready Event. " + client->m_PlayerName);
	const auto offer = CHS_ShowSelectionEvent::Create(&inClient);
	offer->SetSlot0(static_cast<int>(CHARACTERS[0]));
	offer->SetSlot1(static_cast<int>(CHARACTERS[1]));
	offer->SetSlot2(static_cast<int>(CHARACTERS[2]));
	offer->SetSlot3(static_cast<int>(CHARACTERS[3]));
	engine::Network::Send(offer);
}

void BareMatch::OnEvent(CHS_SelectionRequestEvent& inEvent)
{
	engine::Connection& connection = *inEvent.RaisedBy();
	ClientHolder* client = ClientManager::GetClient(&connection);
	if (client == nullptr || client->m_Player || !connection.HasLoadedScene())
	{
		return;
	}
	const auto confirmation = CHS_SelectionConfirmationEvent::Create(&connection);
	confirmation->SetResult(true);
	engine::Network::Send(confirmation);

	const auto token = std::make_shared<PlayerToken>();
	token->PlayerCharacter = CHARACTERS[inEvent.CharacterIndex()];
	token->Armor = ArmorDefs::ArmorID::NoArmour;
	token->PlayerName = client->m_PlayerName;
	engine::NetEntity& body = engine::Network::Instantiate(NetTemplates::NetPlayerState, token);
	const engine::SceneObject& place = *m_SpawnPoints[m_SpawnCount++ % m_SpawnPoints.size()];
	body.AssignControl(connection);
	client->m_Player = body;
	auto& player = *body.GetComponent<NetPlayerState>();
	player.PlayerObject()->SetPosition(place.Position());
	player.ResetYawPitch(place.Euler().Y, 0.0f);
}
