#pragma once

#include "game/net/schema/EventListeners.h"

class DisconnectWarningHUD;

// Forwards the server's warning for idle players to the HUD.
class NetDisconnectWarningEventListener final : public GlobalEventListener
{
public:
	// Registers and unregisters itself.
	static inline DisconnectWarningHUD* DisconnectWarningHud = nullptr;

	void OnEvent(NetDisconnectWarningEvent& inEvent) override;
};
