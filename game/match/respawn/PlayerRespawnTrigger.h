#pragma once

#include "engine/core/Component.h"

#include <vector>

class PlayerRespawnPoint;

// A group of respawn points. It is in use from the moment that somebody walks into its volume, or that the match says
// so, until another one is.
class PlayerRespawnTrigger final : public engine::Component
{
public:
	const std::vector<engine::Ref<PlayerRespawnPoint>>& Respawners() const { return m_Respawners; }
	int Cost() const { return m_Cost; }
	bool IsPrimary() const { return m_PrimaryRespawner; }

	// Happens once; the trigger is switched off by it.
	void ActivateRespawner();

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleStarted() override;
	void HandleTriggerEntered(engine::Collider& inOther) override;

private:
	bool m_PrimaryRespawner = false; // in use from the start
	int m_Cost = 0;
	std::vector<engine::Ref<PlayerRespawnPoint>> m_Respawners;
};
