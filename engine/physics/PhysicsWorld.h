#pragma once

#include "engine/maths/Shapes.h"

#include <optional>
#include <vector>

namespace engine
{

class Collider;

struct RayHit
{
	Vector3 Point;
	Vector3 Normal;
	float Distance = 0.0f;
	engine::Collider* Collider = nullptr; // valid only now: keep a Ref
};

// Physics queries for solid colliders, such as ray casts, and the physics step. Queries ignore triggers and see
// positions that were just set. A layer mask has one bit per layer, including bit 31; an empty mask finds nothing.
class PhysicsWorld
{
public:
	static constexpr int ALL_LAYERS = -1;
	static constexpr Vector3 GRAVITY{0.0f, -9.81f, 0.0f};

	// Returns the nearest hit. Ignores colliders in which the ray starts. The length may be infinite; the direction
	// need not be normalised.
	static std::optional<RayHit> Raycast(const Ray& inRay, float inLength, int inLayerMask = ALL_LAYERS);
	// Returns all hits, nearest first, one per collider.
	static std::vector<RayHit> RaycastAll(const Ray& inRay, float inLength, int inLayerMask = ALL_LAYERS);
	static std::vector<Collider*> OverlapSphere(const Vector3& inCenter, float inRadius, int inLayerMask = ALL_LAYERS);
	// Returns the first hit of a moving capsule, whose caps are centred on the two points. Ignores what it touches at
	// the start.
	static std::optional<RayHit> CapsuleCast(const Vector3& inPointA, const Vector3& inPointB, float inRadius,
	                                         const Vector3& inDirection, float inLength, int inLayerMask = ALL_LAYERS);

	// Raises the trigger events of new overlaps now instead of in the next step, for a collider that was teleported.
	static void BeginTouches(Collider& inCollider);

	// Called by Frame: one physics step, with its trigger and contact events.
	static void Step();
};

} // namespace engine
