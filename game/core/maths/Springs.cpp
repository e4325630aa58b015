#include "game/core/maths/Springs.h"

#include <cmath>

namespace Springs::Base
{

FloatSpringBase::FloatSpringBase(float inAcceleration, float inTargetValue, float inActualValue,
                                 float inDeltaToFireEvent)
    : SpringBase(inTargetValue, inActualValue), m_Acceleration(inAcceleration), m_DeltaToFireEvent(inDeltaToFireEvent),
      m_LastValueFired(inTargetValue)
{
}

void FloatSpringBase::Update(float inDeltaTime)
{
	m_ActualValue = Step(inDeltaTime);
	if (m_DeltaToFireEvent >= 0.0f && std::abs(m_ActualValue - m_LastValueFired) > m_DeltaToFireEvent)
	{
		m_LastValueFired = m_ActualValue;
		OnValueChanged(m_ActualValue);
	}
}

VectorSpringBase::VectorSpringBase(float inAcceleration, const engine::Vector3& inTargetValue,
                                   const engine::Vector3& inActualValue, float inDeltaToFireEvent)
    : SpringBase(inTargetValue, inActualValue), m_Acceleration(inAcceleration),
      m_DeltaToFireEvent2(inDeltaToFireEvent * inDeltaToFireEvent), m_WantFireEvents(inDeltaToFireEvent >= 0.0f)
{
}

void VectorSpringBase::Update(float inDeltaTime)
{
	m_ActualValue = Step(inDeltaTime);
	if (m_WantFireEvents && (m_ActualValue - m_LastValueFired).SquaredLength() > m_DeltaToFireEvent2)
	{
		m_LastValueFired = m_ActualValue;
		OnValueChanged(m_ActualValue);
	}
}

} // namespace Springs::Base
