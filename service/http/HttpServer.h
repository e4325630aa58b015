#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct MHD_Connection;
struct MHD_Daemon;

namespace service
{

class HttpConnections;

// A complete request. All of it is untrusted.
struct HttpRequest
{
	std::string_view Method;
	std::string_view Path;
	std::string_view Body;
	std::function<std::string_view(const char*)> Header; // by name; empty if it is missing
	// The client's subnet, see SubnetOf, also behind a reverse proxy on this machine. Empty for this machine.
	std::string ClientAddress = {};
};

struct HttpResponse
{
	int Status = 200;
	// Shared, so that a response for many clients is in memory only once.
	std::shared_ptr<const std::string> Body;
	const char* ContentType = "application/json";
};

// Single-threaded HTTP server (HTTPS) for thousands of clients: all work is done in its event loop, `Turn`. Requests
// that are too large, malformed or incomplete never reach the handler, and no subnet can take all connections.
class HttpServer
{
public:
	struct Settings
	{
		int Port = 0; // 0 takes a free one
		// TLS certificate and key as PEM texts. Without them, only this machine is served, over plain HTTP.
		std::string Certificate;
		std::string Key;
		unsigned MaxConnections = 60000; // fewer if the system limits open files
	};
	using Handler = std::function<HttpResponse(const HttpRequest&)>;
	// Called after each request. Returns whether the response has to wait for `Release`.
	using MustWait = std::function<bool()>;

	static constexpr std::size_t MAX_BODY_SIZE = 64 * 1024;
	static constexpr unsigned IDLE_SECONDS = 75;

	// Throws if the server can't start.
	HttpServer(const Settings& inSettings, Handler inHandler, MustWait inMustWait);
	~HttpServer();
	HttpServer(const HttpServer&) = delete;
	HttpServer& operator=(const HttpServer&) = delete;

	int Port() const;
	// One iteration of the event loop: waits for events, at most for this time, and handles them.
	void Turn(int inMilliseconds);
	// Sends the waiting responses, or inInstead in place of each.
	void Release(const HttpResponse* inInstead = nullptr);

private:
	struct Exchange;
	friend struct HttpCallbacks;

	std::string m_Complaint; // the library's first error message
	MHD_Daemon* m_Daemon = nullptr;
	Handler m_Handler;
	MustWait m_MustWait;
	std::unique_ptr<HttpConnections> m_Connections;
	std::vector<Exchange*> m_Waiting;
	bool m_HasReleased = false;
};

} // namespace service
