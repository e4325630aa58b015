#pragma once

#include "game/defs/weapons/WeaponDefs.h"

#include <memory>
#include <string>
#include <vector>

class Item;
class WeaponItem;

namespace DataParsing
{
class DataNode;
}

// Items that a character owns but doesn't use, in the order in which they were added.
class ItemStorage
{
public:
	explicit ItemStorage(std::string inStorageName) : m_StorageName(std::move(inStorageName)) {}
	virtual ~ItemStorage() = default;

	const std::vector<std::shared_ptr<Item>>& Items() const { return m_Items; }
	// Ignores an instance that is stored already.
	void StoreItem(std::shared_ptr<Item> inItem);
	// Returns false if the item wasn't stored.
	bool RemoveItem(const Item* inItem);
	void Reset() { m_Items.clear(); }

	// The storage is a child of the given node.
	void Serialize(DataParsing::DataNode& outHolder) const;
	void Deserialize(const DataParsing::DataNode& inHolder);

private:
	std::vector<std::shared_ptr<Item>> m_Items;
	std::string m_StorageName;
};

class WeaponStorage final : public ItemStorage
{
public:
	WeaponStorage() : ItemStorage("WeaponStorage") {}

	// Returns nullptr if there is no such weapon.
	std::shared_ptr<WeaponItem> GetWeapon(WeaponDefs::WeaponID inWeapon) const;
};
