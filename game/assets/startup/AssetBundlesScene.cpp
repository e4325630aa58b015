#include "game/assets/startup/AssetBundlesScene.h"

#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/core/Storage.h"
#include "engine/web/WebRequest.h"
#include "game/assets/bundles/AssetBundlesDownloader.h"
#include "game/assets/startup/LoadingScreen.h"
#include "game/backend/account/PfAuthentication.h"
#include "game/backend/services/BackendService.h"
#include "game/backend/services/OutsideServices.h"
#include "game/core/data/JsonRecord.h"
#include "game/core/messages/Messenger.h"

#include <cstdlib>

namespace
{

const engine::Registration<AssetBundlesScene> ASSET_BUNDLES_SCENE("AssetBundlesScene");

// The configured title does as well: the start does not wait long for another one.
constexpr double SECONDS_FOR_LOOK_UP = 5.0;

engine::WebOrder AskForTitle()
{
	engine::WebOrder order;
	order.Url = BackendService::Current().Address() + "/v1/build/" + std::to_string(PfAuthentication::VersionNumber);
	order.Headers = {{"Accept", "application/json"}};
	order.TimeLimit = SECONDS_FOR_LOOK_UP;
	if (const char* token = std::getenv("HEIST_BUILDS_TOKEN"); token != nullptr && *token != '\0')
	{
		order.Headers.emplace_back("X-Authentication-Builds", token);
	}
	return order;
}

} // namespace

void AssetBundlesScene::Describe(engine::TypeDescription& outType)
{
	outType.Field("downloader", &AssetBundlesScene::downloader);
}

void AssetBundlesScene::HandleCreated()
{
	downloader->SetupStart([self = engine::Ref(this)] { self->OnDownloadComplete(); });
	StartTask(SetPlayfabServer());
}

void AssetBundlesScene::HandleEnabled()
{
	Messenger<>::AddListener(Messages::LoginSuccess, {this, &AssetBundlesScene::OnLoginCompleted});
}

void AssetBundlesScene::HandleDisabled()
{
	Messenger<>::RemoveListener(Messages::LoginSuccess, {this, &AssetBundlesScene::OnLoginCompleted});
}

engine::Task AssetBundlesScene::SetPlayfabServer()
{
	PfAuthentication::CalculateAndSetVersionNumber();
	engine::WebRequest request(AskForTitle());
	co_await request;
	try
	{
		const auto title = JsonRecord::Parse<PlayfadIdFromServer>(request.Answer().Text);
		if (!title.PlayfabTitle.empty() && title.Build == std::to_string(PfAuthentication::VersionNumber))
		{
			BackendService::Current().SetTitleId(title.PlayfabTitle);
		}
	}
	catch (const JsonError&)
	{
		// Then the configured title stays.
	}
	InitFacebook();
}

void AssetBundlesScene::InitFacebook()
{
	SocialService* network = SocialService::Current();
	if (network == nullptr || network->IsInitialized())
	{
		OnFacebookInitialized();
		return;
	}
	network->Initialize([self = engine::Ref(this)] {
		if (self)
		{
			self->OnFacebookInitialized();
		}
	});
}

void AssetBundlesScene::OnFacebookInitialized()
{
	SocialService* network = SocialService::Current();
	_facebookLogin = network != nullptr && !network->AccessToken().empty();
	if (_facebookLogin)
	{
		PfAuthentication::LoginWithFacebook();
	}
	else
	{
		PfAuthentication::LoginWithDeviceId(true);
	}
}

void AssetBundlesScene::OnDownloadComplete()
{
	_isDownloadReady = true;
	TryLoadScene();
}

void AssetBundlesScene::OnLoginCompleted()
{
	_isLoggedIn = true;
	TryLoadScene();
}

bool AssetBundlesScene::ShowLoginMenu()
{
	return engine::Preferences::Number("AcceptedTerms") == 0;
}

void AssetBundlesScene::TryLoadScene()
{
	if (!_isDownloadReady || !_isLoggedIn)
	{
		return;
	}
	if (LoadingScreen::Instance() == nullptr)
	{
		engine::Scenes::Load("LevelLoader", engine::SceneLoad::Additive);
	}
	engine::Scenes::Load(!_facebookLogin && ShowLoginMenu() ? "LoginMenu" : "FirstLoading");
}
