#pragma once

#include "game/net/schema/EventListeners.h"

// Shows the player of a client why the server refused or closed the connection. The message leads back to the start of
// the game. The network layer creates this listener on every peer.
class NetDisconnectEventListener final : public GlobalEventListener
{
public:
	static constexpr const char* InactivityTemplateName = "Reconnect_Info_PopUp";

	void Disconnected(engine::Connection& inServer) override;
	void ConnectRefused(const engine::EndPoint& inServer, const engine::TokenHandle& inToken) override;

private:
	static void HandleDisconnect(const engine::TokenHandle& inToken, std::uint32_t inConnectionId);
	static void ShowReason(const engine::TokenHandle& inToken, std::uint32_t inConnectionId);
};
