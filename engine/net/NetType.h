#pragma once

#include "engine/net/Property.h"
#include "engine/net/PropertySet.h"

#include <array>
#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

namespace engine
{

class Component;
class NetEvent;
class NetObject;

using TypeKey = std::array<std::uint8_t, 16>;

// Who may raise an event, apart from the server. Checked by the game when the event is created, and by EventRouter when
// the server receives it.
enum class EventSender : std::uint8_t
{
	Nobody, // can't be raised in this form
	Anyone,
	ServerOnly,
	ClientsOnly,
	Controller, // of the entity that the event is about
	Owner
};

// Describes one type of state, event, command or nested object, and owns the object pool of its instances. Built once
// per process from a table row:
//
//     NetType GAME_STATE({.Id = 63, .Key = ..., .Name = "B_GameState", .Kind = NetType::Kind::State,
//                         .Object = typeid(IB_GameState), .Make = [] { return std::make_unique<B_GameState>(); },
//                         .Properties = {Property::Integer("GameState", 0, 15), ...}});
class NetType
{
public:
	enum class Kind : std::uint8_t
	{
		Object, // nested in a state or a command
		Command,
		Event,
		State
	};

	// A nested object of each instance. The properties of nested objects come first, in this order, then the type's
	// own.
	struct Nested
	{
		// nullptr for an array itself, which counts as an object but has no properties. Its elements follow it.
		const NetType* Type = nullptr;
		std::string Path{};  // "Input", "Players[]"
		int ArrayIndex = -1; // of an element
	};

	struct Description
	{
		int Id = 0;
		TypeKey Key{};
		std::string Name{};
		NetType::Kind Kind = Kind::State;
		// The C++ type that identifies it: the interface of a state, the class of an event.
		std::type_index Object = typeid(void);
		std::unique_ptr<NetObject> (*Make)() = nullptr;
		std::vector<Property> Properties{};
		std::vector<Nested> Objects{};
		// States: the compression of a new entity's position (each axis) and rotation (each component).
		FloatCompression SpawnPosition{};
		FloatCompression SpawnRotation{};
		// Events: who may raise it without an entity, and who about an entity.
		EventSender GlobalSender = EventSender::Nobody;
		EventSender EntitySender = EventSender::Nobody;
		// Events: if a client raises it, only the server receives it, whatever its targets.
		bool IsRequest = false;
		// Events: rate limit per client and second for relaying it to other clients; 0 for no limit.
		int RelayLimit = 0;
		// Events: calls the listener if it implements the event's interface.
		void (*Dispatch)(NetEvent& inEvent, Component& inListener) = nullptr;
	};

	// Limits for the changes of one state in one packet. A single property that exceeds them is sent alone.
	static constexpr int PACKET_BITS = 512;
	static constexpr int PACKET_PROPERTIES = 16;
	static constexpr int PROPERTY_COUNT_BITS = 5;

	explicit NetType(Description inDescription);
	~NetType();
	NetType(const NetType&) = delete;
	NetType& operator=(const NetType&) = delete;

	int Id() const { return m_Description.Id; }
	const TypeKey& Key() const { return m_Description.Key; }
	const std::string& Name() const { return m_Description.Name; }
	NetType::Kind GetKind() const { return m_Description.Kind; }
	std::type_index Object() const { return m_Description.Object; }
	EventSender GlobalSender() const { return m_Description.GlobalSender; }
	EventSender EntitySender() const { return m_Description.EntitySender; }
	bool IsRequest() const { return m_Description.IsRequest; }
	int RelayLimit() const { return m_Description.RelayLimit; }

	// Of the whole instance, including nested objects.
	const std::vector<Property>& Properties() const { return m_Properties; }
	const std::vector<Nested>& Objects() const { return m_Description.Objects; }
	int ObjectCount() const { return 1 + static_cast<int>(m_Description.Objects.size()); }
	int SlotCount() const { return m_SlotCount; }
	int PropertyCount() const { return static_cast<int>(m_Properties.size()); }
	int PropertyIdBits() const { return m_PropertyIdBits; }
	// The properties that the controller receives, or those that all others do.
	const PropertySet& ReceivedBy(bool inIsController) const { return m_ReceivedBy[inIsController ? 1 : 0]; }
	const PropertySet& Interpolated() const { return m_Interpolated; }
	// Properties that change all the time while an entity moves, except those for its controller only.
	const PropertySet& Moving() const { return m_Moving; }
	int MovingCount() const { return m_MovingCount; }
	// The properties whose default value is not zero.
	const PropertySet& Quaternions() const { return m_Quaternions; }
	// The compression of a new entity's position and rotation.
	const FloatCompression& SpawnPosition() const { return m_Description.SpawnPosition; }
	const FloatCompression& SpawnRotation() const { return m_Description.SpawnRotation; }
	// Index of the type's first own property, after those of its nested objects.
	int OwnProperties() const { return m_OwnProperties; }

	// --- The object pool: first in, first out ---
	// Returns a new instance, or a used one with its old values. `Pooled<T>::Take` also clears it.
	std::unique_ptr<NetObject> Create() const;
	// Ignores nullptr and instances of other types.
	void Return(std::unique_ptr<NetObject>&& inInstance) const;

	void Dispatch(NetEvent& inEvent, Component& inListener) const;

private:
	void AddProperties(const std::vector<Property>& inProperties, const std::string& inPath, int inObjectIndex,
	                   int inArrayIndex);

	Description m_Description;
	std::vector<Property> m_Properties;
	int m_SlotCount = 0;
	int m_PropertyIdBits = 0;
	int m_OwnProperties = 0;
	int m_OwnSlots = 0;
	std::array<PropertySet, 2> m_ReceivedBy;
	PropertySet m_Interpolated;
	PropertySet m_Moving;
	int m_MovingCount = 0;
	PropertySet m_Quaternions;
	mutable std::deque<std::unique_ptr<NetObject>> m_Pool;
};

// Registry of network types by ID, key and C++ type. Filled at the start of the network; an ID must name the same type
// on both ends.
class NetTypes
{
public:
	static constexpr int ID_BITS = 8;
	static constexpr int MAX_ID = (1 << ID_BITS) - 1;

	// Throws a NetError if the ID, key or C++ type is registered already.
	static void Register(const NetType& inType);
	static const NetType* Find(int inId);
	static const NetType* Find(const TypeKey& inKey);
	static const NetType* Find(std::type_index inObject);
	// By the type's name, which templates and scenes use for states.
	static const NetType* Find(std::string_view inName);
	// The command type. All controlled entities use the first one registered.
	static const NetType* Command();
	// In the order of registration.
	static const std::vector<const NetType*>& All();
	static void Clear();
};

} // namespace engine
