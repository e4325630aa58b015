#pragma once

#include "engine/core/Trackable.h"
#include "engine/net/NetObject.h"

namespace engine
{

class Connection;

// Whom an event reaches: even numbers address peers, odd ones those that hold the entity.
enum class EventTargets
{
	None = 0,
	Everyone = 2, // the raiser, too
	Others = 4,
	OnlyServer = 6,
	AllClients = 8, // never the server
	OneConnection = 10,
	OnlySelf = 12,

	EntityEveryone = 1,
	EntityEveryoneExceptOwner = 3,
	EntityEveryoneExceptController = 5,
	EntityOnlyController = 7,
	EntityOnlyOwner = 9,
	EntityOnlySelf = 11,
	EntityEveryoneExceptOwnerAndController = 13,
	EntityOnlyControllerAndOwner = 15
};

enum class Reliability
{
	Unreliable = 0, // repeated in a few packets; may still get lost or overtake another
	ReliableOrdered = 2
};

// A one-shot message. Take one with `Pooled<X>::Take(type)`, address and fill it, and hand it to `Network::Send`.
class NetEvent : public NetObject
{
public:
	using NetObject::NetObject;

	EventTargets Targets() const { return m_Targets; }
	void SetTargets(EventTargets inTargets) { m_Targets = inTargets; }
	Connection* TargetConnection() const { return m_TargetConnection.Get(); }
	void SetTargetConnection(Connection* inConnection);
	// Makes it an event about that entity.
	EntityRef TargetEntity() const { return m_TargetEntity; }
	void SetTargetEntity(const EntityRef& inEntity) { m_TargetEntity = inEntity; }
	engine::Reliability Reliability() const { return m_Reliability; }
	void SetReliability(engine::Reliability inReliability) { m_Reliability = inReliability; }

	bool IsEntityEvent() const { return static_cast<int>(m_Targets) % 2 != 0; }

	// On receipt: whose connection it came in by. None for an event of this very peer.
	Connection* RaisedBy() const { return m_RaisedBy.Get(); }

	void Clear() override;

	// For the layer.
	void SetRaisedBy(Connection* inConnection);

private:
	EventTargets m_Targets = EventTargets::None;
	Ref<Connection> m_TargetConnection;
	EntityRef m_TargetEntity;
	engine::Reliability m_Reliability = engine::Reliability::ReliableOrdered;
	Ref<Connection> m_RaisedBy;
};

} // namespace engine
