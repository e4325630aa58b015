#pragma once

#include "service/Clock.h"
#include "service/http/AcceptQueue.h"

#include <unordered_set>
#include <vector>

struct MHD_Connection;
struct MHD_Daemon;

namespace service
{

// The lines that are open to callers, and the wait for what comes in on them.
//
// While a TLS handshake does not go on, the HTTP library tries it again without a pause, and never gives it up. So it
// does not see a line on which nobody has asked for anything yet, except when something has come in there; and whoever
// takes too long for his first question loses his line.
class HttpConnections
{
public:
	static constexpr Milliseconds FIRST_REQUEST_TIMEOUT = AcceptQueue::FIRST_DATA_TIMEOUT;

	HttpConnections(unsigned inMost, unsigned inMostOfOneHome);
	~HttpConnections();
	HttpConnections(const HttpConnections&) = delete;
	HttpConnections& operator=(const HttpConnections&) = delete;

	// Before the first turn; from then on callers come by the entrance. Only secure lines have handshakes.
	void Watch(MHD_Daemon* inDaemon, bool inIsSecure);

	struct HttpConnection;
	// Of a caller whom the library has taken; newer versions do so only in their next turn.
	HttpConnection* Open(MHD_Connection* inConnection);
	void HandleQuestion(HttpConnection* outConnection);
	void Close(HttpConnection* inLine);

	// Until the library has something to do, but no longer than that.
	void Wait(int inMilliseconds);
	// After it has done all it could.
	void Rest();
	// The library cannot end while it does not see all lines.
	void WakeAll();

private:
	void Sleep(HttpConnection& outConnection);
	void Wake(HttpConnection& outConnection);
	void ExpireInactive();

	AcceptQueue m_AcceptQueue;
	MHD_Daemon* m_Daemon = nullptr;
	bool m_IsSecure = false;
	int m_Waits = -1; // the kernel's list of what may wake us
	std::unordered_set<HttpConnection*> m_Newcomers;
	std::vector<HttpConnection*> m_Awake; // of these
	Milliseconds m_NextLook = 0;
};

} // namespace service
