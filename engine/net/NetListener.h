#pragma once

#include "engine/core/Component.h"
#include "engine/net/EndPoint.h"
#include "engine/net/ProtocolToken.h"

#include <functional>
#include <string>

namespace engine
{

class Connection;
class NetEntity;

// A component that receives the callbacks of the network as a whole, and the global events whose listener interfaces it
// implements, while it is enabled.
class NetListener : public Component
{
public:
	NetListener();
	~NetListener() override;

	// --- Start and end ---
	// Called before any connection or entity exists: register token classes here.
	virtual void StartBegin() {}
	virtual void StartDone() {}
	virtual void StartFailed() {}
	virtual void ShutdownBegin() {}

	// --- Connections ---
	// On the server: answer with `Network::Accept` or `Network::Refuse`. Unanswered requests are refused.
	virtual void ConnectRequest(const EndPoint& /*inEndPoint*/, const TokenHandle& /*inToken*/) {}
	// On the client: the server has refused the connection. The token contains its reason.
	virtual void ConnectRefused(const EndPoint& /*inEndPoint*/, const TokenHandle& /*inToken*/) {}
	// On the client: the server did not answer.
	virtual void ConnectFailed(const EndPoint& /*inEndPoint*/) {}
	virtual void Connected(Connection& /*inConnection*/) {}
	// The connection, its tokens and its data rates can be read for the last time, and the entities that it controlled
	// still exist. Not called for connections that end by this peer's own shutdown.
	virtual void Disconnected(Connection& /*inConnection*/) {}

	// --- Scenes loaded through the network ---
	virtual void SceneLoadLocalBegin(const std::string& /*inScene*/) {}
	virtual void SceneLoadLocalDone(const std::string& /*inScene*/) {}
	// On the server: the client has finished loading. Called once per client and load.
	virtual void SceneLoadRemoteDone(Connection& /*inClient*/) {}

	// --- Entities ---
	virtual void EntityAttached(NetEntity& /*inEntity*/) {}
	virtual void EntityDetached(NetEntity& /*inEntity*/) {}
	virtual void ControlOfEntityGained(NetEntity& /*inEntity*/) {}
	virtual void ControlOfEntityLost(NetEntity& /*inEntity*/) {}
	virtual void EntityFrozen(NetEntity& /*inEntity*/) {}
	virtual void EntityThawed(NetEntity& /*inEntity*/) {}

	// For engine/net: visits all enabled listeners in the order of their construction.
	static void ForEach(const std::function<void(NetListener&)>& inCall);
};

} // namespace engine
