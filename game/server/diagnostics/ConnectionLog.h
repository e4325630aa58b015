#pragma once

#include "game/net/schema/EventListeners.h"

// Logs how a client's connections to match servers begin and end.
class ConnectionLog : public GlobalEventListener
{
public:
	void Connected(engine::Connection& inServer) override;
	void ConnectRefused(const engine::EndPoint& inEndPoint, const engine::TokenHandle& inToken) override;
	void ConnectFailed(const engine::EndPoint& inEndPoint) override;
	void Disconnected(engine::Connection& inServer) override;
};
