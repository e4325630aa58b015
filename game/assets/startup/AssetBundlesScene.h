#pragma once

#include "engine/core/Component.h"

class AssetBundlesDownloader;

// Second scene of the startup: asks which backend title serves this build, logs the player in, and continues when the
// login and the asset bundles are ready.
class AssetBundlesScene final : public engine::Component
{
public:
	void HandleCreated() override;
	void HandleEnabled() override;
	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task SetPlayfabServer();
	void InitFacebook();
	void OnFacebookInitialized();
	void OnDownloadComplete();
	void OnLoginCompleted();
	void TryLoadScene();
	// Whether the player still has to accept the terms.
	static bool ShowLoginMenu();

	engine::Ref<AssetBundlesDownloader> downloader;

	bool _isDownloadReady = false;
	bool _isLoggedIn = false;
	bool _facebookLogin = false;
};
