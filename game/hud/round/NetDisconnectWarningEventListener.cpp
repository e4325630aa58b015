#include "game/hud/round/NetDisconnectWarningEventListener.h"

#include "engine/core/ComponentType.h"
#include "game/hud/round/DisconnectWarningHUD.h"
#include "game/net/schema/ConnectionEvents.h"

namespace
{

const engine::Registration<NetDisconnectWarningEventListener>
    NET_DISCONNECT_WARNING_EVENT_LISTENER_REGISTRATION("NetDisconnectWarningEventListener");

} // namespace

void NetDisconnectWarningEventListener::OnEvent(NetDisconnectWarningEvent& inEvent)
{
	if (DisconnectWarningHud != nullptr)
	{
		DisconnectWarningHud->SetActive(inEvent.SetActive());
	}
}
