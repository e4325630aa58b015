#pragma once

#include "game/net/schema/EventListeners.h"

// How long the server's frames and physics steps take, as the server tells its clients.
class NetServerStatusEventListener final : public GlobalEventListener
{
public:
	// Milliseconds, but for the count of physics steps before a frame.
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
	// Game time at which they came; -1 before any.
	double LastUpdateTimestamp() const { return m_LastUpdateTimestamp; }

	static void SendServerStatusEvent(const Values& inValues);

	void OnEvent(G_ServerStatusEvent& inEvent) override;

private:
	Values m_Latest;
	double m_LastUpdateTimestamp = -1.0;
};
