#pragma once

#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "engine/maths/Vector.h"

namespace engine
{
class Camera;
}

// Moves from point A to point B in a loop.
class MovementAnimation final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleUpdate() override;

private:
	engine::Task Restart();

	float m_MovementSpeed = 12.0f;
	engine::Ref<engine::SceneObject> m_PointA;
	engine::Ref<engine::SceneObject> m_PointB;
	engine::Vector3 m_OffSet; // added to both points
	bool m_Moving = true;

	engine::Vector3 m_Direction; // from A to B, set at creation
	float m_DistanceToTarget = 0.0f;
};

// Billboard: copies the camera's rotation, so that it always faces the viewer.
class CameraFacingBillboard final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleUpdate() override;

private:
	engine::Ref<engine::Camera> m_Camera;
};
