#include "game/assets/bundles/AssetBundlesDownloader.h"

#include "engine/core/AssetBundle.h"
#include "engine/core/Device.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Unicode.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "game/assets/bundles/BundleFile.h"
#include "game/assets/startup/LoadingScreen.h"
#include "game/assets/startup/UiABTutorialScreens.h"
#include "game/core/text/TextBase.h"
#include "game/core/text/TextValues.h"
#include "game/defs/match/GlobalStrings.h"

using engine::Log;
using TextLocalization::TextBase;

namespace
{

const engine::Registration<AssetBundlesDownloader> ASSET_BUNDLES_DOWNLOADER("AssetBundlesDownloader");

constexpr int WORKERS = 4;
constexpr int FIRST_ATTEMPT = -1; // failed bundles wait for the second pass
constexpr double SECONDS_FOR_BUNDLE = 30.0;
constexpr double SECONDS_BEFORE_NEXT_QUESTION = 3.0;

constexpr const char* TUTORIAL_PICTURES[] = {
    "ui-bg_harbor_ph_3",
    "ui-hands_gun",
    "hand_01",
    "hand_02",
    "hand_03",
    "hand_04",
    "ui-bg_heister_tut",
    "ui-bg_cop_tut",
    "ui-bg_harbor_180_a",
    "ui-bg_harbor_180_b",
    "ui-bg_harbor_180_c",
    "ui-bg_harbor_180_d",
    "ui-circle",
    "group_ui_ammo",
    "group_ui_battle_log",
    "group_ui_grenade",
    "group_ui_health",
    "group_ui_objevtives",
    "group_ui_reload",
    "group_ui_special_ability",
    "group_ui_switch",
    "group_ui_timer",
};

std::string RawText(const char* inKey)
{
	return TextBase::GetRaw(inKey).value_or("");
}

} // namespace

void AssetBundlesDownloader::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_SizeText", &AssetBundlesDownloader::m_SizeText);
	outType.Field("m_PreparingTextSO", &AssetBundlesDownloader::m_PreparingTextSO);
	outType.Field("m_SOToActivate", &AssetBundlesDownloader::m_SOToActivate);
	outType.Field("m_UiABTutorialScreens", &AssetBundlesDownloader::m_UiABTutorialScreens);
	outType.Field("m_Image", &AssetBundlesDownloader::m_Image);
	outType.Field("m_Renderer", &AssetBundlesDownloader::m_Renderer);
	outType.Field("m_BGCamera", &AssetBundlesDownloader::m_BGCamera);
	outType.Operation("StartDownloadAndCache", &AssetBundlesDownloader::StartDownloadAndCache);
}

void AssetBundlesDownloader::SetupStart(std::function<void()> inCallback)
{
	ResetInit();
	m_Mb = " %";
	m_OnComplete = std::move(inCallback);
	HandleEverythingReady();
}

void AssetBundlesDownloader::ResetInit()
{
	if (m_SizeText)
	{
		m_SizeText->SetText(RawText("Loading"));
	}
	m_Sum = 0.0f;
	m_FinishedCount = 0;
	m_IsError = false;
}

void AssetBundlesDownloader::HandleEverythingReady()
{
	Log::Information("--- Asset bundles downloaded successfully");
	if (m_OnComplete)
	{
		m_OnComplete();
	}
}

// --- Download queue ---

AssetBundlesDownloader::Queue AssetBundlesDownloader::GetDownloadQueue()
{
	Queue queue;
	for (const Bundle& bundle : AssetBundlesListManager::m_AssetBundlesList->m_AssetBundleHolders)
	{
		if (!BundleCache::IsCached(GetFullAssetPath(bundle), AssetBundlesListManager::GetVersion(bundle.m_Name)))
		{
			queue.push_back(bundle);
		}
	}
	return queue;
}

AssetBundlesDownloader::Queue AssetBundlesDownloader::GetTutorialDownloadQueue()
{
	Queue queue;
	for (const char* picture : TUTORIAL_PICTURES)
	{
		Bundle bundle;
		bundle.m_Name = std::string("textures-ui-menus-tutorial-") + picture + ".asset";
		queue.push_back(std::move(bundle));
	}
	return queue;
}

std::string AssetBundlesDownloader::GetFullAssetPath(const Bundle& inBundle)
{
	return AssetBundlesListManager::GetFullAssetPath(inBundle.m_Name);
}

// --- Download ---

