#pragma once

#include "engine/core/Trackable.h"

namespace engine
{
class SceneObject;
}

// Where a player looks, in degrees: the body turns about the vertical axis, and the look with its head up and down.
class ControllerLook final
{
public:
	ControllerLook(engine::SceneObject& inBody, engine::Ref<engine::SceneObject> inLook);

	float Yaw() const { return m_Yaw; }
	float Pitch() const { return m_Pitch; } // up
	// Brings the yaw into -180..180 and the pitch between its limits.
	void SetAngle(float inYaw, float inPitch);
	void ApplyYawPitchToTransforms(float inYaw, float inPitch);

private:
	engine::SceneObject& m_TransformMove;
	engine::Ref<engine::SceneObject> m_TransformLook;
	float m_Yaw = 0.0f;
	float m_Pitch = 0.0f;
};
