#pragma once

#include <memory>
#include <string>

namespace DataParsing
{
class DataNode;
}

// What an item is, as the catalogue tells it; every copy that somebody owns shares it.
class ItemDescription
{
public:
	virtual ~ItemDescription() = default;

	// From an entry of a catalogue file.
	template <class Description>
	static std::shared_ptr<Description> Create(const DataParsing::DataNode* inSourceNode)
	{
		auto description = std::make_shared<Description>();
		static_cast<ItemDescription&>(*description).Deserialize(inSourceNode);
		return description;
	}
	template <class Description>
	static std::shared_ptr<Description> Create(std::string inGuid, const std::string& inCustomData)
	{
		auto description = std::make_shared<Description>();
		static_cast<ItemDescription&>(*description).m_Guid = std::move(inGuid);
		static_cast<ItemDescription&>(*description).DeserializeCustom(inCustomData);
		return description;
	}

	void Deserialize(const DataParsing::DataNode* inNode);
	// A fault in the text is logged; what was read before it stays.
	void DeserializeCustom(const std::string& inCustomData);

	// The catalogue's id; for weapons and armour the name of their enumeration's member.
	const std::string& Guid() const { return m_Guid; }
	std::string LocalizedName() const;
	std::string LocalizedDescription() const;
	const std::string& InventoryIcondID() const { return m_InventoryIconId; }

protected:
	virtual void DeserializeCustom(const DataParsing::DataNode& inNode);

private:
	std::string m_Guid;
	std::string m_NameId;
	std::string m_DescriptionId;
	std::string m_InventoryIconId;
};
