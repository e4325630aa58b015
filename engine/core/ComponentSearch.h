#pragma once

// Template definitions of the component searches of SceneObject and Component. Included by their headers.

#include "engine/core/SceneObject.h"

#include <type_traits>
#include <typeindex>

namespace engine
{

namespace details
{
// Most searches fail, and a failing dynamic_cast is slow. For final classes it is enough to compare the types.
template <class T>
T* CastTo(Component& inComponent)
{
	if constexpr (std::is_final_v<T> && std::is_base_of_v<Component, T>)
	{
		return typeid(inComponent) == typeid(T) ? static_cast<T*>(&inComponent) : nullptr;
	}
	else
	{
		return dynamic_cast<T*>(&inComponent);
	}
}
} // namespace details

template <class T>
T& SceneObject::AddComponent()
{
	return static_cast<T&>(AddComponent(std::type_index(typeid(T))));
}

template <class T>
T* SceneObject::GetComponent() const
{
	for (Component* component : m_Components)
	{
		if (T* found = details::CastTo<T>(*component))
		{
			return found;
		}
	}
	return nullptr;
}

template <class T>
T* SceneObject::GetComponentInChildren(bool inWithInactive) const
{
	if (!inWithInactive && !m_IsActive)
	{
		return nullptr;
	}
	if (T* found = GetComponent<T>())
	{
		return found;
	}
	for (const SceneObject* child : m_Children)
	{
		if (T* found = child->GetComponentInChildren<T>(inWithInactive))
		{
			return found;
		}
	}
	return nullptr;
}

template <class T>
T* SceneObject::GetComponentInParents() const
{
	for (const SceneObject* object = this; object != nullptr; object = object->m_Parent)
	{
		if (T* found = object->GetComponent<T>())
		{
			return found;
		}
	}
	return nullptr;
}

template <class T>
std::vector<T*> SceneObject::GetComponents() const
{
	std::vector<T*> found;
	for (Component* component : m_Components)
	{
		if (T* match = details::CastTo<T>(*component))
		{
			found.push_back(match);
		}
	}
	return found;
}

template <class T>
std::vector<T*> SceneObject::GetComponentsInChildren(bool inWithInactive) const
{
	std::vector<T*> found;
	if (inWithInactive || m_IsActive)
	{
		found = GetComponents<T>();
		for (const SceneObject* child : m_Children)
		{
			const std::vector<T*> below = child->GetComponentsInChildren<T>(inWithInactive);
			found.insert(found.end(), below.begin(), below.end());
		}
	}
	return found;
}

template <class T>
T* Component::GetComponent() const
{
	return m_Holder->GetComponent<T>();
}

template <class T>
T* Component::GetComponentInChildren(bool inWithInactive) const
{
	return m_Holder->GetComponentInChildren<T>(inWithInactive);
}

template <class T>
T* Component::GetComponentInParents() const
{
	return m_Holder->GetComponentInParents<T>();
}

} // namespace engine
