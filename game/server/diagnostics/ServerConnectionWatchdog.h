#pragma once

#include "engine/core/Event.h"
#include "game/core/scene/ComponentSingleton.h"

#include <map>

struct ClientHolder;

// What flowed over a connection in its latest second.
struct ConnectionInOutInfo
{
	int BitsIn = 0;
	int BitsOut = 0;
	bool ZeroBitsInLastNSeconds = false; // nothing in one direction, and the log doesn't say so yet
};

// On the server: notices clients whose connection has gone quiet. Nobody returns to life while his has.
class ServerConnectionWatchdog final : public Singletons::ComponentSingleton<ServerConnectionWatchdog>
{
public:
	static constexpr int ErrorState = -1;

	// In every second in which a direction is silent.
	engine::Event<ClientHolder&> OnConnectionProblem;

	// False also for somebody unknown.
	bool IsClientConnectionOk(const ClientHolder& inClient) const;
	// Bits a second, or `ErrorState` for somebody unknown.
	int GetIncomingPacketsForLatestSecond(const ClientHolder& inClient) const;
	int GetOutgoingPacketsForLatestSecond(const ClientHolder& inClient) const;

	void OnClientJoined(ClientHolder& inClient);
	void OnClientLeaved(ClientHolder& inClient);

	void HandleStarted() override;
	void HandleUpdate() override;
	void HandleDestroyed() override;

private:
	engine::Task WatchRoster();
	void Measure();
	void LogSilence();

	std::map<ClientHolder*, ConnectionInOutInfo> m_Stats;
	double m_LatestMeasurementTimestamp = -1.0; // -1: never
	double m_LatestLoggingTimestamp = -1.0;
};
