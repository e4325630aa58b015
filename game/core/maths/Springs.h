#pragma once

#include "engine/core/Event.h"
#include "engine/maths/Scalar.h"
#include "engine/maths/Vector.h"

// Smoothed numbers and vectors that follow a target. Set the target and call `Update` once a frame. Springs with a
// velocity are in StiffnessSprings.h.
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
	// Resets target and value to the initial value, and always notifies the listeners.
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

// Notifies its listeners when the value has changed by more than a threshold since the last time; never if the
// threshold is negative.
class FloatSpringBase : public SpringBase<float>
{
public:
	FloatSpringBase(float inAcceleration, float inTargetValue, float inActualValue, float inDeltaToFireEvent);

	void SetAcceleration(float inAcceleration) { m_Acceleration = inAcceleration; }
	// Changes the value itself; there is no velocity.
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

// Steps from the value toward the target, by `Ease`.
template <class SpringKind, class Ease>
class EasedSpring final : public SpringKind
{
public:
	using SpringKind::SpringKind;

protected:
	decltype(SpringKind::m_ActualValue) Step(float inDeltaTime) const override
	{
		return Ease::Step(this->m_ActualValue, this->m_TargetValue, this->m_Acceleration * inDeltaTime);
	}
};

} // namespace Base

// Exponential smoothing, fast at first and slower near the target: each update covers `acceleration` times its seconds
// of the remaining distance.
namespace Lerp
{

struct Ease
{
	template <class T>
	static T Step(const T& inValue, const T& inTarget, float inStep)
	{
		return engine::Lerp(inValue, inTarget, inStep);
	}
};
using FloatSpring = Base::EasedSpring<Base::FloatSpringBase, Ease>;
using VectorSpring = Base::EasedSpring<Base::VectorSpringBase, Ease>;

} // namespace Lerp

// Constant speed: `acceleration` per second.
namespace Linear
{

struct Ease
{
	template <class T>
	static T Step(const T& inValue, const T& inTarget, float inStep)
	{
		return engine::MoveTowards(inValue, inTarget, inStep);
	}
};
using FloatSpring = Base::EasedSpring<Base::FloatSpringBase, Ease>;
using VectorSpring = Base::EasedSpring<Base::VectorSpringBase, Ease>;

} // namespace Linear

} // namespace Springs
