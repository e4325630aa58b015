#pragma once

#include "game/core/maths/Springs.h"

#include "engine/core/SceneObject.h"

#include <memory>

namespace Springs::StiffnessAndDumping
{

// Spring constants, per axis and physics step, not per second.
class SpringParameters
{
public:
	SpringParameters(float inStiffnessX, float inStiffnessY, float inStiffnessZ, float inDampingX, float inDampingY,
	                 float inDampingZ)
	    : m_Stiffness{inStiffnessX, inStiffnessY, inStiffnessZ}, m_Damping{inDampingX, inDampingY, inDampingZ}
	{
	}

	engine::Vector3 m_Stiffness; // fraction of the remaining distance added to velocity
	engine::Vector3 m_Damping;   // fraction of the velocity that is lost
	engine::Vector3 m_MinStateValue = {-10000.0f, -10000.0f, -10000.0f};
	engine::Vector3 m_MaxStateValue = {10000.0f, 10000.0f, 10000.0f};
	float m_MaxVelocity = 10000.0f;
	float m_MinVelocity = 0.00001f; // below this speed, it snaps to the target
};

// Damped spring for vectors, for kicks that swing out. Each call advances it by one step, so call `FixedUpdate` in the
// physics step and never once a frame.
class VectorSpring : public Base::SpringBase<engine::Vector3>
{
public:
	explicit VectorSpring(std::shared_ptr<StiffnessAndDumping::SpringParameters> inSpringParameters)
	    : m_SpringParameters(std::move(inSpringParameters))
	{
	}

	// Several springs may share them.
	StiffnessAndDumping::SpringParameters& SpringParameters() const { return *m_SpringParameters; }

	void FixedUpdate(float inDeltaTime);
	// Throws, because this spring has no variable time step.
	void Update(float inDeltaTime) final;
	void AddVelocity(engine::Vector3 inVelocity) override { m_Velocity += inVelocity; }
	// Snaps to the target, without notifying the listeners.
	void Reset() override;

protected:
	// Called after each step.
	virtual void HandleStepped() {}
	// The value after the next step, unless velocity is added before.
	engine::Vector3 NextValue() const;

	engine::Vector3 m_Velocity;

private:
	void Advance(engine::Vector3& ioValue, engine::Vector3& ioVelocity) const;

	std::shared_ptr<StiffnessAndDumping::SpringParameters> m_SpringParameters;
};

enum class TransformTypes
{
	Position,
	PositionAdditive, // adds the value to the position, every step
	Rotation,         // Euler angles in degrees
	RotationAdditive,
	Scale,
	ScaleAdditive
};

// Drives an object's local position, rotation or scale. Starts with the object's current value; the target stays.
class AdvancedTransformSpring final : public VectorSpring
{
public:
	AdvancedTransformSpring(engine::SceneObject& inTransform, TransformTypes inTransformType,
	                        std::shared_ptr<StiffnessAndDumping::SpringParameters> inSpringParameters);

	void SetTransform(engine::SceneObject& inTransform);

	using VectorSpring::AddVelocity;
	void AddVelocity(float inX, float inY, float inZ) { AddVelocity({inX, inY, inZ}); }
	void Stop() { m_Velocity = {}; }

	// --- Not called yet ---
	TransformTypes TransformType() const { return m_TransformType; }
	void SetTransformType(TransformTypes inTransformType);

protected:
	void HandleStepped() override;

private:
	void SetupTransformFunction();

	engine::Ref<engine::SceneObject> m_Transform;
	TransformTypes m_TransformType;
};

} // namespace Springs::StiffnessAndDumping
