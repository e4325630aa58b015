#include "service/http/Lines.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <iterator>
#include <memory>
#include <microhttpd.h>
#include <stdexcept>
#include <sys/epoll.h>
#include <unistd.h>
#include <utility>

namespace service
{

struct Lines::Line
{
	MHD_Connection* Connection = nullptr;
	int Socket = -1;
	std::string Home;
	Milliseconds Opened = 0;
	bool HasAsked = false;
	bool IsAsleep = false;
};

Lines::Lines(unsigned inMost, unsigned inMostOfOneHome)
    : m_Entrance(inMost, inMostOfOneHome), m_Waits(epoll_create1(EPOLL_CLOEXEC))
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
	m_Entrance.Open(MHD_quiesce_daemon(inDaemon), inIsSecure);
	epoll_event event{};
	event.events = EPOLLIN;
	event.data.ptr = nullptr; // it is no line
	for (const int file : {MHD_get_daemon_info(inDaemon, MHD_DAEMON_INFO_EPOLL_FD)->epoll_fd, m_Entrance.File()})
	{
		if (epoll_ctl(m_Waits, EPOLL_CTL_ADD, file, &event) != 0)
		{
			throw std::runtime_error(std::string("the service cannot wait for callers: ") + std::strerror(errno));
		}
	}
}

Lines::Line* Lines::Open(MHD_Connection* inConnection)
{
	auto line = std::make_unique<Line>();
	line->Connection = inConnection;
	line->Socket = MHD_get_connection_info(inConnection, MHD_CONNECTION_INFO_CONNECTION_FD)->connect_fd;
	line->Home =
	    m_Entrance.Enter(*MHD_get_connection_info(inConnection, MHD_CONNECTION_INFO_CLIENT_ADDRESS)->client_addr);
	line->Opened = Clock::Steady();
	if (m_IsSecure)
	{
		m_Newcomers.insert(line.get());
		m_Awake.push_back(line.get());
	}
	return line.release();
}

void Lines::HandleQuestion(Line* outLine)
{
	if (!std::exchange(outLine->HasAsked, true))
	{
		m_Entrance.HandleQuestion(outLine->Home);
		m_Newcomers.erase(outLine);
		std::erase(m_Awake, outLine);
	}
}

void Lines::Close(Line* inLine)
{
	const std::unique_ptr<Line> line(inLine);
	m_Newcomers.erase(inLine);
	std::erase(m_Awake, inLine);
	m_Entrance.Leave(line->Home, line->HasAsked);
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
	const int time = isLimited ? static_cast<int>(std::min(patience, most)) : inMilliseconds;
	epoll_event events[64];
	const int count =
	    epoll_wait(m_Waits, events, static_cast<int>(std::size(events)), m_Entrance.IsAnybodyInQueue() ? 0 : time);
	for (int i = 0; i < count; ++i)
	{
		if (auto* line = static_cast<Line*>(events[i].data.ptr))
		{
			Wake(*line);
		}
	}
	for (const Entrance::Caller& caller : m_Entrance.LetSomeIn())
	{
		MHD_add_connection(m_Daemon, caller.Socket, reinterpret_cast<const sockaddr*>(&caller.Address),
		                   sizeof(caller.Address));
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
