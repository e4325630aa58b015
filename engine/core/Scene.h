#pragma once

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine
{

// A scene: the objects loaded together from data/scenes/NAME.xml.
class Scene
{
public:
	explicit Scene(std::string inName) : m_Name(std::move(inName)) {}
	Scene(const Scene&) = delete;
	Scene& operator=(const Scene&) = delete;

	const std::string& Name() const { return m_Name; }
	const std::vector<SceneObject*>& Roots() const { return m_Roots; }

	// From now on, objects in this scene can't become active. For Scenes only.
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
	Single, // replaces all scenes; keeps objects that survive loads
	Additive
};

// The loaded scenes. Load and Unload are deferred to the end of the frame.
class Scenes
{
public:
	static void Load(const std::string& inName, SceneLoad inLoad = SceneLoad::Single);
	// Parses the scene's file now, so that the next load blocks its frame for less time.
	static void Read(const std::string& inName);
	// Does nothing if no such scene is loaded.
	static void Unload(const std::string& inName);
	static bool IsLoaded(std::string_view inName);
	static bool HasFile(const std::string& inName);

	// The scene to which new objects are added. Additive loads don't change it.
	static Scene& Active();
	static void SetActive(const std::string& inName);

	// Raised when all objects of the scene exist, but none is active yet.
	static Event<Scene&> OnBuilt;
	// Raised after the scene's components have been enabled and before they start, so that they can already listen.
	static Event<const std::string&> OnLoaded;
	static Event<const std::string&> OnUnloaded;

	static const std::vector<std::unique_ptr<Scene>>& All();

	// Carries out the deferred loads and unloads. Called by Frame.
	static void ApplyPendingLoads();
	// Destroys all objects, including those that survive loads. For the end of the process or of a test.
	static void Clear();

private:
	friend class SceneObject;
	static Scene& Surviving();
};

// Returns the first component of type T in the loaded scenes, or nullptr. Skips inactive objects unless inWithInactive
// is set.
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

// Returns the first active object of that name, or the object at a path that begins with "/". Returns nullptr if there
// is none.
SceneObject* FindObject(std::string_view inName);

} // namespace engine
