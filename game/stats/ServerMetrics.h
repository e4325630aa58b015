#pragma once

#include <string>

namespace engine
{
class Connection;
class SceneObject;
} // namespace engine
struct HitInfo;

// Sends each player what analytics wants to know of him; his client passes it on.
class ServerMetrics
{
public:
	// Of the killer and of the victim, as far as they are players.
	static void OnKill(const HitInfo* /*inHit*/, engine::SceneObject& /*inVictim*/) {}
	static void PointsEarned(engine::Connection* /*inClient*/, int /*inPoints*/, const std::string& /*inOrigin*/) {}
};
