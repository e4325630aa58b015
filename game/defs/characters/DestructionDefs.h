#pragma once

#include "engine/core/Trackable.h"
#include "engine/maths/Vector.h"

namespace engine
{
class Collider;
class SceneObject;
struct RayHit;
} // namespace engine

// Types that describe damage and hits.
namespace DestructionDefs
{

enum class DamageType : int
{
	Melee = 1,
	Chainsaw = 2,
	BigMelee = 3,
	MeleeSword = 4,
	MeleeHammer = 5,
	Knife = 6,
	ShotSmall = 10,
	ShotMedium = 11,
	ShotBig = 12,
	Fire = 20,
	Electric = 30,
	DissolveElectric = 31,
	PlasmaCool = 40,
	PlasmaHot = 41,
	Explosion = 50,
	HeadExplosion = 51,
	PoisonGas = 60,
	Radiation = 61,
	Bleeding = 62,
	Script = 99 // dealt by no weapon: healing, kill zones, health set directly
};

// Whether it is damage over time.
bool IsSlowDamage(DamageType inType);

// Result of a ray cast; empty if nothing was hit. Unlike `engine::RayHit` it may be stored, because its references are
// weak.
struct RaycastHit
{
	RaycastHit() = default;
	explicit RaycastHit(const engine::RayHit& inHit);
	RaycastHit(const engine::Vector3& inPoint, const engine::Vector3& inNormal, float inDistance,
	           engine::SceneObject* inTransform);

	engine::Vector3 point;
	engine::Vector3 normal;
	float distance = 0.0f;
	engine::Ref<engine::Collider> collider;
	engine::Ref<engine::SceneObject> transform;
};

} // namespace DestructionDefs
