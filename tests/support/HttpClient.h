#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Blocking HTTP client with one connection to a service on this machine. Can also send malformed requests.
class HttpClient
{
public:
	struct Answer
	{
		int Status = 0; // 0 after a closed connection or a timeout
		std::string Body;
	};

	// There are many loopback addresses, from 127.0.0.1 on. To a service, each one is another client.
	explicit HttpClient(int inPort, std::uint32_t inAddress = 0x7F000001) : m_Port(inPort), m_Address(inAddress) {}
	~HttpClient() { Close(); }
	HttpClient(const HttpClient&) = delete;
	HttpClient& operator=(const HttpClient&) = delete;

	// Sends a request and returns the response. Opens the connection if necessary. Each header must end with a line
	// break.
	Answer Ask(std::string_view inMethod, std::string_view inPath, std::string_view inHeaders, std::string_view inBody);
	// Sends raw bytes.
	bool Send(std::string_view inBytes);
	Answer Receive();
	void Close();

private:
	bool Open();
	bool ReceiveMore();

	int m_Port;
	std::uint32_t m_Address;
	int m_Socket = -1;
	std::string m_Received;
};
