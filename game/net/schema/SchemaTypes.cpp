/*
 * Checks whether the local peer may raise an event, then takes one from the pool and addresses it.
 * Both public functions finish their checks before they call Take, so a refused call throws
 * without having taken an event. EventOf::Create passes the creator rules in from its template
 * arguments and casts the result to the concrete event class.
 */
#include "game/net/schema/SchemaTypes.h"

#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"

#include <stdexcept>

namespace schema
{

namespace
{

engine::Pooled<engine::NetEvent> Take(const engine::NetType& inType, EventTargets inTargets,
                                      engine::Reliability inReliability)
{
	auto event = engine::Pooled<engine::NetEvent>::Take(inType);
	event->SetTargets(inTargets);
	event->SetReliability(inReliability);
	return event;
}

} // namespace

engine::Pooled<engine::NetEvent> CreateGlobalEvent(const engine::NetType& inType, engine::EventSender inCreator,
                                                   EventTargets inTargets, Connection* inConnection,
                                                   engine::Reliability inReliability)
{
	// Other values of inCreator pass both checks. Nobody can't arrive through EventOf, whose
	// requires clauses remove the global overloads for it.
	if (inCreator == engine::EventSender::ServerOnly && !engine::Network::IsServer())
	{
		throw engine::NetError("You are not the server of, you can not raise this event");
	}
	if (inCreator == engine::EventSender::ClientsOnly && !engine::Network::IsClient())
	{
		throw engine::NetError("You are not the a client, you can not raise this event");
	}
	auto event = Take(inType, inTargets, inReliability);
	// Null unless the event is meant for one connection, as in the EventOf::Create overload that
	// passes EventTargets::OneConnection.
	event->SetTargetConnection(inConnection);
	return event;
}

engine::Pooled<engine::NetEvent> CreateEntityEvent(const engine::NetType& inType, engine::EventSender inCreator,
                                                   engine::NetEntity* inEntity, EventTargets inTargets)
{
	// Has to come first, because the checks below call methods of the entity.
	if (inEntity == nullptr)
	{
		throw std::invalid_argument("entity");
	}
	if (!inEntity->IsAttached())
	{
		throw engine::NetError("You can not raise events on entities which are not attached");
	}
	if (inCreator == engine::EventSender::Controller && !inEntity->IsController())
	{
		throw engine::NetError("You are not the controller of " + inEntity->ToString() +
		                       ", you can not raise this event");
	}
	if (inCreator == engine::EventSender::Owner && !inEntity->IsOwner())
	{
		throw engine::NetError("You are not the owner of " + inEntity->ToString() + ", you can not raise this event");
	}
	auto event = Take(inType, inTargets, engine::Reliability::Unreliable);
	event->SetTargetEntity(inEntity);
	return event;
}

} // namespace schema
