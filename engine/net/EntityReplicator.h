#pragma once

#include "engine/net/EntityRef.h"
#include "engine/net/Link.h"
#include "engine/net/ProtocolToken.h"

#include <unordered_map>
#include <vector>

namespace engine
{

class NetEntity;
class Session;

// Entity replication: sends the spawns, despawns and controller changes of entities to the links, and applies those
// that arrive. The server relays the entities that its clients own.
class EntityReplicator
{
public:
	explicit EntityReplicator(Session& inSession) : m_Session(inSession) {}

	// --- Local entities ---
	void Attach(NetEntity& outEntity, TokenHandle inToken);
	void Detach(NetEntity& outEntity);
	// Removes the entity from the links. Its own callbacks are not called.
	void QueueDespawn(const NetEntity& inEntity);
	void SetController(NetEntity& outEntity, Connection* inClient, bool inHasControl);

	// --- Links ---
	// Call it once the peer has loaded the scene of the entities.
	void Open(Link& outLink);
	// Call it when the peer leaves that scene. Discards everything known about the peer's entities.
	void Close(Link& outLink);
	// Call SendSpawns before a frame's events are sent, and SendDespawns after them.
	void SendSpawns(Link& outLink);
	void SendDespawns(Link& outLink);
	// Removes the entities that the connection owned, and releases those that it controlled. On a client, removes
	// everything that came from the server.
	void HandleEnd(const Connection* inConnection);
	void RemoveAll();

	void HandleCreate(Link& inLink, BitReader& inMessage);
	void HandleDetach(Link& inLink, BitReader& inMessage);
	void HandleControl(BitReader& inMessage);
	void HandleValue(const Link& inLink, EntityId inEntity, const Property& inProperty, const WireValue& inValue);

	void WriteCommands(const Link& inLink, BitWriter& outPacket);
	void ReadCommands(const Link& inLink, BitReader& inPacket);

	// --- The frame ---
	void ExecuteCommands();
	void HandleStall();
	// On a client: sets interpolated values to that server frame.
	void ShowFrame(double inServerFrame);
	void Simulate();
	void Capture();

private:
	void Begin(NetEntity& outEntity, const struct SpawnMessage& inSpawn, const Link& inLink);
	bool IsReplicatedTo(const NetEntity& inEntity, const Link& inLink) const;
	std::vector<Link*> LinksFor(const NetEntity& inEntity) const;
	void QueueSpawn(const NetEntity& inEntity);
	void SendNew(Link& outLink, const NetEntity& inEntity) const;
	void End(NetEntity& outEntity);
	void AddChange(EntityId inEntity, const PropertySet& inProperties);

	Session& m_Session;
	std::vector<EntityId> m_Controlled; // entities with commands in this step
	// Changed properties whose callbacks run once this frame's packets are read.
	std::unordered_map<EntityId, PropertySet> m_Changes;
};

} // namespace engine
