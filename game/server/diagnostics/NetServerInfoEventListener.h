#pragma once

#include "game/net/schema/EventListeners.h"

#include <string>

struct ClientHolder;

// Tells a client which build the server runs, as soon as the client's character exists.
class NetServerInfoEventListener final : public GlobalEventListener
{
public:
	// On a client: "Unknown" until the server has sent it.
	static const std::string& ServerVersion() { return s_ServerVersion; }

	void HandleCreated() override { s_ServerVersion = "Unknown"; }
	void HandleStarted() override;
	void OnEvent(PS_ServerInfoEvent& inEvent) override;

private:
	engine::Task ServerWatchRoster();
	void ServerSendInfo(ClientHolder& inClient);

	static inline std::string s_ServerVersion = "Unknown";
};
