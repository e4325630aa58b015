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

// Where a caller sits: his IPv4 address, or the part of an IPv6 one that he cannot choose himself. Of some providers he
// gets all but the first 48 bits.
in6_addr SubnetOf(const sockaddr& inAddress);

// Where callers wait until they are let in, a few at a time and in the order in which they came. So those who are
// inside come first, however many come at once, and nobody gains anything by calling again. Nor does a home with
// thousands of lines keep the others waiting: it has only so many places in a round. Who is silent or hangs up costs
// next to nothing.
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

	// There is room for so many, outside and inside, and for so many of one home.
	AcceptQueue(unsigned inMost, unsigned inMostOfOneHome);
	~AcceptQueue();
	AcceptQueue(const AcceptQueue&) = delete;
	AcceptQueue& operator=(const AcceptQueue&) = delete;

	// At this listening socket, which it closes in the end. Whoever need not speak first goes into the queue at once.
	void Open(int inDoor, bool inMustSpeak);
	// Can be read when there is something to do.
	int File() const { return m_Waits; }
	bool IsAnybodyInQueue() const { return !m_Queues[0].Callers.empty() || !m_Queues[1].Callers.empty(); }
	// Those who come in now. Their sockets are the caller's from then on.
	std::vector<QueuedConnection> LetSomeIn();

	// What goes on inside: a line from there, whose home it returns, the first question on it, and its end.
	std::string Enter(const sockaddr& inAddress);
	void HandleQuestion(const std::string& inHome);
	void Leave(const std::string& inHome, bool inHasAsked);

private:
	struct Subnet
	{
		unsigned Connections = 0;
		unsigned Inside = 0;                       // on which somebody has asked for something
		std::array<std::uint64_t, 2> LastPlaces{}; // by queue
	};
	struct Queue
	{
		std::set<std::pair<std::uint64_t, std::uint64_t>> Callers; // round and id
		std::uint64_t Round = 0;                                   // of those who are let in now
	};

	bool UpdateEpoll(int inChange, int inSocket, std::uint32_t inEvents, std::uint64_t inId);
	void HandleEvents();
	void AcceptSome();
	void Accept(int inSocket, const sockaddr_storage& inAddress);
	void StandInQueue(std::uint64_t inId);
	void HangUp(std::uint64_t inId);
	void ExpireInactive();

	unsigned m_Most;
	unsigned m_MostOfOneHome;
	unsigned m_Lines = 0;
	std::map<std::string, Subnet> m_Subnets;
	int m_Door = -1;
	bool m_MustSpeak = false;
	int m_Waits; // the kernel's list of what may happen here
	std::map<std::uint64_t, QueuedConnection> m_Queued;
	std::uint64_t m_LastId = 0;
	// Of strangers, and of those of whose home somebody is inside: a player's second line must not wait behind a crowd.
	std::array<Queue, 2> m_Queues;
	Milliseconds m_NextLook = 0;
};

} // namespace service
