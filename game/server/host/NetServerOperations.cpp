#include "game/server/host/NetServerOperations.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"

#include <array>
#include <cerrno>
#include <cstring>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

namespace
{

const engine::Registration<NetServerOperations> NET_SERVER_OPERATIONS_REGISTRATION("NetServerOperations");

constexpr int BACKLOG = 50;

void SetOption(int inSocket, int inLevel, int inOption)
{
	const int isOn = 1;
	setsockopt(inSocket, inLevel, inOption, &isOn, sizeof(isOn));
}

bool Bind(int inSocket, int inFamily, int inPort)
{
	const auto port = htons(static_cast<std::uint16_t>(inPort));
	if (inFamily == AF_INET)
	{
		sockaddr_in address{};
		address.sin_family = AF_INET;
		address.sin_port = port;
		return bind(inSocket, reinterpret_cast<const sockaddr*>(&address), sizeof(address)) == 0;
	}
	// Otherwise this socket would take the IPv4 port as well.
	SetOption(inSocket, IPPROTO_IPV6, IPV6_V6ONLY);
	sockaddr_in6 address{};
	address.sin6_family = AF_INET6;
	address.sin6_port = port;
	return bind(inSocket, reinterpret_cast<const sockaddr*>(&address), sizeof(address)) == 0;
}

} // namespace

void NetServerOperations::Describe(engine::TypeDescription& outType)
{
	outType.Field("Port", &NetServerOperations::m_Port);
}

int NetServerOperations::CreateSocketAndConnect(int inFamily, int inPort)
{
	int socket = ::socket(inFamily, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
	if (socket >= 0)
	{
		// The port of the previous server may still be in TIME_WAIT.
		SetOption(socket, SOL_SOCKET, SO_REUSEADDR);
	}
	if (socket < 0 || !Bind(socket, inFamily, inPort) || listen(socket, BACKLOG) != 0)
	{
		engine::Log::Warning(std::string("IP ") + (inFamily == AF_INET ? "IPv4" : "IPv6") + ": " +
		                     std::strerror(errno));
		SocketCloseSafe(socket);
	}
	return socket;
}

void NetServerOperations::SocketCloseSafe(int& outSocket)
{
	if (outSocket >= 0)
	{
		close(outSocket);
		outSocket = -1;
	}
}

void NetServerOperations::StartListening()
{
	StopListening();
	m_SocketIPv4 = CreateSocketAndConnect(AF_INET, m_Port);
	m_SocketIPv6 = CreateSocketAndConnect(AF_INET6, m_Port);
}

void NetServerOperations::StopListening()
{
	SocketCloseSafe(m_SocketIPv4);
	SocketCloseSafe(m_SocketIPv6);
}

void NetServerOperations::HandleUpdate()
{
	// Polling costs far less than accept calls without a connection.
	std::array<pollfd, 2> sockets{{{m_SocketIPv4, POLLIN, 0}, {m_SocketIPv6, POLLIN, 0}}};
	if (poll(sockets.data(), sockets.size(), 0) <= 0)
	{
		return;
	}
	for (const int socket : {m_SocketIPv4, m_SocketIPv6})
	{
		// Empty the queue: if it were full, the server would look dead.
		for (int i = 0; i < BACKLOG && socket >= 0; ++i)
		{
			int visitor = accept(socket, nullptr, nullptr);
			if (visitor < 0)
			{
				break;
			}
			SocketCloseSafe(visitor);
		}
	}
}
