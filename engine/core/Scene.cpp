#include "engine/core/Scene.h"

#include "engine/core/DestroyQueue.h"
#include "engine/core/Log.h"
#include "engine/core/Resources.h"
#include "engine/core/TemplateBuilder.h"

#include <algorithm>
#include <iterator>
#include <optional>

namespace engine
{

Event<Scene&> Scenes::OnBuilt;
Event<const std::string&> Scenes::OnLoaded;
Event<const std::string&> Scenes::OnUnloaded;

namespace
{

struct PendingLoad
{
	std::string Name;
	std::optional<SceneLoad> Load; // unset: unload the scene
};

struct SceneList
{
	std::vector<std::unique_ptr<Scene>> Loaded; // the first holds objects that survive loads
	Scene* Active = nullptr;
	std::vector<PendingLoad> Orders;

	SceneList() { Reset(); }
	void Reset()
	{
		Loaded.clear();
		Loaded.push_back(std::make_unique<Scene>(""));
		Loaded.push_back(std::make_unique<Scene>(""));
		Active = Loaded.back().get();
	}
	Scene* Find(std::string_view inName) const
	{
		const auto found = std::find_if(Loaded.begin(), Loaded.end(), [&](const auto& inScene) {
			return !inName.empty() && inScene->Name() == inName;
		});
		return found != Loaded.end() ? found->get() : nullptr;
	}
	// All scenes but the inLeftOut oldest ones.
	std::vector<Scene*> LatestFirst(int inLeftOut) const
	{
		std::vector<Scene*> scenes;
		std::transform(Loaded.rbegin(), Loaded.rend() - inLeftOut, std::back_inserter(scenes),
		               [](const auto& inScene) { return inScene.get(); });
		return scenes;
	}
};

SceneList& TheScenes()
{
	static SceneList state;
	return state;
}

void DestroyObjects(const std::vector<Scene*>& inScenes)
{
	for (Scene* scene : inScenes)
	{
		scene->Close();
	}
	// Repeated for objects that the callbacks have created. Those never become active, so they create nothing new.
	const auto isEmpty = [](const Scene* inScene) { return inScene->Roots().empty(); };
	while (!std::all_of(inScenes.begin(), inScenes.end(), isEmpty))
	{
		for (const Scene* scene : inScenes)
		{
			for (SceneObject* root : scene->Roots())
			{
				root->Destroy();
			}
			DestroyQueue::Flush();
		}
	}
}

void UnloadNow(const std::string& inName)
{
	SceneList& state = TheScenes();
	Scene* scene = state.Find(inName);
	if (scene == nullptr)
	{
		return;
	}
	DestroyObjects({scene});
	std::erase_if(state.Loaded, [&](const auto& inScene) { return inScene.get() == scene; });
	if (state.Active == scene)
	{
		if (state.Loaded.size() == 1)
		{
			state.Loaded.push_back(std::make_unique<Scene>(""));
		}
		state.Active = state.Loaded[1].get();
	}
	Scenes::OnUnloaded(inName);
}

void LoadNow(const std::string& inName, SceneLoad inLoad)
{
	SceneList& state = TheScenes();
	std::vector<std::string> unloaded;
	if (inLoad == SceneLoad::Single)
	{
		// All old objects are destroyed before the first new one is created.
		const std::vector<Scene*> old = state.LatestFirst(1);
		DestroyObjects(old);
		std::transform(old.begin(), old.end(), std::back_inserter(unloaded), std::mem_fn(&Scene::Name));
		state.Loaded.resize(1);
		state.Active = nullptr;
	}
	Scene& scene = *state.Loaded.emplace_back(std::make_unique<Scene>(inName));
	if (state.Active == nullptr)
	{
		state.Active = &scene;
	}
	for (const std::string& name : unloaded)
	{
		Scenes::OnUnloaded(name);
	}
	TemplateBuilder::BuildScene(scene);
	Scenes::OnLoaded(inName);
}

} // namespace

void Scenes::Load(const std::string& inName, SceneLoad inLoad)
{
	if (!HasFile(inName))
	{
		Log::Error("There is no scene '" + inName + "'");
		return;
	}
	TheScenes().Orders.push_back({inName, inLoad});
}

void Scenes::Read(const std::string& inName)
{
	TemplateBuilder::ReadScene(inName);
}

void Scenes::Unload(const std::string& inName)
{
	TheScenes().Orders.push_back({inName, std::nullopt});
}

bool Scenes::IsLoaded(std::string_view inName)
{
	return TheScenes().Find(inName) != nullptr;
}

bool Scenes::HasFile(const std::string& inName)
{
	return Resources::FindFile("scenes/" + inName, {".xml"}).has_value();
}

Scene& Scenes::Active()
{
	return *TheScenes().Active;
}

void Scenes::SetActive(const std::string& inName)
{
	if (Scene* scene = TheScenes().Find(inName))
	{
		TheScenes().Active = scene;
	}
}

Scene& Scenes::Surviving()
{
	return *TheScenes().Loaded.front();
}

const std::vector<std::unique_ptr<Scene>>& Scenes::All()
{
	return TheScenes().Loaded;
}

void Scenes::ApplyPendingLoads()
{
	for (const PendingLoad& load : std::exchange(TheScenes().Orders, {}))
	{
		if (load.Load)
		{
			LoadNow(load.Name, *load.Load);
		}
		else
		{
			UnloadNow(load.Name);
		}
	}
}

void Scenes::Clear()
{
	SceneList& state = TheScenes();
	DestroyObjects(state.LatestFirst(0));
	state.Orders.clear();
	state.Reset();
}

SceneObject* FindObject(std::string_view inName)
{
	const auto search = [&](const auto& inSelf, SceneObject& inObject) -> SceneObject* {
		if (!inObject.IsActive() || inObject.Name() == inName)
		{
			return inObject.IsActive() ? &inObject : nullptr;
		}
		for (SceneObject* child : inObject.Children())
		{
			if (SceneObject* found = inSelf(inSelf, *child))
			{
				return found;
			}
		}
		return nullptr;
	};
	for (const std::unique_ptr<Scene>& scene : Scenes::All())
	{
		for (SceneObject* root : scene->Roots())
		{
			SceneObject* found = nullptr;
			if (!inName.starts_with('/'))
			{
				found = search(search, *root);
			}
			else if (const std::string_view path = inName.substr(1); path.starts_with(root->Name()))
			{
				const std::string_view rest = path.substr(root->Name().size());
				found = rest.empty() || rest.front() == '/' ? root->Find(rest) : nullptr;
			}
			if (found != nullptr)
			{
				return found;
			}
		}
	}
	return nullptr;
}

} // namespace engine
