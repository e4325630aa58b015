#pragma once

#include "engine/core/Component.h"

namespace MultiplayerDefs
{
enum class Side : int;
enum class Team : int;
} // namespace MultiplayerDefs

class PlayerRespawnPoint;
class PlayerRespawnTrigger;

// Selects spawn points: free, valid for the side, and in PvP far from the player's team. One per scene.
class PlayerRespawnPointManager final : public engine::Component
{
public:
	// Replaces the active group.
	static void ActivateRespawner(PlayerRespawnTrigger& inGroup);
	// Returns nullptr without an active group, or if none of its points is for that side. Marks the point as used.
	static PlayerRespawnPoint* GetPlayerRespawner(MultiplayerDefs::Team inTeam, MultiplayerDefs::Side inSide);

	void HandleCreated() override;
	void HandleDestroyed() override;

	// --- Not called yet ---
	// In the active group. Return -1 or nullptr if not found.
	static int GetRespawnerIndex(const PlayerRespawnPoint* inPoint);
	static PlayerRespawnPoint* GetRespawnerFromIndex(int inIndex);
	static int GetRespawnCost();
	static int GetRespawnCostInCredits() { return 0; }

private:
	static PlayerRespawnTrigger* ActiveGroup();

	static inline PlayerRespawnPointManager* m_THIS = nullptr;

	engine::Ref<PlayerRespawnTrigger> m_ActiveRespawner;
};
