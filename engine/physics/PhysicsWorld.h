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
	engine::Collider* Collider = nullptr; // for this moment only: keep a Ref
};

// Questions about the solid colliders around, and the step that moves the rigid bodies. Triggers are never found;
// positions set a moment ago count. A mask has a bit for each layer, bit 31 included; an empty one finds nothing.
class PhysicsWorld
{
public:
	static constexpr int ALL_LAYERS = -1;
	static constexpr Vector3 GRAVITY{0.0f, -9.81f, 0.0f};

	// The nearest hit. A collider that the ray starts in is passed over. The length may be infinite; the direction need
	// not be normalised.
	static std::optional<RayHit> Raycast(const Ray& inRay, float inLength, int inLayerMask = ALL_LAYERS);
	// All hits, the nearest first, one for each collider.
	static std::vector<RayHit> RaycastAll(const Ray& inRay, float inLength, int inLayerMask = ALL_LAYERS);
	static std::vector<Collider*> OverlapSphere(const Vector3& inCenter, float inRadius, int inLayerMask = ALL_LAYERS);
	// The first thing that a capsule meets on its way; its caps are centred on the two points. What it touches at the
	// start is passed over.
	static std::optional<RayHit> CapsuleCast(const Vector3& inPointA, const Vector3& inPointB, float inRadius,
	                                         const Vector3& inDirection, float inLength, int inLayerMask = ALL_LAYERS);

	// Tells now, not with the next step, what the collider has begun to touch. For one that was put elsewhere, when the
	// picture must not wait.
	static void BeginTouches(Collider& inCollider);

	// For the frame alone: one physics step, with its triggers and contacts.
	static void Step();
};

} // namespace engine
