#pragma once

// Only for EventTable.cpp and StateTable.cpp.

#include "engine/core/Component.h"
#include "engine/net/NetEvent.h"
#include "engine/net/NetType.h"
#include "game/net/schema/EventListeners.h"

#include <memory>
#include <string>
#include <typeindex>

namespace schema
{

// Builder for the metadata of one type of the message tables.
class TypeRow
{
public:
	using Make = std::unique_ptr<engine::NetObject> (*)();
	using Dispatch = void (*)(engine::NetEvent&, engine::Component&);

	TypeRow(engine::NetType::Kind inKind, int inId, const char* inName, const char* inKey, std::type_index inObject,
	        Make inMake);

	TypeRow& Extends(const engine::NetType* inParent);
	TypeRow& Events(engine::EventSender inGlobalAccepted, engine::EventSender inEntityAccepted, Dispatch inDispatch);
	TypeRow& Requests();
	TypeRow& LimitRelay(int inMostASecond);
	// Throws if inIndex is not the next index, because the accessors rely on the numbers in the tables.
	TypeRow& Add(int inIndex, engine::Property inProperty);
	TypeRow& Spawns(const engine::FloatCompression& inPosition, const engine::FloatCompression& inRotation);
	TypeRow& Nest(int inIndex, const std::string& inPath, const engine::NetType* inType, int inArrayIndex = -1);
	TypeRow& NestArray(int inIndex, const std::string& inName, const engine::NetType& inType, int inLength);

	engine::NetType::Description Take() { return std::move(m_Row); }

private:
	void Check(bool inIsInOrder, const std::string& inName) const;

	engine::NetType::Description m_Row;
};

template <class Class>
TypeRow RowOf(engine::NetType::Kind inKind, int inId, const char* inName, const char* inKey)
{
	return {inKind, inId,          inName,
	        inKey,  typeid(Class), []() -> std::unique_ptr<engine::NetObject> { return std::make_unique<Class>(); }};
}

// Returns nullptr for the network layer's own base classes.
template <class Parent>
const engine::NetType* MetaOf()
{
	if constexpr (requires { Parent::Meta(); })
	{
		return &Parent::Meta();
	}
	return nullptr;
}

template <class Event>
void DispatchTo(engine::NetEvent& inEvent, engine::Component& inListener)
{
	ListenerTo<Event>* listener = nullptr;
	if constexpr (std::is_base_of_v<ListenerTo<Event>, GlobalEventListener>)
	{
		// Fast path: nearly all listeners are of this class, and a direct cast to one of its many bases is slow.
		listener = dynamic_cast<GlobalEventListener*>(&inListener);
	}
	if (listener == nullptr)
	{
		listener = dynamic_cast<ListenerTo<Event>*>(&inListener);
	}
	if (listener != nullptr)
	{
		listener->OnEvent(static_cast<Event&>(inEvent));
	}
}

} // namespace schema
