#pragma once

#include "game/core/pools/Pool.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Template.h"

#include <algorithm>
#include <functional>
#include <optional>

// Implementation of all pools of scene objects; use SceneObjectPool.
class SceneObjectPoolBase : public std::enable_shared_from_this<SceneObjectPoolBase>
{
public:
	virtual ~SceneObjectPoolBase() = default;

	// Returns an item to the pool, and deactivates it first if necessary.
	virtual void Release(PooledComponent& inItem);
	// Destroys the available items, not those in use.
	void DestroyAllObjectsInPool() { m_Pool->DestroyAllObjectsInPool(); }
	// Also destroys the container. Items in use are destroyed when they are returned.
	void DestroyPool();
	int Count() const { return m_Pool->Count(); }

	// Attaches the object at the parent's position and rotation; its local scale stays.
	static void LinkAndResetPositionAndRotation(engine::SceneObject& outTransform, engine::SceneObject* inNewParent);

protected:
	struct Setup
	{
		int PoolSize;
		std::vector<engine::Template> Templates;
		engine::SceneObject* Container;
		engine::Component* Owner;
		std::function<engine::SceneObject*()> CreateFunction;
		PooledComponent* (*FindItem)(engine::SceneObject&);
		std::function<void(PooledComponent&)> Callback;
	};

	void Fill(Setup inSetup);
	virtual PooledComponent* AcquireItem();

private:
	PooledComponent* MakeItem();

	std::vector<std::function<engine::SceneObject*()>> m_Creators;
	PooledComponent* (*m_FindItem)(engine::SceneObject&) = nullptr;
	std::function<void(PooledComponent&)> m_Callback;
	engine::Ref<engine::SceneObject> m_Container;
	std::optional<Pool> m_Pool;
	bool m_PoolCreated = false;
	bool m_PoolDestroyed = false;
};

// Object pool for scene objects with the pooled component T. Items are preloaded, and the one returned last is reused
// first. Its creator must call `DestroyPool`; items in use keep the pool alive until they are returned.
template <class T>
class SceneObjectPool : public SceneObjectPoolBase
{
public:
	// Each object is created from a random template, or by the create function. The callback receives each new item. A
	// template without a T is logged once and then ignored.
	static std::shared_ptr<SceneObjectPool> CreatePool(int inPoolSize, std::vector<engine::Template> inTemplates,
	                                                   engine::SceneObject* inContainer = nullptr,
	                                                   engine::Component* inOwner = nullptr,
	                                                   std::function<void(T&)> inCallback = nullptr,
	                                                   std::function<engine::SceneObject*()> inCreateFunction = nullptr)
	{
		auto pool = std::make_shared<SceneObjectPool>();
		pool->FillWith(inPoolSize, std::move(inTemplates), inContainer, inOwner, std::move(inCallback),
		               std::move(inCreateFunction));
		return pool;
	}

	// Returns an inactive item: position it and call its `Activate`. Returns nullptr if the pool was destroyed or has
	// no valid template.
	T* Acquire() { return static_cast<T*>(AcquireItem()); }
	T* Acquire(const engine::Vector3& inPosition, const engine::Quaternion& inRotation)
	{
		T* item = Acquire();
		if (item != nullptr)
		{
			item->Holder().SetPose(inPosition, inRotation);
		}
		return item;
	}

protected:
	void FillWith(int inPoolSize, std::vector<engine::Template> inTemplates, engine::SceneObject* inContainer,
	              engine::Component* inOwner, std::function<void(T&)> inCallback,
	              std::function<engine::SceneObject*()> inCreateFunction)
	{
		std::function<void(PooledComponent&)> callback;
		if (inCallback)
		{
			callback = [call = std::move(inCallback)](PooledComponent& inItem) { call(static_cast<T&>(inItem)); };
		}
		Fill({inPoolSize, std::move(inTemplates), inContainer, inOwner, std::move(inCreateFunction),
		      [](engine::SceneObject& inObject) -> PooledComponent* { return inObject.GetComponent<T>(); },
		      std::move(callback)});
	}
};

// Pool that also tracks the items in use, so that it can refuse a new one next to them: a second bullet hole in the
// same spot.
template <class T>
class SceneObjectPoolWithActiveList final : public SceneObjectPool<T>
{
public:
	using ValidateFunction = std::function<bool(T&)>;

	static std::shared_ptr<SceneObjectPoolWithActiveList>
	CreatePool(int inPoolSize, std::vector<engine::Template> inTemplates, engine::SceneObject* inContainer = nullptr,
	           engine::Component* inOwner = nullptr, std::function<void(T&)> inCallback = nullptr,
	           std::function<engine::SceneObject*()> inCreateFunction = nullptr)
	{
		auto pool = std::make_shared<SceneObjectPoolWithActiveList>();
		pool->FillWith(inPoolSize, std::move(inTemplates), inContainer, inOwner, std::move(inCallback),
		               std::move(inCreateFunction));
		return pool;
	}

	// Returns nullptr if an active item is within the distance, unless the function accepts that item as a neighbour.
	// The function must not use the pool.
	T* AcquireWithPositionLimit(const engine::Vector3& inPosition, float inLimitDistance,
	                            const ValidateFunction& inValidateFunction = nullptr)
	{
		for (const engine::Ref<T>& item : m_ActiveObjects)
		{
			if (item && item->IsActivated() &&
			    (item->Holder().Position() - inPosition).SquaredLength() <= inLimitDistance * inLimitDistance &&
			    !UseValidateFunction(*item, inValidateFunction))
			{
				return nullptr;
			}
		}
		return this->Acquire();
	}
	static bool UseValidateFunction(T& inItem, const ValidateFunction& inValidateFunction)
	{
		return inValidateFunction && inValidateFunction(inItem);
	}

	void Release(PooledComponent& inItem) override
	{
		const auto found = std::find(m_ActiveObjects.begin(), m_ActiveObjects.end(), static_cast<T*>(&inItem));
		if (found != m_ActiveObjects.end())
		{
			m_ActiveObjects.erase(found);
		}
		SceneObjectPoolBase::Release(inItem);
	}

protected:
	PooledComponent* AcquireItem() override
	{
		PooledComponent* item = SceneObjectPoolBase::AcquireItem();
		if (item != nullptr)
		{
			m_ActiveObjects.emplace_back(static_cast<T*>(item));
		}
		return item;
	}

private:
	std::vector<engine::Ref<T>> m_ActiveObjects;
};
