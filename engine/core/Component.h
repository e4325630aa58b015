#pragma once

#include "engine/core/Task.h"
#include "engine/core/Trackable.h"

#include <array>
#include <cstdint>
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

// A part of a scene object: behaviour or data. Override the callbacks you need, public ones; a component costs
// nothing for the others. A class registers itself in its source file:
//
//     const engine::Registration<AlarmBell> REGISTRATION("AlarmBell");
//
// and lists what data files may fill in `static void Describe(engine::TypeDescription& outType)`.
class Component : public Trackable
{
public:
	Component() = default;
	Component(const Component&) = delete;
	Component& operator=(const Component&) = delete;

	// Once, when the object is first active; the fields are filled and every reference is resolved by then.
	virtual void HandleCreated() {}
	// Right after the creation, and whenever the component or its object is switched on again.
	virtual void HandleEnabled() {}
	// Once, before the first update.
	virtual void HandleStarted() {}
	virtual void HandlePhysicsStep() {}
	virtual void HandleUpdate() {}
	// For what moves other objects by clips: after the updates and the waiting tasks.
	virtual void HandleAnimation() {}
	// After the animation.
	virtual void HandleLateUpdate() {}
	// When switched off, and before the destruction.
	virtual void HandleDisabled() {}
	// Only for components that were created.
	virtual void HandleDestroyed() {}

	// To both objects of a touch, and to the object of the rigid body that the collider belongs to.
	virtual void HandleTriggerEntered(Collider&) {}
	virtual void HandleTriggerStays(Collider&) {}
	virtual void HandleTriggerLeft(Collider&) {}
	virtual void HandleContactBegan(const Contact&) {}
	virtual void HandleContactStays(const Contact&) {}

	SceneObject& Holder() const { return *m_Holder; }

	// The component's own switch, apart from its object's.
	bool IsEnabled() const { return m_IsEnabled; }
	void SetEnabled(bool inIsEnabled);
	// Switched on, and its object is active in the scene.
	bool IsRunning() const;

	// Runs the task at once up to its first wait. On an inactive object nothing is run.
	TaskHandle StartTask(Task inTask);
	void StopTasks();

	const ComponentType& Type() const { return *m_Type; }
	std::string_view TypeName() const;
	// With its object's name: "Door (VaultDoor)".
	std::string LogName() const;
	// Unlike any other object's or component's, never 0.
	int InstanceId() const { return m_InstanceId; }

	// Calls an operation that the class lists by name; false when it lists none of that name.
	bool Call(std::string_view inOperation, const OperationArgument& inArgument);
	bool Call(std::string_view inOperation);

	// Shorthands for the same search on the holder.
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
	// Runs the enabled or the disabled callback when the switches ask for it.
	void UpdateRunning();
	void EndLife();

	SceneObject* m_Holder = nullptr;
	const ComponentType* m_Type = nullptr;
	int m_InstanceId = 0;
	bool m_IsEnabled = true;
	bool m_IsCreated = false;
	bool m_IsWaking = false;  // in the created callback: it is enabled only afterwards
	bool m_IsRunning = false; // between the enabled and the disabled callback
	bool m_IsStarted = false;
	std::array<std::uint32_t, 4> m_ListPlaces{};
	std::vector<std::shared_ptr<TaskRun>> m_Tasks;
};

} // namespace engine

#include "engine/core/SceneObject.h"
