#pragma once

#include "engine/core/Component.h"

// Lets friends see the player online, and keeps what he sees of them up to date, as long as its scene is loaded.
class AutoSendIsConnected final : public engine::Component
{
public:
	void HandleStarted() override;

private:
	static engine::Task StayPresent();
	static engine::Task AskForRequests();
};
