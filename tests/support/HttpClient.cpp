#include "tests/support/HttpClient.h"

#include <arpa/inet.h>
#include <cstdlib>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <sys/time.h>
#include <unistd.h>

void HttpClient::Close()
{
	if (m_Socket >= 0)
	{
		close(m_Socket);
	}
	m_Socket = -1;
	m_Received.clear();
}

bool HttpClient::Open()
{
	if (m_Socket >= 0)
	{
		return true;
	}
	m_Socket = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
	const timeval patience{20, 0};
	setsockopt(m_Socket, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof(patience));
	const int isQuick = 1;
	setsockopt(m_Socket, IPPROTO_TCP, TCP_NODELAY, &isQuick, sizeof(isQuick));
	sockaddr_in address{};
	address.sin_family = AF_INET;
	address.sin_addr.s_addr = htonl(m_Address);
	bind(m_Socket, reinterpret_cast<const sockaddr*>(&address), sizeof(address));
	address.sin_port = htons(static_cast<std::uint16_t>(m_Port));
	address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
	if (connect(m_Socket, reinterpret_cast<const sockaddr*>(&address), sizeof(address)) != 0)
	{
		Close();
		return false;
	}
	return true;
}

bool HttpClient::Send(std::string_view inBytes)
{
	if (!Open())
	{
		return false;
	}
	while (!inBytes.empty())
	{
		const ssize_t sent = send(m_Socket, inBytes.data(), inBytes.size(), MSG_NOSIGNAL);
		if (sent <= 0)
		{
			return false;
		}
		inBytes.remove_prefix(static_cast<std::size_t>(sent));
	}
	return true;
}

bool HttpClient::ReceiveMore()
{
	char buffer[16384];
	const ssize_t size = m_Socket >= 0 ? recv(m_Socket, buffer, sizeof(buffer), 0) : 0;
	if (size <= 0)
	{
		Close();
		return false;
	}
	m_Received.append(buffer, static_cast<std::size_t>(size));
	return true;
}

HttpClient::Answer HttpClient::Receive()
{
	std::size_t end = std::string::npos;
	while ((end = m_Received.find("\r\n\r\n")) == std::string::npos)
	{
		if (!ReceiveMore())
		{
			return {};
		}
	}
	constexpr std::string_view LENGTH = "Content-Length: ";
	const std::size_t start = m_Received.find(LENGTH);
	const std::size_t length = start < end ? std::strtoul(m_Received.c_str() + start + LENGTH.size(), nullptr, 10) : 0;
	end += 4;
	while (m_Received.size() < end + length)
	{
		if (!ReceiveMore())
		{
			return {};
		}
	}
	Answer answer{std::atoi(m_Received.c_str() + sizeof("HTTP/1.1")), m_Received.substr(end, length)};
	m_Received.erase(0, end + length);
	return answer;
}

HttpClient::Answer HttpClient::Ask(std::string_view inMethod, std::string_view inPath, std::string_view inHeaders,
                                   std::string_view inBody)
{
	std::string request;
	request.append(inMethod).append(" ").append(inPath).append(" HTTP/1.1\r\nHost: localhost\r\n");
	request.append(inHeaders).append("Content-Length: ").append(std::to_string(inBody.size())).append("\r\n\r\n");
	request.append(inBody);
	return Send(request) ? Receive() : Answer{};
}
