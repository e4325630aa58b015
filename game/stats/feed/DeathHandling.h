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

// What the death of a player or a bot means, on the server: first everybody reads of it, then it is counted. A deadly
// hit may be none, and may come from nobody.
class DeathHandling
{
public:
	using Brains = std::vector<engine::Ref<BasicBrain>>;

	// The victim's connection tells him from everybody else.
	static void ShowPlayerKillMessage(engine::SceneObject& inBody, const HitInfo* inHit, engine::Connection* inVictim);
	static void ShowAIKillMessage(engine::SceneObject& inBody, const HitInfo* inHit);
	// The attackers have hurt the victim in this life.
	static void UpdateStats(engine::SceneObject& inDead, const HitInfo* inHit, const Brains& inAttackers);

	// Somebody was hurt and has so much health left, which may be below 0. What enemies did is counted.
	static void CountDamage(engine::SceneObject& inVictim, const HitInfo* inHit, float inDamage, float inRemainingHP);
};
