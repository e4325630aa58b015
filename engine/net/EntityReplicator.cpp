#include "engine/net/EntityReplicator.h"

#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Template.h"
#include "engine/net/CommandQueue.h"
#include "engine/net/EntityRegistry.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Replica.h"
#include "engine/net/Session.h"

#include <algorithm>
#include <array>

namespace engine
{

// The contents of an entity's spawn message.
struct SpawnMessage
{
	EntityId Id = 0;
	bool IsInScene = false;
	int Source = 0; // index in the scene, or template ID
	const NetType* Type = nullptr;
	bool HasControl = false;
	TokenHandle Token;
	Vector3 Position;
	Quaternion Rotation;
	std::vector<std::pair<int, WireValue>> Values;
};

namespace
{

constexpr int SOURCE_BITS = 16;
// Maximum distance from the origin in metres. The physics can't handle arbitrarily large numbers.
constexpr float WORLD = 1e5f;

// The pose of a new entity, with the compression of its type.
Property PlaceOf(const NetType& inType)
{
	return Property::Transform("", inType.SpawnPosition(), inType.SpawnRotation());
}

void WritePlace(const SceneObject& inObject, const NetType& inType, BitWriter& outMessage)
{
	// The peers would reject a position outside the world and disconnect, so the entity is sent at the origin.
	const bool isInWorld = inObject.Position().Length() < WORLD;
	const Vector3 position = isInWorld ? inObject.Position() : Vector3::Zero();
	const Quaternion rotation = isInWorld ? inObject.Rotation() : Quaternion();
	const std::array<NetValue, 3> slots{NetValue{{position.X, position.Y, position.Z, 0.0f}, 0, nullptr},
	                                    NetValue{{rotation.X, rotation.Y, rotation.Z, rotation.W}, 0, nullptr}};
	const Property place = PlaceOf(inType);
	WireValue::FromSlots(place, slots.data()).Write(place, outMessage);
}

void ReadPlace(SpawnMessage& outSpawn, BitReader& inMessage)
{
	std::array<NetValue, 3> slots;
	const Property place = PlaceOf(*outSpawn.Type);
	WireValue::Read(place, inMessage).ToSlots(place, slots.data());
	outSpawn.Position = {slots[0].Numbers[0], slots[0].Numbers[1], slots[0].Numbers[2]};
	if (!(outSpawn.Position.Length() < WORLD))
	{
		throw PacketError("an entity's position is out of range");
	}
	outSpawn.Rotation =
	    Quaternion{slots[1].Numbers[0], slots[1].Numbers[1], slots[1].Numbers[2], slots[1].Numbers[3]}.Normalized();
}

SpawnMessage ReadNew(BitReader& inMessage)
{
	SpawnMessage read;
	read.Id = inMessage.ReadEntityId();
	read.IsInScene = inMessage.ReadBool();
	read.Source = static_cast<int>(inMessage.ReadBits(SOURCE_BITS));
	read.Type = NetTypes::Find(static_cast<int>(inMessage.ReadBits(NetTypes::ID_BITS)));
	if (read.Type == nullptr || read.Type->GetKind() != NetType::Kind::State)
	{
		throw PacketError("an unknown entity type");
	}
	read.HasControl = inMessage.ReadBool();
	read.Token = TokenRegistry::Read(inMessage);
	if (!read.IsInScene)
	{
		ReadPlace(read, inMessage);
	}
	for (const Property& property : read.Type->Properties())
	{
		if (inMessage.ReadBool())
		{
			read.Values.emplace_back(property.Index, WireValue::Read(property, inMessage));
		}
	}
	return read;
}

void RunCallbacks(const NetEntity& inEntity, const PropertySet& inChanged)
{
	if (inChanged.any())
	{
		const Pooled<NetState> state(*inEntity.State());
		state->RunCallbacks(inChanged);
	}
}

} // namespace

// --- Local entities ---

void EntityReplicator::Attach(NetEntity& outEntity, TokenHandle inToken)
{
	if (!m_Session.IsServer() && m_Session.Server() == nullptr)
	{
		return;
	}
	const std::uint32_t creator = m_Session.IsServer() ? 0 : m_Session.Server()->Id();
	outEntity.Begin({EntityRegistry::NextId(creator), true, false, nullptr, std::move(inToken)});
	QueueSpawn(outEntity);
	outEntity.AnnounceAttached();
}

void EntityReplicator::Detach(NetEntity& outEntity)
{
	QueueDespawn(outEntity);
	outEntity.End();
}

void EntityReplicator::QueueDespawn(const NetEntity& inEntity)
{
	for (Link* link : LinksFor(inEntity))
	{
		Link::ReplicationState& entities = link->Entities();
		// An entity that was spawned and removed within one frame is not sent at all.
		if (std::erase(entities.New, inEntity.Id()) == 0)
		{
			link->LocalStates().Remove(inEntity.Id());
			entities.Despawns.push_back(inEntity.Id());
		}
	}
}

void EntityReplicator::SetController(NetEntity& outEntity, Connection* inClient, bool inHasControl)
{
	const bool wasTaken = outEntity.IncomingCommands() != nullptr;
	const Connection* previous = outEntity.Controller();
	if (previous == inClient && wasTaken == inHasControl)
	{
		return;
	}
	outEntity.SetController(inClient, inHasControl);
	for (Link* link : LinksFor(outEntity))
	{
		const bool hasControl = inHasControl && link->Connection() == inClient;
		const bool hadControl = wasTaken && link->Connection() == previous;
		const std::vector<EntityId>& unheard = link->Entities().New;
		const bool isTold = std::find(unheard.begin(), unheard.end(), outEntity.Id()) == unheard.end();
		if (hasControl == hadControl || !isTold)
		{
			continue;
		}
		BitWriter message = Session::StartMessage(MessageKind::Control);
		message.WriteEntityId(outEntity.Id());
		message.WriteBool(hasControl);
		link->Messages().Send(message);
		link->LocalStates().SetController(outEntity.Id(), link->Connection() == inClient);
	}
}

// Clients send only their own entities. The server sends each entity to all clients but its owner.
bool EntityReplicator::IsReplicatedTo(const NetEntity& inEntity, const Link& inLink) const
{
	return m_Session.IsServer() ? inEntity.OwningConnection() != inLink.Connection() : inEntity.IsOwner();
}

std::vector<Link*> EntityReplicator::LinksFor(const NetEntity& inEntity) const
{
	std::vector<Link*> links = m_Session.OpenLinks();
	std::erase_if(links,
	              [&](Link* inLink) { return !inLink->Entities().IsOpen || !IsReplicatedTo(inEntity, *inLink); });
	return links;
}

void EntityReplicator::QueueSpawn(const NetEntity& inEntity)
{
	for (Link* link : LinksFor(inEntity))
	{
		link->Entities().New.push_back(inEntity.Id());
	}
}

// --- Links ---

void EntityReplicator::Open(Link& outLink)
{
	outLink.Entities().IsOpen = true;
	for (const NetEntity* entity : EntityRegistry::All())
	{
		if (IsReplicatedTo(*entity, outLink))
		{
			outLink.Entities().New.push_back(entity->Id());
		}
	}
}

void EntityReplicator::Close(Link& outLink)
{
	outLink.Entities() = {};
	outLink.LocalStates().Clear();
}

void EntityReplicator::SendSpawns(Link& outLink)
{
	Link::ReplicationState& entities = outLink.Entities();
	std::erase_if(entities.InFlight, [&](const Link::ReplicationState::Creation& inCreation) {
		const NetEntity* entity = EntityRegistry::Find(inCreation.Entity);
		const bool hasArrived = outLink.Messages().IsDelivered(inCreation.Message);
		if (entity != nullptr && hasArrived)
		{
			outLink.LocalStates().Add(inCreation.Entity, entity->Values(), inCreation.IsController, inCreation.Step);
			outLink.LocalStates().SetController(inCreation.Entity, entity->Controller() == outLink.Connection());
		}
		return entity == nullptr || hasArrived;
	});
	if (!m_Session.IsServer())
	{
		// The server expects increasing IDs, and an entity may create another one before it is queued itself.
		std::ranges::sort(entities.New);
	}
	for (const EntityId id : std::exchange(entities.New, {}))
	{
		const NetEntity* entity = EntityRegistry::Find(id);
		try
		{
			if (entity != nullptr)
			{
				SendNew(outLink, *entity);
			}
		}
		catch (const std::exception& error)
		{
			// A client's token may leave too little room in the message for the rest.
			Log::Exception(entity->ToString(), error);
		}
	}
}

void EntityReplicator::SendNew(Link& outLink, const NetEntity& inEntity) const
{
	const NetType& type = inEntity.State()->Type();
	const bool isController = m_Session.IsServer() && inEntity.Controller() == outLink.Connection();
	const int source = std::max(inEntity.SceneIndex(), inEntity.TemplateId());
	BitWriter message = Session::StartMessage(MessageKind::Create);
	message.WriteEntityId(inEntity.Id());
	message.WriteBool(inEntity.SceneIndex() >= 0);
	message.WriteBits(static_cast<std::uint32_t>(source), SOURCE_BITS);
	message.WriteBits(static_cast<std::uint32_t>(type.Id()), NetTypes::ID_BITS);
	message.WriteBool(isController);
	TokenRegistry::Write(message, inEntity.AttachToken());
	if (inEntity.SceneIndex() < 0)
	{
		WritePlace(inEntity.Holder(), type, message);
	}
	for (const Property& property : type.Properties())
	{
		const bool isTold = type.ReceivedBy(isController).test(static_cast<std::size_t>(property.Index)) &&
		                    inEntity.Values().ChangedAt(property.Index) > 0;
		message.WriteBool(isTold);
		if (isTold)
		{
			inEntity.Values().Value(property.Index).Write(property, message);
		}
	}
	const std::uint32_t number = outLink.Messages().Send(message);
	outLink.Entities().InFlight.push_back({inEntity.Id(), number, isController, m_Session.Step()});
}

void EntityReplicator::SendDespawns(Link& outLink)
{
	for (const EntityId id : std::exchange(outLink.Entities().Despawns, {}))
	{
		BitWriter message = Session::StartMessage(MessageKind::Detach);
		message.WriteEntityId(id);
		outLink.Messages().Send(message);
	}
}

void EntityReplicator::End(NetEntity& outEntity)
{
	const bool isCopy = !outEntity.IsOwner() && outEntity.SceneIndex() < 0;
	Detach(outEntity);
	if (isCopy)
	{
		outEntity.Holder().Destroy();
	}
}

void EntityReplicator::HandleEnd(const Connection* inConnection)
{
	EntityRegistry::ForEach([&](NetEntity& inEntity) {
		if (!inEntity.IsOwner() && (!m_Session.IsServer() || inEntity.OwningConnection() == inConnection))
		{
			End(inEntity);
		}
		else if (inConnection != nullptr && inEntity.Controller() == inConnection)
		{
			SetController(inEntity, nullptr, false);
		}
	});
}

void EntityReplicator::RemoveAll()
{
	while (!EntityRegistry::All().empty())
	{
		End(*EntityRegistry::All().back());
	}
}

// --- Receiving ---

void EntityReplicator::HandleCreate(Link& inLink, BitReader& inMessage)
{
	constexpr int MAX_CLIENT_ENTITIES = 64;
	// Per second; enough for some dozens of throwing knives. Each spawn must reach all other clients, and is buffered
	// here for the slowest of them.
	constexpr int MAX_CREATION_BYTES = 4096;
	inLink.CountSpawn(static_cast<int>(inMessage.BitsLeft() / 8));
	if (m_Session.IsServer() && inLink.SpawnBytesIn() > MAX_CREATION_BYTES)
	{
		throw PacketError("too many new entities: " + std::to_string(inLink.SpawnBytesIn()) + " bytes in a second");
	}
	const SpawnMessage read = ReadNew(inMessage);
	if (inLink.RemoteStates().Knows(read.Id) || EntityRegistry::Find(read.Id) != nullptr)
	{
		throw PacketError("a new entity has the ID of an existing one");
	}
	if (m_Session.IsServer())
	{
		const bool isTheirs = read.Id >> ENTITY_NUMBER_BITS == inLink.Connection()->Id() && !read.HasControl;
		// IDs must not be reused: other clients may still have the entity that had the ID before.
		const bool isNewNumber = read.Id > inLink.RemoteStates().LastAdded();
		if (!inLink.Connection()->IsAdmitted() || !isTheirs || !isNewNumber || read.IsInScene ||
		    !EntityTemplates::MayComeFromClients(read.Source) || inLink.RemoteStates().Count() >= MAX_CLIENT_ENTITIES)
		{
			throw PacketError("a client can't create this entity");
		}
	}
	inLink.RemoteStates().Add(read.Id, *read.Type);

	SceneObject* copy = nullptr;
	if (!read.IsInScene)
	{
		copy = Template::Load(EntityTemplates::PathOf(read.Source)).Instantiate(read.Position, read.Rotation);
	}
	NetEntity* entity = read.IsInScene    ? m_Session.Scenes().Entity(read.Source)
	                    : copy != nullptr ? copy->GetComponent<NetEntity>()
	                                      : nullptr;
	if (entity != nullptr && read.IsInScene && entity->IsAttached())
	{
		// The server has attached it again, and its earlier despawn has not arrived or not been applied yet.
		Detach(*entity);
	}
	if (entity == nullptr || entity->IsAttached() || &entity->StateType() != read.Type)
	{
		if (copy != nullptr)
		{
			copy->Destroy();
		}
		if (m_Session.IsServer())
		{
			throw PacketError("an entity's state type doesn't match its template");
		}
		Log::Error("No object found for a new entity with the state " + read.Type->Name());
		return;
	}
	entity->SetTemplateId(read.IsInScene ? 0 : read.Source);
	Begin(*entity, read, inLink);
}

void EntityReplicator::Begin(NetEntity& outEntity, const SpawnMessage& inSpawn, const Link& inLink)
{
	Connection* owner = m_Session.IsServer() ? inLink.Connection() : nullptr;
	outEntity.Begin({inSpawn.Id, false, inSpawn.HasControl, owner, inSpawn.Token});
	PropertySet told;
	for (const auto& [index, value] : inSpawn.Values)
	{
		outEntity.Values().Take(index, value,
		                        {m_Session.PublishingStep(), static_cast<double>(inLink.ArrivedFrame()), 0.0, true});
		told.set(static_cast<std::size_t>(index));
	}
	QueueSpawn(outEntity);
	m_Session.CallLater([id = inSpawn.Id] {
		if (NetEntity* entity = EntityRegistry::Find(id))
		{
			entity->AnnounceAttached();
		}
	});
	AddChange(inSpawn.Id, told);
}

void EntityReplicator::AddChange(EntityId inEntity, const PropertySet& inProperties)
{
	const auto [change, isFirst] = m_Changes.try_emplace(inEntity);
	change->second |= inProperties;
	if (!isFirst)
	{
		return;
	}
	m_Session.CallLater([this, inEntity] {
		const auto node = m_Changes.extract(inEntity);
		if (const NetEntity* entity = EntityRegistry::Find(inEntity); entity != nullptr && !node.empty())
		{
			RunCallbacks(*entity, node.mapped());
		}
	});
}

void EntityReplicator::HandleDetach(Link& inLink, BitReader& inMessage)
{
	const EntityId id = inMessage.ReadEntityId();
	if (!inLink.RemoteStates().Knows(id))
	{
		return; // unknown here: its spawn message couldn't be sent
	}
	inLink.RemoteStates().Remove(id);
	m_Session.CallLater([this, id] {
		if (NetEntity* entity = EntityRegistry::Find(id))
		{
			End(*entity);
		}
	});
}

void EntityReplicator::HandleControl(BitReader& inMessage)
{
	const EntityId id = inMessage.ReadEntityId();
	const bool hasControl = inMessage.ReadBool();
	m_Session.CallLater([id, hasControl] {
		if (NetEntity* entity = EntityRegistry::Find(id))
		{
			entity->SetHasControl(hasControl);
		}
	});
}

void EntityReplicator::HandleValue(const Link& inLink, EntityId inEntity, const Property& inProperty,
                                   const WireValue& inValue)
{
	const NetEntity* entity = EntityRegistry::Find(inEntity);
	if (entity == nullptr)
	{
		return;
	}
	// The server applies values from clients immediately. Clients interpolate them with a delay.
	const bool isShownAtOnce = m_Session.IsServer();
	const bool isRepeated = WireValue::SupportsDelta(inProperty) && entity->Values().Value(inProperty.Index) == inValue;
	entity->Values().Take(inProperty.Index, inValue,
	                      {m_Session.PublishingStep(), static_cast<double>(inLink.ArrivedFrame()),
	                       static_cast<double>(inLink.PreviousFrame()), isShownAtOnce});
	if (!isRepeated && (isShownAtOnce || !Replica::IsDelayed(inProperty)))
	{
		AddChange(inEntity, PropertySet().set(static_cast<std::size_t>(inProperty.Index)));
	}
}

// --- Commands ---

void EntityReplicator::WriteCommands(const Link& inLink, BitWriter& outPacket)
{
	for (const EntityId id : m_Controlled)
	{
		const NetEntity* entity = EntityRegistry::Find(id);
		if (entity == nullptr)
		{
			continue;
		}
		CommandSender* commands = entity->OutgoingCommands();
		CommandReceiver* results = entity->IncomingCommands();
		if (commands != nullptr && commands->HasUnsent())
		{
			outPacket.WriteBool(true);
			outPacket.WriteEntityId(entity->Id());
			commands->Write(outPacket);
		}
		else if (results != nullptr && entity->Controller() == inLink.Connection() && results->HasResult())
		{
			outPacket.WriteBool(true);
			outPacket.WriteEntityId(entity->Id());
			results->WriteResult(outPacket);
		}
	}
	outPacket.WriteBool(false);
}

void EntityReplicator::ReadCommands(const Link& inLink, BitReader& inPacket)
{
	while (inPacket.ReadBool())
	{
		const EntityId id = inPacket.ReadEntityId();
		const NetEntity* entity = EntityRegistry::Find(id);
		if (NetTypes::Command() == nullptr)
		{
			throw PacketError("a command, but no command type is registered");
		}
		if (m_Session.IsServer())
		{
			// A client that has lost control may not know it yet. Its commands are read and ignored.
			const bool isController = entity != nullptr && entity->IncomingCommands() != nullptr &&
			                          entity->Controller() == inLink.Connection();
			CommandReceiver ignored;
			(isController ? *entity->IncomingCommands() : ignored).Read(inPacket, m_Session.ServerFrame());
			continue;
		}
		CommandSender ignored;
		CommandSender* commands = entity != nullptr ? entity->OutgoingCommands() : nullptr;
		const Pooled<NetCommand> command = (commands != nullptr ? *commands : ignored).ReadResult(inPacket);
		if (command)
		{
			m_Session.CallLater([id, command] {
				if (NetEntity* answered = EntityRegistry::Find(id))
				{
					answered->Execute(command, true);
				}
			});
		}
	}
}

// --- The frame ---

void EntityReplicator::ExecuteCommands()
{
	EntityRegistry::ForEach([](NetEntity& inEntity) { inEntity.ExecuteCommands(); });
}

void EntityReplicator::HandleStall()
{
	EntityRegistry::ForEach([](const NetEntity& inEntity) {
		if (CommandReceiver* commands = inEntity.IncomingCommands())
		{
			commands->HandleStall();
		}
	});
}

void EntityReplicator::ShowFrame(double inServerFrame)
{
	EntityRegistry::ForEach([&](const NetEntity& inEntity) {
		if (!inEntity.IsOwner())
		{
			const PropertySet different = inEntity.Values().Show(inServerFrame);
			// The controlling client drives the animator itself.
			inEntity.Values().MirrorAnimator(inEntity.IsController());
			RunCallbacks(inEntity, different);
		}
	});
}

void EntityReplicator::Simulate()
{
	m_Controlled.clear();
	EntityRegistry::ForEach([this](NetEntity& inEntity) {
		if (inEntity.IncomingCommands() != nullptr || inEntity.OutgoingCommands() != nullptr)
		{
			m_Controlled.push_back(inEntity.Id());
		}
		inEntity.Simulate();
	});
}

void EntityReplicator::Capture()
{
	EntityRegistry::ForEach([&](const NetEntity& inEntity) {
		if (inEntity.IsOwner() && !inEntity.IsFrozen())
		{
			RunCallbacks(inEntity, inEntity.Values().Capture(m_Session.Step()));
		}
	});
}

} // namespace engine
