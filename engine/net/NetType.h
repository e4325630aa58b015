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

// Whose event it may be, apart from the server's; checked where it is created (by the game), and again when it comes in
// (by the layer).
enum class EventSender : std::uint8_t
{
	Nobody, // not raised in this form at all
	Anyone,
	ServerOnly,
	ClientsOnly,
	Controller, // of the entity that the event is about
	Owner
};

// Everything the layer knows of one kind of message, and the pool of its instances. Built once a process from a table
// row:
//
//     NetType GAME_STATE({.Id = 63, .Key = ..., .Name = "B_GameState", .Kind = NetType::Kind::State,
//                         .Object = typeid(IB_GameState), .Make = [] { return std::make_unique<B_GameState>(); },
//                         .Properties = {Property::Integer("GameState", 0, 15), ...}});
class NetType
{
public:
	enum class Kind : std::uint8_t
	{
		Object, // lives inside a state or a command
		Command,
		Event,
		State
	};

	// An object inside every instance. The properties of nested objects come first, in this order, then the type's own.
	struct Nested
	{
		// None for an array itself, which counts as an object but holds no property; its elements follow it.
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
		// What code knows the type by: the interface of a state, the class of an event.
		std::type_index Object = typeid(void);
		std::unique_ptr<NetObject> (*Make)() = nullptr;
		std::vector<Property> Properties{};
		std::vector<Nested> Objects{};
		// States: how the place of a new entity travels, each axis and each component.
		FloatCompression SpawnPosition{};
		FloatCompression SpawnRotation{};
		// Events: who may raise it to peers, and who about an entity.
		EventSender GlobalSender = EventSender::Nobody;
		EventSender EntitySender = EventSender::Nobody;
		// Events: when a client raises it, it ends at the server, whatever targets it names.
		bool IsRequest = false;
		// Events: how many of one client's reach the others; 0 for all.
		int RelayLimit = 0;
		// Events: calls the listener when it wants this event, and does nothing otherwise.
		void (*Dispatch)(NetEvent& inEvent, Component& inListener) = nullptr;
	};

	// Limits of one state in one packet. A single property beyond them still goes out, alone.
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

	// Of one whole instance, nested objects included.
	const std::vector<Property>& Properties() const { return m_Properties; }
	const std::vector<Nested>& Objects() const { return m_Description.Objects; }
	int ObjectCount() const { return 1 + static_cast<int>(m_Description.Objects.size()); }
	int SlotCount() const { return m_SlotCount; }
	int PropertyCount() const { return static_cast<int>(m_Properties.size()); }
	int PropertyIdBits() const { return m_PropertyIdBits; }
	// Those that a controller gets, or everybody else.
	const PropertySet& ReceivedBy(bool inIsController) const { return m_ReceivedBy[inIsController ? 1 : 0]; }
	const PropertySet& Interpolated() const { return m_Interpolated; }
	// What changes all the time on something that moves, for others than its controller.
	const PropertySet& Moving() const { return m_Moving; }
	int MovingCount() const { return m_MovingCount; }
	// Those that a new instance does not have all zero.
	const PropertySet& Quaternions() const { return m_Quaternions; }
	// How the place of a new entity travels with it.
	const FloatCompression& SpawnPosition() const { return m_Description.SpawnPosition; }
	const FloatCompression& SpawnRotation() const { return m_Description.SpawnRotation; }
	// Where the type's own properties begin behind those of its nested objects.
	int OwnProperties() const { return m_OwnProperties; }

	// --- The pool: first in, first out ---
	// The instance as it was returned, or a new one. The layer's `Pooled<T>::Take` clears it, too.
	std::unique_ptr<NetObject> Create() const;
	// An instance of another type, or none, is ignored.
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

// The types that may travel, known by three keys. Registered at the start of the network; a type id names the same type
// on both ends.
class NetTypes
{
public:
	static constexpr int ID_BITS = 8;
	static constexpr int MAX_ID = (1 << ID_BITS) - 1;

	// Throws a NetError when one of the three keys is taken.
	static void Register(const NetType& inType);
	static const NetType* Find(int inId);
	static const NetType* Find(const TypeKey& inKey);
	static const NetType* Find(std::type_index inObject);
	// By the name of the state, as templates and scenes give it.
	static const NetType* Find(std::string_view inName);
	// The first command type; all entities are steered by it.
	static const NetType* Command();
	// In the order of their registration.
	static const std::vector<const NetType*>& All();
	static void Clear();
};

} // namespace engine
