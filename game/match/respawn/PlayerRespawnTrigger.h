#pragma once

#include "engine/core/Component.h"

#include <vector>

class PlayerRespawnPoint;

// Group of spawn points. Activated when a player enters its volume, or by the game mode. Stays active until another
// group is activated.
class PlayerRespawnTrigger final : public engine::Component
{
public:
	const std::vector<engine::Ref<PlayerRespawnPoint>>& Respawners() const { return m_Respawners; }
	int Cost() const { return m_Cost; }
	bool IsPrimary() const { return m_PrimaryRespawner; }

	// Also deactivates this object, so the trigger works only once.
	void ActivateRespawner();

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleStarted() override;
	void HandleTriggerEntered(engine::Collider& inOther) override;

private:
	bool m_PrimaryRespawner = false; // active from the start
	int m_Cost = 0;
	std::vector<engine::Ref<PlayerRespawnPoint>> m_Respawners;
};
