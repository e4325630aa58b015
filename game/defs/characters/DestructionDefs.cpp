/*
 * Sorts damage into lasting and immediate, and builds storable hits from either a ray cast or
 * loose values.
 */
#include "game/defs/characters/DestructionDefs.h"

#include "engine/core/SceneObject.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"

namespace DestructionDefs
{

bool IsSlowDamage(DamageType inType)
{
	// Compares names, not a range of numbers, so a new type counts as immediate until it is added
	// here.
	return inType == DamageType::PoisonGas || inType == DamageType::Radiation || inType == DamageType::Bleeding;
}

// The object comes from the collider; the other constructor goes the opposite way. A null source
// leaves both references empty.
RaycastHit::RaycastHit(const engine::RayHit& inHit)
    : point(inHit.Point), normal(inHit.Normal), distance(inHit.Distance), collider(inHit.Collider),
      transform(inHit.Collider != nullptr ? &inHit.Collider->Holder() : nullptr)
{
}

RaycastHit::RaycastHit(const engine::Vector3& inPoint, const engine::Vector3& inNormal, float inDistance,
                       engine::SceneObject* inTransform)
    : point(inPoint), normal(inNormal), distance(inDistance),
      collider(inTransform != nullptr ? inTransform->GetComponent<engine::Collider>() : nullptr), transform(inTransform)
{
}

} // namespace DestructionDefs
