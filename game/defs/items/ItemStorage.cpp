/*
 * Keeps items in a list, compared by pointer, and writes them to or reads them from a list node
 * named after the storage. Loading rebuilds each entry through ItemFactory and adds it with
 * StoreItem, so both ways in share the check for duplicates.
 */
#include "game/defs/items/ItemStorage.h"

#include "engine/core/Log.h"
#include "game/core/data/DataNode.h"
#include "game/defs/items/ItemFactory.h"
#include "game/defs/weapons/WeaponItem.h"

#include <algorithm>

using DataParsing::DataNode;

void ItemStorage::StoreItem(std::shared_ptr<Item> inItem)
{
	// Compares pointers, not IDs: two separate instances of the same kind of item can both be
	// stored.
	if (std::find(m_Items.begin(), m_Items.end(), inItem) != m_Items.end())
	{
		engine::Log::Warning("Item storage already contains item!");
		return;
	}
	m_Items.push_back(std::move(inItem));
}

bool ItemStorage::RemoveItem(const Item* inItem)
{
	return std::erase_if(m_Items, [=](const std::shared_ptr<Item>& inStored) { return inStored.get() == inItem; }) > 0;
}

void ItemStorage::Serialize(DataNode& outHolder) const
{
	DataNode& storage = outHolder.AddNode(m_StorageName);
	storage.IsList = true;
	for (const std::shared_ptr<Item>& item : m_Items)
	{
		storage.AddNode(item->Serialize());
	}
}

void ItemStorage::Deserialize(const DataNode& inHolder)
{
	// Clearing comes before the look-up, so a holder without this storage leaves it empty instead
	// of keeping the old items.
	Reset();
	const DataNode* storage = inHolder.FindNode(m_StorageName);
	if (storage == nullptr)
	{
		return;
	}
	for (const DataNode& child : *storage)
	{
		if (std::shared_ptr<Item> item = ItemFactory::DeserializeItem(child))
		{
			StoreItem(std::move(item));
		}
		else
		{
			engine::Log::Warning("Deserialization item failure");
		}
	}
}

std::shared_ptr<WeaponItem> WeaponStorage::GetWeapon(WeaponDefs::WeaponID inWeapon) const
{
	for (const std::shared_ptr<Item>& item : Items())
	{
		auto weapon = std::dynamic_pointer_cast<WeaponItem>(item);
		if (weapon != nullptr && weapon->WeaponID == inWeapon)
		{
			return weapon;
		}
	}
	return nullptr;
}
