#pragma once

#include "game/net/schema/EventListeners.h"

// Health check (liveness probe): a TCP port that accepts every connection and closes it at once. Only in the server's
// scene.
class NetServerOperations final : public GlobalEventListener
{
public:
	static constexpr int VALIDATOR_PORT = 30000;

	void StartListening();
	void StopListening();

	// Returns a listening socket for all addresses of that family. Returns -1 and logs a warning if that fails.
	static int CreateSocketAndConnect(int inFamily, int inPort);
	// Does nothing for -1.
	static void SocketCloseSafe(int& outSocket);

	void StartBegin() override { StartListening(); }
	void StartFailed() override { StopListening(); }
	void ShutdownBegin() override { StopListening(); }
	void HandleUpdate() override;

	static void Describe(engine::TypeDescription& outType);
	void HandleDestroyed() override { StopListening(); }

	// --- Not called yet ---
	// Call it before `StartListening`.
	void SetPort(int inPort) { m_Port = inPort; }

private:
	int m_Port = VALIDATOR_PORT;

	int m_SocketIPv4 = -1;
	int m_SocketIPv6 = -1;
};
