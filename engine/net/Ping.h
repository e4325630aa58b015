#pragma once

#include "engine/net/EndPoint.h"

namespace engine
{

// ICMP echo request (ping) to a host. Some systems don't allow ordinary programs to send it; then it never completes.
class Ping
{
public:
	// Uses the IPv6 address if there is one. The port is ignored.
	explicit Ping(const EndPoint& inTarget);
	~Ping();
	Ping(const Ping&) = delete;
	Ping& operator=(const Ping&) = delete;

	bool IsDone();

private:
	int m_Socket = -1;
	std::uint8_t m_Answer;
	bool m_IsDone = false;
};

} // namespace engine
