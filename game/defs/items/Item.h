#pragma once

#include <map>
#include <memory>
#include <string>

class ItemDescription;

namespace DataParsing
{
class DataNode;
}

// An instance of an item that a player owns.
class Item
{
public:
	// The backend's data of an instance, by key.
	using CustomData = std::map<std::string, std::string>;

	Item(std::shared_ptr<ItemDescription> inDescription, std::string inInstanceId);
	virtual ~Item() = default;
	Item(const Item&) = delete;
	Item& operator=(const Item&) = delete;

	virtual DataParsing::DataNode Serialize() const;
	virtual void Deserialize(const DataParsing::DataNode& inNode);
	virtual void Deserialize(const std::string& inInstanceId, const CustomData& inCustomData);

	const std::shared_ptr<ItemDescription>& Description() const { return m_Description; }
	const std::string& DescriptionGuid() const;
	// The backend's ID of this instance; empty for items created locally.
	const std::string& InstanceId() const { return m_InstanceId; }

	// --- Not called yet ---
	void SetInstanceId(std::string inInstanceId) { m_InstanceId = std::move(inInstanceId); }

private:
	std::shared_ptr<ItemDescription> m_Description;
	std::string m_InstanceId;
};
