#pragma once

#include "engine/core/Trackable.h"

#include <vector>

namespace engine
{
class Connection;
class SceneObject;
} // namespace engine
class BasicBrain;
struct HitInfo;

// Handles the death of a player or a bot on the server: kill feed first, then the statistics with kills, deaths and
// assists. inHit may be null, and may have no source.
class DeathHandling
{
public:
	using Brains = std::vector<engine::Ref<BasicBrain>>;

	// inVictim is the connection of the victim, who gets a message of their own.
	static void ShowPlayerKillMessage(engine::SceneObject& inBody, const HitInfo* inHit, engine::Connection* inVictim);
	static void ShowAIKillMessage(engine::SceneObject& inBody, const HitInfo* inHit);
	// Updates the match log, the score, the statistics and the metrics, and clears the attackers for the next life.
	static void RecordDeath(engine::SceneObject& inDead, const HitInfo* inHit, Brains& outAttackers);
	// inAttackers have damaged the victim since their last respawn. They get assists.
	static void UpdateStats(engine::SceneObject& inDead, const HitInfo* inHit, const Brains& inAttackers);

	// Adds to the damage statistics of an enemy attacker. inRemainingHP may be below 0.
	static void CountDamage(engine::SceneObject& inVictim, const HitInfo* inHit, float inDamage, float inRemainingHP);
};
