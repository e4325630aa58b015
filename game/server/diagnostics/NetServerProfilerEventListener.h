#pragma once

#include "game/net/schema/EventListeners.h"

// Profiling: the durations of the server's frame phases, as sent to the clients.
class NetServerProfilerEventListener final : public GlobalEventListener
{
public:
	// Milliseconds.
	struct Values
	{
		float UpdateMin = 0.0f;
		float UpdateMax = 0.0f;
		float FixedUpdateMin = 0.0f;
		float FixedUpdateMax = 0.0f;
		float LateUpdateMin = 0.0f;
		float LateUpdateMax = 0.0f;
		float CameraUpdateMin = 0.0f;
		float CameraUpdateMax = 0.0f;
	};

	const Values& Latest() const { return m_Latest; }
	// Game time at which the latest values arrived; -1 before the first.
	double LastUpdateTimestamp() const { return m_LastUpdateTimestamp; }

	static void SendServerProfilingEvent(const Values& inValues);

	void OnEvent(G_ServerProfilerEvent& inEvent) override;

private:
	Values m_Latest;
	double m_LastUpdateTimestamp = -1.0;
};
