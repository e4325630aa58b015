#include "game/server/diagnostics/NetServerProfilerEventListener.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Time.h"
#include "engine/net/Network.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/net/schema/ConnectionEvents.h"

namespace
{

const engine::Registration<NetServerProfilerEventListener>
    NET_SERVER_PROFILER_EVENT_LISTENER_REGISTRATION("NetServerProfilerEventListener");

} // namespace

void NetServerProfilerEventListener::SendServerProfilingEvent(const Values& inValues)
{
	if (NetworkingUtilities::IsMultiplayerRunning())
	{
		const auto event =
		    G_ServerProfilerEvent::Create(engine::EventTargets::AllClients, engine::Reliability::Unreliable);
		event->SetUpdateMin(inValues.UpdateMin);
		event->SetUpdateMax(inValues.UpdateMax);
		event->SetFixedUpdateMin(inValues.FixedUpdateMin);
		event->SetFixedUpdateMax(inValues.FixedUpdateMax);
		event->SetLateUpdateMin(inValues.LateUpdateMin);
		event->SetLateUpdateMax(inValues.LateUpdateMax);
		event->SetCameraUpdateMin(inValues.CameraUpdateMin);
		event->SetCameraUpdateMax(inValues.CameraUpdateMax);
		engine::Network::Send(event);
	}
}

void NetServerProfilerEventListener::OnEvent(G_ServerProfilerEvent& inEvent)
{
	m_Latest = {inEvent.UpdateMin(),     inEvent.UpdateMax(),     inEvent.FixedUpdateMin(),  inEvent.FixedUpdateMax(),
	            inEvent.LateUpdateMin(), inEvent.LateUpdateMax(), inEvent.CameraUpdateMin(), inEvent.CameraUpdateMax()};
	m_LastUpdateTimestamp = engine::Time::Now();
}
