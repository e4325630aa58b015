#pragma once

#include "game/net/schema/EventListeners.h"

// Tells the network layer the token classes, at every start. The layer itself creates this listener.
class TokenRegister final : public GlobalEventListener
{
public:
	void StartBegin() override;
};
