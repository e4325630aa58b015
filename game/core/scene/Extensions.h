#pragma once

#include "engine/core/SceneObject.h"

#include <string>
#include <string_view>
#include <vector>

// Searches through the objects of a scene, and ways to hang one below another.
namespace Extensions
{

// The object itself first, then everything below it, switched on or not, depth first. Partial: the name need only hold
// the wanted text.
engine::SceneObject* GetSceneObjectInChildren(engine::SceneObject& inObject, std::string_view inName, bool inIsPartial,
                                              bool inIsCaseSensitive);
std::vector<engine::SceneObject*> GetSceneObjectsInChildren(engine::SceneObject& inObject, std::string_view inName,
                                                            bool inIsPartial, bool inIsCaseSensitive);
void GetSceneObjectsInChildren(engine::SceneObject& inObject, std::string_view inName, bool inIsPartial,
                               bool inIsCaseSensitive, std::vector<engine::SceneObject*>& outResult);

void SetLayer(engine::SceneObject& outObject, int inLayer, bool inIsRecursive);
// "/Level/Door"
std::string GetPath(const engine::SceneObject& inTransform);

// At the parent's place, turn and scale.
void LinkAndResetTransform(engine::SceneObject& outTransform, engine::SceneObject* inNewParent);
// At the parent's place and turn, as large in the world as before.
void LinkAndResetPositionAndRotation(engine::SceneObject& outTransform, engine::SceneObject* inNewParent);

// Active ones below the component's own object only.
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

// Direct children of that name go before deeper ones.
engine::SceneObject* FindDeepChild(const engine::SceneObject& inParent, std::string_view inName);

} // namespace TransformUtilities

// For a component that is a T, which may be an interface, whether its object is switched on or not.
namespace Utils
{

template <class T>
T* GetScriptComponent(const engine::SceneObject& inObject)
{
	return inObject.GetComponent<T>();
}
// Below the object; it is not searched itself.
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

// The same from a component.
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
