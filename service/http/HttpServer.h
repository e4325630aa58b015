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

// One request, complete. Everything in it came from outside.
struct HttpRequest
{
	std::string_view Method;
	std::string_view Path;
	std::string_view Body;
	std::function<std::string_view(const char*)> Header; // by its name; empty when there is none
	// The caller's network address, without what he can choose of it himself; empty for this machine.
	std::string ClientAddress = {};
};

struct HttpResponse
{
	int Status = 200;
	// Shared, so that what many ask for lies in memory once.
	std::shared_ptr<const std::string> Body;
	const char* ContentType = "application/json";
};

// Speaks HTTP with thousands of callers on the one thread that calls `Turn`. Requests that are too large, malformed or
// half sent never reach the handler, and no home takes all the places.
class HttpServer
{
public:
	struct Settings
	{
		int Port = 0; // 0 takes a free one
		// As PEM texts. Without them only this machine is served, in plain HTTP.
		std::string Certificate;
		std::string Key;
		unsigned MaxConnections = 60000; // fewer where the system does not allow so many files
	};
	using Handler = std::function<HttpResponse(const HttpRequest&)>;
	// After each answer: whether it has to wait for `Release`.
	using MustWait = std::function<bool()>;

	static constexpr std::size_t MAX_BODY_SIZE = 64 * 1024;
	static constexpr unsigned IDLE_SECONDS = 75;

	// Throws when it cannot serve there.
	HttpServer(const Settings& inSettings, Handler inHandler, MustWait inMustWait);
	~HttpServer();
	HttpServer(const HttpServer&) = delete;
	HttpServer& operator=(const HttpServer&) = delete;

	int Port() const;
	// Waits at most so long for something to do, and does it.
	void Turn(int inMilliseconds);
	// Lets the waiting answers go; given one, all of them become it.
	void Release(const HttpResponse* inInstead = nullptr);

private:
	struct Exchange;
	friend struct HttpCallbacks;

	std::string m_Complaint; // the library's first
	MHD_Daemon* m_Daemon = nullptr;
	Handler m_Handler;
	MustWait m_MustWait;
	std::unique_ptr<HttpConnections> m_Connections;
	std::vector<Exchange*> m_Waiting;
	bool m_HasReleased = false;
};

} // namespace service
