#pragma once

#include <cstdint>
#include <functional>
#include <limits>

class Board;

// Packet loss simulation for the connection between a server and its clients: delays, drops, duplicates and reorders
// packets in both directions. Runs in a helper process of a lockstep test; the clients connect to the relay's port.
struct LossyRelay
{
	double Delay = 0.0;  // seconds, one way. Lockstep rounds it up to whole server frames
	double Jitter = 0.0; // maximum additional delay
	double Loss = 0.0;   // fraction of the packets, 0 to 1
	double Doubled = 0.0;
	double BytesPerSecond = std::numeric_limits<double>::infinity(); // to each port; more has to wait
	double Break = 0.0;                                              // seconds of outage towards the server, every six
	std::uint32_t Seed = 1;
	std::function<bool()> IsCut = nullptr; // drops all packets while true

	// Never returns. Waits for the server's "port" on the board, and writes its own as "relay".
	[[noreturn]] void Run(Board& outBoard) const;

private:
	[[noreturn]] void Carry(int inSocket, std::uint16_t inServerPort) const;
};
