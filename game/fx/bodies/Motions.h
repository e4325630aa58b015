#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Vector.h"
#include "engine/tween/Tween.h"

namespace engine
{
class Camera;
class ParticleSystem;
} // namespace engine

// Small components that keep things moving by themselves.

// Slides from one point to another, again and again.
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
	engine::Vector3 m_OffSet; // of both points
	bool m_Moving = true;

	engine::Vector3 m_Direction; // as the points stand at the beginning
	float m_DistanceToTarget = 0.0f;
};

// Turns its object evenly for as long as it is switched on.
class RotationAnimation final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleUpdate() override;

private:
	float m_RotationSpeed = 0.0f; // degrees a second
	engine::Vector3 m_RotationAxis = engine::Vector3::Up();
};

// The same by a tween, about one of the object's axes.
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
	float speed = 10.0f; // degrees a second; below 0 the other way
	Axis axis = Axis::Y;

	engine::Tween m_Tweener;
};

// Turns as a camera is turned, so that its picture is always seen from the front.
class CameraFacingBillboard final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleUpdate() override;

private:
	engine::Ref<engine::Camera> m_Camera;
};

// Tells the shader how old each particle of the system beside it is. It then eats into the particle's picture, from
// where that is thinnest, instead of fading it, and ends it at the ground below.
class SetCustomDataOnParticles final : public engine::Component
{
public:
	void HandleEnabled() override { m_KnowsFloor = false; }
	void HandleStarted() override;
	void HandleUpdate() override;

private:
	void FindFloor();

	engine::Ref<engine::ParticleSystem> ps;
	bool m_KnowsFloor = false;
};
