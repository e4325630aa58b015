#pragma once

#include "game/net/schema/EventListeners.h"

// The server's frame times and physics steps, as sent to the clients.
class NetServerStatusEventListener final : public GlobalEventListener
{
public:
	// Milliseconds, except for FixedBeforeUpdate: the number of physics steps before a frame.
	struct Values
	{
		int FixedMin = 0;
		int FixedMax = 0;
		int FixedBeforeUpdate = 0;
		int UpdateMin = 0;
		int UpdateMax = 0;
		int UpdateAverage = 0;
	};

	const Values& Latest() const { return m_Latest; }
	// Game time at which the latest values arrived; -1 before the first.
	double LastUpdateTimestamp() const { return m_LastUpdateTimestamp; }

	static void SendServerStatusEvent(const Values& inValues);

	void OnEvent(G_ServerStatusEvent& inEvent) override;

private:
	Values m_Latest;
	double m_LastUpdateTimestamp = -1.0;
};
