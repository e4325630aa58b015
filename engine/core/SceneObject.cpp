#include "engine/core/SceneObject.h"

#include "engine/core/ComponentScheduler.h"
#include "engine/core/ComponentType.h"
#include "engine/core/DestroyQueue.h"
#include "engine/core/Scene.h"
#include "engine/core/ScratchVector.h"
#include "engine/core/TaskRun.h"

#include <algorithm>

namespace engine
{

namespace
{

int NextInstanceId()
{
	static int last = 0;
	return ++last;
}

// The world scale may be zero on an axis. Then the position along it is lost anyway.
float DivideOrZero(float inValue, float inDivisor)
{
	return inDivisor != 0.0f ? inValue / inDivisor : 0.0f;
}

Vector3 Unscale(const Vector3& inValue, const Vector3& inScale)
{
	return {DivideOrZero(inValue.X, inScale.X), DivideOrZero(inValue.Y, inScale.Y), DivideOrZero(inValue.Z, inScale.Z)};
}

} // namespace

SceneObject& SceneObject::Create(std::string inName, SceneObject* inParent)
{
	auto* object =
	    new SceneObject(std::move(inName), inParent, inParent != nullptr ? inParent->m_Scene : &Scenes::Active());
	object->UpdateActive();
	return *object;
}

SceneObject::SceneObject(std::string inName, SceneObject* inParent, engine::Scene* inScene)
    : m_Name(std::move(inName)), m_InstanceId(NextInstanceId())
{
	AttachTo(inParent, inScene);
}

SceneObject::~SceneObject()
{
	Expire();
	for (Component* component : m_Components)
	{
		component->Expire();
	}
	for (Component* component : m_Components)
	{
		delete component;
	}
	for (SceneObject* child : m_Children)
	{
		delete child;
	}
}

void SceneObject::AttachTo(SceneObject* inParent, engine::Scene* inScene)
{
	m_Parent = inParent;
	(inParent != nullptr ? inParent->m_Children : inScene->m_Roots).push_back(this);
	SetScene(inScene);
}

void SceneObject::SetScene(engine::Scene* inScene)
{
	if (m_Scene != inScene)
	{
		m_Scene = inScene;
		for (SceneObject* child : m_Children)
		{
			child->SetScene(inScene);
		}
	}
}

void SceneObject::Detach()
{
	std::vector<SceneObject*>& siblings = m_Parent != nullptr ? m_Parent->m_Children : m_Scene->m_Roots;
	std::erase(siblings, this);
}

void SceneObject::SetLayer(int inLayer)
{
	if (m_Layer != inLayer)
	{
		m_Layer = inLayer;
		// Colliders are sorted by layer as well as by position.
		for (PoseObserver* observer : m_PoseObservers)
		{
			observer->HandlePoseChanged();
		}
	}
}

void SceneObject::SetLayerRecursively(int inLayer)
{
	SetLayer(inLayer);
	for (SceneObject* child : m_Children)
	{
		child->SetLayerRecursively(inLayer);
	}
}

void SceneObject::SetActive(bool inIsActive)
{
	m_IsActiveSelf = inIsActive;
	UpdateActive();
}

bool SceneObject::UpdateFlags()
{
	const bool canBeActive = m_Parent != nullptr ? m_Parent->m_IsActive : !m_Scene->m_IsClosing;
	const bool isActive = m_IsActiveSelf && !m_IsBuilding && canBeActive;
	if (isActive == m_IsActive)
	{
		return false;
	}
	m_IsActive = isActive;
	for (SceneObject* child : m_Children)
	{
		child->UpdateFlags();
	}
	return true;
}

void SceneObject::UpdateActive()
{
	// First the flags of the whole tree, then the callbacks, so that these see one consistent state.
	if (!UpdateFlags())
	{
		return;
	}
	ScratchVector<Component*> list;
	std::vector<Component*>& changed = *list;
	CollectAffected(changed);
	if (m_IsActive)
	{
		WakeAll(changed);
		return;
	}
	for (Component* component : changed)
	{
		// A callback may activate the object again and start new tasks, which continue.
		const bool isOff = !component->m_Holder->m_IsActive;
		ScratchVector<std::shared_ptr<TaskRun>> tasks;
		tasks->assign(component->m_Tasks.begin(), component->m_Tasks.end());
		component->UpdateRunning();
		for (std::size_t i = 0; isOff && i < tasks->size(); ++i)
		{
			(*tasks)[i]->Stop();
		}
	}
}

void SceneObject::CollectAffected(std::vector<Component*>& outComponents)
{
	for (Component* component : m_Components)
	{
		const bool wantsToRun = m_IsActive && component->m_IsEnabled;
		if (component->m_IsRunning != wantsToRun || (m_IsActive && !component->m_IsCreated) ||
		    !component->m_Tasks.empty())
		{
			outComponents.push_back(component);
		}
	}
	for (SceneObject* child : m_Children)
	{
		child->CollectAffected(outComponents);
	}
}

void SceneObject::WakeAll(std::vector<Component*>& inComponents)
{
	const auto isEarlier = [](const Component* inA, const Component* inB) {
		return inA->m_Type->ExecutionOrder() < inB->m_Type->ExecutionOrder();
	};
	// Sorting allocates memory, and most lists are in order already.
	if (!std::is_sorted(inComponents.begin(), inComponents.end(), isEarlier))
	{
		std::stable_sort(inComponents.begin(), inComponents.end(), isEarlier);
	}
	for (Component* component : inComponents)
	{
		component->Wake();
	}
}

void SceneObject::Destroy()
{
	if (!m_IsPendingDestroy)
	{
		m_IsPendingDestroy = true;
		DestroyQueue::Add(*this);
	}
}

void SceneObject::DestroyAfter(float inSeconds)
{
	DestroyQueue::AddDelayed(*this, inSeconds);
}

void SceneObject::DestroyNow()
{
	// Keeps everything in it inactive, whatever the callbacks enable.
	m_IsBuilding = true;
	UpdateActive();
	const auto endLives = [](const auto& inSelf, SceneObject& inObject) -> bool {
		bool hasEnded = false;
		inObject.m_IsBuilding = true;
		for (std::size_t i = 0; i < inObject.m_Components.size(); ++i)
		{
			hasEnded = inObject.m_Components[i]->m_IsCreated || hasEnded;
			inObject.m_Components[i]->TearDown();
		}
		for (std::size_t i = 0; i < inObject.m_Children.size(); ++i)
		{
			hasEnded = inSelf(inSelf, *inObject.m_Children[i]) || hasEnded;
		}
		return hasEnded;
	};
	// Repeated, because the callbacks may have added children.
	while (endLives(endLives, *this))
	{
	}
	Detach();
	delete this;
}

void SceneObject::SurviveSceneLoads()
{
	SceneObject& root = Root();
	if (root.m_Scene != &Scenes::Surviving())
	{
		root.Detach();
		root.AttachTo(nullptr, &Scenes::Surviving());
		root.UpdateActive(); // its old scene may be closing
	}
}

void SceneObject::SetParent(SceneObject* inParent, KeepPose inKeep)
{
	if (m_IsBuilding)
	{
		return; // it is being built or destroyed
	}
	if (inParent != m_Parent)
	{
		const Vector3 position = Position();
		const Quaternion rotation = Rotation();
		const Vector3 scale = WorldScale();
		Detach();
		AttachTo(inParent, inParent != nullptr ? inParent->m_Scene : m_Scene);
		MarkPoseChanged();
		if (inKeep == KeepPose::World)
		{
			m_LocalScale = inParent != nullptr ? Unscale(scale, inParent->WorldScale()) : scale;
			SetPose(position, rotation);
		}
	}
	if (inKeep == KeepPose::Reset)
	{
		m_LocalPosition = {};
		m_LocalRotation = {};
		m_LocalScale = Vector3::One();
		MarkPoseChanged();
	}
	UpdateActive();
}

SceneObject& SceneObject::Root()
{
	SceneObject* root = this;
	while (root->m_Parent != nullptr)
	{
		root = root->m_Parent;
	}
	return *root;
}

int SceneObject::SiblingIndex() const
{
	const std::vector<SceneObject*>& siblings = m_Parent != nullptr ? m_Parent->m_Children : m_Scene->m_Roots;
	return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void SceneObject::SetSiblingIndex(int inIndex)
{
	std::vector<SceneObject*>& siblings = m_Parent != nullptr ? m_Parent->m_Children : m_Scene->m_Roots;
	std::erase(siblings, this);
	siblings.insert(siblings.begin() + std::clamp(inIndex, 0, static_cast<int>(siblings.size())), this);
}

bool SceneObject::IsInSubtreeOf(const SceneObject& inOther) const
{
	const SceneObject* object = this;
	while (object != nullptr && object != &inOther)
	{
		object = object->m_Parent;
	}
	return object != nullptr;
}

SceneObject* SceneObject::Find(std::string_view inPath) const
{
	const SceneObject* object = this;
	while (!inPath.empty() && object != nullptr)
	{
		const std::size_t end = std::min(inPath.find('/'), inPath.size());
		const std::string_view step = inPath.substr(0, end);
		inPath.remove_prefix(std::min(end + 1, inPath.size()));
		if (step == "..")
		{
			object = object->m_Parent;
		}
		else if (step != "." && !step.empty())
		{
			const auto found = std::find_if(object->m_Children.begin(), object->m_Children.end(),
			                                [&](const SceneObject* inChild) { return inChild->m_Name == step; });
			object = found != object->m_Children.end() ? *found : nullptr;
		}
	}
	return const_cast<SceneObject*>(object);
}

void SceneObject::MarkPoseChanged()
{
	// Dirty flag: everything below a dirty pose is dirty as well, and its observers have been notified.
	if (!m_IsWorldPoseCurrent)
	{
		return;
	}
	m_IsWorldPoseCurrent = false;
	for (PoseObserver* observer : m_PoseObservers)
	{
		observer->HandlePoseChanged();
	}
	for (SceneObject* child : m_Children)
	{
		child->MarkPoseChanged();
	}
}

void SceneObject::ComputeWorldPose() const
{
	if (m_IsWorldPoseCurrent)
	{
		return;
	}
	FetchPose();
	if (m_Parent == nullptr)
	{
		m_Position = m_LocalPosition;
		m_Rotation = m_LocalRotation;
		m_WorldScale = m_LocalScale;
	}
	else
	{
		m_Position = m_Parent->TransformPoint(m_LocalPosition);
		m_Rotation = m_Parent->m_Rotation * m_LocalRotation;
		m_WorldScale = engine::Scale(m_Parent->m_WorldScale, m_LocalScale);
	}
	m_IsWorldPoseCurrent = true;
}

void SceneObject::SetLocalPosition(const Vector3& inPosition)
{
	FetchPose();
	// Springs at rest set the same position in every step.
	if (m_LocalPosition.X != inPosition.X || m_LocalPosition.Y != inPosition.Y || m_LocalPosition.Z != inPosition.Z)
	{
		m_LocalPosition = inPosition;
		MarkPoseChanged();
	}
}

void SceneObject::SetLocalRotation(const Quaternion& inRotation)
{
	FetchPose();
	// Characters that stand still set the same rotation in every frame.
	if (!(m_LocalRotation == inRotation))
	{
		m_LocalRotation = inRotation;
		MarkPoseChanged();
	}
}

void SceneObject::SetLocalScale(const Vector3& inScale)
{
	FetchPose();
	m_LocalScale = inScale;
	MarkPoseChanged();
}

Vector3 SceneObject::Position() const
{
	ComputeWorldPose();
	return m_Position;
}

Quaternion SceneObject::Rotation() const
{
	ComputeWorldPose();
	return m_Rotation;
}

Vector3 SceneObject::WorldScale() const
{
	ComputeWorldPose();
	return m_WorldScale;
}

void SceneObject::SetPosition(const Vector3& inPosition)
{
	SetLocalPosition(m_Parent != nullptr ? m_Parent->InverseTransformPoint(inPosition) : inPosition);
}

void SceneObject::SetRotation(const Quaternion& inRotation)
{
	SetLocalRotation(m_Parent != nullptr ? m_Parent->Rotation().Inverse() * inRotation : inRotation);
}

void SceneObject::SetPose(const Vector3& inPosition, const Quaternion& inRotation)
{
	SetPosition(inPosition);
	SetRotation(inRotation);
}

Matrix4 SceneObject::LocalToWorld() const
{
	ComputeWorldPose();
	return Matrix4::FromPose(m_Position, m_Rotation, m_WorldScale);
}

Vector3 SceneObject::TransformPoint(const Vector3& inLocal) const
{
	ComputeWorldPose();
	return m_Position + m_Rotation * engine::Scale(m_WorldScale, inLocal);
}

Vector3 SceneObject::InverseTransformPoint(const Vector3& inWorld) const
{
	ComputeWorldPose();
	return Unscale(m_Rotation.Inverse() * (inWorld - m_Position), m_WorldScale);
}

void SceneObject::AddPoseObserver(PoseObserver& inObserver)
{
	// Observers are only notified of a change if the pose was up to date before.
	ComputeWorldPose();
	m_PoseObservers.push_back(&inObserver);
}

void SceneObject::RemovePoseObserver(PoseObserver& inObserver)
{
	std::erase(m_PoseObservers, &inObserver);
}

void SceneObject::RemoveNow(Component& inComponent)
{
	inComponent.SetEnabled(false);
	std::erase(m_Components, &inComponent);
	inComponent.TearDown();
	inComponent.Expire();
	delete &inComponent;
}

Component& SceneObject::AttachComponent(const ComponentType& inType)
{
	Component* component = inType.Make().release();
	component->m_Holder = this;
	component->m_Type = &inType;
	component->m_InstanceId = NextInstanceId();
	m_Components.push_back(component);
	return *component;
}

Component& SceneObject::AddComponent(const ComponentType& inType)
{
	Component& component = AttachComponent(inType);
	if (m_IsActive)
	{
		component.Wake();
	}
	return component;
}

Component& SceneObject::AddComponent(std::type_index inClass)
{
	return AddComponent(ComponentType::Of(inClass));
}

void SceneObject::RemoveComponent(Component& inComponent)
{
	DestroyQueue::Add(inComponent);
}

bool SceneObject::Call(std::string_view inOperation, const OperationArgument& inArgument)
{
	bool isKnown = false;
	for (std::size_t i = 0; i < m_Components.size(); ++i)
	{
		isKnown = m_Components[i]->Call(inOperation, inArgument) || isKnown;
	}
	return isKnown;
}

bool SceneObject::Call(std::string_view inOperation)
{
	return Call(inOperation, OperationArgument{});
}

void SceneObject::CallRecursively(std::string_view inOperation)
{
	Call(inOperation);
	for (std::size_t i = 0; i < m_Children.size(); ++i)
	{
		m_Children[i]->CallRecursively(inOperation);
	}
}

} // namespace engine
