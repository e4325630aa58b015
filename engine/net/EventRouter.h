#pragma once

#include "engine/net/BitStream.h"
#include "engine/net/NetEvent.h"

#include <span>
#include <vector>

namespace engine
{

class Link;
class Session;

// Delivers network events (remote procedure calls) to their targets. On the server it also validates the events that
// clients raise, and relays them.
class EventRouter
{
public:
	explicit EventRouter(Session& inSession) : m_Session(inSession) {}

	void Send(const Pooled<NetEvent>& inEvent);
	// Sends the events raised since the last call to the links that they are for.
	void Distribute();
	// Like Distribute, but for a single link that will be closed before the frame's packets are sent.
	void DistributeEarly(Link& outLink) const;
	// Dispatches the events that this peer has raised and is a target of itself.
	void DispatchOwn();

	// Duplicates are parsed, but have no effect.
	void Read(Link& inLink, BitReader& inPacket, Reliability inReliability, bool inIsNew);

private:
	// The relation of a peer to an event.
	struct Role
	{
		bool IsRaiser = false;
		bool IsServer = false;
		bool IsOwner = false;
		bool IsController = false;
	};
	static bool IsAddressed(EventTargets inTargets, const Role& inRole);
	Role OwnRole(const NetEvent& inEvent, bool inIsRaiser) const;
	static Role RoleOf(const Link& inLink, const NetEvent& inEvent);

	void HandleReceived(const Pooled<NetEvent>& inEvent);
	static bool IsAllowed(const NetEvent& inEvent);
	bool ShouldRelay(const NetEvent& inEvent);
	void DistributeTo(std::span<Link* const> inLinks) const;
	bool IsFor(Link& inLink, const NetEvent& inEvent) const;

	struct Encoded
	{
		BitWriter Bits;
		bool IsUnreliable = false;

		void SendTo(Link& outLink) const;
	};
	static Encoded Encode(const NetEvent& inEvent);
	static void Dispatch(NetEvent& inEvent);

	// An event that was relayed, for the rate limit.
	struct RelayedEvent
	{
		const NetType* Type;
		std::uint32_t Client;
		int Step;
	};

	Session& m_Session;
	std::vector<RelayedEvent> m_Relayed; // in the last second
	std::vector<Pooled<NetEvent>> m_Sent;
	std::vector<Pooled<NetEvent>> m_Own;
};

} // namespace engine
