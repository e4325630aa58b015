#pragma once

#include "engine/core/Event.h"
#include "engine/core/Time.h"

#include <limits>

namespace SmartData::Timed
{

// Memoization with a time to live (TTL): an expensive value is recomputed only if it is read after it has expired.
template <class T>
class SmartObjectBase
{
public:
	using ComputeValueDelegate = engine::Callback<T()>;

	SmartObjectBase(ComputeValueDelegate inComputeDelegate, float inValidityDuration)
	    : m_ComputeDelegate(std::move(inComputeDelegate)), m_ValidityDuration(inValidityDuration)
	{
	}
	// The initial value is valid for the same duration.
	SmartObjectBase(ComputeValueDelegate inComputeDelegate, float inValidityDuration, T inInitialValue)
	    : SmartObjectBase(std::move(inComputeDelegate), inValidityDuration)
	{
		m_CachedValue = std::move(inInitialValue);
		m_ValidityTimeStamp = engine::Time::Now() + inValidityDuration;
	}

	bool IsValid() const { return m_ValidityTimeStamp >= engine::Time::Now(); }
	const T& GetValue()
	{
		if (!IsValid())
		{
			ComputeValue();
		}
		return m_CachedValue;
	}
	void ComputeValue()
	{
		m_CachedValue = m_ComputeDelegate();
		m_ValidityTimeStamp = engine::Time::Now() + m_ValidityDuration;
	}

private:
	ComputeValueDelegate m_ComputeDelegate;
	T m_CachedValue{};
	double m_ValidityTimeStamp = std::numeric_limits<double>::lowest();
	float m_ValidityDuration;
};

} // namespace SmartData::Timed
