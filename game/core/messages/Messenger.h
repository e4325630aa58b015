#pragma once

#include "game/core/messages/Messages.h"

#include "engine/core/Event.h"

#include <algorithm>
#include <iterator>
#include <stdexcept>
#include <typeinfo>

enum class MessengerMode
{
	DONT_REQUIRE_LISTENER,
	REQUIRE_LISTENER // a broadcast without listeners throws
};

// Listener table that all Messengers share. All listeners of a message take the same arguments.
class MessengerInternal
{
public:
	class ListenerException : public std::runtime_error
	{
	public:
		using std::runtime_error::runtime_error;
	};
	class BroadcastException : public std::runtime_error
	{
	public:
		using std::runtime_error::runtime_error;
	};

	static constexpr MessengerMode DEFAULT_MODE = MessengerMode::DONT_REQUIRE_LISTENER;

	template <class Signature>
	static void AddListener(Messages inEventType, engine::Callback<Signature> inListener)
	{
		const std::shared_ptr<void>& list =
		    OnListenerAdding(inEventType, typeid(Signature),
		                     []() -> std::shared_ptr<void> { return std::make_shared<List<Signature>>(); });
		auto& listeners = *static_cast<List<Signature>*>(list.get());
		std::erase_if(listeners, [](const auto& inOther) { return !inOther.IsAlive(); });
		listeners.push_back(std::move(inListener));
	}

	// An absent listener is no error.
	template <class Signature>
	static void RemoveListener(Messages inEventType, const engine::Callback<Signature>& inListener)
	{
		auto* list = static_cast<List<Signature>*>(FindList(inEventType, typeid(Signature)));
		if (list == nullptr)
		{
			return;
		}
		const auto last = std::find(list->rbegin(), list->rend(), inListener);
		if (last != list->rend())
		{
			list->erase(std::next(last).base());
		}
		if (list->empty())
		{
			OnListenerRemoved(inEventType);
		}
	}

	// Returns a copy, so that listeners can be added and removed during the broadcast. Throws if the listeners take
	// other arguments.
	template <class Signature>
	static std::vector<engine::Callback<Signature>> GetInvocationList(Messages inEventType)
	{
		const auto* list = static_cast<const List<Signature>*>(FindList(inEventType, typeid(Signature)));
		if (list == nullptr && HasListeners(inEventType))
		{
			throw CreateBroadcastSignatureException(inEventType);
		}
		return list != nullptr ? *list : List<Signature>();
	}

	static void OnBroadcasting(Messages inEventType, MessengerMode inMode);
	static BroadcastException CreateBroadcastSignatureException(Messages inEventType);

private:
	template <class Signature>
	using List = std::vector<engine::Callback<Signature>>;

	static bool HasListeners(Messages inEventType);
	// Returns nullptr if the message has no listeners, or if they take other arguments.
	static void* FindList(Messages inEventType, const std::type_info& inSignature);
	static const std::shared_ptr<void>& OnListenerAdding(Messages inEventType, const std::type_info& inSignature,
	                                                     std::shared_ptr<void> (*inMakeList)());
	static void OnListenerRemoved(Messages inEventType);
};

// Event bus (message bus, publish/subscribe) between parts of the program that don't know each other:
//
//     Messenger<std::int64_t>::Listen(this, Messages::Cash, &CashLabel::HandleCash);
//     Messenger<std::int64_t>::Broadcast(Messages::Cash, cash);
//
// Listeners are called in the order in which they were added, and stay until they are removed or their object is
// destroyed, even across scene loads. An exception thrown by a listener ends the broadcast and reaches the broadcaster.
template <class... Args>
requires(sizeof...(Args) <= 3) class Messenger
{
public:
	using Listener = engine::Callback<void(Args...)>;
	template <class Result>
	using ResultListener = engine::Callback<Result(Args...)>;

	static void AddListener(Messages inEventType, Listener inHandler)
	{
		MessengerInternal::AddListener(inEventType, std::move(inHandler));
	}
	static void RemoveListener(Messages inEventType, const Listener& inHandler)
	{
		MessengerInternal::RemoveListener(inEventType, inHandler);
	}
	// Adds a member function of a component as a listener until the component is next disabled.
	template <class Object>
	static void Listen(Object* inComponent, Messages inEventType, void (Object::*inHandler)(Args...))
	{
		const Listener listener(inComponent, inHandler);
		AddListener(inEventType, listener);
		inComponent->CallWhenDisabled([inEventType, listener] { RemoveListener(inEventType, listener); });
	}
	static void Broadcast(Messages inEventType, Args... inArgs, MessengerMode inMode = MessengerInternal::DEFAULT_MODE)
	{
		MessengerInternal::OnBroadcasting(inEventType, inMode);
		for (const Listener& listener : MessengerInternal::GetInvocationList<void(Args...)>(inEventType))
		{
			listener(inArgs...);
		}
	}

	// --- Listeners that return a result: the broadcaster gets each result before the next listener is called ---
	template <class Result>
	static void AddListener(Messages inEventType, ResultListener<Result> inHandler)
	{
		MessengerInternal::AddListener(inEventType, std::move(inHandler));
	}
	template <class Result>
	static void RemoveListener(Messages inEventType, const ResultListener<Result>& inHandler)
	{
		MessengerInternal::RemoveListener(inEventType, inHandler);
	}
	template <class Result>
	static void Broadcast(Messages inEventType, Args... inArgs, const engine::Callback<void(Result)>& inReturnCall,
	                      MessengerMode inMode = MessengerInternal::DEFAULT_MODE)
	{
		MessengerInternal::OnBroadcasting(inEventType, inMode);
		for (const ResultListener<Result>& listener :
		     MessengerInternal::GetInvocationList<Result(Args...)>(inEventType))
		{
			if (listener.IsAlive())
			{
				inReturnCall(listener(inArgs...));
			}
		}
	}
};
