#pragma once

#include "engine/core/Event.h"
#include "engine/core/Subscriptions.h"
#include "engine/core/Task.h"
#include "engine/core/Trackable.h"

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine
{

class Collider;
class ComponentType;
class SceneObject;
class TypeDescription;
struct Contact;
struct OperationArgument;

// Base class of all components: the behaviour or data of a scene object. Override the callbacks you need, as public
// members; the others cost nothing. A class registers itself in its source file:
//
//     const engine::Registration<AlarmBell> REGISTRATION("AlarmBell");
//
// and lists the fields that data files may set in `static void Describe(engine::TypeDescription& outType)`.
class Component : public Trackable
{
public:
	Component() = default;
	Component(const Component&) = delete;
	Component& operator=(const Component&) = delete;

	// Called once, when the object is first active. All fields are set and all references resolved by then.
	virtual void HandleCreated() {}
	// Called right after HandleCreated, and whenever the component or its object is enabled again.
	virtual void HandleEnabled() {}
	// Called once, before the first update.
	virtual void HandleStarted() {}
	virtual void HandlePhysicsStep() {}
	virtual void HandleUpdate() {}
	// For components that animate other objects. Called after the updates and the waiting tasks.
	virtual void HandleAnimation() {}
	// Called after the animation.
	virtual void HandleLateUpdate() {}
	// Called when the component or its object is disabled, and before the destruction.
	virtual void HandleDisabled() {}
	// Called only if HandleCreated was called. The other components of the object still exist. Afterwards,
	// subscriptions to events end by themselves.
	virtual void HandleDestroyed() {}

	// Collision callbacks. Called on both objects of a contact, and on the object of the rigid body that the collider
	// belongs to.
	virtual void HandleTriggerEntered(Collider&) {}
	virtual void HandleTriggerStays(Collider&) {}
	virtual void HandleTriggerLeft(Collider&) {}
	virtual void HandleContactBegan(const Contact&) {}
	virtual void HandleContactStays(const Contact&) {}

	SceneObject& Holder() const { return *m_Holder; }

	// The component's own flag, apart from its object's.
	bool IsEnabled() const { return m_IsEnabled; }
	void SetEnabled(bool inIsEnabled);
	// Whether it is enabled and its object is active in the scene.
	bool IsRunning() const;

	// Calls a member function at each event until the component is next disabled. Call it when enabled, for example in
	// HandleEnabled. Subscriptions that last until the destruction are made with Event::Add.
	template <class Object, class Result, class... Args>
	void Listen(Event<Args...>& outEvent, Result (Object::*inHandler)(Args...))
	{
		CallWhenDisabled(Subscribe(outEvent, static_cast<Object*>(this), inHandler));
	}
	// Calls the function once, right before the next HandleDisabled.
	void CallWhenDisabled(std::function<void()> inAction) { m_DisableActions.push_back(std::move(inAction)); }

	// Runs the task immediately up to its first wait. Does nothing on an inactive object.
	TaskHandle StartTask(Task inTask);
	void StopTasks();

	const ComponentType& Type() const { return *m_Type; }
	std::string_view TypeName() const;
	// Includes the object's name: "Door (VaultDoor)".
	std::string LogName() const;
	// Unique among all objects and components; never 0.
	int InstanceId() const { return m_InstanceId; }
	bool IsListening() const final { return !m_IsTornDown; }

	// Calls an operation that the class has registered by name. Returns false if it has no such operation.
	bool Call(std::string_view inOperation, const OperationArgument& inArgument);
	bool Call(std::string_view inOperation);

	// Shorthands for the same functions of the holder.
	template <class T>
	T* GetComponent() const;
	template <class T>
	T* GetComponentInChildren(bool inWithInactive = false) const;
	template <class T>
	T* GetComponentInParents() const;

private:
	friend class SceneObject;
	friend class ComponentScheduler;
	friend class TemplateBuilder;
	friend class TaskRun;

	void Wake();
	// Calls HandleEnabled or HandleDisabled if the running state has changed.
	void UpdateRunning();
	void TearDown();

	SceneObject* m_Holder = nullptr;
	const ComponentType* m_Type = nullptr;
	int m_InstanceId = 0;
	bool m_IsEnabled = true;
	bool m_IsCreated = false;
	bool m_IsWaking = false;  // in HandleCreated; enabled only afterwards
	bool m_IsRunning = false; // between HandleEnabled and HandleDisabled
	bool m_IsStarted = false;
	bool m_IsTornDown = false; // after HandleDestroyed
	std::array<std::uint32_t, 4> m_ListPlaces{};
	std::vector<std::shared_ptr<TaskRun>> m_Tasks;
	std::vector<std::function<void()>> m_DisableActions;
};

} // namespace engine

#include "engine/core/SceneObject.h"
