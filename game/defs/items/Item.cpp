/*
 * Implements the base of owned items: a shared description plus the ID of the instance. Serialize
 * writes the description's GUID and the instance ID, but Deserialize only reads the latter,
 * because the description is already fixed by the constructor.
 */
#include "game/defs/items/Item.h"

#include "engine/core/Log.h"
#include "engine/core/TypeNames.h"
#include "game/core/data/DataNode.h"
#include "game/defs/items/ItemDescription.h"

using DataParsing::DataNode;

Item::Item(std::shared_ptr<ItemDescription> inDescription, std::string inInstanceId)
    : m_Description(std::move(inDescription)), m_InstanceId(std::move(inInstanceId))
{
	if (m_Description == nullptr)
	{
		engine::Log::Error("NULL DESCRIPTIOn!!!");
	}
}

const std::string& Item::DescriptionGuid() const
{
	// Static, so that the returned reference stays valid when there is no description.
	static const std::string NONE;
	return m_Description != nullptr ? m_Description->Guid() : NONE;
}

DataNode Item::Serialize() const
{
	// typeid yields the real type of the object, so a subclass is written under its own name.
	DataNode node(engine::FullTypeName(typeid(*this)));
	node.AddString("GUID", DescriptionGuid());
	if (m_InstanceId.empty())
	{
		engine::Log::Warning("Item doesn't have instance ID!");
	}
	else
	{
		node.AddString("InstanceId", m_InstanceId);
	}
	return node;
}

void Item::Deserialize(const DataNode& inNode)
{
	m_InstanceId = inNode.FindValue("InstanceId").value_or("");
	if (m_InstanceId.empty())
	{
		engine::Log::Error("No instance Id defined in JSON for item!");
	}
}

// The custom data are ignored here; a subclass that needs them has to override this.
void Item::Deserialize(const std::string& inInstanceId, const CustomData&)
{
	m_InstanceId = inInstanceId;
}
