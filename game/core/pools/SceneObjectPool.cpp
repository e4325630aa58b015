/*
 * Creates scene objects that carry a pooled component, hands them out and takes them back. `Fill`
 * collects the ways to create an object and then builds the pool, which calls `MakeItem` whenever
 * it needs an item. Each item gets a delegate that leads back to `Release`, which returns it to
 * the pool or, after `DestroyPool`, destroys its object. A `shared_ptr` must own the pool before
 * `Fill` runs, because `MakeItem` calls `shared_from_this`.
 */
#include "game/core/pools/SceneObjectPool.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"

void SceneObjectPoolBase::LinkAndResetPositionAndRotation(engine::SceneObject& outTransform,
                                                          engine::SceneObject* inNewParent)
{
	outTransform.SetParent(inNewParent, engine::KeepPose::Local);
	outTransform.SetLocalPosition({});
	outTransform.SetLocalRotation({});
}

void SceneObjectPoolBase::Fill(Setup inSetup)
{
	m_FindItem = inSetup.FindItem;
	m_Callback = std::move(inSetup.Callback);
	m_Container = inSetup.Container;
	if (inSetup.CreateFunction)
	{
		m_Creators.push_back(std::move(inSetup.CreateFunction));
	}
	else
	{
		for (const engine::Template& each : inSetup.Templates)
		{
			m_Creators.push_back([each, this] { return each.Instantiate(m_Container.Get()); });
		}
	}
	// Comes after the assignments above because `MakeItem` reads the creators, the finder, the
	// callback and the container.
	m_Pool.emplace(
	    inSetup.PoolSize, [this] { return MakeItem(); }, LoadingMode::Eager, AccessMode::LIFO, inSetup.Owner);
	m_PoolCreated = true;
}

PooledComponent* SceneObjectPoolBase::MakeItem()
{
	// A destroyed pool may still be preloading.
	if (m_Creators.empty() || m_PoolDestroyed)
	{
		return nullptr;
	}
	const int count = static_cast<int>(m_Creators.size());
	const int chosen = count > 1 ? engine::Random::Range(0, count) : 0;
	engine::SceneObject* object = m_Creators[static_cast<std::size_t>(chosen)]();
	PooledComponent* item = nullptr;
	if (object != nullptr)
	{
		LinkAndResetPositionAndRotation(*object, m_Container.Get());
		item = m_FindItem(*object);
	}
	// Covers a creator that returned no object as well as an object without the component. Once
	// the last creator is erased, the first check ends every later call.
	if (item == nullptr)
	{
		engine::Log::Error("Cant find correct pooled component on the object! " +
		                   (object != nullptr ? object->Name() : std::string()));
		// It would fail every time.
		m_Creators.erase(m_Creators.begin() + chosen);
		return nullptr;
	}
	// The captured `shared_ptr` keeps the pool alive for as long as the item holds this delegate.
	item->SetReleaseDelegate([pool = shared_from_this()](PooledComponent& inItem) { pool->Release(inItem); });
	if (m_PoolCreated)
	{
		item->SetIsPoolManaged(true);
	}
	if (m_Callback)
	{
		m_Callback(*item);
	}
	return item;
}

PooledComponent* SceneObjectPoolBase::AcquireItem()
{
	return m_PoolDestroyed ? nullptr : m_Pool->Acquire();
}

void SceneObjectPoolBase::Release(PooledComponent& inItem)
{
	if (inItem.IsActivated())
	{
		// A managed item has already returned itself through this function, and may be in use again by now.
		const bool returnsItself = inItem.IsPoolManaged();
		inItem.Deactivate(true);
		if (returnsItself)
		{
			return;
		}
	}
	if (m_PoolDestroyed)
	{
		inItem.Holder().Destroy();
	}
	else
	{
		m_Pool->Release(inItem);
	}
}

void SceneObjectPoolBase::DestroyPool()
{
	DestroyAllObjectsInPool();
	if (m_Container)
	{
		m_Container->Destroy();
	}
	// From here on `AcquireItem` returns nullptr, and `Release` destroys items instead of storing
	// them.
	m_PoolDestroyed = true;
}
