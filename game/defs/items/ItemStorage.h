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

// Items that somebody owns without using them, in the order they came.
class ItemStorage
{
public:
	explicit ItemStorage(std::string inStorageName) : m_StorageName(std::move(inStorageName)) {}
	virtual ~ItemStorage() = default;

	const std::vector<std::shared_ptr<Item>>& Items() const { return m_Items; }
	// The same copy is stored once only.
	void StoreItem(std::shared_ptr<Item> inItem);
	// False when it was not here.
	bool RemoveItem(const Item* inItem);
	void Reset() { m_Items.clear(); }

	// The storage is a child of the holder.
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

	// None when there is none of that kind.
	std::shared_ptr<WeaponItem> GetWeapon(WeaponDefs::WeaponID inWeapon) const;
};
