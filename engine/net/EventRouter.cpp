#include "engine/net/EventRouter.h"

#include "engine/core/Log.h"
#include "engine/net/Link.h"
#include "engine/net/NetEntity.h"
#include "engine/net/NetListener.h"
#include "engine/net/Session.h"
#include "engine/net/WireValue.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>

namespace engine
{

namespace
{

constexpr int TARGET_BITS = 4;
constexpr int OFFSET_BITS = 4;
constexpr int OFFSETS = 1 << OFFSET_BITS; // steps in a frame

bool BelongsTo(const NetEntity* inEntity, const Connection* inConnection)
{
	return inEntity != nullptr &&
	       (inEntity->Controller() == inConnection || inEntity->OwningConnection() == inConnection);
}

} // namespace

void EventRouter::Send(const Pooled<NetEvent>& inEvent)
{
	inEvent->SetFrameOffset(static_cast<float>(m_Session.FrameOffset()));
	m_Sent.push_back(inEvent);
	if (IsAddressed(inEvent->Targets(), OwnRole(*inEvent, true)))
	{
		m_Own.push_back(inEvent);
	}
}

bool EventRouter::IsAddressed(EventTargets inTargets, const Role& inRole)
{
	switch (inTargets)
	{
	case EventTargets::Everyone:
	case EventTargets::EntityEveryone:
		return true;
	case EventTargets::Others:
		return !inRole.IsRaiser;
	case EventTargets::OnlyServer:
		return inRole.IsServer;
	case EventTargets::AllClients:
		return !inRole.IsServer;
	case EventTargets::OnlySelf:
	case EventTargets::EntityOnlySelf:
		return inRole.IsRaiser;
	case EventTargets::EntityEveryoneExceptOwner:
		return !inRole.IsOwner;
	case EventTargets::EntityEveryoneExceptController:
		return !inRole.IsController;
	case EventTargets::EntityOnlyController:
		return inRole.IsController;
	case EventTargets::EntityOnlyOwner:
		return inRole.IsOwner;
	case EventTargets::EntityEveryoneExceptOwnerAndController:
		return !inRole.IsOwner && !inRole.IsController;
	case EventTargets::EntityOnlyControllerAndOwner:
		return inRole.IsOwner || inRole.IsController;
	case EventTargets::OneConnection: // depends on the connection, see IsFor
	case EventTargets::None:
		break;
	}
	return false;
}

EventRouter::Role EventRouter::OwnRole(const NetEvent& inEvent, bool inIsRaiser) const
{
	const NetEntity* entity = inEvent.TargetEntity().Get();
	return {inIsRaiser, m_Session.IsServer(), entity != nullptr && entity->IsOwner(),
	        entity != nullptr && entity->IsController()};
}

// The role of a client, as seen by the server.
EventRouter::Role EventRouter::RoleOf(const Link& inLink, const NetEvent& inEvent)
{
	const NetEntity* entity = inEvent.TargetEntity().Get();
	return {inEvent.RaisedBy() == inLink.Connection(), false,
	        entity != nullptr && entity->OwningConnection() == inLink.Connection(),
	        entity != nullptr && entity->Controller() == inLink.Connection()};
}

void EventRouter::Distribute()
{
	DistributeTo(m_Session.OpenLinks());
	m_Sent.clear();
}

void EventRouter::DistributeEarly(Link& outLink) const
{
	DistributeTo(std::array{&outLink});
}

void EventRouter::DistributeTo(std::span<Link* const> inLinks) const
{
	for (const Pooled<NetEvent>& event : m_Sent)
	{
		try
		{
			std::optional<Encoded> encoded;
			for (Link* link : inLinks)
			{
				if (IsFor(*link, *event))
				{
					(encoded ? *encoded : encoded.emplace(Encode(*event))).SendTo(*link);
				}
			}
		}
		catch (const std::exception& error)
		{
			// For example because it is too long. The other events are still sent.
			Log::Exception(event->Type().Name(), error);
		}
	}
}

bool EventRouter::IsFor(Link& inLink, const NetEvent& inEvent) const
{
	const EventTargets targets = inEvent.Targets();
	if (!m_Session.IsServer())
	{
		return targets != EventTargets::OnlySelf && targets != EventTargets::EntityOnlySelf;
	}
	const bool isTarget = targets == EventTargets::OneConnection
	                          ? inEvent.TargetConnection() == inLink.Connection()
	                          : inLink.Connection()->IsAdmitted() && IsAddressed(targets, RoleOf(inLink, inEvent));
	// Events from clients must not pile up here for a client with a slow connection.
	const bool isTooMuch = inEvent.RaisedBy() != nullptr && inLink.Messages().IsCongested();
	// The client that raised it has dispatched it itself.
	return isTarget && !isTooMuch && inEvent.RaisedBy() != inLink.Connection();
}

EventRouter::Encoded EventRouter::Encode(const NetEvent& inEvent)
{
	// Unreliable events are repeated. Longer ones would crowd out the others, so they are sent reliably.
	constexpr int MAX_REPEATED = 256;
	Encoded encoded;
	encoded.Bits.WriteBits(static_cast<std::uint32_t>(inEvent.Type().Id()), NetTypes::ID_BITS);
	encoded.Bits.WriteBits(static_cast<std::uint32_t>(inEvent.Targets()), TARGET_BITS);
	const long offset = std::lround((inEvent.FrameOffset() + 0.5f) * OFFSETS);
	encoded.Bits.WriteBits(static_cast<std::uint32_t>(std::clamp(offset, 0L, OFFSETS - 1L)), OFFSET_BITS);
	if (inEvent.IsEntityEvent())
	{
		encoded.Bits.WriteEntityId(inEvent.TargetEntity().Id());
	}
	WriteAll(inEvent, encoded.Bits);
	encoded.IsUnreliable = inEvent.Reliability() == Reliability::Unreliable && encoded.Bits.ByteCount() <= MAX_REPEATED;
	if (!encoded.IsUnreliable)
	{
		const BitWriter event = std::exchange(encoded.Bits, Session::StartMessage(MessageKind::Event));
		encoded.Bits.Append(event);
	}
	return encoded;
}

void EventRouter::Encoded::SendTo(Link& outLink) const
{
	if (IsUnreliable)
	{
		outLink.Repeated().Send(Bits);
	}
	else
	{
		outLink.Messages().Send(Bits);
	}
}

void EventRouter::Read(Link& inLink, BitReader& inPacket, Reliability inReliability, bool inIsNew)
{
	const NetType* type = NetTypes::Find(static_cast<int>(inPacket.ReadBits(NetTypes::ID_BITS)));
	if (type == nullptr || type->GetKind() != NetType::Kind::Event)
	{
		throw PacketError("an unknown event");
	}
	const Pooled<NetEvent> event = Pooled<NetEvent>::Take(*type);
	event->SetTargets(static_cast<EventTargets>(inPacket.ReadBits(TARGET_BITS)));
	event->SetFrameOffset(static_cast<float>(inPacket.ReadBits(OFFSET_BITS)) / OFFSETS - 0.5f);
	if (event->IsEntityEvent())
	{
		event->SetTargetEntity(EntityRef(inPacket.ReadEntityId()));
	}
	event->SetReliability(inReliability);
	event->SetRaisedBy(inLink.Connection());
	ReadAll(*event, inPacket);
	if (inIsNew)
	{
		m_Session.CallLater([this, event] { HandleReceived(event); });
	}
}

void EventRouter::HandleReceived(const Pooled<NetEvent>& inEvent)
{
	if (!m_Session.IsServer())
	{
		Dispatch(*inEvent);
		return;
	}
	if (!IsAllowed(*inEvent))
	{
		return;
	}
	if (ShouldRelay(*inEvent))
	{
		// Sent with this frame's packets, so that it does not overtake the entities that it refers to.
		m_Sent.push_back(inEvent);
	}
	// For OneConnection the target is the server, because a client has no other connection.
	if (inEvent->Targets() == EventTargets::OneConnection || IsAddressed(inEvent->Targets(), OwnRole(*inEvent, false)))
	{
		Dispatch(*inEvent);
	}
}

bool EventRouter::ShouldRelay(const NetEvent& inEvent)
{
	const NetType& type = inEvent.Type();
	const int most = type.RelayLimit();
	if (type.IsRequest() || most == 0)
	{
		return !type.IsRequest(); // clients would mistake a request for the server's
	}
	std::erase_if(m_Relayed, [&](const RelayedEvent& inPassed) {
		return m_Session.Step() - inPassed.Step >= Network::STEPS_PER_SECOND;
	});
	const RelayedEvent next{&type, inEvent.RaisedBy() != nullptr ? inEvent.RaisedBy()->Id() : 0, m_Session.Step()};
	const auto before = std::count_if(m_Relayed.begin(), m_Relayed.end(), [&](const RelayedEvent& inPassed) {
		return inPassed.Type == next.Type && inPassed.Client == next.Client;
	});
	if (before >= most)
	{
		return false;
	}
	m_Relayed.push_back(next);
	return true;
}

// Checks on the server what the raising peer should have checked. A client that has just lost an entity may not know it
// yet, so a violation only drops the event.
bool EventRouter::IsAllowed(const NetEvent& inEvent)
{
	const Connection* raiser = inEvent.RaisedBy();
	if (raiser == nullptr || !raiser->IsAdmitted())
	{
		return false;
	}
	if (inEvent.IsEntityEvent())
	{
		const NetEntity* entity = inEvent.TargetEntity().Get();
		const EventSender sender = inEvent.Type().EntitySender();
		const bool isRight =
		    sender == EventSender::Anyone || sender == EventSender::ClientsOnly ||
		    (sender == EventSender::Controller && entity != nullptr && entity->Controller() == raiser) ||
		    (sender == EventSender::Owner && entity != nullptr && entity->OwningConnection() == raiser);
		if (!isRight || !BelongsTo(entity, raiser))
		{
			return false;
		}
	}
	else if (inEvent.Type().GlobalSender() != EventSender::Anyone &&
	         inEvent.Type().GlobalSender() != EventSender::ClientsOnly)
	{
		return false;
	}
	const std::vector<Property>& properties = inEvent.Type().Properties();
	return std::all_of(properties.begin(), properties.end(), [&](const Property& inProperty) {
		const bool isChecked = inProperty.Kind == PropertyKind::Entity && !inProperty.AllowsAnyEntity;
		const EntityRef named = isChecked ? inEvent.Entity(inProperty.Index) : EntityRef();
		return named.Id() == 0 || BelongsTo(named.Get(), raiser);
	});
}

void EventRouter::DispatchOwn()
{
	for (const Pooled<NetEvent>& event : std::exchange(m_Own, {}))
	{
		Dispatch(*event);
	}
}

void EventRouter::Dispatch(NetEvent& inEvent)
{
	if (!inEvent.IsEntityEvent())
	{
		NetListener::ForEach([&](NetListener& inListener) { inEvent.Type().Dispatch(inEvent, inListener); });
	}
	else if (NetEntity* entity = inEvent.TargetEntity().Get())
	{
		entity->DispatchEvent(inEvent);
	}
}

} // namespace engine
