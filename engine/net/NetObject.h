#pragma once

#include "engine/maths/Quaternion.h"
#include "engine/net/EntityRef.h"
#include "engine/net/NetType.h"
#include "engine/net/ProtocolToken.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace engine
{

// Immutable shared string. A text property counts as changed if it gets another object, even with the same characters:
// keep the object for an unchanged text.
class SharedText
{
public:
	SharedText() = default; // empty
	SharedText(std::string inText) : m_Text(std::make_shared<const std::string>(std::move(inText))) {}
	SharedText(const char* inText) : SharedText(std::string(inText)) {}

	const std::string& Text() const;
	operator const std::string&() const { return Text(); }

private:
	friend class NetObject;
	std::shared_ptr<const std::string> m_Text;
};

using Guid = std::array<std::uint8_t, 16>;

// A value of any property kind.
struct NetValue
{
	std::array<float, 4> Numbers{};     // float, vector or quaternion
	std::int32_t Integer = 0;           // integer, bool or entity
	std::shared_ptr<const void> Object; // text, token or guid
};

// Base class of states, events, commands and the objects nested in them: the values of the properties, and which of
// them have changed. The game's classes derive from NetState, NetEvent, NetCommand or NetObject, pass their type, and
// add named accessors. A nested object uses the storage of the whole instance.
//
// `inProperty` is an index into this object's own properties, from 0, in the order of its type's table.
class NetObject
{
public:
	explicit NetObject(const NetType& inType);
	NetObject(const NetObject&) = delete;
	NetObject& operator=(const NetObject&) = delete;
	virtual ~NetObject();

	const NetType& Type() const { return *m_Type; }

	// --- Values. Setters clamp to the declared range, and mark the property as changed if the value differs. NaN and
	// infinity are ignored. Events, entity references and GUIDs are never marked as changed. ---
	int Integer(int inProperty) const { return Slot(inProperty).Integer; }
	void SetInteger(int inProperty, int inValue);
	float Float(int inProperty) const { return Slot(inProperty).Numbers[0]; }
	void SetFloat(int inProperty, float inValue);
	bool Bool(int inProperty) const { return Slot(inProperty).Integer != 0; }
	void SetBool(int inProperty, bool inValue);
	Vector3 Vector(int inProperty) const;
	void SetVector(int inProperty, const Vector3& inValue);
	engine::Quaternion Quaternion(int inProperty) const;
	void SetQuaternion(int inProperty, const engine::Quaternion& inValue);
	SharedText Text(int inProperty) const;
	void SetText(int inProperty, const SharedText& inValue);
	TokenHandle Token(int inProperty) const;
	void SetToken(int inProperty, TokenHandle inValue);
	EntityRef Entity(int inProperty) const { return EntityRef(static_cast<EntityId>(Slot(inProperty).Integer)); }
	void SetEntity(int inProperty, const EntityRef& inValue);
	engine::Guid Guid(int inProperty) const;
	void SetGuid(int inProperty, const engine::Guid& inValue);

	// --- The instance it belongs to ---
	NetObject& Root() const { return *m_Root; }
	// A nested object by its index in the type's list, from 1; 0 is the object itself. Returns nullptr for an array.
	NetObject* Object(int inIndex) const;
	int PropertyOffset() const { return m_PropertyOffset; }
	int SlotOffset() const { return m_SlotOffset; }
	int ObjectOffset() const { return m_ObjectOffset; }

	// The changed properties of the whole instance.
	PropertySet& Changed() const { return m_Root->m_Changed; }

	// For logs: "[TypeName First=1 Second=text]".
	std::string ToString() const;

	// For engine/net: resets it to a new instance's values.
	virtual void Clear();
	NetValue& SlotAt(int inSlot) const { return m_Root->m_Slots[static_cast<std::size_t>(inSlot)]; }

private:
	template <class T>
	friend class Pooled;

	const Property& Described(int inProperty) const
	{
		return m_Type->Properties()[static_cast<std::size_t>(m_Type->OwnProperties() + inProperty)];
	}
	NetValue& Slot(int inProperty) const { return SlotAt(Described(inProperty).FirstSlot + m_SlotOffset); }
	void Mark(int inProperty);
	void Release();

	const NetType* m_Type;
	NetObject* m_Root = this;
	int m_PropertyOffset = 0; // index of its first property in the instance
	int m_SlotOffset = 0;
	int m_ObjectOffset = 0;
	int m_Holders = 0;

	// Only used by the root object.
	std::vector<NetValue> m_Slots;
	PropertySet m_Changed;
	std::vector<std::unique_ptr<NetObject>> m_Objects;
};

// Reference-counted handle of an object from a type's object pool, or of an object nested in one. The object returns to
// the pool when the last handle is dropped. To keep a received event beyond the handler, copy it: `Pooled<X>
// kept(event)`.
template <class T>
class Pooled
{
public:
	Pooled() = default;
	Pooled(std::nullptr_t) {}
	explicit Pooled(T& inObject) : m_Object(&inObject) { ++m_Object->Root().m_Holders; }
	Pooled(const Pooled& inOther) : m_Object(inOther.m_Object)
	{
		if (m_Object != nullptr)
		{
			++m_Object->Root().m_Holders;
		}
	}
	Pooled(Pooled&& inOther) noexcept : m_Object(std::exchange(inOther.m_Object, nullptr)) {}
	template <class U>
	requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>) Pooled(const Pooled<U>& inOther)
	    : Pooled(inOther ? Pooled(*inOther) : Pooled())
	{
	}
	~Pooled()
	{
		if (m_Object != nullptr)
		{
			m_Object->Root().Release();
		}
	}
	Pooled& operator=(Pooled inOther) noexcept
	{
		std::swap(m_Object, inOther.m_Object);
		return *this;
	}

	// Takes an instance from the type's pool and clears it. The type must create a T or a class derived from it.
	static Pooled Take(const NetType& inType)
	{
		std::unique_ptr<NetObject> object = inType.Create();
		object->Clear();
		return Pooled(static_cast<T&>(*object.release()));
	}

	T* Get() const { return m_Object; }
	T* operator->() const { return m_Object; }
	T& operator*() const { return *m_Object; }
	explicit operator bool() const { return m_Object != nullptr; }

private:
	T* m_Object = nullptr;
};

} // namespace engine
