#pragma once

#include "game/assets/bundles/ResourceManager.h"
#include "game/core/scene/TimedObject.h"

// Priorities of textures, sounds and materials in the load queue. Higher ones load first.
namespace AssetBundlePriority
{
inline constexpr int HUDStatsTexture = 300; // unused, like `AI` and `Player3PV`
inline constexpr int SceneAudio = 400;
inline constexpr int SceneTexture = 500;
inline constexpr int AI = 800;
inline constexpr int Player3PV = 900;
inline constexpr int PlayerFPV = 1000;
inline constexpr int SceneLightmap = 1500;
inline constexpr int ImportantTextures = 2000;
} // namespace AssetBundlePriority

// Loads textures, sounds and materials one by one from a priority queue, the highest number first. Characters, weapons
// and abilities come from `AssetManager`. The caller immediately gets a holder, waits until it is done, and keeps it
// for as long as the asset is needed:
//
//     const auto holder = AssetBundlesManager::Instance().RequestLoadAssetBundle<engine::Sprite>(priority, path, true);
//     engine::Until isDone([holder] { return holder->IsDone(); });
//     co_await isDone;
class AssetBundlesManager final : public engine::Component
{
public:
	// File extension that paths in resource loaders may have.
	static constexpr std::string_view Asset = ".asset";

	static AssetBundlesManager& Instance();

	// Dashes separate the folders of the path. It is a built-in resource if inUseResources is true, otherwise a bundle
	// file.
	template <class T>
	std::shared_ptr<ResourceHolder<T>> RequestLoadAssetBundle(int inAssetBundlePriority,
	                                                          const std::string& inAssetBundlePath, bool inUseResources)
	{
		const std::shared_ptr<ResourceHolder<T>> holder = ResourceManager::Instance().CreateAssetBundleLoadRequest<T>(
		    StoredPath(inAssetBundlePath, inUseResources), inUseResources);
		Enqueue(inAssetBundlePriority, holder);
		return holder;
	}

private:
	struct QueueItem
	{
		int m_Priority = 0;
		std::shared_ptr<ResourceHolderBase> m_ResourceHolder;
	};

	static std::string StoredPath(std::string inPath, bool inUseResources);
	void Enqueue(int inPriority, std::shared_ptr<ResourceHolderBase> inHolder);
	engine::Task MainLoadingLoop();

	std::vector<std::shared_ptr<QueueItem>> m_PriorityQueue; // by ascending priority; the last one loads next
	bool m_IsLoadingRunning = false;
	TimeManipulation::TimedObjectNotCompensate m_TimedObjectNotCompensate;

	static inline engine::Ref<AssetBundlesManager> m_THIS;
};
