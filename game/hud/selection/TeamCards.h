#pragma once

#include "engine/core/Task.h"
#include "game/hud/selection/ITeamPlayerHUD.h"

#include <map>
#include <memory>
#include <vector>

namespace engine
{
class Component;
}
struct ChosenBuildToken;

// The cards of one screen, which show the builds of the player's teammates as the server reports them. Each teammate
// keeps their card. If all cards are taken, new teammates wait until another one leaves.
class TeamCards
{
public:
	template <class T>
	void SetCards(const std::vector<engine::Ref<T>>& inCards)
	{
		m_State->Cards.assign(inCards.begin(), inCards.end());
	}

	// Call it when a selection begins, because the cards may still show the teammates of the last round.
	void Clear();
	// Waits until the cards are on the screen. The task runs on outHost, which must live as long as they do.
	void Show(engine::Component& outHost, const ChosenBuildToken& inToken);

private:
	struct State
	{
		std::vector<engine::Ref<ITeamPlayerHUD>> Cards;
		std::map<std::string, int> Orders; // updates per player; only the latest is shown

		ITeamPlayerHUD* CardOf(const std::string& inPlayFabID) const;
		ITeamPlayerHUD* EmptyCard() const;
	};

	static engine::Task ShowChosenBuild(std::shared_ptr<State> ioState,
	                                    std::shared_ptr<const ChosenBuildToken> inToken);

	std::shared_ptr<State> m_State = std::make_shared<State>();
};
