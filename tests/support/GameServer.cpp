#include "tests/support/GameServer.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Scene.h"
#include "engine/net/Connection.h"
#include "engine/net/Network.h"
#include "game/defs/match/NetHashLoader.h"
#include "game/net/NetworkSetUp.h"
#include "game/net/schema/tokens/NetDisconnectToken.h"
#include "game/server/roster/ClientManager.h"
#include "tests/support/LocalNetwork.h"

#include <gtest/gtest.h>

using engine::Network;

namespace GameServer
{

namespace
{

constexpr double SPEED = 4.0;

const engine::Registration<Visitor> POOL_MEMBER_REGISTRATION("Visitor");

std::string ReasonIn(const engine::TokenHandle& inToken)
{
	const auto* token = dynamic_cast<const NetDisconnectToken*>(inToken.get());
	return token != nullptr ? token->ErrorMessage : "";
}

} // namespace

void Start(Board& outBoard)
{
	SetUpNetwork();
	engine::SceneObject& server = engine::SceneObject::Create("Server");
	server.SurviveSceneLoads();
	server.AddComponent<ClientManager>();
	LocalNetwork::StartServer(outBoard);
}

void StartWithLobby(Board& outBoard)
{
	SetUpNetwork();
	engine::Scenes::Load("DedicatedServer");
	RunFrames(0.05);
	LocalNetwork::StartServer(outBoard);
}

NetConnectToken TokenOf(const std::string& inPlayerId)
{
	return {inPlayerId, inPlayerId, NetHashLoader::LoadHashFromResource()};
}

Visitor& Visitor::Join(const Board& inBoard, const engine::TokenHandle& inToken)
{
	static const bool isSetUp = (SetUpNetwork(), true);
	EXPECT_TRUE(isSetUp);
	const engine::EndPoint server = LocalNetwork::StartClient(inBoard);
	engine::SceneObject& object = engine::SceneObject::Create("Visitor");
	object.SurviveSceneLoads();
	auto& visitor = object.AddComponent<Visitor>();
	Network::Connect(server, inToken);
	return visitor;
}

Visitor& Visitor::Join(const Board& inBoard, const NetConnectToken& inToken)
{
	return Join(inBoard, std::make_shared<NetConnectToken>(inToken));
}

std::string Visitor::Outcome()
{
	RunFramesUntil([this] { return !m_Outcome.empty(); }, 10.0 * SPEED, SPEED);
	if (m_Outcome == "connected")
	{
		RunFrames(0.3 * SPEED, SPEED);
	}
	return m_Outcome;
}

void Visitor::Leave()
{
	Network::Shutdown();
	RunFramesUntil([] { return !Network::IsRunning(); }, 5.0, SPEED);
	Holder().Destroy();
	RunFrames(0.05, SPEED);
}

void Visitor::ConnectRefused(const engine::EndPoint&, const engine::TokenHandle& inToken)
{
	m_Outcome = "refused " + ReasonIn(inToken);
}

void Visitor::Disconnected(engine::Connection& inServer)
{
	m_Outcome = "dropped " + ReasonIn(inServer.DisconnectToken());
}

} // namespace GameServer
