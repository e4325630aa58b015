#pragma once

#include "service/Clock.h"

#include <netinet/in.h>
#include <sys/socket.h>

#include <array>
#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

namespace service
{

// Returns the IPv4 address, or the first 48 bits of an IPv6 one: some providers let their customers choose the rest.
in6_addr SubnetOf(const sockaddr& inAddress);

// Accepted sockets wait here until the HTTP server takes them, a few at a time, in a fair queue (round-robin): each
// subnet gets a limited number of places per round. Protects against denial of service: a flood of connections slows
// down neither active clients nor other subnets, and silent ones cost next to nothing.
class AcceptQueue
{
public:
	static constexpr Milliseconds FIRST_DATA_TIMEOUT = 15 * SECOND;

	struct QueuedConnection
	{
		int Socket = -1;
		sockaddr_storage Address{};
		std::string Subnet;
		Milliseconds Since = 0;
		bool IsInQueue = false;
	};

	// Limits for all connections and for those of one subnet. Both include the connections that the HTTP server has
	// already taken.
	AcceptQueue(unsigned inMost, unsigned inMaxPerSubnet);
	~AcceptQueue();
	AcceptQueue(const AcceptQueue&) = delete;
	AcceptQueue& operator=(const AcceptQueue&) = delete;

	// Takes over the listening socket. If inWaitForData is set, a connection is queued only once it has sent something.
	void Open(int inListener, bool inWaitForData);
	// Returns a descriptor that becomes readable when there is something to do.
	int File() const { return m_Epoll; }
	bool HasQueued() const { return !m_Queues[0].Callers.empty() || !m_Queues[1].Callers.empty(); }
	// Returns the next connections for the HTTP server. The caller owns their sockets.
	std::vector<QueuedConnection> Admit();

	// Track the HTTP server's connections: when they open, send their first request, and close. Enter returns the
	// client's subnet.
	std::string Enter(const sockaddr& inAddress);
	void HandleQuestion(const std::string& inSubnet);
	void Leave(const std::string& inSubnet, bool inHasAsked);

private:
	struct Subnet
	{
		unsigned Connections = 0;
		unsigned Inside = 0;                       // connections that have sent a request
		std::array<std::uint64_t, 2> LastPlaces{}; // by queue
	};
	struct Queue
	{
		std::set<std::pair<std::uint64_t, std::uint64_t>> Callers; // round and id
		std::uint64_t Round = 0;                                   // of the latest connection taken
	};

	bool UpdateEpoll(int inChange, int inSocket, std::uint32_t inEvents, std::uint64_t inId);
	void HandleEvents();
	void AcceptSome();
	void Accept(int inSocket, const sockaddr_storage& inAddress);
	void EnqueueConnection(std::uint64_t inId);
	void CloseQueued(std::uint64_t inId);
	void ExpireInactive();

	unsigned m_Most;
	unsigned m_MaxPerSubnet;
	unsigned m_Lines = 0;
	std::map<std::string, Subnet> m_Subnets;
	int m_Listener = -1;
	bool m_WaitsForData = false;
	int m_Epoll; // epoll descriptor
	std::map<std::uint64_t, QueuedConnection> m_Queued;
	std::uint64_t m_LastId = 0;
	// For subnets without and with an active connection. A client's second connection must not wait behind a flood.
	std::array<Queue, 2> m_Queues;
	Milliseconds m_NextLook = 0;
};

} // namespace service