engine::Task AssetBundlesDownloader::DownloadAndCache()
{
	ResetInit();
	if (!AssetBundlesListManager::Init())
	{
		co_return;
	}
	co_await AssetBundlesListManager::LoadBundleList();
	if (!AssetBundlesListManager::m_AssetBundlesList)
	{
		Log::Information("AssetBundlesList == null");
		co_return;
	}
	engine::Until isReady(&BundleCache::IsReady);
	co_await isReady;
	const auto queue = std::make_shared<Queue>(GetDownloadQueue());
	if (!queue->empty())
	{
		m_TotalSum = GetTotalSum(*queue);
		m_IsTutorial = true;
		co_await DownloadBundles(std::make_shared<Queue>(GetTutorialDownloadQueue()), WORKERS, FIRST_ATTEMPT);
		for (const engine::Ref<engine::SceneObject>& object : m_SOToActivate)
		{
			object->SetActive(true);
		}
		co_await engine::Seconds(1.0);
		ShowTutorial();
		co_await DownloadBundles(queue, WORKERS, FIRST_ATTEMPT);
	}
	if (!m_ErrorQueue.empty())
	{
		Log::Information("m_ErrorQueue.Count: " + std::to_string(m_ErrorQueue.size()));
		engine::Task again = DownloadBundles(std::make_shared<Queue>(std::exchange(m_ErrorQueue, {})), 1, 0);
		co_await std::move(again);
	}
	if (!m_IsError)
	{
		HandleEverythingReady();
	}
}

void AssetBundlesDownloader::ShowTutorial()
{
	if (m_UiABTutorialScreens)
	{
		m_UiABTutorialScreens->StartShowingHints();
	}
	if (m_Image)
	{
		m_Image->Holder().SetActive(false);
	}
	if (m_BGCamera)
	{
		m_BGCamera->Holder().SetActive(true);
	}
	m_IsTutorial = false;
	if (m_PreparingTextSO)
	{
		m_PreparingTextSO->SetActive(true);
	}
	ShowProgress();
}

void AssetBundlesDownloader::ShowProgress()
{
	if (m_SizeText)
	{
		m_SizeText->Holder().SetActive(true);
		const float share = m_TotalSum > 0 ? m_Sum / static_cast<float>(m_TotalSum) : 0.0f;
		m_SizeText->SetText(std::to_string(static_cast<int>(share * 100.0f)) + m_Mb);
	}
}

// --- Workers ---

engine::Task AssetBundlesDownloader::DownloadBundles(SharedQueue ioQueue, int inWorkers, int inAttempt)
{
	m_FinishedCount = 0;
	for (int i = 0; i < inWorkers; ++i)
	{
		StartTask(LoadBundlesQueue(ioQueue, m_TaskID, inAttempt));
	}
	while (m_FinishedCount < inWorkers && !m_IsError)
	{
		co_await engine::NextFrame();
	}
	m_TaskID += m_IsError ? 1 : 0;
}

engine::Task AssetBundlesDownloader::LoadBundlesQueue(SharedQueue ioQueue, int inTaskID, int inAttempt)
{
	while (!ioQueue->empty() && !m_IsError && inTaskID == m_TaskID)
	{
		const Bundle bundle = ioQueue->front();
		ioQueue->pop_front();
		co_await LoadBundle(bundle, inAttempt);
	}
	m_FinishedCount += !m_IsError && inTaskID == m_TaskID ? 1 : 0;
}

engine::Task AssetBundlesDownloader::LoadBundle(Bundle inBundle, int inAttempt)
{
	if (m_IsError)
	{
		co_return;
	}
	const std::string path = GetFullAssetPath(inBundle);
	const BundleFile file = co_await BundleCache::LoadFromCacheOrDownload(
	    path, AssetBundlesListManager::GetVersion(inBundle.m_Name), SECONDS_FOR_BUNDLE);
	if (file.HasTimedOut)
	{
		Log::Warning("Download timed out. " + path);
		m_IsError = true;
		AssetBundlesDownloaderError::PerformError(RawText(GlobalStrings::StrPrelobbyBadConnection));
		co_return;
	}
	co_await HandleDownloaded(file.Error, inAttempt, path, inBundle);
}

