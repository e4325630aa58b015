#include "tests/support/MemoryTransport.h"

#include <utility>

void MemoryTransport::Line::Connect()
{
	ToSession.push_back({engine::TransportEvent::Kind::Connected, 0, {}, {}});
}

void MemoryTransport::Line::Deliver(std::vector<std::uint8_t> inBytes)
{
	ToSession.push_back({engine::TransportEvent::Kind::Received, 0, {}, std::move(inBytes)});
}

std::optional<engine::TransportEvent> MemoryTransport::Poll()
{
	if (m_Line.ToSession.empty())
	{
		return std::nullopt;
	}
	engine::TransportEvent event = std::move(m_Line.ToSession.front());
	m_Line.ToSession.pop_front();
	return event;
}
