/*
 * Writes the text of an exception caught by DispatchEvents to the error log, together with its
 * type.
 */
#include "game/core/messages/EventDispatcher.h"

#include "engine/core/TypeNames.h"

#include "engine/core/Log.h"

namespace Utilities
{

void EventDispatcher::LogFailure(const std::exception& inError)
{
	// typeid looks through the reference, so the log names the class actually thrown.
	engine::Log::Error("------------ FATAL ERROR while calling Delegate! --------------\n" +
	                   std::string(inError.what()) + "\n" + engine::FullTypeName(typeid(inError)));
}

} // namespace Utilities
