#pragma once

#include "game/assets/bundles/AssetBundlesList.h"
#include "game/core/scene/ComponentSingleton.h"

#include <deque>
#include <functional>

namespace engine
{
class AssetBundle;
class Camera;
class Image;
class Label;
class Renderer;
} // namespace engine
class UiABTutorialScreens;
struct BundleFile;

// Prepares the game's bundles before play. The start only asks whether all is ready, which it is for a build that
// brings its data along. `DownloadAndCache` fetches a whole list: first the pictures that teach the controls, then,
// while those are shown, the rest by four workers, and at last once more what has failed.
class AssetBundlesDownloader final : public Singletons::ComponentSingleton<AssetBundlesDownloader>
{
public:
	using Bundle = AssetBundlesList::AssetBundleHolder;
	using Queue = std::deque<Bundle>;

	static constexpr int NumberOfRetries = 4;

	// Calls back before it returns.
	void SetupStart(std::function<void()> inCallback);
	void StartDownloadAndCache() { StartTask(DownloadAndCache()); }
	engine::Task DownloadAndCache();

	// Those that are not there yet in the listed version.
	static Queue GetDownloadQueue();
	static Queue GetTutorialDownloadQueue();
	static int GetTotalSum(const Queue& inQueue) { return static_cast<int>(inQueue.size()); }
	static std::string GetFullAssetPath(const Bundle& inBundle);

	// --- What the player may be asked before ---
	void CheckConnectionType();
	void CheckAdditionalContent();
	void CheckSize();

	// Shows the first picture of a bundle on a surface; false when it has none.
	bool TestFillMaterial(const engine::AssetBundle& inDownload) const;

	static void Describe(engine::TypeDescription& outType);

private:
	using SharedQueue = std::shared_ptr<Queue>;

	void ResetInit();
	void HandleEverythingReady();
	engine::Task DownloadBundles(SharedQueue ioQueue, int inWorkers, int inAttempt);
	engine::Task LoadBundlesQueue(SharedQueue ioQueue, int inTaskID, int inAttempt);
	engine::Task LoadBundle(Bundle inBundle, int inAttempt);
	engine::Task HandleDownloaded(std::shared_ptr<BundleFile> inFile, int inAttempt, std::string inPath,
	                              Bundle inBundle);
	void ShowTutorial();
	void ShowProgress();
	void Ask(const std::string& inTemplate, const std::string& inMessage, bool AssetBundlesDownloader::*outAnswer,
	         void (AssetBundlesDownloader::*inCheck)());
	engine::Task CheckAgain(void (AssetBundlesDownloader::*inCheck)());

	engine::Ref<engine::Label> m_SizeText;
	engine::Ref<engine::SceneObject> m_PreparingTextSO;
	std::vector<engine::Ref<engine::SceneObject>> m_SOToActivate;
	engine::Ref<UiABTutorialScreens> m_UiABTutorialScreens;
	engine::Ref<engine::Image> m_Image;
	engine::Ref<engine::Renderer> m_Renderer;
	engine::Ref<engine::Camera> m_BGCamera;

	std::function<void()> m_OnComplete;
	float m_Sum = 0.0f; // bundles done
	int m_TotalSum = 0; // of so many
	int m_TaskID = 0;   // workers of an older number end
	int m_FinishedCount = 0;
	Queue m_ErrorQueue; // to be tried once more
	std::string m_Mb = " MB";
	bool m_IsError = false;
	bool m_IsTutorial = false;
	bool m_CanContinueDownload = false;
	bool m_CanContinueDownload2 = false;
};

// Tells the player that bundles are missing, one message at a time. Closing it starts the download again.
class AssetBundlesDownloaderError
{
public:
	static void PerformError(const std::string& inMessage = {}, const std::string& inTitle = {},
	                         const std::string& inTemplate = {});

private:
	static void HideCallback();

	static inline bool m_IsErrorShown = false;
};
