#include "game/server/diagnostics/ServerConnectionWatchdog.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/net/Connection.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/core/text/Timestamp.h"
#include "game/server/roster/ClientManager.h"

using engine::Time;

namespace
{

const engine::Registration<ServerConnectionWatchdog>
    SERVER_CONNECTION_WATCHDOG_REGISTRATION("ServerConnectionWatchdog");

constexpr double TRAFFIC_INTERVAL = 1.0; // seconds
constexpr int LOGGING_INTERVAL = 10;

} // namespace

void ServerConnectionWatchdog::HandleStarted()
{
	if (!NetworkingUtilities::IsServer())
	{
		SetEnabled(false);
		return;
	}
	StartTask(WatchRoster());
}

engine::Task ServerConnectionWatchdog::WatchRoster()
{
	while (ClientManager::Instance() == nullptr)
	{
		co_await engine::NextFrame();
	}
	ClientManager& roster = *ClientManager::Instance();
	for (ClientHolder* client : roster.GetAllClients())
	{
		OnClientJoined(*client);
	}
	roster.OnClientJoined.Add(this, &ServerConnectionWatchdog::OnClientJoined);
	roster.OnClientLeaved.Add(this, &ServerConnectionWatchdog::OnClientLeaved);
}

void ServerConnectionWatchdog::OnClientJoined(ClientHolder& inClient)
{
	m_Stats.try_emplace(&inClient);
}

void ServerConnectionWatchdog::OnClientLeaved(ClientHolder& inClient)
{
	m_Stats.erase(&inClient);
}

void ServerConnectionWatchdog::HandleUpdate()
{
	const bool isDue =
	    m_LatestMeasurementTimestamp < 0.0 || Time::Now() - m_LatestMeasurementTimestamp >= TRAFFIC_INTERVAL;
	if (NetworkingUtilities::IsServer() && isDue)
	{
		m_LatestMeasurementTimestamp = Time::Now();
		Measure();
		LogSilence();
	}
}

void ServerConnectionWatchdog::Measure()
{
	for (auto& [client, stats] : m_Stats)
	{
		const engine::Connection* connection = client->m_Connection.Get();
		if (connection == nullptr)
		{
			continue;
		}
		stats = {connection->BitsPerSecondIn(), connection->BitsPerSecondOut(), false};
		stats.ZeroBitsInLastNSeconds = stats.BitsIn == 0 || stats.BitsOut == 0;
		if (stats.ZeroBitsInLastNSeconds)
		{
			OnConnectionProblem(*client);
		}
	}
}

void ServerConnectionWatchdog::LogSilence()
{
	if (m_LatestLoggingTimestamp >= 0.0 && Time::Now() - m_LatestLoggingTimestamp <= LOGGING_INTERVAL)
	{
		return;
	}
	for (auto& [client, stats] : m_Stats)
	{
		if (client->m_Connection && stats.ZeroBitsInLastNSeconds)
		{
			engine::Log::Warning(
			    "Client " + client->m_PlayFabID + " had zero incoming or outgoing bits per second in last " +
			    std::to_string(LOGGING_INTERVAL) + " seconds. Time: " + NetStateUtils::GetTimestampAsString());
			stats.ZeroBitsInLastNSeconds = false;
			m_LatestLoggingTimestamp = Time::Now();
		}
	}
}

bool ServerConnectionWatchdog::IsClientConnectionOk(const ClientHolder& inClient) const
{
	return GetIncomingPacketsForLatestSecond(inClient) >= 1 && GetOutgoingPacketsForLatestSecond(inClient) > 0;
}

int ServerConnectionWatchdog::GetIncomingPacketsForLatestSecond(const ClientHolder& inClient) const
{
	const auto found = m_Stats.find(const_cast<ClientHolder*>(&inClient));
	return found != m_Stats.end() ? found->second.BitsIn : ErrorState;
}

int ServerConnectionWatchdog::GetOutgoingPacketsForLatestSecond(const ClientHolder& inClient) const
{
	const auto found = m_Stats.find(const_cast<ClientHolder*>(&inClient));
	return found != m_Stats.end() ? found->second.BitsOut : ErrorState;
}
