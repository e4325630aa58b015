#pragma once

#include "engine/core/Component.h"

namespace engine
{
class UiNotice;
}

// Whoever left a match without its end may go back, as long as that match is there.
class RejoinGameHandler final : public engine::Component
{
public:
	// Ends when the player has chosen, or there was nothing to choose.
	engine::Task CheckForOldLobbyToRejoin();

	void HandleDestroyed() override;

private:
	engine::Ref<engine::UiNotice> m_Question;
};
