#pragma once

#include "game/match/policies/GameModePolicy.h"

#include <vector>

class Drill;
class GameModeBase;
class GlassStatus;
class Van;

// Resets the level for the second round.
class RestartPolicy final : public GameModePolicy
{
public:
	RestartPolicy(engine::Component& outOwner, const std::vector<engine::Ref<Drill>>& inSafesPolicyDrills);

	// On the server.
	void Restart();
	// On a client: resets what isn't networked.
	void RestartClient();

private:
	const std::vector<engine::Ref<Drill>>& m_SafesPolicyDrills;
	std::vector<engine::Ref<GlassStatus>> m_Glasses;
	std::vector<engine::Ref<Van>> m_Vans;
	engine::Ref<GameModeBase> m_GameMode;
};
