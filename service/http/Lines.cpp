#include "service/http/Lines.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <iterator>
#include <microhttpd.h>
#include <stdexcept>
#include <sys/epoll.h>
#include <sys/socket.h>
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
		std::fill(home.s6_addr + 8, home.s6_addr + 16, std::uint8_t(0));
	}
	return home;
}

namespace
{

std::string KeyOf(const sockaddr& inAddress)
{
	const in6_addr home = HomeOf(inAddress);
	return {reinterpret_cast<const char*>(home.s6_addr), sizeof(home.s6_addr)};
}

} // namespace

struct Lines::Line
{
	MHD_Connection* Connection = nullptr;
	int Socket = -1;
	std::string Home;
	Milliseconds Opened = 0;
	bool IsAsleep = false;
};

Lines::Lines(unsigned inMostOfOneHome) : m_MostOfOneHome(inMostOfOneHome), m_Waits(epoll_create1(EPOLL_CLOEXEC))
{
}

Lines::~Lines()
{
	close(m_Waits);
}

void Lines::Watch(MHD_Daemon* inDaemon, bool inIsSecure)
{
	m_Daemon = inDaemon;
	m_IsSecure = inIsSecure;
	epoll_event event{};
	event.events = EPOLLIN;
	event.data.ptr = nullptr; // it is no line
	const int files = MHD_get_daemon_info(inDaemon, MHD_DAEMON_INFO_EPOLL_FD)->epoll_fd;
	if (epoll_ctl(m_Waits, EPOLL_CTL_ADD, files, &event) != 0)
	{
		throw std::runtime_error(std::string("the service cannot wait for callers: ") + std::strerror(errno));
	}
}

bool Lines::HasRoomFor(const sockaddr& inAddress) const
{
	const auto found = m_OpenFrom.find(KeyOf(inAddress));
	return found == m_OpenFrom.end() || found->second < m_MostOfOneHome;
}

Lines::Line* Lines::Open(MHD_Connection* inConnection)
{
	const sockaddr* address = MHD_get_connection_info(inConnection, MHD_CONNECTION_INFO_CLIENT_ADDRESS)->client_addr;
	auto line = std::make_unique<Line>();
	line->Connection = inConnection;
	line->Socket = MHD_get_connection_info(inConnection, MHD_CONNECTION_INFO_CONNECTION_FD)->connect_fd;
	line->Home = KeyOf(*address);
	line->Opened = Clock::Steady();
	++m_OpenFrom[line->Home];
	if (m_IsSecure)
	{
		m_Newcomers.insert(line.get());
		m_Awake.push_back(line.get());
	}
	return line.release();
}

void Lines::HandleQuestion(Line* outLine)
{
	if (m_Newcomers.erase(outLine) > 0)
	{
		std::erase(m_Awake, outLine);
	}
}

void Lines::Close(Line* inLine)
{
	const std::unique_ptr<Line> line(inLine);
	HandleQuestion(inLine);
	if (const auto home = m_OpenFrom.find(line->Home); --home->second == 0)
	{
		m_OpenFrom.erase(home);
	}
}

void Lines::Sleep(Line& outLine)
{
	epoll_event event{};
	event.events = EPOLLIN | EPOLLRDHUP;
	event.data.ptr = &outLine;
	// Else the library goes on by itself, as busy as it is.
	if (epoll_ctl(m_Waits, EPOLL_CTL_ADD, outLine.Socket, &event) == 0)
	{
		MHD_suspend_connection(outLine.Connection);
		outLine.IsAsleep = true;
	}
}

void Lines::Wake(Line& outLine)
{
	epoll_ctl(m_Waits, EPOLL_CTL_DEL, outLine.Socket, nullptr);
	MHD_resume_connection(outLine.Connection);
	outLine.IsAsleep = false;
	m_Awake.push_back(&outLine);
}

void Lines::WakeAll()
{
	for (Line* line : m_Newcomers)
	{
		if (line->IsAsleep)
		{
			Wake(*line);
		}
	}
}

void Lines::Wait(int inMilliseconds)
{
	MHD_UNSIGNED_LONG_LONG patience = 0;
	const auto most = static_cast<MHD_UNSIGNED_LONG_LONG>(inMilliseconds);
	const bool isLimited = MHD_get_timeout(m_Daemon, &patience) == MHD_YES;
	epoll_event events[64];
	const int count = epoll_wait(m_Waits, events, static_cast<int>(std::size(events)),
	                             isLimited ? static_cast<int>(std::min(patience, most)) : inMilliseconds);
	for (int i = 0; i < count; ++i)
	{
		if (auto* line = static_cast<Line*>(events[i].data.ptr))
		{
			Wake(*line);
		}
	}
}

void Lines::Rest()
{
	for (Line* line : std::exchange(m_Awake, {}))
	{
		Sleep(*line);
	}
	if (const Milliseconds now = Clock::Steady(); now >= m_NextLook)
	{
		m_NextLook = now + SECOND;
		EndTheSilent();
	}
}

void Lines::EndTheSilent()
{
	const Milliseconds now = Clock::Steady();
	for (const Line* line : m_Newcomers)
	{
		if (now - line->Opened > TIME_TO_ASK)
		{
			shutdown(line->Socket, SHUT_RDWR); // which wakes it, and the library lets go of it
		}
	}
}

} // namespace service
