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

// The cards of one screen, filled as the server tells what the player's side-mates play. Each of them has one card, and
// keeps it; who comes when all are taken waits until somebody leaves.
class TeamCards
{
public:
	template <class T>
	void SetCards(const std::vector<engine::Ref<T>>& inCards)
	{
		m_State->Cards.assign(inCards.begin(), inCards.end());
	}

	// Runs on a component that lives as long as the cards. They may not be on the screen yet.
	void Show(engine::Component& outHost, const ChosenBuildToken& inToken);

private:
	struct State
	{
		std::vector<engine::Ref<ITeamPlayerHUD>> Cards;
		std::map<std::string, int> Orders; // how often each player was heard of; only the latest news counts

		ITeamPlayerHUD* CardOf(const std::string& inPlayFabID) const;
		ITeamPlayerHUD* EmptyCard() const;
	};

	static engine::Task ShowChosenBuild(std::shared_ptr<State> ioState,
	                                    std::shared_ptr<const ChosenBuildToken> inToken);

	std::shared_ptr<State> m_State = std::make_shared<State>();
};
