#pragma once

#include "engine/core/Component.h"

#include <memory>
#include <string>

namespace engine
{
class UiNotice;
}
struct MatchmakeResult;

// Whoever left a match without its end may go back, as long as that match is there.
class RejoinGameHandler final : public engine::Component
{
public:
	// Ends when the player has chosen, or there was nothing to choose.
	engine::Task CheckForOldLobbyToRejoin();

	void HandleDestroyed() override;

private:
	// Without a port when nobody can go there any more.
	engine::Task AskForMatch(std::string inLobbyId, std::shared_ptr<MatchmakeResult> outMatch);
	static void Rejoin(const MatchmakeResult& inMatch);

	engine::Ref<engine::UiNotice> m_Question;
};
