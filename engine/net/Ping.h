#pragma once

#include "engine/net/EndPoint.h"

namespace engine
{

// One question to a machine whether it is there. Some systems let no ordinary program ask; the answer then never comes.
class Ping
{
public:
	// At the newer address where there is one. The port doesn't matter.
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
