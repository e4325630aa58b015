#pragma once

#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "engine/maths/Vector.h"

// Orbit camera that the player rotates around a target by dragging. It keeps its distance and height, and follows
// smoothly.
class CameraRotator final : public engine::Component
{
public:
	void RotateToHeister() { Turn(0.0f); }
	void RotateToCop() { Turn(180.0f); }
	// Uses only inY, the yaw.
	engine::Task RotateToChar(float inX, float inY);

	void HandleStarted() override;
	void HandleLateUpdate() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void Turn(float inYaw);
	void FollowPointer();
	void RotateCamera();

	engine::Ref<engine::SceneObject> m_Target;
	float m_CameraSpeed = 5.0f;
	float m_XSpeed = 120.0f;
	float m_YSpeed = 120.0f;
	float m_YMinLimit = -20.0f;
	float m_YMaxLimit = 80.0f;

	float m_Distance = 5.0f;
	float m_X = 0.0f; // target yaw and pitch
	float m_Y = 0.0f;
	engine::Vector3 m_Offset;
	engine::Vector2 m_Firstpoint;
	engine::TaskHandle m_Turning;
};
