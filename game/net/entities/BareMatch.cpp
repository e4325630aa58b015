#include "game/net/entities/BareMatch.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/net/Connection.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "game/net/entities/NetPlayerState.h"
#include "game/net/schema/NetTemplates.h"
#include "game/net/schema/SelectionEvents.h"
#include "game/net/schema/tokens/NetConnectToken.h"
#include "game/net/schema/tokens/NetDisconnectToken.h"
#include "game/net/schema/tokens/PlayerToken.h"
#include "game/server/NetHashLoader.h"
#include "game/server/NetServerInfoEventListener.h"

using PlayerDefs::PlayerCharacter;

namespace
{

const engine::Registration<BareMatch> REGISTRATION("BareMatch");

constexpr PlayerCharacter CHARACTERS[] = {PlayerCharacter::Marlow, PlayerCharacter::Rigby, PlayerCharacter::Penrose,
                                          PlayerCharacter::Kessel};

const NetConnectToken* TokenOf(const engine::Connection& inClient)
{
	return dynamic_cast<const NetConnectToken*>(inClient.ConnectToken().get());
}

bool HasRightBuild(const NetConnectToken* inToken)
{
	if (inToken == nullptr)
	{
		return false;
	}
	const std::string hash = NetHashLoader::LoadHashFromResource();
	return (!hash.empty() && inToken->NetHash == hash) || NetConnectToken::IsDeveloperValue(inToken->NetHash);
}

} // namespace

void BareMatch::Describe(engine::TypeDescription& outType)
{
	outType.Field("SpawnPoints", &BareMatch::m_SpawnPoints);
}

void BareMatch::ConnectRequest(const engine::EndPoint& inEndPoint, const engine::TokenHandle&)
{
	engine::Network::Accept(inEndPoint);
}

void BareMatch::Connected(engine::Connection& inClient)
{
	if (!engine::Network::IsServer())
	{
		return;
	}
	const NetConnectToken* token = TokenOf(inClient);
	if (!HasRightBuild(token))
	{
		engine::Log::Information("Client " + std::to_string(inClient.Id()) + " has another build");
		inClient.Disconnect(std::make_shared<NetDisconnectToken>("Error_Disconnected_Update_Your_Game"));
		return;
	}
	engine::Log::Information(token->PlayerName + " joined");
}

void BareMatch::Disconnected(engine::Connection& inClient)
{
	const auto body = m_Bodies.find(inClient.Id());
	if (body != m_Bodies.end())
	{
		if (body->second)
		{
			engine::Network::Destroy(body->second->Holder());
		}
		m_Bodies.erase(body);
		engine::Log::Information(TokenOf(inClient)->PlayerName + " left");
	}
}

void BareMatch::SceneLoadRemoteDone(engine::Connection& inClient)
{
	const auto offer = CHS_ShowSelectionEvent::Create(&inClient);
	offer->SetSlot0(static_cast<int>(CHARACTERS[0]));
	offer->SetSlot1(static_cast<int>(CHARACTERS[1]));
	offer->SetSlot2(static_cast<int>(CHARACTERS[2]));
	offer->SetSlot3(static_cast<int>(CHARACTERS[3]));
	engine::Network::Send(offer);
}

void BareMatch::OnEvent(CHS_SelectionRequestEvent& inEvent)
{
	engine::Connection& client = *inEvent.RaisedBy();
	if (m_Bodies.contains(client.Id()) || !client.HasLoadedScene())
	{
		return;
	}
	const auto confirmation = CHS_SelectionConfirmationEvent::Create(&client);
	confirmation->SetResult(true);
	engine::Network::Send(confirmation);

	const auto token = std::make_shared<PlayerToken>();
	token->PlayerCharacter = CHARACTERS[inEvent.CharacterIndex()];
	token->Armor = ArmorDefs::ArmorID::NoArmour;
	token->PlayerName = TokenOf(client)->PlayerName;
	engine::NetEntity& body = engine::Network::Instantiate(NetTemplates::NetPlayerState, token);
	const engine::SceneObject& place = *m_SpawnPoints[m_SpawnCount++ % m_SpawnPoints.size()];
	body.AssignControl(client);
	auto& player = *body.GetComponent<NetPlayerState>();
	player.PlayerObject()->SetPosition(place.Position());
	player.ResetYawPitch(place.Euler().Y, 0.0f);
	m_Bodies[client.Id()] = body;
	NetServerInfoEventListener::ServerSendInfo(&client);
}
