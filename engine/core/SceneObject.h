#pragma once

#include "engine/core/Component.h"
#include "engine/core/StepMotion.h"
#include "engine/core/Trackable.h"
#include "engine/maths/Matrix4.h"
#include "engine/maths/Quaternion.h"

#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

namespace engine
{

class ComponentType;
class Scene;

// Notified immediately when the world pose or the layer of an object changes, for example to update the physics.
// Further pose changes are only reported after the pose has been read.
class PoseObserver
{
public:
	virtual void HandlePoseChanged() = 0;

protected:
	~PoseObserver() = default;
};

// Computes poses lazily: an animator evaluates its bones only when one is read or moved.
class PoseSource
{
public:
	// Sets the local poses of all objects that this source is set on. It must first remove itself from them, or it
	// would call itself.
	virtual void ApplyPose() = 0;

protected:
	~PoseSource() = default;
};

// How re-parenting treats the pose.
enum class KeepPose
{
	World,
	Local,
	Reset // position zero, no rotation, scale one
};

// A node of the scene graph, with a name, a transform, ordered children and components. Made by `Create` or from a
// template. Owned by its parent, or by its scene. World transforms are computed lazily, with dirty flags.
class SceneObject final : public Trackable
{
public:
	// Creates an active, empty object in the active scene or below a parent.
	static SceneObject& Create(std::string inName, SceneObject* inParent = nullptr);

	const std::string& Name() const { return m_Name; }
	void SetName(std::string inName) { m_Name = std::move(inName); }
	int InstanceId() const { return m_InstanceId; }

	int Layer() const { return m_Layer; }
	void SetLayer(int inLayer);
	void SetLayerRecursively(int inLayer); // this object and everything below it

	// The object's own flag, apart from its parents'. All callbacks that a change causes run before SetActive returns.
	bool IsActiveSelf() const { return m_IsActiveSelf; }
	void SetActive(bool inIsActive);
	// Whether it and all its parents are active.
	bool IsActive() const { return m_IsActive; }

	// Takes effect after the late updates or at the end of the frame. Can be called repeatedly.
	void Destroy();
	void DestroyAfter(float inSeconds);
	bool IsDestroyed() const { return m_IsPendingDestroy; }
	void SurviveSceneLoads();

	// --- Hierarchy ---
	SceneObject* Parent() const { return m_Parent; }
	void SetParent(SceneObject* inParent, KeepPose inKeep = KeepPose::World);
	const std::vector<SceneObject*>& Children() const { return m_Children; }
	SceneObject& Root();
	int SiblingIndex() const;
	void SetSiblingIndex(int inIndex);
	bool IsInSubtreeOf(const SceneObject& inOther) const; // or is that object itself
	engine::Scene* Scene() const { return m_Scene; }
	// Finds a child by name or by path, such as "Lid/Handle". Returns nullptr if there is none.
	SceneObject* Find(std::string_view inPath) const;

	// --- Transform ---
	const Vector3& LocalPosition() const
	{
		FetchPose();
		return m_LocalPosition;
	}
	const Quaternion& LocalRotation() const
	{
		FetchPose();
		return m_LocalRotation;
	}
	const Vector3& LocalScale() const
	{
		FetchPose();
		return m_LocalScale;
	}
	void SetLocalPosition(const Vector3& inPosition);
	void SetLocalRotation(const Quaternion& inRotation);
	void SetLocalScale(const Vector3& inScale);
	Vector3 LocalEuler() const { return LocalRotation().Euler(); }
	void SetLocalEuler(const Vector3& inDegrees) { SetLocalRotation(Quaternion::FromEuler(inDegrees)); }

	Vector3 Position() const;
	Quaternion Rotation() const;
	Vector3 WorldScale() const;
	void SetPosition(const Vector3& inPosition);
	void SetRotation(const Quaternion& inRotation);
	void SetPose(const Vector3& inPosition, const Quaternion& inRotation);
	Vector3 Euler() const { return Rotation().Euler(); }
	void SetEuler(const Vector3& inDegrees) { SetRotation(Quaternion::FromEuler(inDegrees)); }
	Vector3 Forward() const { return Rotation().Forward(); }
	Vector3 Right() const { return Rotation().Right(); }
	Vector3 Up() const { return Rotation().Up(); }
	Matrix4 LocalToWorld() const;
	Vector3 TransformPoint(const Vector3& inLocal) const;
	Vector3 InverseTransformPoint(const Vector3& inWorld) const;
	Vector3 TransformDirection(const Vector3& inLocal) const { return Rotation() * inLocal; }

