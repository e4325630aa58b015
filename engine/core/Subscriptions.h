#pragma once

#include "engine/core/Event.h"

#include <functional>
#include <utility>
#include <vector>

namespace engine
{

// Subscribes a member function to the event and returns a function that ends the subscription.
template <class... Args, class Object, class Member>
std::function<void()> Subscribe(Event<Args...>& outEvent, Object* inObject, Member inMember)
{
	const typename Event<Args...>::Listener listener(inObject, inMember);
	outEvent.Add(listener);
	return [event = Ref(outEvent), listener] {
		if (event)
		{
			event->Remove(listener);
		}
	};
}

// Subscriptions that end together: with End, or with this object. For listeners that change over to other objects, such
// as the next weapon in the hand.
class Subscriptions
{
public:
	Subscriptions() = default;
	Subscriptions(const Subscriptions&) = delete;
	Subscriptions& operator=(const Subscriptions&) = delete;
	~Subscriptions() { End(); }

	template <class... Args, class Object, class Member>
	void Add(Event<Args...>& outEvent, Object* inObject, Member inMember)
	{
		m_Ends.push_back(Subscribe(outEvent, inObject, inMember));
	}
	void End()
	{
		for (const std::function<void()>& end : std::exchange(m_Ends, {}))
		{
			end();
		}
	}
	bool IsEmpty() const { return m_Ends.empty(); }

private:
	std::vector<std::function<void()>> m_Ends;
};

} // namespace engine
