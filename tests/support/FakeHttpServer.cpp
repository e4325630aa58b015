#include "tests/support/FakeHttpServer.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cctype>

namespace
{

std::string ReadRequestText(int inVisitor)
{
	std::string text;
	std::size_t end = std::string::npos;
	char part[4096];
	for (ssize_t size = 0; end == std::string::npos && (size = recv(inVisitor, part, sizeof(part), 0)) > 0;)
	{
		text.append(part, static_cast<std::size_t>(size));
		end = text.find("\r\n\r\n");
	}
	const std::size_t length = text.find("ontent-Length: ");
	const std::size_t wanted = length < end ? end + 4 + std::stoul(text.substr(length + 15)) : 0;
	for (ssize_t size = 0; text.size() < wanted && (size = recv(inVisitor, part, sizeof(part), 0)) > 0;)
	{
		text.append(part, static_cast<std::size_t>(size));
	}
	return text;
}

} // namespace

std::string FakeHttpServer::Request::Header(const std::string& inName) const
{
	const std::size_t start = Head.find("\r\n" + inName + ": ");
	if (start == std::string::npos)
	{
		return {};
	}
	const std::size_t value = start + inName.size() + 4;
	return Head.substr(value, Head.find("\r\n", value) - value);
}

FakeHttpServer::FakeHttpServer(Handler inHandler)
    : m_Handler(std::move(inHandler)), m_Listener(socket(AF_INET, SOCK_STREAM, 0))
{
	sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
	socklen_t size = sizeof(address);
	bind(m_Listener, reinterpret_cast<sockaddr*>(&address), size);
	listen(m_Listener, 20);
	getsockname(m_Listener, reinterpret_cast<sockaddr*>(&address), &size);
	m_Port = ntohs(address.sin_port);
	m_Thread = std::thread([this] { Serve(); });
}

FakeHttpServer::~FakeHttpServer()
{
	shutdown(m_Listener, SHUT_RDWR); // wakes the thread
	m_Thread.join();
	close(m_Listener);
}

std::vector<FakeHttpServer::Request> FakeHttpServer::Requests() const
{
	const std::lock_guard lock(m_Mutex);
	return m_Requests;
}

void FakeHttpServer::Serve()
{
	for (int visitor = 0; (visitor = accept(m_Listener, nullptr, nullptr)) >= 0; close(visitor))
	{
		const std::string text = ReadRequestText(visitor);
		const std::size_t end = text.find("\r\n\r\n");
		if (end == std::string::npos)
		{
			continue;
		}
		Request request{text.substr(0, text.find("\r\n")), text.substr(0, end + 2), text.substr(end + 4)};
		bool isName = true; // up to the line's colon
		for (char& letter : request.Head)
		{
			isName = letter == '\n' || (isName && letter != ':');
			letter = isName ? static_cast<char>(std::tolower(static_cast<unsigned char>(letter))) : letter;
		}
		{
			const std::lock_guard lock(m_Mutex);
			m_Requests.push_back(request);
		}
		const Reply reply = m_Handler(request);
		if (!reply.IsLost)
		{
			const std::string answer =
			    "HTTP/1.1 " + std::to_string(reply.Status) +
			    " Fine\r\nConnection: close\r\nContent-Length: " + std::to_string(reply.Body.size()) + "\r\n\r\n" +
			    reply.Body;
			send(visitor, answer.data(), answer.size(), MSG_NOSIGNAL);
		}
	}
}
