#pragma once

// Every class of the message tables by name alone, and the interface by which listeners hear of each event:
// `ICreateBulletEventListener` with its one operation `OnEvent`.

namespace schema
{

template <class Event>
class ListenerTo
{
public:
	virtual void OnEvent(Event&) {}

protected:
	~ListenerTo() = default;
};

} // namespace schema

// clang-format off
#define TYPE(Role, Id, Order, Name, Class, Parent, Key) class Class;
#define EVENT(Id, Name, ...) class Name; using I##Name##Listener = schema::ListenerTo<Name>;
#include "game/net/schema/table/Words.inc"
#include "game/net/schema/table/States.inc"
#include "game/net/schema/table/Events.inc"
#include "game/net/schema/table/ClearWords.inc"
