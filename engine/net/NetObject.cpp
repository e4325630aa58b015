#include "engine/net/NetObject.h"

#include "engine/core/TypeNames.h"
#include "engine/net/NetEntity.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace engine
{

namespace
{

std::string NumberText(float inNumber)
{
	std::array<char, 32> text{};
	const auto end = std::to_chars(text.data(), text.data() + text.size(), inNumber).ptr;
	return {text.data(), end};
}

std::string ListText(const std::array<float, 4>& inNumbers, std::size_t inCount)
{
	std::string text;
	for (std::size_t i = 0; i < inCount; ++i)
	{
		text += (i == 0 ? "(" : ", ") + NumberText(inNumbers[i]);
	}
	return text + ")";
}

std::string GuidText(const Guid& inGuid)
{
	constexpr std::string_view DIGITS = "0123456789abcdef";
	std::string text;
	for (std::size_t i = 0; i < inGuid.size(); ++i)
	{
		text += i == 4 || i == 6 || i == 8 || i == 10 ? "-" : "";
		text += {DIGITS[inGuid[i] / 16], DIGITS[inGuid[i] % 16]};
	}
	return text;
}

std::string ValueText(const Property& inProperty, const NetValue& inValue)
{
	switch (inProperty.Kind)
	{
	case PropertyKind::Integer:
		return std::to_string(inValue.Integer);
	case PropertyKind::Bool:
		return inValue.Integer != 0 ? "true" : "false";
	case PropertyKind::Float:
		return NumberText(inValue.Numbers[0]);
	case PropertyKind::Vector:
	case PropertyKind::Transform:
		return ListText(inValue.Numbers, 3);
	case PropertyKind::Quaternion:
		return ListText(inValue.Numbers, 4);
	case PropertyKind::String:
		return inValue.Object != nullptr ? *std::static_pointer_cast<const std::string>(inValue.Object) : "";
	case PropertyKind::Entity:
	{
		const NetEntity* entity = EntityRef(static_cast<EntityId>(inValue.Integer)).Get();
		return entity != nullptr ? entity->ToString() : "none";
	}
	case PropertyKind::Guid:
		return GuidText(inValue.Object != nullptr ? *std::static_pointer_cast<const Guid>(inValue.Object) : Guid{});
	case PropertyKind::Token:
		break;
	}
	// Only the class name, because tokens contain tickets and other secrets.
	const auto* token = static_cast<const ProtocolToken*>(inValue.Object.get());
	return token != nullptr ? FullTypeName(typeid(*token)) : "none";
}

} // namespace

const std::string& SharedText::Text() const
{
	static const std::string empty;
	return m_Text != nullptr ? *m_Text : empty;
}

NetObject::NetObject(const NetType& inType) : m_Type(&inType), m_Slots(static_cast<std::size_t>(inType.SlotCount()))
{
	int properties = 0;
	int slots = 0;
	for (const NetType::Nested& nested : inType.Objects())
	{
		std::unique_ptr<NetObject>& object = m_Objects.emplace_back();
		if (nested.Type == nullptr)
		{
			continue;
		}
		object = nested.Type->Create();
		object->m_Root = this;
		object->m_PropertyOffset = properties;
		object->m_SlotOffset = slots;
		object->m_ObjectOffset = static_cast<int>(m_Objects.size());
		object->m_Slots.clear();
		properties += nested.Type->PropertyCount();
		slots += nested.Type->SlotCount();
	}
	NetObject::Clear();
}

NetObject::~NetObject() = default;

NetObject* NetObject::Object(int inIndex) const
{
	return inIndex == 0 ? const_cast<NetObject*>(this) : m_Objects[static_cast<std::size_t>(inIndex) - 1].get();
}

void NetObject::Clear()
{
	for (NetValue& slot : m_Slots)
	{
		slot.Numbers = {};
		slot.Integer = 0;
		slot.Object.reset();
	}
	// Nested objects have no slots of their own.
	for (const std::size_t index : Members(m_Slots.empty() ? PropertySet() : m_Type->Quaternions()))
	{
		m_Slots[static_cast<std::size_t>(m_Type->Properties()[index].FirstSlot)].Numbers[3] = 1.0f;
	}
	m_Changed.reset();
}

void NetObject::Mark(int inProperty)
{
	if (m_Root->m_Type->GetKind() != NetType::Kind::Event)
	{
		m_Root->m_Changed.set(static_cast<std::size_t>(m_PropertyOffset + Described(inProperty).Index));
	}
}

void NetObject::Release()
{
	if (--m_Holders == 0)
	{
		m_Type->Return(std::unique_ptr<NetObject>(this));
	}
}

void NetObject::SetInteger(int inProperty, int inValue)
{
	const Property& property = Described(inProperty);
	const int value = std::clamp(inValue, property.Min, property.Max);
	if (std::exchange(Slot(inProperty).Integer, value) != value)
	{
		Mark(inProperty);
	}
}

void NetObject::SetFloat(int inProperty, float inValue)
{
	if (!std::isfinite(inValue))
	{
		return;
	}
	const float value = Described(inProperty).Axes[0].Clamp(inValue);
	if (std::exchange(Slot(inProperty).Numbers[0], value) != value)
	{
		Mark(inProperty);
	}
}

void NetObject::SetBool(int inProperty, bool inValue)
{
	const int value = inValue ? 1 : 0;
	if (std::exchange(Slot(inProperty).Integer, value) != value)
	{
		Mark(inProperty);
	}
}

Vector3 NetObject::Vector(int inProperty) const
{
	const std::array<float, 4>& numbers = Slot(inProperty).Numbers;
	return {numbers[0], numbers[1], numbers[2]};
}

void NetObject::SetVector(int inProperty, const Vector3& inValue)
{
	if (!inValue.IsFinite())
	{
		return;
	}
	const auto& axes = Described(inProperty).Axes;
	const Vector3 value{axes[0].Clamp(inValue.X), axes[1].Clamp(inValue.Y), axes[2].Clamp(inValue.Z)};
	const Vector3 old = Vector(inProperty);
	Slot(inProperty).Numbers = {value.X, value.Y, value.Z, 0.0f};
	if (!(old == value))
	{
		Mark(inProperty);
	}
}

Quaternion NetObject::Quaternion(int inProperty) const
{
	const std::array<float, 4>& numbers = Slot(inProperty).Numbers;
	return {numbers[0], numbers[1], numbers[2], numbers[3]};
}

void NetObject::SetQuaternion(int inProperty, const engine::Quaternion& inValue)
{
	// Dot product above which rotations count as equal. A quaternion and its negation do not.
	constexpr float SAME_ROTATION = 0.999999f;
	const engine::Quaternion old = Quaternion(inProperty);
	const float likeness = Dot(old, inValue);
	if (!std::isfinite(likeness))
	{
		return;
	}
	Slot(inProperty).Numbers = {inValue.X, inValue.Y, inValue.Z, inValue.W};
	if (likeness <= SAME_ROTATION)
	{
		Mark(inProperty);
	}
}

SharedText NetObject::Text(int inProperty) const
{
	SharedText text;
	text.m_Text = std::static_pointer_cast<const std::string>(Slot(inProperty).Object);
	return text;
}

void NetObject::SetText(int inProperty, const SharedText& inValue)
{
	if (std::exchange(Slot(inProperty).Object, inValue.m_Text) != inValue.m_Text)
	{
		Mark(inProperty);
	}
}

TokenHandle NetObject::Token(int inProperty) const
{
	return std::static_pointer_cast<const ProtocolToken>(Slot(inProperty).Object);
}

void NetObject::SetToken(int inProperty, TokenHandle inValue)
{
	if (Slot(inProperty).Object != inValue)
	{
		Slot(inProperty).Object = std::move(inValue);
		Mark(inProperty);
	}
}

void NetObject::SetEntity(int inProperty, const EntityRef& inValue)
{
	Slot(inProperty).Integer = static_cast<int>(inValue.Id());
}

Guid NetObject::Guid(int inProperty) const
{
	const auto guid = std::static_pointer_cast<const engine::Guid>(Slot(inProperty).Object);
	return guid != nullptr ? *guid : engine::Guid{};
}

void NetObject::SetGuid(int inProperty, const engine::Guid& inValue)
{
	Slot(inProperty).Object = std::make_shared<const engine::Guid>(inValue);
}

std::string NetObject::ToString() const
{
	std::string text = "[" + m_Type->Name();
	for (const Property& property : m_Type->Properties())
	{
		if (!property.IsSecret)
		{
			text += " " + property.Path + "=" + ValueText(property, SlotAt(m_SlotOffset + property.FirstSlot));
		}
	}
	return text + "]";
}

} // namespace engine
