#include "service/http/AcceptQueue.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <iterator>
#include <stdexcept>
#include <sys/epoll.h>
#include <unistd.h>
#include <utility>

namespace service
{

in6_addr SubnetOf(const sockaddr& inAddress)
{
	in6_addr home{};
	if (inAddress.sa_family == AF_INET)
	{
		home.s6_addr[10] = home.s6_addr[11] = 0xFF;
		std::memcpy(home.s6_addr + 12, &reinterpret_cast<const sockaddr_in&>(inAddress).sin_addr, sizeof(in_addr));
		return home;
	}
	home = reinterpret_cast<const sockaddr_in6&>(inAddress).sin6_addr;
	if (!IN6_IS_ADDR_V4MAPPED(&home) && !IN6_IS_ADDR_LOOPBACK(&home))
	{
		std::fill(home.s6_addr + 6, home.s6_addr + 16, std::uint8_t(0));
	}
	return home;
}

namespace
{

// Per loop iteration, by queue. A TLS handshake takes as long as ten responses. Clients soon open further connections,
// which must not wait as long as the first.
constexpr std::size_t MAX_ADMITTED[] = {4, 16};
constexpr int MAX_ACCEPTED = 200; // per loop iteration
// Per subnet: enough for all match servers of a machine, or a family.
constexpr std::uint64_t SLOTS_PER_ROUND = 50;
constexpr std::uint64_t DOOR = 0; // the listening socket, instead of a connection ID

std::string KeyOf(const sockaddr& inAddress)
{
	const in6_addr home = SubnetOf(inAddress);
	return {reinterpret_cast<const char*>(home.s6_addr), sizeof(home.s6_addr)};
}

} // namespace

AcceptQueue::AcceptQueue(unsigned inMost, unsigned inMaxPerSubnet)
    : m_Most(inMost), m_MaxPerSubnet(inMaxPerSubnet), m_Epoll(epoll_create1(EPOLL_CLOEXEC))
{
}

AcceptQueue::~AcceptQueue()
{
	for (const auto& [id, connection] : m_Queued)
	{
		close(connection.Socket);
	}
	close(m_Listener);
	close(m_Epoll);
}

void AcceptQueue::Open(int inListener, bool inWaitForData)
{
	m_Listener = inListener;
	m_WaitsForData = inWaitForData;
	if (!UpdateEpoll(EPOLL_CTL_ADD, m_Listener, EPOLLIN, DOOR))
	{
		throw std::runtime_error(std::string("the service can't watch its sockets: ") + std::strerror(errno));
	}
}

bool AcceptQueue::UpdateEpoll(int inChange, int inSocket, std::uint32_t inEvents, std::uint64_t inId)
{
	epoll_event event{};
	event.events = inEvents;
	event.data.u64 = inId;
	return epoll_ctl(m_Epoll, inChange, inSocket, &event) == 0;
}

void AcceptQueue::HandleEvents()
{
	epoll_event events[512];
	const int count = epoll_wait(m_Epoll, events, static_cast<int>(std::size(events)), 0);
	for (int i = 0; i < count; ++i)
	{
		const std::uint64_t id = events[i].data.u64;
		const bool hasHungUp = (events[i].events & (EPOLLRDHUP | EPOLLHUP | EPOLLERR)) != 0;
		id == DOOR ? AcceptSome() : hasHungUp ? CloseQueued(id) : EnqueueConnection(id);
	}
}

void AcceptQueue::AcceptSome()
{
	for (int i = 0; i < MAX_ACCEPTED; ++i)
	{
		sockaddr_storage address{};
		socklen_t size = sizeof(address);
		const bool hasRoom = m_Lines < m_Most;
		const int socket =
		    hasRoom ? accept4(m_Listener, reinterpret_cast<sockaddr*>(&address), &size, SOCK_NONBLOCK | SOCK_CLOEXEC)
		            : -1;
		if (socket >= 0)
		{
			Accept(socket, address);
			continue;
		}
		if (!hasRoom || errno == EMFILE || errno == ENFILE || errno == ENOBUFS || errno == ENOMEM)
		{
			// The listener would stay readable and cause a busy loop. Until the next check, new connections wait in the
			// kernel's queue.
			UpdateEpoll(EPOLL_CTL_MOD, m_Listener, 0, DOOR);
		}
		return;
	}
}

void AcceptQueue::Accept(int inSocket, const sockaddr_storage& inAddress)
{
	const auto& address = reinterpret_cast<const sockaddr&>(inAddress);
	const auto home = m_Subnets.find(KeyOf(address));
	if (home != m_Subnets.end() && home->second.Connections >= m_MaxPerSubnet)
	{
		close(inSocket);
		return;
	}
	const std::uint64_t id = ++m_LastId;
	m_Queued[id] = {.Socket = inSocket, .Address = inAddress, .Subnet = Enter(address), .Since = Clock::Steady()};
	UpdateEpoll(EPOLL_CTL_ADD, inSocket, EPOLLIN | EPOLLRDHUP, id);
	if (!m_WaitsForData)
	{
		EnqueueConnection(id);
	}
}

void AcceptQueue::EnqueueConnection(std::uint64_t inId)
{
	QueuedConnection& connection = m_Queued.at(inId);
	connection.IsInQueue = true;
	Subnet& home = m_Subnets[connection.Subnet];
	const std::size_t kind = home.Inside > 0 ? 1 : 0;
	Queue& queue = m_Queues[kind];
	std::uint64_t& place = home.LastPlaces[kind];
	place = std::max(place + 1, queue.Round * SLOTS_PER_ROUND);
	queue.Callers.emplace(place / SLOTS_PER_ROUND, inId);
	// Without TLS, a client may close its sending side after the request and still read the response.
	UpdateEpoll(EPOLL_CTL_MOD, connection.Socket, m_WaitsForData ? std::uint32_t(EPOLLRDHUP) : 0, inId);
}

void AcceptQueue::CloseQueued(std::uint64_t inId)
{
	const auto connection = m_Queued.extract(inId);
	close(connection.mapped().Socket);
	Leave(connection.mapped().Subnet, false);
}

std::vector<AcceptQueue::QueuedConnection> AcceptQueue::Admit()
{
	HandleEvents();
	ExpireInactive();
	std::vector<QueuedConnection> callers;
	for (std::size_t i = 0; i < m_Queues.size(); ++i)
	{
		Queue& queue = m_Queues[i];
		const std::size_t most = callers.size() + MAX_ADMITTED[i];
		while (callers.size() < most && !queue.Callers.empty())
		{
			const auto [round, id] = *queue.Callers.begin();
			queue.Callers.erase(queue.Callers.begin());
			queue.Round = round;
			if (auto next = m_Queued.extract(id); !next.empty()) // the client may have disconnected
			{
				UpdateEpoll(EPOLL_CTL_DEL, next.mapped().Socket, 0, 0);
				Leave(next.mapped().Subnet, false); // counted again when the HTTP server opens it
				callers.push_back(std::move(next.mapped()));
			}
		}
	}
	return callers;
}

std::string AcceptQueue::Enter(const sockaddr& inAddress)
{
	std::string home = KeyOf(inAddress);
	++m_Subnets[home].Connections;
	++m_Lines;
	return home;
}

void AcceptQueue::HandleQuestion(const std::string& inSubnet)
{
	++m_Subnets[inSubnet].Inside;
}

void AcceptQueue::Leave(const std::string& inSubnet, bool inHasAsked)
{
	--m_Lines;
	const auto home = m_Subnets.find(inSubnet);
	home->second.Inside -= inHasAsked ? 1 : 0;
	if (--home->second.Connections == 0)
	{
		m_Subnets.erase(home);
	}
}

void AcceptQueue::ExpireInactive()
{
	const Milliseconds now = Clock::Steady();
	if (now < m_NextLook)
	{
		return;
	}
	m_NextLook = now + SECOND;
	for (auto next = m_Queued.begin(); next != m_Queued.end();)
	{
		const auto& [id, connection] = *next++;
		if (!connection.IsInQueue && now - connection.Since > FIRST_DATA_TIMEOUT)
		{
			CloseQueued(id);
		}
	}
	UpdateEpoll(EPOLL_CTL_MOD, m_Listener, EPOLLIN, DOOR);
}

} // namespace service
