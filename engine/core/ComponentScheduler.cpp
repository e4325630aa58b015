#include "engine/core/ComponentScheduler.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"

#include <algorithm>
#include <array>
#include <map>

namespace engine
{

namespace
{

struct Bucket
{
	std::vector<Component*> Components; // removed ones leave gaps until the next run
	bool HasGaps = false;
};

struct CallbackList
{
	std::uint32_t Flag;
	void (*Call)(Component&);
	std::map<int, Bucket> Buckets; // by execution order
};

std::array<CallbackList, 4>& Lists()
{
	static std::array<CallbackList, 4> lists{{
	    {ComponentType::PHYSICS_STEP, [](Component& inComponent) { inComponent.HandlePhysicsStep(); }, {}},
	    {ComponentType::UPDATE, [](Component& inComponent) { inComponent.HandleUpdate(); }, {}},
	    {ComponentType::ANIMATION, [](Component& inComponent) { inComponent.HandleAnimation(); }, {}},
	    {ComponentType::LATE_UPDATE, [](Component& inComponent) { inComponent.HandleLateUpdate(); }, {}},
	}};
	return lists;
}

bool g_IsInPhysicsStep = false;

std::vector<Ref<Component>>& WaitingStarts()
{
	static std::vector<Ref<Component>> waiting;
	return waiting;
}

} // namespace

void ComponentScheduler::LogError(const Component& inComponent, const std::exception& inError)
{
	Log::Exception(inComponent.LogName(), inError);
}

void ComponentScheduler::Add(Component& inComponent)
{
	const ComponentType& type = inComponent.Type();
	std::array<CallbackList, 4>& lists = Lists();
	for (std::size_t kind = 0; kind < lists.size(); ++kind)
	{
		if ((type.OverriddenCallbacks() & lists[kind].Flag) != 0)
		{
			std::vector<Component*>& components = lists[kind].Buckets[type.ExecutionOrder()].Components;
			inComponent.m_ListPlaces[kind] = static_cast<std::uint32_t>(components.size());
			components.push_back(&inComponent);
		}
	}
	if ((type.OverriddenCallbacks() & ComponentType::STARTED) == 0)
	{
		inComponent.m_IsStarted = true;
	}
	else if (!inComponent.m_IsStarted)
	{
		WaitingStarts().emplace_back(inComponent);
	}
}

void ComponentScheduler::Remove(Component& inComponent)
{
	const ComponentType& type = inComponent.Type();
	std::array<CallbackList, 4>& lists = Lists();
	for (std::size_t kind = 0; kind < lists.size(); ++kind)
	{
		if ((type.OverriddenCallbacks() & lists[kind].Flag) != 0)
		{
			Bucket& bucket = lists[kind].Buckets[type.ExecutionOrder()];
			bucket.Components[inComponent.m_ListPlaces[kind]] = nullptr;
			bucket.HasGaps = true;
		}
	}
}

void ComponentScheduler::Start(Component& inComponent)
{
	inComponent.m_IsStarted = true;
	Guard(inComponent, [&] { inComponent.HandleStarted(); });
}

void ComponentScheduler::RunStarts()
{
	std::vector<Ref<Component>> waiting = std::exchange(WaitingStarts(), {});
	std::stable_sort(waiting.begin(), waiting.end(), [](const Ref<Component>& inA, const Ref<Component>& inB) {
		const auto order = [](const Ref<Component>& inRef) { return inRef ? inRef->Type().ExecutionOrder() : 0; };
		return order(inA) < order(inB);
	});
	for (const Ref<Component>& component : waiting)
	{
		// Components disabled meanwhile are added again when they are enabled.
		if (component && component->m_IsRunning && !component->m_IsStarted)
		{
			Start(*component);
		}
	}
}

void ComponentScheduler::Run(Kind inKind)
{
	CallbackList& list = Lists()[inKind];
	for (auto& [order, bucket] : list.Buckets)
	{
		if (bucket.HasGaps)
		{
			std::uint32_t place = 0;
			for (Component* component : bucket.Components)
			{
				if (component != nullptr)
				{
					component->m_ListPlaces[inKind] = place;
					bucket.Components[place++] = component;
				}
			}
			bucket.Components.resize(place);
			bucket.HasGaps = false;
		}
		// Components added to this bucket meanwhile are first called in the next run.
		const std::size_t count = bucket.Components.size();
		for (std::size_t i = 0; i < count; ++i)
		{
			if (Component* component = bucket.Components[i]; component != nullptr && !component->m_IsStarted)
			{
				Start(*component);
			}
			// HandleStarted may have disabled it.
			if (Component* component = bucket.Components[i])
			{
				Guard(*component, [&] { list.Call(*component); });
			}
		}
	}
}

bool ComponentScheduler::IsInPhysicsStep()
{
	return g_IsInPhysicsStep;
}

void ComponentScheduler::SetInPhysicsStep(bool inIsInStep)
{
	g_IsInPhysicsStep = inIsInStep;
}

} // namespace engine
