#include "game/server/NetDisconnectWarningEventListener.h"

#include "engine/core/ComponentType.h"
#include "game/hud/DisconnectWarningHUD.h"
#include "game/net/schema/ConnectionEvents.h"

namespace
{

const engine::Registration<NetDisconnectWarningEventListener> REGISTRATION("NetDisconnectWarningEventListener");

} // namespace

void NetDisconnectWarningEventListener::OnEvent(NetDisconnectWarningEvent& inEvent)
{
	if (DisconnectWarningHud != nullptr)
	{
		DisconnectWarningHud->SetActive(inEvent.SetActive());
	}
}
