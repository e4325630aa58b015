#pragma once

#include "service/Clock.h"
#include "service/http/Entrance.h"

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
class Lines
{
public:
	static constexpr Milliseconds TIME_TO_ASK = Entrance::TIME_TO_SPEAK;

	Lines(unsigned inMost, unsigned inMostOfOneHome);
	~Lines();
	Lines(const Lines&) = delete;
	Lines& operator=(const Lines&) = delete;

	// Before the first turn; from then on callers come by the entrance. Only secure lines have handshakes.
	void Watch(MHD_Daemon* inDaemon, bool inIsSecure);

	struct Line;
	// Of a caller whom the library has taken; newer versions do so only in their next turn.
	Line* Open(MHD_Connection* inConnection);
	void HandleQuestion(Line* outLine);
	void Close(Line* inLine);

	// Until the library has something to do, but no longer than that.
	void Wait(int inMilliseconds);
	// After it has done all it could.
	void Rest();
	// The library cannot end while it does not see all lines.
	void WakeAll();

private:
	void Sleep(Line& outLine);
	void Wake(Line& outLine);
	void EndTheSilent();

	Entrance m_Entrance;
	MHD_Daemon* m_Daemon = nullptr;
	bool m_IsSecure = false;
	int m_Waits = -1; // the kernel's list of what may wake us
	std::unordered_set<Line*> m_Newcomers;
	std::vector<Line*> m_Awake; // of these
	Milliseconds m_NextLook = 0;
};

} // namespace service
