#pragma once

#include "engine/core/Component.h"

// Keeps the server registered with matchmaking, which sends players to its lobby while that is open. Without a backend
// or its key, the server accepts any client.
class LobbyRegistration final : public engine::Component
{
public:
	// Seconds before the end of the lobby's wait at which it is closed: later players could not arrive in time.
	static constexpr float SECONDS_CLOSED_BEFORE_END = 10.0f;

	// Whether players can only join through matchmaking.
	static bool IsUsed();
	// Stops matchmaking from sending more players. Tickets that it has already issued stay valid.
	static void Close();
	// Also reports the end of the match: players who lost their connection are no longer offered to rejoin.
	static void Leave();
	// Unregisters at exit, after the last frame. Otherwise matchmaking would send players here until the heartbeat
	// times out.
	static void CloseAtEnd();

	void HandleCreated() override;
	void HandleStarted() override;

private:
	engine::Task KeepRegistered();
	engine::Task Register();
	// Sends heartbeats until the lobby is closed or unknown to matchmaking.
	engine::Task SendHeartbeats();
	engine::Task UnregisterLobby();

	static inline engine::Ref<LobbyRegistration> s_Instance;

	bool m_IsOpen = false;   // matchmaking sends players here
	bool m_IsClosed = false; // for good
	engine::TaskHandle m_Closing;
	int m_PendingUnregisters = 0; // unregister requests without a response
};
