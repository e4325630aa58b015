#pragma once

#include "engine/net/NetListener.h"
#include "game/net/schema/tokens/NetConnectToken.h"

#include "tests/support/Processes.h"

#include <string>

// A server with its player roster, and clients without screens, for the processes of a test.
namespace GameServer
{

// Starts a server with its roster at a free port, and writes the port on the board.
void Start(Board& outBoard);
// Starts the complete server as the program does. It goes to the lobby by itself.
void StartWithLobby(Board& outBoard);

// Returns the connect token of a client of this build.
NetConnectToken TokenOf(const std::string& inPlayerId);

// Test client that joins and reports the outcome: "connected", or "refused" or "dropped" with the key of the reason.
class Visitor final : public engine::NetListener
{
public:
	static Visitor& Join(const Board& inBoard, const engine::TokenHandle& inToken);
	static Visitor& Join(const Board& inBoard, const NetConnectToken& inToken);
	// Runs frames until the outcome is known, and a little longer, because the server may still drop the client.
	std::string Outcome();
	void Leave();

	void Connected(engine::Connection&) override { m_Outcome = "connected"; }
	void ConnectRefused(const engine::EndPoint&, const engine::TokenHandle& inToken) override;
	void ConnectFailed(const engine::EndPoint&) override { m_Outcome = "nobody there"; }
	void Disconnected(engine::Connection& inServer) override;

private:
	std::string m_Outcome;
};

} // namespace GameServer
