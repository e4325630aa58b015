#pragma once

#include "game/net/schema/EventListeners.h"

#include <string>

// Tells a client which build the server runs.
class NetServerInfoEventListener final : public GlobalEventListener
{
public:
	// On a client: "Unknown" until the server has told it.
	static const std::string& ServerVersion() { return s_ServerVersion; }

	static void ServerSendInfo(engine::Connection* inClient);

	void HandleCreated() override { s_ServerVersion = "Unknown"; }
	void OnEvent(PS_ServerInfoEvent& inEvent) override;

private:
	static inline std::string s_ServerVersion = "Unknown";
};