engine::Task AssetBundlesDownloader::HandleDownloaded(std::string inError, int inAttempt, std::string inPath,
                                                      Bundle inBundle)
{
	if (inError.empty())
	{
		if (!m_IsTutorial)
		{
			m_Sum += 1.0f;
			ShowProgress();
		}
		co_return;
	}
	if (inAttempt == FIRST_ATTEMPT)
	{
		m_ErrorQueue.push_back(inBundle);
		co_return;
	}
	if (inAttempt < NumberOfRetries)
	{
		Log::Warning("Will RETRY, WWW download had an error: " + inError + inPath);
		co_await LoadBundle(inBundle, inAttempt + 1);
		co_return;
	}
	const std::string message = "WWW download had an error: " + inError;
	Log::Warning(message + " " + inPath);
	m_IsError = true;
	AssetBundlesDownloaderError::PerformError(message, RawText("Notification_DownloadError"));
}

// --- Confirmation ---

void AssetBundlesDownloader::CheckConnectionType()
{
	if (m_CanContinueDownload)
	{
		return;
	}
	switch (engine::Device::FindNetworkAccess())
	{
	case engine::NetworkAccess::None:
		m_IsError = true;
		AssetBundlesDownloaderError::PerformError(RawText(GlobalStrings::StrPrelobbyBadConnection));
		break;
	case engine::NetworkAccess::MobileData:
		Ask("Asset Bundles Notification", {}, &AssetBundlesDownloader::m_CanContinueDownload,
		    &AssetBundlesDownloader::CheckConnectionType);
		break;
	case engine::NetworkAccess::Local:
		m_CanContinueDownload = true;
		break;
	}
}

bool AssetBundlesDownloader::TestFillMaterial(const engine::AssetBundle& inDownload) const
{
	const std::shared_ptr<engine::Texture> texture = inDownload.LoadFirst<engine::Texture>();
	if (texture == nullptr)
	{
		Log::Error("Invalid type of asset bundle! ");
		return false;
	}
	m_Renderer->MaterialInstance()->SetMainTexture(texture);
	return true;
}

void AssetBundlesDownloader::CheckAdditionalContent()
{
	std::string message = RawText("Notification_AdditionalContentText");
	DataParsing::Replace(message, GlobalStrings::Value0, std::to_string(m_TotalSum));
	Ask("Additional Content Notification", engine::ToUpper(message), &AssetBundlesDownloader::m_CanContinueDownload2,
	    &AssetBundlesDownloader::CheckAdditionalContent);
}

void AssetBundlesDownloader::CheckSize()
{
	Ask("Size Notification", {}, &AssetBundlesDownloader::m_CanContinueDownload2, &AssetBundlesDownloader::CheckSize);
}

void AssetBundlesDownloader::Ask(const std::string& inTemplate, const std::string& inMessage,
                                 bool AssetBundlesDownloader::*outAnswer, void (AssetBundlesDownloader::*inCheck)())
{
	if (this->*outAnswer)
	{
		return;
	}
	const engine::Ref self(this);
	engine::NoticeRequest notice;
	notice.Template = inTemplate;
	notice.Message = inMessage;
	notice.Buttons = {
	    {.Name = "Accept - Button", .Action = [self, outAnswer] { self.Get()->*outAnswer = true; }},
	    {.Name = "Cancel - Button", .Action = [self, inCheck] { self->StartTask(self->CheckAgain(inCheck)); }}};
	LoadingScreen::ActivateCamera();
	engine::UiManager::ShowNotice(notice);
}

engine::Task AssetBundlesDownloader::CheckAgain(void (AssetBundlesDownloader::*inCheck)())
{
	co_await engine::Seconds(SECONDS_BEFORE_NEXT_QUESTION);
	(this->*inCheck)();
}

// --- Failures ---

void AssetBundlesDownloaderError::PerformError(const std::string& inMessage, const std::string& inTitle,
                                               const std::string& inTemplate)
{
	if (m_IsErrorShown)
	{
		return;
	}
	m_IsErrorShown = true;
	engine::NoticeRequest notice;
	notice.Title = !inTitle.empty() ? inTitle : RawText(GlobalStrings::ErrorSyncTitle);
	notice.Message = !inMessage.empty() ? inMessage : RawText(GlobalStrings::ErrorSyncMessage);
	notice.Template = !inTemplate.empty() ? inTemplate : "Error Notification";
	notice.OnHidden = HideCallback;
	LoadingScreen::ActivateCamera();
	engine::UiManager::ShowNotice(notice);
}

void AssetBundlesDownloaderError::HideCallback()
{
	m_IsErrorShown = false;
	if (AssetBundlesDownloader* downloader = AssetBundlesDownloader::Instance())
	{
		downloader->StartDownloadAndCache();
	}
}
