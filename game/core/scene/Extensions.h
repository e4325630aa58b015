#pragma once

#include "engine/core/SceneObject.h"

#include <string>
#include <string_view>
#include <vector>

// Searches in the scene hierarchy, and helpers to attach objects.
namespace Extensions
{

// Search the object itself and everything below it, including inactive objects, depth first. With `inIsPartial`, the
// name only has to contain the text.
engine::SceneObject* GetSceneObjectInChildren(engine::SceneObject& inObject, std::string_view inName, bool inIsPartial,
                                              bool inIsCaseSensitive);
std::vector<engine::SceneObject*> GetSceneObjectsInChildren(engine::SceneObject& inObject, std::string_view inName,
                                                            bool inIsPartial, bool inIsCaseSensitive);
void GetSceneObjectsInChildren(engine::SceneObject& inObject, std::string_view inName, bool inIsPartial,
                               bool inIsCaseSensitive, std::vector<engine::SceneObject*>& outResult);

void SetLayer(engine::SceneObject& outObject, int inLayer, bool inIsRecursive);
// Returns a path such as "/Level/Door".
std::string GetPath(const engine::SceneObject& inTransform);

// Attaches the object with the parent's position, rotation and scale.
void LinkAndResetTransform(engine::SceneObject& outTransform, engine::SceneObject* inNewParent);
// Attaches the object at the parent's position and rotation, but keeps its size in the world.
void LinkAndResetPositionAndRotation(engine::SceneObject& outTransform, engine::SceneObject* inNewParent);

// Searches only active objects, and not the component's own one.
template <class T>
T* GetComponentInChildrenExcludeThis(const engine::Component& inComponent)
{
	for (const engine::SceneObject* child : inComponent.Holder().Children())
	{
		if (T* found = child->GetComponentInChildren<T>())
		{
			return found;
		}
	}
	return nullptr;
}

} // namespace Extensions

namespace TransformUtilities
{

// Returns the object of that name below the parent, or nullptr. Prefers direct children to deeper ones.
engine::SceneObject* FindDeepChild(const engine::SceneObject& inParent, std::string_view inName);

} // namespace TransformUtilities

// Return a component that is a T, which may be an interface, or nullptr. Inactive objects count as well.
namespace Utils
{

template <class T>
T* GetScriptComponent(const engine::SceneObject& inObject)
{
	return inObject.GetComponent<T>();
}
// Searches below the object, not the object itself.
template <class T>
T* GetScriptComponentInChildren(const engine::SceneObject& inObject)
{
	for (const engine::SceneObject* child : inObject.Children())
	{
		if (T* found = child->GetComponentInChildren<T>(true))
		{
			return found;
		}
	}
	return nullptr;
}
// On the direct parent only.
template <class T>
T* GetScriptComponentInParent(const engine::SceneObject& inObject)
{
	return inObject.Parent() != nullptr ? inObject.Parent()->GetComponent<T>() : nullptr;
}
template <class T>
T* GetScriptComponentInParents(const engine::SceneObject& inObject)
{
	return inObject.Parent() != nullptr ? inObject.Parent()->GetComponentInParents<T>() : nullptr;
}

} // namespace Utils

// The functions of Utils for the object of a component.
namespace ComponentExtensions
{

template <class T>
T* GetScriptComponent(const engine::Component& inComponent)
{
	return Utils::GetScriptComponent<T>(inComponent.Holder());
}
template <class T>
T* GetScriptComponentInChildren(const engine::Component& inComponent)
{
	return Utils::GetScriptComponentInChildren<T>(inComponent.Holder());
}
template <class T>
T* GetScriptComponentInParent(const engine::Component& inComponent)
{
	return Utils::GetScriptComponentInParent<T>(inComponent.Holder());
}
template <class T>
T* GetScriptComponentInParents(const engine::Component& inComponent)
{
	return Utils::GetScriptComponentInParents<T>(inComponent.Holder());
}

} // namespace ComponentExtensions
