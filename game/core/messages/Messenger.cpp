/*
 * Keeps one type-erased listener list per message in a table that all Messenger instantiations
 * share. The templates in the header cast a list back to its real type, which is valid only
 * because the stored signature is compared first, both when adding and when finding.
 * RemoveListener drops an entry once its list is empty.
 */
#include "game/core/messages/Messenger.h"

#include "engine/core/TypeNames.h"
#include "game/core/data/EnumType.h"

#include <map>

namespace
{

// Removed from the table together with the last listener.
struct Listeners
{
	// A type_info lives until the program ends, so keeping its address is enough.
	const std::type_info* Signature;
	// The shared pointer remembers how to delete the vector it was made with, although its type is
	// void.
	std::shared_ptr<void> List;
};

std::map<Messages, Listeners>& EventTable()
{
	// Never destroyed, because objects that are destroyed later at exit may still use it.
	static auto& table = *new std::map<Messages, Listeners>;
	return table;
}

std::string NameOf(Messages inEventType)
{
	return DataParsing::EnumType::Of<Messages>().ToText(static_cast<int>(inEventType));
}

} // namespace

bool MessengerInternal::HasListeners(Messages inEventType)
{
	return EventTable().contains(inEventType);
}

void* MessengerInternal::FindList(Messages inEventType, const std::type_info& inSignature)
{
	const auto found = EventTable().find(inEventType);
	// A null result does not tell a missing entry from one with another signature;
	// GetInvocationList asks HasListeners for that.
	return found != EventTable().end() && *found->second.Signature == inSignature ? found->second.List.get() : nullptr;
}

const std::shared_ptr<void>& MessengerInternal::OnListenerAdding(Messages inEventType,
                                                                 const std::type_info& inSignature,
                                                                 std::shared_ptr<void> (*inMakeList)())
{
	const auto found = EventTable().find(inEventType);
	if (found == EventTable().end())
	{
		return EventTable().emplace(inEventType, Listeners{&inSignature, inMakeList()}).first->second.List;
	}
	// For example, once Cash has a void(std::int64_t) listener, adding a void(int) one throws.
	if (*found->second.Signature != inSignature)
	{
		throw ListenerException("Attempting to add listener with inconsistent signature for event type " +
		                        NameOf(inEventType) + ". Current listeners have type " +
		                        engine::FullTypeName(*found->second.Signature) + " and listener being added has type " +
		                        engine::FullTypeName(inSignature));
	}
	return found->second.List;
}

void MessengerInternal::OnListenerRemoved(Messages inEventType)
{
	EventTable().erase(inEventType);
}

void MessengerInternal::OnBroadcasting(Messages inEventType, MessengerMode inMode)
{
	if (inMode == MessengerMode::REQUIRE_LISTENER && !HasListeners(inEventType))
	{
		throw BroadcastException("Broadcasting message " + NameOf(inEventType) + " but no listener found.");
	}
}

MessengerInternal::BroadcastException MessengerInternal::CreateBroadcastSignatureException(Messages inEventType)
{
	return BroadcastException("Broadcasting message " + NameOf(inEventType) +
	                          " but listeners have a different signature than the broadcaster.");
}
