#include "service/http/Entrance.h"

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

in6_addr HomeOf(const sockaddr& inAddress)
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

// In a turn: a handshake takes as long as ten answers to those who are inside. Each stranger soon wants further lines,
// and must not wait for them as long as for the first.
constexpr std::size_t MOST_LET_IN[] = {4, 16};
constexpr int MOST_ACCEPTED = 200; // in a turn
// Of one home: enough for all match servers of a machine, or a family.
constexpr std::uint64_t PLACES_IN_ROUND = 50;
constexpr std::uint64_t DOOR = 0; // in the place of a caller's id

std::string KeyOf(const sockaddr& inAddress)
{
	const in6_addr home = HomeOf(inAddress);
	return {reinterpret_cast<const char*>(home.s6_addr), sizeof(home.s6_addr)};
}

} // namespace

Entrance::Entrance(unsigned inMost, unsigned inMostOfOneHome)
    : m_Most(inMost), m_MostOfOneHome(inMostOfOneHome), m_Waits(epoll_create1(EPOLL_CLOEXEC))
{
}

Entrance::~Entrance()
{
	for (const auto& [id, caller] : m_Outside)
	{
		close(caller.Socket);
	}
	close(m_Door);
	close(m_Waits);
}

void Entrance::Open(int inDoor, bool inMustSpeak)
{
	m_Door = inDoor;
	m_MustSpeak = inMustSpeak;
	if (!Follow(EPOLL_CTL_ADD, m_Door, EPOLLIN, DOOR))
	{
		throw std::runtime_error(std::string("the service cannot wait for callers: ") + std::strerror(errno));
	}
}

bool Entrance::Follow(int inChange, int inSocket, std::uint32_t inEvents, std::uint64_t inId)
{
	epoll_event event{};
	event.events = inEvents;
	event.data.u64 = inId;
	return epoll_ctl(m_Waits, inChange, inSocket, &event) == 0;
}

void Entrance::HandleEvents()
{
	epoll_event events[512];
	const int count = epoll_wait(m_Waits, events, static_cast<int>(std::size(events)), 0);
	for (int i = 0; i < count; ++i)
	{
		const std::uint64_t id = events[i].data.u64;
		const bool hasHungUp = (events[i].events & (EPOLLRDHUP | EPOLLHUP | EPOLLERR)) != 0;
		id == DOOR ? AcceptSome() : hasHungUp ? HangUp(id) : StandInQueue(id);
	}
}

void Entrance::AcceptSome()
{
	for (int i = 0; i < MOST_ACCEPTED; ++i)
	{
		sockaddr_storage address{};
		socklen_t size = sizeof(address);
		const bool hasRoom = m_Lines < m_Most;
		const int socket =
		    hasRoom ? accept4(m_Door, reinterpret_cast<sockaddr*>(&address), &size, SOCK_NONBLOCK | SOCK_CLOEXEC) : -1;
		if (socket >= 0)
		{
			Accept(socket, address);
			continue;
		}
		if (!hasRoom || errno == EMFILE || errno == ENFILE || errno == ENOBUFS || errno == ENOMEM)
		{
			// He would knock without a pause. Until somebody looks again, he waits in the kernel's queue.
			Follow(EPOLL_CTL_MOD, m_Door, 0, DOOR);
		}
		return;
	}
}

void Entrance::Accept(int inSocket, const sockaddr_storage& inAddress)
{
	const auto& address = reinterpret_cast<const sockaddr&>(inAddress);
	const auto home = m_Homes.find(KeyOf(address));
	if (home != m_Homes.end() && home->second.Lines >= m_MostOfOneHome)
	{
		close(inSocket);
		return;
	}
	const std::uint64_t id = ++m_LastId;
	m_Outside[id] = {.Socket = inSocket, .Address = inAddress, .Home = Enter(address), .Since = Clock::Steady()};
	Follow(EPOLL_CTL_ADD, inSocket, EPOLLIN | EPOLLRDHUP, id);
	if (!m_MustSpeak)
	{
		StandInQueue(id);
	}
}

void Entrance::StandInQueue(std::uint64_t inId)
{
	Caller& caller = m_Outside.at(inId);
	caller.IsInQueue = true;
	Home& home = m_Homes[caller.Home];
	const std::size_t kind = home.Inside > 0 ? 1 : 0;
	Queue& queue = m_Queues[kind];
	std::uint64_t& place = home.LastPlaces[kind];
	place = std::max(place + 1, queue.Round * PLACES_IN_ROUND);
	queue.Callers.emplace(place / PLACES_IN_ROUND, inId);
	// Over a plain line somebody may say all he has to say, and only listen then.
	Follow(EPOLL_CTL_MOD, caller.Socket, m_MustSpeak ? std::uint32_t(EPOLLRDHUP) : 0, inId);
}

void Entrance::HangUp(std::uint64_t inId)
{
	const auto caller = m_Outside.extract(inId);
	close(caller.mapped().Socket);
	Leave(caller.mapped().Home, false);
}

std::vector<Entrance::Caller> Entrance::LetSomeIn()
{
	HandleEvents();
	EndTheSilent();
	std::vector<Caller> callers;
	for (std::size_t i = 0; i < m_Queues.size(); ++i)
	{
		Queue& queue = m_Queues[i];
		const std::size_t most = callers.size() + MOST_LET_IN[i];
		while (callers.size() < most && !queue.Callers.empty())
		{
			const auto [round, id] = *queue.Callers.begin();
			queue.Callers.erase(queue.Callers.begin());
			queue.Round = round;
			if (auto next = m_Outside.extract(id); !next.empty()) // he may have hung up
			{
				Follow(EPOLL_CTL_DEL, next.mapped().Socket, 0, 0);
				Leave(next.mapped().Home, false); // until he is inside
				callers.push_back(std::move(next.mapped()));
			}
		}
	}
	return callers;
}

std::string Entrance::Enter(const sockaddr& inAddress)
{
	std::string home = KeyOf(inAddress);
	++m_Homes[home].Lines;
	++m_Lines;
	return home;
}

void Entrance::HandleQuestion(const std::string& inHome)
{
	++m_Homes[inHome].Inside;
}

void Entrance::Leave(const std::string& inHome, bool inHasAsked)
{
	--m_Lines;
	const auto home = m_Homes.find(inHome);
	home->second.Inside -= inHasAsked ? 1 : 0;
	if (--home->second.Lines == 0)
	{
		m_Homes.erase(home);
	}
}

void Entrance::EndTheSilent()
{
	const Milliseconds now = Clock::Steady();
	if (now < m_NextLook)
	{
		return;
	}
	m_NextLook = now + SECOND;
	for (auto next = m_Outside.begin(); next != m_Outside.end();)
	{
		const auto& [id, caller] = *next++;
		if (!caller.IsInQueue && now - caller.Since > TIME_TO_SPEAK)
		{
			HangUp(id);
		}
	}
	Follow(EPOLL_CTL_MOD, m_Door, EPOLLIN, DOOR);
}

} // namespace service
