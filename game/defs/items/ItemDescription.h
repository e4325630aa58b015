#pragma once

#include <memory>
#include <string>

namespace DataParsing
{
class DataNode;
}

// An item's data from the catalogue, shared by all instances of the item (flyweight).
class ItemDescription
{
public:
	virtual ~ItemDescription() = default;

	// Reads an entry of a catalogue file.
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
	// Errors in the text are logged, and what was read before them stays.
	void DeserializeCustom(const std::string& inCustomData);

	// The catalogue ID. For weapons and armour it is the name of their enumerator.
	const std::string& Guid() const { return m_Guid; }
	std::string LocalizedName() const;

	// --- Not called yet ---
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
