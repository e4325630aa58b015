/*
 * Switches the chosen parts of a pooled object on and off as it leaves and returns to its pool.
 * Activate and Deactivate call the virtual EnableObjects and DisableObjects, then the base class.
 * The delayed variant overrides these two to postpone the renderer, and numbers its activations so
 * that a waiting task can tell whether it is outdated.
 */
#include "unused/core/pools/PooledSceneComponent.h"

#include "engine/core/Fields.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Light.h"
#include "engine/render/Renderer.h"

namespace
{

const engine::Registration<PooledSceneComponent> POOLED_SCENE_COMPONENT_REGISTRATION("PooledSceneComponent");

template <class T>
void SwitchAll(const std::vector<engine::Ref<T>>& inComponents, bool inIsOn)
{
	for (const engine::Ref<T>& component : inComponents)
	{
		// Entries that refer to nothing are skipped.
		if (component)
		{
			component->SetEnabled(inIsOn);
		}
	}
}

} // namespace

void PooledSceneComponent::SwitchRenderer(bool inIsOn)
{
	engine::MeshRenderer* renderer = m_HandleRenderer ? GetComponent<engine::MeshRenderer>() : nullptr;
	if (renderer != nullptr)
	{
		renderer->SetEnabled(inIsOn);
	}
}

void PooledSceneComponent::SwitchLight(bool inIsOn)
{
	engine::Light* light = m_HandleLight ? GetComponent<engine::Light>() : nullptr;
	if (light != nullptr)
	{
		light->SetEnabled(inIsOn);
	}
}

void PooledSceneComponent::EnableObjects()
{
	SwitchRenderer(true);
	EnableOthers();
}

void PooledSceneComponent::EnableOthers()
{
	SwitchAll(m_HandleCollisions, true);
	engine::RigidBody* body = m_HandleRigidbody ? GetComponent<engine::RigidBody>() : nullptr;
	if (body != nullptr)
	{
		body->SetKinematic(false);
	}
	SwitchLight(true);
	// The listed components come on after the collisions and the body, and DisableObjects turns
	// them off first, so they don't run without them.
	SwitchAll(m_HandleComponents, true);
	if (m_HandleWholeSceneObject)
	{
		Holder().SetActive(true);
	}
}

void PooledSceneComponent::DisableObjects()
{
	SwitchAll(m_HandleComponents, false);
	engine::RigidBody* body = m_HandleRigidbody ? GetComponent<engine::RigidBody>() : nullptr;
	if (body != nullptr)
	{
		// Clears the motion so that the body doesn't carry its old speed into the next use.
		body->SetVelocity({});
		body->SetAngularVelocity({});
		body->SetKinematic(true);
	}
	SwitchLight(false);
	SwitchAll(m_HandleCollisions, false);
	SwitchRenderer(false);
	if (m_HandleWholeSceneObject)
	{
		Holder().SetActive(false);
	}
}

void PooledSceneComponent::Activate()
{
	// A repeated call doesn't switch the parts again, yet still reaches the base class.
	if (!m_IsActivated)
	{
		EnableObjects();
	}
	PooledComponent::Activate();
}

void PooledSceneComponent::Deactivate(bool inReturnToPool)
{
	if (m_IsActivated)
	{
		DisableObjects();
	}
	PooledComponent::Deactivate(inReturnToPool);
}

void PooledSceneComponent::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_HandleWholeSceneObject", &PooledSceneComponent::m_HandleWholeSceneObject);
	outType.Field("m_HandleRenderer", &PooledSceneComponent::m_HandleRenderer);
	outType.Field("m_HandleRigidbody", &PooledSceneComponent::m_HandleRigidbody);
	outType.Field("m_HandleLight", &PooledSceneComponent::m_HandleLight);
	outType.Field("m_HandleComponents", &PooledSceneComponent::m_HandleComponents);
	outType.Field("m_HandleCollisions", &PooledSceneComponent::m_HandleCollisions);
}

void PooledSceneComponentDelayed::EnableObjects()
{
	const int id = ++m_EnableObjectsTaskID;
	// First, because tasks run only on active objects.
	EnableOthers();
	if (m_EnableVisualAfter <= 0.0f)
	{
		EnableVisual(id);
	}
	else
	{
		StartTask(EnableDelayed(m_EnableVisualAfter, id));
	}
}

void PooledSceneComponentDelayed::DisableObjects()
{
	// Outdates a task that is still waiting. Enabling gives 1, disabling 2 and enabling again 3,
	// so the task holding 1 wakes, finds 3 and leaves the renderer alone.
	++m_EnableObjectsTaskID;
	PooledSceneComponent::DisableObjects();
}

engine::Task PooledSceneComponentDelayed::EnableDelayed(float inDelay, int inTaskID)
{
	co_await engine::Seconds(inDelay);
	if (inTaskID == m_EnableObjectsTaskID)
	{
		EnableVisual(inTaskID);
	}
}

void PooledSceneComponentDelayed::EnableVisual(int inTaskID)
{
	// OnVisualEnabled is started only if the renderer is handled; otherwise a subclass's task
	// doesn't run.
	if (m_HandleRenderer)
	{
		SwitchRenderer(true);
		StartTask(OnVisualEnabled(inTaskID));
	}
	SwitchLight(true);
}

void PooledSceneComponentDelayed::Describe(engine::TypeDescription& outType)
{
	// The base fields must be described here too, or the inherited switches would be left out.
	PooledSceneComponent::Describe(outType);
	outType.Field("m_EnableVisualAfter", &PooledSceneComponentDelayed::m_EnableVisualAfter);
}
