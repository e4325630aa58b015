#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Vector.h"
#include "engine/tween/Tween.h"

namespace engine
{
class ParticleSystem;
}

// Simple components that animate their object.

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
