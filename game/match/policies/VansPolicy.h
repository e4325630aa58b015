#pragma once

#include "engine/core/Subscriptions.h"
#include "game/match/policies/GameModePolicy.h"

#include <vector>

class Van;

// Selects one of the level's vans for each round.
class VansPolicy final : public GameModePolicy
{
public:
	explicit VansPolicy(engine::Component& outOwner);
	void Release() override;

	const std::vector<engine::Ref<Van>>& ChosenVans() const { return m_ChosenVans; }

	// On the server: selects a random van.
	void PrepareForRound();
	// On a client: follows the vans' states.
	void PrepareChosenVansClient();

	// --- Not called yet ---
	const std::vector<engine::Ref<Van>>& Vans() const { return m_Vans; }

private:
	void Restart();
	void ChooseVan();
	void PrepareVans();
	void OnVanStateChanged(Van& inVan);

	std::vector<engine::Ref<Van>> m_Vans;
	std::vector<engine::Ref<Van>> m_ChosenVans;
	engine::Subscriptions m_VanSubscriptions;
};
