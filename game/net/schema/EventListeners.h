#pragma once

#include "engine/net/NetBehaviour.h"
#include "engine/net/NetListener.h"
#include "game/net/schema/SchemaNames.h"

namespace schema
{

// Combines the listener interfaces of all these events. The first argument only lets every name in a table follow a
// comma.
template <class, class... Events>
class ListenerToAll : public ListenerTo<Events>...
{
public:
	using ListenerTo<Events>::OnEvent...;

protected:
	~ListenerToAll() = default;
};

// clang-format off
#define GLOBAL_LISTENER(Name) , Name
#include "game/net/schema/table/Words.inc"
using ListenerToGlobalEvents = ListenerToAll<void
#include "game/net/schema/table/Events.inc"
>;
#include "game/net/schema/table/ClearWords.inc"

#define ENTITY_LISTENER(Name) , Name
#include "game/net/schema/table/Words.inc"
using ListenerToEntityEvents = ListenerToAll<void
#include "game/net/schema/table/Events.inc"
>;
#include "game/net/schema/table/ClearWords.inc"
// clang-format on

} // namespace schema

// A component that receives global events, and notifications of the network itself. Override `OnEvent` for the events
// you want; the others do nothing.
class GlobalEventListener : public engine::NetListener, public schema::ListenerToGlobalEvents
{
};

// A component on an entity that receives the events about it. State: the interface of the entity's state; may be
// omitted if the component doesn't use it.
template <class State = engine::NetState>
class EntityEventListener : public engine::NetBehaviourOf<State>, public schema::ListenerToEntityEvents
{
};
