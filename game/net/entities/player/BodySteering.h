#pragma once

#include "engine/maths/Vector.h"

namespace engine
{
class SceneObject;
}

// What somebody wants of his body in one simulation step.
struct BodyWish
{
	engine::Vector2 Move; // x to the right, y forward; at most 1 long
	float Yaw = 0.0f;     // degrees
	float Pitch = 0.0f;
	bool IsCrouching = false;
	bool IsSprinting = false;
	bool IsShooting = false;
	bool IsUsing = false;
};

// A component that steers this peer's own body: the hands at the controls, or a script.
class BodySteering
{
public:
	virtual BodyWish Steer(const engine::SceneObject& inBody) = 0;

protected:
	~BodySteering() = default;
};
