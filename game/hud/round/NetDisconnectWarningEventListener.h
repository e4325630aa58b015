#pragma once

#include "game/net/schema/EventListeners.h"

class DisconnectWarningHUD;

// Passes the server's warning for idle players on to the display.
class NetDisconnectWarningEventListener final : public GlobalEventListener
{
public:
	// Enters and leaves by itself.
	static inline DisconnectWarningHUD* DisconnectWarningHud = nullptr;

	void OnEvent(NetDisconnectWarningEvent& inEvent) override;
};
