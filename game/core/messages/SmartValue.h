#pragma once

#include "engine/core/Event.h"

namespace SmartData::Observed
{

// Observable value: setting it to a different value calls the listeners with the new one.
template <class T>
class SmartValue
{
public:
	// An exception thrown by a listener ends the notification and reaches the caller of SetValue.
	engine::Event<T> OnValueChanged;

	SmartValue() = default;
	explicit SmartValue(T inInitialValue) : m_Value(std::move(inInitialValue)) {}

	const T& Value() const { return m_Value; }
	void SetValue(T inValue)
	{
		// NaN differs from itself, but setting it twice is no change.
		const bool areBothMissing = inValue != inValue && m_Value != m_Value;
		if (!(inValue == m_Value) && !areBothMissing)
		{
			m_Value = std::move(inValue);
			OnValueChanged.Raise(m_Value);
		}
	}

private:
	T m_Value{};
};

// For plain values, which are compared by value.
template <class T>
using SmartValueStruct = SmartValue<T>;

// For objects, which are compared by identity: T is a Ref or a shared pointer.
template <class T>
using SmartValueClass = SmartValue<T>;

// Connects an observable value with a callback that can be enabled and disabled. Each `Enable` needs a `Disable`. The
// value must live as long as the observer is used.
template <class T>
class SmartObserver final : public engine::Trackable
{
public:
	SmartObserver(SmartValue<T>& inSmartValue, engine::Callback<void(T)> inUpdateAction)
	    : m_SmartValue(inSmartValue), m_UpdateAction(std::move(inUpdateAction))
	{
	}

	// Does not call the action with the current value.
	void Enable() { m_SmartValue.OnValueChanged.Add(this, &SmartObserver::HandleValueChanged); }
	void Disable() { m_SmartValue.OnValueChanged.Remove(this, &SmartObserver::HandleValueChanged); }

private:
	void HandleValueChanged(T inValue) { m_UpdateAction(std::move(inValue)); }

	SmartValue<T>& m_SmartValue;
	engine::Callback<void(T)> m_UpdateAction;
};

} // namespace SmartData::Observed
