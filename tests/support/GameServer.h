#pragma once

#include "engine/net/NetListener.h"
#include "game/net/schema/tokens/NetConnectToken.h"

#include "tests/support/Processes.h"

#include <string>

// A server with a roster and clients without screens, for the parts of a test.
namespace GameServer
{

// With its roster and at a free port, which it writes on the board.
void Start(Board& outBoard);
// The whole of it, as the program starts it: it goes to the lobby by itself.
void StartWithLobby(Board& outBoard);

// What a client of this build presents.
NetConnectToken TokenOf(const std::string& inPlayerId);

// Joins, and tells how that went: "connected", or "refused" or "dropped" with the reason's key.
class Visitor final : public engine::NetListener
{
public:
	static Visitor& Join(const Board& inBoard, const engine::TokenHandle& inToken);
	static Visitor& Join(const Board& inBoard, const NetConnectToken& inToken);
	// Runs frames until it is decided, and a little longer: the server may think better of it.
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
