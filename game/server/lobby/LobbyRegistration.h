#pragma once

#include "engine/core/Component.h"

// Keeps a server known to matchmaking, which seats players in its lobby as long as that is open. Without a backend, or
// without its key, the server takes whoever comes by himself.
class LobbyRegistration final : public engine::Component
{
public:
	// Seconds before the end of the lobby's wait from which on nobody could arrive in time.
	static constexpr float SECONDS_WITHOUT_SEATS = 10.0f;

	// Whether players come through matchmaking alone.
	static bool IsUsed();
	// Nobody else is seated here. The tickets of those who are stay good.
	static void Close();
	// The match is over as well: whoever lost his line there is not asked back any more.
	static void Leave();
	// After the last frame: matchmaking hears of the end, or sends players here until it misses this server.
	static void CloseAtEnd();

	void HandleCreated() override;
	void HandleStarted() override;

private:
	engine::Task KeepRegistered();
	engine::Task Register();
	// Ends when the lobby is closed, or matchmaking has forgotten it.
	engine::Task StayInTouch();
	engine::Task SayFarewell();

	static inline engine::Ref<LobbyRegistration> s_Instance;

	bool m_IsOpen = false;   // matchmaking seats players here
	bool m_IsClosed = false; // for good
	engine::TaskHandle m_Closing;
	int m_Farewells = 0; // that matchmaking has not answered
};
