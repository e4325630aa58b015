#pragma once

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine
{

// The objects that were loaded together from data/scenes/NAME.xml.
class Scene
{
public:
	explicit Scene(std::string inName) : m_Name(std::move(inName)) {}
	Scene(const Scene&) = delete;
	Scene& operator=(const Scene&) = delete;

	const std::string& Name() const { return m_Name; }
	const std::vector<SceneObject*>& Roots() const { return m_Roots; }

	// For the scenes alone: nothing wakes here any more.
	void Close() { m_IsClosing = true; }

private:
	friend class SceneObject;
	friend class Scenes;

	std::string m_Name;
	std::vector<SceneObject*> m_Roots;
	bool m_IsClosing = false;
};

enum class SceneLoad
{
	Single, // in place of everything loaded, but for what survives loads
	Additive
};

// The loaded scenes. Loads and unloads are only ordered by the call and carried out after the frame.
class Scenes
{
public:
	static void Load(const std::string& inName, SceneLoad inLoad = SceneLoad::Single);
	// Reads the scene's file now, so that its next load takes less of a frame.
	static void Read(const std::string& inName);
	// Nothing happens when no such scene is loaded.
	static void Unload(const std::string& inName);
	static bool IsLoaded(std::string_view inName);
	static bool HasFile(const std::string& inName);

	// New objects stand here. It stays the same while others are added.
	static Scene& Active();
	static void SetActive(const std::string& inName);

	// Every object of the scene is there, and none is awake yet.
	static Event<Scene&> OnBuilt;
	// After the scene's components have been enabled and before they start; components of that very scene hear it.
	static Event<const std::string&> OnLoaded;
	static Event<const std::string&> OnUnloaded;

	static const std::vector<std::unique_ptr<Scene>>& All();

	// For the frame alone.
	static void ApplyPendingLoads();
	// Destroys every object, also the surviving ones: the end of the process, or of a test.
	static void Clear();

private:
	friend class SceneObject;
	static Scene& Surviving();
};

// The first component of that kind in the loaded scenes, active ones only unless asked otherwise.
template <class T>
T* FindComponent(bool inWithInactive = false)
{
	for (const std::unique_ptr<Scene>& scene : Scenes::All())
	{
		for (const SceneObject* root : scene->Roots())
		{
			if (T* found = root->GetComponentInChildren<T>(inWithInactive))
			{
				return found;
			}
		}
	}
	return nullptr;
}

template <class T>
std::vector<T*> FindComponents(bool inWithInactive = false)
{
	std::vector<T*> found;
	for (const std::unique_ptr<Scene>& scene : Scenes::All())
	{
		for (const SceneObject* root : scene->Roots())
		{
			const std::vector<T*> below = root->GetComponentsInChildren<T>(inWithInactive);
			found.insert(found.end(), below.begin(), below.end());
		}
	}
	return found;
}

// The first active object of that name, or the one at a path that begins with "/".
SceneObject* FindObject(std::string_view inName);

} // namespace engine
