#pragma once

#include "game/net/schema/EventListeners.h"

// A server process serves one match: it ends when that has begun and everybody has left, and whoever lost his
// connection has had time to come back. The host's service manager starts the next one.
class ServerLifetime final : public GlobalEventListener
{
public:
	void SceneLoadLocalDone(const std::string& inScene) override;
	void HandleUpdate() override;

private:
	bool m_HasMatchBegun = false;
	double m_LastSeen = 0.0; // game time at which somebody was there
};
