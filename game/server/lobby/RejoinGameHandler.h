#pragma once

#include "engine/core/Component.h"

// Whoever left a match without its end may go back, as long as that match is there.
class RejoinGameHandler final : public engine::Component
{
public:
	// Ends when the player has chosen, or there was nothing to choose.
	engine::Task CheckForOldLobbyToRejoin();
};
