#pragma once

#include "engine/net/BitStream.h"
#include "engine/net/NetEvent.h"

#include <span>
#include <vector>

namespace engine
{

class Link;
class Session;

// Brings events to their targets. On the server it also checks what clients raise, and passes it on.
class EventRouter
{
public:
	explicit EventRouter(Session& inSession) : m_Session(inSession) {}

	void Send(const Pooled<NetEvent>& inEvent);
	// Hands what was sent since the last call to the links that it concerns.
	void Distribute();
	// The same for one link alone, which will not be open any more when the frame publishes.
	void DistributeEarly(Link& outLink) const;
	// Those of this peer that it is a target of itself.
	void DispatchOwn();

	// An event that came before is only read.
	void Read(Link& inLink, BitReader& inPacket, Reliability inReliability, bool inIsNew);

private:
	// How a peer stands to an event.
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

	// Where a client can't say as much as he likes.
	struct PassedOn
	{
		const NetType* Type;
		std::uint32_t Client;
		int Step;
	};

	Session& m_Session;
	std::vector<PassedOn> m_PassedOn; // in the last second
	std::vector<Pooled<NetEvent>> m_Sent;
	std::vector<Pooled<NetEvent>> m_Own;
};

} // namespace engine
