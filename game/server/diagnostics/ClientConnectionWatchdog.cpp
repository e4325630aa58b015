#include "game/server/diagnostics/ClientConnectionWatchdog.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Time.h"
#include "engine/net/Connection.h"
#include "engine/net/Network.h"
#include "game/core/scene/NetworkingUtilities.h"

using engine::Time;

namespace
{

const engine::Registration<ClientConnectionWatchdog>
    CLIENT_CONNECTION_WATCHDOG_REGISTRATION("ClientConnectionWatchdog");

constexpr double MEASUREMENT_INTERVAL = 1.0; // seconds

} // namespace

void ClientConnectionWatchdog::HandleStarted()
{
	if (NetworkingUtilities::IsServer())
	{
		SetEnabled(false);
	}
}

void ClientConnectionWatchdog::HandleUpdate()
{
	const bool isDue =
	    m_LatestMeasurementTimestamp < 0.0 || Time::Now() - m_LatestMeasurementTimestamp >= MEASUREMENT_INTERVAL;
	const engine::Connection* server = engine::Network::Server();
	if (server == nullptr || !isDue)
	{
		return;
	}
	m_LatestMeasurementTimestamp = Time::Now();
	m_LatestIn = server->BitsPerSecondIn();
	m_LatestOut = server->BitsPerSecondOut();
	if (!IsConnectionOk())
	{
		OnConnectionProblem();
	}
}
