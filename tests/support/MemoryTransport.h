#pragma once

#include "engine/net/Transport.h"

#include <cstdint>
#include <deque>
#include <span>
#include <vector>

// In-memory transport between a session and the test, which plays the other end as peer 0.
class MemoryTransport final : public engine::Transport
{
public:
	// The packets in both directions, for the test. Must outlive the session.
	struct Line
	{
		std::deque<engine::TransportEvent> ToSession;
		std::vector<std::vector<std::uint8_t>> FromSession;
		bool IsClosed = false; // by the session

		void Connect();
		void Deliver(std::vector<std::uint8_t> inBytes);
	};

	explicit MemoryTransport(Line& outLine) : m_Line(outLine) {}

	std::optional<engine::TransportEvent> Poll() override;
	void Connect(const engine::EndPoint&) override { m_Line.Connect(); }
	void Send(int, std::span<const std::uint8_t> inBytes) override
	{
		m_Line.FromSession.emplace_back(inBytes.begin(), inBytes.end());
	}
	void Disconnect(int) override { m_Line.IsClosed = true; }
	void SetIsLoading(bool) override {}
	std::string ChannelBinding(int) const override { return "channel"; }
	engine::EndPoint LocalEndPoint() const override { return {}; }
	std::uint64_t BytesSent() const override { return 0; }

private:
	Line& m_Line;
};
