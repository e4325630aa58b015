#pragma once

#include "engine/core/Event.h"
#include "engine/maths/Vector.h"

// Numbers and vectors that ease toward a target. Their owners set the target and call `Update` once a frame; the
// springs of StiffnessSprings.h are another family.
namespace Springs
{

class ISpring
{
public:
	virtual ~ISpring() = default;
	virtual void Update(float inDeltaTime) = 0;
	virtual void Reset() = 0;
};

namespace Base
{

template <class T>
class SpringBase : public ISpring
{
public:
	T m_TargetValue{};
	T m_ActualValue{};
	engine::Event<T> OnValueChanged;

	virtual void AddVelocity(T inVelocity) = 0;
	// Target and value go back to the initial value, and the listeners hear of it in any case.
	void Reset() override
	{
		m_TargetValue = m_ActualValue = m_InitialValue;
		OnValueChanged(m_ActualValue);
	}

protected:
	SpringBase() = default;
	SpringBase(T inTargetValue, T inActualValue)
	    : m_TargetValue(inTargetValue), m_ActualValue(inActualValue), m_InitialValue(inActualValue)
	{
	}

	T m_InitialValue{};
};

// Tells its listeners when the value has moved by more than a threshold since it last did; below 0 it never does.
class FloatSpringBase : public SpringBase<float>
{
public:
	FloatSpringBase(float inAcceleration, float inTargetValue, float inActualValue, float inDeltaToFireEvent);

	void SetAcceleration(float inAcceleration) { m_Acceleration = inAcceleration; }
	// A kick of the value itself.
	void AddVelocity(float inVelocity) override { m_ActualValue += inVelocity; }
	void Update(float inDeltaTime) final;

protected:
	virtual float Step(float inDeltaTime) const = 0;

	float m_Acceleration;

private:
	float m_DeltaToFireEvent;
	float m_LastValueFired;
};

class VectorSpringBase : public SpringBase<engine::Vector3>
{
public:
	VectorSpringBase(float inAcceleration, const engine::Vector3& inTargetValue, const engine::Vector3& inActualValue,
	                 float inDeltaToFireEvent);

	void AddVelocity(engine::Vector3 inVelocity) override { m_ActualValue += inVelocity; }
	void Update(float inDeltaTime) final;

protected:
	virtual engine::Vector3 Step(float inDeltaTime) const = 0;

	float m_Acceleration;

private:
	float m_DeltaToFireEvent2;
	bool m_WantFireEvents;
	engine::Vector3 m_LastValueFired;
};

} // namespace Base

// Fast at first and slower near the target: each second they go `acceleration` times what is left.
namespace Lerp
{

class FloatSpring final : public Base::FloatSpringBase
{
public:
	using FloatSpringBase::FloatSpringBase;

protected:
	float Step(float inDeltaTime) const override;
};

class VectorSpring final : public Base::VectorSpringBase
{
public:
	using VectorSpringBase::VectorSpringBase;

protected:
	engine::Vector3 Step(float inDeltaTime) const override;
};

} // namespace Lerp

// At one speed all the way: `acceleration` a second.
namespace Linear
{

class FloatSpring final : public Base::FloatSpringBase
{
public:
	using FloatSpringBase::FloatSpringBase;

protected:
	float Step(float inDeltaTime) const override;
};

class VectorSpring final : public Base::VectorSpringBase
{
public:
	using VectorSpringBase::VectorSpringBase;

protected:
	engine::Vector3 Step(float inDeltaTime) const override;
};

} // namespace Linear

} // namespace Springs
