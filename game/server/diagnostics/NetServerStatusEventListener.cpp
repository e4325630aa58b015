#include "game/server/diagnostics/NetServerStatusEventListener.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Time.h"
#include "engine/net/Network.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/net/schema/ConnectionEvents.h"

namespace
{

const engine::Registration<NetServerStatusEventListener>
    NET_SERVER_STATUS_EVENT_LISTENER_REGISTRATION("NetServerStatusEventListener");

} // namespace

void NetServerStatusEventListener::SendServerStatusEvent(const Values& inValues)
{
	if (NetworkingUtilities::IsMultiplayerRunning())
	{
		const auto event =
		    G_ServerStatusEvent::Create(engine::EventTargets::AllClients, engine::Reliability::Unreliable);
		event->SetFixedMin(inValues.FixedMin);
		event->SetFixedMax(inValues.FixedMax);
		event->SetFixedBeforeUpdate(inValues.FixedBeforeUpdate);
		event->SetUpdateMin(inValues.UpdateMin);
		event->SetUpdateMax(inValues.UpdateMax);
		event->SetUpdateAverage(inValues.UpdateAverage);
		engine::Network::Send(event);
	}
}

void NetServerStatusEventListener::OnEvent(G_ServerStatusEvent& inEvent)
{
	m_Latest = {inEvent.FixedMin(),  inEvent.FixedMax(),  inEvent.FixedBeforeUpdate(),
	            inEvent.UpdateMin(), inEvent.UpdateMax(), inEvent.UpdateAverage()};
	m_LastUpdateTimestamp = engine::Time::Now();
}
