#include "engine/net/UdpSocket.h"

#include <cerrno>

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <linux/errqueue.h>

namespace engine
{

namespace
{

sockaddr_in ToSocketAddress(const EndPoint& inEndPoint)
{
	return {AF_INET, htons(inEndPoint.Port), {htonl(inEndPoint.Address)}, {}};
}

EndPoint ToEndPoint(const sockaddr_in& inAddress)
{
	return {ntohl(inAddress.sin_addr.s_addr), ntohs(inAddress.sin_port), std::nullopt};
}

bool BindTo(int inFile, const EndPoint& inLocal)
{
	const sockaddr_in address = ToSocketAddress(inLocal);
	return ::bind(inFile, reinterpret_cast<const sockaddr*>(&address), sizeof(address)) == 0;
}

// Binding alone doesn't tell: net.ipv4.ip_nonlocal_bind allows any address. But the routing table only lets datagrams
// leave from the machine's own ones.
bool IsOwnAddress(std::uint32_t inAddress)
{
	const int probe = ::socket(AF_INET, SOCK_DGRAM, 0);
	const sockaddr_in address = ToSocketAddress({inAddress, 1, {}});
	const bool isOwn = BindTo(probe, {inAddress, 0, {}}) &&
	                   ::connect(probe, reinterpret_cast<const sockaddr*>(&address), sizeof(address)) == 0;
	::close(probe);
	return isOwn;
}

} // namespace

UdpSocket::UdpSocket() : m_File(::socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0))
{
	// For what arrives while a map is being loaded, and between two frames in a flood. Linux limits it to
	// net.core.rmem_max.
	constexpr int RECEIVE_BUFFER = 2048 * 1024;
	constexpr int SEND_BUFFER = 256 * 1024;
	setsockopt(m_File, SOL_SOCKET, SO_RCVBUF, &RECEIVE_BUFFER, sizeof(RECEIVE_BUFFER));
	setsockopt(m_File, SOL_SOCKET, SO_SNDBUF, &SEND_BUFFER, sizeof(SEND_BUFFER));
}

UdpSocket::~UdpSocket()
{
	::close(m_File);
}

bool UdpSocket::Bind(const EndPoint& inLocal)
{
	// An address that this machine doesn't have belongs to a router in front of it.
	return BindTo(m_File, {IsOwnAddress(inLocal.Address) ? inLocal.Address : 0, inLocal.Port, {}});
}

EndPoint UdpSocket::LocalEndPoint() const
{
	sockaddr_in address{};
	socklen_t size = sizeof(address);
	getsockname(m_File, reinterpret_cast<sockaddr*>(&address), &size);
	return ToEndPoint(address);
}

void UdpSocket::Send(const EndPoint& inTo, std::span<const std::uint8_t> inBytes)
{
	const sockaddr_in address = ToSocketAddress(inTo);
	const auto send = [&] {
		return ::sendto(m_File, inBytes.data(), inBytes.size(), 0, reinterpret_cast<const sockaddr*>(&address),
		                sizeof(address));
	};
	if (send() < 0)
	{
		send(); // the first attempt may only report the error of an earlier datagram
	}
	m_BytesSent += inBytes.size();
}

std::optional<UdpSocket::Datagram> UdpSocket::Receive()
{
	sockaddr_in from{};
	socklen_t size = sizeof(from);
	const ssize_t count =
	    ::recvfrom(m_File, m_Received.data(), m_Received.size(), MSG_TRUNC, reinterpret_cast<sockaddr*>(&from), &size);
	if (count < 0 && errno == EAGAIN)
	{
		return std::nullopt;
	}
	const bool isWhole = count > 0 && static_cast<std::size_t>(count) <= m_Received.size();
	return Datagram{ToEndPoint(from), {m_Received.data(), isWhole ? static_cast<std::size_t>(count) : 0}};
}

void UdpSocket::CollectErrors()
{
	constexpr int YES = 1;
	setsockopt(m_File, IPPROTO_IP, IP_RECVERR, &YES, sizeof(YES));
}

bool UdpSocket::TakeRefusal()
{
	bool isRefused = false;
	char byte = 0;
	iovec part{&byte, sizeof(byte)};
	alignas(cmsghdr) char notes[256];
	msghdr message{};
	message.msg_iov = &part;
	message.msg_iovlen = 1;
	const auto receive = [&] {
		message.msg_control = notes;
		message.msg_controllen = sizeof(notes);
		return ::recvmsg(m_File, &message, MSG_ERRQUEUE);
	};
	while (receive() >= 0)
	{
		for (cmsghdr* note = CMSG_FIRSTHDR(&message); note != nullptr; note = CMSG_NXTHDR(&message, note))
		{
			const bool isError = note->cmsg_level == IPPROTO_IP && note->cmsg_type == IP_RECVERR;
			isRefused =
			    isRefused ||
			    (isError && reinterpret_cast<const sock_extended_err*>(CMSG_DATA(note))->ee_errno == ECONNREFUSED);
		}
	}
	return isRefused;
}

} // namespace engine
