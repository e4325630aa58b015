#pragma once

#include "engine/core/Trackable.h"

#include <algorithm>
#include <cstddef>
#include <cstring>
#include <functional>
#include <memory>
#include <vector>

namespace engine
{

// Logs an exception of a listener, with the component that it belongs to. The other listeners are still called.
void LogListenerError(const std::exception& inError, const Trackable* inOwner = nullptr);

template <class Signature>
class Callback;

// A delegate: a comparable function object that holds an object with its member function, a plain function, or a lambda
// (whose copies are equal). Once a trackable object is destroyed, its callbacks do nothing.
template <class Result, class... Args>
class Callback<Result(Args...)>
{
public:
	Callback() = default;
	Callback(std::nullptr_t) {}

	template <class Object, class Base>
	requires std::is_base_of_v<Base, Object> Callback(Object* inObject, Result (Base::*inMember)(Args...))
	{
		BindMember(inObject, inMember);
	}
	template <class Object, class Base>
	requires std::is_base_of_v<Base, Object> Callback(const Object* inObject, Result (Base::*inMember)(Args...) const)
	{
		BindMember(inObject, inMember);
	}
	template <class Function>
	requires(!std::is_same_v<std::remove_cvref_t<Function>, Callback> &&
	         std::is_invocable_r_v<Result, std::remove_cvref_t<Function>&, Args...>) Callback(Function&& inFunction)
	{
		using Stored = std::decay_t<Function>;
		if constexpr (std::is_pointer_v<Stored>)
		{
			BindFunction(static_cast<Stored>(inFunction));
		}
		else
		{
			if constexpr (std::is_same_v<Stored, std::function<Result(Args...)>>)
			{
				if (!inFunction)
				{
					return;
				}
			}
			m_Function = std::make_shared<Stored>(std::forward<Function>(inFunction));
			m_Invoke = [](const Callback& inSelf, Args... inArgs) -> Result {
				return std::invoke(*static_cast<Stored*>(inSelf.m_Function.get()), std::forward<Args>(inArgs)...);
			};
		}
	}

	explicit operator bool() const { return m_Invoke != nullptr; }
	// Whether it is set and its trackable object, if it has one, still listens.
	bool IsAlive() const { return m_Invoke != nullptr && (!m_IsTracked || (m_Owner && m_Owner->IsListening())); }
	const Trackable* Owner() const { return m_Owner.Get(); }

	Result operator()(Args... inArgs) const
	{
		if (!IsAlive())
		{
			return Result();
		}
		return m_Invoke(*this, std::forward<Args>(inArgs)...);
	}

	bool operator==(const Callback& inOther) const
	{
		return m_Invoke == inOther.m_Invoke && m_Object == inOther.m_Object && m_Function == inOther.m_Function &&
		       std::memcmp(m_Member, inOther.m_Member, sizeof(m_Member)) == 0;
	}

private:
	template <class Function>
	void BindFunction(Function inFunction)
	{
		if (inFunction == nullptr)
		{
			return;
		}
		std::memcpy(m_Member, &inFunction, sizeof(inFunction));
		m_Invoke = [](const Callback& inSelf, Args... inArgs) -> Result {
			Function function;
			std::memcpy(&function, inSelf.m_Member, sizeof(function));
			return function(std::forward<Args>(inArgs)...);
		};
	}

	template <class Object, class Member>
	void BindMember(Object* inObject, Member inMember)
	{
		static_assert(sizeof(inMember) <= sizeof(m_Member));
		m_Object = const_cast<std::remove_const_t<Object>*>(inObject);
		std::memcpy(m_Member, &inMember, sizeof(inMember));
		if constexpr (std::is_base_of_v<Trackable, Object>)
		{
			m_IsTracked = true;
			m_Owner = Ref<const Trackable>(inObject);
		}
		m_Invoke = [](const Callback& inSelf, Args... inArgs) -> Result {
			Member member;
			std::memcpy(&member, inSelf.m_Member, sizeof(member));
			return (static_cast<Object*>(inSelf.m_Object)->*member)(std::forward<Args>(inArgs)...);
		};
	}

	using Invoke = Result (*)(const Callback&, Args...);

	Invoke m_Invoke = nullptr;
	void* m_Object = nullptr;
	unsigned char m_Member[2 * sizeof(void*)] = {};
	bool m_IsTracked = false;
	Ref<const Trackable> m_Owner;
	std::shared_ptr<void> m_Function;
};

// Observer pattern: calls its listeners in the order of their subscription. A listener added during a call is first
// called by the next; one removed during it is still called, unless its owner is destroyed. Subscriptions of destroyed
// objects end by themselves.
template <class... Args>
class Event : public Trackable
{
public:
	using Listener = Callback<void(Args...)>;

	void Add(Listener inListener)
	{
		std::vector<Listener>& listeners = Change();
		// Only when the list would grow, so that each subscription costs constant time on average.
		if (listeners.size() == listeners.capacity())
		{
			std::erase_if(listeners, [](const Listener& inOther) { return !inOther.IsAlive(); });
		}
		listeners.push_back(std::move(inListener));
	}
	template <class Object, class Member>
	void Add(Object* inObject, Member inMember)
	{
		Add(Listener(inObject, inMember));
	}

	// Removes the latest of the equal subscriptions. Does nothing if there is none.
	void Remove(const Listener& inListener)
	{
		if (m_Listeners == nullptr)
		{
			return;
		}
		const auto found = std::find(m_Listeners->rbegin(), m_Listeners->rend(), inListener);
		if (found != m_Listeners->rend())
		{
			const auto index = m_Listeners->rend() - found - 1;
			std::vector<Listener>& listeners = Change();
			listeners.erase(listeners.begin() + index);
		}
	}
	template <class Object, class Member>
	void Remove(Object* inObject, Member inMember)
	{
		Remove(Listener(inObject, inMember));
	}

	void Clear() { m_Listeners = nullptr; }
	bool IsEmpty() const
	{
		return m_Listeners == nullptr || std::none_of(m_Listeners->begin(), m_Listeners->end(),
		                                              [](const Listener& inListener) { return inListener.IsAlive(); });
	}
	// For callers that handle the exceptions of listeners themselves.
	std::vector<Listener> Listeners() const { return m_Listeners != nullptr ? *m_Listeners : std::vector<Listener>(); }

	// Like operator(), but the first exception of a listener ends it and reaches the caller.
	void Raise(Args... inArgs) const
	{
		const std::shared_ptr<std::vector<Listener>> snapshot = m_Listeners;
		for (std::size_t i = 0; snapshot != nullptr && i < snapshot->size(); ++i)
		{
			(*snapshot)[i](inArgs...);
		}
	}

	void operator()(Args... inArgs) const
	{
		// Copy-on-write: while this snapshot is held, changes are made to a copy.
		const std::shared_ptr<std::vector<Listener>> snapshot = m_Listeners;
		if (snapshot == nullptr)
		{
			return;
		}
		for (const Listener& listener : *snapshot)
		{
			try
			{
				listener(inArgs...);
			}
			catch (const std::exception& error)
			{
				LogListenerError(error, listener.Owner());
			}
		}
	}

private:
	std::vector<Listener>& Change()
	{
		if (m_Listeners == nullptr)
		{
			m_Listeners = std::make_shared<std::vector<Listener>>();
		}
		else if (m_Listeners.use_count() > 1)
		{
			m_Listeners = std::make_shared<std::vector<Listener>>(*m_Listeners);
		}
		return *m_Listeners;
	}

	std::shared_ptr<std::vector<Listener>> m_Listeners;
};

} // namespace engine
