#pragma once

#include "game/core/pools/PooledComponent.h"

#include <deque>
#include <memory>
#include <vector>

enum class AccessMode
{
	FIFO,
	LIFO,
	Circular
};

// Storage for a pool's available items. Fetch returns nullptr for an item that was destroyed meanwhile.
class IItemStore
{
public:
	virtual ~IItemStore() = default;
	virtual PooledComponent* Fetch() = 0;
	virtual void Store(PooledComponent& inItem) = 0;
	virtual int Count() const = 0;

	static std::unique_ptr<IItemStore> Create(AccessMode inMode, int inCapacity);
};

// Hands out the item that was stored longest ago.
class QueueStore final : public IItemStore
{
public:
	PooledComponent* Fetch() override;
	void Store(PooledComponent& inItem) override { m_Items.emplace_back(inItem); }
	int Count() const override { return static_cast<int>(m_Items.size()); }

private:
	std::deque<engine::Ref<PooledComponent>> m_Items;
};

// Hands out the item that was stored last.
class StackStore final : public IItemStore
{
public:
	explicit StackStore(int inCapacity) { m_Items.reserve(static_cast<std::size_t>(inCapacity)); }
	PooledComponent* Fetch() override;
	void Store(PooledComponent& inItem) override { m_Items.emplace_back(inItem); }
	int Count() const override { return static_cast<int>(m_Items.size()); }

private:
	std::vector<engine::Ref<PooledComponent>> m_Items;
};

// Hands out the items round-robin; each keeps its slot permanently.
class CircularStore final : public IItemStore
{
public:
	explicit CircularStore(int inCapacity) { m_Slots.reserve(static_cast<std::size_t>(inCapacity)); }
	// Throws if all items are in use.
	PooledComponent* Fetch() override;
	void Store(PooledComponent& inItem) override;
	int Count() const override { return m_FreeSlotCount; }

private:
	struct Slot
	{
		engine::Ref<PooledComponent> Item;
		bool IsInUse = false;
	};

	std::vector<Slot> m_Slots;
	int m_FreeSlotCount = 0;
	int m_Position = -1;
};
