#pragma once

// Declares every class of the message tables, and the interface by which listeners receive each event, such as
// `ICreateBulletEventListener` with its only function `OnEvent`.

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
