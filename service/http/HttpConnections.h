#pragma once

#include "service/Clock.h"
#include "service/http/AcceptQueue.h"

#include <unordered_set>
#include <vector>

struct MHD_Connection;
struct MHD_Daemon;

namespace service
{

// Open connections of the HTTP server, and the wait for events on them.
//
// During an unfinished TLS handshake, the HTTP library retries in a busy loop and never times out. So a connection
// without a request is suspended until data arrive, and closed if its first request takes too long.
class HttpConnections
{
public:
	static constexpr Milliseconds FIRST_REQUEST_TIMEOUT = AcceptQueue::FIRST_DATA_TIMEOUT;

	HttpConnections(unsigned inMost, unsigned inMaxPerSubnet);
	~HttpConnections();
	HttpConnections(const HttpConnections&) = delete;
	HttpConnections& operator=(const HttpConnections&) = delete;

	// Call it before the first iteration. From then on, new connections come through the AcceptQueue. Only secure ones
	// have handshakes.
	void Watch(MHD_Daemon* inDaemon, bool inIsSecure);

	struct HttpConnection;
	// Call it when the library has taken a connection. Newer versions do so only in their next iteration.
	HttpConnection* Open(MHD_Connection* inConnection);
	void HandleQuestion(HttpConnection* outConnection);
	void Close(HttpConnection* inLine);

	// Waits until the library has something to do, but not longer than this.
	void Wait(int inMilliseconds);
	// Suspends connections without a request. Call it after the library has handled all events.
	void Rest();
	// Resumes all connections, because the library can't stop while some are suspended.
	void WakeAll();

private:
	void Sleep(HttpConnection& outConnection);
	void Wake(HttpConnection& outConnection);
	void ExpireInactive();

	AcceptQueue m_AcceptQueue;
	MHD_Daemon* m_Daemon = nullptr;
	bool m_IsSecure = false;
	int m_Epoll = -1; // epoll descriptor
	std::unordered_set<HttpConnection*> m_Newcomers;
	std::vector<HttpConnection*> m_Awake; // of these, not suspended
	Milliseconds m_NextLook = 0;
};

} // namespace service
