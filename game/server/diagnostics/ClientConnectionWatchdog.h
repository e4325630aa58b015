#pragma once

#include "engine/core/Event.h"
#include "game/core/scene/ComponentSingleton.h"

// On a client: detects when no data flows to or from the server.
class ClientConnectionWatchdog final : public Singletons::ComponentSingleton<ClientConnectionWatchdog>
{
public:
	// Raised in every second without traffic in one direction.
	engine::Event<> OnConnectionProblem;

	bool IsConnectionOk() const { return IsConnectionIngcomingOk() && IsConnectionOutgoingOk(); }
	bool IsConnectionIngcomingOk() const { return m_LatestIn > 0; }
	bool IsConnectionOutgoingOk() const { return m_LatestOut > 0; }

	void HandleStarted() override;
	void HandleUpdate() override;

private:
	// Bits in the last second.
	int m_LatestIn = 0;
	int m_LatestOut = 0;
	double m_LatestMeasurementTimestamp = -1.0; // -1: never
};
