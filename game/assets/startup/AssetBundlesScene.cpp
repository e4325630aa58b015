#include "game/assets/startup/AssetBundlesScene.h"

#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/core/Storage.h"
#include "game/assets/bundles/AssetBundlesDownloader.h"
#include "game/assets/startup/LoadingScreen.h"
#include "game/backend/account/PfAuthentication.h"
#include "game/backend/services/OutsideServices.h"
#include "game/backend/title/BuildTitle.h"
#include "game/core/messages/Messenger.h"

namespace
{

const engine::Registration<AssetBundlesScene> ASSET_BUNDLES_SCENE("AssetBundlesScene");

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
	Messenger<>::Listen(this, Messages::LoginSuccess, &AssetBundlesScene::OnLoginCompleted);
}

engine::Task AssetBundlesScene::SetPlayfabServer()
{
	engine::WebRequest request(BuildTitle::Question());
	co_await request;
	BuildTitle::Use(request.Answer());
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
