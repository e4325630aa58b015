#include "game/ai/paths/LevelNavigation.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationGeometry.h"
#include "engine/navigation/NavigationMesh.h"
#include "game/ai/cover/CoverGenerator.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/core/scene/Physics.h"
#include "game/match/heist/SceneBlockersManager.h"
#include "game/match/triggers/MovingDoor.h"

namespace
{

const engine::Registration<LevelNavigation> LEVEL_NAVIGATION_REGISTRATION("LevelNavigation");

constexpr int LEVEL_LAYERS = Physics::StaticObjects;
// The map's border and drills limit where characters walk, but give no cover.
constexpr int GROUND_LAYERS = LEVEL_LAYERS | Physics::Bit(Physics::Border) | Physics::Bit(Physics::FreeSpace);

// Doors open for characters, and the barriers of the start areas are gone once a round runs.
bool IsLasting(const engine::Collider& inCollider)
{
	return inCollider.GetComponentInParents<MovingDoor>() == nullptr &&
	       inCollider.GetComponentInParents<SceneBlockersManager>() == nullptr;
}

} // namespace

std::optional<engine::RayHit> LevelNavigation::Raycast(const engine::Ray& inRay, float inLength)
{
	const std::optional<engine::RayHit> nearest = engine::PhysicsWorld::Raycast(inRay, inLength, LEVEL_LAYERS);
	if (!nearest || IsLasting(*nearest->Collider))
	{
		return nearest;
	}
	for (const engine::RayHit& hit : engine::PhysicsWorld::RaycastAll(inRay, inLength, LEVEL_LAYERS))
	{
		if (IsLasting(*hit.Collider))
		{
			return hit;
		}
	}
	return std::nullopt;
}

void LevelNavigation::HandleStarted()
{
	if (!NetworkingUtilities::HasAuthority())
	{
		return;
	}
	const auto mesh = engine::NavigationMesh::Build(engine::CollectNavigationGeometry(GROUND_LAYERS, IsLasting), {});
	engine::Navigation::SetMesh(mesh);
	if (mesh == nullptr)
	{
		engine::Log::Error("No navigation mesh: the level has no walkable ground");
		return;
	}
	CoverGenerator(Holder()).Find();
}

void LevelNavigation::HandleDestroyed()
{
	engine::Navigation::SetMesh(nullptr);
}
