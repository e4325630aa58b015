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

// Entities coming, changing and going: tells the links of this peer's, and builds and moves those that the links tell
// of. The server passes on what its clients own.
class EntityReplicator
{
public:
	explicit EntityReplicator(Session& inSession) : m_Session(inSession) {}

	// --- For their owners ---
	void Attach(NetEntity& outEntity, TokenHandle inToken);
	void Detach(NetEntity& outEntity);
	// The links let go of it. Its own callbacks are not called.
	void QueueDespawn(const NetEntity& inEntity);
	void SetController(NetEntity& outEntity, Connection* inClient, bool inHasControl);

	// --- Links ---
	// The other end stands in the scene where the entities are.
	void Open(Link& outLink);
	// It leaves that scene, and with it all that it knew.
	void Close(Link& outLink);
	// Before a frame's events, and after them.
	void SendSpawns(Link& outLink);
	void SendDespawns(Link& outLink);
	// What that connection owned ends, and what it controlled is free. On a client everything from the server ends.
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
	// On a client: interpolated values move to that frame.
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
	std::vector<EntityId> m_Steered; // by commands, in this step
	// What the callbacks have to hear of once this frame's packets are read.
	std::unordered_map<EntityId, PropertySet> m_Changes;
};

} // namespace engine
