#pragma once

#include "engine/core/Trackable.h"
#include "engine/net/NetObject.h"

namespace engine
{

class Connection;

// Who receives an event. Even numbers address peers, odd ones depend on the event's entity.
enum class EventTargets
{
	None = 0,
	Everyone = 2, // including the sender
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
	Unreliable = 0, // sent several times; may be lost or reordered
	ReliableOrdered = 2
};

// Network event (remote procedure call, RPC). Take one with `Pooled<X>::Take(type)`, address and fill it, and pass it
// to `Network::Send`. Events above 256 bytes are always sent reliably.
class NetEvent : public NetObject
{
public:
	using NetObject::NetObject;

	EventTargets Targets() const { return m_Targets; }
	void SetTargets(EventTargets inTargets) { m_Targets = inTargets; }
	Connection* TargetConnection() const { return m_TargetConnection.Get(); }
	void SetTargetConnection(Connection* inConnection);
	// The entity that the event is about. Only used if the targets are relative to an entity.
	EntityRef TargetEntity() const { return m_TargetEntity; }
	void SetTargetEntity(const EntityRef& inEntity) { m_TargetEntity = inEntity; }
	engine::Reliability Reliability() const { return m_Reliability; }
	void SetReliability(engine::Reliability inReliability) { m_Reliability = inReliability; }

	bool IsEntityEvent() const { return static_cast<int>(m_Targets) % 2 != 0; }

	// On receipt: the connection that it came from; nullptr for an event raised by this peer.
	Connection* RaisedBy() const { return m_RaisedBy.Get(); }

	// For lag compensation: a client displays a moment between two server frames. When it raised the event, that moment
	// was later than its `Network::ServerFrame()` by this fraction of a frame, -0.5 to 0.5.
	float FrameOffset() const { return m_FrameOffset; }
	void SetFrameOffset(float inOffset) { m_FrameOffset = inOffset; }

	void Clear() override;

	// The server does not send the event to this connection.
	void SetRaisedBy(Connection* inConnection);

private:
	EventTargets m_Targets = EventTargets::None;
	Ref<Connection> m_TargetConnection;
	EntityRef m_TargetEntity;
	engine::Reliability m_Reliability = engine::Reliability::ReliableOrdered;
	Ref<Connection> m_RaisedBy;
	float m_FrameOffset = 0.0f;
};

} // namespace engine
