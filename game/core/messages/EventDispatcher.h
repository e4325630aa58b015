#pragma once

#include "engine/core/Event.h"

#include <type_traits>

namespace Utilities
{

// Calls the listeners one by one and goes on when one of them fails, with an error that nobody overlooks.
class EventDispatcher
{
public:
	template <class... Args>
	static void DispatchEvents(const engine::Event<Args...>& inEvent, std::type_identity_t<Args>... inArguments)
	{
		for (const engine::Callback<void(Args...)>& listener : inEvent.Listeners())
		{
			try
			{
				listener(inArguments...);
			}
			catch (const std::exception& error)
			{
				LogFailure(error);
			}
		}
	}

private:
	static void LogFailure(const std::exception& inError);
};

} // namespace Utilities
