#pragma once

#include "game/net/schema/EventListeners.h"

// Measures a client's ping (round-trip time): it sends a number to the server every half second, and the server sends
// it back.
class NetPingEventListener final : public GlobalEventListener
{
public:
	// Milliseconds.
	float Ping() const { return m_Ping; }

	static void SendPingServerEvent(int inSequenceNumber, engine::Connection* inConnection);

	void HandleStarted() override;
	void OnEvent(PS_PingServerEvent& inEvent) override;

	// --- Not called yet ---
	// The last response belonged to an older ping.
	bool IsOutOfSequence() const { return m_IsOutOfSequence; }

private:
	engine::Task ClientPing();

	int m_SequenceNumber = 0;
	double m_SendTime = 0.0;
	float m_Ping = 0.0f;
	bool m_IsOutOfSequence = false;
};
