#include "service/http/HttpConnections.h"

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

struct HttpConnections::HttpConnection
{
	MHD_Connection* Connection = nullptr;
	int Socket = -1;
	std::string Subnet;
	Milliseconds Opened = 0;
	bool HasAsked = false;
	bool IsAsleep = false;
};

HttpConnections::HttpConnections(unsigned inMost, unsigned inMaxPerSubnet)
    : m_AcceptQueue(inMost, inMaxPerSubnet), m_Epoll(epoll_create1(EPOLL_CLOEXEC))
{
}

HttpConnections::~HttpConnections()
{
	close(m_Epoll);
}

void HttpConnections::Watch(MHD_Daemon* inDaemon, bool inIsSecure)
{
	m_Daemon = inDaemon;
	m_IsSecure = inIsSecure;
	m_AcceptQueue.Open(MHD_quiesce_daemon(inDaemon), inIsSecure);
	epoll_event event{};
	event.events = EPOLLIN;
	event.data.ptr = nullptr; // not a connection
	for (const int file : {MHD_get_daemon_info(inDaemon, MHD_DAEMON_INFO_EPOLL_FD)->epoll_fd, m_AcceptQueue.File()})
	{
		if (epoll_ctl(m_Epoll, EPOLL_CTL_ADD, file, &event) != 0)
		{
			throw std::runtime_error(std::string("the service cannot wait for callers: ") + std::strerror(errno));
		}
	}
}

HttpConnections::HttpConnection* HttpConnections::Open(MHD_Connection* inConnection)
{
	auto line = std::make_unique<HttpConnection>();
	line->Connection = inConnection;
	line->Socket = MHD_get_connection_info(inConnection, MHD_CONNECTION_INFO_CONNECTION_FD)->connect_fd;
	line->Subnet =
	    m_AcceptQueue.Enter(*MHD_get_connection_info(inConnection, MHD_CONNECTION_INFO_CLIENT_ADDRESS)->client_addr);
	line->Opened = Clock::Steady();
	if (m_IsSecure)
	{
		m_Newcomers.insert(line.get());
		m_Awake.push_back(line.get());
	}
	return line.release();
}

void HttpConnections::HandleQuestion(HttpConnection* outConnection)
{
	if (!std::exchange(outConnection->HasAsked, true))
	{
		m_AcceptQueue.HandleQuestion(outConnection->Subnet);
		m_Newcomers.erase(outConnection);
		std::erase(m_Awake, outConnection);
	}
}

void HttpConnections::Close(HttpConnection* inLine)
{
	const std::unique_ptr<HttpConnection> line(inLine);
	m_Newcomers.erase(inLine);
	std::erase(m_Awake, inLine);
	m_AcceptQueue.Leave(line->Subnet, line->HasAsked);
}

void HttpConnections::Sleep(HttpConnection& outConnection)
{
	epoll_event event{};
	event.events = EPOLLIN | EPOLLRDHUP;
	event.data.ptr = &outConnection;
	// If this fails, the library continues to poll the connection.
	if (epoll_ctl(m_Epoll, EPOLL_CTL_ADD, outConnection.Socket, &event) == 0)
	{
		MHD_suspend_connection(outConnection.Connection);
		outConnection.IsAsleep = true;
	}
}

void HttpConnections::Wake(HttpConnection& outConnection)
{
	epoll_ctl(m_Epoll, EPOLL_CTL_DEL, outConnection.Socket, nullptr);
	MHD_resume_connection(outConnection.Connection);
	outConnection.IsAsleep = false;
	m_Awake.push_back(&outConnection);
}

void HttpConnections::WakeAll()
{
	for (HttpConnection* line : m_Newcomers)
	{
		if (line->IsAsleep)
		{
			Wake(*line);
		}
	}
}

void HttpConnections::Wait(int inMilliseconds)
{
	MHD_UNSIGNED_LONG_LONG patience = 0;
	const auto most = static_cast<MHD_UNSIGNED_LONG_LONG>(inMilliseconds);
	const bool isLimited = MHD_get_timeout(m_Daemon, &patience) == MHD_YES;
	const int time = isLimited ? static_cast<int>(std::min(patience, most)) : inMilliseconds;
	epoll_event events[64];
	const int count =
	    epoll_wait(m_Epoll, events, static_cast<int>(std::size(events)), m_AcceptQueue.HasQueued() ? 0 : time);
	for (int i = 0; i < count; ++i)
	{
		if (auto* line = static_cast<HttpConnection*>(events[i].data.ptr))
		{
			Wake(*line);
		}
	}
	for (const AcceptQueue::QueuedConnection& connection : m_AcceptQueue.Admit())
	{
		MHD_add_connection(m_Daemon, connection.Socket, reinterpret_cast<const sockaddr*>(&connection.Address),
		                   sizeof(connection.Address));
	}
}

void HttpConnections::Rest()
{
	for (HttpConnection* line : std::exchange(m_Awake, {}))
	{
		Sleep(*line);
	}
	if (const Milliseconds now = Clock::Steady(); now >= m_NextLook)
	{
		m_NextLook = now + SECOND;
		ExpireInactive();
	}
}

void HttpConnections::ExpireInactive()
{
	const Milliseconds now = Clock::Steady();
	for (const HttpConnection* line : m_Newcomers)
	{
		if (now - line->Opened > FIRST_REQUEST_TIMEOUT)
		{
			shutdown(line->Socket, SHUT_RDWR); // wakes the connection; the library then closes it
		}
	}
}

} // namespace service
