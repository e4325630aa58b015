/*
 * Implements the orders in which a pool hands out its available items. The queue and the stack
 * drop an item when it is fetched and need at least one, so Pool checks Count before each Fetch.
 * The circular store only marks the slot as used.
 */
#include "game/core/pools/ItemStore.h"

#include <algorithm>
#include <stdexcept>

std::unique_ptr<IItemStore> IItemStore::Create(AccessMode inMode, int inCapacity)
{
	switch (inMode)
	{
	case AccessMode::FIFO:
		return std::make_unique<QueueStore>();
	case AccessMode::LIFO:
		return std::make_unique<StackStore>(inCapacity);
	default:
		return std::make_unique<CircularStore>(inCapacity);
	}
}

PooledComponent* QueueStore::Fetch()
{
	const engine::Ref<PooledComponent> item = m_Items.front();
	m_Items.pop_front();
	return item.Get();
}

PooledComponent* StackStore::Fetch()
{
	const engine::Ref<PooledComponent> item = m_Items.back();
	m_Items.pop_back();
	return item.Get();
}

PooledComponent* CircularStore::Fetch()
{
	if (m_FreeSlotCount == 0)
	{
		throw std::logic_error("The buffer is empty.");
	}
	for (std::size_t i = 0; i < m_Slots.size(); ++i)
	{
		// The position starts at -1, so the first search begins at slot 0; with three slots, 2 is
		// followed by 0.
		m_Position = (m_Position + 1) % static_cast<int>(m_Slots.size());
		Slot& slot = m_Slots[static_cast<std::size_t>(m_Position)];
		if (!slot.IsInUse)
		{
			slot.IsInUse = true;
			--m_FreeSlotCount;
			return slot.Item.Get();
		}
	}
	throw std::logic_error("No free slots.");
}

void CircularStore::Store(PooledComponent& inItem)
{
	auto slot =
	    std::find_if(m_Slots.begin(), m_Slots.end(), [&inItem](const Slot& inSlot) { return inSlot.Item == &inItem; });
	if (slot == m_Slots.end())
	{
		slot = m_Slots.insert(slot, Slot{inItem});
	}
	slot->IsInUse = false;
	// Each call counts, so an item must not be stored twice in a row; Pool::Release ensures that.
	++m_FreeSlotCount;
}
