#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// A blocking client for one line to a service on this machine; it can also be rude.
class HttpClient
{
public:
	struct Answer
	{
		int Status = 0; // 0 when the line was closed, or stayed silent for too long
		std::string Body;
	};

	// A machine has many loopback addresses, 127.0.0.1 and on: to a service each is another caller.
	explicit HttpClient(int inPort, std::uint32_t inAddress = 0x7F000001) : m_Port(inPort), m_Address(inAddress) {}
	~HttpClient() { Close(); }
	HttpClient(const HttpClient&) = delete;
	HttpClient& operator=(const HttpClient&) = delete;

	// Opens the line when there is none. Headers end with a line break each.
	Answer Ask(std::string_view inMethod, std::string_view inPath, std::string_view inHeaders, std::string_view inBody);
	// Bytes as they are.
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
