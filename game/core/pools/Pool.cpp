/*
 * Lends out items from an item store and falls back to the factory when none is left. Release and
 * Fetch keep m_IsStored in step with the store, which is how a repeated release is noticed. Eager
 * pools are filled either in the constructor or by a task of the owner.
 */
#include "game/core/pools/Pool.h"

#include <stdexcept>

Pool::Pool(int inPoolCapacity, Creator inFactory, LoadingMode inLoadingMode, AccessMode inAccessMode,
           engine::Component* inOwner)
    : m_PoolCapacity(inPoolCapacity), m_Factory(std::move(inFactory))
{
	if (m_PoolCapacity < 1)
	{
		throw std::out_of_range("Argument 'size' must be greater than zero. inPoolCapacity: " +
		                        std::to_string(m_PoolCapacity));
	}
	if (!m_Factory)
	{
		throw std::invalid_argument("inFactory");
	}
	m_ItemStore = IItemStore::Create(inAccessMode, m_PoolCapacity);
	if (inLoadingMode != LoadingMode::Eager)
	{
		return;
	}
	if (inOwner != nullptr)
	{
		inOwner->StartTask(PreloadItemsForEagerAcquireDelayed());
		return;
	}
	for (int i = 0; i < m_PoolCapacity; ++i)
	{
		PooledComponent* item = m_Factory();
		if (item == nullptr)
		{
			return;
		}
		Release(*item);
	}
}

engine::Task Pool::PreloadItemsForEagerAcquireDelayed()
{
	co_await engine::NextFrame();
	// Counts the available items, so those released by others meanwhile also fill the pool.
	while (Count() < m_PoolCapacity)
	{
		PooledComponent* item = m_Factory();
		if (item == nullptr)
		{
			co_return;
		}
		Release(*item);
		// Lets HandleStarted hide the new item without releasing it again; it then sets the flag
		// back to true.
		item->SetIsPoolManaged(false);
		co_await engine::NextFrame();
		co_await engine::NextFrame();
	}
}

PooledComponent* Pool::Acquire()
{
	// A destroyed item comes back as nullptr but has still left the store, so the loop ends.
	while (Count() > 0)
	{
		if (PooledComponent* item = Fetch())
		{
			return item;
		}
	}
	return m_Factory();
}

void Pool::Release(PooledComponent& inItem)
{
	if (!inItem.m_IsStored)
	{
		inItem.m_IsStored = true;
		m_ItemStore->Store(inItem);
	}
}

void Pool::DestroyAllObjectsInPool()
{
	while (Count() > 0)
	{
		if (PooledComponent* item = Fetch())
		{
			item->Holder().Destroy();
		}
	}
}

PooledComponent* Pool::Fetch()
{
	PooledComponent* item = m_ItemStore->Fetch();
	if (item != nullptr)
	{
		item->m_IsStored = false;
	}
	return item;
}
