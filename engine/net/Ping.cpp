#include "engine/net/Ping.h"

#include <algorithm>
#include <array>
#include <cstring>

#include <arpa/inet.h>
#include <netinet/icmp6.h>
#include <netinet/in.h>
#include <netinet/ip_icmp.h>
#include <sys/socket.h>
#include <unistd.h>

namespace engine
{

namespace
{
// The system fills in the rest of the header.
using Packet = std::array<std::uint8_t, 8>;
} // namespace

Ping::Ping(const EndPoint& inTarget) : m_Answer(inTarget.Ipv6 ? ICMP6_ECHO_REPLY : ICMP_ECHOREPLY)
{
	const bool isNew = inTarget.Ipv6.has_value();
	m_Socket = ::socket(isNew ? AF_INET6 : AF_INET, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC,
	                    isNew ? static_cast<int>(IPPROTO_ICMPV6) : static_cast<int>(IPPROTO_ICMP));
	if (m_Socket < 0)
	{
		return;
	}
	const Packet question{isNew ? static_cast<std::uint8_t>(ICMP6_ECHO_REQUEST) : static_cast<std::uint8_t>(ICMP_ECHO)};
	sockaddr_storage address{};
	socklen_t length = sizeof(sockaddr_in);
	if (isNew)
	{
		auto& target = reinterpret_cast<sockaddr_in6&>(address);
		target.sin6_family = AF_INET6;
		std::copy(inTarget.Ipv6->begin(), inTarget.Ipv6->end(), target.sin6_addr.s6_addr);
		length = sizeof(sockaddr_in6);
	}
	else
	{
		auto& target = reinterpret_cast<sockaddr_in&>(address);
		target.sin_family = AF_INET;
		target.sin_addr.s_addr = htonl(inTarget.Address);
	}
	// A failure is ignored: it then looks like a host that does not answer.
	static_cast<void>(
	    ::sendto(m_Socket, question.data(), question.size(), 0, reinterpret_cast<const sockaddr*>(&address), length));
}

Ping::~Ping()
{
	if (m_Socket >= 0)
	{
		::close(m_Socket);
	}
}

bool Ping::IsDone()
{
	Packet answer{};
	while (!m_IsDone && m_Socket >= 0 && ::recv(m_Socket, answer.data(), answer.size(), 0) > 0)
	{
		m_IsDone = answer[0] == m_Answer;
	}
	return m_IsDone;
}

} // namespace engine
