#pragma once

#include "engine/core/Event.h"

#include <type_traits>

namespace Utilities
{

// Calls all listeners, even if some of them throw. Exceptions are logged as errors.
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
