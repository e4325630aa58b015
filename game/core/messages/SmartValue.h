#pragma once

#include "engine/core/Event.h"

namespace SmartData::Observed
{

// A piece of state that others react to: setting it to something different calls the listeners with the new value.
template <class T>
class SmartValue
{
public:
	// A listener that throws ends the notification, and the error reaches whoever set the value.
	engine::Event<T> OnValueChanged;

	SmartValue() = default;
	explicit SmartValue(T inInitialValue) : m_Value(std::move(inInitialValue)) {}

	const T& Value() const { return m_Value; }
	void SetValue(T inValue)
	{
		// A missing number differs from itself; storing it twice is no change all the same.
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

// Plain values, which are compared by what they say.
template <class T>
using SmartValueStruct = SmartValue<T>;

// Objects, which are compared by who they are: T is a Ref or a shared pointer.
template <class T>
using SmartValueClass = SmartValue<T>;

// Ties an observed value to an action that can be switched on and off. Each `Enable` needs a `Disable`. The value
// must live as long as the observer is used.
template <class T>
class SmartObserver final : public engine::Trackable
{
public:
	SmartObserver(SmartValue<T>& inSmartValue, engine::Callback<void(T)> inUpdateAction)
	    : m_SmartValue(inSmartValue), m_UpdateAction(std::move(inUpdateAction))
	{
	}

	// Does not call the action with the present value.
	void Enable() { m_SmartValue.OnValueChanged.Add(this, &SmartObserver::HandleValueChanged); }
	void Disable() { m_SmartValue.OnValueChanged.Remove(this, &SmartObserver::HandleValueChanged); }

private:
	void HandleValueChanged(T inValue) { m_UpdateAction(std::move(inValue)); }

	SmartValue<T>& m_SmartValue;
	engine::Callback<void(T)> m_UpdateAction;
};

} // namespace SmartData::Observed
