#pragma once

#include "engine/core/Event.h"
#include "game/core/scene/ComponentSingleton.h"

#include <map>

struct ClientHolder;

// The traffic of a connection in its last second.
struct ConnectionInOutInfo
{
	int BitsIn = 0;
	int BitsOut = 0;
	bool ZeroBitsInLastNSeconds = false; // no traffic in one direction, not logged yet
};

// On the server: detects clients whose connection has no traffic. They can't respawn until it recovers.
class ServerConnectionWatchdog final : public Singletons::ComponentSingleton<ServerConnectionWatchdog>
{
public:
	static constexpr int ErrorState = -1;

	// Raised in every second without traffic in one direction.
	engine::Event<ClientHolder&> OnConnectionProblem;

	// Also false for an unknown client.
	bool IsClientConnectionOk(const ClientHolder& inClient) const;
	// Bits per second, not packets; `ErrorState` for an unknown client.
	int GetIncomingPacketsForLatestSecond(const ClientHolder& inClient) const;
	int GetOutgoingPacketsForLatestSecond(const ClientHolder& inClient) const;

	void OnClientJoined(ClientHolder& inClient);
	void OnClientLeaved(ClientHolder& inClient);

	void HandleStarted() override;
	void HandleUpdate() override;

private:
	engine::Task WatchRoster();
	void Measure();
	void LogSilence();

	std::map<ClientHolder*, ConnectionInOutInfo> m_Stats;
	double m_LatestMeasurementTimestamp = -1.0; // -1: never
	double m_LatestLoggingTimestamp = -1.0;
};
