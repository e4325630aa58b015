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

// What a death means for the statistics, and what everybody reads of it.
class DeathHandling
{
public:
	static void ShowPlayerKillMessage(engine::SceneObject& /*inBody*/, const HitInfo* /*inHit*/,
	                                  engine::Connection* /*inVictim*/)
	{
	}
	// The attackers have hurt the victim in this life.
	static void UpdateStats(engine::SceneObject& /*inDead*/, const HitInfo* /*inHit*/,
	                        const std::vector<engine::Ref<BasicBrain>>& /*inAttackers*/)
	{
	}
};
