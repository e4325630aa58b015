#pragma once

#include "engine/net/EndPoint.h"

#include <cstdint>
#include <functional>

// A bad line between a server and its clients, for a helper of processes that run side by side: clients connect to the
// relay's port, and what flows either way gets late, lost, doubled and out of order.
struct LossyRelay
{
	double Delay = 0.0;  // seconds, one way
	double Jitter = 0.0; // at most so much more
	double Loss = 0.0;   // of 1
	double Doubled = 0.0;
	double Break = 0.0; // seconds without any line to the server, every six
	std::uint32_t Seed = 1;
	std::function<bool()> IsCut = nullptr; // while it is, nothing gets through

	// Never comes back. Tells its port through the callback.
	template <class Tell>
	[[noreturn]] void Run(std::uint16_t inServerPort, Tell inTellPort) const
	{
		const int socket = Open();
		inTellPort(PortOf(socket));
		Carry(socket, inServerPort);
	}

private:
	static int Open();
	static std::uint16_t PortOf(int inSocket);
	[[noreturn]] void Carry(int inSocket, std::uint16_t inServerPort) const;
};
