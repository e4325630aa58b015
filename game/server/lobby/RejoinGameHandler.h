#pragma once

#include "engine/core/Component.h"

#include <memory>
#include <string>

namespace engine
{
class UiNotice;
}
struct MatchmakeResult;

// Offers players who left a running match to rejoin it.
class RejoinGameHandler final : public engine::Component
{
public:
	// Ends when the player has chosen, or there is no match to rejoin.
	engine::Task CheckForOldLobbyToRejoin();

	void HandleDestroyed() override;

private:
	// The result has no port if the match can't be joined any more.
	engine::TaskOf<MatchmakeResult> RequestMatch(std::string inLobbyId);
	static void Rejoin(const MatchmakeResult& inMatch);

	engine::Ref<engine::UiNotice> m_Question;
};
