#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Vector.h"
#include "engine/tween/Tween.h"

namespace engine
{
class Camera;
class ParticleSystem;
} // namespace engine

// Simple components that animate their object.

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

// Rotates its object at a constant speed.
class RotationAnimation final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleUpdate() override;

private:
	float m_RotationSpeed = 0.0f; // degrees a second
	engine::Vector3 m_RotationAxis = engine::Vector3::Up();
};

// Like RotationAnimation, but with a tween and about one of the object's own axes.
class Rotator final : public engine::Component
{
public:
	enum class Axis
	{
		X,
		Y,
		Z
	};

	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override;

private:
	float speed = 10.0f; // degrees per second; negative: reversed
	Axis axis = Axis::Y;

	engine::Tween m_Tweener;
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

// Dissolve effect: passes the age of each particle to the shader, which erodes the particle's texture from its thinnest
// parts instead of fading it. Also clips the particles at the ground below.
class SetCustomDataOnParticles final : public engine::Component
{
public:
	void HandleEnabled() override { m_HasFoundFloor = false; }
	void HandleStarted() override;
	void HandleUpdate() override;

private:
	void FindFloor();

	engine::Ref<engine::ParticleSystem> ps;
	bool m_HasFoundFloor = false;
};