	// Sets who computes the local pose before it is next read or changed; nullptr removes the source. The source must
	// call MarkPoseChanged when the pose changes.
	void SetPoseSource(PoseSource* inSource) { m_PoseSource = inSource; }
	PoseSource* AwaitedPoseSource() const { return m_PoseSource; }
	void MarkPoseChanged();
	void AddPoseObserver(PoseObserver& inObserver);
	void RemovePoseObserver(PoseObserver& inObserver);

	// --- Components ---
	// Created and enabled before the call returns, when the object is active.
	template <class T>
	T& AddComponent();
	Component& AddComponent(const ComponentType& inType);
	Component& AddComponent(std::type_index inClass);
	// Deferred, like the destruction of an object.
	void RemoveComponent(Component& inComponent);
	const std::vector<Component*>& Components() const { return m_Components; }

	// Returns the first component that is a T, which may be an interface, or nullptr. Searches depth first, beginning
	// with this object. Skips inactive objects unless inWithInactive is set.
	template <class T>
	T* GetComponent() const;
	template <class T>
	T* GetComponentInChildren(bool inWithInactive = false) const;
	template <class T>
	T* GetComponentInParents() const; // begins with this object
	template <class T>
	std::vector<T*> GetComponents() const;
	template <class T>
	std::vector<T*> GetComponentsInChildren(bool inWithInactive = false) const;

	// Calls the operation of that name on every component that has it. CallRecursively also calls it on everything
	// below. Returns false if no component has it.
	bool Call(std::string_view inOperation, const OperationArgument& inArgument);
	bool Call(std::string_view inOperation);
	void CallRecursively(std::string_view inOperation);

private:
	friend class Component;
	friend class DestroyQueue;
	friend class engine::Scene;
	friend class Scenes;
	friend class StepMotion::Rendering;
	friend class TemplateBuilder;

	SceneObject(std::string inName, SceneObject* inParent, engine::Scene* inScene);
	~SceneObject() override;

	Component& AttachComponent(const ComponentType& inType);
	void AttachTo(SceneObject* inParent, engine::Scene* inScene);
	void Detach();
	void SetScene(engine::Scene* inScene);
	// Updates m_IsActive from here down. Returns false if nothing has changed.
	bool UpdateFlags();
	void UpdateActive();
	void CollectAffected(std::vector<Component*>& outComponents);
	static void WakeAll(std::vector<Component*>& inComponents);
	void FetchPose() const
	{
		if (m_PoseSource != nullptr)
		{
			m_PoseSource->ApplyPose();
		}
	}
	void ComputeWorldPose() const;
	void DestroyNow();
	void RemoveNow(Component& inComponent);

	std::string m_Name;
	int m_InstanceId;
	int m_Layer = 0;
	bool m_IsActiveSelf = true;
	bool m_IsActive = false;
	bool m_IsPendingDestroy = false;
	bool m_IsBuilding = false; // being built or destroyed: stays inactive
	mutable bool m_IsWorldPoseCurrent = false;

	SceneObject* m_Parent = nullptr;
	engine::Scene* m_Scene = nullptr;
	std::vector<SceneObject*> m_Children;
	std::vector<Component*> m_Components;
	std::vector<PoseObserver*> m_PoseObservers;
	PoseSource* m_PoseSource = nullptr;

	Vector3 m_LocalPosition;
	Quaternion m_LocalRotation;
	Vector3 m_LocalScale = Vector3::One();
	mutable Vector3 m_Position;
	mutable Quaternion m_Rotation;
	mutable Vector3 m_WorldScale = Vector3::One();
};

} // namespace engine

#include "engine/core/ComponentSearch.h"
