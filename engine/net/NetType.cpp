#include "engine/net/NetType.h"

#include "engine/net/NetObject.h"
#include "engine/net/Network.h"

#include <algorithm>
#include <bit>

namespace engine
{

NetType::NetType(Description inDescription) : m_Description(std::move(inDescription))
{
	for (std::size_t i = 0; i < m_Description.Objects.size(); ++i)
	{
		const Nested& nested = m_Description.Objects[i];
		if (nested.Type != nullptr)
		{
			AddProperties(nested.Type->Properties(), nested.Path + ".", static_cast<int>(i) + 1, nested.ArrayIndex);
		}
	}
	m_OwnProperties = PropertyCount();
	m_OwnSlots = m_SlotCount;
	AddProperties(m_Description.Properties, "", 0, -1);
	if (PropertyCount() > MAX_PROPERTIES)
	{
		throw NetError(Name() + " has too many properties");
	}
	m_PropertyIdBits = static_cast<int>(std::bit_width(m_Properties.size()));
	for (const Property& property : m_Properties)
	{
		const auto index = static_cast<std::size_t>(property.Index);
		m_ReceivedBy[0].set(index, property.Receivers != Receivers::ControllerOnly);
		m_ReceivedBy[1].set(index, property.Receivers != Receivers::ProxiesOnly);
		m_Interpolated.set(index, property.IsInterpolated);
		m_Quaternions.set(index, property.Kind == PropertyKind::Quaternion);
	}
	m_Moving = m_Interpolated & m_ReceivedBy[0];
	m_MovingCount = static_cast<int>(m_Moving.count());
}

NetType::~NetType() = default;

void NetType::AddProperties(const std::vector<Property>& inProperties, const std::string& inPath, int inObjectIndex,
                            int inArrayIndex)
{
	for (Property property : inProperties)
	{
		property.Index = PropertyCount();
		property.FirstSlot = m_SlotCount;
		property.ObjectIndex = inObjectIndex;
		property.ArrayIndex = inArrayIndex;
		property.Path = inPath + property.Name;
		m_SlotCount += property.SlotCount();
		m_Properties.push_back(std::move(property));
	}
}

std::unique_ptr<NetObject> NetType::Create() const
{
	if (m_Pool.empty())
	{
		return m_Description.Make();
	}
	std::unique_ptr<NetObject> oldest = std::move(m_Pool.front());
	m_Pool.pop_front();
	return oldest;
}

void NetType::Return(std::unique_ptr<NetObject>&& inInstance) const
{
	if (inInstance != nullptr && &inInstance->Type() == this)
	{
		m_Pool.push_back(std::move(inInstance));
	}
}

void NetType::Dispatch(NetEvent& inEvent, Component& inListener) const
{
	if (m_Description.Dispatch != nullptr)
	{
		m_Description.Dispatch(inEvent, inListener);
	}
}

namespace
{

std::vector<const NetType*>& Registered()
{
	static std::vector<const NetType*> types;
	return types;
}

template <class Matches>
const NetType* FindWhere(Matches inMatches)
{
	const std::vector<const NetType*>& types = Registered();
	const auto found =
	    std::find_if(types.begin(), types.end(), [&](const NetType* inType) { return inMatches(*inType); });
	return found != types.end() ? *found : nullptr;
}

// Indexed by ID, because every received message needs it.
std::vector<const NetType*>& ById()
{
	static std::vector<const NetType*> types;
	return types;
}

} // namespace

void NetTypes::Register(const NetType& inType)
{
	if (inType.Id() <= 0 || inType.Id() > MAX_ID || Find(inType.Id()) != nullptr || Find(inType.Key()) != nullptr ||
	    Find(inType.Object()) != nullptr)
	{
		throw NetError("the id, the key or the object of " + inType.Name() + " is registered already");
	}
	Registered().push_back(&inType);
	std::vector<const NetType*>& byId = ById();
	byId.resize(std::max<std::size_t>(byId.size(), static_cast<std::size_t>(inType.Id()) + 1));
	byId[static_cast<std::size_t>(inType.Id())] = &inType;
}

const NetType* NetTypes::Find(int inId)
{
	const std::vector<const NetType*>& byId = ById();
	return inId >= 0 && static_cast<std::size_t>(inId) < byId.size() ? byId[static_cast<std::size_t>(inId)] : nullptr;
}

const NetType* NetTypes::Find(const TypeKey& inKey)
{
	return FindWhere([&](const NetType& inType) { return inType.Key() == inKey; });
}

const NetType* NetTypes::Find(std::type_index inObject)
{
	return FindWhere([&](const NetType& inType) { return inType.Object() == inObject; });
}

const NetType* NetTypes::Find(std::string_view inName)
{
	return FindWhere([&](const NetType& inType) { return inType.Name() == inName; });
}

const NetType* NetTypes::Command()
{
	return FindWhere([](const NetType& inType) { return inType.GetKind() == NetType::Kind::Command; });
}

const std::vector<const NetType*>& NetTypes::All()
{
	return Registered();
}

void NetTypes::Clear()
{
	Registered().clear();
	ById().clear();
}

} // namespace engine
