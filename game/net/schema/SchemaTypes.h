#pragma once

#include "engine/net/NetCommand.h"
#include "engine/net/NetEvent.h"
#include "engine/net/NetState.h"
#include "engine/net/NetType.h"

// Building blocks for the classes of the message tables. Game code uses those classes: CombatEvents.h, WorldStates.h
// ...
namespace schema
{

using engine::Connection;
using engine::EventTargets;

using IntegerValue = int;
using FloatValue = float;
using BoolValue = bool;
using TextValue = engine::SharedText;
using VectorValue = engine::Vector3;
using QuaternionValue = engine::Quaternion;
using EntityValue = engine::EntityRef;
using TokenValue = engine::TokenHandle;
using GuidValue = engine::Guid;

// Create an event, addressed to its targets. Both throw a NetError if this peer may not create it.
engine::Pooled<engine::NetEvent> CreateGlobalEvent(const engine::NetType& inType, engine::EventSender inCreator,
                                                   engine::EventTargets inTargets, engine::Connection* inConnection,
                                                   engine::Reliability inReliability);
engine::Pooled<engine::NetEvent> CreateEntityEvent(const engine::NetType& inType, engine::EventSender inCreator,
                                                   engine::NetEntity* inEntity, engine::EventTargets inTargets);

// Base of the event classes, with the functions that create an event. They don't send it: fill it, then pass it to
// `Network::Send`.
//
//     const auto event = Player_JammerEvent::Create(engine::EventTargets::AllClients);
//     event->SetDuration(3.0f);
//     engine::Network::Send(event);
template <class Event, engine::EventSender GlobalCreator, engine::EventSender EntityCreator>
class EventOf : public engine::NetEvent
{
	static constexpr bool IS_GLOBAL = GlobalCreator != engine::EventSender::Nobody;
	static constexpr bool IS_ABOUT_ENTITY = EntityCreator != engine::EventSender::Nobody;

public:
	using Handle = engine::Pooled<Event>;

	// --- Global events ---
	static Handle Create(EventTargets inTargets, Connection* inConnection,
	                     engine::Reliability inReliability) requires IS_GLOBAL
	{
		return Cast(CreateGlobalEvent(Event::Meta(), GlobalCreator, inTargets, inConnection, inReliability));
	}
	static Handle Create(EventTargets inTargets,
	                     engine::Reliability inReliability = engine::Reliability::ReliableOrdered) requires IS_GLOBAL
	{
		return Create(inTargets, nullptr, inReliability);
	}
	static Handle Create(Connection* inConnection,
	                     engine::Reliability inReliability = engine::Reliability::ReliableOrdered) requires IS_GLOBAL
	{
		return Create(EventTargets::OneConnection, inConnection, inReliability);
	}
	// Creates an event for all peers.
	static Handle Create(engine::Reliability inReliability = engine::Reliability::ReliableOrdered) requires IS_GLOBAL
	{
		return Create(EventTargets::Everyone, nullptr, inReliability);
	}

	// --- Entity events, always unreliable ---
	static Handle Create(engine::NetEntity* inEntity,
	                     EventTargets inTargets = EventTargets::EntityEveryone) requires IS_ABOUT_ENTITY
	{
		return Cast(CreateEntityEvent(Event::Meta(), EntityCreator, inEntity, inTargets));
	}

	// Another name for Create.
	template <class... Arguments>
	static Handle Raise(const Arguments&... inArguments)
	{
		return Create(inArguments...);
	}

protected:
	using NetEvent::NetEvent;

private:
	static Handle Cast(const engine::Pooled<engine::NetEvent>& inEvent)
	{
		return Handle(static_cast<Event&>(*inEvent));
	}
};

// Base of the command classes. `Create` returns the input of a new command, to be filled and queued on the entity.
template <class Command>
class CommandOf : public engine::NetCommand
{
public:
	static auto Create()
	{
		const auto command = engine::Pooled<Command>::Take(Command::Meta());
		return engine::Pooled(command->Input());
	}

protected:
	using NetCommand::NetCommand;
};

// An array of objects that are nested in a state.
template <class Element, int Length>
class ObjectArray
{
public:
	ObjectArray(const engine::NetObject& inState, int inFirstObject) : m_State(&inState), m_First(inFirstObject) {}

	static constexpr int Size() { return Length; }
	Element& operator[](int inIndex) const { return static_cast<Element&>(*m_State->Object(m_First + inIndex)); }

	struct Iterator
	{
		const ObjectArray& Array;
		int Index;

		Element& operator*() const { return Array[Index]; }
		Iterator& operator++()
		{
			++Index;
			return *this;
		}
		bool operator!=(const Iterator& inOther) const { return Index != inOther.Index; }
	};
	Iterator begin() const { return {*this, 0}; }
	Iterator end() const { return {*this, Length}; }

private:
	const engine::NetObject* m_State;
	int m_First;
};

} // namespace schema
