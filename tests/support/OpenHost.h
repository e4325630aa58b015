#pragma once

#include "engine/core/Scene.h"
#include "engine/net/Connection.h"
#include "engine/net/Network.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/net/entities/player/NetPlayerState.h"
#include "game/net/schema/EventListeners.h"
#include "game/net/schema/NetTemplates.h"
#include "game/net/schema/tokens/NetConnectToken.h"
#include "game/net/schema/tokens/PlayerToken.h"

#include <memory>
#include <string>

// Accepts all clients and spawns their characters at once.
class AcceptAllHost : public GlobalEventListener
{
public:
	void ConnectRequest(const engine::EndPoint& inEndPoint, const engine::TokenHandle&) override
	{
		engine::Network::Accept(inEndPoint);
	}
	void Connected(engine::Connection& inClient) override
	{
		const auto token = std::make_shared<PlayerToken>();
		token->PlayerCharacter = PlayerDefs::PlayerCharacter::Marlow;
		token->Armor = ArmorDefs::ArmorID::NoArmour;
		token->PlayerName = dynamic_cast<const NetConnectToken&>(*inClient.ConnectToken()).PlayerName;
		engine::NetEntity& player = engine::Network::Instantiate(NetTemplates::NetPlayerState, token);
		player.AssignControl(inClient);
		Place(*player.GetComponent<NetPlayerState>(), PlaceOf(token->PlayerName), 0.0f);
	}

	static void Place(NetPlayerState& outPlayer, const engine::Vector3& inPosition, float inYaw)
	{
		outPlayer.PlayerObject()->SetPosition(inPosition);
		outPlayer.ResetYawPitch(inYaw, 0.0f);
	}

protected:
	virtual engine::Vector3 PlaceOf(const std::string& inName) const = 0;
};

// Works on any peer. Returns nullptr before the player exists.
inline PlayerGameData* FindPlayerNamed(const std::string& inName)
{
	for (PlayerGameData* player : engine::FindComponents<PlayerGameData>())
	{
		if (player->PlayerName() == inName)
		{
			return player;
		}
	}
	return nullptr;
}
