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

// Prepares the game's asset bundles. `SetupStart` reports success immediately, because builds ship with their data.
// `DownloadAndCache` downloads all missing bundles: first the images of the controls tutorial, then, while those are
// shown, the rest with four workers, and finally the failed ones again.
class AssetBundlesDownloader final : public Singletons::ComponentSingleton<AssetBundlesDownloader>
{
public:
	using Bundle = AssetBundlesList::AssetBundleHolder;
	using Queue = std::deque<Bundle>;

	static constexpr int NumberOfRetries = 4;

	// Calls inCallback before it returns.
	void SetupStart(std::function<void()> inCallback);
	void StartDownloadAndCache() { StartTask(DownloadAndCache()); }
	engine::Task DownloadAndCache();

	// Returns the listed bundles that aren't cached in their listed version.
	static Queue GetDownloadQueue();
	static Queue GetTutorialDownloadQueue();
	static int GetTotalSum(const Queue& inQueue) { return static_cast<int>(inQueue.size()); }
	static std::string GetFullAssetPath(const Bundle& inBundle);

	// --- Confirmation before a download ---
	void CheckConnectionType();
	void CheckAdditionalContent();
	void CheckSize();

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	// Shows the first texture of a bundle on m_Renderer. Returns false if it has none.
	bool TestFillMaterial(const engine::AssetBundle& inDownload) const;

private:
	using SharedQueue = std::shared_ptr<Queue>;

	void ResetInit();
	void HandleEverythingReady();
	engine::Task DownloadBundles(SharedQueue ioQueue, int inWorkers, int inAttempt);
	engine::Task LoadBundlesQueue(SharedQueue ioQueue, int inTaskID, int inAttempt);
	engine::Task LoadBundle(Bundle inBundle, int inAttempt);
	engine::Task HandleDownloaded(std::string inError, int inAttempt, std::string inPath, Bundle inBundle);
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
	float m_Sum = 0.0f; // downloaded bundles
	int m_TotalSum = 0; // bundles to download
	int m_TaskID = 0;   // incremented on failure; older workers then stop
	int m_FinishedCount = 0;
	Queue m_ErrorQueue; // to be retried
	std::string m_Mb = " MB";
	bool m_IsError = false;
	bool m_IsTutorial = false;
	bool m_CanContinueDownload = false;
	bool m_CanContinueDownload2 = false;
};

// Tells the player that bundles are missing, with one notice at a time. Closing it restarts the download.
class AssetBundlesDownloaderError
{
public:
	static void PerformError(const std::string& inMessage = {}, const std::string& inTitle = {},
	                         const std::string& inTemplate = {});

private:
	static void HideCallback();

	static inline bool m_IsErrorShown = false;
};
