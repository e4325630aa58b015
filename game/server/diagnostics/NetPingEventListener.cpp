#include "game/server/diagnostics/NetPingEventListener.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Time.h"
#include "engine/net/Connection.h"
#include "engine/net/Network.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/net/schema/ConnectionEvents.h"

#include <functional>

namespace
{

const engine::Registration<NetPingEventListener> NET_PING_EVENT_LISTENER_REGISTRATION("NetPingEventListener");

constexpr double WAIT_TIME = 0.5;
constexpr double SECONDS_TO_MS = 1000.0;

} // namespace

void NetPingEventListener::SendPingServerEvent(int inSequenceNumber, engine::Connection* inConnection)
{
	if (NetworkingUtilities::IsMultiplayerRunning())
	{
		const auto ping = PS_PingServerEvent::Create(inConnection, engine::Reliability::Unreliable);
		ping->SetSequenceNumber(inSequenceNumber);
		engine::Network::Send(ping);
	}
}

void NetPingEventListener::HandleStarted()
{
	if (!engine::Network::IsServer())
	{
		StartTask(ClientPing());
	}
}

engine::Task NetPingEventListener::ClientPing()
{
	const std::function<bool()> isConnected = [] { return engine::Network::IsConnected(); };
	engine::Until connected(isConnected);
	co_await connected;
	while (engine::Network::IsConnected())
	{
		++m_SequenceNumber;
		m_SendTime = engine::Time::Now();
		SendPingServerEvent(m_SequenceNumber, engine::Network::Server());
		co_await engine::Seconds(WAIT_TIME);
	}
}

void NetPingEventListener::OnEvent(PS_PingServerEvent& inEvent)
{
	if (NetworkingUtilities::HasAuthority())
	{
		SendPingServerEvent(inEvent.SequenceNumber(), inEvent.RaisedBy());
		return;
	}
	const double pingsSince = static_cast<double>(m_SequenceNumber) - inEvent.SequenceNumber();
	m_Ping = static_cast<float>((engine::Time::Now() - m_SendTime + pingsSince * WAIT_TIME) * SECONDS_TO_MS);
	m_IsOutOfSequence = pingsSince != 0.0;
}
