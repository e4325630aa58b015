#pragma once

#include "engine/core/Component.h"

namespace MultiplayerDefs
{
enum class Side : int;
enum class Team : int;
} // namespace MultiplayerDefs

class PlayerRespawnPoint;
class PlayerRespawnTrigger;

// Chooses where somebody appears: free, for his side, and far from where his team is already. One a scene.
class PlayerRespawnPointManager final : public engine::Component
{
public:
	// The group takes the place of the one that was in use.
	static void ActivateRespawner(PlayerRespawnTrigger& inGroup);
	// None without a group in use, or when none of its points is for that side. The point counts as used by the call.
	static PlayerRespawnPoint* GetPlayerRespawner(MultiplayerDefs::Team inTeam, MultiplayerDefs::Side inSide);

	// Of the group in use: -1 and none for what is not there.
	static int GetRespawnerIndex(const PlayerRespawnPoint* inPoint);
	static PlayerRespawnPoint* GetRespawnerFromIndex(int inIndex);
	static int GetRespawnCost();
	static int GetRespawnCostInCredits() { return 0; }

	void HandleCreated() override;
	void HandleDestroyed() override;

private:
	static PlayerRespawnTrigger* ActiveGroup();

	static inline PlayerRespawnPointManager* m_THIS = nullptr;

	engine::Ref<PlayerRespawnTrigger> m_ActiveRespawner;
};
