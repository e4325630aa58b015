#include "engine/core/DestroyQueue.h"

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"

#include <vector>

namespace engine
{

namespace
{

struct DelayedDestroy
{
	Ref<SceneObject> Object;
	double At;
};

struct Orders
{
	std::vector<Ref<SceneObject>> Objects;
	std::vector<Ref<Component>> Components;
	std::vector<DelayedDestroy> Later;
};

Orders& TheOrders()
{
	static Orders orders;
	return orders;
}

} // namespace

void DestroyQueue::Add(SceneObject& inObject)
{
	TheOrders().Objects.emplace_back(inObject);
}

void DestroyQueue::Add(Component& inComponent)
{
	TheOrders().Components.emplace_back(inComponent);
}

void DestroyQueue::AddDelayed(SceneObject& inObject, float inSeconds)
{
	TheOrders().Later.push_back({inObject, Time::Now() + inSeconds});
}

void DestroyQueue::Flush()
{
	Orders& orders = TheOrders();
	std::erase_if(orders.Later, [](const DelayedDestroy& inOrder) {
		const bool isDue = Time::Now() >= inOrder.At;
		if (isDue && inOrder.Object)
		{
			inOrder.Object->Destroy();
		}
		return isDue;
	});
	while (!orders.Components.empty() || !orders.Objects.empty())
	{
		for (const Ref<Component>& component : std::exchange(orders.Components, {}))
		{
			if (component)
			{
				component->Holder().RemoveNow(*component);
			}
		}
		for (const Ref<SceneObject>& object : std::exchange(orders.Objects, {}))
		{
			if (object)
			{
				object->DestroyNow();
			}
		}
	}
}

} // namespace engine
