#pragma once

#include "game/core/pools/ItemStore.h"

#include <functional>

enum class LoadingMode
{
	Eager, // preloaded
	Lazy,
	LazyExpanding // same as Lazy
};

// Object pool. The capacity is the number of preloaded items, not a limit: an empty pool creates new ones.
class Pool final : public engine::Trackable
{
public:
	// Returns nullptr if it can't create an item.
	using Creator = std::function<PooledComponent*()>;

	// With an owner, items are preloaded over time, one every second frame, while the owner's object is active; without
	// one, all immediately. Throws if the capacity is below 1 or the factory is empty.
	Pool(int inPoolCapacity, Creator inFactory, LoadingMode inLoadingMode, AccessMode inAccessMode,
	     engine::Component* inOwner = nullptr);

	// Returns nullptr only if the factory does.
	PooledComponent* Acquire();
	// Ignores items that are already in the pool.
	void Release(PooledComponent& inItem);
	// Destroys the available items, not those in use.
	void DestroyAllObjectsInPool();
	int Count() const { return m_ItemStore->Count(); }

private:
	engine::Task PreloadItemsForEagerAcquireDelayed();
	PooledComponent* Fetch();

	int m_PoolCapacity;
	Creator m_Factory;
	std::unique_ptr<IItemStore> m_ItemStore;
};
