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

// A component that hears everything that concerns the network as a whole, and the global events whose listener
// interfaces it implements, for as long as it runs.
class NetListener : public Component
{
public:
	NetListener();
	~NetListener() override;

	// --- Start and end ---
	// Before any connection or entity: token classes are registered here.
	virtual void StartBegin() {}
	virtual void StartDone() {}
	virtual void StartFailed() {}
	virtual void ShutdownBegin() {}

	// --- Connections ---
	// On the server: answer with `Network::Accept` or `Network::Refuse`. Who gets no answer is refused.
	virtual void ConnectRequest(const EndPoint& /*inEndPoint*/, const TokenHandle& /*inToken*/) {}
	// On the client: turned away, with the server's reason.
	virtual void ConnectRefused(const EndPoint& /*inEndPoint*/, const TokenHandle& /*inToken*/) {}
	// On the client: nobody answered.
	virtual void ConnectFailed(const EndPoint& /*inEndPoint*/) {}
	virtual void Connected(Connection& /*inConnection*/) {}
	// The connection, its tokens and rates can be read for the last time, and what it controlled still stands. Not
	// called for what this peer's own shutdown ends.
	virtual void Disconnected(Connection& /*inConnection*/) {}

	// --- Scenes loaded through the network ---
	virtual void SceneLoadLocalBegin(const std::string& /*inScene*/) {}
	virtual void SceneLoadLocalDone(const std::string& /*inScene*/) {}
	// On the server: that client has finished loading. Once a client and load.
	virtual void SceneLoadRemoteDone(Connection& /*inClient*/) {}

	// --- Entities ---
	virtual void EntityAttached(NetEntity& /*inEntity*/) {}
	virtual void EntityDetached(NetEntity& /*inEntity*/) {}
	virtual void ControlOfEntityGained(NetEntity& /*inEntity*/) {}
	virtual void ControlOfEntityLost(NetEntity& /*inEntity*/) {}
	virtual void EntityFrozen(NetEntity& /*inEntity*/) {}
	virtual void EntityThawed(NetEntity& /*inEntity*/) {}

	// For the layer: every one that runs, in the order of their making.
	static void ForEach(const std::function<void(NetListener&)>& inCall);
};

} // namespace engine
