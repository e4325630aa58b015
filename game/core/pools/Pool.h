#pragma once

#include "game/core/pools/ItemStore.h"

#include <functional>

enum class LoadingMode
{
	Eager, // filled ahead
	Lazy,
	LazyExpanding // as Lazy
};

// Lends out items and takes them back. The capacity is how many it makes ahead and no limit: whoever asks an empty
// pool gets a new item.
class Pool final : public engine::Trackable
{
public:
	// None when it can't make one.
	using Creator = std::function<PooledComponent*()>;

	// With an owner, items are made ahead over the frames, one every second frame, for as long as the owner's object is
	// active; without one all at once. Throws without a capacity or a factory.
	Pool(int inPoolCapacity, Creator inFactory, LoadingMode inLoadingMode, AccessMode inAccessMode,
	     engine::Component* inOwner = nullptr);

	// None only when the factory makes none.
	PooledComponent* Acquire();
	// An item that is already here is ignored.
	void Release(PooledComponent& inItem);
	// Those here, not those lent out.
	void DestroyAllObjectsInPool();
	int Count() const { return m_ItemStore->Count(); }

private:
	engine::Task PreloadItemsForEagerAcquireDelayed();
	PooledComponent* Fetch();

	int m_PoolCapacity;
	Creator m_Factory;
	std::unique_ptr<IItemStore> m_ItemStore;
};
