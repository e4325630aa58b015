#include "game/core/maths/StiffnessSprings.h"

#include <algorithm>
#include <stdexcept>

namespace Springs::StiffnessAndDumping
{

namespace
{

using engine::SceneObject;
using engine::Vector3;

// Getters and setters of position, rotation and scale. The transform types come in pairs, plain and additive.
struct Placement
{
	Vector3 (*Get)(const SceneObject&);
	void (*Set)(SceneObject&, const Vector3&);
};
constexpr Placement PLACEMENTS[] = {
    {[](const SceneObject& inObject) { return inObject.LocalPosition(); },
     [](SceneObject& outObject, const Vector3& inValue) { outObject.SetLocalPosition(inValue); }},
    {[](const SceneObject& inObject) { return inObject.LocalEuler(); },
     [](SceneObject& outObject, const Vector3& inValue) { outObject.SetLocalEuler(inValue); }},
    {[](const SceneObject& inObject) { return inObject.LocalScale(); },
     [](SceneObject& outObject, const Vector3& inValue) { outObject.SetLocalScale(inValue); }},
};

} // namespace

void VectorSpring::FixedUpdate(float)
{
	Advance(m_ActualValue, m_Velocity);
	HandleStepped();
}

void VectorSpring::Update(float)
{
	throw std::logic_error("This spring is only updated by FixedUpdate");
}

void VectorSpring::Reset()
{
	m_Velocity = {};
	m_ActualValue = m_TargetValue;
}

Vector3 VectorSpring::NextValue() const
{
	Vector3 value = m_ActualValue;
	Vector3 velocity = m_Velocity;
	Advance(value, velocity);
	return value;
}

void VectorSpring::Advance(Vector3& ioValue, Vector3& ioVelocity) const
{
	if (ioValue == m_TargetValue && ioVelocity == Vector3())
	{
		return;
	}
	const StiffnessAndDumping::SpringParameters& parameters = *m_SpringParameters;
	ioVelocity += Scale(m_TargetValue - ioValue, parameters.m_Stiffness);
	ioVelocity -= Scale(ioVelocity, parameters.m_Damping);
	ioVelocity = ClampLength(ioVelocity, parameters.m_MaxVelocity);
	if (ioVelocity.SquaredLength() <= parameters.m_MinVelocity * parameters.m_MinVelocity)
	{
		ioVelocity = {};
		ioValue = m_TargetValue;
		return;
	}
	const Vector3& low = parameters.m_MinStateValue;
	const Vector3& high = parameters.m_MaxStateValue;
	const Vector3 value = ioValue + ioVelocity;
	ioValue = {std::clamp(value.X, low.X, high.X), std::clamp(value.Y, low.Y, high.Y),
	           std::clamp(value.Z, low.Z, high.Z)};
}

AdvancedTransformSpring::AdvancedTransformSpring(
    SceneObject& inTransform, TransformTypes inTransformType,
    std::shared_ptr<StiffnessAndDumping::SpringParameters> inSpringParameters)
    : VectorSpring(std::move(inSpringParameters)), m_Transform(inTransform), m_TransformType(inTransformType)
{
	SetupTransformFunction();
}

void AdvancedTransformSpring::SetTransform(SceneObject& inTransform)
{
	m_Transform = inTransform;
	SetupTransformFunction();
}

void AdvancedTransformSpring::SetTransformType(TransformTypes inTransformType)
{
	m_TransformType = inTransformType;
	SetupTransformFunction();
}

void AdvancedTransformSpring::SetupTransformFunction()
{
	if (m_Transform)
	{
		m_ActualValue = PLACEMENTS[static_cast<int>(m_TransformType) / 2].Get(*m_Transform);
	}
}

void AdvancedTransformSpring::HandleStepped()
{
	if (m_Transform)
	{
		const Placement& placement = PLACEMENTS[static_cast<int>(m_TransformType) / 2];
		const bool isAdditive = static_cast<int>(m_TransformType) % 2 == 1;
		placement.Set(*m_Transform, isAdditive ? placement.Get(*m_Transform) + m_ActualValue : m_ActualValue);
		if (m_TransformType == TransformTypes::Position)
		{
			engine::StepMotion::Lead(*m_Transform, NextValue(), m_Transform->LocalRotation());
		}
		else if (m_TransformType == TransformTypes::Rotation)
		{
			engine::StepMotion::Lead(*m_Transform, m_Transform->LocalPosition(),
			                         engine::Quaternion::FromEuler(NextValue()));
		}
	}
}

} // namespace Springs::StiffnessAndDumping
