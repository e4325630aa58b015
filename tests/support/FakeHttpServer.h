#pragma once

#include <functional>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

// HTTP server on this machine that responds as the test defines. One request per connection.
class FakeHttpServer
{
public:
	struct Request
	{
		std::string Line; // "POST /v1/title/call/GetTime HTTP/1.1"
		std::string Head; // header names in lower case
		std::string Body;

		std::string Header(const std::string& inName) const; // inName in lower case
	};
	struct Reply
	{
		int Status = 200;
		std::string Body = "{}";
		bool IsLost = false; // closes the connection instead of responding
	};
	using Handler = std::function<Reply(const Request&)>; // runs in the server's thread

	explicit FakeHttpServer(Handler inHandler);
	~FakeHttpServer();

	std::string Address() const { return "http://127.0.0.1:" + std::to_string(m_Port); }
	std::vector<Request> Requests() const;

private:
	void Serve();

	Handler m_Handler;
	int m_Listener = -1;
	int m_Port = 0;
	mutable std::mutex m_Mutex;
	std::vector<Request> m_Requests;
	std::thread m_Thread;
};
